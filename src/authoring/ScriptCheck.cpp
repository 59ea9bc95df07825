#include "authoring/ScriptCheck.h"

#include <algorithm>
#include <array>

#include "authoring/ScriptTokens.h"
#include "engine/base/Names.h"

namespace authoring {
namespace {

using VTPackSystem::ResourceType;
using Kind = ScriptToken::Kind;
using Tokens = std::vector<ScriptToken>;

struct Script {
  packer::Content::File file;
  Tokens tokens;
};

struct Call {
  const char* function;
  ResourceType type;
};
constexpr Call kCalls[] = {
    {"LoadScene", ResourceType::Scene},
    {"LoadUI", ResourceType::UI},
    {"CreateCharacter", ResourceType::Character},
    {"require", ResourceType::Lua},
};

std::vector<std::string> ListNames(const packer::Content& content, ResourceType type) {
  if (type != ResourceType::Lua) return content.GetResources(type);
  std::vector<std::string> names;
  for (packer::Content::File& script : content.GetScripts()) names.push_back(std::move(script.name));
  return names;
}

// Whether the module belongs to the Lua runtime, such as "table.new".
bool IsInRuntime(engine::LuaState& lua, const std::string& module) {
  return std::ranges::any_of(std::array{"package.loaded", "package.preload"}, [&](const char* list) {
    return !lua.Get(list).As<engine::ScriptTable>()->Get(module).IsNone();
  });
}

bool IsThere(packer::Content& content, ResourceType type, const std::vector<std::string>& names,
             std::string name) {
  if (type != ResourceType::Lua)
    return std::ranges::any_of(names, [&](const std::string& one) { return packer::LeadsTo(name, one); });
  if (IsInRuntime(content.GetLua(), name)) return true;
  std::ranges::replace(name, '/', '.');
  return std::ranges::count(names, name) > 0;
}

// Whether the script defines a function with the name at `at`.
bool IsDefined(const Tokens& tokens, size_t at) {
  if (at + 1 < tokens.size() && tokens[at + 1].Is(Kind::Sign, "=")) return true;
  while (at >= 2 && (tokens[at - 1].Is(Kind::Sign, ".") || tokens[at - 1].Is(Kind::Sign, ":"))) at -= 2;
  return at > 0 && tokens[at - 1].Is(Kind::Word, "function");
}

// The text passed to the function at `at`; null if the argument isn't a complete text.
const ScriptToken* FindArgument(const Tokens& tokens, size_t at) {
  ++at;
  if (at < tokens.size() && tokens[at].Is(Kind::Sign, "(")) ++at;
  if (at >= tokens.size() || tokens[at].kind != Kind::Text) return nullptr;
  return at + 1 < tokens.size() && tokens[at + 1].Is(Kind::Sign, "..") ? nullptr : &tokens[at];
}

template <class F>
void ForEachWord(const std::vector<Script>& scripts, std::string_view word, F&& use) {
  for (const Script& script : scripts) {
    for (size_t i = 0; i < script.tokens.size(); ++i) {
      if (script.tokens[i].Is(Kind::Word, word)) use(script, i);
    }
  }
}

// Checks that GameMain.OnInitOK exists, without which the game would not start.
void CheckStart(packer::Content& content, const std::vector<Script>& scripts) {
  constexpr std::string_view kStart = "OnInitOK";
  const auto isThere = [&](const Script& script) {
    return std::ranges::count(script.tokens, kStart, &ScriptToken::text) > 0;
  };
  const auto main =
      std::ranges::find(scripts, "GameMain", [](const Script& script) { return script.file.name; });
  if (main != scripts.end() && std::ranges::none_of(scripts, isThere))
    content.Complain(main->file.path, 0,
                     engine::Format("there is no GameMain.{0}, which starts the game", kStart));
}

// Reports calls of `call.function` with the name of something that doesn't exist, such as a page. Only warns,
// as the script may check the name first or never make the call.
void CheckCalls(packer::Content& content, const std::vector<Script>& scripts, const Call& call) {
  bool isOwn = false;
  ForEachWord(scripts, call.function,
              [&](const Script& script, size_t at) { isOwn = isOwn || IsDefined(script.tokens, at); });
  if (isOwn) return;
  const std::vector<std::string> names = ListNames(content, call.type);
  ForEachWord(scripts, call.function, [&](const Script& script, size_t at) {
    const ScriptToken* const argument = FindArgument(script.tokens, at);
    if (!argument) return;
    const std::string name(argument->text);
    if (!IsThere(content, call.type, names, name))
      content.Warn(script.file.path, script.tokens[at].line,
                   engine::Format("{0}: there is no \"{1}\"{2}", call.function, name,
                                  engine::SuggestNames(name, names)));
  });
}

}  // namespace

void CheckScripts(packer::Content& content) {
  std::vector<Script> scripts;
  for (packer::Content::File& file : content.GetScripts()) scripts.push_back({std::move(file), {}});
  // Tokens refer to the file's text, so create them only after `scripts` stops growing.
  for (Script& script : scripts) script.tokens = ReadTokens(script.file.text);
  CheckStart(content, scripts);
  for (const Call& call : kCalls) CheckCalls(content, scripts, call);
}

}  // namespace authoring
