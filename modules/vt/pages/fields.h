// The controls that several pages and dialogs of a connection have.
#pragma once

#include "modules/vt/connections/connection.h"
#include "platform/appfw/dialog.h"

namespace vt {

/// A text that is refused when it holds one of the separators, unless it was stored so.
void ExchangeValue(appfw::DataExchange& data, UINT id, std::string& text, std::string_view separators,
                   size_t maxLength = 0);

/// The edits IDC_SLOT and IDC_LINE.
void ExchangeCardLine(appfw::DataExchange& data, CardLine& place);
/// Makes their up-down controls step them.
void BindCardLineArrows(appfw::CDialog& dialog);

/// The list IDC_EMULATION.
void ListEmulations(const appfw::CDialog& dialog, Terminal chosen);
Terminal ChosenEmulation(const appfw::CDialog& dialog);

} // namespace vt
