// The mail service's remote procedures.
#pragma once

#include "lib/wire/outcome.h"
#include "lib/wire/rpc.h"
#include "orvex/mail.h"

namespace mail {

/// Whether a request is sent a second time when the transport fails.
enum class Tries {
    One,
    Two,
};

struct Procedure {
    rpc::Procedure remote;
    Tries tries = Tries::One;
    /// How the service refuses a change that it has made already.
    Status madeBefore = VEV_OK;
};

constexpr rpc::Interface kMail{4};
constexpr rpc::Interface kOlderMail{36};

// Sessions
constexpr Procedure kOpenSession{{kMail, 75, 150_ticks}};
constexpr Procedure kOpenSessionVariant{{kMail, 83, 150_ticks}};
constexpr Procedure kOpenOlderSession{{kOlderMail, 25, 150_ticks}};
constexpr Procedure kGetCapabilities{{kMail, 91, 75_ticks}};
constexpr Procedure kEndSession{{kOlderMail, 2, 75_ticks}};
constexpr Procedure kRequestAdminAccess{{kMail, 38, 75_ticks}};
constexpr Procedure kChangeMailbox{{kMail, 50, 75_ticks}, Tries::Two};
constexpr Procedure kShareMailbox{{kMail, 60, 75_ticks}};
constexpr Procedure kShareMailbox2{{kMail, 84, 75_ticks}};
constexpr Procedure kGetShareAccess{{kMail, 61, 75_ticks}};
constexpr Procedure kSetShareAccess{{kMail, 62, 75_ticks}};

// Mailboxes
constexpr Procedure kCountNewMessages{{kMail, 3, 75_ticks}, Tries::Two};
constexpr Procedure kGetMailboxInfo{{kMail, 5, 200_ticks}, Tries::Two};
constexpr Procedure kGetMailboxStats{{kMail, 34, 1600_ticks}, Tries::Two};
constexpr Procedure kMoveMailboxOlder{{kMail, 26, 75_ticks}};
constexpr Procedure kMoveMailbox{{kMail, 33, 75_ticks}};
constexpr Procedure kListMailboxes{{kMail, 27, 75_ticks}, Tries::Two};
constexpr Procedure kVerifyMailboxMove{{kMail, 29, 75_ticks}};
constexpr Procedure kGetChangeRecords{{kMail, 59, 75_ticks}, Tries::Two};

// Folders
constexpr Procedure kCreateFolder{{kMail, 22, 75_ticks}};
constexpr Procedure kDeleteFolder{{kMail, 23, 300_ticks}};
constexpr Procedure kRenameFolder{{kMail, 24, 75_ticks}};
constexpr Procedure kGetFolders{{kMail, 71, 75_ticks}, Tries::Two};
constexpr Procedure kSetLongName{{kMail, 72, 75_ticks}};
constexpr Procedure kGetTreeFolders{{kMail, 86, 75_ticks}, Tries::Two};
constexpr Procedure kCreateTreeFolder{{kMail, 87, 75_ticks}};
constexpr Procedure kDeleteTreeFolder{{kMail, 88, 75_ticks}};
constexpr Procedure kMoveTreeFolder{{kMail, 89, 75_ticks}};
constexpr Procedure kEmptyTreeFolder{{kMail, 90, 75_ticks}};

// Envelopes
constexpr Procedure kNewMessageId{{kOlderMail, 30, 75_ticks}};
constexpr Procedure kReadLegacyPiece{{kMail, 7, 75_ticks}, Tries::Two};
constexpr Procedure kStoreLegacyPiece{{kOlderMail, 13, 75_ticks}, Tries::Two};
constexpr Procedure kStoreFields{{kMail, 51, 75_ticks}};
constexpr Procedure kReadFields{{kMail, 54, 75_ticks}};
constexpr Procedure kListFields{{kMail, 68, 75_ticks}, Tries::Two};

// Content
constexpr Procedure kReadText{{kMail, 8, 75_ticks}, Tries::Two};
constexpr Procedure kReadPart{{kMail, 16, 75_ticks}, Tries::Two};
constexpr Procedure kReadLargePiece{{kMail, 67, 75_ticks}};
constexpr Procedure kGetPartSize{{kMail, 63, 75_ticks}, Tries::Two};
constexpr Procedure kGetTextSize{{kMail, 6, 75_ticks}, Tries::Two};
constexpr Procedure kStoreText{{kOlderMail, 14, 75_ticks}, Tries::Two};
constexpr Procedure kStorePart{{kOlderMail, 15, 75_ticks}, Tries::Two};
constexpr Procedure kStoreLargePiece{{kOlderMail, 52, 75_ticks}, Tries::Two};
constexpr Procedure kStoreComments{{kMail, 45, 75_ticks}, Tries::Two};
constexpr Procedure kGetMessageInfo{{kMail, 35, 75_ticks}, Tries::Two};

// Messages
constexpr Procedure kListFolder{{kMail, 21, 75_ticks}, Tries::Two};
constexpr Procedure kMaskList{{kMail, 47, 75_ticks}, Tries::Two};
constexpr Procedure kDeleteMessage{{kMail, 9, 300_ticks}, Tries::Two, VEV_MAIL_NO_MESSAGE};
constexpr Procedure kShredMessage{{kMail, 81, 300_ticks}, Tries::Two, VEV_MAIL_NO_MESSAGE};
constexpr Procedure kMoveMessage{{kMail, 17, 75_ticks}, Tries::Two, VEV_MAIL_NO_MESSAGE};
constexpr Procedure kCopyMessage{{kMail, 82, 75_ticks}, Tries::Two};
constexpr Procedure kSendMessage{{kMail, 12, 75_ticks}, Tries::Two};
constexpr Procedure kSendCertification{{kMail, 69, 75_ticks}, Tries::Two};
constexpr Procedure kForward{{kMail, 46, 75_ticks}};
constexpr Procedure kForwardOlder{{kMail, 10, 75_ticks}, Tries::Two};
constexpr Procedure kDetachUndeliverable{{kMail, 18, 300_ticks}, Tries::Two, VEV_MAIL_NO_MESSAGE};
constexpr Procedure kRecoverUndeliverable{{kMail, 74, 300_ticks}, Tries::Two};
constexpr Procedure kRedirectNotification{{kMail, 78, 600_ticks}};
constexpr Procedure kSendNotification{{kMail, 79, 300_ticks}};
constexpr Procedure kCopyAttachments{{kMail, 93, 75_ticks}};

// Queries and indexes
constexpr Procedure kPrepareQuery{{kMail, 55, 75_ticks}};
constexpr Procedure kRunQuery{{kMail, 56, 600_ticks}};
constexpr Procedure kCloseQuery{{kMail, 57, 75_ticks}};
constexpr Procedure kReadQuery{{kMail, 58, 75_ticks}};
constexpr Procedure kListIndexes{{kMail, 64, 75_ticks}, Tries::Two};
constexpr Procedure kAddIndex{{kMail, 65, 800_ticks}, Tries::Two};
constexpr Procedure kRemoveIndex{{kMail, 66, 75_ticks}, Tries::Two, VEV_MAIL_UNKNOWN_FIELD};
constexpr Procedure kResetIndexes{{kMail, 70, 800_ticks}, Tries::Two};

/// The statuses below this one are the transport's.
constexpr bool IsTransportFailure(Status status)
{
    return status != VEV_OK && status < VEV_TRANSPORT_ERROR;
}

/// Runs `attempt`, and once more when the transport fails. A change may have been made although its answer was lost:
/// `madeBefore` then says so, and an outage hides nothing.
template <typename Attempt>
Status Retried(const Attempt& attempt, Status madeBefore = VEV_OK)
{
    const Status first = attempt();
    if (!IsTransportFailure(first))
        return first;
    const Status repeated = attempt();
    if (!wire::MayBeDone(first))
        return repeated;
    if (repeated == madeBefore)
        return VEV_OK;
    return wire::IsOutage(repeated) ? first : repeated;
}

/// A first try may leave the reply fields partly filled, so no variable may be among both `in` and `out`.
template <typename Request, typename Answer>
Status Call(const VEV_PORT& port, const Procedure& procedure, const Request& in, const Answer& out)
{
    const auto attempt = [&] { return rpc::Call(port, procedure.remote, in, out); };
    return procedure.tries == Tries::Two ? Retried(attempt, procedure.madeBefore) : attempt();
}

} // namespace mail
