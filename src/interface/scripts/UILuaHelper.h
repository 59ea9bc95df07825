// Functions with which scripts build every screen: animations, widget events, layout, grey looks, locks,
// badges, effects, screenshots. They do nothing if the object or its component is missing.
#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/Sprite.h"

namespace interface {

class UILuaHelper {
 public:
  static void Describe(engine::TypeBuilder<UILuaHelper>& type);

  static constexpr const char* TSPostfix_Gray = " Gray";    // ends the name of a grey shader
  static constexpr const char* AtlasPostfix_Gray = "Gray";  // ends the name of a grey atlas
  static constexpr float PickingRayLength = 1000;
  static constexpr const char* FunctionLockName = "FunctionLock";
  static constexpr int32_t PlusDepth = 2;  // depth of a lock icon above the panel that it locks

  // Functions that the program itself uses, too.
  static int32_t GetMaxDepthInChildren(const engine::Transform* root);
  static void SetTextureShader(engine::ui::Widget* tex, bool gray);
  // Loads the grey or coloured atlas. Only the latest call for a sprite counts, whatever order the loads
  // finish in.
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
