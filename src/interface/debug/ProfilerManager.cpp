#include "interface/debug/ProfilerManager.h"

#include <malloc.h>
#include <sys/resource.h>

#include <algorithm>

#include "engine/As.h"
#include "engine/Instantiate.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "engine/ui/Root.h"

namespace interface {

using engine::ui::Label;

namespace {

constexpr double kSecondsBetween = 0.5;  // seconds between two updates, as measuring memory is slow

// Memory of the C heap, in bytes.
struct Memory {
  size_t used;      // allocated, without large blocks that the system maps one by one
  size_t total;     // allocated, including large blocks that the system maps one by one
  size_t reserved;  // taken from the system
  size_t unused;    // part of `reserved` that isn't allocated
};

Memory MeasureMemory() {
#ifdef __BIONIC__
  const auto heap = mallinfo();
#else
  const auto heap = mallinfo2();
#endif
  return {heap.uordblks, heap.uordblks + heap.hblkhd, heap.arena + heap.hblkhd, heap.fordblks};
}

// Highest memory use since the program's start, in bytes.
int64_t GetMostMemory() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return int64_t{1024} * usage.ru_maxrss;
}

double GetScriptMemory() {
  engine::LuaState* const scripts = engine::LuaState::current;
  return scripts ? scripts->DoString("return collectgarbage('count')", "memory").at(0).ToDouble() * 1024 : 0;
}

// Creates a label for the titles, with the font of any other label. Returns null if there is no other label.
Label* MakeTitles() {
  const std::vector<Label*> labels = engine::Service<engine::World>().FindComponents<Label>();
  const auto other = std::ranges::find_if(
      labels, [](const Label* label) { return label->GetFont() || label->GetBitmapFont(); });
  auto* const root =
      other == labels.end() ? nullptr : (*other)->GetSceneObject().GetComponentInParent<engine::ui::Root>();
  if (!root) return nullptr;
  engine::SceneObject& object =
      engine::Service<engine::World>().CreateObject("Profiler", &root->GetTransform());
  object.SetLayer((*other)->GetSceneObject().GetLayer());
  const auto& screen = engine::Service<engine::Screen>();
  const auto height = static_cast<float>(root->GetActiveHeight());
  const float width =
      height * static_cast<float>(screen.width) / static_cast<float>(std::max(screen.height, 1));
  object.GetTransform().SetLocalPosition({-width / 2, height / 2, 0});
  Label& titles = object.AddComponent<Label>();
  titles.SetFont((*other)->GetFont());
  titles.SetBitmapFont((*other)->GetBitmapFont());
  constexpr int32_t kInFront = 1000;
  titles.SetDepth(kInFront);
  return &titles;
}

}  // namespace

void ProfilerManager::Describe(engine::TypeBuilder<ProfilerManager>& type) {
  type.Base<Component>().StaticMethods<&LogCurrentMemory>();
}

void ProfilerManager::LogCurrentMemory() {
  const Memory memory = MeasureMemory();
  engine::Log::Info("[Profiler] current Memory [Total: {0}MB]  [Used: {1}MB]", memory.reserved / OneMegaBytes,
                    memory.total / OneMegaBytes);
}

void ProfilerManager::MakeRows(Label& titles) {
  titles.SetPivot(Label::Pivot::TopLeft);
  titles.SetOverflow(Label::Overflow::ResizeFreely);
  titles.SetText(
      "[b]Profiler Information[/b]\nSupported:\nEnabled:\nEnable Binary Log:\nArea Count:\nMax Used Memory:\n"
      "Used Script Heap Size:\nScript Heap Size:\nUsed Heap Size:\nTotal Allocated Memory:\n"
      "Total Reserved Memory:\nTotal Unused Reserved Memory:");
  engine::SceneObject& beside =
      engine::Service<engine::World>().CreateObject("Values", &titles.GetTransform());
  beside.SetLayer(titles.GetSceneObject().GetLayer());
  beside.GetTransform().SetLocalPosition({TitleWidth, 0, 0});
  values_ = engine::As<Label>(&engine::CopyComponent(titles, beside));
}

void ProfilerManager::OnDestroyed() {
  if (made_) engine::Service<engine::World>().Destroy(made_->GetSceneObject());
}

void ProfilerManager::OnFrame() {
  const double now = engine::Service<engine::World>().GetTime().realNow;
  if (now < nextTime_) return;
  nextTime_ = now + kSecondsBetween;
  if (!values_) {
    Label* titles = GetComponent<Label>();
    if (!titles) made_ = titles = MakeTitles();
    if (!titles) return;
    MakeRows(*titles);
  }
  const Memory memory = MeasureMemory();
  // The first four rows belong to a profiler that this engine doesn't have, so their values are constant. The
  // scripts' memory fills two rows, for used and for reserved memory, as both are equal.
  std::string text = engine::Format("\nFalse\nFalse\nFalse\n0\n{0}", GetMostMemory());
  const double scripts = GetScriptMemory();
  for (const double bytes :
       {scripts, scripts, static_cast<double>(memory.used), static_cast<double>(memory.total),
        static_cast<double>(memory.reserved), static_cast<double>(memory.unused)})
    text += engine::Format("\n{0:F3} MB", bytes / OneMegaBytes);
  values_->SetText(text);
}

}  // namespace interface
