/*
 * Tells the configuration servers who this client is and turns their answer into settings. The
 * query gathers its values from the updater, the game configuration, the device and the stored
 * preferences, so these must hold their final values before MakeServerQuery runs. The answer
 * carries its switches in one text, "extraInfo", which is split into flags at each semicolon.
 * ParseServerConfig and GetAppUrl both start from that split and keep no state between them, so
 * they can be called in either order.
 */
#include "launcher/ServerQuery.h"

#include <algorithm>
#include <string_view>

#include "engine/Device.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "launcher/identity/AppData.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameConfig.h"
#include "launcher/identity/GameSettings.h"
#include "launcher/update/ResourceUpdater.h"
#include "net/http/HttpHelper.h"

namespace launcher {
namespace {

using VTPackSystem::BuildVersionInfo;
using VTPackSystem::ResourceUpdater;

// A build version may be absent, or present without its info; both give a default
// BuildVersionInfo, so callers can read the fields without a null check.
BuildVersionInfo InfoOf(const std::shared_ptr<VTPackSystem::BuildVersion>& version) {
  return version && version->versionInfo ? *version->versionInfo : BuildVersionInfo();
}

// Name of the server on which the player was last. The preference consists of fields separated by '#'; the
// second one is the name.
std::string GetLastServerName() {
  const std::string server = engine::Service<engine::Preferences>().GetString("LastPlayingServer");
  const size_t begin = server.find('#');
  // For "7#North#x" the first '#' is at 1 and the next at 7, so 7 - 1 - 1 = 5 characters from
  // position 2 give "North". Without a second '#' the count is huge and substr stops at the end of
  // the text.
  const std::string name =
      begin == server.npos ? "" : server.substr(begin + 1, server.find('#', begin + 1) - begin - 1);
  engine::Log::Info("===>>>lastServerName:{0}", name);
  return name;
}

// Servers know only phones, so desktop platforms pretend to be one.
std::string GetAppPlatform() {
  const std::string platform = engine::Service<engine::Device>().GetPlatform();
  if (platform == "OSXEditor") return "IPhonePlayer";
  return platform == "LinuxPlayer" ? "Android" : platform;
}

std::vector<std::string> GetFlags(const engine::Json& config) {
  std::vector<std::string> flags;
  // An answer that isn't an object, or has no text in "extraInfo", counts as one without flags.
  if (!config.IsObject() || !config["extraInfo"].IsString()) return flags;
  std::string_view rest = config["extraInfo"].String();
  while (!rest.empty()) {
    // Without another ';' the rest of the text is the last flag. "a;b;" gives "a" and "b": a final
    // semicolon adds no empty flag.
    const size_t end = std::min(rest.find(';'), rest.size());
    flags.emplace_back(rest.substr(0, end));
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  return flags;
}

// Flags with a value look like "appurl=http://...". Returns the value of the first flag that contains `name`,
// or an empty text.
std::string FindValue(const std::vector<std::string>& flags, std::string_view name) {
  for (const std::string& flag : flags) {
    // The value starts after the name and one separator. For "appurl" that is position 6 + 1 = 7,
    // so a bare "appurl=" of length 7 has no value and is passed over.
    if (flag.find(name) != flag.npos && flag.size() > name.size() + 1) return flag.substr(name.size() + 1);
  }
  return {};
}

}  // namespace

std::vector<std::string> GetConfigServers() {
  std::vector<std::string> urls = AppData::appDataInfo.channelAPIUrls;
  // The channel's own list is only a fallback for build data that names no servers. The result is
  // empty if neither has one.
  if (urls.empty() && AppData::gameChannel) urls = AppData::gameChannel->GetChannelAPIUrls();
  // Shuffles a copy, so the build data keeps its order, but two calls may return different orders.
  // One or two addresses stay as configured.
  if (urls.size() > 2) engine::Service<engine::Random>().Shuffle(std::span(urls));
  return urls;
}

std::string MakeServerQuery() {
  // The updater must exist by now, as its instance is used without a check.
  const auto& updater = *ResourceUpdater::Instance;
  const BuildVersionInfo shipped = InfoOf(updater.streamingBuildVersion);
  std::string query;
  const auto add = [&query](const char* name, const std::string& value) {
    // Only values are escaped; names are written as they are, so they must be plain URL
    // characters.
    query += (query.empty() ? "?" : "&") + std::string(name) + "=" + net::HttpHelper::EscapeURL(value);
  };
  add("channelID", GameConfig::channelID);
  add("deviceID", GameConfig::deviceID());
  add("fullVersion", InfoOf(updater.localBuildVersion).FullVersion);
  add("fullVersionStreaming", shipped.FullVersion);
  add("timeStamp", shipped.TimeStamp);
  add("appPlatform", GetAppPlatform());
  add("lastServerName", GetLastServerName());
  add("bundleVersion", PlayerSettingsInfo::bundleVersion);
  add("bundleVersionCode", PlayerSettingsInfo::bundleVersionCode);
  add("shortBundleVersion", "1.0");
  // The presence of the preference counts, not its value.
  if (engine::Service<engine::Preferences>().Has("enableUpdate")) add("enableUpdate", "true");
  if (!Const::CheckServerGroup.empty()) add("CheckServerGroup", Const::CheckServerGroup);
  return query;
}

void ParseServerConfig(const engine::Json& config) {
  const std::vector<std::string> flags = GetFlags(config);
  // Switches must match a whole flag: "changeLogin=1" doesn't switch on "changeLogin".
  const auto has = [&](std::string_view flag) { return std::ranges::find(flags, flag) != flags.end(); };
  Const::EnableChangeLogin = has("changeLogin");
  Const::EnableGotoUpdate = has("enableGotoUpdate");
  // The flag means the opposite of its name: when it is set, the player is asked before the download.
  Const::AutoDownloadUpdatezip = !has("autoDownloadUpdatezip");
  Const::PopIDFA = !has("doNotPopIDFA");
  Const::IOSAudit = has("IOSAudit");
  // Unlike the switches above, which are set anew by each answer, the language and the version
  // below keep their earlier value when the flag is missing.
  if (const std::string language = FindValue(flags, "applang"); !language.empty())
    GameConfig::language = language;
  if (const std::string version = FindValue(flags, "IOSIDFAVersionCheck"); !version.empty()) {
    Const::IOSIDFAVersionCheck = version;
    engine::Log::Info("IOSIDFAVersionCheck {0}", version);
  }
}

std::string GetAppUrl(const engine::Json& config) {
  return FindValue(GetFlags(config), "appurl");
}

}  // namespace launcher
