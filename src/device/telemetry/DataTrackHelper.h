// What the game tells about its use: report events, which go to the telemetry server from phones only, and
// analytics calls, which this client only logs.
#pragma once

#include <map>

#include "engine/TypeBuilder.h"
#include "engine/base/Json.h"

namespace device {

class DataTrackHelper {
 public:
  static void Describe(engine::TypeBuilder<DataTrackHelper>& type);

  static void SMEvent(const std::string& eventID, const std::string& reason = {});
  static void SMEvent(const std::string& eventID, const std::string& action, const std::string& reason);
  static void SMEventWithJsonArgs(const std::string& eventID, const engine::ScriptTable& args);
  // The attributes are the record itself, which gets more members.
  static void SMWithJsonArgs(const std::string& eventID, const engine::ScriptTable& args);
  static void SMWithJsonArgs(const std::string& eventID, const engine::Json& jsonObj);
  static void Event(const std::string& eventID, const engine::Json& jAttrs);
  static void EventWithJsonArgs(const std::string& eventID, const engine::ScriptTable& args);
  // One step of the way from the start to the login.
  static void ModuleConversion(const std::string& name, int32_t modID, const std::string& modName,
                               const std::string& res);
  static void SMActivity() { SMEvent("activity"); }
  static void SMGameLoad() { SMEvent("game_load"); }

  using Attributes = std::map<std::string, std::string>;
  // Good until the next call.
  static const Attributes& MakeAttrs(const engine::ScriptTable& args);
  // Texts stay texts, all else becomes a whole number; what can't be one throws.
  static const engine::Json& MakeJosnAttrs(const engine::ScriptTable& args);

 private:
  static void SendWithAttributes(const std::string& eventID, const engine::Json& jAttrs, bool needAction);
  static void SMRequestPost(const engine::Json& pms);

  static inline Attributes attrs;
  static inline const engine::Json jsonAttrs = engine::Json::Object();
};

}  // namespace device
