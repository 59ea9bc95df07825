// Names of engine layers, object tags and object pools.
#pragma once

#include <string>

#include "engine/LayerMask.h"
#include "engine/Layers.h"

namespace battle {

// Ties layers to their names: `ID` looks the current number up by name, and `Bit` joins such
// numbers into masks. A renumbered layer therefore needs no change here, but a renamed one needs
// its text in `Name` changed to match.
struct GameLayer {
  struct Name {
    // `Death`, `CameraBlock` and `CloakGrass` have a name here but no function in `ID`, so code
    // that needs their numbers has to look them up by name.
    static constexpr const char* Default = "Default";
    static constexpr const char* Float = "Float";
    static constexpr const char* Player = "Player";
    static constexpr const char* SelfPlayer = "SelfPlayer";
    static constexpr const char* Monster = "Monster";
    static constexpr const char* Pickable = "Pickable";
    static constexpr const char* AttackBox = "AttackBox";
    static constexpr const char* Ground = "Ground";
    static constexpr const char* Scene = "Scene";
    static constexpr const char* Wall = "Wall";
    static constexpr const char* Death = "Death";
    static constexpr const char* CameraBlock = "CameraBlock";
    static constexpr const char* UI = "UI";
    static constexpr const char* UIAvatar = "UIAvatar";
    static constexpr const char* UIDebug = "UIDebug";
    static constexpr const char* Cutscene = "Cutscene";
    static constexpr const char* CloakGrass = "CloakGrass";
  };

  // Layer numbers by the project's current table of layers.
  struct ID {
    // Each call searches the layer table again and nothing is cached here, so a loop that runs
    // often should fetch the number once before it starts.
    static int32_t Default() { return engine::Layers::Find(Name::Default); }
    static int32_t Float() { return engine::Layers::Find(Name::Float); }
    static int32_t Player() { return engine::Layers::Find(Name::Player); }
    static int32_t SelfPlayer() { return engine::Layers::Find(Name::SelfPlayer); }
    static int32_t Monster() { return engine::Layers::Find(Name::Monster); }
    static int32_t Pickable() { return engine::Layers::Find(Name::Pickable); }
    static int32_t AttackBox() { return engine::Layers::Find(Name::AttackBox); }
    static int32_t Ground() { return engine::Layers::Find(Name::Ground); }
    static int32_t Scene() { return engine::Layers::Find(Name::Scene); }
    static int32_t Wall() { return engine::Layers::Find(Name::Wall); }
    static int32_t UI() { return engine::Layers::Find(Name::UI); }
    static int32_t UIAvatar() { return engine::Layers::Find(Name::UIAvatar); }
    static int32_t UIDebug() { return engine::Layers::Find(Name::UIDebug); }
    static int32_t Cutscene() { return engine::Layers::Find(Name::Cutscene); }
  };

  // Turns a layer number into a mask. The two are both int32_t, so the compiler won't notice a
  // mix-up: with one bit per number, layer 5 has the mask 32.
  static constexpr int32_t MB(int32_t v) { return engine::LayerMask::Bit(v); }

  struct Bit {
    // If the three layers had the numbers 5, 8 and 9, this would be 32 | 256 | 512 = 800.
    static int32_t AllUIs() { return MB(ID::UI()) | MB(ID::UIAvatar()) | MB(ID::UIDebug()); }
    // Layers that planar reflections leave out.
    static int32_t InvalidToPlanarRef() { return AllUIs() | MB(ID::Cutscene()); }
  };
};

// Tags are separate from layers, even where the texts agree, as for "Player", "Monster" and
// "CloakGrass". Changing one of them does not change the other.
struct GameTag {
  static constexpr const char* Player = "Player";
  static constexpr const char* Monster = "Monster";
  static constexpr const char* Puppet = "Puppet";
  static constexpr const char* SceneMusic = "SceneMusic";
  static constexpr const char* CloakGrass = "CloakGrass";
  static constexpr const char* EyeSight = "EyeSight";
};

// The text of a key also goes into the name of its pool: MakePoolName(MONSTER) gives
// "MonsterPool". Changing a text here thus renames the scene object that has to hold the pool.
struct PoolKey {
  static constexpr const char* MONSTER = "Monster";
  static constexpr const char* UIAVATAR = "UIAvatar";
  static constexpr const char* FX = "FX";
  static constexpr const char* REWARD = "Reward";
  static constexpr const char* FOOD = "Food";
  static constexpr const char* WEAPON = "Weapon";
  static constexpr const char* WEAPONBOX = "WeaponBox";
  static constexpr const char* PUPPET = "Puppet";
  static constexpr const char* GUARDIANPET = "GuardianPet";
  static constexpr const char* AttackBox = "AttackBox";
  static constexpr const char* EFFECTPREFAB = "EffectPrefab";
  static constexpr const char* CREATURE = "Creature";
  static constexpr const char* PROJECTILE = "Projectile";
  // The name of the scene object that holds the pool.
  static std::string MakePoolName(const std::string& key) { return key + "Pool"; }
};

}  // namespace battle
