/*
 * Keeps one bundle open for the whole program and looks up objects in it by name and type. `Open`
 * has to run before the first lookup.
 */
#include "launcher/framework/BuiltIn.h"

#include "VTPackSystem/BundleAssets.h"

namespace launcher {
namespace {

struct Bundle {
  VTPackSystem::BundleAssets assets;
  std::shared_ptr<VTPackSystem::AssetBundle> bundle;
};

// Created at first use, so it doesn't depend on the order in which globals are initialized.
Bundle& Opened() {
  static Bundle opened;
  return opened;
}

}  // namespace

void BuiltIn::Open(const std::filesystem::path& bundle) {
  Opened().bundle = VTPackSystem::AssetBundle::Open(bundle);
  Opened().assets.Add(Opened().bundle);
}

engine::Object* BuiltIn::FindObject(const std::string& name, const engine::Type& wanted) {
  return Opened().assets.GetContent().Find(name, wanted);
}

}  // namespace launcher
