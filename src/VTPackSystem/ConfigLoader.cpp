/*
 * Fills two maps from the configuration bundle, one with the restored text of the files and one
 * with the script tables of the CSV files, and answers lookups by name from them. Init requests
 * the bundle and Load fills the maps in its callback, so earlier lookups find nothing. Script
 * tables are parsed once, in Load, while JSON values are parsed from the stored text on each
 * request.
 */
#include "VTPackSystem/ConfigLoader.h"

#include <algorithm>
#include <map>

#include "VTPackSystem/CSVParser.h"
#include "VTPackSystem/GameServices.h"
#include "VTPackSystem/ResourceManager.h"
#include "engine/Clock.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Utf8.h"

namespace VTPackSystem {
namespace {

using engine::Json;
using engine::Log;

// `std::less<>` lets `find` take a string_view without building a std::string first.
template <class T>
using ByName = std::map<std::string, T, std::less<>>;
ByName<std::string> configHolderMap;
ByName<engine::ScriptTable> configCSVLuaTableMap;
std::string localizationData;

// Drops one leading byte order mark, which the JSON parser would otherwise get as content. Both
// forms are three bytes long.
std::string_view WithoutMark(std::string_view text) {
  if (text.starts_with("\xEF\xBB\xBF") || text.starts_with("\xEF\xBF\xBE")) text.remove_prefix(3);
  return text;
}

}  // namespace

void ConfigLoader::Describe(engine::TypeBuilder<ConfigLoader>& type) {
  type.Base<engine::Component>();
}

void ConfigLoader::OnCreated() {
  engine::Service<engine::World>().KeepAcrossScenes(GetTransform().GetRoot().GetSceneObject());
  Instance = this;
}

void ConfigLoader::Init(std::function<void()> loaded) {
  // Copied into the callback together with `loaded`, because the callback may run after Init has
  // returned.
  const auto start = engine::Service<engine::Clock>().Monotonic();
  ResourceManager::Instance->LoadForStart<ConfigHolder>(
      "config", ResourceType::Config, [start, loaded](const ConfigHolder& holder) {
        Load(holder);
        Log::Info("----- ConfigLoader Init cost time：{0}s", engine::SecondsSince(start));
        if (loaded) loaded();
      });
}

void ConfigLoader::Load(const ConfigHolder& holder) {
  for (const ConfigFileInfo& info : holder.fileInfos) {
    if (!info.content) continue;  // the failed load was logged already
    // A later file with the same name replaces the text. References into a std::map stay valid
    // when others are inserted, so `text` can be used until the end of the pass.
    std::string& text = configHolderMap[info.fileName];
    // The order matters: mending the scrambled bytes could change them, and Scramble would then no
    // longer give back the text.
    text = engine::MendUtf8(ConfigHolder::Scramble(info.content->GetText()));
    if (info.fileType != ConfigFileType::Csv) continue;
    try {
      // The text is stored already, so a CSV file that fails here can still be read as text. The
      // parser throws before the map is touched.
      configCSVLuaTableMap.insert_or_assign(info.fileName, CSVParser::ParseInLua(text));
    } catch (const std::exception& error) {
      Log::Error("config: {0} is incorrect! {1}", info.fileName, error.what());
    }
  }
}

std::string ConfigLoader::GetConfigFileContent(std::string_view fileName) {
  const auto found = configHolderMap.find(fileName);
  return found == configHolderMap.end() ? std::string() : found->second;
}

engine::ScriptTable ConfigLoader::GetConfigCSVLuaTable(std::string_view fileName) {
  const auto found = configCSVLuaTableMap.find(fileName);
  return found == configCSVLuaTableMap.end() ? engine::ScriptTable() : found->second;
}

// "ui.shop" with "csv" reads GameResource/Config/ui/shop.csv beside the data folder. These files
// are plain, so Scramble isn't applied.
std::string ConfigLoader::LoadEditorMode(std::string_view configName, std::string_view extension) {
  std::string file(configName);
  std::ranges::replace(file, '.', '/');
  const auto path = engine::Service<engine::Folders>().applicationData / ".." / "GameResource" / "Config" /
                    engine::Format("{0}.{1}", file, extension);
  return std::filesystem::is_regular_file(path) ? engine::ReadFile(path) : std::string();
}

// An unknown name gives an empty text and therefore an empty array, not null.
Json ConfigLoader::LoadCSVFileInJson(std::string_view fileName) const {
  return CSVParser::ParseInJson(GetConfigFileContent(fileName));
}

Json ConfigLoader::LoadJsonFile(std::string_view fileName, engine::JsonKind kind) const {
  try {
    const std::string text = GetConfigFileContent(fileName);
    if (text.empty()) throw engine::JsonError("the file is missing or empty");
    Json json = Json::Parse(WithoutMark(text));
    // A root that is JSON null passes for each `kind` and is returned without a log entry.
    if (!json.IsNull() && json.Kind() != kind)
      throw engine::JsonError("the file holds another kind of value");
    return json;
  } catch (const std::exception& error) {
    Log::Error("config:{0}.json is incorrect! {1}", fileName, error.what());
    return {};
  }
}

// The text is kept in a variable that outlives the call, so the reference given to the service
// stays valid afterwards.
void ConfigLoader::LoadLocalization(std::string data) {
  localizationData = std::move(data);
  GameServices::current->InstallLocalization(localizationData);
}

void ConfigLoader::Clear() {
  configHolderMap.clear();
  configCSVLuaTableMap.clear();
  localizationData.clear();
}

}  // namespace VTPackSystem
