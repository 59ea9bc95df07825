/*
 * Tests how a build name selects an edition and how that edition handles downloaded content. The
 * fixture fills the static list of editions with an unnamed default and "World", and clears it
 * again afterwards. Start plays one launch of the program on the fixture's folders and
 * preferences, so that several calls in a row show what is remembered between launches.
 */
#include "device/channels/ChannelFactory.h"

#include "launcher/identity/AppData.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameConfig.h"
#include "tests/launcher/UpdateFixture.h"

namespace {

using engine::Json;

class ChannelFactoryTest : public UpdateFixture {
 protected:
  ChannelFactoryTest() {
    launcher::ChannelInfo common, world;
    common.channelAPIUrls = {"https://default"};
    world.name = "World";
    world.contentByLanguage = true;
    world.defaultChannelID = "W1";
    device::ChannelFactory::editions = {common, world};
    launcher::AppData::appDataInfo = launcher::AppDataInfo::WithoutFile();
    world_.CreateObject("updater").AddComponent<VTPackSystem::ResourceUpdater>();
  }
  ~ChannelFactoryTest() override {
    device::ChannelFactory::editions.clear();
    launcher::Const::serverConfig = {};
  }
  // A start of the program; whether the downloaded content was still there.
  bool Start() {
    device::ChannelFactory::CreateChannel("android_World")->Init();
    // Looked up after Init, which may empty the content, and before the file is written again for
    // the next start.
    const bool kept = std::filesystem::exists(folders_.persistentData / "half");
    engine::WriteFile(folders_.persistentData / "half", "a download that goes on");
    return kept;
  }
  engine::World world_;
};

TEST_F(ChannelFactoryTest, UnknownEditionsAreTheDefaultOne) {
  for (const char* build : {"", "android", "android_", "android_Moon_1"}) {
    const auto channel = device::ChannelFactory::CreateChannel(build);
    EXPECT_THAT(channel->GetChannelAPIUrls(), testing::ElementsAre("https://default")) << build;
    EXPECT_EQ(channel->GetDefaultChannelID(), "TEST0001");
  }
  // Only the part between the underscores has to match; what follows doesn't matter.
  EXPECT_EQ(device::ChannelFactory::CreateChannel("android_World_1")->GetDefaultChannelID(), "W1");
}

TEST_F(ChannelFactoryTest, LanguagesHaveContentOfTheirOwn) {
  const auto channel = device::ChannelFactory::CreateChannel("android_World");
  launcher::GameConfig::language = "en-US";
  EXPECT_EQ(channel->AssetBundleUrl(), "");
  launcher::Const::serverConfig = Json::Object({{"fileServerUrl", "https://files"}});
  // The address is put together at each call, so a configuration that arrives after the channel
  // was made still counts.
  EXPECT_EQ(channel->AssetBundleUrl(), "https://files/en-US");
}

TEST_F(ChannelFactoryTest, ChangedLanguageEmptiesContentOnce) {
  preferences_.SetString("AppLang", "en-US");
  Start();
  EXPECT_TRUE(Start());
  preferences_.SetString("AppLang", "thai");
  preferences_.SetInt("NeedToChangeAppLang", 1);
  EXPECT_FALSE(Start());
  // The change is still pending, but the content was already emptied for this language; emptying
  // it again would throw away the download in progress.
  EXPECT_TRUE(Start());
  preferences_.SetString("AppLang", "en-US");
  // Another language during a pending change empties the content once more.
  EXPECT_FALSE(Start());
  // Ends the pending change, and with it the memory of which language the content was emptied for.
  VTPackSystem::ResourceUpdater::Instance->onAssetPatchDone();
  EXPECT_FALSE(preferences_.Has("NeedToChangeAppLang"));
  EXPECT_TRUE(Start());
  // The same language once more is a change again.
  preferences_.SetInt("NeedToChangeAppLang", 1);
  EXPECT_FALSE(Start());
}

}  // namespace
