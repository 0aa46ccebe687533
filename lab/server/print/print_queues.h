// The print service's queues: one for each service of the print type in the directory. Nothing ever prints, so a job
// stays until it is deleted.
#pragma once

#include "lab/server/directory/directory.h"

#include <ctime>
#include <list>

namespace lab {

// The service's statuses
constexpr uint16_t kPrintDenied = 602;
constexpr uint16_t kPrintDuplicate = 604;
constexpr uint16_t kPrintBadArgument = 606;
constexpr uint16_t kPrintQueueClosed = 608;
constexpr uint16_t kPrintNoSuchObject = 614;
constexpr uint16_t kPrintNoSuchJob = 616;

struct PrintJob {
    static constexpr uint32_t kSpooling = 0x1;
    static constexpr uint32_t kPrinting = 0x2;
    static constexpr uint32_t kWaiting = 0x4;
    static constexpr uint32_t kHeld = 0x10;
    static constexpr uint32_t kDeleted = 0x80;

    uint32_t number = 0;
    uint32_t state = kSpooling;
    std::string owner;
    /// The credential with which it was created.
    VEV_NONCE creator{};
    uint16_t flags = 0;
    uint16_t options = 0;
    std::time_t created = 0;
    /// These three as they travel. The extension starts with the name of the paper format.
    Bytes startTime;
    Bytes deleteAfter;
    Bytes extension;
    uint16_t fileCount = 0;
    /// Without the file marks.
    std::string data;
};

struct PaperFormat {
    std::string name;
    uint16_t width;
    uint16_t lines;
};

struct PrintDestination {
    std::string name;
    std::string paperFormat;
    std::string text;
    /// The settings and the short text, and the data with its length, as they travel.
    Bytes settings;
    Bytes data;
};

struct PrintFilter {
    std::string name;
    /// As it travels.
    Bytes record;
    std::string content;
};

struct PrintQueue {
    static constexpr uint16_t kQueuing = 0x1;
    static constexpr uint16_t kPrinting = 0x6;

    std::string name;
    /// It knows the older procedures, and only those.
    bool isOlder = false;
    uint16_t switches = kQueuing | kPrinting;
    uint32_t maxJobs = 0; ///< 0 for no limit
    std::vector<std::string> operators;
    /// The whole settings record, as it travels.
    Bytes settings;

    /// In the order in which they will print; those that are being spooled among them.
    std::list<PrintJob> jobs;
    uint32_t lastNumber = 0;
    std::vector<PaperFormat> paperFormats;
    std::vector<PrintDestination> destinations;
    std::vector<PrintFilter> filters;
    std::optional<PrintFilter> arrivingFilter;

    /// Fails the call when there is none.
    std::list<PrintJob>::iterator FindJob(uint32_t number, bool spooling = false);
    /// Gives the job its number; fails the call when the queue is closed or full.
    PrintJob& Accept(PrintJob job);
};

/// A call to a queue, after its credential.
struct QueueCall {
    Call& call;
    Decoder& in;
    Encoder& out;
    PrintQueue& queue;
    VEV_NONCE credential;
    std::string user;
    /// An operator of the queue, or an administrator of its group.
    bool isOperator;
};

class PrintQueues {
public:
    static constexpr uint16_t kInterface = 5007;

    enum class Who {
        AnyUser,
        Operators,
    };

    explicit PrintQueues(Network& network);

    /// Serves a procedure whose request starts with a credential.
    void Serve(uint16_t procedure, Who who, std::function<void(QueueCall&)> handler);

    /// Each fails the call when there is none.
    PrintQueue& At(const Call& call);
    PrintQueue& Named(std::string_view name);

private:
    PrintQueue& Behind(const Address& address);
    PrintQueue& QueueOf(const DirectoryObject& service);

    Network& m_network;
    Directory& m_directory;
    std::map<std::string, PrintQueue> m_queues;
    std::map<Address, PrintQueue*> m_byAddress;
};

/// Fails the call unless its user may change the job.
void CheckOwner(const QueueCall& call, const PrintJob& job);

/// Answers with one page of `items`: the next cursor, a count, and what `put` writes for each.
template <typename Item, typename Put>
void PutPrintPage(QueueCall& call, const std::vector<Item>& items, const Put& put, size_t pageSize = 16)
{
    const size_t first = std::min<size_t>(call.in.U16(), items.size());
    const size_t end = std::min(first + pageSize, items.size());
    call.out.U16(end < items.size() ? end : 0).U16(end - first);
    for (size_t i = first; i < end; ++i)
        put(items[i]);
}

} // namespace lab
