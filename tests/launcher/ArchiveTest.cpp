/*
 * Packs, unpacks and compresses files in a temporary folder and compares the results byte for byte
 * or by size. ZipHelper is tested with round trips and with archives from ZipText whose names or
 * sizes are hostile or false; ResourceUtil with LZMA files, addresses and readable sizes. Absent
 * things are expected to give false or empty text, damaged or endless ones an exception, except
 * that Entry2Buffer logs the error and returns empty text.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <zlib.h>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/ResourceUtil.h"
#include "tests/support/TestFolder.h"
#include "tests/support/ZipText.h"

namespace {

using engine::ReadFile;
using engine::WriteFile;
namespace ResourceUtil = VTPackSystem::ResourceUtil;

class ArchiveTest : public testing::Test {
 protected:
  std::filesystem::path At(const char* name) const { return folder_.path / name; }
  TestFolder folder_;
};

TEST_F(ArchiveTest, PacksAndUnpacksFolders) {
  WriteFile(At("pack/a.txt"), "new");
  WriteFile(At("pack/sub/b.txt"), std::string(300'000, 'b'));
  // Longer than the new content, so unpacking must replace the file and not just write over its
  // beginning.
  WriteFile(At("out/a.txt"), "something older and longer");
  for (const char* password : {"", "secret"}) {
    // The archive lies in the folder it packs. In the second round it already exists there, and
    // the count of two files below shows that it is not packed into itself.
    ASSERT_TRUE(ZipHelper::ZipDirectory(At("pack"), At("pack/out.zip"), false, password));
    ZipHelper::Counter written = 0;
    ASSERT_TRUE(ZipHelper::UnZip(At("pack/out.zip"), At("out"), password, &written));
    EXPECT_EQ(ReadFile(At("out/a.txt")), "new");
    EXPECT_EQ(ReadFile(At("out/sub/b.txt")).size(), 300'000u);
    EXPECT_EQ(FilePathUtil::GetFileList(At("out")).size(), 2u);
    // 3 bytes of a.txt and 300,000 of b.txt.
    EXPECT_EQ(written, 300'003);
  }
  ASSERT_TRUE(ZipHelper::ZipDirectory(At("pack"), At("root.zip"), true));
  EXPECT_EQ(ZipHelper::Entry2Buffer(At("root.zip"), "pack/a.txt"), "new");
}

TEST_F(ArchiveTest, MissingThingsAreNoError) {
  EXPECT_FALSE(ZipHelper::UnZip(At("none.zip"), At("out")));
  EXPECT_FALSE(std::filesystem::exists(At("out")));
  EXPECT_FALSE(ZipHelper::ZipDirectory(At("none"), At("a.zip"), false));
  WriteFile(At("other.txt"), "x");
  ResourceUtil::ZipFile(At("other.txt"), At("a.zip"));
  EXPECT_EQ(ZipHelper::Entry2Buffer(At("a.zip"), "filelist.txt"), "");
  EXPECT_EQ(ZipHelper::Entry2Buffer(At("a.zip"), "other.txt"), "x");
}

TEST_F(ArchiveTest, LeavesOutWhatLeadsOutside) {
  WriteFile(At("a.zip"), ZipText({{"../x.txt", "x"}, {"/abs.txt", "x"}, {"dir/", ""}, {"dir\\b.txt", "b"}}));
  // Entries that lead outside are skipped without failing the rest, and a backslash counts as a
  // folder separator.
  ASSERT_TRUE(ZipHelper::UnZip(At("a.zip"), At("out")));
  EXPECT_FALSE(std::filesystem::exists(At("x.txt")));
  EXPECT_FALSE(std::filesystem::exists("/abs.txt"));
  EXPECT_EQ(ReadFile(At("out/dir/b.txt")), "b");
}

TEST_F(ArchiveTest, RefusesToGrowWithoutEnd) {
  const std::string zeros(size_t{80} << 20, '\0');
  WriteFile(At("honest.zip"), ZipText({{"a", zeros}}));
  EXPECT_THROW(ZipHelper::UnZip(At("honest.zip"), At("out")), std::runtime_error);
  // Here the entry claims 10 bytes for 80 MiB of content, so the limit cannot rest on the stated
  // size alone.
  WriteFile(At("liar.zip"), ZipText({{"a", zeros, 10}}));
  EXPECT_THROW(ZipHelper::UnZip(At("liar.zip"), At("out")), std::runtime_error);
  // Refusing is not enough: less than 1 MiB may have reached the disk by then, if the file was
  // made at all.
  EXPECT_LT(std::filesystem::exists(At("out/a")) ? std::filesystem::file_size(At("out/a")) : 0, 1u << 20);
}

TEST_F(ArchiveTest, DamagedArchivesThrow) {
  WriteFile(At("pack/a.txt"), std::string(1000, 'a') + "the end");
  ZipHelper::ZipDirectory(At("pack"), At("a.zip"), false);
  std::string bytes = ReadFile(At("a.zip"));
  // A local zip header takes 30 bytes and the name a.txt 5, so without an extra field the data
  // start at 35 and this changes a byte among them.
  bytes[40] = static_cast<char>(bytes[40] + 1);
  WriteFile(At("a.zip"), bytes);
  EXPECT_THROW(ZipHelper::UnZip(At("a.zip"), At("out")), std::runtime_error);
  const engine::LogCapture log;
  EXPECT_EQ(ZipHelper::Entry2Buffer(At("a.zip"), "a.txt"), "");
  EXPECT_TRUE(log.Contains("Entry2Buffer Get Error: "));
}

TEST_F(ArchiveTest, LzmaKeepsTheClassicHeader) {
  std::string text;
  for (int i = 0; i < 50'000; ++i) text += std::to_string(i);
  for (const std::string& content : {std::string(), text}) {
    WriteFile(At("in"), content);
    ResourceUtil::CompressFileLZMA(At("in"), At("packed"));
    const std::string packed = ReadFile(At("packed"));
    EXPECT_EQ(packed[0], 0x5D);
    uint64_t length = 0;
    // One byte of properties and four of dictionary size come first, then the length with its
    // lowest byte first. The text has 238,890 bytes, stored as 2A A5 03 and five zeros. Without
    // the unsigned cast a byte such as A5 could be extended with ones and spoil the higher bits.
    for (size_t i = 0; i < 8; ++i) length |= uint64_t{static_cast<uint8_t>(packed[5 + i])} << (8 * i);
    EXPECT_EQ(length, content.size());
    ResourceUtil::DecompressFileLZMA(At("packed"), At("out"));
    EXPECT_EQ(ReadFile(At("out")), content);
  }
  // The last round left the packed text here, so this cuts off a real stream in the middle.
  WriteFile(At("packed"), ReadFile(At("packed")).substr(0, 1000));
  EXPECT_THROW(ResourceUtil::DecompressFileLZMA(At("packed"), At("out")), std::runtime_error);
}

TEST(ResourceUtilTest, AddressesAndSizes) {
  EXPECT_EQ(ResourceUtil::CombineUrl({"base/", "/a/b/", "c.ab"}), "base/a/b/c.ab");
  EXPECT_EQ(ResourceUtil::CombineUrl({"", "x"}), "x");
  EXPECT_EQ(ResourceUtil::CombineUrl({"base", ""}), "base");
  EXPECT_EQ(ResourceUtil::CombineUrl({"https://a/", "x"}), "https://a/x");
  EXPECT_EQ(ResourceUtil::HumanReadableFilesize(0), "0.00B");
  EXPECT_EQ(ResourceUtil::HumanReadableFilesize(1023), "1023.00B");
  EXPECT_EQ(ResourceUtil::HumanReadableFilesize(1536), "1.50KB");
  // PB is the last unit, so larger numbers just grow: 1125899906842624 is 1024 to the fifth power.
  EXPECT_EQ(ResourceUtil::HumanReadableFilesize(1125899906842624.0 * 5000), "5000.00PB");
}

}  // namespace
