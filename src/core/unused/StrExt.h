// Unused: the program formats texts with engine/base/Format.h.
// Formats short texts for labels into a reused buffer.
#pragma once

#include "engine/base/Format.h"

namespace core {

class StrNoGC {
 public:
  explicit StrNoGC(size_t capacity) { builder.reserve(capacity); }
  // The result is valid until the next call.
  template <class... A>
  std::string_view Format(std::string_view format_string, const A&... args) {
    static_assert(sizeof...(A) >= 1 && sizeof...(A) <= 4);
    builder.clear();
    engine::AppendFormat(builder, format_string,
                         std::array{engine::ArgumentOf(engine::SpellArgument(args))...});
    return builder;
  }

 private:
  std::string builder;
};

class StrExt {
 public:
  template <class... A>
  static std::string Format(std::string_view format_string, const A&... args) {
    static StrNoGC s_StringBuilder(50);
    return std::string(s_StringBuilder.Format(format_string, args...));
  }
};

}  // namespace core
