// Names that content, servers and game code share.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace launcher {

// Groups names and numbers that are fixed when the program is built. The names are views of
// literals, so using them allocates nothing, and what counts in a comparison is the text, not the
// constant's identifier: renaming a constant is harmless, while changing a text breaks the match
// with content or servers that use the old one. Only AttackStates has logic; it converts between
// names and numbers by their position in one table, which has to agree with AttackStateID.
struct GameConsts {
  using Name = std::string_view;

  // Names of child objects that mark where texts and visual effects are attached to a character or building.
  static constexpr Name HUD_TEXT_PIVOT = "HudTextPivot";
  static constexpr Name FLOATING_TEXT_PIVOT = "FloatingTextPivot";
  // Text and identifier differ here: the child object is called "ExpTipsPivotOffset".
  static constexpr Name EXPTIP_PIVOT = "ExpTipsPivotOffset";
  static constexpr Name FLOATING_CHAR_INFO_PIVOT = "FloatingCharInfoPivot";
  static constexpr Name FLOATING_DIALOGUE3D = "FloatingDialogue3D";
  // Not the object of HUD_TEXT_PIVOT: "HudPivot" and "HudTextPivot" are two different names.
  static constexpr Name FLOATING_DIALOGUE3D_PIVOT = "HudPivot";
  static constexpr Name HEAD_FX_PIVOT = "HeadFXPivot";
  static constexpr Name CreatureLevelUpTipPivot = "CreatureLevelUpTipPivot";
  static constexpr Name CreatureHangUpTipPivot = "CreatureHangUpTipPivot";
  static constexpr Name TUTORIAL_CREATURE_PIVOT = "TutorialCreaturePivot";

  // Largest fraction of a hit's damage that status effects can take away.
  static constexpr float MAXBUFFDAMREDUCE = 0.8f;

