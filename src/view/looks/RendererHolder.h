// Keeps an object's own materials while another look overrides them, such as stealth grass or an occluded
// wall. Only the override with the highest priority is shown.
#pragma once

#include <optional>

#include "engine/scene/rendering/Renderer.h"

namespace battle {

class RendererHolder final : public engine::Component {
 public:
  struct Look {
    std::string shader;          // if the shader doesn't exist, each material keeps its own
    std::optional<float> alpha;  // alpha for the property "_Color"
    bool sparesRanges = false;   // keeps the materials of the ring and the attack range below a character
  };

  // Shows copies of the object's materials with another look until it is destroyed.
  class RendererOperator {
   public:
    ~RendererOperator();
    void SetAlpha(float alpha);

   private:
    friend class RendererHolder;
    struct Copy {
      engine::Ref<engine::Material> material;
      float mostAlpha;
    };
    engine::Ref<RendererHolder> holder_;
    std::vector<Copy> copies_;
  };

  static void Describe(engine::TypeBuilder<RendererHolder>& type);

  // Adds a holder to the object if needed. Null while an override of equal or higher priority is on.
  static std::shared_ptr<RendererOperator> BuildOperator(engine::SceneObject& object, int32_t priority,
                                                         const Look& look);
  static bool IsRange(const engine::Renderer& renderer);

 private:
  struct RendererData {
    engine::Ref<engine::Renderer> renderer;
    std::vector<engine::Ref<engine::Material>> originMaterials;
  };
  void Snapshot();
  void Reset();
  bool Covers(const engine::Renderer& renderer) const;
  void Release(const RendererOperator& op);

  std::vector<RendererData> dataList_;
  const RendererOperator* curOp_ = nullptr;  // the present override, which reports its end
  int32_t curOpPriority_ = 0;
};

}  // namespace battle
