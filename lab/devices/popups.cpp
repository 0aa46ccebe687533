// The redirector's requests from the pop-up program.
#include "lab/devices/redirector.h"
#include "lab/shared/host_calls.h"
#include "lab/shared/popup_check.h"

namespace lab {
namespace {

NTSTATUS NoteStart(VEV_RDR_REQUEST& request)
{
    // A start from another service is turned down before it is recorded.
    if (request.service_id != VEV_RDR_POPUP_SERVICE)
        return kNtInvalidRequest;
    RecordHostCall("driver redirector pop-up started");
    return base::kNtSuccess;
}

NTSTATUS CheckPopup(VEV_RDR_REQUEST& request)
{
    // Without a prepared answer the pop-up is shown.
    request.value = PopupAnswer().value_or(VEV_POPUP_SHOW);
    RecordHostCall("driver redirector pop-up check");
    return base::kNtSuccess;
}

// Each object ties a request code to its handler, and nothing else in this file refers to the
// handlers.
const RedirectorRequest kStarted(VEV_RDR_POPUP_STARTED, NoteStart);
const RedirectorRequest kCheck(VEV_RDR_POPUP_CHECK, CheckPopup);

} // namespace
} // namespace lab
