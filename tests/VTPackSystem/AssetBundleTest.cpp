/*
 * Tests that bundles give back their content, that damage raises `BundleError`, that
 * `BundleOpener` works in the background, and that `ResourcePathUtil` builds the right paths. The
 * `AssetBundle` tests read from a string through `Open`. The opener tests write real files and
 * must wait for a request's `done` before they look at its `bundle`.
 */
#include "tests/VTPackSystem/BundleFixture.h"

namespace VTPackSystem {
namespace {

using engine::ContentKind;

AssetBundle Open(const std::string& bytes) {
  // Captures the bytes by value, because the bundle may read after the argument is gone. `copy`
  // returns less than asked for near the end, which becomes an error.
  const auto read = [bytes](uint64_t offset, std::span<char> out) {
    if (bytes.copy(out.data(), out.size(), offset) < out.size()) throw BundleError("read beyond the end");
  };
  return {read, bytes.size(), "test"};
}

TEST(AssetBundle, GivesBackWhatWasPacked) {
  // The explicit length keeps the null character, at which a plain literal would end.
  const std::vector<BundleAsset> assets{{ContentKind::Record, "b", std::string("\0\n", 2)},
                                        {ContentKind::Text, "a", ""},
                                        {ContentKind::Text, "b", "other"}};
  AssetBundle bundle = Open(MakeBundle(assets));
  ASSERT_EQ(bundle.GetEntries().size(), 3u);
  // Two assets are named "b", so only name and kind together identify one.
  for (const BundleAsset& asset : assets)
    EXPECT_EQ(bundle.Read(*bundle.Find(asset.name, asset.kind)), asset.content);
  // Entries keep the order of packing: "b" stays before "a".
  EXPECT_EQ(bundle.GetEntries()[0].name, "b");
  EXPECT_FALSE(bundle.HoldsScenes());
  EXPECT_EQ(bundle.Find("c", ContentKind::Text), nullptr);
}

// Whatever byte is hurt or missing, somebody notices.
TEST(AssetBundle, EveryDamageIsNoticed) {
  const std::string whole = MakeBundle(std::vector<BundleAsset>{{ContentKind::Text, "a", "content"}});
  const auto read = [](const std::string& bytes) {
    AssetBundle bundle = Open(bytes);
    for (const auto& entry : bundle.GetEntries()) bundle.Read(entry);
  };
  EXPECT_NO_THROW(read(whole));
  EXPECT_THROW(read(whole + "x"), BundleError);
  for (size_t i = 0; i < whole.size(); ++i) {
    EXPECT_THROW(read(whole.substr(0, i)), BundleError) << i;
    std::string hurt = whole;
    // Flipping two bits changes any byte, for example 0x61 to 0x20.
    hurt[i] = static_cast<char>(hurt[i] ^ 0x41);
    EXPECT_THROW(read(hurt), BundleError) << i;
  }
}

TEST(BundleOpener, WorksBesideTheMainThread) {
  const TestFolder folder;
  const auto good = folder.path / "good.ab";
  engine::WriteFile(good, MakeBundle(std::vector<BundleAsset>{{ContentKind::Text, "a", "content"}}));
  const auto bad = folder.path / "bad.ab";
  std::string bytes = engine::ReadFile(good);
  bytes.back() = '?';
  engine::WriteFile(bad, bytes);
  const engine::LogCapture log;
  const auto opener = BundleOpener::Make();
  const auto first = opener->Open(good.string());
  const auto second = opener->Open(bad.string());
  while (!second->done) std::this_thread::yield();
  // Only the second request was awaited: requests are served in order, so the first must be done
  // as well.
  EXPECT_TRUE(first->done);
  ASSERT_TRUE(first->bundle);
  EXPECT_EQ(first->bundle->Read(first->bundle->GetEntries()[0]), "content");
  EXPECT_FALSE(second->bundle);
  EXPECT_TRUE(log.Contains("bad.ab"));
}

TEST(BundleOpener, OpensWhatIsNeededNextAndNothingMoreAtItsEnd) {
  const TestFolder folder;
  const auto write = [&](const char* name, size_t size) {
    const std::filesystem::path file = folder.path / name;
    engine::WriteFile(file,
                      MakeBundle(std::vector<BundleAsset>{{ContentKind::Text, "a", std::string(size, 'x')}}));
    return file.string();
  };
  // 500 requests of 16 MiB each keep the queue busy while the small file overtakes them.
  const std::string large = write("large.ab", size_t{16} << 20), small = write("small.ab", 1);
  auto opener = BundleOpener::Make();
  std::vector<std::shared_ptr<BundleRequest>> waiting(500);
  for (auto& request : waiting) request = opener->Open(large);
  const auto needed = opener->Open(small);
  opener->OpenNext(*needed);
  needed->done.wait(false);
  EXPECT_TRUE(needed->bundle);
  EXPECT_FALSE(waiting.back()->done);
  // Releasing the opener completes the waiting requests without a bundle, so nobody waits forever.
  opener.reset();
  EXPECT_TRUE(waiting.back()->done);
  EXPECT_FALSE(waiting.back()->bundle);
}

class ResourcePathUtilTest : public BundleTest {};

TEST_F(ResourcePathUtilTest, PicksTheDownloadedCopyUnlessTheShippedIsNewer) {
  const auto path = [] { return ResourcePathUtil::GetMainResFullPath("Big Boss", ResourceType::Character); };
  const std::string shipped = PathOf("character/big_boss.ab");
  const std::string downloaded = folders.persistentData / "android/character/big_boss.ab";
  EXPECT_EQ(path(), shipped);
  engine::WriteFile(downloaded, "");
  // Both copies exist now, but nothing has been set yet to decide between them.
  EXPECT_THROW(path(), std::logic_error);
  bool newer = false;
  ResourcePathUtil::streamingVersionNewer = [&] { return newer; };
  EXPECT_EQ(path(), downloaded);
  newer = true;
  EXPECT_EQ(path(), shipped);
  EXPECT_EQ(ResourcePathUtil::GetMainResFullPath("x", ResourceType::Lua), PathOf("x.ab"));
  EXPECT_EQ(ResourcePathUtil::GetManifestPath("character"), PathOf("character/character"));
}

TEST(ResourcePaths, AreCleanedUp) {
  // The scheme and the slash after "!" are dropped.
  EXPECT_EQ(ResourcePathUtil::CheckPath("jar:file:///app/base.apk!/assets/android/ui/x.ab", true),
            "/app/base.apk!assets/android/ui/x.ab");
  EXPECT_EQ(ResourcePathUtil::CheckPath("a\\b", false), "a\\b");
  EXPECT_EQ(ResourcePathUtil::CheckPath("a\\b", true), "a/b");
  // Each UTF-8 byte is escaped by itself, so one letter becomes %C3%A4.
  EXPECT_EQ(ResourcePathUtil::GetAbsoluteUri("/data/my app/\xc3\xa4"), "file:///data/my%20app/%C3%A4");
  // An address that already has a scheme stays as it is, even with a space.
  EXPECT_EQ(ResourcePathUtil::GetAbsoluteUri("https://host/a b"), "https://host/a b");
}

}  // namespace
}  // namespace VTPackSystem
