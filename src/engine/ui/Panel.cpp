/*
 * Turns the widgets of the panels into batches with clips and render queues. RefreshAll first has
 * PlaceWidgets follow the anchors and hand each widget to its panel, then runs Update on the
 * panels in drawing order, and calls the listeners last; Refresh takes the same path for one
 * panel. The flags sort_ and rebatch_ carry work over to a panel's next Update. The static busy_
 * is shared by all panels and stops a refresh from starting inside another.
 */
#include "engine/ui/Panel.h"

#include "engine/Guard.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/base/Scoped.h"
#include "engine/ui/Root.h"

namespace engine::ui {
namespace {

constexpr int32_t kFirstQueue = 3000;
constexpr int32_t kQueuesPerBatch = 2;

bool Contains(std::array<Vector2, 2> rectangle, Vector3 point) {
  // Points on the edges count as inside.
  const auto [low, high] = rectangle;
  return point.x >= low.x && point.x <= high.x && point.y >= low.y && point.y <= high.y;
}

// Returns the nearest panel above `panel` in the hierarchy; null when there is none.
Panel* FindOuter(const Panel& panel) {
  const Transform* const parent = panel.GetTransform().GetParent();
  return parent ? parent->GetSceneObject().GetComponentInParent<Panel>(true) : nullptr;
}

}  // namespace

void Panel::Describe(TypeBuilder<Panel>& type) {
  using Self = Panel;
  type.In("Engine.UI").Base<Component>();
  type.Fields<&Self::depth_, &Self::alpha_, &Self::clipping_>();
  type.Field("baseClipRegion", &Self::clipRegion_)
      .Fields<&Self::clipOffset_, &Self::clipSoftness_, &Self::startingRenderQueue>();
  type.Property("depth", &Self::GetDepth, &Self::SetDepth);
  type.Property("alpha", &Self::GetAlpha, &Self::SetAlpha).Property("finalAlpha", &Self::GetFinalAlpha);
  type.Property("clipping", &Self::IsClipping, &Self::SetClipping);
  type.Property("baseClipRegion", &Self::GetBaseClipRegion, &Self::SetBaseClipRegion);
  type.Property("clipOffset", &Self::GetClipOffset, &Self::SetClipOffset);
  type.Property("finalClipRegion", &Self::GetFinalClipRegion);
  type.Property("clipSoftness", &Self::GetClipSoftness, &Self::SetClipSoftness);
  type.Properties<&Self::startingRenderQueue>();
  type.Methods<&Self::Refresh>();
}

// ---- Place and looks

void Panel::SetDepth(int32_t depth) {
  // Needs no flag, as RefreshAll sorts the panels each time. Refresh alone keeps the panel's old
  // place.
  depth_ = depth;
}

void Panel::SetAlpha(float alpha) {
  alpha_ = alpha;
}

// Multiplies by the final alpha of the nearest object above that has a widget or a panel; that
// panel asks further up in turn. Three nested panels with alpha 0.5 give 0.125. If an object has
// both, its widget counts.
float Panel::GetFinalAlpha() const {
  for (const Transform* at = GetTransform().GetParent(); at; at = at->GetParent()) {
    if (const auto* const widget = at->GetSceneObject().GetComponent<Widget>())
      return alpha_ * widget->GetFinalAlpha();
    if (const auto* const panel = at->GetSceneObject().GetComponent<Panel>())
      return alpha_ * panel->GetFinalAlpha();
  }
  return alpha_;
}

// ---- Clipping

void Panel::SetClipping(bool clipping) {
  clipping_ = clipping;
  // A fresh number from the counter in Widget marks the rectangle as changed for the widgets
  // anchored to it.
  region_ = ++Widget::lastRectVersion_;
}

void Panel::SetBaseClipRegion(Vector4 region) {
  clipRegion_ = region;
  region_ = ++Widget::lastRectVersion_;
}

void Panel::SetClipOffset(Vector2 offset) {
  // An unchanged offset must neither raise the version nor call the listener.
  if (offset.x == clipOffset_.x && offset.y == clipOffset_.y) return;
  clipOffset_ = offset;
  region_ = ++Widget::lastRectVersion_;
  // Calls a copy, so that the listener may replace onClipMove while it runs.
  const auto listener = onClipMove;
  if (listener) listener(*this);
}

void Panel::SetClipSoftness(Vector2 softness) {
  clipSoftness_ = softness;
}

Vector4 Panel::GetFinalClipRegion() const {
  if (clipping_) {
    return {clipRegion_.x + clipOffset_.x, clipRegion_.y + clipOffset_.y, clipRegion_.z, clipRegion_.w};
  }
  // Converts the screen's size to interface pixels: with 1920 by 1080 and an active height of 720,
  // a pixel counts 2/3 and the region is 1280 by 720. Its centre is the position of the root, seen
  // from this panel. Without a root, screen pixels count as they are, around the panel's own
  // origin.
  const auto& screen = Service<Screen>();
  const Root* const root = GetSceneObject().GetComponentInParent<Root>(true);
  const float pixel = root ? root->GetPixelSizeAdjustment() : 1;
  const Vector3 center =
      root ? GetTransform().GetWorldToLocal().Point(root->GetTransform().GetPosition()) : Vector3();
  return {center.x, center.y, static_cast<float>(screen.width) * pixel,
          static_cast<float>(screen.height) * pixel};
}

std::array<Vector2, 2> Panel::GetClipRectangle() const {
  const Vector4 region = GetFinalClipRegion();
  const Vector2 center{region.x, region.y}, half{region.z * 0.5f, region.w * 0.5f};
  return {center - half, center + half};
}

bool Panel::IsVisible(Vector3 worldPoint) const {
  // Each clipping panel tests the point in its own space, as the panels may be moved, turned or
  // scaled against each other.
  for (const Panel* panel = this; panel; panel = FindOuter(*panel)) {
    if (panel->clipping_ &&
        !Contains(panel->GetClipRectangle(), panel->GetTransform().GetWorldToLocal().Point(worldPoint)))
      return false;
  }
  return true;
}

bool Panel::IsVisible(const Widget& widget) const {
  const auto corners = widget.GetWorldCorners();
  for (const Panel* panel = this; panel; panel = FindOuter(*panel)) {
    if (!panel->clipping_) continue;
    const Matrix fromWorld = panel->GetTransform().GetWorldToLocal();
    std::array<Vector3, 4> local;
    std::ranges::transform(corners, local.begin(), [&](Vector3 corner) { return fromWorld.Point(corner); });
    const Bounds bounds = Bounds::Around(local);
    const auto [low, high] = panel->GetClipRectangle();
    const Vector3 from = bounds.GetMin(), to = bounds.GetMax();
    // Compares the box around the corners in the panel's space. A widget that only touches an edge
    // of the region is not visible.
    if (to.x <= low.x || from.x >= high.x || to.y <= low.y || from.y >= high.y) return false;
  }
  return true;
}

Vector3 Panel::CalculateConstrainOffset(Vector2 low, Vector2 high) const {
  const auto [region_low, region_high] = GetClipRectangle();
  // With a region from 0 to 100, a rectangle from -20 to 30 could move by 20 to 70 and moves by
  // 20. One from -10 to 150 could move by -50 to 10 and stays. There `atHigh` is the smaller one,
  // so min and max must order the limits for std::clamp.
  const auto shift = [](float from, float to, float edgeFrom, float edgeTo) {
    const float atLow = edgeFrom - from, atHigh = edgeTo - to;
    // A move by `atLow` aligns the lower edges, one by `atHigh` the upper edges. Every move between the two
    // puts the rectangle inside the region, or makes a larger rectangle cover it. Choose the shortest.
    return std::clamp(0.0f, std::min(atLow, atHigh), std::max(atLow, atHigh));
  };
  return {shift(low.x, high.x, region_low.x, region_high.x),
          shift(low.y, high.y, region_low.y, region_high.y), 0};
}

void Panel::UpdateClips() {
  clips_.clear();
  const Matrix toWorld = GetTransform().GetLocalToWorld();
  // Goes from the inside out, so if more than kMaxClips panels clip, the outermost are left out.
  for (const Panel* panel = this; panel && clips_.size() < QuadBatch::kMaxClips; panel = FindOuter(*panel)) {
    if (!panel->clipping_) continue;
    const Vector4 region = panel->GetFinalClipRegion();
    // The matrix leads from this panel's space through the world into that of the clipping panel.
    // For this panel itself the two steps would cancel out, so it gets the identity.
    clips_.push_back({panel == this ? Matrix() : panel->GetTransform().GetWorldToLocal() * toWorld,
                      {region.x, region.y},
                      {region.z * 0.5f, region.w * 0.5f},
                      panel->clipSoftness_});
  }
}

// ---- The panel's widgets

void Panel::OnEnabled() {
  static int64_t last = 0;
  Join(*this);
  // A panel that is enabled again gets a higher number, and so moves behind all others of its
  // depth in the drawing order.
  enableOrder_ = ++last;
  ++Widget::structureVersion_;
  rebatch_ = true;
}

void Panel::OnDisabled() {
  // The class must be named, because Leave(Widget&) hides the method of the base.
  ActiveList<Panel>::Leave();
  ++Widget::structureVersion_;
  // The batches are destroyed next, so no widget may keep a pointer to one.
  for (Widget* const widget : widgets_) widget->batch_ = nullptr;
  batches_.clear();
}

void Panel::Leave(Widget& widget) {
  // Removing a widget keeps the others in order, so only the batches must be made again, not the
  // sorting.
  std::erase(widgets_, &widget);
  rebatch_ = true;
}

// Updates the anchors of all widgets, and finds the panel that draws each.
void Panel::PlaceWidgets() {
  // Widgets may be anchored to the edges of the screen, so update all when its size has changed.
  static Vector2Int lastScreen;
  const auto& screen = Service<Screen>();
  if (const Vector2Int now{screen.width, screen.height}; now != lastScreen) {
    lastScreen = now;
    ++Widget::structureVersion_;
    Widget::RedrawAll();
  }
  const uint64_t pass = ++Widget::anchorPass_;
  for (Widget* const widget : Widget::Get()) widget->FollowAnchors(pass);
  for (Widget* const widget : Widget::Get()) {
    widget->Link();
    Panel* const panel = widget->links_.panel.Get();
    if (widget->drawnBy_ == panel) continue;
    // The old panel must let go first, so that the widget stands in the list of one panel only.
    if (Panel* const before = widget->drawnBy_.Get()) before->Leave(*widget);
    widget->drawnBy_ = panel;
    // The batch belongs to the old panel. Without the reset, Update of the new one would copy
    // corners into it.
    widget->batch_ = nullptr;
    widget->changed_ = true;
    if (!panel) continue;
    panel->widgets_.push_back(widget);
    panel->sort_ = true;
  }
}

// Sorts the widgets by depth. Widgets of equal depth with the same material and texture stand together, to
// share a batch, in the order they were enabled.
void Panel::Sort() {
  sort_ = false;
  rebatch_ = true;
  const auto key = [](const Widget* widget) {
    const Material* const material = widget->drawnMaterial_.Get();
    const Texture* const texture = widget->drawnTexture_.Get();
    // With equal depths, widgets with textures 1, 2, 1 are sorted to 1, 1, 2 and need two batches
    // instead of three. The enable order comes last and decides only within such a group.
    return std::tuple(widget->depth_, material ? material->GetInstanceID() : 0,
                      texture ? texture->GetInstanceID() : 0, widget->enableOrder_);
  };
  std::ranges::sort(widgets_, {}, key);
}

QuadBatch& Panel::UseBatch(size_t index) {
  // Batches are reused by index. MakeBatches asks for 0, 1, 2 and so on, so `index` is at most one
  // past the last. The unique_ptr keeps the address of a batch when the vector grows, as widgets
  // point to it.
  if (index == batches_.size()) batches_.push_back(std::make_unique<QuadBatch>(GetTransform()));
  QuadBatch& batch = *batches_[index];
  batch.corners.clear();
  return batch;
}

void Panel::MakeBatches() {
  rebatch_ = false;
  size_t count = 0;
  QuadBatch* batch = nullptr;
  for (Widget* const widget : widgets_) {
    // Cleared before the check for corners, so that a widget with nothing to draw keeps no pointer
    // to a batch that the resize below may destroy.
    widget->batch_ = nullptr;
    if (widget->corners_.empty()) continue;
    // Compares with the current batch only, as the drawing order must hold: a widget with another
    // texture in between splits its neighbours into two batches.
    if (!batch || !(batch->material == widget->drawnMaterial_) ||
        !(batch->texture == widget->drawnTexture_)) {
      batch = &UseBatch(count++);
      batch->material = widget->drawnMaterial_;
      batch->texture = widget->drawnTexture_;
    }
    widget->batch_ = batch;
    widget->batchIndex_ = batch->corners.size();
    batch->corners.insert(batch->corners.end(), widget->corners_.begin(), widget->corners_.end());
  }
  batches_.resize(count);
}

int32_t Panel::Update(int32_t queue) {
  const float alpha = GetFinalAlpha();
  for (Widget* const widget : widgets_) {
    const Widget::Redrawn redrawn = widget->Redraw(alpha);
    if (redrawn == Widget::Redrawn::Batches) rebatch_ = true;
    // Changed corners are written over the old ones in place, which needs their number to be the
    // same, or they would reach into the next widget's. If the batches are to be made again,
    // MakeBatches copies all corners anyway.
    if (redrawn != Widget::Redrawn::Corners || rebatch_ || !widget->batch_) continue;
    std::ranges::copy(widget->corners_,
                      widget->batch_->corners.begin() + static_cast<ptrdiff_t>(widget->batchIndex_));
  }
  // Sort sets rebatch_, so it must come before the check of that flag.
  if (sort_) Sort();
  if (rebatch_) MakeBatches();

  UpdateClips();
  // Kept for Refresh, which starts from the same queue until the next RefreshAll.
  queue_ = queue;
  if (startingRenderQueue > 0) queue = startingRenderQueue;
  for (const auto& batch : batches_) {
    batch->renderQueue = queue;
    batch->clips = clips_;
    queue += kQueuesPerBatch;
  }
  // A panel with its own starting queue uses up none of the shared ones. Three batches from 3000
  // on take 3000, 3002 and 3004 and return 3006; with startingRenderQueue 4000 they take 4000 to
  // 4004 and return 3000.
  return startingRenderQueue > 0 ? queue_ : queue;
}

// Calls the listeners of onRender. All batches must be made before, as listeners may disable, move and
// destroy objects.
void Panel::CallListeners(const Panel* only) {
  static std::vector<Ref<Widget>> listened;
  // The widgets are collected first, because a listener may change the list of active widgets. The
  // references let the second loop skip widgets that an earlier listener destroyed.
  listened.clear();
  for (Widget* const widget : Widget::Get()) {
    if (widget->batch_ && !widget->onRender.Empty() && (!only || widget->drawnBy_ == only))
      listened.emplace_back(widget);
  }
  for (const Ref<Widget>& widget : listened) {
    if (!widget || !widget->drawnMaterial_) continue;
    Guard(*widget, [&] { widget->onRender(*widget->drawnMaterial_); });
  }
  listened.clear();
}

void Panel::Refresh() {
  if (busy_ || !IsActiveAndEnabled()) return;
  const Scoped busy(busy_, true);
  // Places the widgets of all panels, but only this one is updated; the others keep their flags
  // until their own turn.
  PlaceWidgets();
  Update(queue_);
  CallListeners(this);
}

void Panel::RefreshAll() {
  if (busy_) return;
  const Scoped busy(busy_, true);
  PlaceWidgets();
  static std::vector<Panel*> panels;
  // Sorts a copy, which leaves the list of active panels in its own order.
  panels.assign(Get().begin(), Get().end());
  std::ranges::sort(panels, {}, &Panel::GetDrawingOrder);
  // A new letter may move all others in the GlyphSheet: then update all panels again.
  int32_t passes = 0;
  // Runs at most five times, so that a sheet that never settles cannot hang the frame. The flag is
  // cleared before the updates, so that a request made during them is seen.
  do {
    Widget::redrawAll_ = false;
    int32_t queue = kFirstQueue;
    for (Panel* const panel : panels) queue = panel->Update(queue);
  } while (Widget::redrawAll_ && ++passes < 5);
  CallListeners(nullptr);
}

}  // namespace engine::ui
