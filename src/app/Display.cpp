/*
 * Draws the game to a window or an offscreen context, as the launch settings ask. The constructor
 * chooses the target and hooks two methods into the application: Follow takes window events before
 * a frame, and Show draws after it. Both hooks hold a plain pointer to this object, which is why
 * no frame may run after its destruction. With "view=1" alone there is no painter, but the panels
 * are still refreshed.
 */
#include "app/Display.h"

#include <cstdio>

#include "app/LaunchSettings.h"
#include "app/Waits.h"
#include "device/host/Host.h"
#include "engine/Application.h"
#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SurfacelessContext.h"
#include "engine/sound/SoundSystem.h"
#include "engine/ui/Panel.h"
#include "engine/window/Window.h"
#include "interface/toolkit/UIAutoFit.h"
#include "view/BattleView.h"

namespace app {
namespace {

constexpr engine::Vector2Int kSize{1280, 720};
constexpr std::chrono::seconds kBetweenPictures(2);

bool IsSet(const std::string& name) {
  return LaunchSettings::GetNumber(name, 0) != 0;
}

}  // namespace

std::unique_ptr<Display> Display::Open() {
  const std::string pictures = LaunchSettings::Get("pictures");
  if (pictures.empty() && !IsSet("screen") && !IsSet("view")) return nullptr;
  return std::unique_ptr<Display>(new Display(pictures));
}

Display::Display(std::filesystem::path pictures) : pictures_(std::move(pictures)) {
  if (IsSet("screen")) {
    engine::Window::SafeAreaFinder findSafeArea;
    // Without a host application the finder stays empty.
    if (device::Host::current) findSafeArea = &interface::UIAutoFit::FindSafeArea;
    window_ = engine::Window::Open("Client", kSize, std::move(findSafeArea));
  }
  LaunchSettings::hasWindow = window_ != nullptr;
  // The window can be null although "screen" is set. Drawing then goes to an offscreen context of
  // the same size, which also serves "pictures" alone.
  if (!window_ && (IsSet("screen") || !pictures_.empty()))
    hidden_ = std::make_unique<engine::draw::SurfacelessContext>(kSize);
  if (window_) painter_ = std::make_unique<engine::draw::Painter>(*window_);
  if (hidden_) painter_ = std::make_unique<engine::draw::Painter>(*hidden_);
  auto& program = engine::Service<engine::Application>();
  program.BeforeFrame([this] { Follow(); });
  program.AfterFrame([this] { Show(); });
  battle::BattleView::Install();
  Waits::End("launcher");
}

Display::~Display() {
  battle::BattleView::Uninstall();
  engine::Service<engine::SoundSystem>().LoseOutput();
}

void Display::Follow() {
  Waits::OnFrame();
  if (!window_) return;
  window_->TakeEvents();
  // Updated in each frame, so scripts notice when the window is lost.
  LaunchSettings::hasWindow = !window_->IsLost();
  // Reports a closed window at once, so that the calling program need not wait for the end of the battle.
  if (window_->IsClosed() && !std::exchange(closed_, true)) std::puts("closed");
}

// Catches all errors: a failed drawing must not end the battle.
void Display::Show() {
  try {
    engine::ui::Panel::RefreshAll();
    if (!painter_ || !painter_->DrawFrame()) return;
    if (window_) {
      window_->Present();
    } else {
      SavePicture();
    }
    Waits::OnPicture();
  } catch (const std::exception& error) {
    engine::Log::Error("The frame cannot be drawn: {0}", error.what());
  }
}

void Display::SavePicture() {
  const auto now = engine::Service<engine::Clock>().Monotonic();
  // After a picture at 5.0 s, the next one is saved with the first frame drawn at 7.0 s or later.
  // The files are named 1.png, 2.png and so on.
  if (pictures_.empty() || now < nextPicture_) return;
  nextPicture_ = now + kBetweenPictures;
  painter_->SavePicture(pictures_ / engine::Format("{0}.png", ++saved_));
}

}  // namespace app
