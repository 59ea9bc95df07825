// Draws the widgets of its object and of those below, in as few batches as their depths and materials allow.
// With clipping, it cuts them off at the edges of its clip region. A widget belongs to the nearest panel
// above it.
#pragma once

#include "engine/ui/Widget.h"

namespace engine::ui {

class Panel final : public Component, public ActiveList<Panel> {
 public:
  static void Describe(TypeBuilder<Panel>& type);

  // The panel with the lowest depth is drawn first; panels of equal depth in the order they were enabled.
  int32_t GetDepth() const { return depth_; }
  // Panels are drawn from the lowest to the highest of these values.
  std::pair<int32_t, int64_t> GetDrawingOrder() const { return {depth_, enableOrder_}; }
  void SetDepth(int32_t depth);
  float GetAlpha() const { return alpha_; }
  void SetAlpha(float alpha);
  float GetFinalAlpha() const;

  bool IsClipping() const { return clipping_; }
  void SetClipping(bool clipping);
  // The clip region without its offset: x and y of the centre, then width and height.
  Vector4 GetBaseClipRegion() const { return clipRegion_; }
  void SetBaseClipRegion(Vector4 region);
  // How far a scroll view has moved the clip region.
  Vector2 GetClipOffset() const { return clipOffset_; }
  void SetClipOffset(Vector2 offset);
  // The clip region moved by its offset. Without clipping, the part of the interface that the screen shows.
  Vector4 GetFinalClipRegion() const;
  Vector2 GetClipSoftness() const { return clipSoftness_; }
  void SetClipSoftness(Vector2 softness);
  Delegate<void(Panel&)> onClipMove;
  // Bottom left and top right corner of the final clip region, in the panel's space.
  std::array<Vector2, 2> GetClipRectangle() const;
  // Whether a point, or any part of a rectangle, is visible in this panel and in all panels that clip it.
  bool IsVisible(Vector3 worldPoint) const;
  bool IsVisible(const Widget& widget) const;
  // How far a rectangle in the panel's space must move to lie inside the final clip region. A rectangle
  // larger than the region must cover it instead.
  Vector3 CalculateConstrainOffset(Vector2 low, Vector2 high) const;

  // Render queue of the panel's first batch. 0 chooses the queue by the drawing order of the panels. Batches
  // are two queues apart: the queue between them is free for effects, which then appear in front of the one
  // batch and behind the next.
  int32_t startingRenderQueue = 0;

  // The active widgets, from the first drawn to the last, as of the panel's last refresh.
  const std::vector<Widget*>& GetWidgets() const { return widgets_; }
  // Updates the panel's widgets and batches at once instead of before the next drawing. Does nothing when a
  // listener of onRender calls it.
  void Refresh();
  // Updates all panels. Called in each frame before it is drawn.
  static void RefreshAll();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class Widget;
  static void PlaceWidgets();
  static void CallListeners(const Panel* only);
  void Leave(Widget& widget);
  // Updates the panel's batches and gives them render queues from `queue` on. Returns the first queue for the
  // next panel.
  int32_t Update(int32_t queue);
  void Sort();
  void MakeBatches();
  QuadBatch& UseBatch(size_t index);
  void UpdateClips();

  int32_t depth_ = 0;
  float alpha_ = 1;
  bool clipping_ = false;
  Vector4 clipRegion_{0, 0, 300, 200};
  Vector2 clipOffset_;
  Vector2 clipSoftness_{4, 4};

  static inline bool busy_ = false;
  std::vector<Widget*> widgets_;
  std::vector<std::unique_ptr<QuadBatch>> batches_;
  std::vector<QuadBatch::Clip> clips_;
  int32_t queue_ = 3000;
  uint64_t region_ = 1;  // version of the panel's rectangle, for widgets anchored to it
  int64_t enableOrder_ = 0;
  bool sort_ = true;
  bool rebatch_ = true;
};

}  // namespace engine::ui
