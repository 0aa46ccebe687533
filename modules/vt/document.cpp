/*
 * Works out which kinds of connection a service can offer, from the options its port reports and
 * from the server's list of programs. The result is kept in the document, where IsAvailable looks
 * it up.
 */
#include "modules/vt/document.h"

namespace vt {

void CZelVTDoc::ReadServiceOptions()
{
    // Starting from a fresh list lets this be called again without doubling entries. Console needs
    // no test.
    m_availableKinds = {Kind::Console};
    if (HasOption("x.29"))
        m_availableKinds.push_back(Kind::X29);
    if (HasOption("fsunix"))
        m_availableKinds.push_back(Kind::Toolkit);
    if (HasSerialLines())
        m_availableKinds.push_back(Kind::Serial);
}

bool CZelVTDoc::HasOption(const char* name) const
{
    // A failed query counts the same as an option that is off.
    uint16_t value = 0;
    return VevGetSvcOptions(&GetSSPort(), name, &value) == VEV_OK && value != 0;
}

bool CZelVTDoc::HasSerialLines()
{
    constexpr uint8_t kWithoutSerialLines = 2;
    const std::string server = GetServerName();
    uint16_t first = 1;
    VEV_PROG_ENUM state{};
    VEV_PROG_DESC program{};
    // `first` and `state` carry the position from one call to the next. A failure or a program
    // type of 0 ends the search, and the first "vt" entry decides the answer.
    while (VevGetSvrPrograms(GetDvSession(), server.c_str(), &first, &state, &program) == VEV_OK && program.type) {
        if (base::TextIn(program.name) == "vt")
            return program.flags[1] != kWithoutSerialLines;
    }
    return false;
}

} // namespace vt
