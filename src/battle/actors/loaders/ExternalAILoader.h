// Gives a player behaviours from templates: some as it is made, others when scripts ask for them.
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
  std::vector<Template> cooperatedAIRandomStateProviders;  // each gives one of its states, drawn at the merge
  bool autoLoad = true;

  // Each calls back once, when all that it asked for has been merged.
  void Load(Callback completed);
  // Bit 1 for the lobby's behaviours, bit 2 for those of dialogues.
  void LoadSpecifiedAI(int32_t type, Callback completed);
  void LoadMultiCoopAI(std::span<const Template> providers, Callback completed);

  void OnCreated() override;

 private:
  engine::Ref<AIBehaviorManager> manager_;
};

}  // namespace battle
