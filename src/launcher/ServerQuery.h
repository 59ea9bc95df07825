// What the launcher asks the configuration servers, and what it makes of their answer.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace launcher {

// The servers in the order in which they are asked: one or two as they are listed, more by chance.
std::vector<std::string> GetConfigServers();
// Tells who and how old this client is; begins with "?".
std::string MakeServerQuery();

// Takes over the flags of the configuration.
void ParseServerConfig(const engine::Json& config);
// The address after "appurl"; empty when there is none.
std::string GetAppUrl(const engine::Json& config);

}  // namespace launcher
