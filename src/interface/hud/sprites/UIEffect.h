// Turns a sprite grey, or lets a gleam of light cross it from time to time.
#pragma once

#include "interface/hud/sprites/SpriteMaterial.h"

namespace interface {

class UIEffect final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIEffect>& type);

  bool overrideGlobalSetting = false;  // if false, the next two values come from `UIGlobalSettings`
  float timeInteval = 5;               // seconds of pause before the light crosses the sprite again
  int32_t flowTimes = 2;               // how often the light crosses the sprite between two pauses
  float speedX = -0.4f;                // speed of the light in sprite widths per second
  float speedY = 0;

  bool isGray() const { return isGray_; }
  void isGray(bool value) { isGray_ = value; }
  bool isFlow() const { return isFlow_; }
  void isFlow(bool value) { isFlow_ = value; }
  bool isSweeping() const { return isActiveFlow_; }
  void FlowStart();
  void FlowEnd() { isActiveFlow_ = isFlowUpdate_ = false; }

  void OnCreated() override { Setup(); }
  void OnEnabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // Values last sent to the shader.
  struct Look {
    float speedX = 0, speedY = 0;
    bool isGray = false, isFlowing = false;
    int32_t flowTimes = 0;
    float timeInteval = 0;
    bool operator==(const Look&) const = default;
  };

  static float NowSeconds();
  void Setup();
  engine::ui::Sprite* FindSprite() const;
  void ReplaceSprite();
  void UpdateMaterial();
  void UpdateFlow();

  std::unique_ptr<engine::Material> mat_;
  engine::Ref<engine::ui::Sprite> sprite_;
  std::string spriteNamePre_;
  Look shown_;
  float timeStart_ = 0;
  bool isGray_ = false;
  bool isFlow_ = false;
  bool isFlowPre_ = false;
  bool isActiveFlow_ = false;  // the light is crossing the sprite
  bool isFlowUpdate_ = false;  // the light crosses the sprite again and again, with pauses
};

}  // namespace interface
