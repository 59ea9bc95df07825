/*
 * Keeps the settings as one JSON object in memory, read from the file once, in the constructor.
 * Setters and Delete only change that object and mark it as changed; Save or the destructor then
 * writes the whole file. The times of the last failure and the last success limit how often that
 * happens.
 */
#include "engine/Preferences.h"

#include "engine/Clock.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace engine {

void Preferences::Describe(TypeBuilder<Preferences>& type) {
  using Key = const std::string&;
  type.In("Engine");
  type.StaticMethod("Has", [](Key key) { return Service<Preferences>().Has(key); });
  // Scripts can't pass a fallback: a missing key gives 0 here and an empty text in GetString.
  type.StaticMethod("GetInt", [](Key key) { return Service<Preferences>().GetInt(key); });
  type.StaticMethod("GetString", [](Key key) { return Service<Preferences>().GetString(key); });
  type.StaticMethod("SetInt", [](Key key, int32_t value) { Service<Preferences>().SetInt(key, value); });
  type.StaticMethod("SetString", [](Key key, Key value) { Service<Preferences>().SetString(key, value); });
  type.StaticMethod("Delete", [](Key key) { Service<Preferences>().Delete(key); });
}

std::unique_ptr<Preferences> Preferences::Make() {
  return std::make_unique<Preferences>(Service<Folders>().preferences / "preferences.json");
}

Preferences::Preferences(std::filesystem::path file) : file_(std::move(file)) {
  if (!std::filesystem::exists(file_)) return;
  try {
    Json values = Json::Parse(ReadFile(file_));
    // Called for its check alone: a root that isn't an object must fail before `values_` takes it.
    values.Members();
    values_ = std::move(values);
  } catch (const std::exception& error) {
    // Keep the broken file for repair, as the next change writes a new one.
    std::error_code ignored;
    std::filesystem::rename(file_, file_.string() + ".broken", ignored);
    Log::Error("The preferences in {0} were lost: {1}", file_.string(), error.what());
  }
}

Preferences::~Preferences() {
  if (!changed_) return;
  try {
    Write();
  } catch (const std::exception& error) {
    // An exception that left the destructor would end the program.
    Log::Error("The last changes of the preferences are lost: {0}", error.what());
  }
}

bool Preferences::Has(std::string_view key) const {
  return values_.Members().Contains(key);
}

int32_t Preferences::GetInt(std::string_view key, int32_t fallback) const {
  const Json& value = values_[key];
  // A stored 2.5 gives the fallback, while GetFloat takes any number.
  return value.Kind() == JsonKind::Integer ? value.ToInt32() : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
  const Json& value = values_[key];
  return value.IsNumber() ? value.ToFloat() : fallback;
}

std::string Preferences::GetString(std::string_view key, std::string fallback) const {
  const Json& value = values_[key];
  return value.IsString() ? value.String() : fallback;
}

void Preferences::Set(std::string_view key, Json value) {
  const Json& old = values_[key];
  // The kind counts too, as GetInt depends on it: replacing 1 by 1.0 is a change.
  if (old.Kind() == value.Kind() && old == value) return;
  values_.Members().Set(key, std::move(value));
  changed_ = true;
}

void Preferences::Delete(std::string_view key) {
  if (values_.Members().Remove(key)) changed_ = true;
}

void Preferences::Save() {
  constexpr float kRetrySeconds = 5;
  // After a failure at 10 s, calls before 15 s do nothing.
  if (!changed_ || (failedAt_ && SecondsSince(*failedAt_) < kRetrySeconds)) return;
  const bool failedBefore = failedAt_.has_value();
  try {
    Write();
    failedAt_.reset();
    savedAt_ = Service<Clock>().Monotonic();
  } catch (const std::exception& error) {
    failedAt_ = Service<Clock>().Monotonic();
    // Only the first of several failures in a row is logged; a success resets this.
    if (!failedBefore) Log::Error("The preferences could not be saved: {0}", error.what());
  }
}

void Preferences::SaveNowAndThen() {
  // After a save at 10.0 s, a call at 10.4 s is skipped, but the change stays marked for a later
  // one.
  if (!savedAt_ || SecondsSince(*savedAt_) >= 1) Save();
}

void Preferences::Write() {
  WriteFile(file_, values_.Write(true));
  // Reached only if the write didn't throw, so a failed change remains to be saved.
  changed_ = false;
}

}  // namespace engine
