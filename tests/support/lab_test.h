// Fixtures for tests that use the lab. The registry and the files of a test program's workstation are not reset.
#pragma once

#include "lab/control/lab.h"

#include <gmock/gmock.h>

namespace test {

using lab::FromHex;
using lab::kAlways;

/// Starts from the sample network, with nobody logged in.
class LabTest : public testing::Test {
protected:
    LabTest() { lab.Reset(); }

    lab::Lab lab;
};

/// The same with the administrator logged in.
class AdminTest : public LabTest {
protected:
    AdminTest() { lab.LogIn(); }
};

} // namespace test
