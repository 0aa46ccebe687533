// A machine without a client, an install set in C:\Set, and a freshly loaded setup library.
#pragma once

#include "orvex/setup.h"
#include "platform/base/library.h"
#include "setup/library/resources/resource_ids.h"
#include "tests/setup/support/machine_state.h"
#include "tests/support/lab_test.h"
#include "tests/support/staged_files.h"

/// An export of the fixture's copy of the library, which keeps settings of its own for as long as it is loaded.
#define SETUP(function) base::FindExport<decltype(function)>(library.Get(), #function)

namespace test {

class SetupTest : public LabTest {
protected:
    SetupTest();

    /// As a new process would have it.
    void ReloadLibrary();
    /// As the end of a process does. Nothing but ReloadLibrary can follow.
    static void FreeResources();
    static void WriteSetupIni(const std::string& sections);
    static void MakeServer(const char* revision);

    /// Runs an export that shows dialogs while `user` works them, and returns its result.
    static int Interact(const std::function<int()>& call, const std::function<void()>& user);

    base::Library library;
};

} // namespace test
