// Libraries with a C++ runtime of their own, in a process that also holds the shared one, as the console does.
#include "platform/base/library.h"

#include <gtest/gtest.h>

namespace {

bool CatchesItsOwnException(const base::Library& library)
{
    const auto run = base::FindExport<bool()>(library.Get(), "CatchesItsOwnException");
    return run && run();
}

TEST(Unwinding, WorksInEitherOrderOfLoadingAndAfterUnloading)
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

} // namespace
