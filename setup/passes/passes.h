// The work of GUISETUP. A pass ends the process when the next must run from a copy on the local disk.
#pragma once

#include "setup/common/pass_results.h"
#include "setup/common/switches.h"

#include <windows.h>

namespace setup {

class Passes {
public:
    Passes(HMODULE resources, const Switches& switches);

    /// Runs the pass that the switches name.
    PassResult Run() const;

private:
    PassResult Uninstall() const;
    // The four passes
    PassResult ChooseLocation() const;
    PassResult Prepare() const;
    PassResult Install() const;
    PassResult Finish(bool hasInstalled) const;

    bool FitsInstalledVersion() const;
    bool ChoosePath() const;
    bool CopyAndReplace() const;
    void Replace() const;
    PassResult Refuse(UINT reason) const;

    HMODULE m_resources;
    const Switches& m_switches;
    /// The set is served by the very client that is to be replaced.
    const bool m_isFromNetwork;
    /// The network setup of Windows runs us; it reviews the bindings and restarts by itself.
    const bool m_isComponent;
    /// Replaces some files of the installed version, and nothing else.
    const bool m_isPatch;
    const bool m_isRevisionUpdate;
};

} // namespace setup
