// One node of the tree or row of the list, and what can be done with it.
#pragma once

#include "console/items/surroundings.h"

namespace console {

class CContainerItem;

/// An item belongs to its container, and is for the main thread only. Its sheets close when it is destroyed, during
/// which windows may paint and get the focus: take it out of the views first.
class CDirvaleItem {
public:
    CDirvaleItem(CContainerItem& parent, Member member);
    CDirvaleItem(const CDirvaleItem&) = delete;
    CDirvaleItem& operator=(const CDirvaleItem&) = delete;
    virtual ~CDirvaleItem();

    int32_t Type() const { return m_nType; }
    int32_t Category() const { return m_nCategory; }
    const std::string& GetName() const { return m_strName; }
    /// Only directory assistance delivers one.
    const std::string& Description() const { return m_strDescription; }
    /// Null for a root.
    CContainerItem* Parent() const { return m_parent; }
    bool IsWithin(const CDirvaleItem& itemOrAncestor) const;
    /// Whether it is something in the directory: not a root or a pattern, nor of unknown type.
    bool IsObject() const { return Type() > kNoType && Type() <= kServerType; }
    /// Whether it names the administrators of a group.
    bool IsAdminList() const;

    /// Null when no module is installed for it.
    CTypeItem* FindType() const { return m_surroundings.types.FindType(Type(), Category()); }
    int GetImage() const;
    virtual std::string GetDisplayName() const { return GetName(); }
    virtual std::string GetTypeDescription() const;
    virtual UINT GetContextMenuId() const;
    /// Asks the directory for the category of a list or service that came without one. `resolved` is told whether the
    /// category changed.
    void ResolveCategory(std::function<void(bool)> resolved);

    /// A sheet that is open already comes to the front.
    void ShowProperties();
    void ShowCommInfo();
    void ShowStatistics();
    void ShowNicknames(CDvdaClient* client);

    void ShowAttributes();
    void ManageMail();
    void ManageLdap();

    /// These ask the user. `done` is called when it was done.
    using Done = std::function<void()>;
    void Rename(Done done);
    virtual void Delete(Done done);

protected:
    /// For a root.
    CDirvaleItem(Surroundings& surroundings, Member member);

    Surroundings& Around() const { return m_surroundings; }
    void SetName(std::string name) { m_strName = std::move(name); }
    /// Has the module change the object in a dialog of its own.
    void Change(CTypeItem::Command (CTypeItem::*change)(const std::string&), Done done);

private:
    /// Few items ever have any, and there may be tens of thousands.
    struct Windows;

    Windows& OwnWindows();
    /// Passes the type on, after a message if there is none.
    CTypeItem* Required(CTypeItem* type) const;
    template <typename Sheet, typename... Argument>
    void ShowSheet(Sheet& sheet, CTypeItem* type, auto show, Argument... arguments);

    Surroundings& m_surroundings;
    CContainerItem* m_parent = nullptr;
    TypeId m_nType;
    int32_t m_nCategory;
    std::string m_strName;
    std::string m_strDescription;
    std::unique_ptr<Windows> m_windows;
};

/// Tells the user that a module did not do what it was called for.
void ReportModuleFailure(const CTypeItem& type);

} // namespace console
