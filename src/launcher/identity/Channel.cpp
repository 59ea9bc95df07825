/*
 * Chooses the language of the client and offers the edition's settings to scripts. Init combines
 * the saved preference, the device's language and the build data, and writes the result to
 * GameConfig. AppData must have stored the build data before.
 */
#include "launcher/identity/Channel.h"

#include <algorithm>

#include "engine/Preferences.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "launcher/framework/Util.h"
#include "launcher/identity/AppData.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameConfig.h"

namespace launcher {

void ChannelInfo::Describe(engine::TypeBuilder<ChannelInfo>& type) {
  using Self = ChannelInfo;
  type.Fields<&Self::name, &Self::enableMultiLanguage, &Self::allowedLanguages, &Self::language,
              &Self::contentByLanguage, &Self::channelAPIUrls, &Self::defaultChannelID,
              &Self::crashReportAndroidID, &Self::androidAppID, &Self::androidUrl>();
}

void DefaultChannel::Describe(engine::TypeBuilder<DefaultChannel>& type) {
  using Self = DefaultChannel;
  type.Properties<&Self::AssetBundleUrl>();
  type.Methods<&Self::GetChannelAPIUrls, &Self::GetDefaultChannelID, &Self::GetAppStoreAPPID,
               &Self::GetAppUpdateUrl, &Self::GetCrashReportAppID, &Self::GetLanguage,
               &Self::EnableMultiLanguage, &Self::GetAllowedLanguages>();
}

void DefaultChannel::Init() {
  // Used without Util::GetKey, so the choice holds for all players on the device.
  constexpr const char* kChoice = "AppLang";
  auto& preferences = engine::Service<engine::Preferences>();
  GameConfig::language = preferences.GetString(kChoice);
  if (GameConfig::language.empty()) {
    const std::vector<std::string>& offered = AppData::appDataInfo.languages;
    GameConfig::language = ScriptFramework::Util::GetSystemLanguageCode();
    // If the device gives "de-DE" but the build lists only "zh-CN", the default language is taken.
    // A device language without a code arrives here as an empty text and normally ends the same
    // way.
    if (std::ranges::find(offered, GameConfig::language) == offered.end())
      GameConfig::language = AppData::appDataInfo.defaultLang;
    // Saves the automatic choice too, so a later change of the device's language has no effect.
    preferences.SetString(kChoice, GameConfig::language);
  }
  engine::Log::Info("ChannelBase SetLanguage GameConfig.language {0}", GameConfig::language);
  GameConfig::defaultChannelID = GetDefaultChannelID();
}

std::string DefaultChannel::AssetBundleUrl() const {
  // Looks at the configuration on each call, so an address that arrives later is found. A missing
  // configuration or a value that isn't a string gives an empty text.
  if (!Const::serverConfig.IsObject()) return {};
  const engine::Json& url = Const::serverConfig["fileServerUrl"];
  return url.IsString() ? url.String() : std::string();
}

}  // namespace launcher
