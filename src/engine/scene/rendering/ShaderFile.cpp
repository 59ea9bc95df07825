/*
 * Turns the text of a shader file into a ShaderFile, after putting included files in place.
 * ReadShaderText replaces include lines and leaves `#line` marks around the inserted text;
 * ReadShaderFile gives the joined text to a Reader, which goes through it line by line. Lines
 * before the first section are header settings, and lines after "pass" are settings of that pass.
 * Lines after "common", "vertex" or "fragment" are kept as code until the next section begins.
 * Faults are thrown as exceptions, and the marks let the Reader count in lines of the shader file.
 */
#include "engine/scene/rendering/ShaderFile.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Convert.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"

namespace engine {

std::string_view ShaderFile::GetTag(std::string_view tag) const {
  const auto found =
      std::ranges::find(tags, tag, [](const auto& entry) { return std::string_view(entry.first); });
  return found == tags.end() ? std::string_view() : found->second;
}

namespace {

using Words = std::vector<std::string_view>;

// Drops a `//` comment and splits the rest at blanks. The words are views into `line`, not copies;
// BeginSection and the shader's name rely on their addresses.
Words SplitWords(std::string_view line) {
  Words words;
  line = line.substr(0, line.find("//"));
  while (true) {
    const size_t begin = line.find_first_not_of(" \t\r");
    if (begin == std::string_view::npos) return words;
    line.remove_prefix(begin);
    // The last word has no blank after it: the search then returns npos, and the minimum cuts that
    // to the rest of the line.
    const size_t length = std::min(line.find_first_of(" \t\r"), line.size());
    words.push_back(line.substr(0, length));
    line.remove_prefix(length);
  }
}

template <class Value, size_t N>
Value Choose(std::string_view word, const std::pair<std::string_view, Value> (&choices)[N]) {
  // Collects the names passed so far, which are all of them by the time the error is thrown:
  // `"yes" is none of on, off`.
  std::string known;
  for (const auto& [name, value] : choices) {
    if (name == word) return value;
    known += known.empty() ? "" : ", ";
    known += name;
  }
  throw std::runtime_error(Format("\"{0}\" is none of {1}", word, known));
}

// The whole word must be a number. "12px" fails because the conversion stops before its end.
template <class Number>
Number ToNumber(std::string_view word) {
  Number number = 0;
  const auto [end, error] = FromChars(word.data(), word.data() + word.size(), number);
  if (error != std::errc() || end != word.data() + word.size())
    throw std::runtime_error(Format("\"{0}\" is no number", word));
  return number;
}

// Good for one run, since Run moves the result out. `code_` decides how a line is read: as code if
// it is set, otherwise as a setting.
class Reader {
 public:
  explicit Reader(std::string_view text) : text_(text) {}

  ShaderFile Run() {
    while (!text_.empty()) {
      ++line_;
      const size_t end = text_.find('\n');
      const std::string_view line = text_.substr(0, end);
      // The last line may lack a line break; then everything that is left gets removed, which ends
      // the loop.
      text_.remove_prefix(end == std::string_view::npos ? text_.size() : end + 1);
      try {
        ReadLine(line);
      } catch (const std::exception& error) {
        throw std::runtime_error(Format("line {0}: {1}", line_, error.what()));
      }
    }
    // Comes after the loop because a pass may get its fragment code as late as the last line. Its
    // errors concern the whole file and carry no line number.
    Check();
    return std::move(file_);
  }

 private:
  // A section begins with a line that holds only its name, without blanks before it.
  bool BeginSection(std::string_view line) {
    const Words words = SplitWords(line);
    // Comparing the addresses tells whether the word starts at the very beginning of the line. An
    // indented "vertex" inside code is therefore no section.
    if (words.size() != 1 || words[0].data() != line.data()) return false;
    if (words[0] == "pass") {
      file_.passes.emplace_back();
      // Makes the next lines settings of the new pass. The old pointer mustn't be kept in any
      // case, as adding a pass can move the others in memory.
      code_ = nullptr;
    } else if (words[0] == "common" && file_.passes.empty()) {
      Begin(file_.common);
    } else if (words[0] == "vertex" && !file_.passes.empty()) {
      Begin(file_.passes.back().vertex);
    } else if (words[0] == "fragment" && !file_.passes.empty()) {
      Begin(file_.passes.back().fragment);
    } else {
      // A section name in the wrong place, such as "common" after a pass, is treated like any
      // other line.
      return false;
    }
    return true;
  }

