// Registers the types that all scripts use: lists, JSON objects and arrays, callables of the program.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

void RegisterScriptTypes();
void DescribeType(TypeBuilder<ScriptFunction>& type);

}  // namespace engine
