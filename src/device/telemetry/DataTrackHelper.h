// Usage statistics: report events, which only phones send to the telemetry server, and analytics calls, which
// are only logged.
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
  // Sends the arguments as fields of the record itself, not as its attributes.
  static void SMWithJsonArgs(const std::string& eventID, const engine::ScriptTable& args);
  static void SMWithJsonArgs(const std::string& eventID, const engine::Json& jsonObj);
  static void Event(const std::string& eventID, const engine::Json& jAttrs);
  static void EventWithJsonArgs(const std::string& eventID, const engine::ScriptTable& args);
  // Reports one step between program start and login.
  static void ModuleConversion(const std::string& name, int32_t modID, const std::string& modName,
                               const std::string& res);
  static void SMActivity() { SMEvent("activity"); }
  static void SMGameLoad() { SMEvent("game_load"); }

  using Attributes = std::map<std::string, std::string>;
  // The result is valid until the next call.
  static const Attributes& MakeAttrs(const engine::ScriptTable& args);
  // Texts remain texts, other values become integers. Throws for a value that can't be converted.
  static const engine::Json& MakeJosnAttrs(const engine::ScriptTable& args);

 private:
  static void SendWithAttributes(const std::string& eventID, const engine::Json& jAttrs, bool needAction);
  static void SMRequestPost(const engine::Json& pms);

  static inline Attributes attrs;
  static inline const engine::Json jsonAttrs = engine::Json::Object();
};

}  // namespace device
