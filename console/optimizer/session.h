// The logged-in user's session with the directory, for a scope.
#pragma once

#include "lib/wire/outcome.h"
#include "orvex/convert.h"
#include "orvex/directory.h"
#include "platform/base/fixed_string.h"

#include <string>

namespace optimizer {

using Name = base::FixedString<VEV_NAME_SIZE>;

class Session {
public:
    Session() = default;
    Session(const Session&) = delete;
    Session& operator=(const Session&) = delete;
    ~Session() { VevEndDvSession(&m_session); }

    VEV_STATUS Start(uint16_t charset) { return VevStartDvSession(nullptr, charset, nullptr, &m_session); }
    operator VEV_DV_SESS*() { return &m_session; }

    /// The name of the object for which `name` stands, through any nicknames.
    VEV_STATUS Resolve(const char* name, Name& object)
    {
        uint16_t size = Name::kSize;
        return VevFormatSDvName(&m_session, name, object.data(), &size);
    }

    /// An object's main record, and its name as the directory spells it.
    VEV_STATUS ReadRecord(const char* name, uint16_t objectClass, VEV_ASSOC_RECORD& record, Name& spelling)
    {
        uint16_t size = Name::kSize;
        return VevGetSDvAssocRecord(&m_session, VEV_RECORD_MAIN, name, objectClass, &record, spelling.data(), &size,
                                    nullptr, nullptr);
    }

private:
    VEV_DV_SESS m_session{};
};

/// To the directory, names that are the same in plain capitals are the same.
inline std::string PlainCapitals(std::string name)
{
    VevConvLatin1ToUpAscii(name.data());
    return name;
}

/// Whether it has answered that it holds no object of the class asked for under a name.
constexpr bool IsOtherClass(VEV_STATUS status)
{
    return status == VEV_DV_WRONG_CLASS || wire::MeansNoObject(status);
}

} // namespace optimizer
