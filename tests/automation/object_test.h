/*
 * Gives the tests of users, lists, nicknames and containers their common ground: short functions
 * that return a driver bound to a name, and the machinery that makes requests fail one at a time.
 * A sweep first runs the operation undisturbed to record its requests, then repeats it once for
 * each of them with a fault set on exactly that request. The lab is shared state, so the order of
 * resetting it, preparing the object, setting the fault and clearing it decides what the fault
 * strikes.
 */
#pragma once

#include "automation/client/container_driver.h"
#include "automation/client/list_driver.h"
#include "automation/client/nickname_driver.h"
#include "automation/client/user_driver.h"
#include "orvex/accounts.h"
#include "orvex/attributes.h"
#include "tests/support/drive_z.h"
#include "tests/support/lab_test.h"

namespace test {

using namespace dirvale;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Names = std::vector<std::string>;

// A target is an interface and a procedure within it. The tests use these to choose which requests
// fail and to count them.
constexpr lab::Target kReadRecord{15, 0};
constexpr lab::Target kDeleteRecord{15, 2};
constexpr lab::Target kAddRecord{15, 3};
constexpr lab::Target kListNames{15, 6};
constexpr lab::Target kTestMembership{15, 9};
constexpr lab::Target kSetPassword{15, 11};
constexpr lab::Target kVerifyPassword{15, 12};
constexpr lab::Target kCompleteName{15, 15};
constexpr lab::Target kOpenSession{15, 28};
constexpr lab::Target kWriteAttribute{9004, 42};

constexpr char kAnn[] = "Ann@Sales@Acme";
constexpr char kBob[] = "Bob@Sales@Acme";
constexpr char kOlivia[] = "Olivia Hart@Sales@Acme";

class ObjectTest : public AdminTest {
protected:
    ObjectTest() { MapDriveZ(); }

    // Binding may fail without stopping the test; the returned driver then carries the error,
    // which the test can read with ObjectErrorCode().
    static CDirvaleUserDriver User(std::string_view name) { return Bound(&CDirvaleUserDriver::SetUserName, name); }
    static CDirvaleListDriver List(std::string_view name) { return Bound(&CDirvaleListDriver::SetListName, name); }
    static CDirvaleNickNameDriver Nickname(std::string_view name)
    {
        return Bound(&CDirvaleNickNameDriver::SetNickName, name);
    }
    static CDirvaleContainerDriver Container(std::string_view name)
    {
        return Bound(&CDirvaleContainerDriver::SetContainerName, name);
    }

    static void AddNickname(std::string_view name, std::string_view target)
    {
        auto nickname = Nickname(name);
        ASSERT_TRUE(nickname.New(target) && nickname.CommitChanges()) << name << ": " << nickname.ErrorString();
    }

    /// While an object stands for it, a name is freed and becomes another's nickname.
    static void GiveNameAway(auto object, std::string_view name, std::string_view target)
    {
        // The name has to be free before the nickname can be created.
        ASSERT_TRUE(object.Erase()) << object.ErrorString();
        AddNickname(name, target);
    }

    /// Of a container or a list.
    static Names MembersOf(auto&& object)
    {
        Names names;
        // An empty result ends the loop at the end of the listing and on failure alike. When the
        // caller passes a named driver, it can tell the two apart by that driver's error code
        // afterwards.
        while (const auto member = object.ReadNextMember())
            names.push_back(member->name);
        return names;
    }

    /// Has each request of a commit refused in turn, and then each answer lost. `change` returns an object with changes
    /// pending. Unless the commit gets by it must report the failure, and then a second one must complete it.
    void FailEachRequestOfCommit(const auto& change, const std::function<void()>& verify)
    {
        // Every run starts from a reset directory and a new login. The requests made by `change`
        // are cleared from the record, so that only those of the commit are counted and swept.
        const auto prepare = [&] {
            lab.Reset();
            lab.LogIn();
            auto object = change();
            lab.ClearRequests();
            return object;
        };
        std::vector<lab::Request> requests;
        {
            auto object = prepare();
            ASSERT_TRUE(object.CommitChanges()) << object.ErrorString();
            requests = lab.Requests();
        }
        for (const bool isRefused : {true, false}) {
            SCOPED_TRACE(isRefused ? "refused" : "answer lost");
            ForEachRequest(requests, [&](lab::Target target, uint32_t earlier) {
                // The object is prepared before the fault is set. Otherwise the requests of
                // `change` would use up the skipped ones and the fault would strike too early.
                auto object = prepare();
                if (isRefused)
                    lab.FailNext(target, VEV_DV_UNAVAILABLE, {.skip = earlier});
                else
                    lab.DelayNext(target, {.skip = earlier});
                if (!object.CommitChanges()) {
                    EXPECT_NE(object.ObjectErrorCode(), VEV_OK);
                    EXPECT_TRUE(object.CommitChanges()) << object.ErrorString();
                }
                // A fault that the commit never met must not be left for the readings in `verify`.
                lab.ClearFaults();
                verify();
            });
        }
    }

    /// Has each request of a binding fail in turn. `bind` returns the object, which `carryOn` uses regardless.
    void FailEachRequestOfBinding(const auto& bind, const auto& carryOn)
    {
        lab.ClearRequests();
        const auto sound = bind();
        ForEachRequest(lab.Requests(), [&](lab::Target target, uint32_t earlier) {
            // The reverse of the order for commits: the fault has to be set before the object is
            // bound, and is cleared before `carryOn`, whose own requests then all get through.
            lab.FailNext(target, VEV_DV_UNAVAILABLE, {.skip = earlier});
            auto object = bind();
            lab.ClearFaults();
            carryOn(object);
        });
    }

    /// Names each request by its target and the number of earlier ones to that target.
    static void ForEachRequest(const std::vector<lab::Request>& requests,
                               const std::function<void(lab::Target, uint32_t)>& visit)
    {
        for (auto request = requests.begin(); request != requests.end(); ++request) {
            const lab::Target target = request->target;
            // Counts the requests before this one that went to the same target, not the request
            // itself. For the targets A, B, A the visits are (A, 0), (B, 0) and (A, 1), and the
            // number serves directly as the `skip` of a fault.
            const uint32_t earlier = std::ranges::count(requests.begin(), request, target, &lab::Request::target);
            SCOPED_TRACE(testing::Message()
                         << "call " << earlier << " of " << target.interfaceId << '/' << target.procedure);
            visit(target, earlier);
        }
    }

private:
    // The driver's type is deduced from the setter, so each function above needs to name only the
    // setter.
    template <typename Driver>
    static Driver Bound(void (Driver::*bind)(std::string_view), std::string_view name)
    {
        Driver driver;
        (driver.*bind)(name);
        return driver;
    }

    // As a member it lasts as long as the fixture, so drivers that are local to a test body are
    // made and destroyed within its lifetime.
    appfw::OleApartment m_apartment;
};

} // namespace test
