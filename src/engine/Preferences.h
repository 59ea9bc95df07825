// Small settings by key that outlive restarts. The application loop saves them soon after the frame that
// changed them; the destructor saves the rest.
#pragma once

#include <chrono>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "engine/TypeBuilder.h"
#include "engine/base/Json.h"

namespace engine {

class Preferences {
 public:
  // For scripts, which keep the player's choices here, such as "AppLang".
  static void Describe(TypeBuilder<Preferences>& type);

  // Opens the file in the preferences folder.
  static std::unique_ptr<Preferences> Make();
  explicit Preferences(std::filesystem::path file);
  ~Preferences();
  Preferences(const Preferences&) = delete;

  bool Has(std::string_view key) const;
  // Returns `fallback` for a key that is missing or holds another kind of value.
  int32_t GetInt(std::string_view key, int32_t fallback = 0) const;
  float GetFloat(std::string_view key, float fallback = 0) const;
  std::string GetString(std::string_view key, std::string fallback = {}) const;
  void SetInt(std::string_view key, int32_t value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetString(std::string_view key, std::string value) { Set(key, std::move(value)); }
  void Delete(std::string_view key);

  // Writes the file if a setting has changed. A failure is logged, and tried again every few seconds.
  void Save();
  // As `Save`, but writes at most once a second. For changes in every frame, as while a slider is dragged.
  void SaveNowAndThen();

 private:
  void Write();
  void Set(std::string_view key, Json value);

  std::filesystem::path file_;
  Json values_ = Json::Object();
  bool changed_ = false;
  std::optional<std::chrono::nanoseconds> failedAt_;
  std::optional<std::chrono::nanoseconds> savedAt_;
};

}  // namespace engine
