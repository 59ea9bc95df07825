/*
 * Describes animation clips and their events to the type registry, finds the events that a step of
 * play passes, and holds the decoded curves. Events are plain data that can be collected without
 * touching the curves. The curves come either from the `curves` asset, decoded by the first
 * GetCurves, or from SetCurves, and both ways end in `keys_`.
 */
#include "engine/scene/animation/AnimationClip.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"

namespace engine {

void AnimationEvent::Describe(TypeBuilder<AnimationEvent>& type) {
  using Self = AnimationEvent;
  type.In("Engine").Constructor([] { return Self{}; });
  type.Fields<&Self::functionName, &Self::stringParameter, &Self::time>();
  type.Properties<&Self::functionName, &Self::stringParameter, &Self::time>();
}

void AnimationClip::Describe(TypeBuilder<AnimationClip>& type) {
  using Self = AnimationClip;
  AddTypes<WrapMode, AnimationEvent, TextAsset>();
  type.In("Engine").Base<Object>();
  type.Fields<&Self::name, &Self::length, &Self::frameRate, &Self::isLooping, &Self::wrapMode, &Self::legacy,
              &Self::events, &Self::curves>();
  type.Properties<&Self::name, &Self::wrapMode, &Self::events>().Methods<&Self::AddEvent>();
  // Read-only, as the simulation reads them and all objects share the clip.
  type.Property("length", [](Self& self) { return self.length; });
  type.Property("frameRate", [](Self& self) { return self.frameRate; });
  type.Property("isLooping", [](Self& self) { return self.isLooping; });
}

void AnimationClip::CollectEvents(double from, double to, bool loops,
                                  std::vector<AnimationEvent>& found) const {
  // Written as a negation so that a time that is not a number also returns here. Play that stands
  // still or runs backwards sends nothing.
  if (events.empty() || !(to > from)) return;
  const bool rounds = loops && length > 0;
  const double first = rounds ? std::floor(from / length) : 0;
  const double last = rounds ? std::floor(to / length) : 0;
  // After a long pause only the last two rounds of a looping clip send events.
  for (double round = std::max(first, last - 1); round <= last; ++round) {
    for (const AnimationEvent& event : events) {
      const double time = event.time + round * length;
      // An event at time 0 belongs to the first step, which begins at 0.
      if ((time > from || (from == 0 && time == 0)) && time <= to) found.push_back(event);
    }
  }
}

const ClipCurves& AnimationClip::GetCurves() const {
  if (!keys_) {
    // Set before decoding, so damaged curves leave an empty object behind and are neither decoded
    // nor logged again at the next call.
    keys_ = std::make_unique<ClipCurves>();
    try {
      if (curves) *keys_ = ReadCurves(curves->GetText());
    } catch (const std::exception& error) {
      Log::Error("The animation {0} cannot be shown: {1}", name, error.what());
    }
  }
  return *keys_;
}

void AnimationClip::SetCurves(ClipCurves made) {
  // Throws before `keys_` changes, so a refused set leaves the old curves in place. After a
  // successful set, references from earlier GetCurves calls are no longer valid.
  made.Check();
  keys_ = std::make_unique<ClipCurves>(std::move(made));
}

}  // namespace engine
