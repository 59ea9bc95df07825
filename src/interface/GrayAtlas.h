// The same pictures without their colours.
#pragma once

#include <memory>
#include <string>

#include "engine/Object.h"

namespace interface {

// An atlas of that name; empty when `atlas` is none.
std::unique_ptr<engine::Object> MakeGrayAtlas(const std::string& name, engine::Object* atlas);

}  // namespace interface
