// Runs the whole client with the sample's content, without waiting between frames as long as on a phone.
#pragma once

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

#include "app/GameStart.h"
#include "engine/Application.h"
#include "engine/Clock.h"
#include "engine/Preferences.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "launcher/publish/Publish.h"
#include "packer/Packer.h"
#include "tests/app/TestSettings.h"
#include "tests/support/TestFolder.h"

namespace app {

class SampleProgram {
 public:
  SampleProgram() { std::filesystem::copy("sample", GetSource(), std::filesystem::copy_options::recursive); }

  // Replaces `from`, which the file must contain, by `to`.
  void Change(const std::string& file, std::string_view from, std::string_view to) const {
    std::string text = engine::ReadFile(GetSource() / file);
    engine::WriteFile(GetSource() / file, text.replace(text.find(from), from.size(), to));
  }

  // Calls `check` after each frame. Returns false if the program hasn't ended after `most` frames, 20 of
  // which are a second.
  bool Run(std::vector<std::string> settings, int32_t most, const std::function<void()>& check = {}) const {
    const packer::Findings found = packer::PackFolder(GetSource(), folder.path / "packed");
    if (!found.errors.empty()) throw std::runtime_error(found.errors.front());
    launcher::ShipWhole(folder.path / "packed", folder.path / "shipped");
    settings.insert(settings.begin(), {"fps=20", "length=40", "data=" + (folder.path / "data").string()});
    const TestSettings launch(settings);
    engine::SteppedClock clock;
    const engine::ServiceStandIn<engine::Clock> fast(clock);
    const engine::ServiceStandIn<engine::Preferences> kept(preferences);
    engine::Application program;
    const engine::ServiceStandIn<engine::Application> own(program);
    int32_t frames = 0;
    program.AfterFrame([&] {
      // Files load in the background, which needs real time.
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      engine::ui::Panel::RefreshAll();
      if (check) check();
      if (++frames == most) program.Quit();
    });
    program.Run([&](engine::World&) { StartGame(folder.path / "shipped"); });
    return frames < most;
  }

  // Whether a label with this text is on the screen.
  static bool Shows(std::string_view text) {
    const engine::SceneObject* const gui = engine::Service<engine::World>().Find("GUI");
    if (!gui) return false;
    const auto labels = gui->GetComponentsInChildren<engine::ui::Label>();
    return std::ranges::any_of(labels, [&](const auto* label) { return label->GetText() == text; });
  }

  // The copy of the sample that is played.
  std::filesystem::path GetSource() const { return folder.path / "source"; }

  TestFolder folder;
  mutable engine::Preferences preferences{folder.path / "preferences"};
};

}  // namespace app
