// The items of Program Manager, which takes its commands by DDE. Without it they are lost, and nothing is reported.
#pragma once

#include "installer/engine/install_profile.h"

#include <windows.h>

#include <ddeml.h>

#include <functional>

namespace installer {

/// Connects at the first command, for which it starts Program Manager if need be.
class CProgmanConversation {
public:
    CProgmanConversation() = default;
    CProgmanConversation(const CProgmanConversation&) = delete;
    CProgmanConversation& operator=(const CProgmanConversation&) = delete;
    ~CProgmanConversation();

    bool Connect(bool mayStart);
    void Disconnect();

    std::vector<std::string> RequestGroups();
    /// Also makes it the group to which the item commands apply.
    void CreateGroup(const std::string& name, const std::string& groupFile = "");
    void DeleteGroup(const std::string& name);
    /// Takes the place of an item with the same title. One whose command would be too long is left out.
    void AddItem(const CInstallTarget& target, const std::string& iconPath);
    void DeleteItem(const std::string& title);

private:
    void Execute(std::string command);

    DWORD m_instance = 0;
    HCONV m_conversation = nullptr;
    bool m_started = false;
};

/// An item for each target whose program was installed. `afterItem` keeps the caller's windows alive.
void CreateItems(const InstallProfile& profile, const std::string& group, const std::function<void()>& afterItem);
void RemoveItems(const InstallProfile& installed, const std::string& group, const std::function<void()>& afterItem);

} // namespace installer
