// What scripts build every screen with: animations, events of widgets, layout, gray looks, locks, reminders,
// effects, screenshots. Without the object or the component that a member is about, it does nothing.
#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/Sprite.h"

namespace interface {

class UILuaHelper {
 public:
  static void Describe(engine::TypeBuilder<UILuaHelper>& type);

  static constexpr const char* TSPostfix_Gray = " Gray";    // of a gray shader's name
  static constexpr const char* AtlasPostfix_Gray = "Gray";  // of a gray atlas's name
  static constexpr float PickingRayLength = 1000;
  static constexpr const char* FunctionLockName = "FunctionLock";
  static constexpr int32_t PlusDepth = 2;  // of a function lock over the panel that it stands on

  // Members that the program uses itself.
  static int32_t GetMaxDepthInChildren(const engine::Transform* root);
  static void SetTextureShader(engine::ui::Widget* tex, bool gray);
  // Loads the other atlas; of several calls the last one counts, whichever load is done first.
  static void SetSpriteGray(engine::ui::Sprite* spr, bool gray);
  static void SetAtlas(engine::ui::Sprite* spr, engine::Object* atlasObj);
  static std::string SaveScreenShotFile(const std::string& bytes);

 private:
  using Builder = engine::TypeBuilder<UILuaHelper>;
  static void DescribeAnimations(Builder& type);
  static void DescribeWidgetEvents(Builder& type);
  static void DescribeLayout(Builder& type);
  static void DescribeGrayLooks(Builder& type);
  static void DescribeBadges(Builder& type);
  static void DescribeEffects(Builder& type);
  static void DescribeTransforms(Builder& type);
  static void DescribeCapture(Builder& type);
};

// ---- For its parts

namespace scripts {

using Action = engine::Delegate<void()>;

template <class T>
T* On(const engine::Transform* transform) {
  return transform ? transform->GetComponent<T>() : nullptr;
}
inline void Call(const Action& action) {
  if (action) action();
}

}  // namespace scripts

}  // namespace interface
