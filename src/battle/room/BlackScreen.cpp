#include "battle/room/BlackScreen.h"

#include <utility>
#include <vector>

#include "core/HeldSwitch.h"
#include "engine/Guard.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {
namespace {

using script_slots::LuaFunctionHelper;

struct Screen {
  core::HeldSwitch light{[this](bool on) {
    if (on) Show();
  }};
  bool isDark = false;
  std::vector<engine::Delegate<void()>> steps;  // waiting until the screen is dark

  void Show() {
    isDark = false;
    steps.clear();
    LuaFunctionHelper::ShowScreen();
  }
  void OnDark() {
    // If every `hold` was released before the screen got dark, brighten it now: nothing else would.
    if (light.IsOn()) return LuaFunctionHelper::ShowScreen();
    isDark = true;
    RunSteps();
  }
  void RunSteps() {
    for (const auto& step : std::exchange(steps, {})) engine::Guard("The black screen", [&] { step(); });
  }
};

}  // namespace

void BlackScreen::Cover(std::shared_ptr<void>& hold, engine::Delegate<void()> step) {
  static Screen screen;
  hold = screen.light.Hold();
  screen.steps.push_back(std::move(step));
  if (screen.isDark) return screen.RunSteps();
  // Ask scripts each time: if they have cancelled an earlier darkening, they never report its end.
  LuaFunctionHelper::CoverScreen([] { screen.OnDark(); });
}

}  // namespace battle
