// Registers the types that all scripts use: lists, JSON objects and arrays, callables of the program.
#pragma once

namespace engine {

void RegisterScriptTypes();

}  // namespace engine
