// A file of the content, or a part of one, that other assets can refer to.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Content.h"

namespace packer {

struct Asset {
  struct Reference {
    std::string name;
    std::string place;  // place of the reference in the JSON
  };

  std::string file;  // path relative to the source folder
  std::string name;
  engine::ContentKind kind = engine::ContentKind::Text;
  std::vector<Reference> references{};
  std::optional<std::string> content{};   // converted content; empty if the file is packed unchanged
  std::optional<std::string> settings{};  // key of its settings in the file "<name>.import.json"
  // Bundle folder and bundle name; not set if the asset isn't a resource.
  std::string folder{};
  std::string bundle{};
};

}  // namespace packer
