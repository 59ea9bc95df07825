// Script functions for effects, faces, heads and speech bubbles of characters.
#include "battle/fighters/ports/CharacterView.h"
#include "battle/room/Room.h"
#include "engine/scene/rendering/Renderer.h"
#include "lockstep/loop/LockstepManager.h"
#include "script_bridge/characters/CharacterHelper.h"

namespace script_bridge {

using battle::FXBindType;

namespace {

// Offers each change twice, for a fighter found by name and for one found on a scene object. Both
// variants share one lambda, so they can't drift apart. The script gets true if a fighter was
// found, which says nothing about whether its head looks different afterwards.
template <class T>
void DescribeHead(engine::TypeBuilder<T>& type) {
  const auto setInfo = [](FightableCharacter* fighter, engine::Transform* headInfo, bool ignoreLvFmt) {
    if (fighter) fighter->SetHeadInfo(headInfo, ignoreLvFmt);
    return fighter != nullptr;
  };
  const auto setIcon = [](FightableCharacter* fighter, const std::string& icon) {
    if (fighter) fighter->SetHeadIcon(icon);
    return fighter != nullptr;
  };
  type.StaticMethod("SetHeadInfo", [](std::string name, engine::Transform* headInfo, bool ignoreLvFmt) {
    // Creates a new `setInfo` from its type instead of capturing it, so the registered lambda
    // stays free of captures. This compiles only as long as `setInfo` captures nothing itself. The
    // other functions below rely on the same.
    return decltype(setInfo)()(Named<FightableCharacter>(name), headInfo, ignoreLvFmt);
  });
  type.StaticMethod("SetHeadInfoByCharacter",
                    [](SceneObject* character, engine::Transform* headInfo, bool ignoreLvFmt) {
                      return decltype(setInfo)()(On<FightableCharacter>(character), headInfo, ignoreLvFmt);
                    });
  type.StaticMethod("SetHeadIcon", [](std::string name, std::string icon) {
    return decltype(setIcon)()(Named<FightableCharacter>(name), icon);
  });
  type.StaticMethod("SetHeadIconByCharacter", [](SceneObject* character, std::string icon) {
    return decltype(setIcon)()(On<FightableCharacter>(character), icon);
  });
}

// Prefers the face that the character already knows and otherwise searches the object's children.
// The result is null if there is no object or no face, so callers must check it.
battle::FaceAnimation* FaceOf(SceneObject* object) {
  if (const auto* const character = On<Character>(object); character && character->faceController())
    return character->faceController();
  // Avatars of the interface are no characters, and characters find their face when they are first shown.
  return object ? object->GetComponentInChildren<battle::FaceAnimation>(true) : nullptr;
}

// Calls `visit` for each material of each renderer below the object and skips empty slots. A
// material that two renderers share may be visited twice, so `visit` should set values rather than
// add to them.
template <class Visit>
void ForEachMaterial(SceneObject* object, Visit&& visit) {
  if (!object) return;
  // The result needs a name although nothing reads it: this keeps it alive until the loop is over.
  // A bare call would destroy it before the first material is visited.
  const auto uncovered = battle::CharacterView::Uncover(*object);
  for (engine::Renderer* const renderer : object->GetComponentsInChildren<engine::Renderer>()) {
    for (const auto& material : renderer->GetMaterials()) {
      if (material) visit(*material);
    }
  }
}

}  // namespace

void CharacterHelper::DescribeLooks(Builder& type) {
  type.StaticMethod("CreateFactionEffect", [](int32_t id) {
    if (Player* const player = PlayerOf(id)) player->CreateFactionEffect();
  });
  // The last argument is accepted but has no effect. The overload below has the same name and is
  // told apart by its longer parameter list.
  type.StaticMethod("PlayFX", [](std::string name, std::string fxName, bool) {
    if (Character* const character = Named(name)) character->PlayFX(fxName);
  });
  type.StaticMethod(
      "PlayFX", [](std::string name, std::string fxName, int32_t bindType, std::string boneName, bool,
                   engine::Vector3 offset, engine::Vector3 rotation, engine::Vector3 scale) {
        Character* const character = Named(name);
        if (character) {
          // The script's number is cast without a range check, so it must be the value of an
          // FXBindType.
          character->PlayFX(fxName, static_cast<FXBindType>(bindType), boneName, offset, rotation, scale);
        }
      });
  // This function does nothing: characters don't play sounds themselves.
  type.StaticMethod("PlaySound", [](std::string, std::string, float) {});
  type.StaticMethod("ChangeGrayByCharacter", [](SceneObject* character, bool gray) {
    // Gray sets all three colour channels to 0.25 and leaves alpha at 1. Switching it off writes
    // plain white, so a colour set earlier by other means is not brought back.
    const float light = gray ? 0.25f : 1;
    ForEachMaterial(character, [light](engine::Material& material) {
      material.SetColor("_Eom", {light, light, light, 1});
    });
  });
  // Uses a shader keyword rather than a colour, unlike ChangeGrayByCharacter. The two are
  // independent, so one can't undo the other.
  type.StaticMethod("SetUIAvatarGray", [](SceneObject* avatar, bool gray) {
    ForEachMaterial(avatar, [gray](engine::Material& material) {
      if (gray) {
        material.EnableKeyword("_GRAY");
      } else {
        material.DisableKeyword("_GRAY");
      }
    });
  });
  type.StaticMethod("SetCharacterBrightness", [](SceneObject* character, float brightness) {
    ForEachMaterial(character, [brightness](engine::Material& material) {
      material.SetFloat("_Brightness", brightness);
    });
  });
  type.StaticMethod("SetShadowAvailableByCharacter", [](SceneObject* object, bool available) {
    if (auto* const character = On<Character>(object)) character->SetShadowAvailable(available);
  });
  type.StaticMethod("EnableCharacterRenderByCharacter", [](SceneObject* object, bool enabled) {
    auto* const character = On<Character>(object);
    if (!character) return;
    // Outside a tick, hide the character only on this device's screen. Inside a tick all clients do the same,
    // so the simulation may know.
    const auto* const loop = battle::LockstepManager::Instance.Get();
    // If there is no loop at all, this counts as outside a tick, and only the screen changes.
    if (loop && loop->IsInTick()) {
      character->EnableRender(enabled);
    } else {
      character->ShowOnScreen(enabled);
    }
  });
  type.StaticMethod("SetSelfPlayerActive", [](bool enabled) {
    Player* const self = SelfPlayer();
    if (!self) return;
    // Each client has its own self player. The simulation must not notice that one client hides it. While the
    // match loads, it isn't known yet whether others take part.
    if (battle::Room::IsLoading() || battle::Room::IsOnline()) return self->ShowOnScreen(enabled);
    // Reached only when no match is loading or online. Here the scene object is switched off as
    // well, which goes further than hiding it, and the same call with true switches both on again.
    self->EnableRender(enabled);
    self->GetSceneObject().SetActive(enabled);
  });
  type.StaticMethod("ChangeFaceAnimIndexByCharacter",
                    [](SceneObject* object, int32_t index, bool playDefaultOnEnd) {
                      // An object without a face is skipped silently. The index is passed on
                      // unchecked.
                      if (auto* const face = FaceOf(object)) face->Play(index, playDefaultOnEnd);
                    });
  type.StaticMethod("SetDefaultFaceAnimIndexByCharacter", [](SceneObject* object, int32_t index) {
    if (auto* const face = FaceOf(object)) face->SetDefault(index);
  });
  type.StaticMethod("SetMouthAnimSpeed", [](SceneObject* object, float speed) {
    if (auto* const face = FaceOf(object)) face->SetMouthAnimSpeed(speed);
  });
  // Does nothing, whatever object it gets.
  type.StaticMethod("ResetCharacterDynamicBones", [](SceneObject*) {});
  type.StaticMethod("OpenDialogue3D", [](int32_t id, std::string dialogueID) {
    if (Player* const player = PlayerOf(id)) player->OpenDiagloue3D(dialogueID, nullptr);
  });
  type.StaticMethod("OpenDialogue3DWithText", [](int32_t id, std::string text, bool isRichText) {
    if (Player* const player = PlayerOf(id)) player->OpenDialogue3DWithText(text, isRichText);
  });
  DescribeHead(type);
}

}  // namespace script_bridge
