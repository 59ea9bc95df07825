// Turns the children of a scroll view into a long or endless list. A child that leaves the view at one end
// comes back at the other and is filled with another item.
#pragma once

#include <optional>

#include "engine/ui/layout/ScrollView.h"

namespace interface {

class UIWrapContentPlus final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIWrapContentPlus>& type);
  using OnInitializeItem = engine::Delegate<void(engine::SceneObject*, int32_t wrapIndex, int32_t realIndex)>;

  int32_t itemSize = 100;  // distance between two items in units of the interface
  // Hides children outside the visible part of the list. At an end of the list, all children with an item are
  // shown: the scroll view measures only these, and would otherwise not find the end.
  bool cullContent = true;
  int32_t minIndex = 0;  // index of the first item; if equal to `maxIndex`, the list is endless
  int32_t maxIndex = 0;
  int32_t childStartIndex = 0;  // the list's children begin after this index; child 0 is never one of them
  // Fills a child. May hide it, which lasts until the child gets another item or a script shows it.
  OnInitializeItem onInitializeItem;

  // The first function orders the children by position and numbers them from `firstIndex`. The second one
  // orders them by name and numbers them from 0.
  void SortBasedOnScrollMovement(int32_t firstIndex);
  void SortAlphabetically();
  // Scrolls to the item with this index. A call from `onInitializeItem` takes effect when all children are
  // filled.
  void FocusByRealIndex(int32_t focusRealIndex);
  void WrapContent();
  // Moves a child to the middle of the view, in the list that was sorted last. Does nothing if that list
  // isn't horizontal. `index` is the child's number, from 1.
  static void Refresh(int32_t index);

  void OnStarted() override;

 private:
  using Transform = engine::Transform;
  struct View {
    engine::Vector3 low, high;  // corners of the visible part, in the list's local coordinates
    engine::Vector3 Center() const { return (low + high) * 0.5f; }
  };
  struct Child {
    engine::Ref<Transform> transform;
    bool isHidden = false;  // by `onInitializeItem`
  };
  bool CacheScrollView();
  void CacheChildren(void (*sort)(std::vector<Transform*>&));
  View GetView() const;
  void ResetChildPositions(int32_t firstIndex);
  void MoveAndFillChildren();
  void UpdateItem(size_t child, int32_t wrapIndex);
  int32_t RealIndexAt(float place) const;
  float PlaceOf(const Transform& item) const;
  void SetPlace(Transform& item, float place) const;
  void Cull(const Child& child, const View& view, bool isAtEnd) const;
  bool IsOnlyShown(const Child& child) const;
  bool HasAllItems() const;
  bool IsInRange(int32_t realIndex) const;
  bool HasItem(const Transform& child) const {
    return itemSize == 0 || IsInRange(RealIndexAt(PlaceOf(child)));
  }
  void FocusAsWanted();
  void ShowFrom(int32_t firstIndex);
  engine::Bounds ChildBounds() const;
  void RefreshFrom(int32_t index);

  static inline engine::Ref<UIWrapContentPlus> lastSorted;
  engine::Ref<engine::ui::Panel> mPanel_;
  engine::Ref<engine::ui::ScrollView> mScroll_;
  bool mHorizontal_ = false;
  bool mFirstTime_ = true;
  bool wrapping_ = false;  // children are being moved and filled; `onInitializeItem` may run now
  std::optional<int32_t> wantedFocus_;
  bool focusingAsWanted_ = false;
  std::vector<Child> mChildren_;
  int32_t initFocusIndex_ = 0;
};

}  // namespace interface
