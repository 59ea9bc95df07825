/*
 * Chooses the edition of the game from the build channel's name and creates the matching channel
 * object. ChannelSettings::Apply must run before CreateChannel, as it fills the static list that
 * CreateChannel searches. For editions with content by language, Init deletes the old files after
 * a change of language, and OnPatched ends the change once the update is done. Two stored settings
 * carry that state from one start of the program to the next.
 */
#include "device/channels/ChannelFactory.h"

#include <algorithm>

#include "device/telemetry/ReportSender.h"
#include "engine/Folders.h"
#include "engine/Preferences.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/ResourceUtil.h"
#include "launcher/identity/GameConfig.h"
#include "launcher/update/ResourceUpdater.h"

namespace device {

using engine::Log;
using engine::Preferences;
using engine::Service;
using VTPackSystem::ResourceUpdater;

namespace {

// Name of a stored setting. Scripts set it to 1 when the player has chosen another language.
constexpr const char* kLanguageChanged = "NeedToChangeAppLang";
// Name of a stored setting: the language for which the old content was deleted already. Without it, each
// start of the program would delete what has been downloaded since.
constexpr const char* kClearedFor = "ContentClearedForAppLang";

bool IsLanguageChanged() {
  return Service<Preferences>().GetInt(kLanguageChanged) == 1;
}

// Until this runs, both settings stay stored, so a program that was closed during the update still
// knows of the change at its next start. They are deleted together: if only the flag went, a later
// change that ends at the same language would not clear the content.
void OnPatched() {
  if (IsLanguageChanged()) {
    Service<Preferences>().Delete(kLanguageChanged);
    Service<Preferences>().Delete(kClearedFor);
    Log::Info("----- DownLoadFiles DeleteKey needToChangeAppLang");
  }
  ResourceUpdater::Instance->onAssetPatchDone.Remove(&OnPatched);
}

// Returns the middle part of a channel's name, such as "World" for "android_World_1".
std::string GetEditionName(const std::string& buildChannel) {
  // For "android_World_1" the separators are at 7 and 13, so 13 - 7 - 1 = 5 characters are taken
  // from position 8. Without a second separator, as in "android_World", the length becomes huge
  // and substr stops at the end of the text.
  const size_t begin = buildChannel.find('_');
  if (begin == buildChannel.npos) return {};
  return buildChannel.substr(begin + 1, buildChannel.find('_', begin + 1) - begin - 1);
}

}  // namespace

void ChannelSettings::Describe(engine::TypeBuilder<ChannelSettings>& type) {
  type.Base<Object>().Fields<&ChannelSettings::editions, &ChannelSettings::telemetryUrl>();
}

void ChannelSettings::Apply() const {
  ChannelFactory::editions = editions;
  device::ReportSender::server = telemetryUrl;
}

std::unique_ptr<launcher::DefaultChannel> ChannelFactory::CreateChannel(const std::string& buildChannel) {
  const std::string name = GetEditionName(buildChannel);
  auto edition = std::ranges::find(editions, name, &launcher::ChannelInfo::name);
  // An empty build channel finds the default edition without a warning. A channel that has text
  // but yields no name is reported.
  if (!buildChannel.empty() && (name.empty() || edition == editions.end())) {
    Log::Warning("There is no edition for the build channel {0}; it gets the default one", buildChannel);
    edition = std::ranges::find(editions, std::string(), &launcher::ChannelInfo::name);
  }
  // Reached when the list has no default edition either, for example because it is still empty.
  if (edition == editions.end()) return std::make_unique<launcher::DefaultChannel>();
  Log::Info("Channel: {0}", name.empty() ? "default" : name);
  if (edition->contentByLanguage) return std::make_unique<LanguageContentChannel>(*edition);
  return std::make_unique<launcher::DefaultChannel>(*edition);
}

void LanguageContentChannel::Init() {
  launcher::DefaultChannel::Init();
  auto& preferences = Service<Preferences>();
  // The directory is cleared before the language is stored. If the program stops in between, the
  // next start clears it again instead of keeping half of the old content.
  if (IsLanguageChanged() && preferences.GetString(kClearedFor) != launcher::GameConfig::language) {
    FilePathUtil::ClearDirectory(Service<engine::Folders>().persistentData);
    preferences.SetString(kClearedFor, launcher::GameConfig::language);
    Log::Info("----- GetBuildVersion UtilEx.ClearDirectory as needToChangeAppLang is true");
  }
  auto& patched = ResourceUpdater::Instance->onAssetPatchDone;
  // Added even if no change is pending, since OnPatched looks at the flag only when the update is
  // done. The test keeps a second Init from adding it twice.
  if (!patched.Has(&OnPatched)) patched.Add(&OnPatched);
}

std::string LanguageContentChannel::AssetBundleUrl() const {
  // An empty address stays empty; otherwise the language alone would look like an address.
  const std::string server = launcher::DefaultChannel::AssetBundleUrl();
  return server.empty() ? server
                        : VTPackSystem::ResourceUtil::CombineUrl({server, launcher::GameConfig::language});
}

}  // namespace device
