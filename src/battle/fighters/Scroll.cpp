/*
 * Looks up the scroll's table row, offers the AI named there for loading, and calls the mount when
 * the skill is cast.
 */
#include "battle/fighters/Scroll.h"

#include "battle/data/ItemDataManagers.h"
#include "battle/fighters/Player.h"
#include "engine/base/Log.h"

namespace battle {

void Scroll::Describe(engine::TypeBuilder<Scroll>& type) {
  type.Base<EquipObj>();
}

void Scroll::Init() {
  scrollData = ScrollDataManager::GetScrollData(scrollID);
  if (!scrollData) engine::Log::Warning("Cannot find scrollData scrollID:{0}", scrollID);
}

void Scroll::GetAILoadInfos(AILoadInfos& loadInfos, bool loadAsMainAI) {
  if (scrollData) AddAIToLoad(loadInfos, scrollData->aiName, loadAsMainAI, 0);
}

void Scroll::OnCastSkill(int32_t changeAmmo) {
  EquipObj::OnCastSkill(changeAmmo);
  // Does nothing without a player or when isSelf() is false, so other players' scrolls call no
  // mount here.
  if (player && player->isSelf()) player->CallMount();
}

}  // namespace battle
