// Makes a scroll view's children an endless list, or one between two indices: a child that leaves at one end
// comes back at the other and is filled again.
#pragma once

#include <optional>

#include "engine/ui/layout/ScrollView.h"

namespace interface {

class UIWrapContentPlus final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIWrapContentPlus>& type);
  using OnInitializeItem = engine::Delegate<void(engine::SceneObject*, int32_t wrapIndex, int32_t realIndex)>;

  int32_t itemSize = 100;   // distance between two items
  bool cullContent = true;  // hide children outside the visible part
  int32_t minIndex = 0;     // first index of the list; no limits if equal to `maxIndex`
  int32_t maxIndex = 0;
  int32_t childStartIndex = 0;  // children up to this index don't belong to the list
  OnInitializeItem onInitializeItem;

  // Order the children by position or by name, and number them from `firstIndex` or from 0.
  void SortBasedOnScrollMovement(int32_t firstIndex);
  void SortAlphabetically();
  // Brings an item into view. If called by `onInitializeItem`, it takes effect after all children were
  // filled.
  void FocusByRealIndex(int32_t focusRealIndex);
  void WrapContent();
  // Brings child `index` (from 1) of the list that was sorted last to the middle.
  static void Refresh(int32_t index);

  void OnStarted() override;

 private:
  using Transform = engine::Transform;
  struct View {
    engine::Vector3 low, high;  // the panel's region in the list's local coordinates
    engine::Vector3 Center() const { return (low + high) * 0.5f; }
  };
  bool CacheScrollView();
  void CacheChildren();
  View GetView() const;
  void ResetChildPositions(int32_t firstIndex);
  void MoveAndFillChildren();
  void UpdateItem(Transform& item, int32_t wrapIndex);
  int32_t RealIndexAt(float place) const;
  float PlaceOf(const Transform& item) const;
  void SetPlace(Transform& item, float place) const;
  void Cull(Transform& item, const View& view) const;
  bool IsInRange(int32_t realIndex) const;
  void FocusAsWanted();
  void ShowFrom(int32_t firstIndex);
  engine::Bounds ChildBounds() const;
  void RefreshFrom(int32_t index);

  static inline engine::Ref<UIWrapContentPlus> lastSorted;
  engine::Ref<engine::ui::Panel> mPanel_;
  engine::Ref<engine::ui::ScrollView> mScroll_;
  bool mHorizontal_ = false;
  bool mFirstTime_ = true;
  bool wrapping_ = false;  // children are being wrapped, perhaps inside `onInitializeItem`
  std::optional<int32_t> wantedFocus_;
  bool focusingAsWanted_ = false;
  std::vector<engine::Ref<Transform>> mChildren_;
  int32_t initFocusIndex_ = 0;
};

}  // namespace interface
