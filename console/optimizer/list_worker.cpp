// Finds the members of lists that do not exist, or that are nicknames or lists themselves.
#include "console/optimizer/resource.h"
#include "console/optimizer/worker.h"
#include "orvex/directory_listing.h"

namespace optimizer {
namespace {

constexpr Worker::Plan kPlan{"lists.out",        VEV_CLASS_LIST,  VEV_CHARSET_LATIN1,
                             VEV_CHARSET_LATIN1, IDC_LIST_STATUS, IDC_MEMBER_STATUS};

class ListWorker : public Worker {
public:
    explicit ListWorker(Run& run) : Worker(run, kPlan) {}

private:
    void Check(const char* list) override;
    void CheckMembers(const char* list);
    void CheckMember(const char* list, const char* member);
    void CheckClass(const char* list, const char* member, const Name& object);
    bool Add(const char* list, const std::string& member, const Name& nickname);
    void Remove(const char* list, const char* member, Counter& removals);

    const LISTCFGSTRUCT& m_settings = m_run.settings.lists;
    decltype(Counters::lists)& m_count = m_run.counters.lists;
};

void ListWorker::Check(const char* list)
{
    ++m_count.seen;
    ShowStatus(IDC_LIST_STATUS, IDS_PROCESSING_LIST, list);
    const bool readsMembers = m_settings.ShowMembers || m_settings.Validate;
    SetHead(list, readsMembers);
    if (m_settings.ShowAll)
        WriteHead();
    if (readsMembers)
        CheckMembers(list);
}

void ListWorker::CheckMembers(const char* list)
{
    auto members = orvex::DirectoryListing::Members(Directory(), list);
    for (const char* member : members) {
        if (m_run.cancelled)
            return;
        ShowStatus(IDC_MEMBER_STATUS, IDS_PROCESSING_MEMBER, member);
        if (m_settings.ShowMembers)
            Write(base::Format("\t%s\n", member));
        if (m_settings.Validate)
            CheckMember(list, member);
    }
    if (members.Status())
        NoteBrokenOff(list, appfw::FormatText(IDS_MEMBERS_FAILED, members.Status()));
    else
        ShowStatus(IDC_MEMBER_STATUS, IDS_COMPLETE);
}

void ListWorker::CheckMember(const char* list, const char* member)
{
    const std::string name(orvex::WithoutRemark(member));
    // A pattern stands for whoever matches it, now or later.
    if (name.find_first_of("*?") != name.npos)
        return;

    const std::scoped_lock hold(m_run.repairLock);
    Name object;
    const VEV_STATUS status = Directory().Resolve(name.c_str(), object);
    if (wire::MeansNoObject(status)) {
        ++m_count.invalid;
        Print(IDS_INVALID_NAME, member);
        // Whoever has been renamed since the login still has the rights of the former name. And when the last name
        // leaves an administrator list, everybody is an administrator.
        if (PlainCapitals(name) == PlainCapitals(m_run.groups.user.c_str()))
            Print(IDS_OWN_FORMER_NAME);
        else if (m_settings.RemoveOld && m_run.lostNicknames.empty())
            Remove(list, member, m_count.removed);
    } else if (status) {
        NoteNotChecked(member, status);
    } else {
        CheckClass(list, member, object);
    }
}

void ListWorker::CheckClass(const char* list, const char* member, const Name& object)
{
    const std::string name(orvex::WithoutRemark(member));
    VEV_ASSOC_RECORD record;
    Name spelling;
    VEV_STATUS status = Directory().ReadRecord(name.c_str(), VEV_CLASS_NICKNAME, record, spelling);
    if (status == VEV_OK) {
        ++m_count.nicknames;
        Print(IDS_MEMBER_IS_NICKNAME, member, object);
        const std::string remark = member + name.size();
        if (m_settings.ReplaceNicks && Add(list, object.c_str() + remark, spelling))
            Remove(list, member, m_count.replaced);
        return;
    }

    if (IsOtherClass(status))
        status = Directory().ReadRecord(name.c_str(), VEV_CLASS_LIST, record, spelling);
    if (status == VEV_OK) {
        ++m_count.nested;
        Print(IDS_MEMBER_IS_LIST, member);
    } else if (!IsOtherClass(status)) {
        NoteNotChecked(member, status);
    }
}

/// True when the member is on the list afterwards.
bool ListWorker::Add(const char* list, const std::string& member, const Name& nickname)
{
    switch (const VEV_STATUS status = VevAddSDvMember(Directory(), member.c_str(), list)) {
    case VEV_OK:
        Print(IDS_MEMBER_ADDED, member, list);
        return true;
    case VEV_DV_ALREADY_MEMBER:
        Print(IDS_ALREADY_MEMBER, member);
        return true;
    default:
        Print(IDS_ADDING_MEMBER_FAILED, status, nickname, list);
        return false;
    }
}

void ListWorker::Remove(const char* list, const char* member, Counter& removals)
{
    if (const VEV_STATUS status = VevDeleteSDvMember(Directory(), member, list))
        return Print(IDS_REMOVING_FAILED, status, member, list);
    ++removals;
    Print(IDS_MEMBER_REMOVED, member, list);
}

} // namespace

std::unique_ptr<Worker> MakeListWorker(Run& run)
{
    return std::make_unique<ListWorker>(run);
}

} // namespace optimizer
