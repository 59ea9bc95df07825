/*
 * Checks when the quality manager reports a slow device and how the chosen level reaches the
 * shaders. The fixture acts as the battle the manager asks about and counts LOW_FPS_DETECTED
 * messages, while Play feeds frames of a fixed length in place of real time. Slow seconds add up
 * across calls of Play until the manager tells or is reset.
 */
#include "device/QualityManager.h"

#include "core/MessengerEvents.h"
#include "engine/scene/rendering/Shader.h"
#include "launcher/BattleServices.h"
#include "launcher/GameStatusManager.h"
#include "launcher/identity/GameSettings.h"
#include "tests/device/DeviceFixture.h"

namespace {

class QualityManagerTest : public DeviceFixture, launcher::BattleServices {
 protected:
  QualityManagerTest() {
    launcher::BattleServices::current = this;
    launcher::GameSettings::quality = core::GameQuality::Med;
    // Whoever plays on this machine may have chosen otherwise.
    launcher::GameSettings::ignoreLowFPSTip = false;
    world_.CreateObject("status").AddComponent<launcher::GameStatusManager>();
    core::Messenger::Broadcast(MessengerEvents::ON_VIEW_LOADED, std::string());
    // The same heard_ object is given to RemoveListener in the destructor. Left in place, the
    // listener would write to a fixture that is gone.
    core::Messenger::AddListener<>(MessengerEvents::LOW_FPS_DETECTED, heard_);
    manager_.enabledQualityAutoLow = true;
  }
  ~QualityManagerTest() override {
    core::Messenger::RemoveListener<>(MessengerEvents::LOW_FPS_DETECTED, heard_);
    launcher::BattleServices::current = nullptr;
    launcher::GameSettings::quality = core::GameQuality::High;
  }
  // The setting alone tells nobody; the message makes the manager take it up.
  static void Choose(int32_t quality) {
    launcher::GameSettings::quality = quality;
    core::Messenger::Broadcast(MessengerEvents::ON_APPLY_QUALITY);
  }
  // Plays; how often it was told to be slow.
  int Play(int seconds, int framesPerSecond) {
    told_ = 0;
    // 2 seconds at 25 frames make 50 frames of 0.04 s each.
    for (int i = 0; i < seconds * framesPerSecond; ++i) world_.Frame(1.0 / framesPerSecond);
    return told_;
  }

  void InitLockstep() override {}
  void UpdateEffects() override {}
  void UpdateCamera(bool) override {}
  bool HasRoom() const override { return inBattle_; }

  bool inBattle_ = true;
  int told_ = 0;
  core::Callback<> heard_ = [this] { ++told_; };
  device::QualityManager& manager_ = world_.CreateObject("quality").AddComponent<device::QualityManager>();
};

TEST_F(QualityManagerTest, TellsOnceOfASlowDevice) {
  EXPECT_EQ(Play(10, 25), 0);
  // 10 slow seconds are too few, 12 are enough.
  EXPECT_EQ(Play(2, 25), 1);
  // Told once, it stays silent however long the device is slow, until the reset starts a new
  // count.
  EXPECT_EQ(Play(30, 25), 0);
  manager_.ResetAutoLowDetection();
  EXPECT_EQ(Play(12, 25), 1);
}

TEST_F(QualityManagerTest, FastEnoughIsFine) {
  // Just above the limit: 25 frames a second are reported, 32 are not.
  EXPECT_EQ(Play(30, 32), 0);
  EXPECT_EQ(Play(30, 60), 0);
}

TEST_F(QualityManagerTest, CountsOnlyBattlesThatCouldLookPlainer) {
  EXPECT_EQ(Play(8, 25), 0);
  inBattle_ = false;
  // Far slower, but outside a battle nothing is counted, and the 8 seconds from before are kept.
  EXPECT_EQ(Play(30, 5), 0);
  inBattle_ = true;
  // 8 + 4 = 12 slow battle seconds, the same as in one go.
  EXPECT_EQ(Play(4, 25), 1);
  manager_.ResetAutoLowDetection();
  Choose(core::GameQuality::Low);
  // At Low there is no plainer level to offer, so even 5 frames a second are not reported.
  EXPECT_EQ(Play(30, 5), 0);
  Choose(core::GameQuality::Med);
  // Had the 30 seconds at Low counted, these 9 would have been enough for a report.
  EXPECT_EQ(Play(9, 25), 0);
}

TEST_F(QualityManagerTest, WindowOfOneSampleNeverTells) {
  // Even 5 frames a second must then stay unreported.
  manager_.detectTimeLength = 0;
  EXPECT_EQ(Play(5, 5), 0);
}

TEST_F(QualityManagerTest, ShadersFollowTheLevel) {
  engine::Registry::Add<engine::ShaderTable>();
  const auto table = engine::TypeOf<engine::ShaderTable>().Create();
  static_cast<engine::ShaderTable&>(*table).shaders = {{.name = "Plant", .properties = {}}};
  static_cast<engine::ShaderTable&>(*table).Apply();
  // "Gone" is not in the table; the manager has to pass over it and still set "Plant".
  manager_.shaders = {"Plant", "Gone"};
  // Each level adds 100: level 0 gives 100, level 2 gives 300.
  for (const auto& [quality, lod] : {std::pair{0, 100}, {1, 200}, {2, 300}}) {
    Choose(quality);
    EXPECT_EQ(engine::Shader::Find("Plant")->maximumLOD, lod);
  }
}

}  // namespace
