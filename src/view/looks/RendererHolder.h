// Draws an object with other materials for some time, for example transparent in stealth grass, and restores
// its own afterwards. If several parts of the game want this, the one with the highest priority wins.
#pragma once

#include <optional>

#include "engine/scene/rendering/ActiveList.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

class RendererHolder final : public engine::Component, public engine::ActiveList<RendererHolder> {
 public:
  struct Look {
    std::string shader;          // shader to draw with; if it doesn't exist, each material keeps its own
    std::optional<float> alpha;  // opacity, written to the property "_Color"
    // Doesn't change the ring and the attack range on the ground below a character.
    bool sparesRanges = false;
  };

  // While this exists, the object is drawn with changed copies of its materials.
  class RendererOperator {
   public:
    ~RendererOperator();
    void SetAlpha(float alpha);
    // False if the object had no renderer whose look could be changed.
    bool HasCopies() const { return !copies_.empty(); }

   private:
    friend class RendererHolder;
    void ApplyAlpha() const;
    struct Copy {
      engine::Ref<engine::Material> material;
      float mostAlpha;
    };
    engine::Ref<RendererHolder> holder_;
    Look look_;
    std::vector<Copy> copies_;
  };

  static void Describe(engine::TypeBuilder<RendererHolder>& type);

  // Changes how the object is drawn. Returns null while something with an equal or higher priority is
  // changing it.
  static std::shared_ptr<RendererOperator> BuildOperator(engine::SceneObject& object, int32_t priority,
                                                         const Look& look);
  // Shows the own materials of `object` and all below it until the result is released; then all looks change
  // them again. Hold the result while materials are changed or parts are added: a change of the copies would
  // end with the look, and a look leaves out new materials.
  // With `newParent`, also looks that will change them there.
  static std::shared_ptr<void> Uncover(engine::SceneObject& object,
                                       const engine::Transform* newParent = nullptr);
  static bool IsRange(const engine::Renderer& renderer);

 private:
  struct RendererData {
    engine::Ref<engine::Renderer> renderer;
    std::vector<engine::Ref<engine::Material>> originMaterials;
    std::vector<engine::Ref<engine::Material>> copies;  // drawn in their place; empty if left unchanged
  };
  // An object has the looks of its new parent, not of its old one.
  static std::shared_ptr<void> OnParentChange(engine::SceneObject& object,
                                              const engine::Transform* newParent);
  void Cover();
  void Snapshot();
  void Reset();
  bool Covers(const engine::Renderer& renderer) const;
  void Release(const RendererOperator& op);

  std::vector<RendererData> dataList_;
  // The change that is shown now; its destructor clears this pointer.
  RendererOperator* curOp_ = nullptr;
  int32_t curOpPriority_ = 0;
  int32_t uncovered_ = 0;   // how many results of `Uncover` exist
  uint32_t coveredAs_ = 0;  // the order in which objects were covered
};

}  // namespace battle
