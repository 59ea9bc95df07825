// Stops an object's effects and releases its resources when the object is destroyed.
#pragma once

#include "core/CountedLoad.h"
#include "lockstep/states/Effects.h"

namespace battle {

class ResourceOwner : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResourceOwner>& type);

  // Ignores an effect that was added already.
  void AddFX(const PlayedFX& played);
  void RemoveFX(const PlayedFX& played);
  void ClearFXs();

  // The resource must have been retained for this object; destruction releases it. Ignores a resource
  // that was added already.
  void AddResource(std::shared_ptr<core::CountedLoad> resource);
  void RemoveResource(const core::CountedLoad& resource);
  void ClearResources();

  void OnDestroyed() override {
    ClearFXs();
    ClearResources();
  }

 private:
  std::vector<std::shared_ptr<core::CountedLoad>> resList_;
  std::vector<PlayedFX> fxList_;
};

}  // namespace battle
