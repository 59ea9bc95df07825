#include "authoring/ScriptCheck.h"

#include <algorithm>
#include <regex>

#include "engine/base/Names.h"

namespace authoring {
namespace {

using VTPackSystem::ResourceType;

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

std::vector<std::string> ListNames(packer::Content& content, ResourceType type) {
  if (type != ResourceType::Lua) return content.GetResources(type);
  std::vector<std::string> names;
  for (packer::Content::File& script : content.GetScripts()) names.push_back(std::move(script.name));
  return names;
}

}  // namespace

void CheckScripts(packer::Content& content) {
  const std::vector<packer::Content::File> scripts = content.GetScripts();
  for (const auto& [function, type] : kCalls) {
    const std::vector<std::string> names = ListNames(content, type);
    // A whole text, not the beginning of one that is put together.
    const std::regex call(engine::Format("\\b{0}\\s*\\(?\\s*[\"']([^\"']+)[\"'](?!\\s*\\.\\.)", function));
    for (const packer::Content::File& script : scripts) {
      const std::string& text = script.text;
      for (std::sregex_iterator found(text.begin(), text.end(), call), end; found != end; ++found) {
        const std::string name = found->str(1);
        if (std::ranges::count(names, name) > 0) continue;
        const auto at = text.begin() + found->position();
        const auto line = std::find(std::make_reverse_iterator(at), text.rend(), '\n').base();
        if (std::string(line, at).find("--") != std::string::npos) continue;
        // The runtime has modules of its own.
        if (type == ResourceType::Lua && !content.GetLua().Get("package.loaded." + name).IsNone()) continue;
        content.Complain(
            script.path, static_cast<size_t>(std::count(text.begin(), at, '\n')) + 1,
            engine::Format("{0}: there is no \"{1}\"{2}", function, name, engine::TellNames(name, names)));
      }
    }
  }
}

}  // namespace authoring
