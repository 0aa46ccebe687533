#include "client/printcapture/redirector/job.h"

#include "client/printcapture/document_name.h"
#include "client/providers/print/resources/resource_ids.h"
#include "client/shared/login_state.h"
#include "orvex/client_common.h"
#include "orvex/messages.h"
#include "orvex/print_backend.h"
#include "platform/base/library.h"
#include "platform/base/strings.h"
#include "platform/base/wide_strings.h"

namespace capture {
namespace {

std::string TextSetting(uint32_t port, uint32_t function)
{
    char text[VEV_PSB_TEXT_SIZE] = "";
    PsbPsFunction(port, function, text);
    return text;
}

} // namespace

void Job::NotePrinter()
{
    const std::scoped_lock lock(m_lock);
    char name[VEV_PSB_TEXT_SIZE];
    if (!PsbGetQueue(m_port, name))
        return;
    const Destination destination{name, client::LoggedInUser(), DocumentName()};
    if (destination == m_destination)
        return;
    End();
    m_destination = destination;
}

void Job::Write(const std::function<std::span<char>()>& take)
{
    const std::scoped_lock lock(m_lock);
    if (m_isOpen && PsbCountDown(m_port) == 0)
        End();
    if (!m_isOpen)
        Begin();
    // Not later, because the client may end the document as soon as its data is taken.
    RestartCountDown();
    std::span<char> data = take();
    // The provider remembers a failure, and then does not queue the document.
    for (DWORD written = 0; m_printer && !data.empty(); data = data.subspan(written)) {
        if (!WritePrinter(m_printer.Get(), data.data(), data.size(), &written) || written == 0)
            break;
    }
}

void Job::Begin()
{
    NotePrinter();
    m_isOpen = true;
    PsbSetState(m_port, VEV_PSB_STATE_JOB_OPEN, TRUE);
    OpenDocument();
    // Not through the back end, whose one place for a signal may be needed for a stop.
    SetEvent(m_started.Get());
}

void Job::OpenDocument()
{
    HANDLE printer = nullptr;
    if (!OpenPrinterA(m_destination.printer.data(), &printer, nullptr))
        return ReportFailure("Open printer %s returned %d.\r\n");
    m_printer.Reset(printer);

    // Wine's ANSI form replaces the reason for a failure with ERROR_INVALID_PARAMETER.
    std::wstring name = base::Widen(m_destination.documentName);
    wchar_t output[] = L"NET:";
    DOC_INFO_1W document{name.data(), output, nullptr};
    m_number = StartDocPrinterW(printer, 1, reinterpret_cast<BYTE*>(&document));
    if (m_number == 0) {
        ReportFailure("Start document on printer %s returned %d.\r\n");
        m_printer.Reset();
    }
}

void Job::ReportFailure(const char* format) const
{
    const int error = GetLastError();
    OrvexLogError(base::Format(format, m_destination.printer.c_str(), error).c_str(), VEV_EVENT_PRINT_ERROR);
    // The program that writes to the port does not learn of it.
    const base::Library texts(LoadResourceLibrary("ORXPRNR.DLL"));
    const std::string target =
        m_destination.printer.empty() ? base::Format("LPT%u", m_port + 1) : m_destination.printer;
    VevSendLocalMsg(
        base::Format(base::LoadText(texts.Get(), IDS_DOCUMENT_FAILED).c_str(), target.c_str(), error).c_str());
}

std::string Job::DocumentName() const
{
    uint32_t noBanner = FALSE;
    PsbPsFunction(m_port, VEV_PSB_GET_NO_BANNER, &noBanner);
    const std::string banner = noBanner ? "" : TextSetting(m_port, VEV_PSB_GET_BANNER);
    return std::string(kSettingsPrefix) + banner + '\\' + TextSetting(m_port, VEV_PSB_GET_FORM);
}

void Job::RestartCountDown()
{
    const std::scoped_lock lock(m_lock);
    // It runs out at 1: only a program that ends the document sets it to 0.
    const int32_t seconds = PsbGetTimeout(m_port);
    PsbSetCounter(m_port, seconds < 0 ? seconds : seconds + 1);
}

void Job::CountDown()
{
    const std::scoped_lock lock(m_lock);
    if (PsbCountDown(m_port) <= 1)
        End();
}

void Job::End()
{
    const std::scoped_lock lock(m_lock);
    if (m_printer)
        EndDocPrinter(m_printer.Get());
    m_printer.Reset();
    m_isOpen = false;
    PsbSetState(m_port, VEV_PSB_STATE_JOB_OPEN, FALSE);
}

void Job::Abandon()
{
    const std::scoped_lock lock(m_lock);
    if (m_printer)
        SetJobA(m_printer.Get(), m_number, 0, nullptr, JOB_CONTROL_CANCEL);
    End();
}

} // namespace capture
