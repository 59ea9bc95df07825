#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <set>

#include "app/GameStart.h"
#include "engine/World.h"
#include "engine/base/Files.h"

namespace app {
namespace {

std::string ReadSources() {
  std::string text;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    const std::string path = entry.path().generic_string();
    // The digest is a program of its own.
    if (entry.is_regular_file() && !path.starts_with("src/digest/")) text += engine::ReadFile(path);
  }
  return text;
}

// One component that the program doesn't know makes a whole scene unreadable. What is missing here belongs
// into the RegisterTypes of its layer.
TEST(Types, TheProgramKnowsEveryComponent) {
  const engine::World world;
  RegisterTypes();
  const std::string text = ReadSources();
  const auto all = [&](const std::regex& pattern, auto&& use) {
    for (std::sregex_iterator at(text.begin(), text.end(), pattern), end; at != end; ++at) use(*at);
  };
  // Others are bases, which come with what derives from them.
  std::set<std::string> complete;
  all(std::regex(R"re(\bclass (\w+) final : )re"),
      [&](const std::smatch& found) { complete.insert(found[1]); });

  std::string described;
  std::vector<std::string> unknown;
  int32_t known = 0;
  all(std::regex(R"re(TypeBuilder<(?:\w+::)*(\w+)>&|\.(Name|In)\(\s*"([^"]+)"\)\s*\.Base<)re"),
      [&](const std::smatch& found) {
        const std::string name = found[2] == "In" ? found[3].str() + "." + described : found[3].str();
        if (found[1].matched) {
          described = found[1];
        } else if (engine::Registry::Find(name)) {
          ++known;
        } else if (complete.contains(described)) {
          unknown.push_back(name);
        }
      });
  EXPECT_THAT(unknown, testing::IsEmpty());
  EXPECT_GT(known, 50);
}

// Scripts would read every member of its values as nil.
TEST(Types, TheProgramKnowsEveryRecord) {
  const engine::World world;
  RegisterTypes();
  const std::string text = ReadSources();
  const std::regex pattern(R"re(\n  type\.Name\(\s*"([^"]+)"\))re");
  std::set<std::string> unknown;
  for (std::sregex_iterator at(text.begin(), text.end(), pattern), end; at != end; ++at) {
    // What scripts only hand on.
    const std::string name = (*at)[1];
    const bool opaque = name == "Engine.Routine";
    if (!opaque && !engine::Registry::Find(name)) unknown.insert((*at)[1]);
  }
  EXPECT_THAT(unknown, testing::IsEmpty());
}

// Else they could never call what asks for one.
TEST(Types, ScriptsMakeTheRecordsThatTheyHandOver) {
  const engine::World world;
  RegisterTypes();
  std::set<std::string> missing;
  // They get these from the program.
  const std::set<std::string> given = {"Engine.JsonArray",
                                       "Engine.JsonObject",
                                       "Engine.Matrix",
                                       "JsonTableHelper.Enumerator",
                                       "VTPackSystem.ABFile",
                                       "VTPackSystem.Resource",
                                       "pomeloGameClient.PomeloClient"};
  for (const engine::Type* const type : engine::Registry::All()) {
    for (const engine::Method& method : type->GetMethods()) {
      for (const auto& [kind, record] : method.parameters) {
        if (kind != engine::ParameterKind::Instance) continue;
        const bool isKnown = record->IsRegistered();
        if (isKnown && record->Is(engine::TypeOf<engine::Object>())) continue;
        if (isKnown && (!record->GetConstructors().empty() || given.contains(record->GetName()))) continue;
        missing.insert(type->GetName() + "." + method.name);
      }
    }
  }
  EXPECT_THAT(missing, testing::IsEmpty());
}

}  // namespace
}  // namespace app
