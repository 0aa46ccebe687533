// Which document and which window each type of value gets.
#pragma once

#include "attredit/documents/attribute_doc.h"

namespace attredit {

/// A document with its window, still without an attribute. Null when it could not be made.
std::shared_ptr<CAttributeDoc> OpenDocument(appfw::MdiFrame& frame, ValueType type);

} // namespace attredit
