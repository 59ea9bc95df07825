// A rectangle of the interface: its size, its place among its neighbours and its colour. Sprites, labels and
// pictures derive from it and say what stands in it; the panel above draws them.
#pragma once

#include <array>

#include "engine/Component.h"
#include "engine/stage/rendering/Bounds.h"
#include "engine/stage/rendering/QuadBatch.h"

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
  // One side held at a place of another object's rectangle: of a widget, else of a panel, else the object
  // itself as a point.
  struct Anchor {
    static void Describe(TypeBuilder<Anchor>& type);
    Ref<Transform> target;
    float relative = 0;  // 0 left or bottom, 1 right or top
    int32_t absolute = 0;
  };
  static void Describe(TypeBuilder<Widget>& type);

  int32_t GetWidth() const { return width_; }
  int32_t GetHeight() const { return height_; }
  void SetWidth(int32_t width) { SetSize(width, height_); }
  void SetHeight(int32_t height) { SetSize(width_, height); }
  // The pivot stays where it is.
  virtual void SetSize(int32_t width, int32_t height);
  // In its panel the lowest is drawn first.
  int32_t GetDepth() const { return depth_; }
  void SetDepth(int32_t depth);
  Color GetColor() const { return color_; }
  void SetColor(Color color);
  float GetAlpha() const { return color_.a; }
  void SetAlpha(float alpha);
  // Times that of all widgets and panels above it.
  float GetFinalAlpha() const;
  Pivot GetPivot() const { return pivot_; }
  // The rectangle stays where it is, so the object moves.
  void SetPivot(Pivot pivot);
  // From (0, 0) at the bottom left to (1, 1).
  Vector2 GetPivotOffset() const;

  bool IsAnchored() const;
  // All four sides to one object, so many pixels from its left, bottom, right and top.
  void SetAnchor(Transform* target, int32_t left, int32_t bottom, int32_t right, int32_t top);
  void SetAnchors(Anchor left, Anchor bottom, Anchor right, Anchor top);
  const Anchor& GetLeftAnchor() const { return left_; }
  const Anchor& GetBottomAnchor() const { return bottom_; }
  const Anchor& GetRightAnchor() const { return right_; }
  const Anchor& GetTopAnchor() const { return top_; }
  // Takes place and size from the anchors now. Each frame does so too.
  void UpdateAnchors();

  // Bottom left, top left, top right, bottom right.
  std::array<Vector3, 4> GetLocalCorners() const;
  std::array<Vector3, 4> GetWorldCorners() const;

  // None for the ordinary one. Whoever sets one keeps it.
  Material* GetMaterial() const { return material_.Get(); }
  void SetMaterial(Material* material);
  virtual Texture* GetMainTexture() const { return nullptr; }
  // Of its material, else the one set here, else the ordinary one.
  Shader* GetShader() const;
  void SetShader(Shader* shader);
  // What it was drawn with last: its batch, shared with its neighbours; null when nothing drew it.
  QuadBatch* GetBatch() const { return batch_; }
  // Called with the batch's material each time before the panel hands it over.
  Event<Material&> onRender;

  // The collider of the object gets this size whenever it changes.
  bool autoResizeBoxCollider = false;
  void ResizeCollider();

  // The nearest above it or on its own object; null when there is none.
  Panel* GetPanel() const;
  // Whether it is active and something of it would show.
  bool IsVisible() const;
  // Adds what is to be drawn, in its own space.
  virtual void Fill(std::vector<QuadBatch::Corner>& /*corners*/) {}
  // Everything that changes the result of Fill says so.
  void MarkChanged();

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  Widget() = default;

 private:
  friend class Panel;
  int32_t width_ = 100;
  int32_t height_ = 100;
  int32_t depth_ = 0;
  Color color_;
  Pivot pivot_ = Pivot::Center;
  Anchor left_, bottom_, right_, top_;
  Ref<Material> material_;
  std::string shader_;
  Ref<Panel> panel_;
  QuadBatch* batch_ = nullptr;
  bool changed_ = true;
};
void DescribeType(TypeBuilder<Widget::Pivot>& type);

// The depth above all active widgets on and below an object; 0 when there are none.
int32_t NextDepth(const SceneObject& root);
// Around all active widgets on and below `content`, in the space of `relative_to`.
Bounds BoundsOf(Transform& relative_to, Transform& content, bool include_inactive = false);

}  // namespace engine::ui
