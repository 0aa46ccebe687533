/*
 * Tests the reading of archives, the file class beneath it and the texts of exceptions. Unpack
 * writes a volume to disk, extracts its members in turn and puts their contents and a final
 * exception into one string, so that a test compares a whole run at once. Volumes come from the
 * lab's packer, and are then damaged where needed, or are laid out by hand to pin the stored
 * format.
 */
#include "installer/archive/checksum.h"
#include "installer/archive/multi_file.h"
#include "installer/errors/message_ids.h"
#include "tests/installer/addon_test.h"

namespace test {
namespace {

using namespace installer;

class Archive : public AddonTest {
protected:
    /// "name=content;" for each member, then the class and code of the exception, if any.
    static std::string Unpack(const std::string& volume)
    {
        PlaceFile("C:\\Disks\\archive", volume);
        std::string result;
        try {
            CMultiFile archive;
            archive.OpenArchive("C:\\Disks\\archive");
            // What was extracted before an exception stays in the result, so a test sees how far
            // the archive was readable.
            for (CMultiFileEntry entry; archive.NextEntry(entry);) {
                entry.SetOutputPath("C:\\Disks\\member");
                archive.Extract(entry);
                result += entry.FileName() + '=' + Content("C:\\Disks\\member") + ';';
            }
        } catch (const CXException& failure) {
            result += base::Format("%s %d", failure.what(), failure.Code());
        }
        return result;
    }
};

TEST_F(Archive, ReadsTheStoredLayout)
{
    constexpr uint8_t kLetter[] = {'a'};
    EXPECT_EQ(AddToChecksum(0, kLetter), 0x3AB551CEu);
    // A longer input of uneven length, whose values are cut to a byte each.
    uint8_t many[1003];
    for (size_t i = 0; i < sizeof many; ++i)
        many[i] = i * i + i / 7;
    EXPECT_EQ(AddToChecksum(0, many), 0x32214CAAu);

    // Laid out by offset and not through EntryHeader, so that a change to the structure shows
    // here.
    std::string header(346, '\0');
    header.replace(0, 4, "mfen").replace(8, 4, "\x01\x02\x03\x40").replace(16, 5, "a.txt");
    header.replace(284, 4, "\x31\x5F\x10\x3E");
    // Both sizes, stored and unpacked, are 3, the length of abc.
    header[276] = header[280] = 3;
    header[292] = 2;
    header[302] = FILE_ATTRIBUTE_READONLY;
    // The x's are one byte short of a header of 346; such a remainder ends the archive without an
    // error.
    EXPECT_EQ(Unpack("mflh????" + header + "abc" + std::string(345, 'x')), "a.txt=abc;");
    // The bytes 01 02 03 40 at offset 8, lowest first.
    EXPECT_EQ(ReadFileStatus("C:\\Disks\\member").modifyTime, 0x40030201u);
    EXPECT_TRUE(GetFileAttributesA("C:\\Disks\\member") & FILE_ATTRIBUTE_READONLY);
}

TEST_F(Archive, EachKindOfDamageHasItsError)
{
    using Damage = std::function<void(EntryHeader&, std::string & data)>;
    constexpr uint32_t kStored = kMethodStored, kDeflated = kMethodDeflated;
    // The method, the damage and the expected result. A checksum of 0 switches the comparison off:
    // jello is refused with code 5 as long as the checksum stands and accepted without it.
    // Deflated data may lack its last four bytes or be followed by more, if the stored size says
    // so, but a changed last byte is refused.
    const std::tuple<uint32_t, Damage, const char*> cases[] = {
        {kStored, [](auto& header, auto&) { header.magic[0] = 'x'; }, "CMultiFileException 3"},
        {kStored, [](auto& header, auto&) { header.method = 3; }, "CMultiFileException 1"},
        {kStored, [](auto&, auto& data) { data[0] = 'j'; }, "CMultiFileException 5"},
        {kStored, [](auto& header, auto& data) { data[0] = 'j', header.checksum = 0; }, "a=jello;b=next;"},
        {kStored, [](auto& header, auto&) { header.storedSize = UINT32_MAX; }, "CXFileException 14"},
        {kStored, [](auto& header, auto&) { header.checksum = 0, header.fileSize = 6; }, "CXFileException 14"},
        {kDeflated, [](auto& header, auto&) { header.checksum = 0, header.fileSize = 4; }, "CZLibException 3"},
        {kDeflated, [](auto& header, auto&) { header.checksum = 0, header.fileSize = 6; }, "CZLibException 3"},
        {kDeflated, [](auto& header, auto& data) { header.checksum = 0, ++data.back(); }, "CZLibException 3"},
        {kDeflated, [](auto& header, auto&) { header.storedSize = 4; }, "CZLibException 4"},
        {kDeflated, [](auto& header, auto& data) { data.resize(header.storedSize -= 4); }, "a=hello;b=next;"},
        {kDeflated, [](auto& header, auto& data) { data.resize(header.storedSize += 9000); }, "a=hello;b=next;"},
    };
    // A second member without the file header. Where b=next follows in a result, the reader has
    // found the end of the first member's data.
    const std::string next = lab::PackArchive({{"b", "next"}})[0].substr(sizeof(FileHeader));
    for (const auto& [method, damage, expected] : cases) {
        std::string volume = lab::PackArchive({{"a", "hello", 0, method}})[0];
        std::string data = volume.substr(sizeof(FileHeader) + sizeof(EntryHeader));
        // Leaves only the two headers, so that the damage can change the length of the data before
        // all is joined again.
        volume.resize(volume.size() - data.size());
        damage(reinterpret_cast<EntryHeader&>(volume[sizeof(FileHeader)]), data);
        EXPECT_EQ(Unpack(volume + data + next), expected);
    }
    // Shorter than the file header, hence a failed read; the next text is long enough but starts
    // with the wrong letters.
    EXPECT_EQ(Unpack("mflh"), "CXFileException 14");
    EXPECT_EQ(Unpack("not an archive"), "CMultiFileException 2");
}

TEST_F(Archive, ANameMeansOneFileOfTheDestination)
{
    // Only the last part of a path counts, whatever drive or folders stand before it.
    for (const char* name : {"..\\..\\x.txt", "D:x.txt", "D:\\windows/x.txt"})
        EXPECT_EQ(Unpack(lab::PackArchive({{name, "1"}})[0]), "x.txt=1;") << name;
    // Fills the name field of 260 bytes and leaves no room for the final zero.
    const std::string unterminated(260, 'n');
    // Besides folders, streams, wildcards and devices, this refuses names that could not be a key
    // in the log, such as a=b or [targets].
    for (const char* name : {"", "docs\\", "..", ".. ", "file:stream", "*.dll", "a?", "a=b", "a\r\nb", "[targets]",
                             " other.dll", ";comment", "COM1", "nul .txt", unterminated.c_str()})
        EXPECT_EQ(Unpack(lab::PackArchive({{name, "1"}})[0]), "CMultiFileException 3") << name;
}

TEST_F(Archive, AListingSeeksOverTheData)
{
    PlaceFile("C:\\Disks\\archive", lab::PackArchive({{"long", Noise(50'000)}, {"short", "1"}, {"last", ""}})[0]);
    CMultiFile archive;
    archive.OpenArchive("C:\\Disks\\archive");
    std::string names;
    // Nothing is extracted between the calls, so NextEntry itself has to pass over the 50,000
    // bytes to the next header.
    for (const auto entry = archive.CreateEntry(); archive.NextEntry(*entry, /*seek*/ true);)
        names += entry->FileName() + ';';
    EXPECT_EQ(names, "long;short;last;");
}

TEST_F(Archive, AVolumeKeepsToItsLimitAndATextFileToItsLineEnds)
{
    constexpr char kPath[] = "C:\\Disks\\text";
    const auto read = [](CVolumeFile& file) {
        uint8_t buffer[16];
        return std::string(buffer, buffer + file.Read(buffer));
    };
    PlaceFile(kPath, "");
    CVolumeFile output;
    output.OpenForWrite(kPath, CInstallFile::Mode::Text);
    // Counts the bytes handed over, not those on disk: a, \n, \r and b make 4 and are written as
    // 5, since \n becomes \r\n. Then c is one too many and throws.
    output.SetLimit(4);
    constexpr uint8_t kText[] = {'a', '\n', '\r', 'b', 'c'};
    EXPECT_THROW(output.Write(kText), CXFileException);
    output.Close();
    EXPECT_EQ(Content(kPath), "a\r\n\rb");

    CVolumeFile input;
    input.OpenForRead(kPath, CInstallFile::Mode::Text);
    // The pair \r\n is read as \n, while the single \r stays.
    EXPECT_EQ(read(input), "a\n\rb");
    input.Reopen(kPath);
    // When reading, the limit counts stored bytes. It falls between \r and \n here, and the \r is
    // then kept.
    input.SetLimit(input.ReadBase() + 2);
    EXPECT_EQ(read(input), "a\r");
}

TEST(Exceptions, ACodeWithoutTextsGetsMoreGeneralOnes)
{
    EXPECT_EQ(CXFileException(CXFileException::kGeneric).LookupMessages().caption, unsigned{IDS_FILE_ERROR});
    EXPECT_EQ(CMultiFileException(CMultiFileException::Cause(7)).LookupMessages().caption, unsigned{IDS_UNKNOWN_ERROR});
    try {
        throw std::bad_alloc();
    } catch (...) {
        // Takes no argument but goes by the exception being handled, so it must be called within
        // the handler.
        EXPECT_EQ(MakeInstallerException().LookupMessages().caption, unsigned{IDS_NO_MEMORY});
    }
}

} // namespace
} // namespace test
