// Whole files, read and written at once. Failures throw std::system_error naming the path.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

std::string ReadFile(const std::filesystem::path& path);

// Replaces the file in one step, so that a crash leaves the old or the new content, never a part. Only this
// user may read it. Missing folders are made.
void WriteFile(const std::filesystem::path& path, std::string_view content);

}  // namespace engine
