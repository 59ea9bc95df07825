// A new temporary folder. It is deleted with all its files when the object is destroyed.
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
