// A button that lets this device's player walk to an NPC. Scripts find the way.
#pragma once

#include "engine/Component.h"

namespace interface {

class UIMoveToNpc final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIMoveToNpc>& type);

  std::string npcName;
  std::string enableUIName;  // name of the interface that opens when the player arrives
  bool autoBindButton = true;

  // Calls `RunImmediately` at the end of the frame. Several calls in one frame count as one.
  void Run() { isDirty_ = true; }
  void RunImmediately();

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  bool isDirty_ = false;
};

}  // namespace interface
