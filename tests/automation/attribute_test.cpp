/*
 * Drives the automation objects for directory entries, reading the collections and attributes that
 * a view file lists and the values stored in the directory. The fixture names the view first,
 * because an object takes its view when it is bound to a name. After that the calls build on each
 * other: reading moves a cursor through the collections, an empty key means the attribute chosen
 * last, and an offset passed by address moves on with the reading. Refusals are checked by the
 * result, the error code kept in the object and the requests that reached the lab.
 */
#include "automation/client/attribute_view_driver.h"
#include "automation/client/service_driver.h"
#include "tests/automation/object_test.h"

#include <numeric>

namespace test {
namespace {

constexpr char kViewFile[] = "C:\\Lab\\orvex.avd";
const AttributeKey kOwn{.vendor = 77, .number = 1};

class Attributes : public ObjectTest {
protected:
    Attributes() { view.SetPathnameToFile(kViewFile); }

    // Takes temporaries as well as named objects. The read that finds nothing more also puts the
    // cursor back, so the same object can be listed again.
    static Names CollectionsOf(auto&& object)
    {
        Names names;
        while (const auto collection = object.ReadNextCollection())
            names.push_back(collection->name);
        return names;
    }

    CAttrViewDefinitionDriver view;
    CDirvaleUserDriver ann;
};

TEST_F(Attributes, ViewIsReadByIndexAndKey)
{
    EXPECT_EQ(std::tuple(view.PathnameToFile(), view.Author()), std::tuple(kViewFile, lab::kAdministrator));
    int16_t index = 0;
    // value() throws at the end of the filters, so a view without "Users" ends the test rather
    // than looping on.
    while (view.GetFilter(index).value().name != "Users")
        ++index;
    const int32_t users = view.GetFilter(index)->key;
    // The first argument is a position, the second the key of the filter, which need not be equal
    // to the filter's index.
    const ViewEntry contact = view.GetCollectionByFilterId(0, users).value();
    EXPECT_EQ(contact.name, "Contact");
    const AttributeKey address = view.GetAttributesByIds(0, users, contact.key).value();
    EXPECT_EQ(std::tuple(address.name, address.vendor, address.number), std::tuple("Address", 0, 3));
    EXPECT_FALSE(view.GetFilter(-1) || view.GetCollectionByFilterId(0, 999) ||
                 view.GetAttributesByIds(99, users, contact.key));

    // An object keeps the view that it was bound with.
    ann.SetUserName(kAnn);
    view.SetPathnameToFile("C:\\missing.avd");
    EXPECT_FALSE(view.GetFilter(0));
    EXPECT_THAT(CollectionsOf(ann), ElementsAre("Contact", "General", "Login"));
    // Only now does the object take up the new path, and with the file missing it has no
    // collections.
    ann.RenewCollections();
    EXPECT_FALSE(ann.PositionCollectionAtStart());
}

TEST_F(Attributes, LongCollectionComesWholeAndOnce)
{
    view.SetPathnameToFile("C:\\Lab\\long.avd");
    ann.SetUserName(kAnn);
    int32_t expected = 100;
    while (const auto attribute = ann.ReadNextAttribute())
        ASSERT_EQ(attribute->number, expected++);
    EXPECT_EQ(expected, 300);
}

TEST_F(Attributes, EachKindOfObjectHasItsCollections)
{
    EXPECT_THAT(CollectionsOf(List("AdminList@Sales@Acme")), ElementsAre("General", "List"));
    EXPECT_THAT(CollectionsOf(Container("Sales@Acme")), ElementsAre("Contact", "General"));
    CDirvaleServiceDriver service;
    service.SetServiceName("Address Book@Sales@Acme");
    EXPECT_THAT(CollectionsOf(service), ElementsAre("General", "LDAP", "Service"));

    EXPECT_THAT(CollectionsOf(Container("Dev@Acme")), ElementsAre("Contact", "General")) << "a group to be created";

    ann.SetUserName(kAnn);
    // Naming a collection limits the reading of attributes to it, here to a single one.
    ann.SetCurrentCollectionName("Login");
    EXPECT_EQ(ann.ReadNextAttribute().value().name, "Login profile");
    EXPECT_FALSE(ann.ReadNextAttribute());
    ann.SetCurrentCollectionName("Nothing");
    // An unknown name leaves nothing to read, and that empty read starts the cursor over, so the
    // next listing is complete.
    EXPECT_FALSE(ann.ReadNextCollection());
    EXPECT_THAT(CollectionsOf(ann), ElementsAre("Contact", "General", "Login"));
}

TEST_F(Attributes, TextIsWrittenByNameAndReadByNumberInPieces)
{
    ann.SetUserName(kAnn);
    CollectionsOf(ann);
    // Eight characters and the terminator make nine bytes.
    ASSERT_TRUE(ann.WriteAttributeData({"Telephone"}, "555 0199", 9, VEV_ATTR_STRING));

    const AttributeKey telephone{.vendor = 0, .number = 2};
    int32_t offset = 0;
    // Four bytes are read and the offset moves from 0 to 4. The code says that more follows, but
    // this is no error and has no text.
    EXPECT_EQ(ann.ReadAttributeData(telephone, 4, &offset), "555 ");
    EXPECT_EQ(std::tuple(ann.ObjectErrorCode(), ann.ErrorString()), std::tuple(kMoreFollows, ""));
    // The empty key stays with the telephone number, and reading goes on at 4: four digits and the
    // terminator.
    EXPECT_EQ(ann.ReadAttributeData({}, 64, &offset), std::string("0199", 5));
    EXPECT_EQ(std::tuple(ann.AttributeName(), ann.AttributeType(), ann.AttributeByteSize()),
              std::tuple("Telephone", VEV_ATTR_STRING, 9));
    EXPECT_NE(ann.LastModifiedTime(), "");

    offset = 4;
    // Writing at an offset replaces one byte and keeps those around it: the 0 at position 4
    // becomes 7.
    ASSERT_TRUE(ann.WriteAttributeData({}, "7", 1, VEV_ATTR_STRING, &offset));
    EXPECT_EQ(ann.ReadAttributeData({}, 8), "555 7199");
    EXPECT_TRUE(ann.DeleteAttribute(telephone));
    EXPECT_FALSE(ann.GetAttribute(telephone) || ann.AttributeExists());
}

TEST_F(Attributes, ARefusedWriteStillChoosesItsAttribute)
{
    const AttributeKey phone{.vendor = 0, .number = 2}, room{.vendor = 0, .number = 3}, current{};
    ann.SetUserName(kAnn);
    const auto number = ann.ReadAttributeData(phone, 50);
    lab.FailNext(kReadRecord, VEV_DV_BUSY);
    EXPECT_FALSE(ann.WriteAttributeData(room, "Room 5", 6, VEV_ATTR_STRING));
    // The refused write has already moved the choice from the phone to the room, so the empty key
    // must write there and leave the phone number alone.
    EXPECT_TRUE(ann.WriteAttributeData(current, "Room 5", 6, VEV_ATTR_STRING));
    EXPECT_EQ(ann.ReadAttributeData(phone, 50), number);
    lab.FailNext(kReadRecord, VEV_DV_BUSY);
    EXPECT_FALSE(ann.WriteAttributeData(room, "Room 6", 6, VEV_ATTR_STRING));
    // The second refusal has kept the choice and stored nothing, so the earlier text is read.
    EXPECT_EQ(ann.ReadAttributeData(current, 50), "Room 5");
}

TEST_F(Attributes, BadWritesSendNothing)
{
    ann.SetUserName(kAnn);
    // No attribute has been chosen yet, so the empty key refers to nothing.
    EXPECT_FALSE(ann.WriteIntegerAttribute({}, 1));
    ASSERT_TRUE(ann.GetAttribute({"Telephone"}));
    // An unknown name must fail, not fall back on the attribute chosen just before.
    EXPECT_FALSE(ann.WriteAttributeData({"Shoe size"}, "9", 1, VEV_ATTR_STRING));
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_ATTR_NOT_FOUND);
    // "abc" has four bytes with its terminator, so 5 is the first count that reaches beyond the
    // text.
    for (const int32_t count : {-1, 5, 100'000}) {
        EXPECT_FALSE(ann.WriteAttributeData(kOwn, "abc", count, VEV_ATTR_BINARY));
        EXPECT_EQ(ann.ObjectErrorCode(), VEV_DV_BAD_ARGUMENT);
    }
    EXPECT_THAT(lab.Requests(kWriteAttribute), IsEmpty());
}

TEST_F(Attributes, BytesTravelAsHexadecimalDigits)
{
    ann.SetUserName(kAnn);
    // Eleven digits make five bytes, and the odd 7 at the end is dropped. Small and capital digits
    // are both accepted, but reading gives capitals.
    ASSERT_TRUE(ann.WriteByteAttributeData(kOwn, "0a1B00ff807", VEV_ATTR_BINARY));
    // The count is in bytes, so 4 gives eight digits.
    EXPECT_EQ(ann.ReadByteAttributeData(kOwn, 4), "0A1B00FF");
    EXPECT_EQ(ann.ReadAttributeData(kOwn, 64), std::string("\x0A\x1B\x00\xFF\x80", 5));
    EXPECT_FALSE(ann.ReadByteAttributeData(kOwn, 0));
}

TEST_F(Attributes, WhatWasReadCanBeWrittenBack)
{
    std::string every(256, '\0');
    // Fills in the 256 different byte values, among them the zero and those above 127, which a
    // conversion of text could change or cut off.
    std::iota(every.begin(), every.end(), '\0');
    ann.SetUserName(kAnn);
    ASSERT_TRUE(ann.WriteAttributeData(kOwn, every, every.size(), VEV_ATTR_BINARY));
    EXPECT_EQ(ann.ReadAttributeData(kOwn, every.size()), every);
    EXPECT_EQ(ann.AttributeByteSize(), 256);

    // A script passes the buffer of the one on to the other.
    const appfw::CDispatchDriver& plain = ann;
    // Calls the methods by their dispatch number, so that the very buffer filled by the read goes
    // into the write. The typed driver would make a string of it in between.
    const auto copy = [&](const char* read, const char* write) {
        appfw::CBstrBuffer buffer(1000);
        int32_t count = 0, start = 0;
        ASSERT_TRUE(plain.Call<bool>(IDirvaleUser.IdOf(read), &count, &start, buffer, "", 77, 1));
        ASSERT_TRUE(
            plain.Call<bool>(IDirvaleUser.IdOf(write), count, &(start = 0), buffer, "", 77, 2, VEV_ATTR_BINARY));
        EXPECT_EQ(ann.ReadAttributeData({.vendor = 77, .number = 2}, 1000), every) << write;
    };
    copy("ReadAttributeData", "WriteAttributeData");
    copy("ReadByteAttributeData", "WriteByteAttributeData");
}

TEST_F(Attributes, IntegersAreElementsOfFourBytes)
{
    ann.SetUserName(kAnn);
    int32_t offset = 0;
    for (const int32_t value : {5, 7, 9})
        ASSERT_TRUE(ann.WriteIntegerAttributeArray(kOwn, offset, value));

    std::vector<int32_t> values;
    // Reading past the last element returns nothing, which ends the loop.
    for (offset = 0; const auto value = ann.ReadIntegerAttributeArray(kOwn, offset);)
        values.push_back(*value);
    EXPECT_THAT(values, ElementsAre(5, 7, 9));
    EXPECT_EQ(std::pair(ann.AttributeSize(), ann.AttributeByteSize()), std::pair(3, 12));
    // Reading a single integer is refused when the value has three, and the code says that there
    // is more.
    EXPECT_FALSE(ann.ReadIntegerAttribute(kOwn));
    EXPECT_EQ(std::tuple(ann.ObjectErrorCode(), ann.ErrorString()), std::tuple(kMoreData, "More data is available."));

    // Nine bytes have room for two whole integers, so eight bytes come back and the offset stops
    // at 8. The next read begins with the third.
    EXPECT_EQ(ann.ReadByteAttributeData(kOwn, 9, &(offset = 0)), "0500000007000000");
    EXPECT_EQ(offset, 8) << "bytes";
    EXPECT_EQ(ann.ReadByteAttributeData(kOwn, 9, &offset), "09000000");
    // For bytes the offset counts bytes, so 4 is the second element, and its 7 becomes 8.
    ASSERT_TRUE(ann.WriteByteAttributeData(kOwn, "08000000", VEV_ATTR_BINARY, &(offset = 4)));
    EXPECT_EQ(ann.ReadByteAttributeData(kOwn, 12), "050000000800000009000000");
    // An offset of 2 lies inside an element and is refused.
    EXPECT_FALSE(ann.ReadByteAttributeData(kOwn, 4, &(offset = 2)));
    // Without an offset the whole value is replaced. The low byte comes first, so 01 02 00 00 is 1
    // + 2 * 256 = 0x201.
    ASSERT_TRUE(ann.WriteByteAttributeData(kOwn, "01020000", VEV_ATTR_BINARY));
    EXPECT_EQ(ann.ReadIntegerAttribute(kOwn), 0x201);
}

} // namespace
} // namespace test
