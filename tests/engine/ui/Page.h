// A small interface page of 1280 x 720 pixels, and fingers that touch it. The centre of the page is at (0,
// 0).
#pragma once

#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/SceneTypes.h"
#include "engine/ui/Area.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Root.h"
#include "engine/ui/Types.h"
#include "engine/ui/input/PointerCamera.h"
#include "engine/ui/input/Pointers.h"

namespace engine::ui {

// Records the events that it receives, each with the name of its object.
class Hearer final : public Component {
 public:
  // Events reach a component as methods called by name, so each name here is joined to a note of
  // what was heard.
  static void Describe(TypeBuilder<Hearer>& type) {
    using Self = Hearer;
    type.Name("Test.Hearer").Base<Component>();
    type.Method("OnPress", [](Self& self, bool on) { self.Note(on ? "press" : "release"); });
    type.Method("OnClick", [](Self& self) { self.Note("click"); });
    type.Method("OnDoubleClick", [](Self& self) { self.Note("double"); });
    type.Method("OnDragStart", [](Self& self) { self.Note("start"); });
    type.Method("OnDrag", [](Self& self, Vector2 delta) { self.Note("drag" + ToText(delta.x)); });
    type.Method("OnDragEnd", [](Self& self) { self.Note("end"); });
    type.Method("OnDragOver", [](Self& self) { self.Note("over"); });
    type.Method("OnDragOut", [](Self& self) { self.Note("out"); });
    type.Method("OnDrop", [](Self& self, SceneObject* what) { self.Note("drop " + what->GetName()); });
  }
  // Notes the event first and then runs the action, which may change or destroy the object. A test
  // that sets "when" must set the action too, as calling an empty std::function throws.
  void Note(const std::string& what) {
    heard.push_back(GetSceneObject().GetName() + "." + what);
    if (what == when) action(GetSceneObject());
  }
  // Hands over the notes and clears them in one go, so the next call gives only what came after.
  static std::vector<std::string> Taken() { return std::exchange(heard, {}); }
  // Shared by all hearers, which keeps the order of events across objects.
  static inline std::vector<std::string> heard;
  static inline std::string when;
  static inline std::function<void(SceneObject&)> action;
};

struct Page {
  // The first member, so that the types are registered before the world below makes any component.
  // The hearers' static notes outlive a test and are cleared here as well.
  struct WithTypes {
    WithTypes() {
      RegisterSceneTypes();
      RegisterTypes();
      Registry::Add<Hearer>();
      Hearer::heard.clear();
      Hearer::when.clear();
    }
  } types;
  Screen screen;
  Input input;
  Pointers pointers;
  ServiceStandIn<Screen> withScreen{screen};
  ServiceStandIn<Input> withInput{input};
  ServiceStandIn<Pointers> withPointers{pointers};
  World world;
  // From here on each member is built with the help of earlier ones: the camera and the panel both
  // need "top".
  SceneObject& top = world.CreateObject("top");
  Root& root = top.AddComponent<Root>();
  PointerCamera& camera = MakeCamera();
  Panel& panel = MakePanel("panel", top);

  PointerCamera& MakeCamera() {
    SceneObject& object = world.CreateObject("camera", &top.GetTransform());
    auto& seen = object.AddComponent<Camera>();
    seen.settings.orthographic = true;
    seen.settings.orthographicSize = 1;
    // Negative, so that the camera also sees what lies at its own depth, where the page is.
    seen.settings.nearClipPlane = -10;
    return object.AddComponent<PointerCamera>();
  }
  Panel& MakePanel(std::string name, SceneObject& parent) {
    return world.CreateObject(std::move(name), &parent.GetTransform()).AddComponent<Panel>();
  }
  // The place is relative to the parent, or to the page's panel if none is given. Fractions of the
  // size are cut off.
  Area& MakeArea(std::string name, Vector2 place, Vector2 size, int32_t depth = 0,
                 Component* parent = nullptr) {
    Transform& above = parent ? parent->GetTransform() : panel.GetTransform();
    SceneObject& object = world.CreateObject(std::move(name), &above);
    object.GetTransform().SetLocalPosition({place.x, place.y, 0});
    auto& area = object.AddComponent<Area>();
    area.SetSize(static_cast<int32_t>(size.x), static_cast<int32_t>(size.y));
    area.SetDepth(depth);
    return area;
  }
  // One that takes touches and writes down what it hears.
  Area& MakeTarget(std::string name, Vector2 place, Vector2 size, int32_t depth = 0,
                   Component* parent = nullptr) {
    Area& area = MakeArea(std::move(name), place, size, depth, parent);
    area.GetSceneObject().AddComponent<BoxCollider>().size = {size.x, size.y, 0};
    area.GetSceneObject().AddComponent<Hearer>();
    return area;
  }

  // The input takes in the reported touches before the world's frame, which acts on them.
  void Step(double seconds = 0.02) {
    input.BeginFrame();
    world.Frame(seconds);
  }
  void Finger(TouchPhase phase, Vector2 place, int32_t finger = 0) {
    // Tests count from the middle of the page, the screen from its corner: {0, -100} becomes {640,
    // 260}.
    input.ReportTouch(finger, phase, place + Vector2{640, 360});
    Step();
  }
  void Down(Vector2 place, int32_t finger = 0) { Finger(TouchPhase::Began, place, finger); }
  void Move(Vector2 place, int32_t finger = 0) { Finger(TouchPhase::Moved, place, finger); }
  void Up(Vector2 place, int32_t finger = 0) { Finger(TouchPhase::Ended, place, finger); }
  // Down and up are two frames, 0.04 seconds together, at one place, so it is never a drag.
  void Tap(Vector2 place) {
    Down(place);
    Up(place);
  }
};

}  // namespace engine::ui
