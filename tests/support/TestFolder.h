// A new temporary folder, removed with all it holds at the end.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

struct TestFolder {
  TestFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "client-test.XXXXXX").string();
    path = mkdtemp(name.data());
  }
  ~TestFolder() { std::filesystem::remove_all(path); }
  std::filesystem::path path;
};
