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
  lastSorted = this;
  mPanel_ = GetSceneObject().GetComponentInParent<engine::ui::Panel>(true);
  mScroll_ = mPanel_ ? mPanel_->GetComponent<ScrollView>() : nullptr;
  if (!mScroll_ || mScroll_->movement == ScrollView::Movement::Unrestricted) return false;
  mHorizontal_ = mScroll_->movement == ScrollView::Movement::Horizontal;
  return true;
}

void UIWrapContentPlus::CacheChildren() {
  const auto children = GetTransform().GetChildren();
  const size_t first = std::min(children.size(), static_cast<size_t>(std::max(0, childStartIndex)) + 1);
  mChildren_.assign(children.begin() + static_cast<ptrdiff_t>(first), children.end());
}

void UIWrapContentPlus::SortBasedOnScrollMovement(int32_t firstIndex) {
  initFocusIndex_ = firstIndex;
  if (!CacheScrollView()) return;
  CacheChildren();
  std::vector<Transform*> sorted;
  for (const auto& child : mChildren_) sorted.push_back(child.Get());
  mHorizontal_ ? Layout::SortHorizontal(sorted) : Layout::SortVertical(sorted);
  mChildren_.assign(sorted.begin(), sorted.end());
  ResetChildPositions(firstIndex);
}

void UIWrapContentPlus::SortAlphabetically() {
  if (!CacheScrollView()) return;
  CacheChildren();
  std::vector<Transform*> sorted;
  for (const auto& child : mChildren_) sorted.push_back(child.Get());
  Layout::SortByName(sorted);
  mChildren_.assign(sorted.begin(), sorted.end());
  ResetChildPositions(0);
}

void UIWrapContentPlus::OnStarted() {
  if (initFocusIndex_ == 0) SortBasedOnScrollMovement(0);
  WrapContent();
  if (mScroll_ && mPanel_) {
    mPanel_->onClipMove =
        engine::Delegate<void(engine::ui::Panel&)>(this, [this](engine::ui::Panel&) { WrapContent(); });
  }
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
  const float index = std::rint(place / static_cast<float>(itemSize));
  return engine::TruncateTo<int32_t>(mHorizontal_ ? index : -index);
}

void UIWrapContentPlus::ResetChildPositions(int32_t firstIndex) {
  {
    const engine::Scoped wrapping(wrapping_, true);
    for (size_t i = 0; i < mChildren_.size(); ++i) {
      Transform* const child = mChildren_[i].Get();
      if (!child) continue;
      const int32_t index = firstIndex + static_cast<int32_t>(i);
      const float place = static_cast<float>(itemSize) * static_cast<float>(index);
      child->SetLocalPosition(mHorizontal_ ? Vector3{place, 0, 0} : Vector3{0, -place, 0});
      UpdateItem(*child, index);
    }
  }
  FocusAsWanted();
}

void UIWrapContentPlus::UpdateItem(Transform& item, int32_t wrapIndex) {
  if (onInitializeItem && itemSize != 0)
    onInitializeItem(&item.GetSceneObject(), wrapIndex, RealIndexAt(PlaceOf(item)));
}

UIWrapContentPlus::View UIWrapContentPlus::GetView() const {
  const auto [low, high] = mPanel_->GetClipRectangle();
  const engine::Matrix map = engine::ui::MapSpace(mPanel_->GetTransform(), GetTransform());
  return {map.Point({low.x, low.y, 0}), map.Point({high.x, high.y, 0})};
}

// ---- Moving children around

void UIWrapContentPlus::WrapContent() {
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
  const float extents = static_cast<float>(itemSize) * static_cast<float>(mChildren_.size()) * 0.5f;
  bool allWithinRange = true;

  for (size_t i = 0; i < mChildren_.size(); ++i) {
    const engine::Ref<Transform> child = mChildren_[i];
    if (!child) continue;
    const auto wrapIndex = static_cast<int32_t>(i);
    float distance = PlaceOf(*child) - middle;
    bool moved = false;
    // Repeat: after a fast scroll the child may be several list lengths away from the view.
    while (std::abs(distance) > extents) {
      const float from = PlaceOf(*child), place = from + (distance < 0 ? 2 : -2) * extents;
      distance = place - middle;
      if (!IsInRange(RealIndexAt(place))) allWithinRange = false;
      if (!IsInRange(RealIndexAt(place)) || place == from) break;
      SetPlace(*child, place);
      moved = true;
    }
    if (moved || (mFirstTime_ && std::abs(distance) <= extents)) UpdateItem(*child, wrapIndex);
    if (!child) continue;
    if (mHorizontal_) SetScale(*child, ScaleAt(distance, extents));
    if (cullContent) Cull(*child, view);
  }
  if (mScroll_) mScroll_->restrictWithinPanel = !allWithinRange;
}

