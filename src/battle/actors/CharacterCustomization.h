// Builds a player's model from parts, and its state machine from the templates of its weapons and its scroll,
// the item that calls a mount. Also handles changes of weapon and the ride on a mount.
#pragma once

#include "VTPackSystem/ResourceManager.h"
#include "battle/actors/CustomizationData.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/Player.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

class CharacterCustomization final : public ModelAssembly {
 public:
  using Callback = std::function<void()>;

  static void Describe(engine::TypeBuilder<CharacterCustomization>& type);

  // Set by designers.
  engine::Ref<engine::SceneObject> headNode;
  engine::Ref<engine::SceneObject> bodyNode;
  engine::Ref<engine::Transform> faceRoot;
  engine::Ref<engine::Transform> mainWeaponRoot;
  engine::Ref<engine::Transform> mainWeaponRoot2;
  engine::Ref<engine::Transform> mainWeaponRoot3;
  engine::Ref<engine::Transform> secondaryWeaponRoot;
  engine::Ref<engine::Transform> playerOfMountRoot;  // for a mount: where the rider sits

  engine::Ref<engine::Transform> curMainWeaponRoot;
  CustomizationData data;
  engine::Ref<Weapon> attackingWeapon;

  // Calls `completed` once the second weapon is loaded. Outside battles only the first weapon is made, and
  // `completed` is called once four parts are loaded, of which a scroll is one.
  void Setup(const CustomizationConfig& config, Callback completed) override;
  bool isBuilding() const override { return setup_; }
  void DoUpdate() override;

  // Functions with `done` call it once, even if there is nothing to load or the template is missing.
  void ChangeHead(const std::string& resName, Callback done);
  void ChangeBody(const std::string& resName, Callback done);
  void ChangeFace(const std::string& resName, Callback done);
  void ChangeWeapon(int32_t weaponID, int32_t slot, Callback done);
  void ChangeScroll(int32_t scrollID, Callback done);

  // Changes to the other weapon. With a scroll, changes between scroll and weapon.
  void ChangeWeapon();
  void ClearWeapons();
  void DestroyWeapons() override;

  Weapon* GetWeapon(int32_t slot) const override;
  Scroll* GetScroll() const override { return data.scroll.main ? data.scroll.scroll.Get() : nullptr; }
  void GetAllWeapon(std::vector<Weapon*>& weapons) const override;
  void WeaponRecoverInState(int32_t weaponID, int32_t recoverCount) override;
  void EnableMainWeapon(bool enabled) override;
  void SetWeaponAvtice(bool active) override;
  void EnableSkillWeapon(int32_t slot) override;

  // For riding: begin it, end it after the mount's death, and give the weapons back their ammunition.
  void CallMount();
  void MountDead();
  void RefreshWeaponsData(std::span<const SaveWeapon> saved);
  // Seats `rider` on this mount and returns `rider`. If another object sits there, removes `rider` and
  // returns that object. Null if this is no mount or has no seat.
  engine::SceneObject* SetPlayerPosInMount(engine::SceneObject& rider);
  void LoadRidePlayerAI(engine::SceneObject& rider, const std::string& aiName);

  void OnCreated() override;
  void OnDespawned(engine::ObjectPool& pool) override;
  void OnDestroyed() override;

 private:
  using ResourceType = VTPackSystem::ResourceType;
  using LoadCallback = std::function<void(engine::SceneObject*)>;
  enum class EquipFXPos : uint8_t { Head, Body };
  struct EquipFX {
    PlayedFX played;
    // Number of stops so far. An effect that was still loading during a stop is never shown.
    int32_t generation = 0;
  };

  // Calls `loaded` with null if loading fails, and not at all if this object is gone.
  void LoadResource(const std::string& resName, ResourceType type, LoadCallback loaded);

  // Change the parts and effects of head, body and face.
  void ChangeMesh(ResInfo& part, engine::SceneObject* node, EquipFXPos fxPos, const std::string& resName,
                  Callback done);
  void UpdateSkinnedMesh(const engine::SceneObject& prefab, engine::SkinnedMeshRenderer& target);
  void SetEquipFX(EquipFXPos fxPos, const engine::SceneObject& source);
  void StopEquipFX(EquipFX& fx);
  engine::SceneObject* NewCharacterPart(const engine::SceneObject& prefab, engine::Transform* root);

  // Change, show and hide the weapons and the scroll, an item that calls a mount.
  void ChangeWeapon(const std::string& resName, int32_t slot, int32_t weaponID, Callback done);
  void EquipWeapon(WeaponInfo& info, int32_t slot, int32_t weaponID);
  void OnWeaponLoaded(int32_t slot);
  void EquipScroll(const std::string& resName, int32_t scrollID, Callback done);
  void ShowHeld();
  void HideRefill() const;
  void SetupWeaponFlowLighting(const WeaponInfo& info, int32_t slot);
  void SaveLastWeaponData();
  bool HoldsScroll() const;
  void SwapWeapons();
  void OnHeldChanged();
  void EnterHeldState();
  bool IsInStateOfWeapon() const;
  void TellHeld();
  void AllowChange() const;

  // Load the AI templates of the weapons and the scroll into the state machine, then finish the set-up.
  void LoadCharacterAIs(const Callback& merged = {});
  void OnAILoaded(const std::string& aiName);
  void KeepAIDetail(const std::shared_ptr<AIDetail>& detail);
  void FinishSetup();
  void OnCompleted();

  engine::Ref<AIBehaviorManager> aiMgr_;
  engine::Ref<Player> player_;
  bool setup_ = false;
  Callback onSetupCompleted_;
  std::vector<std::string> resLoading_;
  EquipObj::AILoadInfos aiLoadInfos_;
  std::vector<std::string> remainAIResToLoad_;
  uint32_t generation_ = 0;  // counts the loads of AI states; only the latest one may finish the set-up
  std::array<EquipFX, 2> fxInsMap_;
  // Keeps the model's templates in memory for the player's next character.
  void CacheForPlayer();
  int32_t cachedFor_ = 0;  // id of the player for whom `CacheForPlayer` keeps the templates; 0 for none
};

}  // namespace battle
