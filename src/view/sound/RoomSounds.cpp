/*
 * Passes requests from stage nodes and skills on to `SoundManager::Instance`, and drops them if
 * there is none. The music nodes start or fade out music, while `StateSkillSound` remembers its
 * last sound and source to stop them before the next.
 */
#include "view/sound/RoomSounds.h"

#include "battle/stage/MatchTime.h"
#include "engine/Guard.h"
#include "view/sound/SoundManager.h"

namespace battle {

void RoomPlayAudioBehavoir::Describe(engine::TypeBuilder<RoomPlayAudioBehavoir>& type) {
  using Self = RoomPlayAudioBehavoir;
  type.Base<RoomBehavior>();
  type.Fields<&Self::audioVolume, &Self::delay, &Self::clip>();
}

void RoomPlayAudioBehavoir::OnActivatedInternal() {
  // Keeps the present `run()`. If it has changed when the delay is over, the callback belongs to
  // an earlier run and must not start music.
  AfterMatchTime(*this, delay, [this, started = run()] {
    if (IsActivated() && started == run() && SoundManager::Instance)
      SoundManager::Instance->PlayMusic(clip, audioVolume, 0, 0);
  });
}

void RoomFadeOutAudioBehavior::OnActivatedInternal() {
  engine::Guard("Sounds", [] {
    if (SoundManager::Instance) SoundManager::Instance->FadeOutMusic(0.0f);
  });
  // Stands outside the guard, so the node also ends without a manager.
  End();
}

void StateSkillSound::Describe(engine::TypeBuilder<StateSkillSound>& type) {
  type.Base<Component>().Methods<&StateSkillSound::PlayeSound>();
  type.StaticProperty("Instance", [] { return Instance.Get(); });
}

void StateSkillSound::PlayeSound(engine::SceneObject* /*character*/, const std::string& eventName) {
  SoundManager* const sounds = SoundManager::Instance.Get();
  if (!sounds) return;
  if (!curName.empty()) sounds->StopAudio(curAudioSource.Get(), curName, false);
  curName = eventName;
  curAudioSource = sounds->PlaySound(&GetSceneObject(), {eventName}, 1, 0, 0);
}

void PlayerAudioInfo::Describe(engine::TypeBuilder<PlayerAudioInfo>& type) {
  using Self = PlayerAudioInfo;
  type.InertFields<&Self::runAudioInfos, &Self::dodgeAudioInfos, &Self::deadAudioInfos>();
}

}  // namespace battle
