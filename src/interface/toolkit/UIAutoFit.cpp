/*
 * Widens the interface on wide screens and moves the sides of the child "Frame" by the device's
 * insets. FitFrame loads the insets once into static fields that all components share, and Fit
 * turns them into four offsets for the widget. FindSafeArea doesn't use these fields and asks the
 * device anew on each call. A safe area's y counts from the bottom of the screen.
 */
#include "interface/toolkit/UIAutoFit.h"

#include <cmath>
#include <regex>

#include "VTPackSystem/ConfigLoader.h"
#include "core/JsonAccess.h"
#include "engine/Device.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "launcher/identity/AppData.h"

namespace interface {

using engine::Json;
using engine::Log;
using engine::Screen;
using engine::Service;

void UIAutoFit::Describe(engine::TypeBuilder<UIAutoFit>& type) {
  type.Base<engine::Component>();
  type.Methods<&UIAutoFit::FitFrame, &UIAutoFit::SetOrientation>();
}

// The next FitFrame reads the device again, but a component that was fitted before stays as it is,
// because its fitted_ isn't touched.
void UIAutoFit::Reset() {
  deviceModel.clear();
  frameConfig = {};
  initedFrameConfig = false;
}

void UIAutoFit::FitScale() {
  auto* const root = GetComponent<engine::ui::Root>();
  const engine::Rect& safe = Service<Screen>().safeArea;
  if (!root || root->manualHeight <= 0 || root->manualWidth <= 0 || !(safe.height > 0)) return;
  const auto width = static_cast<float>(root->manualWidth);
  const float design = width / static_cast<float>(root->manualHeight);
  const float aspect = safe.width / safe.height;
  // Only screens wider than the design change the width. For a design of 1280 x 720 and a safe
  // area of 2400 x 1100, the ratios are 1.778 and 2.182, so the width becomes 1570.9, rounded up
  // to 1571.
  if (design < aspect) root->manualWidth = static_cast<int32_t>(std::ceil(aspect / design * width));
}

void UIAutoFit::SetOrientation() {
  auto* const root = GetComponent<engine::ui::Root>();
  if (!root) return;
  const std::string& wanted = launcher::AppData::appDataInfo.orientation;
  const bool portrait = wanted == "Portrait";
  if (!portrait && wanted != "Landscape") return;
  if (!portrait) {
    root->manualHeight = 720;
    root->manualWidth = 1280;
  }
  auto& screen = Service<Screen>();
  screen.orientation =
      portrait ? engine::ScreenOrientation::Portrait : engine::ScreenOrientation::LandscapeLeft;
  screen.autorotateToPortrait = screen.autorotateToPortraitUpsideDown = portrait;
  screen.autorotateToLandscapeLeft = screen.autorotateToLandscapeRight = !portrait;
}

// ---- The device's insets

void UIAutoFit::InitFrameConfig() {
  deviceModel = Service<engine::Device>().GetModel();
  Log::Info("Got device model is: {0}", deviceModel);
  // The device's own answer comes before the table. If neither gives a row, frameConfig stays null
  // and Fit changes nothing; the search isn't repeated until Reset.
  frameConfig = ReadDevice();
  if (frameConfig.IsNull()) frameConfig = FindInTable();
  initedFrameConfig = true;
}

std::string UIAutoFit::ReadScreen() {
  const auto& screen = Service<Screen>();
  const engine::Rect& safe = screen.safeArea;
  const auto width = static_cast<float>(screen.width), height = static_cast<float>(screen.height);
  // The empty text makes AskDevice return nothing, which sends InitFrameConfig on to the table.
  if (safe.x <= 0 && safe.y <= 0 && safe.width >= width && safe.height >= height) return {};
  const auto pixels = [](float value) { return engine::TruncateTo<int32_t>(value); };
  // On a screen of 2400 x 1080 with a safe area at (100, 60) of 2200 x 1020, this gives left 100,
  // right 100, top 0 and bottom 60.
  return Json::Object({{"left", pixels(safe.x)},
                       {"right", pixels(width - safe.x - safe.width)},
                       {"top", pixels(height - safe.y - safe.height)},
                       {"bottom", pixels(safe.y)}})
      .Write();
}

std::optional<UIAutoFit::Insets> UIAutoFit::AskDevice() {
  if (!GetScreenSafeArea) return {};
  // GetScreenSafeArea can be replaced, so its reply may not be valid JSON. An exception is logged
  // and counts as no answer.
  try {
    const std::string reply = GetScreenSafeArea();
    Log::Info("Plugin getScreenSafeArea result: {0}", reply);
    if (reply.empty()) return {};
    const Json insets = Json::Parse(reply);
    const auto read = [&](const char* side) {
      return static_cast<float>(CommonExtern::GetInt(insets, side));
    };
    return Insets{read("left"), read("right"), read("top"), read("bottom")};
  } catch (const std::exception& error) {
    Log::Error(" use device screen area failed: \n{0}", error.what());
    return {};
  }
}

engine::Rect UIAutoFit::FindSafeArea(engine::Vector2Int size) {
  const auto width = static_cast<float>(size.x), height = static_cast<float>(size.y);
  const Insets insets = AskDevice().value_or(Insets{});
  const engine::Rect safe{insets.left, insets.bottom, width - insets.left - insets.right,
                          height - insets.bottom - insets.top};
  // Negative insets, or insets that leave no room, give the whole screen instead. With a width of
  // 1000, left 600 and right 500 would leave -100.
  const bool isPossible = safe.x >= 0 && safe.y >= 0 && safe.width > 0 && safe.height > 0;
  return isPossible ? safe : engine::Rect{0, 0, width, height};
}

Json UIAutoFit::ReadDevice() {
  const auto insets = AskDevice();
  if (!insets) return {};
  const auto& screen = Service<Screen>();
  const auto width = static_cast<float>(screen.width), height = static_cast<float>(screen.height);
  // Both sides get the larger inset, which keeps the frame centred. With left 100, right 0 and a
  // width of 2000, the offsets are 0.05 and -0.05; the right one is negative because that side
  // moves left.
  const float sides = std::max(insets->left, insets->right);
  return Json::Object({{LEFT_OFFSET, sides / width},
                       {RIGHT_OFFSET, -sides / width},
                       {TOP_OFFSET, -insets->top / height},
                       {BOTTOM_OFFSET, insets->bottom / height}});
}

Json UIAutoFit::FindInTable() {
  Log::Info("try to get frameFit config by device: {0}", deviceModel);
  const Json rows = VTPackSystem::ConfigLoader::Instance->LoadCSVFileInJson("uiFrameFit");
  if (!rows.IsArray()) return {};
  for (const Json& row : rows.Elements()) {
    const std::string pattern = CommonExtern::GetString(row, "matchRegex");
    try {
      // The pattern may match anywhere in the model's name, and the first matching row wins, so
      // narrow patterns belong above broad ones.
      if (!std::regex_search(deviceModel, std::regex(pattern))) continue;
    } catch (const std::regex_error& error) {
      Log::Warning("uiFrameFit: [{0}] is no regular expression: {1}", pattern, error.what());
      continue;
    }
    Log::Info("uiFrameFit matched!!!  and matched config is: {0}", row.Write());
    return row;
  }
  return {};
}

float UIAutoFit::GetOffset(const char* key) {
  const float value = CommonExtern::GetFloat(frameConfig, key);
  const auto mode = static_cast<FitMode>(CommonExtern::GetIntLoosely(frameConfig, "fitMode"));
  if (mode == FitMode::Relative) return value;
  const auto& screen = Service<Screen>();
  // One dp is one pixel at 160 dpi. At 480 dpi, 40 dp are 120 pixels, which on a screen 1200
  // pixels wide gives an offset of 0.1.
  const float density = mode == FitMode::AbsoluteDp ? screen.dpi / 160 : 1;
  // Divide by the width for all four sides: the table gives its top and bottom offsets relative to the width,
  // too.
  return value * density / static_cast<float>(screen.width);
}

void UIAutoFit::FitFrame() {
  if (!initedFrameConfig) InitFrameConfig();
  Fit();
}

void UIAutoFit::Fit() {
  // The exchange sets the mark even if a check below gives up, so a component gets a single
  // attempt.
  if (std::exchange(fitted_, true) || frameConfig.IsNull()) return;
  const auto* const other = GetComponent<engine::ui::SafeArea>();
  if (other && other->HoldsFrame()) return;
  const auto& screen = Service<Screen>();
  if (screen.width <= 0 || screen.height <= 0) return;
  const float aspect = static_cast<float>(screen.width) / static_cast<float>(screen.height);
  // With a minAspectRatio of 2, a screen of 1920 x 1080 (1.78) keeps its frame unchanged.
  if (CommonExtern::GetFloatLoosely(frameConfig, "minAspectRatio") > aspect) return;
  const engine::Transform* const frame = GetTransform().Find("Frame");
  auto* const widget = frame ? frame->GetComponent<engine::ui::Widget>() : nullptr;
  if (!widget || !widget->IsAnchored()) return;
  const float left = GetOffset(LEFT_OFFSET), right = GetOffset(RIGHT_OFFSET);
  const float top = GetOffset(TOP_OFFSET), bottom = GetOffset(BOTTOM_OFFSET);
  engine::ui::SafeArea::ShiftSides(*widget, {left, right, top, bottom});
}

}  // namespace interface
