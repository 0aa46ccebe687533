// The real attribute editor, and the directory as seen without it.
#pragma once

#include "attredit/resources/resource.h"
#include "attredit/values/value_type.h"
#include "orvex/directory.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "tests/support/drive_z.h"
#include "tests/support/lab_test.h"
#include "tests/support/running_program.h"
#include "tests/support/window_access.h"
#include "tests/support/window_driver.h"

namespace attredit {

using namespace std::string_literals;
using test::Texts;
using test::Window;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr char kAnn[] = "Ann@Sales@Acme";
constexpr VEV_ATTR_ID kSample{9, 100};
constexpr lab::Target kReadAttribute{9004, 41};
constexpr lab::Target kWriteAttribute{9004, 42};
constexpr lab::Target kDeleteAttribute{9004, 43};

/// A type and its bytes.
using Value = std::pair<uint32_t, std::string>;
// What Stored returns if the attribute cannot be described. A value of no bytes has a real type
// and is therefore different.
inline const Value kAbsent{VEV_ATTR_NONE, ""};

// Copies the integers as they lie in memory, low byte first: Integers({300}) holds 2C 01 00 00. An
// empty list gives type kInteger and no bytes.
inline Value Integers(std::initializer_list<int32_t> values)
{
    return {kInteger, std::string(reinterpret_cast<const char*>(values.begin()), values.size() * sizeof(int32_t))};
}

/// Every test ends with an editor that exits cleanly, and has no unsaved changes.
class Editor : public test::AdminTest {
protected:
    Editor() { test::MapDriveZ(); }

    void TearDown() override
    {
        // A test that has called Exit itself has no program left, and nothing remains to be
        // checked.
        if (!program)
            return;
        // After success the ordinary way out is part of the test: a question about unsaved changes
        // would keep the editor from ending.
        if (!HasFailure())
            return Exit();
        // An editor that is ended by force leaves its class registered, and a later test would be given a dead server.
        if (const auto left = Window::Find("Dirvale Attribute Editor")) {
            // WM_QUIT ends the message loop without going through the commands, so no question to
            // save can come up. Waiting for the exit code keeps the next test from starting too
            // early.
            PostThreadMessageA(GetWindowThreadProcessId(left->Handle(), nullptr), WM_QUIT, 0, 0);
            program->ExitCode();
        }
    }

    void Launch(const std::string& switches) { program.emplace("C:\\Orvex\\ATTREDIT.exe", "AttrEdit " + switches); }

    /// On the sample attribute, unless the switches say otherwise. Any question is left to the caller.
    void LaunchOn(const std::string& switches) { Launch("/n\""s + kAnn + "\" /v:9 /a:100 " + switches); }

    /// Until the editor waits for the user, with a document open.
    void AwaitDocument()
    {
        // The dash after the name appears in the title once a document is open. The window is
        // looked up anew, since a restarted editor has another one.
        frame = Window::Await("Dirvale Attribute Editor - ");
        test::Await("the rights to be shown", [this] { return frame.StatusPanes()[2] == "Read"; });
    }

    void Start(const std::string& switches)
    {
        LaunchOn(switches);
        AwaitDocument();
    }

    void Exit()
    {
        // Posted, because a sent message would block the test for as long as the editor is busy
        // with the command.
        PostMessageA(frame.Handle(), WM_COMMAND, ID_EXIT, 0);
        EXPECT_EQ(program->ExitCode(), 0u);
        // Without this, TearDown would try to end the same program a second time.
        program.reset();
    }

    void Type(const std::string& text) const { frame.Type(IDC_VALUE_PANE, text); }
    std::string Shown() const { return frame.Text(IDC_VALUE_PANE); }

    void ChooseFile(UINT command, const char* title, const std::string& name) const
    {
        constexpr UINT kFileNameBox = 1148;
        frame.Command(command);
        const Window chooser = Window::Await(title);
        SetWindowTextA(chooser.Item(kFileNameBox).Handle(), PathOf(name).c_str());
        chooser.Click(IDOK);
    }

    /// Any message is left to the caller, who then calls AwaitTransfer.
    void BeginImport(const std::string& content) const
    {
        base::WriteWholeFile(PathOf("in.dat"), content);
        ChooseFile(ID_IMPORT, "Open", "in.dat");
    }

    void Import(const std::string& content) const
    {
        BeginImport(content);
        AwaitTransfer();
    }

    // The extension is the one that the editor is expected to add: Export("out", ".Raw") types
    // "out" and reads "out.Raw". The result is empty if no such file was written.
    std::optional<std::string> Export(const std::string& typedName, const std::string& addedExtension = "") const
    {
        const std::string path = PathOf(typedName + addedExtension);
        // An old file would bring up a question about replacing it, and could be mistaken for the
        // new one.
        DeleteFileA(path.c_str());
        ChooseFile(ID_EXPORT, "Save", typedName);
        AwaitTransfer();
        return base::ReadWholeFile(path);
    }

    void AwaitTransfer() const
    {
        test::Await("the transfer to end", [] {
            test::AwaitActions();
            return !Window::Find("Open") && !Window::Find("Save") && !Window::Find("Progress...");
        });
        // Once the last of these windows has gone, its closing may have started further work,
        // which has to end before the test goes on.
        test::AwaitActions();
    }

    static std::string PathOf(const std::string& name) { return base::JoinPath(base::TempFolder(), name); }

    static void Store(const Value& value, VEV_ATTR_ID id = kSample, const char* object = kAnn)
    {
        Session session;
        uint32_t offset = 0, flags = VEV_ATTR_REPLACE;
        // The count is in elements, not bytes: 12 bytes of integers are 3, while for other types
        // the two are equal.
        const uint32_t count = value.second.size() / (value.first == kInteger ? sizeof(int32_t) : 1);
        ASSERT_EQ(VevSetSDvAttr(&session, object, VEV_CLASS_ANY, &id, value.first, &offset, count, value.second.data(),
                                &flags),
                  0);
    }

    static Value Stored(VEV_ATTR_ID id = kSample, const char* object = kAnn, uint16_t objectClass = VEV_CLASS_ANY)
    {
        Session session;
        uint32_t type = 0, size = 0, count = 0, offset = 0, flags = 0;
        // The first call tells the size for the buffer, and a failure of whatever kind is taken as
        // absence.
        if (VevGetSDvAttrInfo(&session, object, objectClass, &id, &type, &size, &count))
            return kAbsent;
        std::string bytes(size, '\0');
        EXPECT_EQ(VevGetSDvAttr(&session, object, objectClass, &id, &type, &offset, &count, bytes.data(), &flags), 0);
        return {type, bytes};
    }

    // Derived from the library's structure so that it can be passed as one. It opens its own
    // session and ends it with the scope, so the tests see the directory independently of the
    // editor.
    struct Session : VEV_DV_SESS {
        Session() : VEV_DV_SESS{} { EXPECT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, this), 0); }
        ~Session() { VevEndDvSession(this); }
    };

    std::optional<test::RunningProgram> program;
    Window frame{nullptr};
};

} // namespace attredit
