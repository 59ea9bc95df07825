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
// Converts a file to one or more assets. The first one is called `name`, the others "<name>/<part>". The file
// "<file>.import.json" may contain settings that are added to the assets' fields, such as {"Run":
// {"isLooping": true}, "": {...}}. Its keys are the parts; the empty key stands for the first asset. Throws
// for a damaged file.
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
