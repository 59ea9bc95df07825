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
  Registry::Add<Root>();
  Registry::Add<Panel>();
  Registry::Add<Area>();
  Registry::Add<Sprite>();
  Registry::Add<Label>();
  Registry::Add<Localization>();
  Registry::Add<Picture>();

  Registry::Add<PointerCamera>();
  Registry::Add<FlatBoxCollider>();
  Registry::Add<EventListener>();
  Registry::Add<Button>();
  Registry::Add<ClickSound>();
  Registry::Add<Toggle>();
  Registry::Add<ProgressBar>();
  Registry::Add<Slider>();
  Registry::Add<ScrollBar>();
  Registry::Add<DragDropItem>();
  Registry::Add<InputField>();

  Registry::Add<Table>();
  Registry::Add<Grid>();
  Registry::Add<ScrollView>();
  Registry::Add<ScrollDrag>();
  Registry::Add<CenterOnChild>();
  Registry::Add<SafeArea>();

  Registry::Add<TweenPosition>();
  Registry::Add<TweenRotation>();
  Registry::Add<TweenScale>();
  Registry::Add<TweenAlpha>();
  Registry::Add<TweenColor>();
  Registry::Add<TweenWidth>();
  Registry::Add<TweenHeight>();
  Registry::Add<TweenPlayer>();
}

}  // namespace engine::ui
