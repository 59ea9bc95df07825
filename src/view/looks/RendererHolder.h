// Several things want to change how an object looks: stealth grass, scenery before the camera. The object
// keeps its own materials here and wears one override at a time, the one with the highest priority.
#pragma once

#include <optional>

#include "engine/stage/rendering/Renderer.h"

namespace battle {

class RendererHolder final : public engine::Component {
 public:
  struct Look {
    std::string shader;          // one that is missing leaves each material its own
    std::optional<float> alpha;  // of "_Color"
    bool sparesRanges = false;   // rings and attack ranges stay as they are
  };

  // Copies of the object's materials with another look, on its renderers until this ends.
  class RendererOperator {
   public:
    ~RendererOperator();
    void SetAlpha(float alpha);

   private:
    friend class RendererHolder;
    engine::Ref<RendererHolder> holder_;
    std::vector<engine::Ref<engine::Material>> materials_;
  };

  static void Describe(engine::TypeBuilder<RendererHolder>& type);

  // On the object, with a holder where it has none. Null while an equal or higher priority is on.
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
  const RendererOperator* curOp_ = nullptr;  // tells when it ends
  int32_t curOpPriority_ = 0;
};

}  // namespace battle