  void Begin(ShaderFile::Code& code) {
    if (code.line != 0) throw std::runtime_error("there are two of these");
    code.line = line_ + 1;
    code_ = &code;
  }

  // Looks for a section first, as only that ends the code before it. Code lines are stored whole,
  // with comments and blanks.
  void ReadLine(std::string_view line) {
    if (BeginSection(line)) return;
    if (code_) {
      // ReadShaderText adds a line such as `#line 12 1` after each included file, to say which line of the
      // shader file follows.
      if (line.starts_with("#line ") && line.ends_with(" 1"))
        line_ = ToNumber<size_t>(line.substr(6, line.size() - 8)) - 1;
      code_->text.append(line).append("\n");
      return;
    }
    const Words words = SplitWords(line);
    if (words.empty()) return;
    if (file_.passes.empty()) {
      ReadHeader(words);
    } else {
      ReadPass(words, file_.passes.back());
    }
  }

  // Needs at least one word for its message; ReadLine returns early on lines without words.
  static std::string_view At(const Words& words, size_t index) {
    if (index >= words.size())
      throw std::runtime_error(Format("something is missing after \"{0}\"", words.back()));
    return words[index];
  }

  void ReadHeader(const Words& words) {
    const std::string_view key = words[0];
    if (key == "shader") {
      // Called only for its error if the name is missing. The name then runs from the start of the
      // second word to the end of the last, with the blanks between them as written.
      At(words, 1);
      // Names may contain blanks.
      file_.name = std::string(words[1].data(), words.back().data() + words.back().size());
    } else if (key == "queue") {
      file_.renderQueue = ToNumber<int32_t>(At(words, 1));
    } else if (key == "tag") {
      file_.tags.emplace_back(At(words, 1), At(words, 2));
    } else if (key == "keyword") {
      if (file_.keywords.size() == 8) throw std::runtime_error("there may be 8 keywords");
      file_.keywords.emplace_back(At(words, 1));
    } else if (key == "global") {
      // Skips the word "global". ReadProperty appends what it read, so `back()` is this property.
      ReadProperty(words, 1);
      file_.properties.back().isGlobal = true;
    } else {
      // Any other first word has to be the type of a property; Choose throws if it is none.
      ReadProperty(words, 0);
    }
  }

  // Expects type, name and values from index `at` on. For `global color _Tint 1 0 0 1`, `at` is 1,
  // the name is word 2 and the values begin at word 3.
  void ReadProperty(const Words& words, size_t at) {
    using Kind = ShaderFile::Property::Kind;
    constexpr std::pair<std::string_view, Kind> kKinds[] = {{"float", Kind::Number},
                                                            {"floats", Kind::Number},
                                                            {"vector", Kind::Vector},
                                                            {"color", Kind::Vector},
                                                            {"texture", Kind::Texture}};
    ShaderFile::Property property;
    property.kind = Choose(At(words, at), kKinds);
    property.name = At(words, at + 1);
    // The lookup of the name above has made sure that there are at least `at` + 2 words, so the
    // range can be empty but not reversed.
    const Words values(words.begin() + static_cast<std::ptrdiff_t>(at) + 2, words.end());
    if (property.kind == Kind::Texture) {
      constexpr std::pair<std::string_view, Vector4> kColors[] = {
          {"white", {1, 1, 1, 1}}, {"black", {0, 0, 0, 1}}, {"clear", {}}, {"grey", {0.5f, 0.5f, 0.5f, 1}}};
      // A texture without a colour starts white.
      property.start = values.empty() ? Vector4{1, 1, 1, 1} : Choose(values[0], kColors);
    } else if (words[at] == "floats") {
      // The value is the length of the array and not a default. It is kept from 1 to 64: 0 becomes
      // 1, and 100 becomes 64.
      property.count = std::clamp(ToNumber<int32_t>(At(words, at + 2)), 1, 64);
    } else {
      float* const parts[] = {&property.start.x, &property.start.y, &property.start.z, &property.start.w};
      // Components without a value keep what `start` began with; values after the fourth are
      // ignored.
      for (size_t i = 0; i < std::min<size_t>(values.size(), 4); ++i) *parts[i] = ToNumber<float>(values[i]);
    }
    // Global properties and those of materials share one set of names.
    if (std::ranges::find(file_.properties, property.name, &ShaderFile::Property::name) !=
        file_.properties.end())
      throw std::runtime_error(Format("there are two properties \"{0}\"", property.name));
    file_.properties.push_back(std::move(property));
  }

