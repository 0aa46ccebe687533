#include "attredit/application/document_kinds.h"

#include "attredit/documents/boolean_doc.h"
#include "attredit/documents/hex_doc.h"
#include "attredit/documents/string_doc.h"
#include "attredit/frames/child_frames.h"
#include "attredit/views/boolean_view.h"
#include "attredit/views/integer_view.h"
#include "platform/appfw/mdi_frame.h"

namespace attredit {
namespace {

template <typename Document, typename Window>
std::shared_ptr<CAttributeDoc> Open(appfw::MdiFrame& frame)
{
    const auto document = std::make_shared<Document>();
    return frame.OpenDocument(document, {IDR_DOCUMENT, [] { return std::make_unique<Window>(); }}) ? document : nullptr;
}

} // namespace

std::shared_ptr<CAttributeDoc> OpenDocument(appfw::MdiFrame& frame, ValueType type)
{
    switch (type) {
    case kBoolean:
        return Open<CAttributeNullDoc, CChildFrame<CAttrNullView>>(frame);
    case kRaw:
        return Open<CAttributeHexDoc, CAttrSplitView>(frame);
    case kInteger:
        return Open<CAttributeIntegerDoc, CChildFrame<CAttrIntegerView>>(frame);
    case kString:
    case kAsn1:
        return Open<CAttributeStringDoc, CChildFrame<CAttrStringView>>(frame);
    default:
        return nullptr;
    }
}

} // namespace attredit
