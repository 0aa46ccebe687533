#include "platform/appfw/guarded.h"

namespace appfw {
namespace {

void ShowInMessageBox()
{
    try {
        throw;
    } catch (const std::bad_alloc&) {
        ShowMessage("There is not enough memory to complete the operation.", MB_ICONERROR);
    } catch (const std::exception& failure) {
        ShowMessage(failure.what(), MB_ICONERROR);
    } catch (...) {
        ShowMessage("The operation failed unexpectedly.", MB_ICONERROR);
    }
}

void (*currentReporter)() = ShowInMessageBox;

} // namespace

void ReportCurrentException()
{
    currentReporter();
}

void SetExceptionReporter(void (*reporter)())
{
    currentReporter = reporter;
}

} // namespace appfw
