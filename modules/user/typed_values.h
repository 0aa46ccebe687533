// What administrators type in more than one place: names, passwords and expiration dates.
#pragma once

#include "automation/client/user_driver.h"
#include "modules/objects/home_group.h"
#include "platform/appfw/dialog.h"
#include "platform/base/memory.h"

namespace user {

using modules::HomeGroup;
using modules::kLongestDescription;
using modules::kLongestName;

/// The content of a password edit, for as long as it is needed.
class TypedPassword {
public:
    explicit TypedPassword(const appfw::CWnd& edit) : m_text(edit.GetText()) {}

    const std::string& Text() const { return m_text; }

private:
    std::string m_text;
    base::WipeOnExit m_wipe{m_text.data(), m_text.size()};
};

/// Follows a click on "Expires": offers the last day of this year, or empties and disables the edit.
void OfferExpirationDate(const appfw::CDialog& dialog, UINT checkBox, UINT edit);
/// False for a text that is no date, or a date that is past or too far ahead.
bool SetExpiration(dirvale::CDirvaleUserDriver& user, const std::string& date);

} // namespace user
