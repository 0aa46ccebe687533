// The thread that examines one kind of object in every group of a run, and writes its findings to a file of its own.
#pragma once

#include "console/optimizer/run.h"
#include "console/optimizer/session.h"
#include "console/optimizer/text_file.h"
#include "platform/appfw/threads.h"

namespace optimizer {

class Worker {
public:
    struct Plan {
        const char* fileName;
        uint16_t objectClass;
        /// Of the session that lists the objects, and of the one that examines them.
        uint16_t listingCharset;
        uint16_t checkingCharset;
        UINT statusLine;
        /// A second line, for the members or mailboxes of an object; 0 when there is none.
        UINT detailLine = 0;
    };

    Worker(Run& run, const Plan& plan) : m_run(run), m_plan(plan) {}
    virtual ~Worker();

    /// `finished` is called once, whatever happens, and usually on the new thread.
    void Start(std::function<void()> finished);
    void Wait() const { m_thread.Wait(); }

    /// Once it has finished: adds its findings to the report. False when their file cannot be read.
    bool AppendFindings(TextFile& report) const;
    /// The file lasts as long as this object.
    std::string FilePath() const;

protected:
    /// Runs before the objects of each group. An answer other than an empty one says why the group is passed over.
    virtual std::string PrepareGroup() { return {}; }
    virtual void Check(const char* name) = 0;

    Session& Directory() { return m_sessions->checking; }

    template <typename... Values>
    void ShowStatus(UINT line, UINT text, const Values&... values)
    {
        m_run.status.Set(line, appfw::FormatText(text, values...));
    }

    /// Sets what is written ahead of the next finding, so that objects without findings stay out of the report.
    void SetHead(std::string_view name, bool ruled);
    void WriteHead() { m_file.Write(std::exchange(m_head, {})); }
    bool IsHeadWritten() const { return m_head.empty(); }
    void Write(std::string_view text);

    template <typename... Values>
    void Print(UINT text, const Values&... values)
    {
        Write(appfw::FormatText(text, values...));
    }

    /// These two say so in the report, and on the status line when the work is done.
    void NoteNotChecked(const char* name, VEV_STATUS status);
    void NoteBrokenOff(std::string_view subject, std::string_view reason);

    Run& m_run;

private:
    struct Sessions {
        Session listing;
        Session checking;
    };

    void Work();
    std::string CheckGroup(const std::string& pattern);
    void ShowOutcome();

    Plan m_plan;
    appfw::WorkerThread m_thread;
    TextFile m_file;
    std::optional<Sessions> m_sessions;
    std::string m_head;
    std::string m_lastFailure;
    /// Why the file is not this run's findings, if it is not.
    std::string m_fileFailure;
};

std::unique_ptr<Worker> MakeListWorker(Run& run);
std::unique_ptr<Worker> MakeNicknameWorker(Run& run);
std::unique_ptr<Worker> MakeUserWorker(Run& run);
std::unique_ptr<Worker> MakeMailWorker(Run& run);

/// Null for a kind of object that is not examined.
struct Workers {
    std::unique_ptr<Worker> lists, nicknames, users, mail;

    std::vector<Worker*> All() const;
};

} // namespace optimizer
