// Ends the effects that play on an object, and lets go of what was loaded for it, together with it.
#pragma once

#include "core/Counted.h"
#include "lockstep/states/Effects.h"

namespace battle {

class ResourceOwner : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResourceOwner>& type);

  // Once each.
  void AddFX(const PlayedFX& played);
  void RemoveFX(const PlayedFX& played);
  void ClearFXs();

  // Each was retained by count for this object; once each.
  void AddResource(std::shared_ptr<core::Counted> resource);
  void RemoveResource(const core::Counted& resource);
  void ClearResources();

  void OnDestroyed() override {
    ClearFXs();
    ClearResources();
  }

 private:
  std::vector<std::shared_ptr<core::Counted>> resList_;
  std::vector<PlayedFX> fxList_;
};

}  // namespace battle
