/*
 * Hands AI templates to the `AIBehaviorManager` on the same object and reports once when all of
 * them are loaded. The load functions count their templates, give the manager one shared callback
 * for each of them and then ask it to refresh. If there is no manager or nothing to load, the
 * caller's callback runs at once.
 */
#include "battle/actors/loaders/ExternalAILoader.h"

#include "core/Latches.h"
#include "core/ScriptTableAccess.h"

namespace battle {
namespace {

// Returns a callback that runs `completed` when it is called for the `loads`th time.
std::function<void()> AfterLoads(size_t loads, std::function<void()> completed) {
  // Copies of the callback share one latch through the pointer, and the last copy keeps it alive.
  // With 3 loads, the first two calls only count down and the third runs `completed`.
  return [latch = std::make_shared<core::CountDownLatch>(static_cast<int32_t>(loads), std::move(completed))] {
    latch->Done();
  };
}

}  // namespace

void ExternalAILoader::Describe(engine::TypeBuilder<ExternalAILoader>& type) {
  using Self = ExternalAILoader;
  type.Base<Component>()
      .Fields<&Self::exclusiveAIProvider, &Self::lobbyAIProvider, &Self::dialogAIProvider,
              &Self::cooperatedAIProviders, &Self::cooperatedAIRandomStateProviders, &Self::autoLoad>();
}

void ExternalAILoader::OnCreated() {
  manager_ = GetComponent<AIBehaviorManager>();
  // Set the manager up now: its own `OnCreated` may run later.
  if (manager_) manager_->DoAwake();
  if (autoLoad) Load({});
}

void ExternalAILoader::Load(Callback completed) {
  // Must equal the number of manager calls below: one exclusive AI, two cooperated and one random
  // give 4. If the sum were higher, `completed` would never run.
  const size_t loads =
      (exclusiveAIProvider ? 1 : 0) + cooperatedAIRandomStateProviders.size() + cooperatedAIProviders.size();
  // Zero loads must end here, as no call would ever count the latch down.
  if (!manager_ || loads == 0) return CommonExtern::SafeCall(completed);
  const Callback done = AfterLoads(loads, std::move(completed));
  if (exclusiveAIProvider) manager_->SetExclusiveAi(exclusiveAIProvider.Get(), {}, done);
  for (const Template& ai : cooperatedAIProviders) manager_->AddCooperatedAi(ai.Get(), false, 0, done);
  for (const Template& ai : cooperatedAIRandomStateProviders) {
    manager_->AddCooperatedAi(ai.Get(), true, 0, done);
  }
  // Comes after all additions, so that one refresh covers them together.
  manager_->GoRefresh();
}

void ExternalAILoader::LoadSpecifiedAI(int32_t type, Callback completed) {
  std::vector<Template> providers;
  // `type` is a set of bits: 1 adds the lobby AI, 2 the dialog AI, 3 both in this order. With
  // neither bit the list stays empty and `completed` runs at once.
  if (type & 1) providers.push_back(lobbyAIProvider);
  if (type & 2) providers.push_back(dialogAIProvider);
  LoadMultiCoopAI(providers, std::move(completed));
}

void ExternalAILoader::LoadMultiCoopAI(std::span<const Template> providers, Callback completed) {
  if (!manager_ || providers.empty()) return CommonExtern::SafeCall(completed);
  const Callback done = AfterLoads(providers.size(), std::move(completed));
  for (const Template& ai : providers) manager_->AddCooperatedAi(ai.Get(), false, 0, done);
  manager_->GoRefresh();
}

}  // namespace battle
