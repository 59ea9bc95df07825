/*
 * Hands the stage's components and assets to the Registry in one call. The list isn't complete by
 * itself: a type that is reached through another one is added by that one's Describe, as Light
 * adds its Kind, Font adds TextAsset and MeshCollider adds Mesh. A new component that nothing else
 * adds needs its own line here, and a new nested type belongs in the Describe of its holder.
 */
#include "engine/stage/StageTypes.h"

#include "engine/ProjectSettings.h"
#include "engine/stage/animation/CutscenePlayer.h"
#include "engine/stage/animation/LayeredAnimation.h"
#include "engine/stage/animation/LegacyAnimation.h"
#include "engine/stage/assets/Atlas.h"
#include "engine/stage/assets/AudioClip.h"
#include "engine/stage/assets/Font.h"
#include "engine/stage/physics/Physics.h"
#include "engine/stage/rendering/Camera.h"
#include "engine/stage/rendering/ColorAdjust.h"
#include "engine/stage/rendering/Light.h"
#include "engine/stage/rendering/ParticleSystem.h"
#include "engine/stage/rendering/PixelTexture.h"
#include "engine/stage/rendering/Projector.h"
#include "engine/stage/rendering/RenderHooks.h"
#include "engine/stage/rendering/RenderSettings.h"
#include "engine/stage/rendering/Skybox.h"

namespace engine {

void RegisterStageTypes() {
  Registry::Add<ProjectSettings>();
  Registry::Add<LayeredAnimation>();
  Registry::Add<LegacyAnimation>();
  Registry::Add<CutscenePlayer>();
  Registry::Add<Atlas>();
  Registry::Add<AudioClip>();
  Registry::Add<Font>();

  Registry::Add<ShaderTable>();
  Registry::Add<PixelTexture>();
  Registry::Add<LightmapSet>();
  Registry::Add<MeshRenderer>();
  Registry::Add<SkinnedMeshRenderer>();
  Registry::Add<LineRenderer>();
  Registry::Add<ParticleSystem>();
  Registry::Add<Camera>();
  Registry::Add<Light>();
  Registry::Add<Skybox>();
  Registry::Add<Projector>();
  Registry::Add<ColorAdjust>();
  Registry::Add<CameraHook>();
  Registry::Add<CameraFilter>();
  Registry::Add<RenderWatcher>();

  // Their common base EngineCollider has no line here, as its Describe gives no type name; it only
  // passes on what the colliders share.
  Registry::Add<BoxCollider>();
  Registry::Add<SphereCollider>();
  Registry::Add<CapsuleCollider>();
  Registry::Add<MeshCollider>();
  Registry::Add<CharacterController>();
  Registry::Add<Rigidbody>();
  Registry::Add<TriggerListener>();
  Registry::Add<ClickListener>();
}

}  // namespace engine
