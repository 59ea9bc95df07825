// Files of a folder as a patch server sends them, whole or from a place on.
#pragma once

#include <filesystem>
#include <string>

// The whole response to a request.
std::string AnswerFile(const std::filesystem::path& folder, const std::string& request);
