/*
 * Loads the build data at the start and sets up the edition of the client from it.
 * InitAppDataAsync fetches the file, AppDataInfo::Read parses it, and the result goes to the
 * static fields of AppData and to GameConfig. After that the channel is created and initialized,
 * which reads these fields again. InitAppData does the same with a callback at the end. The
 * functions that start routines need an existing ResourceManager, because the routines run on it.
 */
#include "launcher/identity/AppData.h"

#include <yaml-cpp/yaml.h>

#include <stdexcept>

#include "VTPackSystem/ResourceManager.h"
#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/base/Log.h"
#include "launcher/identity/GameConfig.h"
#include "launcher/update/WebRequestFile.h"

namespace launcher {

namespace {

template <class T>
void ReadKey(const YAML::Node& value, T& field) {
  // A key without a value, such as "plugins:", is null in YAML and leaves the field's default. A
  // value of the wrong kind makes as() throw.
  if (!value.IsNull()) field = value.as<T>();
}

// Takes the delegate by value, so that the coroutine holds its own copy while it waits. A
// reference could outlive the caller's object.
engine::Routine CallBack(engine::Delegate<void()> done) {
  co_await AppData::InitAppDataAsync();
  if (done) done();
}

// Adds one property for each listed member and names it after the member. The getter passes the
// text through engine::TextOrNone, which is why these texts aren't listed with the plain
// properties.
template <std::string AppDataInfo::*... kTexts>
void DescribeTexts(engine::TypeBuilder<AppDataInfo>& type) {
  (type.Property(
       std::string(engine::detail::MemberName<kTexts>()),
       [](AppDataInfo& self) { return engine::TextOrNone(self.*kTexts); },
       [](AppDataInfo& self, std::string text) { self.*kTexts = std::move(text); }),
   ...);
}

}  // namespace

void AppDataInfo::Describe(engine::TypeBuilder<AppDataInfo>& type) {
  using Self = AppDataInfo;
  type.Constructor<>()
      .Properties<&Self::sdkID, &Self::plugins, &Self::requestChannelAPIUrl, &Self::channelAPIUrls,
                  &Self::languages>();
  DescribeTexts<&Self::channelID, &Self::buildChannel, &Self::orientation, &Self::defaultLang>(type);
}

// The channel ID and the language are the same as the defaults in ChannelInfo. Fields not set here
// keep their initial values, so there are no plugins and no addresses.
AppDataInfo AppDataInfo::WithoutFile() {
  AppDataInfo info;
  info.channelID = "TEST0001";
  info.sdkID = 10000;
  info.requestChannelAPIUrl = true;
  info.orientation = "Portrait";
  info.defaultLang = "zh-CN";
  info.languages = {"zh-CN"};
  return info;
}

AppDataInfo AppDataInfo::Read(const std::string& yaml) {
  const YAML::Node file = YAML::Load(yaml);
  // Text without any content loads as a null node and is rejected here as well.
  if (!file.IsMap()) throw std::runtime_error("the file is no mapping");
  AppDataInfo info;
  for (const auto& entry : file) {
    const auto key = entry.first.as<std::string>();
    const YAML::Node& value = entry.second;
    if (key == "channelID") {
      ReadKey(value, info.channelID);
    } else if (key == "sdkID") {
      ReadKey(value, info.sdkID);
    } else if (key == "plugins") {
      ReadKey(value, info.plugins);
    } else if (key == "buildChannel") {
      ReadKey(value, info.buildChannel);
    } else if (key == "requestChannelAPIUrl") {
      ReadKey(value, info.requestChannelAPIUrl);
    } else if (key == "channelAPIUrls") {
      ReadKey(value, info.channelAPIUrls);
    } else if (key == "orientation") {
      ReadKey(value, info.orientation);
    } else if (key == "defaultLang") {
      ReadKey(value, info.defaultLang);
    } else if (key == "languages") {
      ReadKey(value, info.languages);
    } else {
      // One misspelled key rejects the whole file, so a new key must be added to this chain before
      // builds use it.
      throw std::runtime_error("unknown key " + key);
    }
  }
  return info;
}

void AppData::Describe(engine::TypeBuilder<AppData>& type) {
  engine::AddTypes<AppDataInfo, DefaultChannel>();
  type.StaticProperties<&FileName, &appDataInfo, &gameChannel>().StaticMethods<&InitAppData>();
  type.StaticMethod("InitAppDataAsync", [] {
    // Scripts get the started routine and can wait for it.
    return VTPackSystem::ResourceManager::Instance->StartRoutine(InitAppDataAsync(), {},
                                                                 engine::RoutineLife::WhileItExists);
  });
}

engine::Routine AppData::InitAppDataAsync() {
  const auto file = VTPackSystem::WebRequestFile::Get(
      (VTPackSystem::ResourcePathUtil::StreamingPath() / FileName).string());
  co_await *file;
  // The defaults are set first and replaced only once Read has returned. If it throws, they stay
  // complete and aren't mixed with values from the file.
  appDataInfo = AppDataInfo::WithoutFile();
  try {
    if (!file->fileContent.empty()) appDataInfo = AppDataInfo::Read(file->fileContent);
  } catch (const std::exception& error) {
    engine::Log::Error("{0} is no good and counts as missing: {1}", FileName, error.what());
  }
  GameConfig::sdkID = appDataInfo.sdkID;
  // Create may be unset or may return null. In both cases the next line provides a plain
  // DefaultChannel, unless Create is unset and a channel from an earlier call still exists, which
  // is then kept.
  if (DefaultChannel::Create) gameChannel = DefaultChannel::Create(appDataInfo.buildChannel);
  if (!gameChannel) gameChannel = std::make_unique<DefaultChannel>();
  // Must come after appDataInfo is set, because Init chooses among its languages.
  gameChannel->Init();
}

void AppData::InitAppData(const engine::Delegate<void()>& done) {
  VTPackSystem::ResourceManager::Instance->StartRoutine(CallBack(done), {},
                                                        engine::RoutineLife::WhileItExists);
}

}  // namespace launcher
