/*
 * Lets a fixed set of children stand for a longer list by moving them around the visible part of a
 * scroll view. A child's position tells which item it has: `RealIndexAt` divides it by `itemSize`.
 * Sorting caches scroll view and children, then places and fills them. From `OnStarted` on, each
 * move of the panel's clip area calls `WrapContent`, which moves children by whole list lengths,
 * fills those it moved and culls distant ones. `wrapping_` is set meanwhile, so that calls from
 * `onInitializeItem` can't start a second pass; a focus request made then waits in `wantedFocus_`.
 */
#include "interface/lists/UIWrapContentPlus.h"

#include "engine/Service.h"
#include "engine/base/Convert.h"
#include "engine/base/Scoped.h"
#include "engine/ui/SpaceMap.h"
#include "engine/ui/input/Pointers.h"
#include "engine/ui/layout/Layout.h"

namespace interface {

using engine::Vector3;
using engine::ui::Layout;
using engine::ui::ScrollView;

namespace {

constexpr float kRefreshItemSize = 170;

// Shrinks items in steps towards the ends of the list. With `extents` 500, a distance of 50 gives
// 1, a distance of 150 (0.3) gives 0.85 and a distance of 350 (0.7) gives 0.7.
float ScaleAt(float distance, float extents) {
  const float part = std::abs(distance) / std::abs(extents);
  return part > 0.6f ? 0.7f : part > 0.2f ? 0.85f : 1;
}

void SetScale(engine::Transform& item, float scale) {
  item.SetLocalScale({scale, scale, scale});
}

}  // namespace

void UIWrapContentPlus::Describe(engine::TypeBuilder<UIWrapContentPlus>& type) {
  using Self = UIWrapContentPlus;
  type.Base<engine::Component>();
  type.Fields<&Self::itemSize, &Self::cullContent, &Self::minIndex, &Self::maxIndex,
              &Self::childStartIndex>();
  type.Properties<&Self::itemSize, &Self::cullContent, &Self::minIndex, &Self::maxIndex,
                  &Self::childStartIndex, &Self::onInitializeItem>();
  type.Methods<&Self::SortBasedOnScrollMovement, &Self::SortAlphabetically, &Self::FocusByRealIndex,
               &Self::WrapContent>();
  type.StaticMethods<&Self::Refresh>();
}

// ---- Parts of the list

bool UIWrapContentPlus::CacheScrollView() {
  // `Refresh` is static and finds its list through this reference, so the list sorted last
  // receives the call.
  lastSorted = this;
  mPanel_ = GetSceneObject().GetComponentInParent<engine::ui::Panel>(true);
  mScroll_ = mPanel_ ? mPanel_->GetComponent<ScrollView>() : nullptr;
  if (!mScroll_ || mScroll_->movement == ScrollView::Movement::Unrestricted) return false;
  mHorizontal_ = mScroll_->movement == ScrollView::Movement::Horizontal;
  return true;
}

void UIWrapContentPlus::CacheChildren(void (*sort)(std::vector<Transform*>&)) {
  const auto children = GetTransform().GetChildren();
  // The limit keeps the range valid if there are fewer children than are to be skipped. With 6
  // children and `childStartIndex` 2, `first` is 3 and the list gets children 3 to 5.
  const size_t first = std::min(children.size(), static_cast<size_t>(std::max(0, childStartIndex)) + 1);
  std::vector<Transform*> sorted(children.begin() + static_cast<ptrdiff_t>(first), children.end());
  sort(sorted);
  mChildren_.clear();
  for (Transform* const child : sorted) mChildren_.push_back({child});
}

void UIWrapContentPlus::SortBasedOnScrollMovement(int32_t firstIndex) {
  // Stored before anything can fail, because `OnStarted` reads it: a value other than 0 tells it
  // that a start was already chosen, and it doesn't sort again from 0.
  initFocusIndex_ = firstIndex;
  if (!CacheScrollView()) return;
  CacheChildren(mHorizontal_ ? &Layout::SortHorizontal : &Layout::SortVertical);
  ResetChildPositions(firstIndex);
}

void UIWrapContentPlus::SortAlphabetically() {
  if (!CacheScrollView()) return;
  CacheChildren(&Layout::SortByName);
  ResetChildPositions(0);
}

void UIWrapContentPlus::OnStarted() {
  if (initFocusIndex_ == 0) SortBasedOnScrollMovement(0);
  WrapContent();
  if (mScroll_ && mPanel_) {
    mPanel_->onClipMove =
        engine::Delegate<void(engine::ui::Panel&)>(this, [this](engine::ui::Panel&) { WrapContent(); });
  }
  // Cleared only after the `WrapContent` above, which on this first run also fills children that
  // needn't move.
  mFirstTime_ = false;
}

// ---- Positions and indices

float UIWrapContentPlus::PlaceOf(const Transform& item) const {
  const Vector3 place = item.GetLocalPosition();
  return mHorizontal_ ? place.x : place.y;
}

void UIWrapContentPlus::SetPlace(Transform& item, float place) const {
  Vector3 position = item.GetLocalPosition();
  (mHorizontal_ ? position.x : position.y) = place;
  item.SetLocalPosition(position);
}

// Returns the index of the item at `place`. In vertical lists positions go down from 0, so the sign changes.
int32_t UIWrapContentPlus::RealIndexAt(float place) const {
  // Rounds to the nearest item, so small offsets do no harm. In a vertical list with `itemSize`
  // 100, place -298 gives -2.98, rounded to -3, and thus index 3. Callers must rule out an
  // `itemSize` of 0 beforehand, as `HasItem` and `UpdateItem` do.
  const float index = std::rint(place / static_cast<float>(itemSize));
  return engine::TruncateTo<int32_t>(mHorizontal_ ? index : -index);
}

void UIWrapContentPlus::ResetChildPositions(int32_t firstIndex) {
  {
    const engine::Scoped wrapping(wrapping_, true);
    for (size_t i = 0; i < mChildren_.size(); ++i) {
      Transform* const child = mChildren_[i].transform.Get();
      if (!child) continue;
      const int32_t index = firstIndex + static_cast<int32_t>(i);
      const float place = static_cast<float>(itemSize) * static_cast<float>(index);
      child->SetLocalPosition(mHorizontal_ ? Vector3{place, 0, 0} : Vector3{0, -place, 0});
      UpdateItem(i, index);
    }
  }
  // Must come after the block above has released `wrapping_`. While that is set,
  // `FocusByRealIndex` would just store the request again.
  FocusAsWanted();
}

void UIWrapContentPlus::UpdateItem(size_t child, int32_t wrapIndex) {
  // Holds its own reference, not one into `mChildren_`: `onInitializeItem` may sort the list,
  // which rebuilds that vector, or destroy the item.
  const engine::Ref<Transform> item = mChildren_[child].transform;
  if (itemSize == 0 || !item) return;
  engine::SceneObject& object = item->GetSceneObject();
  // Show the child first: `onInitializeItem` may have hidden it for its last item.
  object.SetActive(true);
  if (onInitializeItem) onInitializeItem(&object, wrapIndex, RealIndexAt(PlaceOf(*item)));
  if (!item) return;
  // `onInitializeItem` may have sorted the list anew.
  if (child < mChildren_.size() && mChildren_[child].transform == item)
    mChildren_[child].isHidden = !object.IsActiveSelf();
  // Comes after `isHidden` is recorded, so that a child without an item doesn't pass for one
  // hidden by `onInitializeItem`. With limits 0 to 4 and 8 children numbered from 0, the last
  // three are hidden here.
  if (!HasItem(*item)) object.SetActive(false);
}

UIWrapContentPlus::View UIWrapContentPlus::GetView() const {
  const auto [low, high] = mPanel_->GetClipRectangle();
  // Converts the clip corners to the list's local space, where the children's positions can be
  // compared with them directly.
  const engine::Matrix map = engine::ui::MapSpace(mPanel_->GetTransform(), GetTransform());
  return {map.Point({low.x, low.y, 0}), map.Point({high.x, high.y, 0})};
}

// ---- Moving children around

void UIWrapContentPlus::WrapContent() {
  // `wrapping_` stops a nested run when filling a child leads back here. An `itemSize` of 0 would
  // make `RealIndexAt` divide by zero.
  if (!mPanel_ || !mScroll_ || itemSize <= 0 || mChildren_.empty() || wrapping_) return;
  {
    const engine::Scoped wrapping(wrapping_, true);
    MoveAndFillChildren();
  }
  FocusAsWanted();
}

void UIWrapContentPlus::MoveAndFillChildren() {
  const View view = GetView();
  const float middle = mHorizontal_ ? view.Center().x : view.Center().y;
  // Half the length of all children together. With 8 children of size 100 it is 400: a child 450
  // before the middle is moved by 800 and ends up 350 behind it.
  const float extents = static_cast<float>(itemSize) * static_cast<float>(mChildren_.size()) * 0.5f;
  bool isAtEnd = false;

  // Scripts may have shown children again that `onInitializeItem` had hidden.
  for (Child& child : mChildren_)
    child.isHidden = child.isHidden && child.transform && !child.transform->GetSceneObject().IsActiveSelf();
  for (size_t i = 0; i < mChildren_.size(); ++i) {
    // Filling a child may destroy it or rebuild `mChildren_`. Hence the separate reference, the
    // second check before scaling and the loop condition that reads the size anew each time.
    const engine::Ref<Transform> child = mChildren_[i].transform;
    if (!child) continue;
    float distance = PlaceOf(*child) - middle;
    bool moved = false;
    // Repeat: after a fast scroll the child may be several list lengths away from the view.
    while (std::abs(distance) > extents) {
      const float from = PlaceOf(*child), place = from + (distance < 0 ? 2 : -2) * extents;
      distance = place - middle;
      // A child that has no item to take at the other end shows that the list's end is near.
      if (!IsInRange(RealIndexAt(place))) isAtEnd = true;
      // The child then stays where it is. `place == from` occurs when a position is so large that
      // the step is lost in float rounding; without this test the loop wouldn't end.
      if (!IsInRange(RealIndexAt(place)) || place == from || IsOnlyShown(mChildren_[i])) break;
      SetPlace(*child, place);
      moved = true;
    }
    if (moved || (mFirstTime_ && std::abs(distance) <= extents)) UpdateItem(i, static_cast<int32_t>(i));
    if (child && mHorizontal_) SetScale(*child, ScaleAt(distance, extents));
  }
  // A list without limits ends where `onInitializeItem` hides children.
  if (minIndex == maxIndex) {
    isAtEnd = std::ranges::any_of(mChildren_, &Child::isHidden);
  } else if (HasAllItems()) {
    // With enough children for all items, this holds wherever the view is: the end is already
    // among the children, whether or not one of them tried to move past it.
    isAtEnd = true;
  }
  // Passes a copy of the entry, so that `Cull` doesn't depend on the vector if a script reacts to
  // `SetActive` by sorting the list.
  for (size_t i = 0; cullContent && i < mChildren_.size(); ++i) Cull(Child(mChildren_[i]), view, isAtEnd);
  // Away from the ends the scroll view mustn't hold its content back: it measures the children
  // shown now, although more items follow them.
  if (mScroll_) mScroll_->restrictWithinPanel = isAtEnd;
}

void UIWrapContentPlus::Cull(const Child& child, const View& view, bool isAtEnd) const {
  if (!child.transform) return;
  engine::SceneObject& object = child.transform->GetSceneObject();
  // A pressed child is left as it is, even if it has been dragged out of the view.
  if (engine::Service<engine::ui::Pointers>().IsPressed(object)) return;
  const float low = mHorizontal_ ? view.low.x : view.low.y, high = mHorizontal_ ? view.high.x : view.high.y;
  const auto size = static_cast<float>(itemSize);
  const float place = PlaceOf(*child.transform);
  // Allows one item of margin on both sides, as positions don't tell how far an item reaches. With
  // `itemSize` 100 and a view from 0 to 500, places between -100 and 600 count as near.
  const bool isNear = place > low - size && place < high + size;
  object.SetActive((isNear || isAtEnd) && !child.isHidden && HasItem(*child.transform));
}

// Whether a list without limits shows only this child. It must stay where it is: the scroll view measures
// shown children, and would not find the way back without any.
bool UIWrapContentPlus::IsOnlyShown(const Child& child) const {
  // With 5 children of which 4 are hidden, the fifth is held in place. A list that has just one
  // child is not held, because `hidden` is 0 there.
  const size_t hidden = static_cast<size_t>(std::ranges::count(mChildren_, true, &Child::isHidden));
  return minIndex == maxIndex && !child.isHidden && hidden > 0 && hidden + 1 == mChildren_.size();
}

// Whether the children have all items of a list with limits.
bool UIWrapContentPlus::HasAllItems() const {
  const auto count = std::ranges::count_if(
      mChildren_, [&](const Child& child) { return child.transform && HasItem(*child.transform); });
  // Limits 0 to 4 mean five items, so the count must exceed 4. The difference is taken in 64 bits
  // because it can overflow 32 bits for widely spaced limits.
  return count > int64_t{maxIndex} - minIndex;
}

bool UIWrapContentPlus::IsInRange(int32_t realIndex) const {
  // Equal limits let every index pass, so they can't describe a list with a single item.
  return minIndex == maxIndex || (realIndex >= minIndex && realIndex <= maxIndex);
}

void UIWrapContentPlus::FocusByRealIndex(int32_t focusRealIndex) {
  if (!mPanel_ || !mScroll_ || mChildren_.empty()) return;
  if (wrapping_) {
    wantedFocus_ = focusRealIndex;
    return;
  }
  // Remember the index. `OnStarted` would otherwise sort the list and show its start.
  if (mFirstTime_) initFocusIndex_ = focusRealIndex;
  {
    const engine::Scoped wrapping(wrapping_, true);
    ShowFrom(focusRealIndex);
  }
  // Drops a request that `onInitializeItem` made for this same index during `ShowFrom`; otherwise
  // the children would be filled again for nothing. A request for another index stays, and the
  // `WrapContent` below may run it.
  if (wantedFocus_ == focusRealIndex) wantedFocus_.reset();
  WrapContent();
}

// `onInitializeItem` may call `FocusByRealIndex` while children are being filled. Runs that call afterwards.
// Runs only one such call, as each may cause another.
void UIWrapContentPlus::FocusAsWanted() {
  if (!wantedFocus_ || focusingAsWanted_) return;
  const engine::Scoped focusing(focusingAsWanted_, true);
  // Empties `wantedFocus_` before the call, so that a request made during it can be stored. That
  // one waits for a later sort or `WrapContent`, since `focusingAsWanted_` is still set when the
  // inner one ends.
  FocusByRealIndex(*std::exchange(wantedFocus_, std::nullopt));
}

// Fills the list from `firstIndex` on. Moves the view before the children: its position decides which of them
// are moved to the other end or hidden.
void UIWrapContentPlus::ShowFrom(int32_t firstIndex) {
  const auto count = static_cast<int32_t>(mChildren_.size());
  const auto place = [&](int32_t i, int32_t index) {
    Transform* const child = mChildren_[static_cast<size_t>(i)].transform.Get();
    if (!child) return;
    const float at = static_cast<float>(itemSize) * static_cast<float>(index);
    child->SetLocalPosition(mHorizontal_ ? Vector3{at, 0, 0} : Vector3{0, -at, 0});
  };
  for (int32_t i = 0; i < count; ++i) {
    Transform* const child = mChildren_[static_cast<size_t>(i)].transform.Get();
    if (!child) continue;
    if (mHorizontal_) SetScale(*child, 1);
    // Shows all children, even those without an item, because the bounds taken below cover shown
    // ones.
    child->GetSceneObject().SetActive(true);
    place(i, firstIndex + i);
  }
  // The children now lie in one row that begins with `firstIndex`, so the start of their bounds is
  // the wanted item.
  mScroll_->ShowStart(ChildBounds());
  // Children that would lie behind the last index are put in front of the first one.
  for (int32_t i = 0; i < count; ++i) {
    // With 6 children, limits 0 to 9 and `firstIndex` 7, the children for 7 to 9 stay, while 10,
    // 11 and 12 become 4, 5 and 6.
    const int32_t index = firstIndex + i;
    if (!IsInRange(index) && IsInRange(index - count)) place(i, index - count);
  }
  // Goes through a copy, as scripts that react to `SetActive` might sort the list. Children
  // without an item must be hidden before the bounds are measured again below.
  for (const Child& child : std::vector(mChildren_)) {
    if (child.transform) child.transform->GetSceneObject().SetActive(HasItem(*child.transform));
  }
  // Near the end of the list too few items may follow `firstIndex` to fill the view, so it is
  // moved back over the items placed in front. An endless list has no edge to keep to.
  if (minIndex != maxIndex) mScroll_->KeepInside(ChildBounds());
  // Filling comes last, when the positions that determine the indices are final.
  for (size_t i = 0; i < mChildren_.size(); ++i) {
    if (mChildren_[i].transform) UpdateItem(i, RealIndexAt(PlaceOf(*mChildren_[i].transform)));
  }
}

engine::Bounds UIWrapContentPlus::ChildBounds() const {
  std::vector<Vector3> corners;
  for (const auto& [child, isHidden] : mChildren_) {
    if (!child) continue;
    const engine::Bounds bounds = engine::ui::ShownBoundsOf(mScroll_->GetTransform(), *child);
    corners.insert(corners.end(), {bounds.GetMin(), bounds.GetMax()});
  }
  return engine::Bounds::Around(corners);
}

void UIWrapContentPlus::Refresh(int32_t index) {
  if (lastSorted) lastSorted->RefreshFrom(index);
}

void UIWrapContentPlus::RefreshFrom(int32_t index) {
  if (!mPanel_ || !mHorizontal_ || index < 1 || static_cast<size_t>(index) > mChildren_.size()) return;
  const engine::Ref<Transform> chosen = mChildren_[static_cast<size_t>(index - 1)].transform;
  if (!chosen) return;
  const float middle = GetView().Center().x;
  // All children move by the same distance, and those that pass an end go round to the other. With
  // 6 children `extents` is 510. If the chosen one is at 340 and the middle at 0, the shift is
  // -340; a child at -340 gets to -680 and is put at 340. Nothing is filled here, so each child
  // keeps its item.
  const float shift = middle - PlaceOf(*chosen);
  const float extents = static_cast<float>(mChildren_.size()) * kRefreshItemSize * 0.5f;
  for (const auto& [child, isHidden] : mChildren_) {
    if (!child) continue;
    const float place = PlaceOf(*child) + shift;
    const float distance = place - middle;
    SetPlace(*child, distance < -extents  ? place + 2 * extents
                     : distance > extents ? place - 2 * extents
                                          : place);
    SetScale(*child, ScaleAt(distance, extents));
  }
}

}  // namespace interface
