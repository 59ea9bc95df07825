// A rectangle of the interface: its size, its place among its neighbours and its colour. Sprites, labels and
// pictures derive from it and fill the rectangle; the panel above draws them.
#pragma once

#include <array>

#include "engine/Component.h"
#include "engine/scene/rendering/Bounds.h"
#include "engine/scene/rendering/QuadBatch.h"

namespace engine::ui {

class Panel;

class Widget : public Component, public ActiveList<Widget> {
 public:
  enum class Pivot : int32_t {
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
  };
  // Ties one side of the widget to a place on another object: on the rectangle of its widget, else on that of
  // its panel. An object without both is a point.
  struct Anchor {
    static void Describe(TypeBuilder<Anchor>& type);
    Ref<Transform> target;
    float relative = 0;  // from 0, the target's left or bottom, to 1, its right or top
    int32_t absolute = 0;
  };
  static void Describe(TypeBuilder<Widget>& type);

  int32_t GetWidth() const { return width_; }
  int32_t GetHeight() const { return height_; }
  void SetWidth(int32_t width) { SetSize(width, height_); }
  void SetHeight(int32_t height) { SetSize(width_, height); }
  // Resizes the widget around its pivot, which keeps its place.
  virtual void SetSize(int32_t width, int32_t height);
  // Within a panel the widget with the lowest depth is drawn first.
  int32_t GetDepth() const { return depth_; }
  void SetDepth(int32_t depth);
  Color GetColor() const { return color_; }
  void SetColor(Color color);
  float GetAlpha() const { return color_.a; }
  void SetAlpha(float alpha);
  // The widget's own alpha, multiplied by that of all widgets and panels above it.
  float GetFinalAlpha() const;
  // The alphas of all widgets above this one in the same panel, multiplied.
  float GetInheritedAlpha() const;
  Pivot GetPivot() const { return pivot_; }
  // Moves the object to the new pivot, so that the rectangle keeps its place.
  void SetPivot(Pivot pivot);
  // The pivot's position in the rectangle, from (0, 0) at the bottom left to (1, 1).
  Vector2 GetPivotOffset() const { return PartOf(pivot_); }
  static Vector2 PartOf(Pivot pivot);

  bool IsAnchored() const;
  // Anchors each side to the same side of `target`, this many pixels to the right of it or above it.
  void SetAnchor(Transform* target, int32_t left, int32_t bottom, int32_t right, int32_t top);
  void SetAnchors(Anchor left, Anchor bottom, Anchor right, Anchor top);
  const Anchor& GetLeftAnchor() const { return left_; }
  const Anchor& GetBottomAnchor() const { return bottom_; }
  const Anchor& GetRightAnchor() const { return right_; }
  const Anchor& GetTopAnchor() const { return top_; }
  // Updates place and size from the anchors at once. Each frame does the same.
  void UpdateAnchors();
  // The same for all widgets on and below `content`, also hidden ones.
  static void UpdateAnchorsBelow(const Transform& content) { FollowAnchorsBelow(content, ++anchorPass_); }

  // The corners in this order: bottom left, top left, top right, bottom right.
  std::array<Vector3, 4> GetLocalCorners() const;
  std::array<Vector3, 4> GetWorldCorners() const;

  // The widget's own material, which the code that set it must keep alive; a sprite without one has that of
  // its atlas. Null for the default material.
  virtual Material* GetMaterial() const { return material_.Get(); }
  void SetMaterial(Material* material);
  // The widget's own material, else the default one. All widgets with the same shader share the default one:
  // copy it to change it.
  Material& GetDrawnMaterial() const;
  virtual Texture* GetMainTexture() const { return nullptr; }
  // The shader of the widget's own material, else the one from SetShader, else the default one. Null when the
  // content has no such shader.
  Shader* GetShader() const;
  // Replaces the widget's own material by the default material for this shader.
  void SetShader(const Shader* shader);
  // The batch in which the widget was last drawn, shared with its neighbours; null when nothing drew it.
  QuadBatch* GetBatch() const { return batch_; }
  // Called in each frame with the material that draws the widget. Without an own material the widget gets a
  // copy of the default one, so that listeners change only this widget.
  Event<Material&> onRender;

