// Creates a user from what the wizard has collected.
#pragma once

#include "modules/user/user_document.h"

namespace user {

/// A descriptive text among the standard attributes.
struct TextAttribute {
    /// The string that names it.
    UINT name;
    int32_t number;
    std::string text;
};

/// Names are in full.
struct NewUser {
    std::string name;
    std::string description;
    std::string nickname;
    bool mustChangePassword = false;
    bool expires = false;
    std::string expirationDate;
    std::vector<TextAttribute> attributes;

    /// The user to copy from.
    std::string source;
    bool copyProfile = false;
    bool copySecurity = false;
    bool copyAttributes = false;
    std::vector<std::string> collections;
};

/// False, after a message, when the user was not created. Whatever fails after that is reported and passed over.
/// Keep `claimed` between tries: it names the user that one of them may have begun.
bool CreateUser(CUserDocument& document, const NewUser& wanted, const std::string& password, std::string& claimed);

} // namespace user
