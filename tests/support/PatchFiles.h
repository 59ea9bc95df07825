// Answers requests for files in a folder, as a patch server does. A request can ask for the whole file or
// for the part from a given position on.
#pragma once

#include <filesystem>
#include <string>

// Returns the complete response, with its headers.
std::string AnswerFile(const std::filesystem::path& folder, const std::string& request);
