// Builds the query that this client sends to the configuration servers, and reads their answer.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace launcher {

// Addresses of the configuration servers in the order in which to try them. More than two are shuffled, which
// spreads the load.
std::vector<std::string> GetConfigServers();
// Query string with this client's identity and version; begins with "?".
std::string MakeServerQuery();

// Applies the flags of the configuration to Const and GameConfig.
void ParseServerConfig(const engine::Json& config);
// Address of the application's store page from the flag "appurl"; empty if the flag is missing.
std::string GetAppUrl(const engine::Json& config);

}  // namespace launcher
