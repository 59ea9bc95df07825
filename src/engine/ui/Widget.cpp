/*
 * Holds the size, looks and panel of a widget and turns them into corners that the panel can draw.
 * Setters draw nothing: they raise `changed_` or tell the panel to sort, and `Redraw` later
 * refills the corners and reports how much the panel must update. `Link` caches the panel and the
 * widget above, with the matrix into the panel's space, until a version number changes; alpha,
 * visibility and drawing go through it first. The functions at the end measure whole branches of
 * the hierarchy for layout.
 */
#include "engine/ui/Widget.h"

#include <map>

#include "engine/As.h"
#include "engine/SceneObject.h"
#include "engine/scene/physics/EngineCollider.h"
#include "engine/ui/Panel.h"
#include "engine/ui/SpaceMap.h"
#include "engine/ui/input/FlatBoxCollider.h"
#include "engine/ui/layout/ScrollView.h"

namespace engine::ui {
namespace {

constexpr std::string_view kOrdinaryShader = "Unlit/Transparent Colored";
constexpr float kUnseen = 0.001f;

// The default material for a shader: the same for all widgets, so that neighbours share a batch.
Material& GetPlainMaterial(std::string_view shader) {
  // Entries are never removed, so the references handed out stay valid. `std::less<>` lets `find`
  // take a string_view without building a string.
  static std::map<std::string, std::unique_ptr<Material>, std::less<>> all;
  auto found = all.find(shader);
  if (found == all.end()) found = all.emplace(shader, Material::Make(nullptr)).first;
  Material& material = *found->second;
  if (material.GetShaderName().empty()) material.SetShader(Shader::Find(shader));
  return material;
}

}  // namespace

void DescribeType(TypeBuilder<Widget::Pivot>& type) {
  type.Name("Engine.UI.Pivot");
}

void Widget::Anchor::Describe(TypeBuilder<Anchor>& type) {
  using Self = Anchor;
  type.In("Engine.UI").Fields<&Self::target, &Self::relative, &Self::absolute>();
}

void Widget::Describe(TypeBuilder<Widget>& type) {
  using Self = Widget;
  Registry::Add<Material>();
  type.In("Engine.UI").Base<Component>();
  type.Fields<&Self::width_, &Self::height_, &Self::depth_, &Self::color_, &Self::pivot_>();
  type.Field("leftAnchor", &Self::left_).Field("bottomAnchor", &Self::bottom_);
  type.Field("rightAnchor", &Self::right_).Field("topAnchor", &Self::top_);
  type.Fields<&Self::material_, &Self::shader_, &Self::autoResizeBoxCollider>();
  type.Property("width", &Self::GetWidth, &Self::SetWidth);
  type.Property("height", &Self::GetHeight, &Self::SetHeight);
  type.Property("depth", &Self::GetDepth, &Self::SetDepth);
  type.Property("color", &Self::GetColor, &Self::SetColor);
  type.Property("alpha", &Self::GetAlpha, &Self::SetAlpha).Property("finalAlpha", &Self::GetFinalAlpha);
  type.Property("pivot", &Self::GetPivot, &Self::SetPivot).Property("pivotOffset", &Self::GetPivotOffset);
  type.Property("material", &Self::GetMaterial, &Self::SetMaterial);
  type.Property("mainTexture", &Self::GetMainTexture);
  type.Property("shader", &Self::GetShader, &Self::SetShader);
  type.Property("panel", &Self::GetPanel).Property("isVisible", &Self::IsVisible);
  type.Property("isAnchored", &Self::IsAnchored);
  type.Properties<&Self::autoResizeBoxCollider>();
  type.Methods<&Self::SetSize, &Self::SetAnchor, &Self::UpdateAnchors, &Self::ResizeCollider,
               &Self::MarkChanged>();
}

// ---- Rectangle

void Widget::RectChanged() {
  // One counter serves all widgets, so the new number is the highest of all, and a widget anchored
  // to this one sees that its target has changed.
  rectVersion_ = ++lastRectVersion_;
  changed_ = true;
  if (autoResizeBoxCollider) ResizeCollider();
}

void Widget::SetSize(int32_t width, int32_t height) {
  width = std::max(width, 0);
  height = std::max(height, 0);
  if (width == width_ && height == height_) return;
  width_ = width;
  height_ = height;
  RectChanged();
}

void Widget::SetPivot(Pivot pivot) {
  if (pivot == pivot_) return;
  const Vector2 before = GetPivotOffset();
  pivot_ = pivot;
  const Vector2 shift = GetPivotOffset() - before;
  Transform& own = GetTransform();
  const Vector3 moved{shift.x * static_cast<float>(width_), shift.y * static_cast<float>(height_), 0};
  // The shift is in the widget's own space but the position in the parent's, hence scale and
  // rotation. Without these, a widget of 100 by 40 that goes from Center (0.5, 0.5) to TopLeft (0,
  // 1) moves by (-50, 20).
  own.SetLocalPosition(own.GetLocalPosition() + own.GetLocalRotation() * moved.Scale(own.GetLocalScale()));
  RectChanged();
}

Vector2 Widget::PartOf(Pivot pivot) {
  // Counts on the order of the enum, three to a row from the top: Right is 5, so x is 5 % 3 * 0.5
  // = 1 and y is 1 - 5 / 3 * 0.5 = 0.5.
  const auto place = static_cast<int32_t>(pivot);
  return {static_cast<float>(place % 3) * 0.5f, 1 - static_cast<float>(place / 3) * 0.5f};
}

std::array<Vector3, 4> Widget::GetLocalCorners() const {
  const Vector2 pivot = GetPivotOffset();
  const auto width = static_cast<float>(width_), height = static_cast<float>(height_);
  const float left = -pivot.x * width, bottom = -pivot.y * height;
  const float right = left + width, top = bottom + height;
  return {Vector3{left, bottom, 0}, {left, top, 0}, {right, top, 0}, {right, bottom, 0}};
}

std::array<Vector3, 4> Widget::GetWorldCorners() const {
  const Matrix toWorld = GetTransform().GetLocalToWorld();
  std::array<Vector3, 4> corners = GetLocalCorners();
  for (Vector3& corner : corners) corner = toWorld.Point(corner);
  return corners;
}

void Widget::ResizeCollider() {
  const auto corners = GetLocalCorners();
  // Corners 0 and 2 lie opposite each other. The centre is the origin only for the pivot Center:
  // at 100 by 40 with TopLeft it is (50, -20).
  const Vector3 center = (corners[0] + corners[2]) * 0.5f;
  const Vector2 size{static_cast<float>(width_), static_cast<float>(height_)};
  if (auto* const box = GetSceneObject().GetComponent<BoxCollider>()) {
    box->center = {center.x, center.y, box->center.z};
    box->size = {size.x, size.y, box->size.z};
  }
  if (auto* const box = GetSceneObject().GetComponent<FlatBoxCollider>()) {
    box->offset = {center.x, center.y};
    box->size = size;
  }
}

// ---- Looks

void Widget::SetDepth(int32_t depth) {
  if (depth == depth_) return;
  depth_ = depth;
  if (Panel* const panel = drawnBy_.Get()) panel->sort_ = true;
}

void Widget::SetColor(Color color) {
  if (color == color_) return;
  color_ = color;
  // Widgets below needn't be told of a new alpha: their `Redraw` notices it as another `fade`.
  changed_ = true;
}

void Widget::SetAlpha(float alpha) {
  SetColor({color_.r, color_.g, color_.b, alpha});
}

void Widget::SetMaterial(Material* material) {
  material_ = material;
  changed_ = true;
}

Shader* Widget::GetShader() const {
  if (const Material* const material = GetMaterial()) return material->GetShader();
  return Shader::Find(shader_.empty() ? kOrdinaryShader : shader_);
}

void Widget::SetShader(const Shader* shader) {
  // Keeps only the name; null leaves it empty, which stands for the ordinary shader. The own
  // material must go as well, because `GetShader` and `GetDrawnMaterial` prefer it.
  shader_ = shader ? shader->name : "";
  SetMaterial(nullptr);
}

Material& Widget::GetDrawnMaterial() const {
  if (Material* const material = GetMaterial()) return *material;
  return GetPlainMaterial(shader_.empty() ? kOrdinaryShader : shader_);
}

void Widget::MarkChanged() {
  changed_ = true;
}

void Widget::RedrawAll() {
  for (Widget* const widget : Get()) widget->changed_ = true;
  redrawAll_ = true;
}

// ---- Panel and widget above

void Widget::Link() const {
  const uint64_t pose = GetTransform().GetPoseVersion();
  if (links_.poseVersion == pose && links_.structureVersion == structureVersion_) return;
  links_.poseVersion = pose;
  links_.structureVersion = structureVersion_;
  links_.panel = nullptr;
  links_.above = nullptr;
  Matrix toPanel;
  // Starts at the widget's own object, since a panel may sit there, but takes the widget above
  // only from parents. Stops once both are found.
  for (const Transform* at = &GetTransform(); at; at = at->GetParent()) {
    if (at != &GetTransform() && !links_.above) links_.above = at->GetSceneObject().GetComponent<Widget>();
    if (links_.panel) {
      if (links_.above) break;
      continue;
    }
    links_.panel = at->GetSceneObject().GetComponent<Panel>();
    if (links_.panel) continue;
    // Only poses below the panel go into the matrix: a widget at x 10, under an object at x 5,
    // under the panel, ends up at 15.
    toPanel = Matrix::Pose(at->GetLocalPosition(), at->GetLocalRotation(), at->GetLocalScale()) * toPanel;
  }
  // Compare exactly: if panel and widget moved together, the matrix stays the same bit by bit, and nothing
  // must be redrawn.
  const Matrix& before = links_.toPanel;
  const auto same = [](Vector3 a, Vector3 b) { return a.x == b.x && a.y == b.y && a.z == b.z; };
  if (same(toPanel.x, before.x) && same(toPanel.y, before.y) && same(toPanel.z, before.z) &&
      same(toPanel.t, before.t))
    return;
  // `moved_` stays set until `Redraw` clears it, so a move first noticed by a mere getter isn't
  // lost.
  links_.toPanel = toPanel;
  moved_ = true;
}

Panel* Widget::GetPanel() const {
  Link();
  return links_.panel.Get();
}

float Widget::GetInheritedAlpha() const {
  Link();
  const Widget* const above = links_.above.Get();
  if (!above) return 1;
  // Must come before the next line, because it brings `above->links_` up to date. A widget above
  // that belongs to another panel ends the chain with 1.
  const float inherited = above->GetInheritedAlpha();
  return above->links_.panel == links_.panel ? above->color_.a * inherited : 1;
}

float Widget::GetFinalAlpha() const {
  const Panel* const panel = GetPanel();
  return color_.a * GetInheritedAlpha() * (panel ? panel->GetFinalAlpha() : 1);
}

bool Widget::IsVisible() const {
  if (!IsActiveAndEnabled() || GetFinalAlpha() <= kUnseen) return false;
  const Panel* const panel = GetPanel();
  return panel && panel->IsVisible(*this);
}

void Widget::OnCreated() {
  if (autoResizeBoxCollider) ResizeCollider();
}

void Widget::OnEnabled() {
  static int64_t last = 0;
  Join(*this);
  enableOrder_ = ++last;
  changed_ = true;
  // Widgets below may now have another widget above them. Without children there are none, and the
  // cached links of all widgets are spared.
  if (GetTransform().GetChildCount() > 0) ++structureVersion_;
}

void Widget::OnDisabled() {
  ActiveList<Widget>::Leave();
  // Tells the panel while `drawnBy_` still leads to it. The pointer to its batch must not stay
  // behind afterwards.
  if (Panel* const panel = drawnBy_.Get()) panel->Leave(*this);
  drawnBy_ = nullptr;
  batch_ = nullptr;
  if (GetTransform().GetChildCount() > 0) ++structureVersion_;
}

// ---- Drawing

Material& Widget::ChooseMaterial() {
  // Asks for `material_` and not `GetMaterial`, so that a sprite with the material of its atlas
  // also gets a private copy once someone listens.
  if (material_ || onRender.Empty()) {
    privateMaterial_.reset();
    return GetDrawnMaterial();
  }
  const Material& shared = GetDrawnMaterial();
  if (privateMaterial_) {
    // Undoes what listeners changed last time but keeps the object, so that `Redraw` sees the same
    // material and needs no new batches for it.
    privateMaterial_->CopyFrom(shared);
  } else {
    privateMaterial_ = shared.Copy();
  }
  return *privateMaterial_;
}

Widget::Redrawn Widget::Redraw(float panelAlpha) {
  // Must come before the test below: it calls `Link`, which updates `moved_` and the matrix.
  const float fade = panelAlpha * GetInheritedAlpha();
  const bool listened = !onRender.Empty();
  // The last part catches a listener that came or went since the last drawing, so that the private
  // copy is made or dropped. With an own material there is no such copy.
  if (!changed_ && !moved_ && fade == fade_ && (listened == (privateMaterial_ != nullptr) || material_))
    return Redrawn::Nothing;
  changed_ = moved_ = false;
  fade_ = fade;

  const size_t count = corners_.size();
  corners_.clear();
  if (fade * color_.a > kUnseen) Fill(corners_);
  // Uses 256 and not 255, so that full alpha survives the shift: 255 * 256 >> 8 is 255, while a
  // fade of 0.5 gives 255 * 128 >> 8 = 127.
  const auto scale = static_cast<uint32_t>(std::lround(Clamp01(fade) * 256));
  for (QuadBatch::Corner& corner : corners_) {
    corner.position = links_.toPanel.Point(corner.position);
    corner.color = (corner.color & 0xffffff) | ((corner.color >> 24) * scale >> 8) << 24;
  }
  Material& material = ChooseMaterial();
  Texture* const texture = GetMainTexture();
  // With the same number of corners the panel can keep its batches. A widget that fades out goes,
  // say, from 4 corners to 0 and needs new ones.
  if (drawnMaterial_ == &material && drawnTexture_ == texture)
    return count == corners_.size() ? Redrawn::Corners : Redrawn::Batches;
  drawnMaterial_ = &material;
  drawnTexture_ = texture;
  if (Panel* const panel = drawnBy_.Get()) panel->sort_ = true;
  return Redrawn::Batches;
}

// ---- Functions for many widgets

int32_t NextDepth(const SceneObject& root) {
  // Starts at the lowest number rather than 0, so that depths of -5 and -3 give -2.
  int32_t depth = std::numeric_limits<int32_t>::min();
  for (const Widget* const widget : root.GetComponentsInChildren<Widget>()) {
    if (widget->IsEnabled()) depth = std::max(depth, widget->GetDepth());
  }
  return depth == std::numeric_limits<int32_t>::min() ? 0 : depth + 1;
}

namespace {

// Collects the corners of widgets in the space of one object.
struct Measure {
  const Transform& relativeTo;
  bool includeInactive;
  std::vector<Vector3> points{};

