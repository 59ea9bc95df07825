#include "device/telemetry/DataTrackHelper.h"

#include "core/UtilExTools.h"
#include "device/sdk/SDKManager.h"
#include "device/telemetry/ReportSender.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "launcher/identity/AppData.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameConfig.h"
#include "launcher/identity/GameSettings.h"
#include "launcher/update/ResourceUpdater.h"

namespace device {

using engine::Json;
using engine::Log;
using engine::ScriptTable;
using engine::Value;

namespace {

using Text = const std::string&;
using TrackBuilder = engine::TypeBuilder<DataTrackHelper>;

bool IsPhone() {
  const std::string platform = engine::Service<engine::Device>().GetPlatform();
  return platform == "Android" || platform == "IPhonePlayer";
}

void AddCommonMembers(engine::JsonObject& record) {
  auto& device = engine::Service<engine::Device>();
  std::string platform = device.GetPlatform();
  for (char& c : platform) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  const std::string& channel = launcher::AppData::appDataInfo.channelID;
  record.Set("game", "Kestrune_" + launcher::Const::PlatformName);
  record.Set("platform", platform);
  record.Set("channel", channel.empty() ? "app_store_google" : channel);
  record.Set("pkg", launcher::PlayerSettingsInfo::bundleIdentifier);
  record.Set("version", launcher::PlayerSettingsInfo::bundleVersion);
  record.Set("versionCode", launcher::PlayerSettingsInfo::bundleVersionCode);
  if (VTPackSystem::ResourceUpdater::isValid()) {
    const auto& content = VTPackSystem::ResourceUpdater::Instance->localBuildVersion;
    if (content && content->versionInfo) record.Set("fullVersion", content->versionInfo->FullVersion);
  }
  record.Set("device_id", launcher::GameConfig::deviceID());
  record.Set("user_id", SDKData::sdkUid);
  record.Set("timestamp", static_cast<int32_t>(engine::Service<engine::Clock>().UtcMilliseconds() / 1000));
  record.Set("system_info", device.GetOperatingSystem());
  record.Set("device_model", device.GetModel());
  if (!launcher::GameConfig::regionInfo.empty()) record.Set("region", launcher::GameConfig::regionInfo);
  if (!launcher::GameConfig::cultureInfo.empty()) record.Set("lang", launcher::GameConfig::cultureInfo);
  record.Set("ip", "");
}

// ---- Calls that are only logged

void DescribeAccounts(TrackBuilder& type) {
  type.StaticMethod("SetUserLevel", [](Text) {});
  type.StaticMethod("OnPlayerInit", [](Text) {});
  type.StaticMethod("CreateAcount", [](Text accountName) {
    Log::Info("[DataTrack] Create Account: [accountName = {0}]", accountName);
  });
  type.StaticMethod("ProfileSignIn",
                    [](Text userID) { Log::Info("[DataTrack] ProfileSignIn: [userID = {0}]", userID); });
  type.StaticMethod("ProfileSignIn", [](Text userID, Text provider) {
    Log::Info("[DataTrack] ProfileSignIn: [userID = {0}], [provider = {1}]", userID, provider);
  });
  type.StaticMethod("ProfileSignOff", [] { Log::Info("[DataTrack] ProfileSignOff"); });
}

void DescribeLevels(TrackBuilder& type) {
  type.StaticMethod("StartLevel",
                    [](Text level) { Log::Info("[DataTrack] StartLevel: [level = {0}]", level); });
  type.StaticMethod("FinishLevel",
                    [](Text level) { Log::Info("[DataTrack] FinishLevel: [level = {0}]", level); });
  type.StaticMethod("FailLevel",
                    [](Text level) { Log::Info("[DataTrack] FailLevel: [level = {0}]", level); });
  type.StaticMethod("PageBegin",
                    [](Text pageName) { Log::Info("[DataTrack] PageBegin: [pageName = {0}]", pageName); });
  type.StaticMethod("PageEnd",
                    [](Text pageName) { Log::Info("[DataTrack] PageEnd: [pageName = {0}]", pageName); });
}

void DescribePayments(TrackBuilder& type) {
  type.StaticMethod("Pay", [](double cash, int32_t source, double coin) {
    Log::Info("[DataTrack] Pay: [cash = {0}], [source = {1}], [coin = {2}]", cash, source, coin);
  });
  type.StaticMethod("Pay", [](double cash, int32_t source, Text item, int32_t amount, double price) {
    Log::Info("[DataTrack] Pay: [cash = {0}], [source = {1}], [item = {2}], [amount = {3}], [price = {4}]",
              cash, source, item, amount, price);
  });
  type.StaticMethod("Buy", [](Text item, int32_t amount, double price) {
    Log::Info("[DataTrack] Buy: [item = {0}], [amount = {1}], [price = {2}]", item, amount, price);
  });
  type.StaticMethod("Use", [](Text item, int32_t amount, double price) {
    Log::Info("[DataTrack] Use: [item = {0}], [amount = {1}], [price = {2}]", item, amount, price);
  });
  type.StaticMethod("Bonus", [](double coin, int32_t source) {
    Log::Info("[DataTrack] Bonus: [coin = {0}], [source = {1}]", coin, source);
  });
  type.StaticMethod("Bonus", [](Text item, int32_t amount, double price, int32_t source) {
    Log::Info("[DataTrack] Bonus: [item = {0}], [amount = {1}], [price = {2}], [source = {3}]", item, amount,
              price, source);
  });
}

void LogEvent(Text kind, Text eventID, Text label) {
  Log::Info("[DataTrack] {0}: [eventID = {1}], [label = {2}]", kind, eventID, label);
}

void LogBeginWithKey(Text eventID, Text primaryKey, const ScriptTable& args) {
  Log::Info(
      "[DataTrack] EventBeginWithPrimarykeyAndAttributes: [eventID = {0}], [primaryKey = {1}], [attributes = "
      "{2}]",
      eventID, primaryKey, UtilEx::MakeDebugString(DataTrackHelper::MakeAttrs(args)));
}

void LogEndWithKey(Text eventID, Text primaryKey) {
  Log::Info("[DataTrack] EventEndWithPrimarykey: [eventID = {0}], [primaryKey = {1}]", eventID, primaryKey);
}

void LogWithAttributes(Text eventID, const ScriptTable& args) {
  Log::Info("[DataTrack] Event: [eventID = {0}], [attributes = {1}]", eventID,
            UtilEx::MakeDebugString(DataTrackHelper::MakeAttrs(args)));
}

void DescribeEvents(TrackBuilder& type) {
  type.StaticMethod("Event", [](Text eventID) { Log::Info("[DataTrack] Event: [eventID = {0}]", eventID); });
  type.StaticMethod("Event", [](Text eventID, Text label) { LogEvent("Event", eventID, label); });
  type.StaticMethod("Event", &LogWithAttributes);
  type.StaticMethod("EventWithArgs", &LogWithAttributes);
  type.StaticMethod("EventBegin",
                    [](Text eventID) { Log::Info("[DataTrack] EventBegin: [eventID = {0}]", eventID); });
  type.StaticMethod("EventBegin", [](Text eventID, Text label) { LogEvent("EventBegin", eventID, label); });
  type.StaticMethod("EventEnd",
                    [](Text eventID) { Log::Info("[DataTrack] EventEnd: [eventID = {0}]", eventID); });
  type.StaticMethod("EventEnd", [](Text eventID, Text label) { LogEvent("EventEnd", eventID, label); });
  type.StaticMethod("EventBeginWithPrimarykeyAndAttributes", &LogBeginWithKey);
  type.StaticMethod("EventBeginWithKeyAndArgs", &LogBeginWithKey);
  type.StaticMethod("EventEndWithPrimarykey", &LogEndWithKey);
  type.StaticMethod("EventEndWithKey", &LogEndWithKey);
}

}  // namespace

void DataTrackHelper::Describe(TrackBuilder& type) {
  DescribeAccounts(type);
  DescribeLevels(type);
  DescribePayments(type);
  DescribeEvents(type);
  type.StaticMethods<&EventWithJsonArgs, &SMEventWithJsonArgs>();
  type.StaticMethod("SMWithJsonArgs",
                    static_cast<void (*)(const std::string&, const ScriptTable&)>(&SMWithJsonArgs));
  type.StaticMethod("SMWithJsonArgs",
                    static_cast<void (*)(const std::string&, const engine::Json&)>(&SMWithJsonArgs));
}

// ---- Report events

void DataTrackHelper::SMEvent(const std::string& eventID, const std::string& reason) {
  const Json record = Json::Object({{"func", eventID}});
  if (!reason.empty()) record.Members().Set("reason", reason);
  SMRequestPost(record);
}

void DataTrackHelper::SMEvent(const std::string& eventID, const std::string& action,
                              const std::string& reason) {
  const Json record = Json::Object({{"func", eventID}, {"action", action}});
  if (!reason.empty()) record.Members().Set("reason", reason);
  SMRequestPost(record);
}

void DataTrackHelper::SendWithAttributes(const std::string& eventID, const Json& jAttrs, bool needAction) {
  const Json record = Json::Object({{"func", eventID}});
  if (needAction) record.Members().Set("action", eventID);
  record.Members().Set("ext", jAttrs.Write());
  SMRequestPost(record);
}

void DataTrackHelper::SMEventWithJsonArgs(const std::string& eventID, const ScriptTable& args) {
  SendWithAttributes(eventID, MakeJosnAttrs(args), true);
}

void DataTrackHelper::SMWithJsonArgs(const std::string& eventID, const ScriptTable& args) {
  SMWithJsonArgs(eventID, MakeJosnAttrs(args));
}

void DataTrackHelper::SMWithJsonArgs(const std::string& eventID, const Json& jsonObj) {
  jsonObj.Members().Set("func", eventID);
  SMRequestPost(jsonObj);
}

void DataTrackHelper::Event(const std::string& eventID, const Json& jAttrs) {
  Log::Info("[DataTrack] Event: [eventID = {0}], [jAttrs = {1}]", eventID, jAttrs.Write());
  SendWithAttributes(eventID, jAttrs, false);
}

void DataTrackHelper::EventWithJsonArgs(const std::string& eventID, const ScriptTable& args) {
  Event(eventID, MakeJosnAttrs(args));
}

void DataTrackHelper::ModuleConversion(const std::string& name, int32_t modID, const std::string& modName,
                                       const std::string& res) {
  const Json attributes =
      Json::Object({{"username", name}, {"module_id", modID}, {"module_name", modName}, {"result", res}});
  Log::Info("[DataTrack] ModuleConversion: [eventID = {0}], [jAttrs = {1}]", "game_login",
            attributes.Write());
  SendWithAttributes("login", attributes, false);
}

const DataTrackHelper::Attributes& DataTrackHelper::MakeAttrs(const ScriptTable& args) {
  attrs.clear();
  if (!args) return attrs;
  args->ForEach([](const Value& key, const Value& value) {
    attrs[key.ToText()] = value.ToText();
    return true;
  });
  return attrs;
}

const Json& DataTrackHelper::MakeJosnAttrs(const ScriptTable& args) {
  jsonAttrs.Members().Clear();
  if (!args) return jsonAttrs;
  args->ForEach([](const Value& key, const Value& value) {
    const auto* const text = value.Find<std::string>();
    jsonAttrs.Members().Set(key.ToText(), text ? Json(*text) : Json(value.ToInt32()));
    return true;
  });
  return jsonAttrs;
}

void DataTrackHelper::SMRequestPost(const Json& pms) {
  if (!IsPhone()) return;
  AddCommonMembers(pms.Members());
  device::ReportSender::Send(pms);
}

}  // namespace device
