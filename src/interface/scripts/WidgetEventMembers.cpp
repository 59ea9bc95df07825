// Script functions that listen to events of widgets.
#include "engine/Service.h"
#include "engine/ui/Label.h"
#include "engine/ui/input/EventListener.h"
#include "engine/ui/input/Pointers.h"
#include "engine/ui/input/ProgressBar.h"
#include "engine/ui/layout/CenterOnChild.h"
#include "engine/ui/tween/Tweener.h"
#include "interface/scripts/UILuaHelper.h"
#include "interface/slots/UIInputHelper.h"

namespace interface {

using engine::Transform;
using engine::Vector3;
using engine::ui::EventListener;
using engine::ui::ProgressBar;
using engine::ui::ScrollView;
using engine::ui::Tweener;
using scripts::Action;
using scripts::On;

namespace {

using TweenEnded = engine::Delegate<void(Tweener*)>;
using TwoNumbers = engine::Delegate<void(float, float)>;

// If the tweener is null, `f` is dropped without a call.
void TellOnceFinished(Tweener* tweener, const TweenEnded& f) {
  if (tweener) tweener->SetOnFinishedOnce(f);
}

// Looks the easing method up by its name in the enum, without regard to case: "LINEAR" and
// "linear" would find the same entry. The whole name must match, as texts of different length
// aren't equal.
void SetTweenMethod(Tweener* tweener, const std::string& value) {
  const auto isWanted = [&](const engine::EnumName& method) {
    return std::ranges::equal(method.name, value,
                              [](char a, char b) { return std::tolower(a) == std::tolower(b); });
  };
  const auto methods = engine::TypeOf<engine::ui::Easing>().GetEnumNames();
  const auto found = std::ranges::find_if(methods, isWanted);
  // The name is checked before the tweener, so an unknown name throws even if there is no tweener
  // to change.
  if (found == methods.end()) throw std::invalid_argument("There is no easing method \"" + value + "\"");
  if (tweener) tweener->method = static_cast<engine::ui::Easing>(found->value);
}

// A missing bar counts as 0, so a view that scrolls in one direction can still report two numbers.
float ValueOf(const ProgressBar* bar) {
  return bar ? bar->GetValue() : 0;
}

// Calls `func` when a drag of the scroll view has ended. If the view always stops at a child, `func` gets the
// scroll position, otherwise the speed at which the view is still moving.
void OnScrollViewDragFinished(Transform* trans, const TwoNumbers& func) {
  // The callbacks below hold this reference and test it when they run, because the view may have
  // been destroyed by then.
  const engine::Ref<ScrollView> view = On<ScrollView>(trans);
  if (!view) return;
  if (auto* const center = trans->GetSceneObject().GetComponentInChildren<engine::ui::CenterOnChild>(true)) {
    // Assigns the listener instead of adding it, so a second call replaces the first function. The
    // same holds for `onDragFinished` below.
    center->onFinished = [view, func] {
      if (view && func) func(ValueOf(view->GetHorizontalScrollBar()), ValueOf(view->GetVerticalScrollBar()));
    };
    // Leaves `onDragFinished` alone, or else `func` could be called twice for one drag, with
    // numbers of different meaning.
    return;
  }
  view->onDragFinished = [view, func] {
    if (view && func) func(view->GetCurrentMomentum().x, view->GetCurrentMomentum().y);
  };
}

// Returns the link under the current pointer, so it is meant to be called while a click or touch
// is handled. Without a label or a pointer the text is empty.
std::string GetLabelUrl(const engine::ui::Label* label) {
  const auto* const pointer = engine::Service<engine::ui::Pointers>().GetCurrent();
  return label && pointer ? label->GetUrlAt(pointer->point) : std::string();
}

// Converts a script function to the listener type `T`.
template <class T>
T Listener(T func) {
  // The conversion takes place when the script's function is passed as a `T`. The body just hands
  // it back.
  return func;
}

}  // namespace

void UILuaHelper::DescribeWidgetEvents(Builder& type) {
  // Adds to the listeners that are there already. Scripts that register again each time a screen
  // opens will therefore collect calls.
  type.StaticMethod("OnSliderValueChanged", [](Transform* tr, engine::Delegate<void(ProgressBar*)> f) {
    if (auto* const bar = On<ProgressBar>(tr)) bar->onChange.Add(f);
  });
  type.StaticMethod("OnTweenFinished", [](Transform* tr, TweenEnded f) {
    auto* const tweener = On<Tweener>(tr);
    if (tweener) return TellOnceFinished(tweener, f);
    // Without a tweener there is no end to wait for, so the function runs at once with null.
    if (f) f(nullptr);
  });
  // The form for scripts that hold the tweener itself. It differs from the one above when the
  // tweener is missing: the function is then not called.
  type.StaticMethod("OnTweenFinished", &TellOnceFinished);
  // Unlike OnTweenFinished, this sets the listener without the limit to one call, and the callback
  // gets no tweener. If the component is missing, the callback doesn't run.
  type.StaticMethod("ListenFinishOfTweener", [](Transform* owner, Action callback) {
    if (auto* const tweener = On<Tweener>(owner))
      tweener->SetOnFinished([callback](Tweener*) { scripts::Call(callback); });
  });
  type.StaticMethods<&SetTweenMethod, &OnScrollViewDragFinished>();
  // Creates the helper at the first call and uses it again later. A new function replaces the
  // previous one.
  type.StaticMethod("OnInputSubmit", [](Transform* trans, Action func) {
    if (trans) trans->GetSceneObject().GetOrAddComponent<UIInputHelper>().onSubmit = func;
  });
  type.StaticMethod("VoidDelegate", &Listener<EventListener::VoidDelegate>);
  type.StaticMethod("BoolDelegate", &Listener<EventListener::BoolDelegate>);
  type.StaticMethod("FloatDelegate", &Listener<EventListener::FloatDelegate>);
  type.StaticMethod("VectorDelegate", &Listener<EventListener::VectorDelegate>);
  type.StaticMethod("ObjectDelegate", &Listener<EventListener::ObjectDelegate>);
  type.StaticMethod("KeyCodeDelegate", &Listener<EventListener::KeyCodeDelegate>);
  type.StaticMethods<&GetLabelUrl>();
  // Hands over the centre and the full size, not the corners. Bounds from (0, 0) to (100, 40) give
  // the centre (50, 20) and the size (100, 40).
  type.StaticMethod("GetBounds", [](Transform* relativeTo, Transform* content,
                                    engine::Delegate<void(Vector3, Vector3)> callback) {
    if (!relativeTo || !content || !callback) return;
    const engine::Bounds bounds = engine::ui::BoundsOf(*relativeTo, *content);
    callback(bounds.center, bounds.size);
  });
}

}  // namespace interface
