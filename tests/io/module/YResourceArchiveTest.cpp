/*
 * Builds small archives in memory and reads them back through YResourceArchive. An archive is a
 * 12-byte header, an XML index and a block of data, and the index places each resource in that
 * block by offset and size. The parameterized tests run once for reading from a stream and once
 * for reading from memory, with the same expectations. The last test opens the archive built into
 * the program.
 */
#include "io/module/YResourceArchive.h"

#include "tests/TextPrinting.h"

#include "io/module/EmbeddedArchive.h"

#include <cstring>

// Takes what a single Read gives, so the expected texts must fit into 100 bytes.
static std::string ReadAll(YStream& stream)
{
    char bytes[100];
    return {bytes, static_cast<size_t>(stream.Read(bytes, sizeof bytes))};
}

// The lengths are passed apart from the strings, so that a header can claim more or less than what
// follows. With an index of 70 bytes and data of 3, the result has 12 + 70 + 3 = 85 bytes.
static std::string MakeArchive(
    const std::string& index, const std::string& data, int32_t indexLength, int32_t dataLength)
{
    const int32_t words[] = {0, indexLength, dataLength};
    return std::string(reinterpret_cast<const char*>(words), sizeof words) + index + data;
}

static std::string MakeArchive(const std::string& index, const std::string& data)
{
    return MakeArchive(index, data, static_cast<int32_t>(index.size()), static_cast<int32_t>(data.size()));
}

// Both ways of reading must agree.
class YResourceArchiveTest : public testing::TestWithParam<bool> {
protected:
    ~YResourceArchiveTest() noexcept override { }

    // The callers keep bytes alive for as long as they use the archive, so nothing here relies on
    // a copy being made.
    void Read(const std::string& bytes)
    {
        source.Attach(bytes.data(), static_cast<int32_t>(bytes.size()));
        if (GetParam()) {
            archive.ReadFromMemory(source);
        } else {
            archive.Read(source);
        }
    }

    YMemoryStream source;
    YResourceArchive archive;
};
// Bool() yields false for Read and true for ReadFromMemory. The empty first argument leaves the
// suite without a prefix.
INSTANTIATE_TEST_SUITE_P(, YResourceArchiveTest, testing::Bool());

TEST_P(YResourceArchiveTest, ServesResourcesByName)
{
    // resourceEq and RESOURCE are served but xresource is not, so the start of the element name
    // decides, in either case. The ids one and ONE count as equal, and the first entry wins:
    // offset 0 and size 3 give abc, not de.
    const std::string bytes = MakeArchive("<any><Resources><xresource id=\"none\"/>"
                                          "<resourceEq id=\"one\" offset=\"0\" size=\"3\" hotx=\"5\"/>"
                                          "<RESOURCE id=\"two\" offset=\"3\" size=\"2\"/>"
                                          "<resource id=\"ONE\" offset=\"3\" size=\"2\"/></resources></any>",
        "abcde");
    Read(bytes);
    EXPECT_EQ(ReadAll(archive.GetResource("One").GetMemoryStream()), "abc");
    EXPECT_EQ(ReadAll(archive.GetResource("one").OpenStream()), "abc") << "from the start again";
    EXPECT_EQ(ReadAll(archive.GetResource("two").GetMemoryStream()), "de");
    EXPECT_EQ(archive.GetResource("one").GetElement().GetAttribute("hotx"), "5");
    EXPECT_EQ(MessageOf([&] { archive.GetResource("none"); }), "Cannot find requested resource (none).");
}

TEST_P(YResourceArchiveTest, InflatesCompressedResources)
{
    YMemoryStream packed;
    YZLibStream packer;
    packer.Open(packed, YZLibMode::Compress);
    packer.Write("some text", 9);
    // Ends the compressed data. Without it the bytes taken below could lack their tail.
    packer.Terminate();
    const std::string data(reinterpret_cast<const char*>(packed.GetBuffer().GetBytes()), packed.GetSize());
    // The size in the index is that of the packed bytes, not the 9 of the text.
    const std::string bytes =
        MakeArchive("<a><resources><resource id=\"x\" offset=\"0\" compressed=\"1\" size=\""
                + std::to_string(data.size()) + "\"/></resources></a>",
            data);
    Read(bytes);
    YResourceArchive::Resource& resource = archive.GetResource("x");
    EXPECT_EQ(ReadAll(resource.OpenStream()), "some text");
    EXPECT_EQ(ReadAll(resource.OpenStream()), "some text");
    // A memory stream would expose the packed bytes as they are, so it is refused. OpenStream
    // inflates them, from the start on each call.
    EXPECT_EQ(MessageOf([&] { resource.GetMemoryStream(); }),
        "Attempt to attach compressed resource using memory-stream.");
}

