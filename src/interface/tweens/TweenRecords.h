// The actions in one step of an animation, as designers set them. Numbers are texts: an empty text keeps the
// object's present value.
#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/tween/Easing.h"

namespace interface {

struct TweenRecords {
  struct Position {
    static void Describe(engine::TypeBuilder<Position>& type);
    bool enable = false;
    bool relative = false;
    std::string x{}, y{};
    float duration = 0;
    float delay = 0;
  };
  struct Rotation {
    static void Describe(engine::TypeBuilder<Rotation>& type);
    bool enable = false;
    bool relative = false;
    std::string x{}, y{}, z{};  // degrees
    float duration = 0;
    float delay = 0;
  };
  struct Scale {
    static void Describe(engine::TypeBuilder<Scale>& type);
    bool enable = false;
    bool relative = false;
    std::string x{}, y{};
    float duration = 0;
    float delay = 0;
  };
  struct Alpha {
    static void Describe(engine::TypeBuilder<Alpha>& type);
    bool enable = false;
    float from = 0;
    float to = 0;
    float duration = 0;
    float delay = 0;
  };
  struct WidgetSize {
    static void Describe(engine::TypeBuilder<WidgetSize>& type);
    bool enable = false;
    std::string w{}, h{};  // whole pixels
    float duration = 0;
    float delay = 0;
  };
  struct CloseAction {
    static void Describe(engine::TypeBuilder<CloseAction>& type);
    bool enable = false;
    // The object to hide; if unset, the object of the component that plays the action.
    engine::Ref<engine::SceneObject> target;
    float delay = 0;
  };
  struct EventAction {
    static void Describe(engine::TypeBuilder<EventAction>& type);
    bool enable = false;
    std::string eventName{};
    float delay = 0;  // not used: the event is sent at once
  };
};

// One step of an animation: all its actions start together.
struct TweenStep : TweenRecords {
  static void Describe(engine::TypeBuilder<TweenStep>& type);
  engine::ui::Easing method = engine::ui::Easing::EaseIn;
  Position position;
  Rotation rotation;
  Scale scaling;
  Alpha alpha;
  CloseAction close;
  WidgetSize size;
  EventAction eventAction;
};

}  // namespace interface
