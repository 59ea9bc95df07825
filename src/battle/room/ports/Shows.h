// Displays that a room starts: the cutscene, the victory camera, the entrance camera and the pointer on the
// map. None of them is simulated.
#pragma once

#include <functional>

#include "engine/scene/animation/CutscenePlayer.h"

namespace battle {

class Player;

// Marks an object that is active only while this device shows it: that of a camera, of the cutscene, or of an
// actor of the cutscene. See battle/room/InMatch.h for what stands on or below such objects.
class StageShow : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<StageShow>& type);
  // Creates everything on and below `stage` that only shows hide, so that it exists on all devices before one
  // of them plays a show. Shows nothing of it.
  static void CreateHidden(engine::SceneObject& stage);

  // Fighters below the object are only looked at.
  void OnCreated() override;
  // Hides the object when it is first enabled: all that stands on or below it was created by then. Scripts
  // may show it later.
  void OnEnabled() override;

 protected:
  virtual bool IsPlaying() const { return false; }

 private:
  friend class CutsceneRoot;
  void Create();
  bool wasHidden_ = false;
};

// Marks the object that the room shows while a configuration's cutscene plays.
class CutsceneRoot final : public StageShow {
 public:
  static void Describe(engine::TypeBuilder<CutsceneRoot>& type) { type.Base<StageShow>(); }
  // Marks and hides the child "CutsceneRoot" of the active configuration, or else the object of its first
  // active cutscene. Null without either. Also marks and hides the actors of the cutscene.
  static CutsceneRoot* Mark(engine::SceneObject& configuration);
  engine::Ref<engine::CutscenePlayer> cutscene;
};

class WinCamera : public StageShow {
 public:
  static void Describe(engine::TypeBuilder<WinCamera>& type);
  virtual void Play(std::function<void()> completed) = 0;

 protected:
  WinCamera() = default;
};

class MapPointer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<MapPointer>& type);
  virtual void Setup(Player* player) = 0;

 protected:
  MapPointer() = default;
};

// A camera moved by an animation clip.
class EntranceCamera : public StageShow {
 public:
  static void Describe(engine::TypeBuilder<EntranceCamera>& type);
  // Returns a number for `End`.
  virtual int32_t Play(const std::string& animation, std::function<void()> completed) = 0;
  // Ends that entrance, or drops it if it isn't shown yet. Doesn't call its `completed`.
  virtual void End(int32_t entrance) = 0;
  // Ends all entrances at once, and calls their `completed`.
  virtual void EndAll() = 0;

 protected:
  EntranceCamera() = default;
};

}  // namespace battle
