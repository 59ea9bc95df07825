#include "launcher/publish/Publish.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <pugixml.hpp>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "launcher/files/ZipHelper.h"
#include "tests/support/TestFolder.h"

namespace {

using testing::HasSubstr;
using testing::Not;

struct PublishTest : testing::Test {
  PublishTest() {
    for (const char* name : {"ui/a.ab", "character/a.ab", "other/a.ab", "scene/a.ab"})
      engine::WriteFile(folder.path / "android" / name, name);
  }
  std::string Read(const char* name) const { return engine::ReadFile(folder.path / name); }
  std::string GetVersion(const char* attribute) const {
    pugi::xml_document document;
    document.load_file((folder.path / "version.xml").c_str());
    return document.document_element().child("version").attribute(attribute).as_string();
  }
  const TestFolder folder;
  engine::SteppedClock clock;
  const engine::ServiceStandIn<engine::Clock> clockIn{clock};
};

TEST_F(PublishTest, TheArchiveContainsTheNamedFolders) {
  struct Case {
    std::vector<std::string> named;
    const char* folders;
    std::vector<bool> contained;  // ui, character, other, scene
  };
  for (const Case& each :
       {Case{{"ui,character"}, "ui,character,scene", {true, true, false, true}},
        Case{{"ui", "scene"}, "ui,scene", {true, false, false, true}},
        Case{{""}, "", {true, true, true, true}}, Case{{"", "ui"}, "", {true, true, true, true}},
        Case{{"ui", ""}, "", {true, true, true, true}}}) {
    launcher::Publish(folder.path, {.UpdateZipFolders = each.named});
    EXPECT_EQ(GetVersion("UpdateZipFolders"), each.folders);
    std::vector<bool> contained;
    for (const char* name : {"ui/a.ab", "character/a.ab", "other/a.ab", "scene/a.ab"})
      contained.push_back(ZipHelper::Entry2Buffer(folder.path / "android/assets.zip", name) == name);
    EXPECT_EQ(contained, each.contained) << testing::PrintToString(each.named);
  }
}

TEST_F(PublishTest, TheArchiveContainsFilesOfAnyName) {
  engine::WriteFile(folder.path / "android/ui/heavy.metal.ab", "song");
  launcher::Publish(folder.path, {.UpdateZipFolders = {"ui"}});
  EXPECT_EQ(ZipHelper::Entry2Buffer(folder.path / "android/assets.zip", "ui/heavy.metal.ab"), "song");
}

TEST_F(PublishTest, AMissingFolderIsAnError) {
  EXPECT_THROW(launcher::Publish(folder.path / "missing", {}), std::runtime_error);
  EXPECT_FALSE(std::filesystem::exists(folder.path / "missing"));
}

TEST_F(PublishTest, EqualFilesMakeEqualArchives) {
  launcher::Publish(folder.path, {.UpdateZipFolders = {""}});
  const std::string before = Read("android/assets.zip");
  const std::filesystem::path file = folder.path / "android/ui/a.ab";
  std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) - std::chrono::hours(1));
  std::filesystem::permissions(file, std::filesystem::perms::owner_all);
  launcher::Publish(folder.path, {.UpdateZipFolders = {""}});
  EXPECT_TRUE(Read("android/assets.zip") == before);
  // The time of the first entry, in units of two seconds, and its date: January 1, 1980.
  EXPECT_EQ(before.substr(10, 4), std::string("\0\0\x21\0", 4));
}

TEST_F(PublishTest, TimeStampsGrowAlsoWhenTheClockWasAhead) {
  launcher::Publish(folder.path, {});
  const int64_t now = clock.UtcMilliseconds() / 1000;
  EXPECT_EQ(GetVersion("TimeStamp"), std::to_string(now));
  launcher::Publish(folder.path, {.TimeStamp = std::to_string(now + 1000)});
  launcher::Publish(folder.path, {});
  EXPECT_EQ(GetVersion("TimeStamp"), std::to_string(now + 1001));
}

TEST_F(PublishTest, ANewReleaseKeepsTheLastMainVersion) {
  EXPECT_EQ(launcher::CheckRelease(folder.path, {.MainVersion = ""}).MainVersion, "1.0.0");
  launcher::Publish(folder.path, {.MainVersion = "2.1.0"});
  EXPECT_EQ(launcher::CheckRelease(folder.path, {.MainVersion = ""}).MainVersion, "2.1.0");
  EXPECT_EQ(launcher::CheckRelease(folder.path, {.MainVersion = "3.0.0"}).MainVersion, "3.0.0");
  engine::WriteFile(folder.path / "version.xml", "<root>");
  EXPECT_THROW(launcher::CheckRelease(folder.path, {.MainVersion = ""}), std::runtime_error);
}

TEST_F(PublishTest, ValuesThatNoClientCanUseAreRefused) {
  EXPECT_EQ(launcher::CheckRelease(folder.path, {.TimeStamp = "0"}).TimeStamp, "0");
  launcher::Publish(folder.path, {.TimeStamp = "100"});
  const launcher::Release refused[] = {
      {.MainVersion = "2"}, {.MainVersion = "2."}, {.TimeStamp = "2026-12-29"}, {.TimeStamp = "99"},
      {.TimeStamp = "100"}, {.PackageMode = "x"},  {.PackageMode = "2 folders"}};
  for (const launcher::Release& release : refused) {
    EXPECT_THROW(launcher::CheckRelease(folder.path, release), std::runtime_error)
        << release.MainVersion << " " << release.TimeStamp << " " << release.PackageMode;
  }
  launcher::CheckRelease(folder.path, {.TimeStamp = "101", .PackageMode = "2"});
}

TEST_F(PublishTest, FilesThatNoListCanNameAreRefused) {
  launcher::Publish(folder.path, {.UpdateZipFolders = {""}});
  const auto readAll = [&] {
    std::map<std::string, std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path)) {
      if (entry.is_regular_file()) files[entry.path()] = engine::ReadFile(entry.path());
    }
    return files;
  };
  const auto before = readAll();
  for (const char* name : {"a|b.ab", "a\\b.ab", "a\nb.ab", "a\rb.ab"}) {
    const std::filesystem::path file = folder.path / "android/ui" / name;
    engine::WriteFile(file, "");
    EXPECT_THROW(launcher::Publish(folder.path, {}), std::runtime_error) << name;
    std::filesystem::remove(file);
    EXPECT_TRUE(readAll() == before) << "the last publication is damaged by " << name;
  }
  launcher::Publish(folder.path, {});
}

TEST_F(PublishTest, RemainsOfABrokenOffPublicationAreNotListed) {
  engine::WriteFile(folder.path / "android/archive.tmp/ui/a.ab", "");
  engine::WriteFile(folder.path / "publish.tmp/android/ui/a.ab", "");
  launcher::Publish(folder.path, {});
  EXPECT_THAT(Read("filelist.txt"), Not(HasSubstr(".tmp")));
  EXPECT_FALSE(std::filesystem::exists(folder.path / "publish.tmp"));
}

}  // namespace
