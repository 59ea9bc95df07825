// A button that sends this device's player to an NPC. Scripts find the way.
#pragma once

#include "engine/Component.h"

namespace interface {

class UIMoveToNpc final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIMoveToNpc>& type);

  std::string npcName;
  std::string enableUIName;  // interface to open on arrival
  bool autoBindButton = true;

  // Calls `RunImmediately` at the end of the frame, only once however often this was called.
  void Run() { isDirty_ = true; }
  void RunImmediately();

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  bool isDirty_ = false;
};

}  // namespace interface
