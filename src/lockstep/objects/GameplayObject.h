// The base of everything simulated in a battle: characters, projectiles, pickups. It binds the object's
// parts, steps them once a tick and switches them with the object's life in its pool.
#pragma once

#include "collision/VTColliderProxy.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/objects/ObjectParts.h"
#include "lockstep/objects/ResourceOwner.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

using Lockstep::Collision::VTColliderProxy;
using Lockstep::Collision::VTTransform;

class GameplayObject : public ResourceOwner, public BattleObject {
 public:
  // Whose marks: the object's own, or those that all objects share.
  enum class MarkScope : int32_t { Character = 0, World = 1 };

  static void Describe(engine::TypeBuilder<GameplayObject>& type);

  // Asks the room to remove it.
  bool IsDestroy = false;

  // In the order of creation since the stage began.
  int32_t GetObjID() const { return objID_; }
  // For the simulation: others don't see what a state has hidden.
  bool IsVisible() const;
  // Null when the object has none; it always has a transform.
  AIBehaviors* fsm() const { return fsm_.Get(); }
  AttackController* attackController() const { return attackController_.Get(); }
  VTTransform* transform3D() const { return transform3D_.Get(); }

  void OnFixedUpdate() override;

  // Also for the simulation.
  void EnableRender(bool enabled);
  // On this device alone.
  virtual void ShowOnScreen(bool shown);
  void EnableCollider(bool enabled);
  // When the object is about to be placed anew.
  virtual void InitPos() {}
  // The object's model has changed.
  void OnRendererUpdated();

  // One for each name; a second is ignored.
  void RegisterStateGlobalAction(std::shared_ptr<GlobalAction> action);
  void UnregisterStateGlobalAction(std::string_view name);
  void ClearStateGlobalAction();
  bool ContainsStateGlobalAction(std::string_view name) const;

  // A mark set twice has to be removed twice.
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
  // Projectiles are told apart by their object ids.
  virtual bool IsProjectile() const { return false; }

 private:
  std::vector<std::string>& Marks(MarkScope scope) {
    return scope == MarkScope::World ? stateWorldMarks : stateLocalMarks_;
  }
  void LeaveCollisionWorld();

  int32_t objID_ = 0;
  bool visible_ = true;
  bool isShown_ = true;
  engine::Ref<AIBehaviors> fsm_;
  engine::Ref<AttackController> attackController_;
  engine::Ref<VTTransform> transform3D_;
  std::vector<engine::Ref<Renderer>> renderers_;
  std::vector<engine::Ref<EngineCollider>> colliders_;
  std::vector<engine::Ref<VTColliderProxy>> vtColliders_;

  std::vector<std::shared_ptr<GlobalAction>> stateGlobalActions_;  // in the order they began
  std::vector<std::string> stateLocalMarks_;
  static inline std::vector<std::string> stateWorldMarks;
};

}  // namespace battle
