/*
 * Checks three formats down to their bytes: masks with one bit for each pixel, packs of numbered
 * resources, and scrambled XML.
 */
#include "common/formats/HitMask.h"
#include "common/formats/ResourcePack.h"
#include "common/formats/Scrambling.h"
#include "tests/support/files/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace tessarine {
namespace {

using namespace std::string_literals;

TEST(HitMask, PacksRowsWithoutPaddingHighBitFirst) {
    const HitMask diagonal = HitMask::fromPixels(3, 3, [](int x, int y) { return x == y; });
    // The rows 100, 010 and 001 run on as 10001000 1, which is 0x88 and then 0x80, with the unused
    // bits zero.
    EXPECT_EQ(diagonal.bytes(), "\x88\x80");

    const auto mask = HitMask::fromFile(4, 1, "\xB0");
    ASSERT_TRUE(mask);
    EXPECT_FALSE(mask->test(1, 0));
    EXPECT_TRUE(mask->test(2, 0));
}

TEST(HitMask, NeverLooksOutsideItsBytes) {
    // 100 pixels need 13 bytes; 12 hold only 96 bits.
    EXPECT_FALSE(HitMask::fromFile(10, 10, std::string(12, '\xFF')));
    const auto solid = HitMask::fromFile(8, 1, "\xFF");
    EXPECT_TRUE(solid->test(7, 0));
    for (const auto& [x, y] : {std::pair{-1, 0}, {8, 0}, {0, 1}, {0, -1}})
        EXPECT_FALSE(solid->test(x, y)) << x << "," << y;
}

TEST(ResourcePack, WritesTheDirectoryAndThenTheFilesInOrderOfArrival) {
    const test::TemporaryFolder folder;
    ResourcePackWriter writer(folder / "res.dat", 2);
    ASSERT_TRUE(writer.addFile(2, folder.write("a", "abc")));
    ASSERT_TRUE(writer.add(0, "Z"));
    // The 2 given to the writer is the last slot, not the number of slots.
    EXPECT_FALSE(writer.add(3, "no such slot"));
    EXPECT_FALSE(writer.addFile(1, folder / "missing"));
    EXPECT_FALSE(folder.exists("res.dat"));
    ASSERT_TRUE(writer.commit());

    // An entry takes 10 bytes: two zeros, then offset and length, low byte first. Three entries
    // end at 0x1E, where abc begins because it was added first; Z follows at 0x21. Slot 1 got
    // nothing and stays zero.
    EXPECT_EQ(folder.read("res.dat"),
              "\0\0\x21\0\0\0\1\0\0\0"s + std::string(10, '\0') + "\0\0\x1E\0\0\0\3\0\0\0"s + "abcZ");
    Result<ResourcePackReader> reader = ResourcePackReader::open(folder / "res.dat");
    ASSERT_TRUE(reader);
    for (const int absent : {1, -1, 3, 1'000'000'000})
        EXPECT_FALSE(reader->read(absent)) << absent;
    EXPECT_EQ(reader->read(2), "abc");
}

TEST(ResourcePack, RefusesAnEntryThatReachesPastTheEnd) {
    const test::TemporaryFolder folder;
    // The first entry claims 4 bytes at offset 10 of a file of 13. In the second, offset and
    // length would add up to 1 in 32 bits. The third is shorter than an entry.
    for (const std::string& bytes : {"\0\0\x0A\0\0\0\4\0\0\0abc"s, "\0\0\xFF\xFF\xFF\xFF\2\0\0\0abc"s, "\0\0\x01\0"s})
        EXPECT_FALSE(ResourcePackReader::open(folder.write("res.dat", bytes))->find(0));
}

TEST(Scrambling, HidesXmlAndLeavesPlainFilesAlone) {
    const std::string xml = "<options name=\"Ёж\"/>";
    EXPECT_EQ(scrambled(xml).front(), '\xC9');
    EXPECT_EQ(unscrambled(scrambled(xml)), xml);
    // Plain text comes back unchanged, so a reader may pass either form through unscrambled().
    EXPECT_EQ(unscrambled(xml), xml);
}

} // namespace
} // namespace tessarine
