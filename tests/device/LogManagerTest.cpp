/*
 * Checks which log level EnableDebugLog sets in release and debug builds, and that it carries on
 * without a log viewer.
 */
#include "device/diagnostics/LogManager.h"

#include "launcher/GameManager.h"
#include "launcher/identity/Const.h"
#include "tests/device/DeviceFixture.h"

namespace {

TEST_F(DeviceFixture, LogOfAReleaseTellsErrorsAlone) {
  // Filter and build flag are static, so both are put back at the end. The EXPECT checks don't
  // leave the test early, so that always happens after a failed one too.
  const engine::LogLevel before = engine::Log::Filter();
  const bool build = launcher::Const::DebugBuild;
  for (const bool debug : {false, true}) {
    launcher::Const::DebugBuild = debug;
    device::LogManager::EnableDebugLog(engine::LogLevel::Warning);
    // The build decides, not the level asked for: Warning gives Info or Error.
    EXPECT_EQ(engine::Log::Filter(), debug ? engine::LogLevel::Info : engine::LogLevel::Error);
  }
  // There is no viewer here, which stops nobody.
  world_.CreateObject("game").AddComponent<Vantorel::GameManager>();
  const engine::LogCapture log;
  device::LogManager::EnableDebugLog(engine::LogLevel::Info);
  EXPECT_TRUE(log.Contains("There is no log viewer"));
  launcher::Const::DebugBuild = build;
  engine::Log::SetFilter(before);
}

}  // namespace
