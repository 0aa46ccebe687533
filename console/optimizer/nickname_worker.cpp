// Finds the nicknames that stand for nothing, or for another nickname.
#include "console/optimizer/nickname_attributes.h"
#include "console/optimizer/resource.h"
#include "console/optimizer/worker.h"

#include <algorithm>
#include <cstring>

namespace optimizer {
namespace {

// A repair stores the names that it has read, so they must keep their accents.
constexpr Worker::Plan kPlan{"nicks.out", VEV_CLASS_NICKNAME, VEV_CHARSET_LATIN1, VEV_CHARSET_LATIN1,
                             IDC_NICKNAME_STATUS};

class NicknameWorker : public Worker {
public:
    explicit NicknameWorker(Run& run) : Worker(run, kPlan) {}

private:
    void Check(const char* nickname) override;
    VEV_STATUS Examine(const char* nickname);
    VEV_STATUS ReadTarget(const char* nickname, Name& target);
    void HandleOrphan(const char* nickname);
    bool MayGiveRights(const char* nickname);
    void Redirect(const char* nickname, const Name& formerTarget, const Name& object);
    bool Recreate(const char* nickname, const Name& formerTarget, const Name& object);
    bool Restore(const char* nickname, const Name& target);
    void RestoreAttributes(const char* nickname, const Attributes& former);
    bool Delete(const char* nickname);

    const NICKCFGSTRUCT& m_settings = m_run.settings.nicknames;
    decltype(Counters::nicknames)& m_count = m_run.counters.nicknames;
};

void NicknameWorker::Check(const char* nickname)
{
    ++m_count.seen;
    ShowStatus(IDC_NICKNAME_STATUS, IDS_PROCESSING_NICKNAME, nickname);
    if (m_settings.ShowAll)
        Write(base::Format("%s\n", nickname));
    if (!m_settings.ShowReal && !m_settings.Validate)
        return;
    if (const VEV_STATUS status = Examine(nickname))
        NoteNotChecked(nickname, status);
}

VEV_STATUS NicknameWorker::Examine(const char* nickname)
{
    Name object;
    VEV_STATUS status = Directory().Resolve(nickname, object);
    if (wire::MeansNoObject(status)) {
        HandleOrphan(nickname);
        return VEV_OK;
    }
    Name target;
    if (status || (status = ReadTarget(nickname, target)))
        return status;

    Name link = target;
    if (m_settings.Validate) {
        if ((status = ReadTarget(target.c_str(), link)))
            return IsOtherClass(status) ? VEV_OK : status;
        ++m_count.nested;
        Print(IDS_NICKNAME_NESTED, nickname);
        if (m_settings.ReplaceNested)
            Redirect(nickname, target, object);
    }
    if (m_settings.ShowReal && m_settings.ShowAll)
        Write(base::Format("'%s' --> '%s' --> ... --> '%s'\n", nickname, link.c_str(), object.c_str()));
    return VEV_OK;
}

VEV_STATUS NicknameWorker::ReadTarget(const char* nickname, Name& target)
{
    VEV_ASSOC_RECORD record;
    Name spelling;
    const VEV_STATUS status = Directory().ReadRecord(nickname, VEV_CLASS_NICKNAME, record, spelling);
    if (status == VEV_OK)
        target = base::TextIn(record.nickname.target);
    return status;
}

void NicknameWorker::HandleOrphan(const char* nickname)
{
    ++m_count.orphaned;
    Print(IDS_NICKNAME_ORPHANED, nickname);
    if (m_settings.CleanOrphaned && m_run.lostNicknames.empty() && Delete(nickname))
        ++m_count.deleted;
}

/// Whether it may be what makes the user an administrator.
bool NicknameWorker::MayGiveRights(const char* nickname)
{
    const std::string administrators =
        VEV_ADMIN_LIST_NAME + std::string(nickname).erase(0, std::strcspn(nickname, "@"));
    uint16_t isOnList = 1;
    uint16_t isUserNamed = 0;
    VevTestSDvMembership(Directory(), nickname, administrators.c_str(), VEV_MEMBER_INDIRECT, &isOnList);
    VevTestSDvMembership(Directory(), m_run.groups.user.c_str(), administrators.c_str(), 0, &isUserNamed);
    return isOnList && !isUserNamed;
}

/// The directory cannot change a nickname's target, so the nickname is deleted and made again.
void NicknameWorker::Redirect(const char* nickname, const Name& formerTarget, const Name& object)
{
    // While it is deleted, the user might have no right to make it again.
    if (MayGiveRights(nickname))
        return Print(IDS_NICKNAME_GIVES_RIGHTS);
    Attributes attributes;
    if (const VEV_STATUS status = ReadAttributes(Directory(), nickname, attributes))
        return NoteBrokenOff(nickname, appfw::FormatText(IDS_ATTRIBUTES_UNREAD, status));
    if (Recreate(nickname, formerTarget, object))
        return RestoreAttributes(nickname, attributes);
    // Whoever adds it again needs its description too.
    for (const Attribute& attribute : attributes) {
        if (attribute.type == VEV_ATTR_STRING)
            Write("\t" + TextOf(attribute) + "\n");
    }
}

/// True when the nickname exists afterwards.
bool NicknameWorker::Recreate(const char* nickname, const Name& formerTarget, const Name& object)
{
    const std::scoped_lock hold(m_run.repairLock);
    if (!Delete(nickname)) {
        // A deletion whose answer went astray has happened all the same. Only seeing the nickname rules that out.
        Name target;
        return ReadTarget(nickname, target) == VEV_OK || Restore(nickname, formerTarget);
    }
    if (const VEV_STATUS status = VevAddSDvNickname(Directory(), nickname, object.c_str())) {
        Print(IDS_ADDING_NICKNAME_FAILED, status, nickname);
        return Restore(nickname, formerTarget);
    }
    ++m_count.replaced;
    Print(IDS_NICKNAME_ADDED, nickname);
    return true;
}

bool NicknameWorker::Restore(const char* nickname, const Name& target)
{
    const VEV_STATUS status = VevAddSDvNickname(Directory(), nickname, target.c_str());
    if (status == VEV_OK) {
        Print(IDS_NICKNAME_RESTORED, nickname, target);
    } else if (status != VEV_DV_EXISTS) {
        const std::string loss = appfw::FormatText(IDS_NICKNAME_LOST, nickname, target);
        m_run.lostNicknames += loss;
        NoteBrokenOff(nickname, loss);
        return false;
    }
    return true;
}

void NicknameWorker::RestoreAttributes(const char* nickname, const Attributes& former)
{
    Attributes present;
    ReadAttributes(Directory(), nickname, present);
    for (const Attribute& attribute : former) {
        if (std::ranges::count(present, attribute) || !WriteAttribute(Directory(), nickname, attribute))
            continue;
        if (const VEV_STATUS status = WriteAttribute(Directory(), nickname, attribute)) {
            NoteBrokenOff(nickname,
                          appfw::FormatText(IDS_ATTRIBUTE_LOST, attribute.id.vendor, attribute.id.attribute, status));
            Write("\t" + TextOf(attribute) + "\n");
        }
    }
}

bool NicknameWorker::Delete(const char* nickname)
{
    const VEV_STATUS status = VevDeleteSDvNickname(Directory(), nickname);
    if (status)
        Print(IDS_DELETING_FAILED, status, nickname);
    else
        Print(IDS_NICKNAME_DELETED, nickname);
    return status == VEV_OK;
}

} // namespace

std::unique_ptr<Worker> MakeNicknameWorker(Run& run)
{
    return std::make_unique<NicknameWorker>(run);
}

} // namespace optimizer
