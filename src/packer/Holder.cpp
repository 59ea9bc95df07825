/*
 * Checks the tables or scripts that a rule selects and packs them into one bundle, headed by a
 * record that maps each file's name to its text asset. `PackHolder` collects names, checks and
 * texts in one pass over the source files and gives the result to the bundler only if no file
 * failed. `ReadHeldFiles` returns the same files under the same names, but with their text as
 * `SourceFolder::Read` gives it.
 */
#include "packer/Holder.h"

#include <algorithm>
#include <map>

#include "VTPackSystem/CSVParser.h"
#include "VTPackSystem/ConfigHolder.h"
#include "VTPackSystem/ResourcePathUtil.h"

namespace packer {
namespace {

namespace fs = std::filesystem;
using engine::ContentKind;
using engine::Format;
using engine::Json;
using namespace VTPackSystem;

std::string NameInHolder(const ResourceConfigData& rule, const std::string& file) {
  std::string name = Stem(fs::path(file).lexically_relative(rule.path));
  // With the rule path "Lua", "Lua/ui/main.lua" becomes "ui/main" and then "ui.main". Different
  // files can thus end up with one name, such as "ui/main.lua" and "ui.main.lua", which
  // `PackHolder` reports.
  std::ranges::replace(name, '/', '.');
  return name;
}

std::string CheckTable(const SourceFolder& source, const std::string& file, const std::string& text) {
  if (file.ends_with(".csv")) {
    for (const std::string& warning : CSVParser::Check(text))
      source.findings.Warn(Format("{0}: {1}", source.Where(file), warning));
    return "Csv";
  }
  if (file.ends_with(".json")) {
    Json::Parse(text);
    return "Json";
  }
  if (file.ends_with(".txt")) return "Txt";
  throw std::runtime_error("a table is a csv, json or txt file");
}

void CheckScript(const SourceFolder& source, engine::LuaState& scripts, const std::string& file,
                 const std::string& text) {
  const engine::Value arguments[] = {engine::Value::Of(text), engine::Value::Of("@" + source.Where(file))};
  // `loadstring` only compiles. It returns the function alone on success, but nil and a message on
  // failure, so a second result means a syntax error. The "@" makes Lua treat the rest of the
  // chunk name as a file name in its messages.
  const auto results = scripts.FindFunction("loadstring")(arguments);
  if (results.size() > 1) throw engine::FileError(results[1].ToText());
}

}  // namespace

void PackHolder(const SourceFolder& source, const ResourceConfigData& rule, engine::LuaState& scripts,
                Bundler& bundler) {
  const bool isLua = rule.bundleType == BuildBundleType::Lua;
  // The bundle's name for clients on 64-bit processors.
  const std::string bundle = isLua ? "lua64" : "config";
  // Slot 0 is kept for the record, which can't be written before the loop has gathered all entries
  // of `infos`.
  std::vector<BundleAsset> packed(1);
  std::map<std::string, std::string> names;
  Json infos = Json::Array();
  const size_t errorsBefore = source.findings.errors.size();
  for (const std::string& file : source.files) {
    if (!Matches(rule, file)) continue;
    source.Try(file, [&] {
      const std::string name = NameInHolder(rule, file);
      if (const auto [other, is_new] = names.try_emplace(name, file); !is_new)
        throw std::runtime_error(Format("{0} has the same name", source.Where(other->second)));
      std::string text = source.Read(file);
      Json info = Json::Object({{"fileName", name}});
      if (isLua) {
        CheckScript(source, scripts, file, text);
      } else {
        info.Members().Set("fileType", CheckTable(source, file, text));
        // This must follow the check, which needs the text as written.
        text = ConfigHolder::Scramble(text);
      }
      const std::string asset = bundle + "/" + name;
      info.Members().Set("content", Json::Object({{"asset", asset}}));
      infos.Elements().Add(info);
      packed.push_back({ContentKind::Text, asset, std::move(text)});
    });
  }
  // Only errors from this call count. The loop goes on after a bad file, so one run reports all of
  // them.
  if (source.findings.errors.size() > errorsBefore) return;
  const engine::Type& type = isLua ? engine::TypeOf<LuaHolder>() : engine::TypeOf<ConfigHolder>();
  packed[0] = {
      ContentKind::Record, bundle,
      Json::Object({{"type", type.GetName()}, {"fields", Json::Object({{"fileInfos", infos}})}}).Write()};
  bundler.Add(rule.bundleFolder, ResourcePathUtil::GetResAssetBundleName(bundle), packed);
}

std::vector<Content::File> ReadHeldFiles(const SourceFolder& source, BuildBundleType type) {
  std::vector<Content::File> found;
  for (const ResourceConfigData& rule : source.rules) {
    if (rule.bundleType != type) continue;
    for (const std::string& file : source.files) {
      if (Matches(rule, file))
        found.push_back({NameInHolder(rule, file), source.Where(file), source.Read(file)});
    }
  }
  return found;
}

}  // namespace packer
