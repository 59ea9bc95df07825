// The texts of the interface, found by their keys. The table of a language has one text on each line: key,
// comma, text; "\n" in a text is a line break.
#pragma once

#include <map>

#include "engine/TypeBuilder.h"

namespace engine::ui {

class Localization {
 public:
  static void Describe(TypeBuilder<Localization>& type);

  // Returns the table of a language. Set by the program, which knows where the tables are.
  static inline Delegate<std::string(const std::string& language)> loadFunction;
  static const std::string& GetLanguage() { return language_; }
  // Loads the table of the language, even when it is the current language.
  static void SetLanguage(const std::string& language);

  static bool Exists(const std::string& key);
  // Returns the key itself, with a warning, when it is unknown.
  static std::string Get(const std::string& key);
  // The text with the arguments in place of {0}, {1} and so on.
  template <class... Args>
  static std::string Get(const std::string& key, const Args&... args) {
    return Format(Get(key), args...);
  }

 private:
  static inline std::string language_;
  static inline std::map<std::string, std::string, std::less<>> texts_;
};

}  // namespace engine::ui
