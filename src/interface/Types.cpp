#include "interface/Types.h"

#include "interface/controls/BattleButtons.h"
#include "interface/controls/PlayerController.h"
#include "interface/controls/SkillWidgets.h"
#include "interface/controls/UIFingerControl.h"
#include "interface/debug/CalcFPS.h"
#include "interface/debug/LogViewer.h"
#include "interface/debug/ProfilerManager.h"
#include "interface/debug/ScreenDebug.h"
#include "interface/debug/TestScenes.h"
#include "interface/dialogue/ShowTextLiterally.h"
#include "interface/dialogue/UIDialogue3DHandler.h"
#include "interface/followers/AutoDeactive.h"
#include "interface/followers/Billboard.h"
#include "interface/followers/Follower.h"
#include "interface/followers/UIFollowTargetEx.h"
#include "interface/followers/UIFollowUIObject.h"
#include "interface/heads/CharacterHeadInfo.h"
#include "interface/hud/BattleUI.h"
#include "interface/hud/arrows/ChaosFightUI.h"
#include "interface/hud/arrows/MapIndicator.h"
#include "interface/hud/arrows/UIBattlePrompt.h"
#include "interface/hud/sprites/HpBar.h"
#include "interface/hud/sprites/UIEffect.h"
#include "interface/hud/sprites/UIParticle.h"
#include "interface/hud/sprites/UISkillEffect.h"
#include "interface/hud/target/CharacterInfoUIHandler.h"
#include "interface/hud/widgets/BattlePVEUI.h"
#include "interface/hud/widgets/HudFloatingText.h"
#include "interface/hud/widgets/RollingMessage.h"
#include "interface/hud/widgets/UIPlayFX.h"
#include "interface/launcher/UILauncher.h"
#include "interface/lists/UIWrapContentPlus.h"
#include "interface/loaders/NPCTextLoader.h"
#include "interface/loaders/UIDynamicLoader.h"
#include "interface/lobby/ClickModel.h"
#include "interface/lobby/ClickableCreature.h"
#include "interface/lobby/CreatureLandUI.h"
#include "interface/lobby/UIAvatarTransform.h"
#include "interface/lobby/UIMoveToNpc.h"
#include "interface/lobby/WorldMap.h"
#include "interface/masks/UICloseMask.h"
#include "interface/materials/AnimateTiledTextureSheet.h"
#include "interface/materials/CharactorImageMask.h"
#include "interface/materials/ColorMask.h"
#include "interface/materials/ColorMaskX.h"
#include "interface/materials/UIMoveTextureUV.h"
#include "interface/materials/UISpecialEffect.h"
#include "interface/richtext/AutoPositionByHTML.h"
#include "interface/richtext/AutoSizeByHTML.h"
#include "interface/richtext/HTMLLink.h"
#include "interface/richtext/HTMLManager.h"
#include "interface/scripts/UILuaHelper.h"
#include "interface/settings/UIGlobalSettings.h"
#include "interface/slots/UICustomDragDropItem.h"
#include "interface/slots/UIInputHelper.h"
#include "interface/slots/UISkillItem.h"
#include "interface/toolkit/CombatTextRoot.h"
#include "interface/toolkit/UIAutoFit.h"
#include "interface/toolkit/UIHelper.h"
#include "interface/toolkit/UIUtils.h"
#include "interface/tutorial/UITutorial.h"
#include "interface/tweens/UIPlayTweenEx.h"
#include "interface/tweens/UITweenerEx.h"
#include "interface/tweens/UITweenerSequence.h"
#include "interface/widgets/ClickBehaviours.h"
#include "interface/widgets/Markers.h"
#include "interface/widgets/ResetPanelAlpha.h"
#include "interface/widgets/TextureBlur.h"
#include "interface/widgets/ToggleButton.h"
#include "interface/widgets/UIAccordion.h"
#include "interface/widgets/UIAnimatedSlider.h"
#include "interface/widgets/UIAnimatedSlides.h"
#include "interface/widgets/UIClickableCollider.h"
#include "interface/widgets/UIForwardAllEvents.h"
#include "interface/widgets/UIToggledCollider.h"

