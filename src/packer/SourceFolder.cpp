/*
 * Reads what the packer needs to know about a content folder before it converts anything: the
 * valid rules, the project settings and a sorted list of files. The constructor does this in one
 * go and throws if the rules can't be used, while lesser problems go to `findings`. The free
 * functions decide which files a rule selects, by paths relative to the folder.
 */
#include "packer/SourceFolder.h"

#include <fnmatch.h>

#include <algorithm>

#include "engine/base/Files.h"

namespace packer {
namespace {

namespace fs = std::filesystem;
using engine::Format;
using namespace VTPackSystem;

constexpr std::string_view kSettings = "Resources/ProjectSettings.json";

class NoAssets final : public engine::Assets {
 public:
  engine::Object* Find(std::string_view, const engine::Type&) override { return nullptr; }
};

}  // namespace

std::string Stem(const fs::path& path) {
  return (path.parent_path() / path.stem()).generic_string();
}

bool IsBelow(std::string_view file, std::string_view folder) {
  // The character after the folder has to be a slash, so "UI" contains "UI/a.json" but neither
  // "UIKit/a.json" nor "UI" itself. A folder given as "UI/" would match nothing.
  return folder.empty() || folder == "." ||
         (file.size() > folder.size() && file.starts_with(folder) && file[folder.size()] == '/');
}

bool IsHolder(const ResourceConfigData& rule) {
  return rule.bundleType == BuildBundleType::Lua || rule.bundleType == BuildBundleType::Config;
}

bool Matches(const ResourceConfigData& rule, const std::string& file) {
  if (!IsBelow(file, rule.path)) return false;
  const fs::path below = fs::path(file).lexically_relative(rule.path.empty() ? "." : rule.path);
  if (rule.searchOption == SearchOption::TopDirectoryOnly && below.has_parent_path()) return false;
  // The pattern sees the file name alone. For the path "UI" and the file "UI/Panels/Login.json",
  // `below` is "Panels/Login.json", which a top-level rule rejects above, and the pattern is
  // compared with "Login.json".
  return fnmatch(rule.filters.c_str(), below.filename().c_str(), 0) == 0;
}

SourceFolder::SourceFolder(fs::path folder, Findings& findings)
    : path(std::move(folder)), findings(findings) {
  ReadRules();
  ReadSettings();
  ListFiles();
}

std::string SourceFolder::Read(const std::string& file) const {
  constexpr std::string_view kMark = "\xEF\xBB\xBF";
  std::string bytes = engine::ReadFile(path / file);
  return bytes.starts_with(kMark) ? bytes.substr(kMark.size()) : bytes;
}

std::unique_ptr<engine::Object> SourceFolder::ReadRecord(std::string_view file) const {
  NoAssets none;
  return engine::ReadRecord(engine::ReadFile(path / file), Where(file), none);
}

void SourceFolder::ReadRules() {
  const auto record = ReadRecord(kRules);
  const auto* const config = dynamic_cast<const ResourceConfig*>(record.get());
  if (!config) throw engine::FileError(Format("{0} is no VTPackSystem.ResourceConfig", Where(kRules)));
  // Copies the rules, as `config` points into `record`, which is gone after this method.
  std::ranges::copy_if(config->configs, std::back_inserter(rules), &ResourceConfigData::valid);
  for (const ResourceConfigData& rule : rules) {
    if (!fs::is_directory(path / rule.path))
      findings.Complain(Format("{0}: there is no folder \"{1}\"", Where(kRules), rule.path));
  }
}

void SourceFolder::ReadSettings() {
  if (!fs::exists(path / kSettings)) return;
  const auto record = ReadRecord(kSettings);
  const auto* const known = dynamic_cast<const engine::ProjectSettings*>(record.get());
  if (!known) return;
  settings.layers = known->layers;
  settings.tags = known->tags;
  // An empty list stays empty, so a project without tags doesn't appear to define one.
  if (!settings.tags.empty()) settings.tags.push_back(engine::kUntagged);
}

void SourceFolder::ListFiles() {
  constexpr auto kLinks = fs::directory_options::follow_directory_symlink;
  for (auto at = fs::recursive_directory_iterator(path, kLinks); at != fs::recursive_directory_iterator();
       ++at) {
    if (at->path().filename().string().starts_with(".")) {
      // Keeps the iterator out of hidden folders; for a hidden file it changes nothing.
      at.disable_recursion_pending();
    } else if (at->is_regular_file()) {
      files.push_back(at->path().lexically_relative(path).generic_string());
    } else if (!at->exists()) {
      findings.Complain(
          Format("{0}: this link leads nowhere; cp -rL copies what links stand for", at->path().string()));
    }
  }
  // Directory iteration has no fixed order. Sorting makes the output repeatable, and also the
  // choice of which of two files with the same name is reported.
  std::ranges::sort(files);
}

}  // namespace packer
