/*
 * Converts a name between character sets, finds out its class, and splits or rebuilds it. Writing
 * one of the spellings fills all four and passes through LookUp, which analyses the ASCII form and
 * asks the directory if need be. BreakName and the three part properties work on each other
 * instead: a new BreakName is split into m_bound.parts, and a new part rebuilds BreakName. Neither
 * of these two asks the directory.
 */
#include "automation/server/objects/name_space.h"

#include "orvex/convert.h"

namespace ole {

using Self = CDirvaleNameSpace;

const DispatchTable& CDirvaleNameSpace::Members() const
{
    // This helper and the next capture by value, because the static table keeps their lambdas long
    // after this call has returned.
    const auto spelling = [](std::string Spellings::*form) {
        return [form](Self& self) { return self.m_spellings.*form; };
    };
    const auto part = [](std::string_view name, std::string NameParts::*field, size_t size, Status tooLong) {
        return Property(
            name, [field](Self& self) { return self.m_bound.parts.*field; },
            [=](Self& self, const std::string& text) { self.FinishStatus(self.SetPart(field, text, size, tooLong)); });
    };
    static const DispatchTable kTable{
        IDirvaleNameSpace,
        {
            Property("ASCIIName", spelling(&Spellings::ascii), Reported(&Self::SetPlainName)),
            Property("MacintoshName", spelling(&Spellings::macintosh), Reported(&Self::SetPlainName)),
            Property("Latin1Name", spelling(&Spellings::latin1), Reported(&Self::SetLatin1Name)),
            Property("PCMultiName", spelling(&Spellings::pc), Reported(&Self::SetPcName)),
            ReadOnly("UpperASCIIName",
                     [](Self& self) { return Converted(self.m_spellings.latin1, VevConvLatin1ToUpAscii); }),
            ReadOnly("FormattedName", &Self::FullName),
            ReadOnly("ObjectType", [](Self& self) { return self.m_bound.classCode; }),
            Property("BreakName", &Self::m_breakName, Reported(&Self::SetBreakName)),
            part("ItemName", &NameParts::item, VEV_ITEM_NAME_SIZE, VEV_DV_ITEM_TOO_LONG),
            part("GroupName", &NameParts::group, VEV_NAME_PART_SIZE, VEV_DV_GROUP_TOO_LONG),
            part("OrganizationName", &NameParts::organization, VEV_NAME_PART_SIZE, VEV_DV_ORG_TOO_LONG),
        },
        {StatusMembers()}};
    return kTable;
}

Status CDirvaleNameSpace::SetPlainName(const std::string& name)
{
    return LookUp({name, name, name, name});
}

Status CDirvaleNameSpace::SetLatin1Name(const std::string& name)
{
    // The order is that of Spellings: ASCII, Latin-1, PC, Macintosh. The Macintosh form is the
    // name as given, without conversion.
    return LookUp({Converted(name, VevConvLatin1ToAscii), name, Converted(name, VevConvLatin1ToPcm), name});
}

Status CDirvaleNameSpace::SetPcName(const std::string& name)
{
    return LookUp({Converted(name, VevConvPcmToAscii), Converted(name, VevConvPcmToLatin1), name, name});
}

Status CDirvaleNameSpace::LookUp(Spellings spellings)
{
    m_spellings = std::move(spellings);
    const Status analysis = AnalyseName(m_spellings.ascii, Nicknames::Keep);
    // Only kObjectName needs the directory; for another class the analysis is the answer. If the
    // lookup below fails, ObjectType stays kObjectName.
    if (m_bound.classCode != kObjectName)
        return analysis;
    ResolvedObject object;
    const Status status = ResolveObjectName(Session(), m_spellings.ascii, object);
    if (!status)
        m_bound.classCode = object.classCode;
    return status;
}

Status CDirvaleNameSpace::SetBreakName(const std::string& name)
{
    m_breakName = name;
    // Cleared first, so that a name that cannot be split does not show the parts of the one
    // before.
    m_bound.parts = {};
    return name.empty() ? VEV_OK : SplitName(name, m_bound.parts);
}

Status CDirvaleNameSpace::SetPart(std::string NameParts::*part, const std::string& text, size_t size, Status tooLong)
{
    // The longest text accepted has size - 1 characters, and a refused one changes nothing.
    if (text.size() >= size)
        return tooLong;
    m_bound.parts.*part = text;
    m_breakName = BuildName(m_bound.parts);
    // A name of asterisks alone names nothing, so BreakName and all the parts are emptied, even if
    // the client wrote the asterisk itself.
    const bool saysNothing = m_breakName == "*@*@*" || m_breakName == "*@*" || m_breakName == "*";
    return saysNothing ? SetBreakName({}) : VEV_OK;
}

} // namespace ole
