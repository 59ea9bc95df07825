// Writes the first sentence of each class's comment to a source file, for `pack --types`.
#include <algorithm>
#include <cstdio>
#include <regex>
#include <utility>

#include "engine/base/Files.h"
#include "engine/base/Split.h"

namespace {

namespace fs = std::filesystem;

std::string TakeSentence(const std::string& comment) {
  const size_t end = comment.find(". ");
  return comment.substr(0, end == comment.npos ? end : end + 1);
}

// Adds `{"battle::CloakGrass", "..."},` for each class directly in a namespace. A class without its own
// comment that has the file's name gets the comment at the top of the file.
void AddNotes(const fs::path& header, std::string& text) {
  static const std::regex kClass(R"(^(?:class|struct) (\w+)(?: final)?(?: :| \{).*)");
  static const std::regex kNamespace(R"(^namespace ([\w:]+) \{)");
  static const std::regex kNamespaceEnd(R"(^\}  // namespace ([\w:]+))");
  // Removes forward declarations, whose namespaces have no closing comment.
  static const std::regex kForward("\nnamespace [\\w:]+ \\{\n[^\n]*\n\\}(?=\n)");
  const std::vector<std::string> lines =
      engine::Split(std::regex_replace(engine::ReadFile(header), kForward, ""), '\n');
  std::string space, comment, first;  // `space` is the open namespace, as "engine::ui::"
  bool isFirst = true;
  std::smatch found;
  for (const std::string& line : lines) {
    if (line.starts_with("// ")) {
      comment += (comment.empty() ? "" : " ") + line.substr(3);
      continue;
    }
    if (std::exchange(isFirst, false)) first = comment;
    if (std::regex_match(line, found, kNamespace)) space += found.str(1) + "::";
    if (std::regex_match(line, found, kNamespaceEnd)) space.resize(space.size() - found.length(1) - 2);
    if (std::regex_match(line, found, kClass)) {
      const std::string note = comment.empty() && header.stem() == found.str(1) ? first : comment;
      if (!note.empty())
        text += "    {\"" + space + found.str(1) + "\", R\"~(" + TakeSentence(note) + ")~\"},\n";
    }
    if (!line.starts_with("template")) comment.clear();
  }
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 3) {
    std::fputs("usage: read_notes SOURCE-FOLDER MADE-FILE\n", stderr);
    return 2;
  }
  std::vector<fs::path> headers;
  for (const auto& entry : fs::recursive_directory_iterator(argv[1])) {
    if (entry.path().extension() == ".h") headers.push_back(entry.path());
  }
  std::ranges::sort(headers);
  std::string text =
      "#include \"authoring/TypeNotes.h\"\n\nnamespace authoring {\n\nstd::span<const TypeNote> "
      "GetTypeNotes() {\n"
      "  static constexpr TypeNote kNotes[] = {\n";
  for (const fs::path& header : headers) AddNotes(header, text);
  text += "  };\n  return kNotes;\n}\n\n}  // namespace authoring\n";
  // Don't touch an unchanged file, so that it isn't compiled again.
  if (!fs::exists(argv[2]) || engine::ReadFile(argv[2]) != text) engine::WriteFile(argv[2], text);
  return 0;
}
