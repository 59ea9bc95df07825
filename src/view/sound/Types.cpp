/*
 * Hands the sound components, the two music nodes and the struct `PlayerAudioInfo` to the engine
 * in one call.
 */
#include "view/sound/Types.h"

#include "view/sound/AudioEventListener.h"
#include "view/sound/RoomSounds.h"
#include "view/sound/SoundManager.h"

namespace battle {

void RegisterSoundTypes() {
  engine::AddTypes<SoundManager, AudioEventSource, AudioEventListener, RoomPlayAudioBehavoir,
                   RoomFadeOutAudioBehavior, StateSkillSound, ButtonSound, PlayerAudioInfo>();
}

}  // namespace battle
