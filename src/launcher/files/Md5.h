// MD5 digests as 32 lower-case hexadecimal digits.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Thread.h"

namespace launcher {

class Md5 {
 public:
  Md5();
  ~Md5();
  void Add(std::string_view bytes);
  std::string Finish();

  static std::string Of(std::string_view bytes);
  // Reads the file in blocks. Throws when it can't be read or `stop` is requested.
  static std::string OfFile(const std::filesystem::path& file, const engine::StopToken& stop = {});

 private:
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace launcher
