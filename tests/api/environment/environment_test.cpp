#include "lib/api/environment/user_environment.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"

#include <gtest/gtest.h>

namespace {

using api::SetUserEnvironmentVariable;
using api::TakeBackEnvironmentChanges;
using base::RegistryKey;

class UserEnvironment : public testing::Test {
protected:
    UserEnvironment() { SetEnvironmentVariableA("Path", "C:\\windows"); }
    ~UserEnvironment() override
    {
        SetEnvironmentVariableA("Path", m_processPath.c_str());
        user.DeleteValue("Path");
    }

    const RegistryKey user = RegistryKey::Create(HKEY_CURRENT_USER, "Environment");

private:
    std::string m_processPath = base::ReadEnvironment("Path").value_or("");
};

TEST_F(UserEnvironment, LosesAtCleanUpOnlyTheVariablesThatWereNew)
{
    user.WriteString("OWN", "mine");
    EXPECT_FALSE(SetUserEnvironmentVariable("OWN", "theirs"));
    EXPECT_TRUE(SetUserEnvironmentVariable("TEAM", "sales"));
    EXPECT_EQ(user.ReadString("TEAM"), "sales");
    EXPECT_EQ(base::ReadEnvironment("TEAM"), "sales");

    EXPECT_EQ(TakeBackEnvironmentChanges(), ERROR_SUCCESS);
    EXPECT_EQ(user.ReadString("TEAM"), std::nullopt);
    EXPECT_EQ(base::ReadEnvironment("TEAM"), std::nullopt);
    EXPECT_EQ(user.ReadString("OWN"), "mine");
    EXPECT_EQ(TakeBackEnvironmentChanges(), ERROR_FILE_NOT_FOUND);
}

TEST_F(UserEnvironment, KeepsAVariableThatTheUserHasChangedSince)
{
    EXPECT_TRUE(SetUserEnvironmentVariable("DESK", "214"));
    api::ForgetEnvironmentChanges();
    EXPECT_EQ(base::ReadEnvironment("DESK"), std::nullopt);
    EXPECT_EQ(user.ReadString("DESK"), "214") << "only this process was to forget it";

    SetEnvironmentVariableA("DESK", "214");
    user.WriteString("DESK", "7");
    EXPECT_EQ(TakeBackEnvironmentChanges(), ERROR_SUCCESS);
    EXPECT_EQ(user.ReadString("DESK"), "7");
    EXPECT_EQ(base::ReadEnvironment("DESK"), "7");
    user.DeleteValue("DESK");
}

TEST_F(UserEnvironment, KeepsTheUsersOwnPathHoweverLong)
{
    const std::string own = "C:\\" + std::string(3000, 'x') + ";C:\\Own";
    user.WriteString("Path", own);
    EXPECT_TRUE(SetUserEnvironmentVariable("PATH", "F:\\bin;c:\\own;+skip;C:\\WINDOWS;Z:\\;;F:\\late"));
    EXPECT_EQ(user.ReadString("Path"), own + ";F:\\bin;Z:\\");
    EXPECT_EQ(base::ReadEnvironment("Path"), "C:\\windows;F:\\bin;c:\\own;Z:\\");

    TakeBackEnvironmentChanges();
    EXPECT_EQ(user.ReadString("Path"), own);
    EXPECT_EQ(base::ReadEnvironment("Path"), "C:\\windows;c:\\own");
}

TEST_F(UserEnvironment, UncoversTheMachinesVariablesForTheProgramsOfThisProcess)
{
    const RegistryKey machine =
        RegistryKey::Create(HKEY_LOCAL_MACHINE, "SYSTEM\\CurrentControlSet\\Control\\Session Manager\\Environment");
    machine.WriteString("SCRATCH", "%SystemDrive%\\tmp", REG_EXPAND_SZ);
    EXPECT_TRUE(SetUserEnvironmentVariable("SCRATCH", "F:\\tmp"));
    TakeBackEnvironmentChanges();
    EXPECT_EQ(base::ReadEnvironment("SCRATCH"), "C:\\tmp");
    machine.DeleteValue("SCRATCH");
}

TEST_F(UserEnvironment, KeepsEveryCharacterOfThePathAndServesOneUserAfterAnother)
{
    const std::wstring own = L"C:\\\u0418\u043D\u0441";
    const auto stored = [&] {
        wchar_t text[MAX_PATH] = {};
        DWORD size = sizeof text;
        RegQueryValueExW(user.Get(), L"Path", nullptr, nullptr, reinterpret_cast<BYTE*>(text), &size);
        return std::wstring(text);
    };
    RegSetKeyValueW(user.Get(), nullptr, L"Path", REG_SZ, own.c_str(), (own.size() + 1) * sizeof(wchar_t));
    for (int login = 0; login < 2; ++login) {
        EXPECT_TRUE(SetUserEnvironmentVariable("Path", "Z:\\"));
        EXPECT_EQ(stored(), own + L";Z:\\");
        TakeBackEnvironmentChanges();
        EXPECT_EQ(stored(), own);
    }
}

TEST_F(UserEnvironment, LosesAPathThatWasAllAddedAndKeepsOneThatIsNoText)
{
    EXPECT_TRUE(SetUserEnvironmentVariable("Path", "Z:\\"));
    TakeBackEnvironmentChanges();
    EXPECT_EQ(user.ReadString("Path"), std::nullopt);

    user.WriteDword("Path", 7);
    EXPECT_FALSE(SetUserEnvironmentVariable("Path", "Y:\\"));
    TakeBackEnvironmentChanges();
    EXPECT_EQ(user.ReadDword("Path"), 7u);
}

} // namespace
