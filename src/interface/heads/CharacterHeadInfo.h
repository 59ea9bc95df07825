// The widget over a fighter's head: name, level, health, shield, ammunition and marks. It finds its parts by
// name when loaded. Parts that a template lacks are skipped.
#pragma once

#include "battle/fighters/Player.h"
#include "interface/heads/AmmoTable.h"
#include "interface/heads/UISplitGrid.h"
#include "interface/widgets/UIAnimatedSlider.h"

namespace engine::ui {
class Picture;
}

namespace interface {

class CharacterHeadInfo final : public battle::HeadInfo {
 public:
  using Color = engine::Color;
  static void Describe(engine::TypeBuilder<CharacterHeadInfo>& type);

  // A bar that shows one value, with an optional text and shadow.
  struct Progress {
    explicit Progress(engine::SceneObject* object);
    explicit operator bool() const { return static_cast<bool>(go); }
    void Update(double cur, double max);
    void Clear();
    engine::Ref<engine::SceneObject> go;
    engine::Ref<engine::ui::ProgressBar> slider;
    engine::Ref<UIAnimatedSlider> anmSlider;
    engine::Ref<engine::ui::Label> label;
    float targetValue = 1;  // the opening animation fills the bar up to this value, from 0 to 1
    bool opening = false;
    // The value and maximum set last during the opening animation. The bar shows them when the animation
    // ends.
    std::optional<std::pair<double, double>> missed;
  };

  // Finds the widget's parts, even if the widget was never active. Later calls do nothing.
  void Load() override;

  battle::Player* player() const { return player_.Get(); }
  void player(battle::Player* value);

  // ---- Texts and pictures
  void SetName(const std::string& name) override;
  void SetTitleName(const std::string& titleName) override;
  void SetLevel(int32_t level) override;
  void SetClassType(int32_t classType);
  void SetHeadIcon(const std::string& headIcon) override;
  void SetSkyArenaIcon(const std::string& skyIcon);
  void SetExpSprite(const battle::PlayerData& playerData);

  // ---- Bars
  void SetHP(double curHP, double maxHP, battle::FightableCharacter& character) override;
  // The first shield bar shows the shield on top of the health. If both together exceed the maximum, set
  // `fillFirstTable` and pass the excess as `curShield`. The first bar is then full, and a second one shows
  // the excess.
  void SetShield(double curHP, double curShield, double maxShield, bool fillFirstTable);
  void OnMaxHpChanged(double curMaxHP);
  void UpdateHpGrid(const battle::FightableCharacter& character);
  void SetResilience(double cur, double max) override;
  void SetArmorHP(float cur, float max);
  void SetTP(double curTP, double maxTP) override;
  void SetCast(float curFrame, float totalFrame);
  void SetAmmoRecoverProgress(float curValue, float maxValue);
  void SetExp(int32_t curExp, int32_t maxExp);
  std::optional<AmmoTable> ammoTableRoot;

  // Shows the widget and fills its health bar ("HP") or its "Resilience" bar from 0 to `targetValue`. Filling
  // a whole bar takes two seconds. Values set meanwhile for these two bars are shown afterwards. Until then
  // `SetArmorHP`, `SetClassType`, `OnMaxHpChanged` and `UpdateHpGrid` do nothing.
  void StartOpenAnimation(float targetValue, std::string_view openType) override;
  bool isOpenAnimation() const { return proHP_.opening || proResilience_.opening; }

  // ---- Colours and marks
  using MaybeColor = std::optional<Color>;
  void SetColorInfo(MaybeColor nameColor, MaybeColor hpColor, MaybeColor resilienceColor, MaybeColor spColor);
  // Chooses the colours by the character's faction.
  void SetColorInfo(const battle::FightableCharacter* character);
  void SetHpTableColor(Color color);
  void SetFriendTip(const battle::FightableCharacter* character);
  engine::Ref<engine::SceneObject> devilsTip;

  engine::Vector3 ammoInitPos{-31, 18.3f, 0};  // local position of the ammunition bar
  // Seconds for which the ammunition bar still shakes.
  float restTime = 0;
  bool isShaking() const { return restTime > 0; }

  void OnCreated() override { Load(); }
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  template <class T>
  T* FindPart(std::string_view name) const;
  // Loads the picture `name` and shows it, unless another name has been written to `wanted` by then.
  void LoadPicture(engine::Ref<engine::ui::Picture>& shown, std::string& wanted, std::string name,
                   bool showWithout);
  void SetColorsInSingleMode(bool isSelf, bool isFriend);
  void SetColorsInTeamMode(const battle::FightableCharacter& character, bool isSelf);
  void UpdateOpenAnimation();
  // Shows the value in the bar, but not before the end of an opening animation.
  void UpdateOpened(Progress& bar, double cur, double max);
  void HideRecoverProgress();

  bool isLoaded_ = false;
  engine::Ref<battle::Player> player_;

  engine::Ref<engine::ui::Label> labTitle_, labName_, labLevel_;
  engine::Ref<engine::ui::Sprite> sprHeadIcon_, sprClassType_;
  engine::Ref<engine::ui::Picture> texHeadIcon_, skyArenaIcon_;
  std::string headIcon_, skyIcon_;  // names of the pictures requested last

  std::optional<HPTable> hpTableRoot_;
  std::optional<ShieldTable> firstShieldTableRoot_, secondShieldTableRoot_;

  Progress proHP_{nullptr}, proResilience_{nullptr}, proCast_{nullptr}, proTP_{nullptr}, proArmorHP_{nullptr},
      ammoRecoverProgress_{nullptr};
  engine::Ref<engine::ui::Sprite> sprHP_, sprResilience_, sprCast_, spriteExp_, spriteExpBg_;
  engine::Ref<engine::ui::Picture> hpTexture_;
  engine::Ref<UISplitGrid> hpGridSplit_;
  int64_t recoverTimer_ = 0;

  engine::Ref<engine::SceneObject> friendTip_;
};

}  // namespace interface
