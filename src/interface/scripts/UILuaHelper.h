// Functions with which scripts build all screens: animations, events of widgets, layout, grey pictures,
// locks, badges, effects, screenshots. They do nothing if the object or the component they need is missing.
#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/Sprite.h"

namespace interface {

class UILuaHelper {
 public:
  static void Describe(engine::TypeBuilder<UILuaHelper>& type);

  static constexpr const char* TSPostfix_Gray = " Gray";  // suffix in the name of a shader that draws in grey
  static constexpr const char* AtlasPostfix_Gray = "Gray";  // suffix in the name of a grey atlas
  static constexpr float PickingRayLength = 1000;
  static constexpr const char* FunctionLockName = "FunctionLock";
  static constexpr int32_t PlusDepth = 2;  // a lock icon is drawn this much above the panel that it locks

  // The functions below are for scripts and for C++ code.
  static int32_t GetMaxDepthInChildren(const engine::Transform* root);
  static void SetTextureShader(engine::ui::Widget* tex, bool gray);
  // Loads the sprite's grey or coloured atlas and then shows it. After several calls for a sprite only the
  // last one counts, even if an earlier atlas is loaded later.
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

// Helpers for the other files of this folder.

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
