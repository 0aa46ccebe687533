// Libraries with a C++ runtime of their own, in a process that also holds the shared one, as the console does, or that
// loads them again and again, as the shell does.
#include "platform/base/library.h"

#include <gtest/gtest.h>

namespace {

bool CatchesItsOwnException(const base::Library& library)
{
    const auto run = base::FindExport<bool()>(library.Get(), "CatchesItsOwnException");
    return run && run();
}

TEST(Unwinding, WorksInEitherOrderOfLoadingAndAfterFreeing)
{
    ASSERT_FALSE(GetModuleHandleA("libgcc_s_dw2-1.dll"));
    base::Library own(LoadLibraryA("static_thrower.dll"));
    const base::Library shared(LoadLibraryA("shared_thrower.dll"));
    for (int round = 0; round < 3; ++round) {
        EXPECT_TRUE(CatchesItsOwnException(own));
        own.Reset();
        EXPECT_TRUE(CatchesItsOwnException(shared));
        own.Reset(LoadLibraryA("static_thrower.dll"));
    }
}

TEST(Loading, AgainAndAgainCostsNoThreadLocalSlot)
{
    const auto next = [] {
        const DWORD slot = TlsAlloc();
        TlsFree(slot);
        return slot;
    };
    for (const char* name : {"static_thrower.dll", "shared_thrower.dll", "ORXAPI32.dll", "ORXPSB.dll", "ORXNT.dll"}) {
        base::Library library(LoadLibraryA(name));
        ASSERT_TRUE(library) << name;
        const DWORD slot = next();
        for (int round = 0; round < 3; ++round) {
            library.Reset();
            library.Reset(LoadLibraryA(name));
        }
        EXPECT_EQ(next(), slot) << name;
    }
}

} // namespace
