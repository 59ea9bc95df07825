// The bundles of tables and of scripts. Each contains all files of its kind and a record that lists them.
#pragma once

#include <vector>

#include "engine/lua/LuaState.h"
#include "packer/Bundler.h"
#include "packer/SourceFolder.h"
#include "packer/check/Content.h"

namespace packer {

// Packs the files of a rule for tables or scripts. `scripts` parses the scripts without running them. Reports
// files with errors, and then packs nothing.
void PackHolder(const SourceFolder& source, const VTPackSystem::ResourceConfigData& rule,
                engine::LuaState& scripts, Bundler& bundler);

// The tables or the scripts, as they are in the source folder.
std::vector<Content::File> ReadHeldFiles(const SourceFolder& source, VTPackSystem::BuildBundleType type);

}  // namespace packer
