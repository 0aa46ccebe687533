// The Sites page: the server that holds a group, and those that keep a shadow of it.
#pragma once

#include "modules/group/group_document.h"
#include "modules/objects/object_sheet.h"
#include "modules/objects/server_combo_box.h"

namespace group {

class CReplicaPage : public modules::CCountedPage {
public:
    explicit CReplicaPage(CGroupDoc& document);

    /// Carries out what was added and removed, and shows what has become of it. False after a message.
    bool CommitShadows();

private:
    struct Replica : dirvale::Shadow {
        /// 0 for the master.
        int precedence = 0;
        /// False for the shadow that awaits the commit.
        bool available = true;
    };

    static std::string LineOf(const Replica& replica);

    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    bool Save() override { return true; }

    void ReadReplicas();
    void ShowReplicas(int selection);
    void EnableControls();
    void NoteChange(int selection);
    void ReportFailure(const std::string& text) const;
    /// Null when the master or nothing is selected.
    Replica* SelectedShadow();
    const Replica* AddedShadow() const;
    std::vector<Replica>::const_iterator FindServer(const std::string& server) const;
    appfw::CListBox List() const;

    void Add();
    /// These two answer false after a message.
    bool AcceptsShadowOn(const std::string& server) const;
    static bool SupportsShadows(const std::string& serverGroup);
    void Remove();
    void Update();
    void Graduate();

    CGroupDoc& m_document;
    /// A connection of its own, so that the outcome of a commit is that of the shadows alone.
    dirvale::CDirvaleContainerDriver m_sites;
    modules::CServerComboBox m_servers;
    /// The list's lines; none when they could not be read.
    std::vector<Replica> m_replicas;
    bool m_serverEntered = false;
    bool m_shadowsChanged = false;
    bool m_mayGraduate = false;
};

} // namespace group
