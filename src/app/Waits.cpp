#include "app/Waits.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <utility>
#include <vector>

namespace app {
namespace {

using Clock = std::chrono::steady_clock;

Clock::time_point begin = Clock::now();
std::vector<std::string> ended;
// Times of simulated touches. Those in `touches` wait for the next frame. Those in `seen` were handled by a
// frame whose picture is not drawn yet.
std::vector<Clock::time_point> touches, seen;
bool hasDisplay = false;

void Tell(const std::string& name, Clock::time_point since) {
  std::printf("wait %s %.1f\n", name.c_str(),
              std::chrono::duration<double, std::milli>(Clock::now() - since).count());
}

}  // namespace

void Waits::Begin() {
  begin = Clock::now();
}

void Waits::End(const std::string& name) {
  // Store each name only once: only `OnPicture` empties the list, and without a display it isn't called.
  if (std::ranges::find(ended, name) == ended.end()) ended.push_back(name);
}

void Waits::OnTouch() {
  // Without a display nothing would empty the list.
  if (hasDisplay) touches.push_back(Clock::now());
}

void Waits::OnFrame() {
  hasDisplay = true;
  seen.insert(seen.end(), touches.begin(), touches.end());
  touches.clear();
}

void Waits::OnPicture() {
  for (const Clock::time_point touch : std::exchange(seen, {})) Tell("touch", touch);
  if (ended.empty()) return;
  for (const std::string& name : std::exchange(ended, {})) Tell(name, begin);
  Begin();
}

}  // namespace app
