// Makes the bundles of a content folder and says what is wrong in it.
#include <cstdio>

#include "authoring/Rules.h"
#include "engine/base/Log.h"

int main(int argc, char** argv) {
  if (argc != 3 || argv[1][0] == '-') {
    std::fputs("usage: pack CONTENT-FOLDER PACKED-FOLDER\n", stderr);
    return 2;
  }
  try {
    const packer::GameRules rules = authoring::MakeRules();
    const auto result = packer::PackFolder(argv[1], argv[2], &rules);
    for (const std::string& error : result.errors) engine::Log::Error("{0}", error);
    engine::Log::Info("{0} bundles, {1} of them changed", result.bundles, result.written);
    return result.errors.empty() ? 0 : 1;
  } catch (const std::exception& error) {
    engine::Log::Error("{0}", error.what());
    return 1;
  }
}
