// Makes grey copies of sprite atlases.
#pragma once

#include <memory>
#include <string>

#include "engine/Object.h"

namespace interface {

// An atlas called `name`; empty if `atlas` is no atlas.
std::unique_ptr<engine::Object> MakeGrayAtlas(const std::string& name, engine::Object* atlas);

}  // namespace interface
