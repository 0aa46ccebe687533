/*
 * Answers every member of the interface with a value fixed when the table is built. Constant makes
 * the properties and Answer the methods, and both copy the value into a lambda that ignores the
 * object, so calls share no state and need no order. The table takes in no StatusMembers, and its
 * own ObjectErrorCode stays 0.
 */
#include "automation/server/objects/dvda_query.h"

namespace ole {
namespace {

using Text = const std::string&;

// A write is accepted and dropped without storing a status, unlike a write to a ReadOnly property.
template <typename Value>
appfw::DispatchMember Constant(std::string_view name, Value value)
{
    return Property(
        name, [value](CDvdaQuery&) { return value; }, [](CDvdaQuery&, const VARIANT&) {});
}

// The explicit arguments all go to Parameter, and Result follows the value: 0 makes it int, none
// leaves bool. Out parameters and buffers stay as the caller passed them.
template <typename... Parameter, typename Result = bool>
appfw::DispatchMember Answer(std::string_view name, Result result = true)
{
    return Method(name, [result](CDvdaQuery&, Parameter...) { return result; });
}

} // namespace

const DispatchTable& CDvdaQuery::Members() const
{
    static const DispatchTable kTable{
        IDvdaQuery,
        {
            Constant("QueryNamePattern", std::string()),
            Constant("InternationalCharacters", true),
            Constant("ObjectErrorCode", 0),
            Constant("ActiveObject", true),
            Constant("ErrorString", std::string()),
            Constant("MaxSearchParameters", 0),
            Constant("DefinedSearchParameters", 0),
            Answer<Text, int32_t, int32_t, int32_t, TextBuffer>("AddSearchParameters", 0),
            Answer<Text, int32_t, int32_t>("DeleteSearchParameters"),
            Answer<int32_t, Text, int32_t&, int32_t&, int32_t&, TextBuffer>("ReadSearchParameters"),
            Answer<>("SubmitQuery"),
            Answer<TextBuffer>("ReadNextMatch"),
            Answer<TextBuffer>("ReadPreviousMatch"),
            Answer<>("PositionReadAtStart"),
            Answer<>("PositionReadAtEnd"),
            Answer<Text, int32_t&, int32_t&, int32_t&, TextBuffer>("GetSearchAttributeValue"),
            Answer<Text, int32_t&>("GetObjectType"),
            Answer<Text, int32_t, TextBuffer>("IsAnDvdaMember"),
        }};
    return kTable;
}

} // namespace ole
