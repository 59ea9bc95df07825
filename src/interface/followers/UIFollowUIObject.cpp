/*
 * Recalculates the effect's place in each frame from the widget's present position; if no place
 * can be found, the effect stays where it was.
 */
#include "interface/followers/UIFollowUIObject.h"

#include "interface/toolkit/UIUtils.h"

namespace interface {

void UIFollowUIObject::Describe(engine::TypeBuilder<UIFollowUIObject>& type) {
  type.Base<Component>();
  type.Fields<&UIFollowUIObject::uiObject, &UIFollowUIObject::fxPlane>();
}

void UIFollowUIObject::OnFrame() {
  engine::Vector3 place;
  if (uiObject && UIUtils::TryGetFXPos(GetSceneObject(), fxPlane, *uiObject, place))
    GetTransform().SetPosition(place);
}

}  // namespace interface
