/*
 * Describes the types of the scene folder to the type registry and registers them.
 * RegisterSceneTypes is the entry point: it passes the main types to AddTypes in three groups, for
 * animation and assets, for rendering, and for physics. Some Describe methods here in turn add the
 * types that their fields need, so those don't have to appear in the lists.
 */
#include "engine/scene/SceneTypes.h"

#include "engine/ProjectSettings.h"
#include "engine/scene/animation/AnimationClips.h"
#include "engine/scene/animation/AvatarMask.h"
#include "engine/scene/animation/CutscenePlayer.h"
#include "engine/scene/animation/LayeredAnimation.h"
#include "engine/scene/animation/LegacyAnimation.h"
#include "engine/scene/assets/Atlas.h"
#include "engine/scene/assets/AudioClip.h"
#include "engine/scene/assets/Font.h"
#include "engine/scene/physics/Physics.h"
#include "engine/scene/rendering/Bounds.h"
#include "engine/scene/rendering/Camera.h"
#include "engine/scene/rendering/ColorAdjust.h"
#include "engine/scene/rendering/Light.h"
#include "engine/scene/rendering/LightProbes.h"
#include "engine/scene/rendering/ParticleSystem.h"
#include "engine/scene/rendering/PixelTexture.h"
#include "engine/scene/rendering/Projector.h"
#include "engine/scene/rendering/RenderHooks.h"
#include "engine/scene/rendering/RenderSettings.h"
#include "engine/scene/rendering/Skybox.h"

namespace engine {

// Names just the base class, since the interface has no fields of its own. Players derive from it
// and implement the lookups.
void AnimationClips::Describe(TypeBuilder<AnimationClips>& type) {
  type.Base<Component>();
}

void ClipPlayer::Describe(TypeBuilder<ClipPlayer>& type) {
  type.Base<Component>();
}

void AvatarMask::Describe(TypeBuilder<AvatarMask>& type) {
  type.In("Engine").Base<Object>().Fields<&AvatarMask::paths>();
}

void Atlas::Sprite::Describe(TypeBuilder<Sprite>& type) {
  using Self = Sprite;
  // The longer prefix keeps the sprite under its atlas, where Atlas itself uses plain "Engine".
  type.In("Engine.Atlas").Fields<&Self::name, &Self::rect, &Self::border, &Self::padding>();
}

void Atlas::Describe(TypeBuilder<Atlas>& type) {
  using Self = Atlas;
  // The sprite list and the material refer to these types, so registering Atlas brings them along.
  AddTypes<Sprite, Material>();
  type.In("Engine")
      .Base<Object>()
      .Fields<&Self::name, &Self::texture, &Self::material, &Self::sprites>()
      .Properties<&Self::name>();
}

void AudioClip::Describe(TypeBuilder<AudioClip>& type) {
  using Self = AudioClip;
  // `file` refers to a TextAsset.
  Registry::Add<TextAsset>();
  type.In("Engine")
      .Base<Object>()
      .Fields<&Self::name, &Self::length, &Self::channels, &Self::frequency, &Self::file>();
  // Channels, frequency and file are described as fields but not as properties. Only the name and
  // the length are both.
  type.Properties<&Self::name, &Self::length>();
}

void Font::Describe(TypeBuilder<Font>& type) {
  Registry::Add<TextAsset>();
  type.In("Engine")
      .Base<Object>()
      .Fields<&Font::name, &Font::family, &Font::file>()
      .Properties<&Font::name>();
}

void Bounds::Describe(TypeBuilder<Bounds>& type) {
  using Self = Bounds;
  type.In("Engine").Copied().Fields<&Self::center, &Self::size>();
  type.Properties<&Self::center, &Self::size>();
  // Both are computed by getters and have no setter here, so a box is changed through its center
  // and size.
  type.Property("min", &Self::GetMin).Property("max", &Self::GetMax);
}

void LightProbes::Probe::Describe(TypeBuilder<Probe>& type) {
  // Name sets the full name, which differs from the nested C++ name `Probe`. In, as used for the
  // other types here, gives just the part in front.
  type.Name("Engine.LightProbe").Fields<&Probe::position, &Probe::color>();
}

void LightProbes::Describe(TypeBuilder<LightProbes>& type) {
  Registry::Add<Probe>();
  type.In("Engine").Base<Object>().Fields<&LightProbes::probes>();
}

void CameraHook::Describe(TypeBuilder<CameraHook>& type) {
  // Neither a base nor fields are given for this type and the two below.
  type.In("Engine");
}

void CameraFilter::Describe(TypeBuilder<CameraFilter>& type) {
  type.In("Engine");
}

void RenderWatcher::Describe(TypeBuilder<RenderWatcher>& type) {
  type.In("Engine");
}

void RegisterSceneTypes() {
  // AvatarMask is absent here because AnimatorController::Describe adds it.
  AddTypes<ProjectSettings, LayeredAnimation, LegacyAnimation, CutscenePlayer, Atlas, AudioClip, Font>();

  AddTypes<ShaderTable, PixelTexture, LightmapSet, MeshRenderer, SkinnedMeshRenderer, LineRenderer,
           ParticleSystem, Camera, Light, Skybox, Projector, ColorAdjust, CameraHook, CameraFilter,
           RenderWatcher>();

  // ClickListener is what PhysicsStep looks for on a clicked object.
  AddTypes<BoxCollider, SphereCollider, CapsuleCollider, MeshCollider, CharacterController, Rigidbody,
           TriggerListener, ClickListener>();
}

}  // namespace engine
