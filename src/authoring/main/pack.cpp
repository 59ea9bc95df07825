// Packs a content folder and reports errors in it.
#include <cstdio>

#include "authoring/GameChecks.h"
#include "authoring/TypeList.h"
#include "engine/base/Log.h"

namespace {

constexpr const char* kUsage = R"(usage: pack CONTENT-FOLDER PACKED-FOLDER
       pack --types [NAME]

--types tells which components and records content may hold, and what each is for. With a part of their names it
tells what each of their fields takes.
)";

// Warnings are printed but leave the exit code at 0; a single error makes it 1.
int Pack(const char* source, const char* target) {
  const packer::GameRules rules = authoring::MakeRules();
  const auto result = packer::PackFolder(source, target, &rules);
  for (const std::string& warning : result.warnings) engine::Log::Warning("{0}", warning);
  for (const std::string& error : result.errors) engine::Log::Error("{0}", error);
  engine::Log::Info("{0} bundles, {1} of them changed", result.bundles, result.written);
  return result.errors.empty() ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
  const std::string_view first = argc > 1 ? argv[1] : "";
  const bool asksForTypes = first == "--types" && argc <= 3;
  // Catches unknown options too: "pack --type x" has the right number of arguments, but its first
  // one starts with a dash. Wrong usage gives exit code 2, to tell it from a failure.
  if (!asksForTypes && (argc != 3 || first.starts_with('-'))) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  try {
    if (!asksForTypes) return Pack(argv[1], argv[2]);
    // The rules themselves aren't needed here. The call comes first because ListTypes needs the
    // game's types to be registered.
    authoring::MakeRules();
    std::fputs(authoring::ListTypes(argc == 3 ? argv[2] : "").c_str(), stdout);
    return 0;
  } catch (const std::exception& error) {
    engine::Log::Error("{0}", error.what());
    return 1;
  }
}
