// The model of a player: head, body, face and what it holds. Combat shows and hides parts of it, and changes
// of equipment go through it.
#pragma once

#include <functional>

#include "engine/Component.h"

namespace battle {

class Scroll;
class Weapon;

// A player's looks, as the scripts choose them.
struct CustomizationConfig {
  std::string head;
  std::string body;
  std::string face;
  std::vector<int32_t> weapons = std::vector<int32_t>(2);  // ids, one for each slot
  int32_t scroll = 0;
};

class ModelAssembly : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ModelAssembly>& type);

  virtual void Setup(const CustomizationConfig& config, std::function<void()> completed) = 0;
  virtual bool isBuilding() const = 0;
  virtual void DoUpdate() = 0;

  // Null when the slot is empty.
  virtual Weapon* GetWeapon(int32_t slot) const = 0;
  virtual Scroll* GetScroll() const = 0;
  virtual void GetAllWeapon(std::vector<Weapon*>& weapons) const = 0;
  virtual void DestroyWeapons() = 0;
  // Gives `recoverCount` shots back to every weapon with that id.
  virtual void WeaponRecoverInState(int32_t weaponID, int32_t recoverCount) = 0;

  virtual void EnableMainWeapon(bool enabled) = 0;
  virtual void SetWeaponAvtice(bool active) = 0;
  virtual void EnableSkillWeapon(int32_t slot) = 0;

 protected:
  ModelAssembly() = default;
};

}  // namespace battle
