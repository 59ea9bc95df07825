/*
 * Places the object anew after each update of the text, as the text's size may have changed.
 */
#include "interface/richtext/AutoPositionByHTML.h"

namespace interface {

void AutoPositionByHTML::Describe(engine::TypeBuilder<AutoPositionByHTML>& type) {
  using Self = AutoPositionByHTML;
  type.Base<Component>().Fields<&Self::html, &Self::anchorTarget, &Self::anchorX, &Self::anchorY>();
}

void AutoPositionByHTML::OnCreated() {
  if (html && anchorTarget) Listen(html->onUpdated, &AutoPositionByHTML::OnUpdated);
}

void AutoPositionByHTML::OnUpdated() {
  if (!html || !anchorTarget) return;
  const engine::Vector2 size = html->GetTextSize();
  engine::Transform& own = GetTransform();
  engine::Vector3 place = own.GetWorldToLocal().Direction(anchorTarget->GetPosition());
  // The shift follows the object's own axes. A text 200 wide moves left by 0 for `Left`, 100 for
  // `Center` and 200 for `Right`.
  place.x -= size.x * 0.5f * static_cast<float>(anchorX);
  place.y += size.y * 0.5f * static_cast<float>(anchorY);
  own.SetPosition(own.GetLocalToWorld().Direction(place));
}

}  // namespace interface
