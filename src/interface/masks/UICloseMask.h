// A tinted mask behind a panel: a click on the mask closes the panel. While any such mask is shown, the
// characters in the scene are drawn darker.
#pragma once

#include "VTPackSystem/Resource.h"
#include "engine/SceneObject.h"
#include "engine/ui/Sprite.h"
#include "lockstep/states/Effects.h"

namespace interface {

class UICloseMask final : public engine::Component {
 public:
  enum class UIType : int32_t { None, UI, SecondaryUI };
  static void Describe(engine::TypeBuilder<UICloseMask>& type);

  // Set by designers.
  int32_t depth = -1;                              // depth of the mask's sprite
  engine::Ref<engine::SceneObject> closeTarget;    // the panel to close; if unset, this object
  engine::Ref<engine::SceneObject> closeOnButton;  // a button that also closes the panel
  bool closeOnClick = true;
  bool soundEnabled = true;
  bool colorEnabled = true;
  float validationDelay = 0;  // seconds after the panel was opened in which it can't be closed
  // If set, a click on the mask calls this instead of closing the panel.
  engine::Delegate<void()> onClose;

  UIType uiType() const { return uiType_; }
  const std::string& uiName() const { return uiName_; }
  // Closes the panel like a click on the mask, but without the sound.
  void Close();

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void MakeMask();
  engine::Color GetMaskColor() const;
  void ListenTo(engine::SceneObject& clicked);
  void OnMaskClicked(engine::SceneObject* clicked);
  void Count(int32_t change);
  void PlaySound(const battle::AudioEventClip& forUI, const battle::AudioEventClip& forSecondaryUI) const;
  void PlayOpenSound() const;

  UIType uiType_ = UIType::None;
  std::string uiName_;
  bool started_ = false;
  bool counted_ = false;
  bool closeByClick_ = false;
  double validationTime_ = 0;
  VTPackSystem::ResourcePtr loadedRes_;
  static inline int32_t enabledTimes_ = 0;
};

}  // namespace interface