namespace interface {

void RegisterTypes() {
  using engine::Registry;
  Registry::Add<UIUtils>();
  Registry::Add<UIHelper>();
  Registry::Add<UILuaHelper>();
  Registry::Add<CombatTextRoot>();
  Registry::Add<UIAutoFit>();
  Registry::Add<UIWrapContentPlus>();
  Registry::Add<UIDynamicLoader>();
  Registry::Add<NPCTextLoader>();

  Registry::Add<UIGlobalSettings>();
  Registry::Add<UIAnimatedSlider>();
  Registry::Add<UIAnimatedSlides>();
  Registry::Add<UIAccordion>();
  Registry::Add<ToggleButton>();
  Registry::Add<ToggleButtonGroup>();
  Registry::Add<UIToggledCollider>();
  Registry::Add<Tab>();
  Registry::Add<UIFadeAnimationTag>();
  Registry::Add<UIClickableCollider>();
  Registry::Add<UIForwardAllEvents>();
  Registry::Add<LoadRuleUIOnClick>();
  Registry::Add<UIPlaySoundEx>();
  Registry::Add<ResetPanelAlpha>();
  Registry::Add<TextureBlur>();

  Registry::Add<BattleButtons>();
  Registry::Add<PlayerController>();
  Registry::Add<UIJoystickMove>();
  Registry::Add<UIJoystickAttack>();
  Registry::Add<UIJoystickSkill>();
  Registry::Add<UIRotator>();
  Registry::Add<UIFingerControl>();
  Registry::Add<SpriteFill>();
  Registry::Add<LabelText>();
  Registry::Add<UISkillItem>();
  Registry::Add<UISkillDragDropItem>();
  Registry::Add<UISkillSlotItem>();
  Registry::Add<UICustomDragDropItem>();
  Registry::Add<UIInputHelper>();

  Registry::Add<UIFollowTarget>();
  Registry::Add<UIFollowTargetEx>();
  Registry::Add<Follower>();
  Registry::Add<UIFollowUIObject>();
  Registry::Add<Billboard>();
  Registry::Add<BillboardUI>();
  Registry::Add<AutoDeactive>();

  Registry::Add<CharacterHeadInfo>();
  Registry::Add<UISplitGrid>();
  Registry::Add<Dialogue3DHandler>();
  Registry::Add<UIDialogue3DHandler>();
  Registry::Add<ShowTextLiterally>();

  Registry::Add<BattleUI>();
  Registry::Add<CombatTextStack>();
  Registry::Add<CharacterInfoUIHandler>();
  Registry::Add<ChaosFightUI>();
  Registry::Add<UIBattlePrompt>();
  Registry::Add<MapIndicator>();
  Registry::Add<RollingMessage>();
  Registry::Add<RollingMessage::State>();
  Registry::Add<HudFloatingText>();
  Registry::Add<BattlePVEUI>();
  Registry::Add<UIPlayFX>();
  Registry::Add<HpBar>();
  Registry::Add<UISkillEffect>();
  Registry::Add<UIEffect>();
  Registry::Add<UIParticle>();

  Registry::Add<ClickableCreature>();
  Registry::Add<CreatureLandUI>();
  Registry::Add<ClickModel>();
  Registry::Add<UIMoveToNpc>();
  Registry::Add<UIAvatarTransform>();
  Registry::Add<WorldMap>();

  Registry::Add<ColorMask>();
  Registry::Add<CharactorImageMask>();
  Registry::Add<ColorMaskX>();
  Registry::Add<AnimateTiledTextureSheet>();
  Registry::Add<UISpecialEffect>();
  Registry::Add<UIMoveTextureUV>();
  Registry::Add<UITutorial>();
  Registry::Add<TutorialMask>();
  Registry::Add<TutorialMaskTrigger>();
  Registry::Add<TutorialEventTrigger>();
  Registry::Add<UICloseMask>();

  Registry::Add<UITweenerEx>();
  Registry::Add<UITweenerSequence>();
  Registry::Add<UIPlayTweenEx>();

  Registry::Add<UILauncher>();
  Registry::Add<HTMLManager>();
  Registry::Add<HTMLLink>();
  Registry::Add<UIHTMLLabel>();
  Registry::Add<AutoPositionByHTML>();
  Registry::Add<AutoSizeByHTML>();

  Registry::Add<CalcFPS>();
  Registry::Add<ProfilerManager>();
  Registry::Add<ScreenDebug>();
  Registry::Add<LogViewer>();
  Registry::Add<FXPlay::Button>();
  Registry::Add<FXPlay::ButtonTime>();
  Registry::Add<DebugScript::FreeController>();
  Registry::Add<DebugScript::TransformGizmos>();
  Registry::Add<DebugScript::TransformGizmosWithChildren>();
  Registry::Add<EffectTest>();
}

}  // namespace interface
