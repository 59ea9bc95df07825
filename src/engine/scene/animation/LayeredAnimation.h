// The animation of a character: layers of clips, one over the other, each with its weight and the part of the
// body that it moves. It drives the Animator on the same object.
#pragma once

#include "engine/scene/animation/AnimationClips.h"
#include "engine/scene/animation/Animator.h"
#include "engine/scene/animation/LayeredAnimationPlayable.h"

namespace engine {

class LayeredAnimation final : public AnimationClips {
 public:
  static constexpr const char* kDefaultStateName = "Default";

  struct EditorState {
    static void Describe(TypeBuilder<EditorState>& type);
    Ref<AnimationClip> clip;
    std::string name;
    bool defaultState = false;
  };
  struct AnimatorController {
    static void Describe(TypeBuilder<AnimatorController>& type);
    std::string name;
    int32_t layer = 0;
    Ref<engine::AnimatorController> animController;
  };
  struct EditorLayer {
    static void Describe(TypeBuilder<EditorLayer>& type);
    float weight = 1;
    Ref<AvatarMask> avatarMask;
    std::vector<AnimatorController> animControllers;
    std::vector<EditorState> states;
  };

  // A handle to a clip state. Once the state is removed, everything but isValid throws.
  class State {
   public:
    static void Describe(TypeBuilder<State>& type);
    State() = default;

    bool isValid() const { return Find() != nullptr; }
    explicit operator bool() const { return isValid(); }
    int32_t layer() const { return layer_; }
    const std::string& name() const { return Get().name; }
    AnimationClip* clip() const { return Get().clip.Get(); }
    float length() const { return Get().GetLength(); }
    bool enabled() const { return Get().enabled; }
    float time() const { return static_cast<float>(Get().time); }
    void time(float seconds) const { Get().time = seconds; }
    // The state's time, relative to the length of the clip: 1 is the clip's end.
    float normalizedTime() const;
    void normalizedTime(float time) const;
    float speed() const { return Get().speed; }
    void speed(float speed) const { Get().speed = speed; }
    float weight() const { return Get().weight; }
    void weight(float weight) const;
    WrapMode wrapMode() const { return Get().wrapMode; }
    void wrapMode(WrapMode mode) const { Get().wrapMode = mode; }

   private:
    friend class LayeredAnimation;
    using StateInfo = LayeredAnimationPlayable::StateInfo;
    State(LayeredAnimation& component, int32_t layer, uint32_t id)
        : component_(&component), layer_(layer), id_(id) {}
    StateInfo* Find() const;
    StateInfo& Get() const;

    Ref<LayeredAnimation> component_;
    int32_t layer_ = 0;
    uint32_t id_ = 0;
  };

  static void Describe(TypeBuilder<LayeredAnimation>& type);

  // Set by designers. The list changes too when code adds or removes states and controllers.
  std::vector<EditorLayer> m_Layers;
  Ref<AnimationClip> m_Clip;  // the default clip; stored for content and scripts, unused by this class
  bool m_PlayAutomatically = true;
  bool m_AnimatePhysics = false;
  Animator::CullingMode m_CullingMode = Animator::CullingMode::CullUpdateTransforms;
  WrapMode m_WrapMode = WrapMode::Default;

  // The next functions act on the state `name` of `layer`; without that state they log an error and return
  // false.
  bool Play(std::string_view name, int32_t layer);
  bool CrossFade(std::string_view name, float seconds, int32_t layer);
  bool Stop(std::string_view name, int32_t layer);
  bool IsPlaying(std::string_view name, int32_t layer) const;
  // Returns a State that isn't valid when there is none of that name.
  State GetState(std::string_view name, int32_t layer = 0);
  std::vector<State> GetStates(int32_t layer);
  // Null when there is no such clip, which is logged.
  AnimationClip* GetClip(std::string_view name, int32_t layer);

  // Moves the bones at once, to the present time of the playing clips.
  void Sample();

  // Plays "Default" on every layer if m_PlayAutomatically is set.
  void Play();
  void Stop();

  // Throws for a clip that is marked as legacy.
  bool AddState(AnimationClip& clip, std::string_view name, int32_t layer);
  bool AddClip(AnimationClip& clip, std::string_view name, int32_t layer) {
    return AddState(clip, name, layer);
  }
  bool RemoveState(std::string_view name, int32_t layer);
  void AddController(engine::AnimatorController& controller, std::string_view name, int32_t layer);
  void EnableController(std::string_view name, int32_t layer);
  // Null without an active controller.
  ControllerPlayable* GetControllerPlayable(int32_t layer);
  // Sets the parameter on the animator, and on the active controller of every layer that has it.
  void SetParameter(int32_t id, double value);

  int32_t GetLayerCount() const { return static_cast<int32_t>(m_Layers.size()); }

  // Reads only m_Layers, so it also works on templates, where nothing plays.
  AnimationClip* GetAnimationClipByName(std::string_view name, int32_t layer) const;

  Animator& animator();

  std::optional<Clip> FindClip(std::string_view name, int32_t layer) const override;
  void SetTime(std::string_view name, int32_t layer, float seconds) override;
  void SetSpeed(std::string_view name, int32_t layer, float speed) override;
  float GetSpeed(std::string_view name, int32_t layer) const override;

  void OnCreated() override { Initialize(); }
  void OnEnabled() override;
  // Stops and rewinds all clips.
  void OnDisabled() override;
  void OnAnimate() override { Advance(false); }
  void OnFixedStep() override { Advance(true); }

  // ---- Nothing in the program calls these.
  // The first four act on the state `name` of `layer`, like Play.
  bool CrossFadeQueued(std::string_view name, float seconds, QueueMode mode, int32_t layer);
  bool PlayQueued(std::string_view name, QueueMode mode, int32_t layer);
  bool Blend(std::string_view name, float weight, float seconds, int32_t layer);
  void Rewind(std::string_view name, int32_t layer);
  void Rewind(int32_t layer);
  int32_t GetClipCount(int32_t layer) const;
  bool IsPlaying() const;
  bool RemoveClip(const AnimationClip& clip, int32_t layer);
  std::span<const AnimatorController> GetAnimControllers(int32_t layer) const;
  void SetLayerMask(int32_t layer, AvatarMask* mask);
  void SetLayerMask(AvatarMask* mask);
  std::vector<AnimationClip*> GetAnimationClips() const;
  AnimationClip* GetAnimationClipByName(std::string_view name) const;
  AnimationClip* clip() const { return m_Clip.Get(); }
  void clip(AnimationClip* clip);
  void animatePhysics(bool value);
  void cullingMode(Animator::CullingMode mode);

 private:
  void Initialize();
  const EditorLayer* FindLayer(int32_t layer) const;
  // Null when there is no such layer.
  LayeredAnimationPlayable* FindPlayable(int32_t layer);
  const LayeredAnimationPlayable* FindPlayable(int32_t layer) const;
  // Like FindPlayable, but also enables the animator, and logs an error when there is no such layer.
  LayeredAnimationPlayable* Start(int32_t layer);
  void RebuildStates(int32_t layer);
  void Advance(bool fixed);

  std::vector<LayeredAnimationPlayable> playables_;
  Ref<Animator> animator_;
  std::unique_ptr<PoseBlend> pose_;
  bool isPosed_ = false;  // whether the bones have had a pose of any clip
  bool initialized_ = false;
};

}  // namespace engine
