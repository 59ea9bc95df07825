// Builds the query to the configuration servers and reads their answer.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace launcher {

// The servers in the order to try them: as listed for one or two, shuffled for more.
std::vector<std::string> GetConfigServers();
// Query string with this client's identity and version; begins with "?".
std::string MakeServerQuery();

// Applies the flags of the configuration to Const and GameConfig.
void ParseServerConfig(const engine::Json& config);
// The value of the flag "appurl"; empty without one.
std::string GetAppUrl(const engine::Json& config);

}  // namespace launcher
