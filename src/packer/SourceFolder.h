// The content folder that is packed: its files, its settings, and the rules that say which bundles its files
// go into.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "VTPackSystem/ResourceConfig.h"
#include "engine/ObjectFile.h"
#include "engine/ProjectSettings.h"
#include "packer/check/Findings.h"

namespace packer {

inline constexpr std::string_view kBuiltIn = "Resources";
inline constexpr std::string_view kRules = "Resources/ResourceConfig.json";

// The path without its extension.
std::string Stem(const std::filesystem::path& path);
bool IsBelow(std::string_view file, std::string_view folder);

// Whether all files of the rule go into one bundle: those of the tables and the scripts do.
bool IsHolder(const VTPackSystem::ResourceConfigData& rule);
bool Matches(const VTPackSystem::ResourceConfigData& rule, const std::string& file);

class SourceFolder {
 public:
  // Reads the rules and lists the files. Throws if the rules can't be read.
  SourceFolder(std::filesystem::path folder, Findings& findings);

  // The file's path for messages.
  std::string Where(std::string_view file) const { return (path / file).string(); }
  // Reads the file without its UTF-8 byte order mark.
  std::string Read(const std::string& file) const;
  // Reads a record that refers to no assets.
  std::unique_ptr<engine::Object> ReadRecord(std::string_view file) const;

  // Calls `work` and reports the exception it throws, if any, as an error in this file.
  template <class F>
  void Try(std::string_view file, F&& work) const {
    try {
      work();
    } catch (const engine::FileError& error) {
      findings.Complain(error.what());
    } catch (const std::exception& error) {
      findings.Complain(engine::Format("{0}: {1}", Where(file), error.what()));
    }
  }

  const std::filesystem::path path;
  Findings& findings;
  std::vector<VTPackSystem::ResourceConfigData> rules;  // only the valid ones
  engine::ProjectSettings settings;
  std::vector<std::string> files;  // paths relative to the folder, sorted

 private:
  void ReadRules();
  void ReadSettings();
  void ListFiles();
};

}  // namespace packer
