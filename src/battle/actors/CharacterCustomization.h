// Puts a player's model together from parts, and its states from the templates of what it holds. Weapons,
// the scroll of a mount and the mount itself come and go here.
#pragma once

#include "VTPackSystem/ResourceManager.h"
#include "battle/actors/CustomizationData.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/Player.h"
#include "engine/stage/rendering/Renderer.h"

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
  engine::Ref<engine::Transform> playerOfMountRoot;  // on a mount: where its rider sits

  engine::Ref<engine::Transform> curMainWeaponRoot;
  CustomizationData data;
  engine::Ref<Weapon> attackingWeapon;

  // `completed` comes once the second weapon is there; outside battles, where only the first is made, never.
  void Setup(const CustomizationConfig& config, Callback completed) override;
  bool isBuilding() const override { return setup_; }
  void DoUpdate() override;

  // Each calls back once, also when there is nothing to load or to be found.
  void ChangeHead(const std::string& resName, Callback done);
  void ChangeBody(const std::string& resName, Callback done);
  void ChangeFace(const std::string& resName, Callback done);
  void ChangeWeapon(int32_t weaponID, int32_t slot, Callback done);
  void ChangeScroll(int32_t scrollID, Callback done);

  // To the other weapon; with a scroll, between that and the weapon in use.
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

  // Mounts.
  void CallMount();
  void MountDead();
  void RefreshWeaponsData(std::span<const SaveWeapon> saved);
  // Of a mount. Gives the rider that sits there now; null when nobody can.
  engine::SceneObject* SetPlayerPosInMount(engine::SceneObject& rider);
  void LoadRidePlayerAI(engine::SceneObject& rider, const std::string& aiName);

  void OnCreated() override;
  void OnDespawned(engine::ObjectPool& pool) override;
  void OnDestroyed() override;

 private:
  using ResourceType = VTPackSystem::ResourceType;
  using Loaded = std::function<void(engine::SceneObject*)>;
  enum class EquipFXPos : uint8_t { Head, Body };
  struct EquipFX {
    PlayedFX played;
    int32_t turn = 0;  // grows with each piece of equipment, as effects may arrive late
  };

  // The callback gets null for what can't be loaded, and nothing at all once this is gone.
  void LoadResource(const std::string& resName, ResourceType type, Loaded loaded);

  // What is worn.
  void ChangeMesh(ResInfo& part, engine::SceneObject* node, EquipFXPos fxPos, const std::string& resName,
                  Callback done);
  void UpdateSkinnedMesh(const engine::SceneObject& prefab, engine::SkinnedMeshRenderer& target);
  void SetEquipFX(EquipFXPos fxPos, const engine::SceneObject& source);
  void StopEquipFX(EquipFX& fx);
  engine::SceneObject* NewCharacterPart(const engine::SceneObject& prefab, engine::Transform* root);

  // What is held.
  void ChangeWeapon(const std::string& resName, int32_t slot, int32_t weaponID, Callback done);
  void EquipWeapon(WeaponInfo& info, int32_t slot, int32_t weaponID);
  void OnWeaponLoaded(int32_t slot);
  void EquipScroll(const std::string& resName, int32_t scrollID, Callback done);
  void ShowHeld();
  void ShowWeapon(const WeaponInfo& info, bool visible);
  void HideRefill() const;
  void SetupWeaponFlowLighting(const WeaponInfo& info, int32_t slot);
  void SaveLastWeaponData();
  bool HoldsScroll() const;
  void EnterHeldState();
  void TellHeld();

  // The states that this brings.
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
  uint32_t aiLoads_ = 0;  // of which only the last one counts
  std::array<EquipFX, 2> fxInsMap_;
  // Keeps the templates of the model for that player's next one.
  void CacheForPlayer();
  int32_t cachedFor_ = 0;  // the player whose parts are kept at the end; 0 for none
};

}  // namespace battle
