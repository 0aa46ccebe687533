#include "tests/api/directory/directory_test.h"
#include "tests/support/sweep.h"

namespace test {
namespace {

constexpr VEV_ATTR_ID kDescription{0, 1};

/// A closed session, since the lab is reset before each call.
struct FreshSession : VEV_DV_SESS {
    FreshSession() { VevInitDvSession(VEV_CHARSET_PC, nullptr, this); }
    operator VEV_DV_SESS*() { return this; }
};

/// A number that a call reads and changes, for the length of that call.
template <typename T>
struct InOut {
    T value;
    operator T*() { return &value; }
};
using Word = InOut<uint16_t>;
using Long = InOut<uint32_t>;

Fenced<char> NameBuffer()
{
    return Fenced<char>(VEV_NAME_SIZE);
}

SweepRow MainRecord(const char* name, uint16_t objectClass)
{
    return {name, kReadRecord, [=] {
                return VevGetSDvAssocRecord(FreshSession(), VEV_RECORD_MAIN, name, objectClass,
                                            Fenced<VEV_ASSOC_RECORD>(), NameBuffer(), Word{64}, nullptr, nullptr);
            }};
}

TEST(DirectorySweep, NamesAndObjects)
{
    using Page = Fenced<VEV_ASSOC_RECORD>;
    static const VEV_LIST_FILTER all{};
    Sweep({
        {"open", kOpenSession, [] { return VevStartDvSession(nullptr, 1, nullptr, Fenced<VEV_DV_SESS>()); }},
        {"complete", kCompleteName, [] { return VevFormatSDvName(FreshSession(), "Ann", NameBuffer(), Word{64}); }},
        MainRecord("Ann", VEV_CLASS_USER),
        MainRecord("Docs", VEV_CLASS_SERVICE),
        MainRecord("Pepe", VEV_CLASS_NICKNAME),
        MainRecord(kSales, VEV_CLASS_GROUP),
        {"bytes", kReadRecord,
         [] { return VevGetSDvAssocRecord(FreshSession(), 1, kAnn, 1, Page(), 0, 0, Fenced<char>(), Word{1}); }},
        {"names", kListNames, [] { return VevListSDvNames(FreshSession(), "*", 300, 0, &all, Word{0}, Page()); }},
        {"members", {15, 10}, [] { return VevGetSDvListMembers(FreshSession(), "Export", Word{0}, Page()); }},
        {"membership", {15, 9}, [] { return VevTestSDvMembership(FreshSession(), kAnn, "Export", 1, Word{0}); }},
        {"port", {15, 24}, [] { return VevGetSRpcPort(FreshSession(), "Docs", Fenced<VEV_PORT>(), 0, 0); }},
        {"server", {15, 26}, [] { return VevCreateSSvrWkp(FreshSession(), "S2", 7, Fenced<VEV_PORT>()); }},
        {"local name",
         {15, 51},
         [] {
             const auto first = NameBuffer(), second = NameBuffer();
             first[0] = second[0] = '\0';
             return VevGetSDvLocalName(FreshSession(), 0, kAnn, first, second, 0);
         }},
    });
}

TEST(DirectorySweep, Groups)
{
    Sweep({
        {"first groups",
         {15, 52},
         [] { return VevListSDvSvrGroups(FreshSession(), "S1", Word{1}, Fenced<VEV_SVR_GROUPS>(), NameBuffer(), 64); }},
        {"all groups",
         {15, 54},
         [] {
             return VevListSDvSvrAllGroups(FreshSession(), "S1", Word{1}, Fenced<VEV_SVR_ALL_GROUPS>(), NameBuffer(),
                                           64, 0);
         }},
        {"holders", kGroupOperation,
         [] { return VevGetSDvGroupServers(FreshSession(), kSales, 2, Fenced<uint32_t>(2), Long{0}); }},
    });
}

TEST(DirectorySweep, Attributes)
{
    static const VEV_ATTR_ID highest{9, 9};
    Sweep({
        {"read", kReadAttribute,
         [] {
             return VevGetSDvAttr(FreshSession(), kAnn, 1, &kDescription, Long{VEV_ATTR_STRING}, Long{0}, Long{10},
                                  Fenced<char>(10), Long{0});
         }},
        {"write", kWriteAttribute,
         [] { return VevSetSDvAttr(FreshSession(), kAnn, 1, &highest, VEV_ATTR_BINARY, Long{0}, 1, "x", Long{0}); }},
        {"information",
         {9004, 45},
         [] { return VevGetSDvAttrInfo(FreshSession(), kAnn, 1, &kDescription, Long{0}, Long{0}, Long{0}); }},
        {"more information",
         {9004, 60},
         [] {
             return VevGetSDvAttrInfo2(FreshSession(), kAnn, 1, &kDescription, Fenced<VEV_ATTR_INFO>(), Long{64},
                                       NameBuffer());
         }},
        {"scan",
         {9004, 46},
         [] {
             return VevScanSDvAttr(FreshSession(), kAnn, 1, &kDescription, &highest, InOut<VEV_ATTR_ID>{}, Word{3},
                                   Fenced<VEV_ATTR_ID>(3));
         }},
    });
}

} // namespace
} // namespace test
