// Reports what players do, for statistics. Report events are sent to a server, but only from phones. Calls
// for analytics are only written to the log.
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
  // Writes the arguments directly into the record that is sent. `SMEventWithJsonArgs` puts them into its
  // field "ext".
  static void SMWithJsonArgs(const std::string& eventID, const engine::ScriptTable& args);
  static void SMWithJsonArgs(const std::string& eventID, const engine::Json& jsonObj);
  static void Event(const std::string& eventID, const engine::Json& jAttrs);
  static void EventWithJsonArgs(const std::string& eventID, const engine::ScriptTable& args);
  // Reports that the player has reached one of the steps between the program's start and the login.
  static void ModuleConversion(const std::string& name, int32_t modID, const std::string& modName,
                               const std::string& res);
  static void SMActivity() { SMEvent("activity"); }
  static void SMGameLoad() { SMEvent("game_load"); }

  using Attributes = std::map<std::string, std::string>;
  // Converts arguments to texts. The result is valid until the next call.
  static const Attributes& MakeAttrs(const engine::ScriptTable& args);
  // Converts arguments to JSON: texts stay texts, other values become integers. Throws if that isn't
  // possible.
  static const engine::Json& MakeJosnAttrs(const engine::ScriptTable& args);

 private:
  static void SendWithAttributes(const std::string& eventID, const engine::Json& jAttrs, bool needAction);
  static void SMRequestPost(const engine::Json& pms);

  static inline Attributes attrs;
  static inline const engine::Json jsonAttrs = engine::Json::Object();
};

}  // namespace device
