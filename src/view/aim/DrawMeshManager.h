// Shows on the ground where an aimed skill will land: a sector, rectangles, or an arc with a circle at its
// end. Shapes are built when the player begins to aim, and then only turned.
#pragma once

#include <map>

#include "battle/data/AttackScopeInfo.h"
#include "core/Single.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

struct MeshDrawData {
  engine::Vector3 initDir;  // direction of the aim, of length 1
  engine::Vector3 meshPivotPos;
  engine::Ref<engine::Transform> meshParent;  // the player who aims
};

class DrawMeshManager final {
 public:
  static constexpr core::ReleasableSingle<DrawMeshManager> Instance{};

  // Returns the built-in material called `name`; null if there is none.
  static engine::Material* FindMaterial(std::string name);

  void StartDraw() { SetActive(true); }
  void EndDraw();
  void ClearDrawMeshs();

  engine::SceneObject& DrawSectorSolid(const MeshDrawData& data, const SectorInfo& sector);
  engine::SceneObject& DrawRectangleSolid2D(const MeshDrawData& data, const LineInfo& line);
  // Draws the flight of a thrown skill, and a circle where it lands. `aim` tells how far it is thrown, from 0
  // to 1. Returns the circle; null if `parabola` is invalid.
  engine::SceneObject* DrawParabola(const MeshDrawData& data, ParabolaInfo parabola, LFloat aim);
  // Moves all shapes to `target`, and turns them to `newDir`. They were built for `baseDir`.
  void RotateMeshs(engine::Vector3 baseDir, engine::Vector3 newDir, const engine::Transform& target);

 private:
  struct Shape {
    engine::Ref<engine::SceneObject> object;
    std::unique_ptr<engine::Mesh> mesh;
  };

  engine::SceneObject& Add(const MeshDrawData& data, engine::Vector3 pivot, engine::MeshData mesh,
                           const std::string& materialName);
  static engine::MeshData MakeSector(engine::Vector3 direction, float angle, float radius);
  static engine::MeshData MakeFan(std::vector<engine::Vector3> vertices, std::vector<engine::Vector2> uvs);
  engine::Material* GetMaterial(const std::string& name);
  engine::Material* MakeColor(std::unique_ptr<engine::Material>& own, engine::Color color);
  engine::LineRenderer& GetLine(engine::SceneObject& owner);
  void SetActive(bool active);

  std::vector<Shape> shapes_;
  engine::Ref<engine::SceneObject> circle_;  // shows where a thrown skill lands
  engine::Ref<engine::LineRenderer> line_;
  std::map<std::string, engine::Ref<engine::Material>> cachedMaterials_;
  std::unique_ptr<engine::Material> lineColor_;
  std::unique_ptr<engine::Material> scopeColor_;  // for shapes whose own material is missing
};

}  // namespace battle
