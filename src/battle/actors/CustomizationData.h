// The parts and weapons of a character: their templates and the objects made from them.
#pragma once

#include <array>

#include "battle/fighters/Scroll.h"
#include "battle/fighters/Weapon.h"
#include "engine/SceneObject.h"

namespace battle {

// `wanted` is the last requested template, which may still be loading.
struct ResInfo {
  std::string wanted;
  std::string resName;
  engine::Ref<engine::SceneObject> prefab;
  engine::Ref<engine::SceneObject> resObj;
  bool IsSame(std::string_view name) const { return resName == name && resObj; }
};

struct EquipObjInfo {
  std::string wanted;
  std::string resName;
  engine::Ref<engine::SceneObject> prefab;
  engine::Ref<engine::SceneObject> main;
  engine::Ref<engine::SceneObject> secondary;  // model of the weapon's second piece, in the other hand
  bool IsSame(std::string_view name) const { return resName == name && main; }
  void Destroy();
};

struct WeaponInfo : EquipObjInfo {
  // Compares the id, too, as several weapons may share a template.
  bool IsSame(std::string_view name, int32_t weaponID) const {
    return EquipObjInfo::IsSame(name) && weapon && weapon->weaponID == weaponID;
  }
  engine::Ref<Weapon> weapon;
};

struct ScrollInfo : EquipObjInfo {
  engine::Ref<Scroll> scroll;
};

struct CustomizationData {
  ResInfo head;
  ResInfo body;
  ResInfo face;
  std::array<WeaponInfo, 2> weapons;  // the weapon in use is first
  ScrollInfo scroll;
};

}  // namespace battle