TEST_P(YResourceArchiveTest, NeverReadsOutsideItsBytes)
{
    const std::string index = "<a><resources><resource id=\"x\" offset=\"0\" size=\"3\"/></resources></a>";
    const auto length = static_cast<int32_t>(index.size());
    // Covers too few bytes for a header, negative lengths, and data one byte short (4 claimed, 3
    // present). Two lengths of INT32_MAX add up to -2 in 32 bits, so a sum of that width would
    // seem to fit.
    const std::string hostile[] = {"", "0123456789", MakeArchive(index, "abc", -1, 3),
        MakeArchive(index, "abc", length, -3), MakeArchive(index, "abc", length, 4),
        MakeArchive(index, "abc", INT32_MAX, INT32_MAX), MakeArchive(index, "abc", length, INT32_MAX)};
    for (const std::string& bytes : hostile) {
        EXPECT_EQ(MessageOf([&] { Read(bytes); }), "Could not read required data from stream.");
        // A failed read leaves no resource to be found.
        EXPECT_NE(MessageOf([&] { archive.GetResource("x"); }), "(nothing thrown)");
    }

    // These archives are sound, but the index points outside the 3 data bytes. Offset 1 with size
    // 3 would end at 4, the largest 64-bit offset overflows when 1 is added, and 4294967296
    // becomes 0 if cut to 32 bits. Such a resource is still found, but empty.
    for (const char* place :
        {"offset=\"1\" size=\"3\"", "offset=\"-1\" size=\"1\"", "offset=\"0\" size=\"-1\"",
            "offset=\"9223372036854775807\" size=\"1\"", "offset=\"4294967296\" size=\"1\""}) {
        const std::string bytes = MakeArchive(
            "<a><resources><resource id=\"x\" " + std::string(place) + "/></resources></a>", "abc");
        Read(bytes);
        EXPECT_EQ(archive.GetResource("x").GetMemoryStream().GetSize(), 0) << place;
    }
}

TEST_P(YResourceArchiveTest, WritesWhatItHolds)
{
    const std::string bytes = MakeArchive(
        "<style><resources><resource id=\"x\" offset=\"1\" size=\"2\"/></resources></style>", "abc");
    Read(bytes);
    archive.GetIndex().SetAttribute("maincolor0", "FF0000FF");
    YMemoryStream written;
    archive.Write(written);

    YResourceArchive copy;
    // Writing left the position at the end, where copy would find nothing to read.
    written.Seek(0, YSeekOrigin::Start);
    copy.Read(written);
    EXPECT_EQ(copy.GetIndex().GetAttribute("maincolor0"), "FF0000FF");
    EXPECT_EQ(ReadAll(copy.GetResource("x").GetMemoryStream()), "bc");
}

TEST(EmbeddedArchive, HoldsThePicturesOfTheEditor)
{
    YMemoryStream source;
    source.Attach(kEmbeddedArchive, kEmbeddedArchiveSize);
    YResourceArchive archive;
    archive.ReadFromMemory(source);

    int64_t end = 0;
    int count = 0;
    for (const YXMLItem* element : archive.GetIndex().GetRequiredSubItem("resources").GetSubItems()) {
        // GetResource does not find these elements, so asking for one would throw.
        if (ToStd(element->GetName()) == "xresource") {
            continue;
        }
        YMemoryStream& picture = archive.GetResource(element->GetRequiredAttribute("id")).GetMemoryStream();
        uint16_t size[2]; // width and height, behind the first 12 bytes of the header
        ASSERT_GT(picture.GetSize(), 18);
        // Copied instead of cast, because the address need not be aligned for uint16_t. The size
        // check above makes sure that these 4 bytes exist.
        std::memcpy(size, picture.GetCurrentData() + 12, sizeof size);
        // The header takes 18 bytes and a pixel 4, so a picture of 10 by 10 needs at least 418.
        EXPECT_GE(picture.GetSize(), 18 + size[0] * size[1] * 4);
        end += picture.GetSize();
        ++count;
    }
    // These three figures pin the built-in archive and must be adapted when its pictures change.
    EXPECT_EQ(count, 28);
    EXPECT_EQ(end, 40210);
    EXPECT_EQ(kEmbeddedArchiveSize, 41958);
}
