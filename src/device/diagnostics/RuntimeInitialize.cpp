/*
 * Ties this layer to the start of the program and to its frames. Install registers one function
 * for each of four moments of the start, and they write to the log and report two of the moments
 * as usage events. It also adds a step that runs before each frame.
 */
#include "device/diagnostics/RuntimeInitialize.h"

#include "device/host/LocalHost.h"
#include "device/telemetry/DataTrackHelper.h"
#include "device/telemetry/ReportSender.h"
#include "engine/Application.h"
#include "engine/Service.h"
#include "engine/base/Log.h"

namespace device {

using engine::Log;
using engine::StartMoment;

void RuntimeInitialize::Install() {
  auto& program = engine::Service<engine::Application>();
  program.OnStart(StartMoment::ProgramLoaded, &AfterAssembliesLoaded);
  program.OnStart(StartMoment::BeforeFirstScreen, &BeforeSplashScreen);
  program.OnStart(StartMoment::BeforeSceneLoad, &BeforeSceneLoad);
  program.OnStart(StartMoment::AfterSceneLoad, &AfterSceneLoad);
  // ReportSender and LocalHost have no game object whose OnFrame could drive them here, so their
  // work is advanced from this function.
  program.BeforeFrame([] {
    device::ReportSender::Step();
    engine::Service<device::LocalHost>().Step();
  });
}

void RuntimeInitialize::AfterAssembliesLoaded() {
  Log::Info("RuntimeInitialize AfterAssembliesLoaded");
}

void RuntimeInitialize::BeforeSplashScreen() {
  Log::Info("RuntimeInitialize BeforeSplashScreen");
  DataTrackHelper::SMEvent("splash_screen");
}

void RuntimeInitialize::BeforeSceneLoad() {
  Log::Info("RuntimeInitialize BeforeSceneLoad");
}

void RuntimeInitialize::AfterSceneLoad() {
  Log::Info("RuntimeInitialize AfterSceneLoad");
  // The Chinese text says that the splash screen is over and the first scene is loaded. It is part
  // of the reported event, not just a message for the log.
  DataTrackHelper::ModuleConversion("", 0, "闪屏完成加载首个场景", "success");
}

}  // namespace device
