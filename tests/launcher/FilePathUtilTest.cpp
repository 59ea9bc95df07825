/*
 * Checks path texts, folder operations and the filter for names from outside. Tests of texts need
 * no files; those of the fixture write into a temporary folder and compare what is left there, in
 * the order in which GetFileList returns it. The places of a checkout are derived from a replaced
 * Folders service.
 */
#include "launcher/files/FilePathUtil.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "launcher/files/RelativeName.h"
#include "tests/support/TestFolder.h"

namespace {

using engine::ReadFile;
using engine::WriteFile;
using FilePathUtil::Path;
using testing::ElementsAre;

class FilePathUtilTest : public testing::Test {
 protected:
  // A file's content is its own name, so a moved or copied file still tells where it came from.
  void Write(const char* name) { WriteFile(folder_.path / name, name); }
  FilePathUtil::Texts Names() const {
    FilePathUtil::Texts names;
    for (const std::string& file : FilePathUtil::GetFileList(folder_.path))
      names.push_back(Path(file).lexically_relative(folder_.path).string());
    return names;
  }
  TestFolder folder_;
};

TEST(FilePaths, TextsOfPaths) {
  EXPECT_EQ(FilePathUtil::CombinePath("a", "", "b"), "a/b");
  // An absolute part discards what came before it, and empty parts add no separator.
  EXPECT_EQ(FilePathUtil::CombinePath("a", "/b", "c"), "/b/c");
  EXPECT_EQ(FilePathUtil::CombinePath("", "a"), "a");
  // The first path counts as a folder: two steps up leave c and b, then d\e.txt follows from the
  // common c:\a.
  EXPECT_EQ(FilePathUtil::RelativePath("c:\\a\\b\\c", "c:\\a\\d\\e.txt"), "..\\..\\d\\e.txt");
  EXPECT_THROW(FilePathUtil::RelativePath("c:\\a", "d:\\a"), std::invalid_argument);
  // This result is an address: the space is escaped and the target ends with a slash. The start
  // counts as a folder with or without a slash of its own.
  EXPECT_EQ(FilePathUtil::GetRelatviePath("/x/a", "/x/b c"), "../b%20c/");
  EXPECT_EQ(FilePathUtil::GetRelatviePath("/x/a/", "/x/a/b"), "b/");
  EXPECT_EQ(FilePathUtil::GetFileExtention("a/b.tar.gz"), "gz");
  EXPECT_EQ(FilePathUtil::GetFileExtention("a.d/b"), "");
  EXPECT_EQ(FilePathUtil::ReplaceDirSepChar("/a/b", '.'), "a.b");
  EXPECT_TRUE(FilePathUtil::CheckExtension(std::nullopt, "a.b"));
  EXPECT_FALSE(FilePathUtil::CheckExtension(FilePathUtil::Texts{"B"}, "a.b"));
}

TEST(FilePaths, PlacesOfACheckout) {
  engine::Folders folders;
  // Project, client and server folders are found by going up from Assets, with the server beside
  // the client.
  folders.applicationData = "/home/Proj/client/Assets";
  const engine::ServiceStandIn standIn(folders);
  EXPECT_EQ(FilePathUtil::ProjectName(), "Proj");
  EXPECT_EQ(FilePathUtil::ServerRootPath(), "/home/Proj/server");
  EXPECT_EQ(FilePathUtil::ClientRootPath(), "/home/Proj/client/");
  EXPECT_EQ(FilePathUtil::LuaPath(), "/home/Proj/client/Assets/Lua");
}

TEST(FilePaths, NamesFromOutsideStayInside) {
  // Going up is fine as long as the name does not leave its start: a/../b stays inside, a/../..
  // does not. Refusal is an empty text, which also meets names for the folder itself.
  for (const char* name : {"a", "a/b.ab", "a/../b", "a\\b"})
    EXPECT_NE(launcher::RelativeName(name), "") << name;
  for (const char* name : {"", ".", "..", "../a", "/a", "a/../../b", "..\\a", "a/../.."})
    EXPECT_EQ(launcher::RelativeName(name), "") << name;
}

TEST_F(FilePathUtilTest, ClearKeepsExcludedFilesOfTheTopOnly) {
  for (const char* name : {"keep.txt", "a.txt", "sub/keep.txt"}) Write(name);
  FilePathUtil::ClearDirectory(folder_.path, {"keep.txt"});
  EXPECT_THAT(Names(), ElementsAre("keep.txt"));
}

TEST_F(FilePathUtilTest, CopiesTreesWithoutMetaFiles) {
  for (const char* name : {"from/a.txt", "from/a.meta", "from/b/c.txt", "from/skip/d.txt"}) Write(name);
  FilePathUtil::CopyDirectory(folder_.path / "from", folder_.path / "to", {"skip"});
  // With the source gone, the names below come from the copy alone.
  FilePathUtil::DeleteDirectory(folder_.path / "from");
  EXPECT_THAT(Names(), ElementsAre("to/a.txt", "to/b/c.txt"));
  EXPECT_THROW(FilePathUtil::CopyDirectory(folder_.path / "none", folder_.path / "to", true, true),
               std::runtime_error);
}

TEST_F(FilePathUtilTest, WalksFilesBeforeFolders) {
  for (const char* name : {"b.lua", "a/x.lua", "c.txt", "d.lua"}) Write(name);
  FilePathUtil::Texts names;
  FilePathUtil::WalkDir(
      folder_.path, [&](const Path& file) { names.push_back(file.filename()); }, "*.lua");
  // By name a/x.lua would come first, but the files of a folder are visited before its subfolders.
  EXPECT_THAT(names, ElementsAre("b.lua", "d.lua", "x.lua"));
}

TEST_F(FilePathUtilTest, MovesAndCopies) {
  Write("a");
  Write("b");
  // The first move has to create the folder, the second replaces the file there, and the third has
  // no source and must leave the target alone.
  FilePathUtil::MoveFile(folder_.path / "a", folder_.path / "new" / "b");
  FilePathUtil::MoveFile(folder_.path / "b", folder_.path / "new" / "b");
  FilePathUtil::MoveFile(folder_.path / "gone", folder_.path / "new" / "b");
  EXPECT_EQ(ReadFile(folder_.path / "new" / "b"), "b");
  const engine::LogCapture log;
  EXPECT_FALSE(FilePathUtil::CopyFile(folder_.path / "gone", folder_.path / "x", true));
  EXPECT_TRUE(log.Contains("not exists"));
  EXPECT_EQ(FilePathUtil::MD5File(folder_.path / "new" / "b"), "92eb5ffee6ae2fec3ad71c777531578f");
  EXPECT_EQ(FilePathUtil::MD5File(folder_.path / "gone"), "");
}

}  // namespace
