#include "view/looks/RendererHolder.h"

#include <algorithm>

#include "engine/Guard.h"
#include "engine/ParentChange.h"
#include "engine/SceneObject.h"

namespace battle {
namespace {

constexpr int32_t kLastOpaqueQueue = 2500;

// Returns the material's colour or its shader's default; white if neither has "_Color".
engine::Color GetColor(const engine::Material& material) {
  const engine::Shader* const shader = material.GetShader();
  const bool isSet = material.GetProperties().Contains("_Color");
  const bool hasDefault = shader && shader->defaults.Contains("_Color");
  return isSet || hasDefault ? material.GetColor("_Color") : engine::Color();
}

void SetColorAlpha(engine::Material& material, float alpha) {
  engine::Color color = GetColor(material);
  color.a = alpha;
  material.SetColor("_Color", color);
}

// Returns the highest alpha that a changed look may give this material: its own if it is transparent, 1 if it
// is solid. A higher value would turn soft shadows black.
float GetMostAlpha(const engine::Material& material) {
  return material.GetRenderQueue() > kLastOpaqueQueue ? GetColor(material).a : 1;
}

}  // namespace

void RendererHolder::Describe(engine::TypeBuilder<RendererHolder>& type) {
  type.Base<Component>();
}

std::shared_ptr<RendererHolder::RendererOperator> RendererHolder::BuildOperator(engine::SceneObject& object,
                                                                                int32_t priority,
                                                                                const Look& look) {
  auto& holder = object.GetOrAddComponent<RendererHolder>();
  if (holder.curOp_ && holder.curOpPriority_ >= priority) return nullptr;
  const auto op = std::make_shared<RendererOperator>();
  op->holder_ = &holder;
  op->look_ = look;
  holder.curOp_ = op.get();
  holder.curOpPriority_ = priority;
  static uint32_t count = 0;
  holder.coveredAs_ = ++count;
  holder.Join(holder);
  engine::onParentChange = &OnParentChange;
  holder.Cover();
  return op;
}

void RendererHolder::Cover() {
  if (!curOp_ || uncovered_ > 0) return;
  Reset();
  Snapshot();
  RendererOperator& op = *curOp_;
  const Look& look = op.look_;
  const engine::Shader* const shader = engine::Shader::Find(look.shader);
  op.copies_.clear();
  for (RendererData& data : dataList_) {
    if (!data.renderer || (look.sparesRanges && IsRange(*data.renderer))) continue;
    std::vector<std::unique_ptr<engine::Material>> made;
    std::vector<engine::Ref<engine::Material>> copies;
    for (const auto& original : data.originMaterials) {
      if (!original) {
        copies.emplace_back();
        continue;
      }
      engine::Material& copy = *made.emplace_back(original->Copy());
      if (shader) copy.SetShader(shader);
      copies.emplace_back(&copy);
    }
    data.renderer->SetMaterials(std::move(copies));
    // `GetMaterials` copies the materials once more, for this renderer alone. Remember these copies for
    // `SetAlpha`: those in `made` are destroyed after this pass.
    data.copies = data.renderer->GetMaterials();
    for (size_t i = 0; i < data.copies.size(); ++i) {
      const engine::Material* const original = data.originMaterials[i].Get();
      if (data.copies[i] && original) op.copies_.push_back({data.copies[i], GetMostAlpha(*original)});
    }
  }
  op.ApplyAlpha();
}

std::shared_ptr<void> RendererHolder::Uncover(engine::SceneObject& object,
                                              const engine::Transform* newParent) {
  // Holders on the object, above it and below it may all have changed some of its renderers.
  std::vector<engine::Ref<RendererHolder>> holders;
  const engine::Transform* const parent = object.GetTransform().GetParent();
  for (const engine::Transform* at : {parent, newParent}) {
    for (; at; at = at->GetParent()) {
      if (auto* const above = at->GetComponent<RendererHolder>()) holders.emplace_back(above);
    }
  }
  for (RendererHolder* const below : object.GetComponentsInChildren<RendererHolder>(true))
    holders.emplace_back(below);
  if (holders.empty()) return nullptr;
  // Where looks meet, the one that was there first covers the renderers.
  std::ranges::sort(holders, {}, [](const auto& holder) { return holder->coveredAs_; });
  for (const auto& holder : holders) {
    if (++holder->uncovered_ == 1) holder->Reset();
  }
  return {static_cast<void*>(nullptr), [holders = std::move(holders)](void*) {
            for (const auto& holder : holders) {
              if (holder && --holder->uncovered_ == 0) engine::Guard(*holder, [&] { holder->Cover(); });
            }
          }};
}

std::shared_ptr<void> RendererHolder::OnParentChange(engine::SceneObject& object,
                                                     const engine::Transform* newParent) {
  const auto isCovered = [](const engine::Transform* parent) {
    return parent && std::ranges::any_of(Get(), [&](const RendererHolder* holder) {
             return parent->IsChildOf(holder->GetTransform());
           });
  };
  if (!isCovered(object.GetTransform().GetParent()) && !isCovered(newParent)) return nullptr;
  return object.GetComponentInChildren<engine::Renderer>(true) ? Uncover(object, newParent) : nullptr;
}

bool RendererHolder::IsRange(const engine::Renderer& renderer) {
  const engine::Transform* const parent = renderer.GetTransform().GetParent();
  if (!parent) return false;
  const std::string& name = parent->GetSceneObject().GetName();
  return name == "Circle" || name.find("AttackRange") != std::string::npos;
}

// Remembers the materials of all renderers. Leaves out those whose look another object has changed, such as a
// crate inside a faded wall: their present materials aren't their own.
void RendererHolder::Snapshot() {
  dataList_.clear();
  for (engine::Renderer* const renderer : GetSceneObject().GetComponentsInChildren<engine::Renderer>()) {
    bool covered = false;
    for (const engine::Transform* at = &renderer->GetTransform(); at && !covered; at = at->GetParent()) {
      const auto* const other = at->GetComponent<RendererHolder>();
      covered = other && other != this && other->Covers(*renderer);
    }
    if (!covered) dataList_.push_back({renderer, renderer->GetSharedMaterials(), {}});
  }
}

bool RendererHolder::Covers(const engine::Renderer& renderer) const {
  return curOp_ &&
         std::ranges::any_of(dataList_, [&](const RendererData& data) { return data.renderer == &renderer; });
}

// Replaces only the copies: others may have added or removed materials meanwhile.
void RendererHolder::Reset() {
  for (const RendererData& data : std::exchange(dataList_, {})) {
    if (!data.renderer) continue;
    auto materials = data.renderer->GetSharedMaterials();
    for (auto& material : materials) {
      const auto copy = std::ranges::find(data.copies, material);
      if (material && copy != data.copies.end())
        material = data.originMaterials[static_cast<size_t>(copy - data.copies.begin())];
    }
    data.renderer->SetMaterials(std::move(materials));
  }
}

void RendererHolder::Release(const RendererOperator& op) {
  if (curOp_ != &op) return;
  curOp_ = nullptr;
  curOpPriority_ = 0;
  Leave();
  Reset();
}

RendererHolder::RendererOperator::~RendererOperator() {
  if (holder_) holder_->Release(*this);
}

void RendererHolder::RendererOperator::SetAlpha(float alpha) {
  look_.alpha = alpha;
  ApplyAlpha();
}

void RendererHolder::RendererOperator::ApplyAlpha() const {
  if (!look_.alpha) return;
  for (const auto& [material, mostAlpha] : copies_) {
    if (material) SetColorAlpha(*material, std::min(*look_.alpha, mostAlpha));
  }
}

}  // namespace battle
