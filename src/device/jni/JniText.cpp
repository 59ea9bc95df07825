#include "device/jni/JniText.h"

#include <utf8.h>

#include <iterator>
#include <vector>

#include "engine/base/Utf8.h"

namespace device {
namespace {

constexpr uint32_t kReplacement = 0xFFFD;

bool IsHighSurrogate(uint32_t unit) {
  return unit >= 0xD800 && unit < 0xDC00;
}
bool IsLowSurrogate(uint32_t unit) {
  return unit >= 0xDC00 && unit < 0xE000;
}

}  // namespace

std::string ReadText(JNIEnv& env, jstring text) {
  if (!text) return {};
  std::vector<jchar> units(static_cast<size_t>(env.GetStringLength(text)));
  env.GetStringRegion(text, 0, static_cast<jsize>(units.size()), units.data());
  std::string result;
  for (size_t i = 0; i < units.size(); ++i) {
    uint32_t letter = units[i];
    if (IsHighSurrogate(letter) && i + 1 < units.size() && IsLowSurrogate(units[i + 1])) {
      letter = 0x10000 + ((letter - 0xD800) << 10) + (units[++i] - 0xDC00u);
    } else if (IsHighSurrogate(letter) || IsLowSurrogate(letter)) {
      letter = kReplacement;
    }
    utf8::append(letter, std::back_inserter(result));
  }
  return result;
}

jstring MakeText(JNIEnv& env, std::string_view text) {
  std::string mended;
  const std::string_view valid = engine::MendUtf8(text, mended);
  std::vector<jchar> units;
  utf8::utf8to16(valid.begin(), valid.end(), std::back_inserter(units));
  return env.NewString(units.data(), static_cast<jsize>(units.size()));
}

}  // namespace device