void UIWrapContentPlus::Cull(Transform& item, const View& view) const {
  engine::SceneObject& object = item.GetSceneObject();
  if (engine::Service<engine::ui::Pointers>().IsPressed(object)) return;
  const float low = mHorizontal_ ? view.low.x : view.low.y, high = mHorizontal_ ? view.high.x : view.high.y;
  const auto size = static_cast<float>(itemSize);
  const float place = PlaceOf(item);
  object.SetActive(place > low - size && place < high + size);
}

bool UIWrapContentPlus::IsInRange(int32_t realIndex) const {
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
  if (wantedFocus_ == focusRealIndex) wantedFocus_.reset();
  WrapContent();
}

// `onInitializeItem` may call `FocusByRealIndex` while children are being filled. Runs that call afterwards.
// Runs only one such call, as each may cause another.
void UIWrapContentPlus::FocusAsWanted() {
  if (!wantedFocus_ || focusingAsWanted_) return;
  const engine::Scoped focusing(focusingAsWanted_, true);
  FocusByRealIndex(*std::exchange(wantedFocus_, std::nullopt));
}

// Fills the list from `firstIndex` on. Moves the view before the children: its position decides which of them
// are moved to the other end or hidden.
void UIWrapContentPlus::ShowFrom(int32_t firstIndex) {
  const auto count = static_cast<int32_t>(mChildren_.size());
  const auto place = [&](int32_t i, int32_t index) {
    Transform* const child = mChildren_[static_cast<size_t>(i)].Get();
    if (!child) return;
    const float at = static_cast<float>(itemSize) * static_cast<float>(index);
    child->SetLocalPosition(mHorizontal_ ? Vector3{at, 0, 0} : Vector3{0, -at, 0});
  };
  for (int32_t i = 0; i < count; ++i) {
    if (!mChildren_[static_cast<size_t>(i)]) continue;
    if (mHorizontal_) SetScale(*mChildren_[static_cast<size_t>(i)], 1);
    if (cullContent) mChildren_[static_cast<size_t>(i)]->GetSceneObject().SetActive(true);
    place(i, firstIndex + i);
  }
  mScroll_->ShowStart(ChildBounds());
  // Children that would lie behind the last index are put in front of the first one.
  for (int32_t i = 0; i < count; ++i) {
    const int32_t index = firstIndex + i;
    if (!IsInRange(index) && IsInRange(index - count)) place(i, index - count);
  }
  if (minIndex != maxIndex) mScroll_->KeepInside(ChildBounds());
  for (const auto& child : std::vector(mChildren_)) {
    if (child) UpdateItem(*child, RealIndexAt(PlaceOf(*child)));
  }
}

engine::Bounds UIWrapContentPlus::ChildBounds() const {
  std::vector<Vector3> corners;
  for (const auto& child : mChildren_) {
    if (!child) continue;
    const engine::Bounds bounds = engine::ui::BoundsOf(mScroll_->GetTransform(), *child);
    corners.insert(corners.end(), {bounds.GetMin(), bounds.GetMax()});
  }
  return engine::Bounds::Around(corners);
}

void UIWrapContentPlus::Refresh(int32_t index) {
  if (lastSorted) lastSorted->RefreshFrom(index);
}

void UIWrapContentPlus::RefreshFrom(int32_t index) {
  if (!mPanel_ || !mHorizontal_ || index < 1 || static_cast<size_t>(index) > mChildren_.size()) return;
  const engine::Ref<Transform> chosen = mChildren_[static_cast<size_t>(index - 1)];
  if (!chosen) return;
  const float middle = GetView().Center().x;
  const float shift = middle - PlaceOf(*chosen);
  const float extents = static_cast<float>(mChildren_.size()) * kRefreshItemSize * 0.5f;
  for (const auto& child : mChildren_) {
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
