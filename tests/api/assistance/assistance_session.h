// A directory-assistance session for the length of a test.
#pragma once

#include "orvex/orvex.h"
#include "tests/support/lab_test.h"

namespace test {

class AssistanceSession {
public:
    AssistanceSession() { EXPECT_EQ(VevStartDvdaSession(nullptr, &m_handle), VEV_OK); }
    AssistanceSession(const AssistanceSession&) = delete;
    AssistanceSession& operator=(const AssistanceSession&) = delete;
    ~AssistanceSession() { VevEndDvdaSession(m_handle); }

    operator VEV_DVDA_SESSION() const { return m_handle; }

private:
    VEV_DVDA_SESSION m_handle = nullptr;
};

class AssistanceTest : public AdminTest {
protected:
    const AssistanceSession session;
};

} // namespace test
