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

  // Runs once at the end of the frame, however often it was called.
  void Run() { isDirty_ = true; }
  void RunImmediately();

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  bool isDirty_ = false;
};

}  // namespace interface