  // Each line changes one setting of the pass. Settings that don't occur keep the defaults of
  // ShaderFile::Pass, and when one is repeated, the last value counts, except that "replaces" adds
  // to its values.
  static void ReadPass(const Words& words, ShaderFile::Pass& pass) {
    using F = ShaderFile;
    constexpr std::pair<std::string_view, F::Blend> kBlends[] = {{"none", F::Blend::None},
                                                                 {"alpha", F::Blend::Alpha},
                                                                 {"add", F::Blend::Add},
                                                                 {"multiply", F::Blend::Multiply},
                                                                 {"premultiplied", F::Blend::Premultiplied}};
    constexpr std::pair<std::string_view, F::Cull> kCulls[] = {
        {"back", F::Cull::Back}, {"front", F::Cull::Front}, {"none", F::Cull::None}};
    constexpr std::pair<std::string_view, F::Depth> kDepths[] = {
        {"write", F::Depth::Write}, {"test", F::Depth::Test}, {"none", F::Depth::None}};
    constexpr std::pair<std::string_view, bool> kSwitch[] = {{"on", true}, {"off", false}};
    // The value is looked up before the key is compared, so a lone word is reported as incomplete
    // even if there is no such setting.
    const std::string_view key = words[0], value = At(words, 1);
    if (key == "blend") {
      pass.blend = Choose(value, kBlends);
    } else if (key == "cull") {
      pass.cull = Choose(value, kCulls);
    } else if (key == "depth") {
      pass.depth = Choose(value, kDepths);
    } else if (key == "color") {
      pass.color = Choose(value, kSwitch);
    } else if (key == "fog") {
      pass.fog = Choose(value, kSwitch);
    } else if (key == "once") {
      pass.once = Choose(value, kSwitch);
    } else if (key == "offset") {
      pass.depthOffset = ToNumber<float>(value);
    } else if (key == "hides") {
      pass.hides = Choose(value, kSwitch);
    } else if (key == "replaces") {
      // `replaces RenderType Opaque Cutout` sets the tag "RenderType" and the values "Opaque" and
      // "Cutout".
      pass.tag = value;
      for (size_t i = 2; i < words.size(); ++i) pass.values.emplace_back(words[i]);
    } else {
      throw std::runtime_error(Format("a pass has no setting \"{0}\"", key));
    }
  }

  void Check() const {
    if (file_.name.empty()) throw std::runtime_error("the shader has no name");
    if (file_.passes.empty()) throw std::runtime_error("the shader has no pass");
    for (const ShaderFile::Pass& pass : file_.passes) {
      // Vertex code is optional. A fragment section without any lines passes too, since only its
      // heading is checked.
      if (pass.fragment.line == 0) throw std::runtime_error("a pass has no fragment code");
    }
  }

  // The part still to be read. It is a view, so the caller's text must outlive the Reader; the
  // finished file has strings of its own.
  std::string_view text_;
  size_t line_ = 0;
  ShaderFile file_;
  ShaderFile::Code* code_ = nullptr;  // the section that is being read
};

}  // namespace

ShaderFile ReadShaderFile(std::string_view text) {
  return Reader(text).Run();
}

// An include line must begin with `#include` at its first character, and the path is relative to
// the folder of the shader file. Included text is inserted as it is, so includes inside it aren't
// replaced. Includes belong in code sections, since elsewhere the Reader would take the marks for
// settings.
std::string ReadShaderText(const std::filesystem::path& path) {
  constexpr std::string_view kInclude = "#include \"";
  const std::string file = ReadFile(path);
  std::string text;
  size_t number = 0;
  for (size_t at = 0; at < file.size();) {
    const size_t end = std::min(file.find('\n', at), file.size());
    const std::string_view line(file.data() + at, end - at);
    ++number;
    // Without a final line break, `end` is the file's size and `at` goes one past it, which the
    // loop's condition allows for.
    at = end + 1;
    if (!line.starts_with(kInclude)) {
      text.append(line).append("\n");
      continue;
    }
    const std::string_view name = line.substr(kInclude.size(), line.rfind('"') - kInclude.size());
    const std::filesystem::path included = path.parent_path() / name;
    if (!std::filesystem::is_regular_file(included))
      throw std::runtime_error(Format("line {0}: there is no file \"{1}\"", number, name));
    text += Format("#line 1 2\n{0}\n#line {1} 1\n", ReadFile(included), number + 1);
  }
  return text;
}

}  // namespace engine
