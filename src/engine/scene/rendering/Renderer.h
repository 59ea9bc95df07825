// Components that a painter draws. They only hold values and cost nothing without a painter.
#pragma once

#include <limits>

#include "engine/Transform.h"
#include "engine/scene/rendering/ActiveList.h"
#include "engine/scene/rendering/Material.h"
#include "engine/scene/rendering/Mesh.h"

namespace engine {

class Renderer : public Component, public ActiveList<Renderer> {
 public:
  static void Describe(TypeBuilder<Renderer>& type);

  bool castShadows = true;  // draws its shadow materials: those whose shader has the tag "RenderType Shadow"
  bool receiveShadows = true;  // shows shadows and everything else that projectors draw
  bool useLightProbes = true;
  int32_t lightmapIndex = -1;
  Vector4 lightmapScaleOffset{1, 1, 0, 0};

  // Materials of the content or from SetMaterials, shared with other renderers; entries may be null.
  const std::vector<Ref<Material>>& GetSharedMaterials() const { return materials_; }
  void SetMaterials(std::vector<Ref<Material>> materials) { materials_ = std::move(materials); }
  Material* GetSharedMaterial() const { return materials_.empty() ? nullptr : materials_[0].Get(); }
  void SetMaterial(Material* material);
  // The renderer's own copies, made at the first call and named "<name> (Instance)". They last as long as any
  // handle refers to them.
  const std::vector<Ref<Material>>& GetMaterials();
  Material* GetMaterial();

  virtual Bounds GetLocalBounds() const { return {}; }
  virtual Bounds GetBounds() const { return GetLocalBounds().Under(GetTransform().GetLocalToWorld()); }

  // Whether a camera saw the renderer in the last drawn frame; always false without a painter.
  bool IsVisible() const { return visible_; }
  void SetVisible(bool visible) { visible_ = visible; }

  void OnEnabled() override { Join(*this); }
  void OnDisabled() override {
    Leave();
    visible_ = false;
  }

 protected:
  Renderer() = default;

 private:
  std::vector<Ref<Material>> materials_;
  bool visible_ = false;
};

// Shows a mesh.
class MeshRenderer : public Renderer {
 public:
  static void Describe(TypeBuilder<MeshRenderer>& type);
  Ref<Mesh> sharedMesh;
  // After CombineMeshes has joined the meshes of several renderers: the triangle lists of the joined mesh
  // that this renderer draws. Ignored when `sharedMesh` is another mesh.
  struct Part {
    Ref<Mesh> mesh;
    size_t first = 0;
    size_t count = std::numeric_limits<size_t>::max();
    Bounds bounds{};
  };
  Part part;
  Part GetPart() const {
    return part.mesh && part.mesh == sharedMesh ? part
                                                : Part{sharedMesh,
                                                       {},
                                                       std::numeric_limits<size_t>::max(),
                                                       sharedMesh ? sharedMesh->bounds : Bounds()};
  }
  Bounds GetLocalBounds() const override { return GetPart().bounds; }
};

// Shows a mesh that bones bend, as those of characters.
class SkinnedMeshRenderer final : public Renderer {
 public:
  static void Describe(TypeBuilder<SkinnedMeshRenderer>& type);
  Ref<Mesh> sharedMesh;
  std::vector<Ref<Transform>> bones;  // in the order of the mesh's bones
  Ref<Transform> rootBone;            // the bounds move with this bone
  Bounds localBounds;
  Bounds GetLocalBounds() const override { return localBounds; }
  Bounds GetBounds() const override {
    return localBounds.Under((rootBone ? *rootBone : GetTransform()).GetLocalToWorld());
  }
};

// Shows a line through points.
class LineRenderer final : public Renderer {
 public:
  static void Describe(TypeBuilder<LineRenderer>& type);
  std::vector<Vector3> positions;
  bool useWorldSpace = true;
  bool loop = false;
  float startWidth = 1;
  float endWidth = 1;
  Color startColor;
  Color endColor;
  Bounds GetLocalBounds() const override;
  Bounds GetBounds() const override { return useWorldSpace ? GetLocalBounds() : Renderer::GetBounds(); }
};

}  // namespace engine
