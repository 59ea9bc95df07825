/*
 * Passes the classes of this layer to engine::AddTypes, in groups that roughly follow the folders
 * of the includes. The classes are given as template arguments only, so no object is created here
 * and nothing is kept between the calls. Each class must be declared by the includes above, though
 * a good number of them have no header of their own name.
 */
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

// A new class needs its include and an entry in one of these lists. Leaving out the entry still
// compiles, so the lack shows only when something looks for the class at run time.
void RegisterTypes() {
  using engine::Registry;
  engine::AddTypes<UIUtils, UIHelper, UILuaHelper, CombatTextRoot, UIAutoFit, UIWrapContentPlus,
                   UIDynamicLoader, NPCTextLoader>();

  // ToggleButtonGroup, Tab, UIFadeAnimationTag, LoadRuleUIOnClick and UIPlaySoundEx come from
  // headers with other names, so search for the class and not for a file.
  engine::AddTypes<UIGlobalSettings, UIAnimatedSlider, UIAnimatedSlides, UIAccordion, ToggleButton,
                   ToggleButtonGroup, UIToggledCollider, Tab, UIFadeAnimationTag, UIClickableCollider,
                   UIForwardAllEvents, LoadRuleUIOnClick, UIPlaySoundEx, ResetPanelAlpha, TextureBlur>();

  // The same goes for the three joystick classes, UIRotator, SpriteFill, LabelText,
  // UISkillDragDropItem and UISkillSlotItem.
  engine::AddTypes<BattleButtons, PlayerController, UIJoystickMove, UIJoystickAttack, UIJoystickSkill,
                   UIRotator, UIFingerControl, SpriteFill, LabelText, UISkillItem, UISkillDragDropItem,
                   UISkillSlotItem, UICustomDragDropItem, UIInputHelper>();

  // UIFollowTarget and UIFollowTargetEx are separate entries, as are Billboard and BillboardUI;
  // one doesn't stand in for the other.
  engine::AddTypes<UIFollowTarget, UIFollowTargetEx, Follower, UIFollowUIObject, Billboard, BillboardUI,
                   AutoDeactive>();

  engine::AddTypes<CharacterHeadInfo, UISplitGrid, Dialogue3DHandler, UIDialogue3DHandler,
                   ShowTextLiterally>();

  // RollingMessage::State is nested in RollingMessage and has an entry of its own beside the outer
  // class.
  engine::AddTypes<BattleUI, CombatTextStack, CharacterInfoUIHandler, ChaosFightUI, UIBattlePrompt,
                   MapIndicator, RollingMessage, RollingMessage::State, HudFloatingText, BattlePVEUI,
                   UIPlayFX, HpBar, UISkillEffect, UIEffect, UIParticle>();

  engine::AddTypes<ClickableCreature, CreatureLandUI, ClickModel, UIMoveToNpc, UIAvatarTransform, WorldMap>();

  engine::AddTypes<ColorMask, CharactorImageMask, ColorMaskX, AnimateTiledTextureSheet, UISpecialEffect,
                   UIMoveTextureUV, UITutorial, TutorialMask, TutorialMaskTrigger, TutorialEventTrigger,
                   UICloseMask>();

  engine::AddTypes<UITweenerEx, UITweenerSequence, UIPlayTweenEx>();

  engine::AddTypes<UILauncher, HTMLManager, HTMLLink, UIHTMLLabel, AutoPositionByHTML, AutoSizeByHTML>();

  // The nested types are listed with their full names, while FXPlay and DebugScript themselves
  // have no entry here. No build switch surrounds this list, so these types are registered in
  // every build that calls this function.
  engine::AddTypes<CalcFPS, ProfilerManager, ScreenDebug, LogViewer, FXPlay::Button, FXPlay::ButtonTime,
                   DebugScript::FreeController, DebugScript::TransformGizmos,
                   DebugScript::TransformGizmosWithChildren, EffectTest>();
}

}  // namespace interface