  // Whether the object's box collider gets the size of the widget whenever that changes.
  bool autoResizeBoxCollider = false;
  void ResizeCollider();
  // Whether the object's colliders take touches even while the widget's own alpha is 0.
  bool touchableWhenInvisible = false;

  // The nearest panel on the widget's object or above it; null when there is none.
  Panel* GetPanel() const;
  // Whether the widget is active and any part of it would be visible.
  bool IsVisible() const;
  // Adds the rectangles to draw, in the widget's own space and colours. The alpha of objects above is applied
  // afterwards.
  virtual void Fill(std::vector<QuadBatch::Corner>& /*corners*/) {}
  // Call it after any change that affects `Fill`.
  void MarkChanged();
  // Makes all widgets draw again, still in this frame.
  static void RedrawAll();
  // A number that rises at least once in each drawn frame.
  static uint64_t GetFrame() { return anchorPass_; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  Widget() = default;

 private:
  friend class Panel;
  // The panel and the widget above this widget in the hierarchy. They are found again when a pose or the
  // hierarchy has changed.
  struct Links {
    uint64_t poseVersion = 0;
    uint64_t structureVersion = 0;
    Ref<Panel> panel;
    Ref<Widget> above;  // the nearest widget among the parent objects, even if another panel draws it
    Matrix toPanel;
  };
  // The widget and the panel on the object that an anchor refers to; each may be null.
  struct Target {
    Ref<Widget> widget;
    Ref<Panel> panel;
  };

  void Link() const;
  void FollowAnchors(uint64_t pass);
  static void FollowAnchorsBelow(const Transform& content, uint64_t pass);
  void HoldSides();
  uint64_t FindTargets();
  void RectChanged();
  // What the panel must update after `Redraw`: nothing, the widget's corners, or all batches.
  enum class Redrawn { Nothing, Corners, Batches };
  Redrawn Redraw(float panelAlpha);
  Material& ChooseMaterial();

  int32_t width_ = 100;
  int32_t height_ = 100;
  int32_t depth_ = 0;
  Color color_;
  Pivot pivot_ = Pivot::Center;
  Anchor left_, bottom_, right_, top_;
  Ref<Material> material_;
  std::string shader_;

  // `structureVersion_` rises whenever the tree of widgets and panels may have changed, `lastRectVersion_`
  // whenever a rectangle has.
  static inline uint64_t structureVersion_ = 1;
  static inline uint64_t lastRectVersion_ = 1;
  static inline uint64_t anchorPass_ = 0;
  static inline bool redrawAll_ = false;
  mutable Links links_;
  uint64_t rectVersion_ = 1;
  uint64_t followedPass_ = 0;
  uint64_t anchorPoseVersion_ = 0;
  uint64_t anchorRectVersion_ = 0;
  uint64_t targetsFoundVersion_ = 0;
  std::array<Target, 4> targets_;

  Ref<Panel> drawnBy_;
  QuadBatch* batch_ = nullptr;
  size_t batchIndex_ = 0;
  std::vector<QuadBatch::Corner> corners_;  // in the space of its panel
  Ref<Material> drawnMaterial_;
  Ref<Texture> drawnTexture_;
  std::unique_ptr<Material> privateMaterial_;
  float fade_ = -1;
  int64_t enableOrder_ = 0;  // a number that rises with each widget that is enabled
  bool changed_ = true;
  mutable bool moved_ = true;
};
void DescribeType(TypeBuilder<Widget::Pivot>& type);

// The lowest depth above all active widgets on and below an object; 0 when there are none.
int32_t NextDepth(const SceneObject& root);
// The box around all active widgets on and below `content`, in the space of `relativeTo`. On a page that is
// hidden as a whole, widgets count as if the page was shown, so that it can be laid out in advance. Of
// clipping panels below `content`, such as lists, only what they show counts.
Bounds BoundsOf(Transform& relativeTo, Transform& content, bool includeInactive = false);
// The same for `content` that may itself be such a list.
Bounds ShownBoundsOf(Transform& relativeTo, Transform& content);

}  // namespace engine::ui
