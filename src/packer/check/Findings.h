// Errors and warnings found while packing a content folder, with file and line.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

namespace packer {

struct Findings {
  std::vector<std::string> errors;    // things that can't work
  std::vector<std::string> warnings;  // things that may be intended, or do no harm

  void Complain(std::string text) { Add(errors, std::move(text)); }
  void Warn(std::string text) { Add(warnings, std::move(text)); }
  void Add(Findings further) {
    for (std::string& text : further.errors) Complain(std::move(text));
    for (std::string& text : further.warnings) Warn(std::move(text));
  }
  void Sort() {
    std::ranges::sort(errors);
    std::ranges::sort(warnings);
  }

 private:
  // Ignores duplicates, as several readers may find the same error.
  static void Add(std::vector<std::string>& list, std::string text) {
    if (std::ranges::find(list, text) == list.end()) list.push_back(std::move(text));
  }
};

}  // namespace packer
