#include "app/Ports.h"

#include "app/BattleConnection.h"
#include "app/LaunchSettings.h"
#include "battle/room/Room.h"
#include "engine/Application.h"
#include "engine/Service.h"
#include "launcher/BattleServices.h"
#include "launcher/GameManager.h"
#include "launcher/identity/Const.h"
#include "lockstep/loop/LockstepManager.h"
#include "view/View.h"

namespace app {

using battle::LockstepManager;

namespace {

class Battles final : public launcher::BattleServices {
 public:
  // A battle is recorded, and its states are written down, when whoever started the program asks for it.
  void InitLockstep() override {
    engine::Service<engine::Application>().SetTargetFrameRate(
        LaunchSettings::GetNumber("fps", Const::GameFrameRate));
    auto& loop = Vantorel::GameManager::Instance->GetSceneObject().AddComponent<LockstepManager>();
    loop.saveInputsToLog = loop.dumpObjs = LaunchSettings::GetNumber("record", 0) != 0;
    // Takes more time than the battle itself.
    loop.dumpRndDetails = LaunchSettings::GetNumber("draws", 0) != 0;
    loop.isReplay = LaunchSettings::GetNumber("replay", 0) != 0;
    loop.InitLockstep();
    if (auto* const connections = loop.GetComponent<net::PomeloClientManager>()) ConnectBattles(*connections);
  }
  void UpdateEffects() override { battle::View::UpdateEffects(); }
  void UpdateCamera(bool testScene) override { battle::View::UpdateCamera(testScene); }
  bool HasRoom() const override { return static_cast<bool>(battle::Room::current); }
};

}  // namespace

void FillPorts() {
  static Battles battles;
  launcher::BattleServices::current = &battles;
}

}  // namespace app
