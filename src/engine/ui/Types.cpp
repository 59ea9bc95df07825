/*
 * Hands the toolkit's classes to the engine's type registration in four groups: drawing, input,
 * layout and tweens. Widget isn't among them: its constructor is protected, so only classes
 * derived from it can be created.
 */
#include "engine/ui/Types.h"

#include "engine/ui/Area.h"
#include "engine/ui/Label.h"
#include "engine/ui/Localization.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Root.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/input/Button.h"
#include "engine/ui/input/ClickSound.h"
#include "engine/ui/input/DragDropItem.h"
#include "engine/ui/input/EventListener.h"
#include "engine/ui/input/FlatBoxCollider.h"
#include "engine/ui/input/InputField.h"
#include "engine/ui/input/PointerCamera.h"
#include "engine/ui/input/ScrollBar.h"
#include "engine/ui/input/Toggle.h"
#include "engine/ui/layout/CenterOnChild.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/SafeArea.h"
#include "engine/ui/layout/ScrollDrag.h"
#include "engine/ui/layout/Table.h"
#include "engine/ui/tween/TweenPlayer.h"
#include "engine/ui/tween/Tweens.h"

namespace engine::ui {

void RegisterTypes() {
  AddTypes<Root, Panel, Area, Sprite, Label, Localization, Picture>();

  // ProgressBar, Slider and, below, ScrollView have no include of their own in this list. They
  // come in through the other headers, which must go on providing them.
  AddTypes<PointerCamera, FlatBoxCollider, EventListener, Button, ClickSound, Toggle, ProgressBar, Slider,
           ScrollBar, DragDropItem, InputField>();

  AddTypes<Table, Grid, ScrollView, ScrollDrag, CenterOnChild, SafeArea>();

  AddTypes<TweenPosition, TweenRotation, TweenScale, TweenAlpha, TweenColor, TweenWidth, TweenHeight,
           TweenPlayer>();
}

}  // namespace engine::ui
