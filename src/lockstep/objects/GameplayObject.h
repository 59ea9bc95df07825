// Base class of everything simulated in a battle: characters, projectiles, pickups. Finds the object's
// components, steps them once a tick and takes them out of the battle when the object returns to its pool.
#pragma once

#include "collision/VTColliderProxy.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/objects/ObjectParts.h"
#include "lockstep/objects/ResourceOwner.h"
#include "lockstep/states/AIBehaviors.h"

namespace Lockstep::Collision2D {
class CTransform2D;
}

namespace battle {

using Lockstep::Collision::VTColliderProxy;
using Lockstep::Collision::VTTransform;

class GameplayObject : public ResourceOwner, public BattleObject {
 public:
  // Marks are names that states set and that triggers test. Character: set on this object only. World: shared
  // by all objects.
  enum class MarkScope : int32_t { Character = 0, World = 1 };

  static void Describe(engine::TypeBuilder<GameplayObject>& type);

  // true asks the room to remove the object
  bool IsDestroy = false;
  // The pose for code that moves the object in two dimensions; null unless such code sets it.
  std::shared_ptr<Lockstep::Collision2D::CTransform2D> transform2D;

  // Number of the object in the order of creation; starts at 0 in each stage.
  int32_t GetObjID() const { return objID_; }
  // False while a state hides the object from others. Used by the simulation.
  bool IsVisible() const;
  // Whether this device shows the object. Differs between devices.
  bool IsShownOnScreen() const { return isShown_; }
  // Whether the object is only looked at, such as an avatar on a page. It takes no part in a match then.
  bool IsOnlyShown() const { return isOnlyShown_; }
  // Null without that component; `transform3D` is never null.
  AIBehaviors* fsm() const { return fsm_.Get(); }
  AttackController* attackController() const { return attackController_.Get(); }
  VTTransform* transform3D() const { return transform3D_.Get(); }

  void OnFixedUpdate() override;

  // Changes `IsVisible`, which the simulation reads.
  void EnableRender(bool enabled);
  // Shows or hides the object on this device only; the simulation is unaffected.
  virtual void ShowOnScreen(bool shown);
  void EnableCollider(bool enabled);
  // The first engine collider that the object was created with, not one that was hung below it since. May be
  // null.
  const EngineCollider* GetFirstCollider() const {
    return colliders_.empty() ? nullptr : colliders_.front().Get();
  }
  // While true, none of the object's colliders touches anything, enabled or not.
  virtual void IsCarried(bool carried);
  bool IsCarried() const { return isCarried_; }
  // Called before the object gets a new position.
  virtual void InitPos() {}
  // Call when the object's model was replaced. Finds active renderers only.
  void OnRendererUpdated();
  // Call for a new part of the model: shows or hides it like the object, now and later, even while inactive.
  void AddRenderers(const engine::SceneObject& part);

  // Ignores a second action of the same name.
  void RegisterStateGlobalAction(std::shared_ptr<GlobalAction> action);
  void UnregisterStateGlobalAction(std::string_view name);
  void ClearStateGlobalAction();
  bool ContainsStateGlobalAction(std::string_view name) const;

  // Marks are counted: one added twice must be removed twice.
  void AddStateGlobalMark(std::string mark, MarkScope scope) { Marks(scope).push_back(std::move(mark)); }
  void RemoveStateGlobalMark(std::string_view mark, MarkScope scope);
  bool ContainsStateGlobalMark(std::string_view mark, MarkScope scope) const;
  static void ClearWorldMarks() { stateWorldMarks.clear(); }

  virtual void Dump(engine::JsonObject& json);
  void DumpBuffer(std::string& text) override;

  void OnCreated() override;
  void OnDestroyed() override;
  void OnSpawned(engine::ObjectPool& pool) override;
  void OnDespawned(engine::ObjectPool& pool) override;

 protected:
  // True for projectiles, which dumps identify by `objID`.
  virtual bool IsProjectile() const { return false; }

 private:
  std::vector<std::string>& Marks(MarkScope scope) {
    return scope == MarkScope::World ? stateWorldMarks : stateLocalMarks_;
  }
  void LeaveCollisionWorld();

  int32_t objID_ = 0;
  bool visible_ = true;
  bool isShown_ = true;
  bool isCarried_ = false;
  bool isOnlyShown_ = false;
  engine::Ref<AIBehaviors> fsm_;
  engine::Ref<AttackController> attackController_;
  engine::Ref<VTTransform> transform3D_;
  std::vector<engine::Ref<Renderer>> renderers_;
  std::vector<engine::Ref<EngineCollider>> colliders_;
  std::vector<engine::Ref<VTColliderProxy>> vtColliders_;

  std::vector<std::shared_ptr<GlobalAction>> stateGlobalActions_;  // in the order of registration
  std::vector<std::string> stateLocalMarks_;
  static inline std::vector<std::string> stateWorldMarks;
};

}  // namespace battle
