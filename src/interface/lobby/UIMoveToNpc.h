// A button that sends this device's player to somebody; the scripts know the way.
#pragma once

#include "engine/Component.h"

namespace interface {

class UIMoveToNpc final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIMoveToNpc>& type);

  std::string npcName;
  std::string enableUIName;  // opens on arrival
  bool autoBindButton = true;

  // Once in this frame, however often it is asked for.
  void Run() { isDirty_ = true; }
  void RunImmediately();

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  bool isDirty_ = false;
};

}  // namespace interface
