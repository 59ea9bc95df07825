// Adds states from templates to a player: some at its creation, others when scripts ask for them.
#pragma once

#include "battle/fighters/AIBehaviorManager.h"

namespace battle {

class ExternalAILoader final : public engine::Component {
 public:
  using Template = engine::Ref<engine::SceneObject>;
  using Callback = std::function<void()>;

  static void Describe(engine::TypeBuilder<ExternalAILoader>& type);

  // Set by designers.
  Template exclusiveAIProvider;
  Template lobbyAIProvider;
  Template dialogAIProvider;
  std::vector<Template> cooperatedAIProviders;
  std::vector<Template> cooperatedAIRandomStateProviders;  // each adds one of its states, drawn at random
  bool autoLoad = true;

  // The load functions call `completed` once, when all their templates are merged.
  void Load(Callback completed);
  // `type` is a bit mask: 1 for the lobby's states, 2 for those of dialogues.
  void LoadSpecifiedAI(int32_t type, Callback completed);
  void LoadMultiCoopAI(std::span<const Template> providers, Callback completed);

  void OnCreated() override;

 private:
  engine::Ref<AIBehaviorManager> manager_;
};

}  // namespace battle