  struct Code {
    static constexpr int32_t OK = 200;
  };
  // The short codes can't be derived from the identifiers; BREAK_ATK is "wea", for example.
  struct HUDText {
    static constexpr Name ABSORB = "pro", CRIT = "cri", BLOCK = "blo", IMMUNE = "imm", BREAK_ATK = "wea",
                          BACK_ATK = "bac", BREAK_TP = "btp", HIT_BLOOD = "hitBlood",
                          REC_SP_ON_KILL = "recSPOnKill", REC_HP_ON_DAM = "recHPOnDam",
                          REC_HP_ON_BLO = "recHPOnBlo", REC_SP_ON_DAM = "recSPOnDam",
                          REC_SP_ON_BLO = "recSPOnBlo", REC_SP_COMMON = "recSPCommon",
                          REC_TP_COMMON = "recTPCommon", DAM_SP_COMMON = "damSPCommon", RESTRAIN = "restrain";
  };
  struct Network {
    static constexpr Name RELIVE = "Relive", CHANGE_HP = "ChangeHP", ADD_STATUS_EFFECT = "AddStatusEffect",
                          REMOVE_STATUS_EFFECT = "RemoveStatusEffect", REMOTE_RELIVE = "OnRemotePlayerRelive",
                          CHANGE_APPERANCE = "ChangeApperance", CHANGE_GUARDIAN_PET = "ChangeGuardianPet",
                          CHANGE_RIDING_STATUS = "ChangerRidingStatus", DEAD = "Dead",
                          HP_FLOATING_TEXT = "HPFloatingText", FLINCH_ON_HIT = "FlinchOnHit",
                          CHARACTER_ENHANCEMENT = "CharacterEnhancement", CHARACTER_Cloak = "CharacterCloak";
  };
  struct UI {
    static constexpr Name GUI = "GUI", ReleaseMask = "ReleaseMask", JoystickArea = "JoystickArea",
                          RotationArea = "RotationArea", FirstMoveArea = "FirstMoveArea",
                          SkillJoystickArea = "SkillJoystickArea", AttackJoystickArea = "AttackJoystickArea",
                          TutorialTrigger = "Trigger", FingerControlArea = "FingerControlArea";
  };
  // "Attack" is a state of its own and has no number: AttackStates knows only "Attack01" to
  // "Attack06" and returns 0 for it.
  struct StateNames {
    static constexpr Name Intro = "Intro", Idle = "Idle", Idle01 = "Idle01", Born = "Born",
                          BornIdle = "BornIdle", Attack = "Attack", AttackIdle = "AttackIdle",
                          Relive = "Relive", Injury = "Injury", ArmorBroken = "ArmorBroken", Win = "Win",
                          Dodge = "Dodge", MoveTo = "MoveTo", RideIdle = "RideIdle",
                          RideMoveTo = "RideMoveTo", Run = "Run";
  };
  struct RobotAIStateNames {
    static constexpr Name RobotIdle = "RobotIdle", RobotBorn = "RobotBorn", RobotIdleA = "RobotIdleA",
                          RobotIdleB = "RobotIdleB", FindFood = "FindFood", RunAway = "RunAway",
                          ActionAI = "ActionAI", AttackAI = "AttackAI";
  };
  struct BuffNames {
    static constexpr Name Stun = "Stun", Frozen = "Frozen", Paraly = "Paraly";
  };
  // The other two texts begin with that of RobotAI, so compare whole names; a search for the
  // prefix "RobotAI" would match all three.
  struct AINames {
    static constexpr Name RobotAI = "RobotAI", FrogAI = "RobotAI_frog", BallistaAI = "RobotAI_ballista";
  };
  struct PrefabNames {
    static constexpr Name Frog = "MC_Frog", Ballista = "MC_Ballista";
  };
  // The numbers are written out because they have a gap: 4 and 5 are unused. A name inserted after
  // Lose without a number would silently become 4.
  enum class BattleResultType {
    None = 0,
    Timeout = 1,
    Win = 2,
    Lose = 3,
    DrawGame = 6,
    StageComplete = 7,
    Invalid = 8,
    WinnerRewarded = 9,
    LoserRewarded = 10,
  };
  // Counts up from 1, so Attack06 is 6. Keep it in step with AttackStates::kNames; 0 stays free as
  // GetID's answer for an unknown name.
  enum class AttackStateID { Attack01 = 1, Attack02, Attack03, Attack04, Attack05, Attack06 };
  enum class UseItemID { HP = 1, Fear = 2 };

  // Converts between names of attack states and the numbers of AttackStateID.
  struct AttackStates {
    // 0 for an unknown name.
    static constexpr int32_t GetID(Name state) {
      // Index 2 holds "Attack03", which gives 3. The comparison is exact, so "attack03" and
      // "Attack3" both give 0.
      for (size_t i = 0; i < kNames.size(); ++i) {
        if (kNames[i] == state) return static_cast<int32_t>(i) + 1;
      }
      return 0;
    }
    // Empty for an unknown number.
    static constexpr Name GetName(int32_t id) {
      // The range is checked before the cast, as an id of 0 would otherwise turn into a huge
      // index. Id 6 reads index 5 and gives "Attack06"; 0 and 7 give an empty name, which GetID
      // turns back into 0.
      return id >= 1 && id <= static_cast<int32_t>(kNames.size()) ? kNames[static_cast<size_t>(id - 1)]
                                                                  : Name();
    }
    static constexpr bool IsAttackState(Name state) { return GetID(state) != 0; }

   private:
    // The order is the mapping, so append new names and raise the size with them. A size larger
    // than the number of names would leave empty entries, and GetID would then find a number for
    // an empty name.
    static constexpr std::array<Name, 6> kNames = {"Attack01", "Attack02", "Attack03",
                                                   "Attack04", "Attack05", "Attack06"};
  };
};

// One scale in two types; change both together. A float holds 100000 exactly, as it is below 2^24.
// An int32_t product with it fits only up to 21474 * 100000.
struct EDTConst {
  static constexpr int32_t SCOPE_INT = 100000;
  static constexpr float SCOPE_FLOAT = 100000.0f;
};

}  // namespace launcher
