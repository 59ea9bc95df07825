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

bool IsThere(packer::Content& content, ResourceType type, const std::vector<std::string>& names,
             std::string name) {
  if (type != ResourceType::Lua)
    return std::ranges::any_of(names, [&](const std::string& one) { return packer::LeadsTo(name, one); });
  std::ranges::replace(name, '/', '.');
  // The runtime has modules of its own.
  return std::ranges::count(names, name) > 0 || !content.GetLua().Get("package.loaded." + name).IsNone();
}

// With dashes in place of all that comments say. Lines stay where they are.
std::string HideComments(std::string text) {
  const auto hide = [&](size_t from, size_t to) {
    for (; from < std::min(to, text.size()); ++from) {
      if (text[from] != '\n') text[from] = '-';
    }
  };
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '"' || text[i] == '\'') {
      const char quote = text[i];
      for (++i; i < text.size() && text[i] != quote && text[i] != '\n'; ++i) i += text[i] == '\\';
    } else if (text.compare(i, 2, "--") == 0) {
      // "--[==[" reaches to "]==]".
      const size_t equals = std::min(text.find_first_not_of('=', i + 3), text.size());
      const bool isLong = text.compare(i + 2, 1, "[") == 0 && text.compare(equals, 1, "[") == 0;
      const std::string last = isLong ? "]" + std::string(equals - i - 3, '=') + "]" : "\n";
      const size_t end = text.find(last, i);
      hide(i, end == std::string::npos ? end : end + last.size());
    }
  }
  return text;
}

// Without it the game would stand still.
void CheckStart(packer::Content& content, const std::vector<packer::Content::File>& scripts) {
  constexpr std::string_view kStart = "OnInitOK";
  const auto isThere = [&](const packer::Content::File& script) {
    return script.text.find(kStart) != script.text.npos;
  };
  const auto main = std::ranges::find(scripts, "GameMain", &packer::Content::File::name);
  if (main != scripts.end() && std::ranges::none_of(scripts, isThere))
    content.Complain(main->path, 0,
                     engine::Format("there is no GameMain.{0}, which starts the game", kStart));
}

}  // namespace

void CheckScripts(packer::Content& content) {
  std::vector<packer::Content::File> scripts = content.GetScripts();
  for (packer::Content::File& script : scripts) script.text = HideComments(std::move(script.text));
  CheckStart(content, scripts);
  for (const auto& [function, type] : kCalls) {
    // Scripts may have a function of that name, for names of their own.
    const std::regex own(engine::Format("function\\s+[\\w.:]*\\b{0}\\b|\\b{0}\\s*=", function));
    const auto isOwn = [&](const packer::Content::File& script) {
      return std::regex_search(script.text, own);
    };
    if (std::ranges::any_of(scripts, isOwn)) continue;
    const std::vector<std::string> names = ListNames(content, type);
    // A whole text, not the beginning of one that is put together.
    const std::regex call(engine::Format("\\b{0}\\s*\\(?\\s*[\"']([^\"']+)[\"'](?!\\s*\\.\\.)", function));
    for (const packer::Content::File& script : scripts) {
      const std::string& text = script.text;
      for (std::sregex_iterator found(text.begin(), text.end(), call), end; found != end; ++found) {
        const std::string name = found->str(1);
        if (IsThere(content, type, names, name)) continue;
        const auto at = text.begin() + found->position();
        content.Complain(
            script.path, static_cast<size_t>(std::count(text.begin(), at, '\n')) + 1,
            engine::Format("{0}: there is no \"{1}\"{2}", function, name, engine::TellNames(name, names)));
      }
    }
  }
}

}  // namespace authoring
