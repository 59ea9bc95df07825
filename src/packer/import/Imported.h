// What a file that other tools wrote becomes in the content.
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
  std::optional<std::string> settings{};  // the key of its settings, where it has some
};

// Behind the name of another tool's file: that of its settings.
constexpr std::string_view kSettingsEnding = ".import.json";

// Whether files of this ending are taken apart.
bool IsImported(const std::filesystem::path& file);
// The first is the one that the file's own name stands for; the others are named "<name>/<part>". A file
// beside it, "<file>.import.json", adds to their fields: {"Run": {"isLooping": true}, "": {...}}, where the
// empty key is the first. A damaged file is an error that says what is wrong.
std::vector<ImportedAsset> Import(const std::filesystem::path& file, const std::string& name);

// `folder` holds the files that the model names.
std::vector<ImportedAsset> ImportModel(const std::string& bytes, const std::filesystem::path& folder,
                                       const std::string& name);
std::vector<ImportedAsset> ImportPicture(const std::string& bytes, const std::string& name);
std::vector<ImportedAsset> ImportFont(const std::string& bytes, const std::string& name);
std::vector<ImportedAsset> ImportSound(const std::string& bytes, const std::string& name);

// A record of the content with what it refers to.
ImportedAsset MakeRecord(const engine::Type& type, const std::string& name, engine::Json fields);
engine::Json ReferTo(const std::string& name);

}  // namespace packer
