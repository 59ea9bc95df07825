// Reads the sample's templates without loading the assets that they refer to. Empty pictures and fonts take
// their places.
#pragma once

#include "engine/ObjectFile.h"
#include "engine/base/Files.h"

namespace interface {

struct PlainAssets final : engine::Assets {
  engine::Object* Find(std::string_view, const engine::Type& wanted) override {
    return made.emplace_back(wanted.Create()).get();
  }
  engine::SceneObject& Read(const std::string& path) {
    return engine::ReadTemplate(engine::ReadFile(path), path, *this);
  }
  std::vector<std::unique_ptr<engine::Object>> made;
};

}  // namespace interface
