// A player in stealth grass: which grasses it stands in, whom it sees there, and how it looks while it hides.
// Grass and effects hide a player from the other side. A rider is hidden with its mount alone.
#pragma once

#include <memory>
#include <vector>

#include "engine/Ref.h"

namespace battle {

class CloakGrass;
class Player;

class PlayerStealth {
 public:
  explicit PlayerStealth(Player& player) : player_(player) {}

  // The grasses that the player stands in are part of the simulation.
  void OnEnterGrass(CloakGrass& grass);
  void OnExitGrass(CloakGrass& grass);
  void LeaveAllGrasses();
  int32_t GetGrassCount() const { return static_cast<int32_t>(enterGrasses_.size()); }
  bool IsOtherInMyGrass(int32_t otherID) const;
  // With `needOppoGrass`, also those of the locked opponent.
  std::vector<engine::Ref<CloakGrass>> GetCurCloakGrass(bool needOppoGrass) const;

  // Hidden players near enough for this player to see them. Each device finds them in its own frames, so
  // nothing simulated may ask. `AddEyesight` adds the volume in which they are seen.
  void AddEyesight();
  bool IsOtherInEyesight(int32_t otherID) const;
  void OtherPlayerInEyeSight(int32_t id);
  void OtherPlayerOutOfEyeSight(int32_t id);

  // How the player is shown, which differs between devices.
  static float CloakAlpha();  // opacity with which players on the same side see a hidden player
  void StartCloak();
  void StartCloak(float targetAlpha);
  // Shows the player as grass and effects have it now.
  void Refresh();
  void OnCloakBeFound();
  void OnReCloak();
  // While `ignored` is true, cloaks don't change how the player looks.
  void IgnoreCloaks(bool ignored);
  // Shows a cloaked player as long as nothing starts a cloak again.
  void EndCloak();
  // Whether this device hides the player from its own player.
  bool IsHiddenOnScreen() const;
  // Whether this device doesn't draw the player at all. False for a hidden player whom the own team has
  // found.
  bool IsInvisible() const;
  // Call when a weapon was added or shown, or a rider got on. Hides them as well while the player is hidden
  // by grass or an effect.
  void OnChangeWeapon();

 private:
  bool IgnoresCloaks() const;
  // Returns the mount's stealth while the player rides, else this.
  const PlayerStealth& GetShown() const;

  Player& player_;
  std::vector<engine::Ref<CloakGrass>> enterGrasses_;
  std::vector<int32_t> eyesightCharacters_;
  float curCloakAlpha_ = 1;  // opacity with which the player is shown
  bool ignoresCloaks_ = false;
  std::shared_ptr<void> occOp_;
};

}  // namespace battle
