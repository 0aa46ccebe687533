// The first page of a list: its description, its contact and its members.
#pragma once

#include "modules/list/sheet/members.h"
#include "modules/objects/object_sheet.h"
#include "platform/appfw/list_control.h"

namespace list {

class CListSummaryPage : public modules::CCountedPage {
public:
    explicit CListSummaryPage(CListDoc& document);

    /// False after a message; the page then shows the members that the list has.
    bool StoreMembers();

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    bool Save() override;

    bool MayEditAll() const { return m_list.IsAnAdministrator() || m_list.ListIsOpen(); }
    int FindSelfEntry() const { return m_members.Find(m_userName); }
    appfw::CListCtrl List() const;
    void FillMembers() const;
    void UpdateControls();
    void EnableButtons() const;

    void Add();
    /// Nothing after a message.
    std::optional<dirvale::ListMember> TypedMember() const;
    void Remove();
    void RemoveRows(const std::vector<int>& rows);

    /// These two answer false after a message.
    bool SaveDescription();
    bool SaveContact();

    CListDoc& m_document;
    dirvale::CDirvaleListDriver& m_list;
    /// Its entries are the list view's rows.
    Members m_members;
    std::string m_userName;
    std::string m_description;
    std::string m_contact;
};

} // namespace list
