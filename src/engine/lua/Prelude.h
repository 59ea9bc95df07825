// The part of the runtime that is written in Lua: how members are found on objects and classes.
#pragma once

namespace engine::script {

extern const char* const kPrelude;
constexpr const char* kPreludeName = "=[engine]";

}  // namespace engine::script
