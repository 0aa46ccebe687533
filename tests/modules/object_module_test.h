// Calls a module for directory objects as the console does, and looks at the directory through objects of its own.
#pragma once

#include "tests/automation/object_test.h"
#include "tests/modules/module_host.h"
#include "tests/support/window_driver.h"

#include <atomic>

namespace test {

using testing::HasSubstr;
using testing::Not;

constexpr lab::Target kReplaceRecord{15, 1};
constexpr lab::Target kAddMember{15, 7};
constexpr lab::Target kDeleteMember{15, 8};

class ObjectModuleTest : public ObjectTest {
protected:
    explicit ObjectModuleTest(const char* module) : host(module) {}

    /// Calls an export on this thread, as the console does, while another answers its windows.
    int Run(const char* command, const char* name, const std::function<void()>& answer)
    {
        const Background operatorAtWork(answer);
        const int result = host.Run(command, name);
        operatorAtWork.Join();
        return result;
    }

    /// Presses a button that is answered with a message.
    static std::string Refusal(const Window& window, UINT button = IDOK)
    {
        window.Click(button);
        return AnswerMessageBox();
    }

    static std::string ErrorText(int32_t status)
    {
        CDirvaleUserDriver object;
        object.SetObjectErrorCode(status);
        return object.ErrorString();
    }

    /// Sets security that is the user's own, or the group's.
    template <typename Driver>
    static void Secure(Driver object, const std::function<void(std::type_identity_t<Driver>&)>& change)
    {
        change(object);
        object.SetTypeOfSecurity(std::is_same_v<Driver, CDirvaleUserDriver> ? kUserSecurity : kGroupSecurity);
        ASSERT_TRUE(object.CommitChanges()) << object.ErrorString();
    }

    size_t DirectoryWrites() const
    {
        size_t count = 0;
        for (const lab::Target write :
             {kReplaceRecord, kAddRecord, kDeleteRecord, kWriteAttribute, kAddMember, kDeleteMember})
            count += lab.Requests(write).size();
        return count;
    }

    /// Presses a button until its window closes, twice at most; each press that leaves it open must say why.
    static void PressUntilClosed(const Window& window, UINT button)
    {
        for (int tries = 0; tries < 2 && window.IsOpen(); ++tries) {
            window.Click(button);
            Await("a message or the end", [&] { return !window.IsOpen() || FindMessageBox(); });
            if (window.IsOpen())
                AnswerMessageBox();
            Await("the window", [&] { return !window.IsOpen() || IsWindowEnabled(window.Handle()); });
            // It answers only when it has dealt with the press.
            SendMessageA(window.Handle(), WM_NULL, 0, 0);
        }
        window.AwaitClosed();
    }

    /// Deletes with Yes, twice at most; a try that fails must say why.
    void DeleteUntilGone(const char* name)
    {
        for (int tries = 0; tries < 2; ++tries) {
            std::atomic<bool> over = false;
            int complaints = 0;
            const Background operatorAtWork([&] {
                for (HWND box; Await("a message", [&] { return (box = FindMessageBox()) || over; }), box;) {
                    const bool isQuestion = GetDlgItem(box, IDYES);
                    complaints += !isQuestion;
                    AnswerMessageBox(isQuestion ? IDYES : IDOK);
                }
            });
            const int result = host.Run("DeleteDirvaleItem", name);
            over = true;
            operatorAtWork.Join();
            if (result == TRUE)
                return;
            EXPECT_EQ(complaints, 1);
        }
        ADD_FAILURE() << name << " was not deleted";
    }

    /// Runs a scenario from the sample network, and then once more for each procedure that its action calls, whose
    /// last request alternately fails and goes unanswered. The scenario hands its action to the function it is given.
    using Act = std::function<void(const std::function<void()>&)>;
    void FailEachProcedure(const std::function<void(const Act&)>& scenario)
    {
        std::vector<lab::Request> requests;
        scenario([&](const auto& action) {
            lab.ClearRequests();
            action();
            requests = lab.Requests();
        });
        bool silent = false;
        ForEachRequest(requests, [&](lab::Target target, uint32_t earlier) {
            if (earlier + 1 < static_cast<size_t>(std::ranges::count(requests, target, &lab::Request::target)))
                return;
            lab.Reset();
            lab.LogIn();
            scenario([&](const auto& action) {
                if ((silent = !silent))
                    lab.IgnoreNext(target, {.skip = earlier});
                else
                    lab.FailNext(target, VEV_DV_UNAVAILABLE, {.skip = earlier});
                action();
                lab.ClearFaults();
            });
        });
    }

    ModuleHost host;

private:
    static HWND FindMessageBox()
    {
        HWND window = nullptr;
        do
            window = FindWindowExA(nullptr, window, "#32770", nullptr);
        while (window && !(IsWindowVisible(window) && IsMessageBox(window)));
        return window;
    }
};

} // namespace test
