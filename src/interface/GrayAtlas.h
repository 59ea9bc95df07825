// Makes grey copies of sprite atlases.
#pragma once

#include <memory>
#include <string>

#include "engine/Object.h"

namespace interface {

// Returns a grey copy of `atlas`, called `name`. If `atlas` is null or no atlas, the copy has no sprites.
std::unique_ptr<engine::Object> MakeGrayAtlas(const std::string& name, engine::Object* atlas);

}  // namespace interface
