#include "engine/base/Utf8.h"

#include <utf8.h>

#include <iterator>
#include <utility>

namespace engine {

std::string_view MendUtf8(std::string_view text, std::string& mended) {
  if (utf8::is_valid(text.begin(), text.end())) return text;
  mended.clear();
  utf8::replace_invalid(text.begin(), text.end(), std::back_inserter(mended));
  return mended;
}

std::string MendUtf8(std::string text) {
  std::string mended;
  const bool isValid = MendUtf8(text, mended).data() == text.data();
  return isValid ? std::move(text) : std::move(mended);
}

}  // namespace engine