  void Add(const Transform& at) {
    for (const Component* const component : at.GetSceneObject().GetComponents()) {
      const Widget* const widget = As<Widget>(component);
      if (!widget || (!includeInactive && !widget->IsEnabled())) continue;
      const Matrix map = MapSpace(at, relativeTo);
      for (const Vector3 corner : widget->GetLocalCorners()) points.push_back(map.Point(corner));
    }
    for (const Transform* const child : at.GetChildren()) {
      // Asks for the object's own switch, not its parents', so that a page hidden from above can
      // still be measured.
      if (includeInactive || child->GetSceneObject().IsActiveSelf()) AddShown(*child);
    }
  }

  // Like `Add`, but leaves out what a panel on the object cuts off.
  void AddShown(const Transform& at) {
    const Panel* const panel = at.GetSceneObject().GetComponent<Panel>();
    if (!panel || !panel->IsEnabled() || !panel->IsClipping()) return Add(at);
    // Measures in the panel's own space first, because the clip rectangle is compared there.
    Measure inside{at, includeInactive};
    inside.Add(at);
    if (inside.points.empty()) return;
    const Bounds content = Bounds::Around(inside.points);
    const auto* const view = panel->GetComponent<ScrollView>();
    // A list that is held beyond its end counts as if it had sprung back.
    const Vector3 back = view ? view->FindWayBack(content) : Vector3();
    const Vector3 from = content.GetMin() + back, to = content.GetMax() + back;
    const auto [windowFrom, windowTo] = panel->GetClipRectangle();
    const Vector2 low{std::max(from.x, windowFrom.x), std::max(from.y, windowFrom.y)};
    const Vector2 high{std::min(to.x, windowTo.x), std::min(to.y, windowTo.y)};
    // Nothing of the content lies in the window. Otherwise the overlap counts: content from -50 to
    // 300 in a window from 0 to 200 gives 0 to 200.
    if (low.x > high.x || low.y > high.y) return;
    const Matrix map = MapSpace(at, relativeTo);
    for (const Vector3 corner :
         {Vector3{low.x, low.y, 0}, {low.x, high.y, 0}, {high.x, high.y, 0}, {high.x, low.y, 0}})
      points.push_back(map.Point(corner));
  }
};

}  // namespace

Bounds BoundsOf(Transform& relativeTo, Transform& content, bool includeInactive) {
  Measure measure{relativeTo, includeInactive};
  // An object measured in its own space counts even when it is switched off itself. `Add` ignores
  // clipping by a panel on `content`, but not by those below.
  if (includeInactive || &content == &relativeTo || content.GetSceneObject().IsActiveSelf())
    measure.Add(content);
  return Bounds::Around(measure.points);
}

Bounds ShownBoundsOf(Transform& relativeTo, Transform& content) {
  Measure measure{relativeTo, false};
  // Starts with `AddShown`, so that a panel on `content` itself cuts too.
  if (content.GetSceneObject().IsActiveSelf()) measure.AddShown(content);
  return Bounds::Around(measure.points);
}

}  // namespace engine::ui
