// What a character wears and holds, as templates and as the objects made from them.
#pragma once

#include <array>

#include "battle/fighters/Scroll.h"
#include "battle/fighters/Weapon.h"
#include "engine/SceneObject.h"

namespace battle {

// `wanted` names what was asked for last. Its template may still be on its way.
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
  engine::Ref<engine::SceneObject> secondary;  // in the other hand
  bool IsSame(std::string_view name) const { return resName == name && main; }
  void Destroy();
};

struct WeaponInfo : EquipObjInfo {
  // Several weapons may look alike.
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
  std::array<WeaponInfo, 2> weapons;  // the one in use first
  ScrollInfo scroll;
};

}  // namespace battle
