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
// `touches` were not handled by a frame yet; `seen` were, and the next picture shows the result.
std::vector<Clock::time_point> touches, seen;

void Tell(const std::string& name, Clock::time_point since) {
  std::printf("wait %s %.1f\n", name.c_str(),
              std::chrono::duration<double, std::milli>(Clock::now() - since).count());
}

}  // namespace

void Waits::Begin() {
  begin = Clock::now();
}

void Waits::End(const std::string& name) {
  // Without a visible display no picture may ever come, so a name is stored only once.
  if (std::ranges::find(ended, name) == ended.end()) ended.push_back(name);
}

void Waits::OnTouch() {
  touches.push_back(Clock::now());
}

void Waits::OnFrame() {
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
