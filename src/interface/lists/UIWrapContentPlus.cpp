#include "interface/lists/UIWrapContentPlus.h"

#include "engine/Service.h"
#include "engine/base/Convert.h"
#include "engine/ui/input/Pointers.h"
#include "engine/ui/layout/Layout.h"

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
  type.Name("UIWrapContentPlus").Base<engine::Component>();
  type.Fields<&Self::itemSize, &Self::cullContent, &Self::minIndex, &Self::maxIndex,
              &Self::childStartIndex>();
  type.Properties<&Self::itemSize, &Self::cullContent, &Self::minIndex, &Self::maxIndex,
                  &Self::childStartIndex, &Self::onInitializeItem>();
  type.Methods<&Self::SortBasedOnScrollMovement, &Self::SortAlphabetically, &Self::FocusByRealIndex,
               &Self::WrapContent>();
  type.StaticMethods<&Self::Refresh>();
}

// --- What belongs to the list ---

bool UIWrapContentPlus::CacheScrollView() {
  lastSorted = this;
  mPanel_ = GetSceneObject().GetComponentInParent<engine::ui::Panel>();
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

// --- Places and indices ---

float UIWrapContentPlus::PlaceOf(const Transform& item) const {
  const Vector3 place = item.GetLocalPosition();
  return mHorizontal_ ? place.x : place.y;
}

void UIWrapContentPlus::SetPlace(Transform& item, float place) const {
  Vector3 position = item.GetLocalPosition();
  (mHorizontal_ ? position.x : position.y) = place;
  item.SetLocalPosition(position);
}

// Vertical lists go down.
int32_t UIWrapContentPlus::RealIndexAt(float place) const {
  const float index = std::rint(place / static_cast<float>(itemSize));
  return engine::TruncateTo<int32_t>(mHorizontal_ ? index : -index);
}

void UIWrapContentPlus::ResetChildPositions(int32_t firstIndex) {
  for (size_t i = 0; i < mChildren_.size(); ++i) {
    Transform* const child = mChildren_[i].Get();
    if (!child) continue;
    const int32_t index = firstIndex + static_cast<int32_t>(i);
    const float place = static_cast<float>(itemSize) * static_cast<float>(index);
    child->SetLocalPosition(mHorizontal_ ? Vector3{place, 0, 0} : Vector3{0, -place, 0});
    UpdateItem(*child, index);
  }
}

void UIWrapContentPlus::UpdateItem(Transform& item, int32_t wrapIndex) {
  if (onInitializeItem && itemSize != 0)
    onInitializeItem(&item.GetSceneObject(), wrapIndex, RealIndexAt(PlaceOf(item)));
}

UIWrapContentPlus::View UIWrapContentPlus::GetView() const {
  const auto corners = mPanel_->GetWorldCorners();
  const engine::Matrix into = GetTransform().GetWorldToLocal();
  return {into.Point(corners[0]), into.Point(corners[2])};
}

// --- Moving children around ---

void UIWrapContentPlus::WrapContent() {
  // Restricting the view moves its region, which leads back here.
  if (!mPanel_ || !mScroll_ || itemSize == 0 || mChildren_.empty() || wrapping_) return;
  wrapping_ = true;
  const View view = GetView();
  const float middle = mHorizontal_ ? view.Center().x : view.Center().y;
  const float extents = static_cast<float>(itemSize) * static_cast<float>(mChildren_.size()) * 0.5f;
  bool allWithinRange = true;

  for (size_t i = 0; i < mChildren_.size(); ++i) {
    const engine::Ref<Transform> child = mChildren_[i];
    if (!child) continue;
    const auto wrapIndex = static_cast<int32_t>(i);
    float distance = PlaceOf(*child) - middle;
    if (std::abs(distance) > extents) {
      const float place = PlaceOf(*child) + (distance < 0 ? 2 : -2) * extents;
      const int32_t realIndex = RealIndexAt(place);
      distance = place - middle;
      if (minIndex == maxIndex || (realIndex >= minIndex && realIndex <= maxIndex)) {
        SetPlace(*child, place);
        UpdateItem(*child, wrapIndex);
      } else {
        allWithinRange = false;
      }
    } else if (mFirstTime_) {
      UpdateItem(*child, wrapIndex);
    }
    if (!child) continue;
    if (mHorizontal_) SetScale(*child, ScaleAt(distance, extents));
    if (cullContent) Cull(*child, distance, view);
  }
  mScroll_->restrictWithinPanel = !allWithinRange;
  wrapping_ = false;
}

void UIWrapContentPlus::Cull(Transform& item, float distance, const View& view) const {
  engine::SceneObject& object = item.GetSceneObject();
  if (engine::Service<engine::ui::Pointers>().IsPressed(object)) return;
  const engine::Vector2 offset = mPanel_->GetClipOffset();
  const Vector3 own = GetTransform().GetLocalPosition();
  distance += mHorizontal_ ? offset.x - own.x : offset.y - own.y;
  const float low = mHorizontal_ ? view.low.x : view.low.y, high = mHorizontal_ ? view.high.x : view.high.y;
  const auto size = static_cast<float>(itemSize);
  object.SetActive(distance > low - size && distance < high + size);
}

void UIWrapContentPlus::FocusByRealIndex(int32_t focusRealIndex) {
  ResetChildPositions(focusRealIndex);
  WrapContent();
  if (mScroll_) mScroll_->ResetPosition();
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
