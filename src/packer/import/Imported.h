// Converts files of other tools to assets of the content.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/Content.h"

namespace packer {

struct ImportedAsset {
  engine::ContentKind kind;
  std::string name;
  std::string content;
  std::optional<std::string> settings{};  // key of the asset's settings, if it has any
};

// File of settings for an imported file: "<file>" plus this ending.
constexpr std::string_view kSettingsEnding = ".import.json";

// Whether files with this extension are converted.
bool IsImported(const std::filesystem::path& file);
// The first result has the file's own name, the others are named "<name>/<part>". Settings in
// "<file>.import.json" are added to their fields: {"Run": {"isLooping": true}, "": {...}}, where the empty
// key means the first one. Throws for a damaged file.
std::vector<ImportedAsset> Import(const std::filesystem::path& file, const std::string& name);

// `folder` contains the files to which the model refers.
std::vector<ImportedAsset> ImportModel(const std::string& bytes, const std::filesystem::path& folder,
                                       const std::string& name);
std::vector<ImportedAsset> ImportPicture(const std::string& bytes, const std::string& name);
std::vector<ImportedAsset> ImportFont(const std::string& bytes, const std::string& name);
std::vector<ImportedAsset> ImportSound(const std::string& bytes, const std::string& name);

// Creates an asset that is a record of `type` with these fields. `ReferTo` returns the JSON of a reference to
// another asset.
ImportedAsset MakeRecord(const engine::Type& type, const std::string& name, engine::Json fields);
engine::Json ReferTo(const std::string& name);

}  // namespace packer
