/*
 * Fills a collision system with random colliders and shows each as a scene object. At the start it
 * configures the system, then builds the prefabs, meshes and material, and only then the
 * colliders, because CreateType draws on all of these. Each collider takes its position from its
 * new object once. After that, the objects are moved by RandomMove, while each frame here only
 * updates the collision system.
 */
#include "collision/2d/TestQuadTree.h"

#include <cmath>

#include "collision/2d/RandomMove.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/scene/rendering/Mesh.h"
#include "engine/scene/rendering/Shader.h"

namespace collision {

using Lockstep::Collision2D::CAABB;
using Lockstep::Collision2D::CBaseShape;
using Lockstep::Collision2D::CCircle;
using Lockstep::Collision2D::COBB;
using Lockstep::Collision2D::ColliderPrefab;
using Lockstep::Collision2D::ColliderProxy;
using Lockstep::Collision2D::EShape2D;
using Lockstep::Math::LFloat;
using Lockstep::Math::LMathExtension;
using Lockstep::Math::LVector2;

namespace {

// An upright prism around the origin, scaled to a width of 1 along x and z.
std::unique_ptr<engine::Mesh> MakePrism(uint32_t corners, float radius, float halfHeight) {
  engine::MeshData data;
  auto& triangles = data.triangles.emplace_back();
  for (uint32_t i = 0; i < corners; ++i) {
    // The half step turns the corners off the axes: four corners lie at 45, 135, 225 and 315
    // degrees, so the cube's sides are parallel to x and z.
    const float angle = 360 * (static_cast<float>(i) + 0.5f) / static_cast<float>(corners);
    const engine::Vector3 out =
        engine::Quaternion::AngleAxis(angle, engine::Vector3::Up()) * engine::Vector3{0, 0, radius};
    data.vertices.push_back({out.x, halfHeight, out.z});
    data.vertices.push_back({out.x, -halfHeight, out.z});
    // Corner i owns vertex 2 * i at the top and the one after it at the bottom; the remainder
    // joins the last corner to the first.
    const uint32_t top = 2 * i, nextTop = 2 * ((i + 1) % corners);
    triangles.insert(triangles.end(), {nextTop, top, top + 1, nextTop, top + 1, nextTop + 1});
    // The caps are fans from vertices 0 and 1. The first and last corners are left out, as their
    // triangles would contain corner 0 twice. Four corners give two triangles for each cap.
    if (i > 0 && i + 1 < corners)
      triangles.insert(triangles.end(), {0, top, nextTop, 1, nextTop + 1, top + 1});
  }
  auto mesh = std::make_unique<engine::Mesh>();
  // The bounds must be taken before the vertices are moved away.
  mesh->bounds = engine::Bounds::Around(data.vertices);
  mesh->SetData(std::move(data));
  return mesh;
}

}  // namespace

void TestQuadTree::Describe(engine::TypeBuilder<TestQuadTree>& type) {
  using Self = TestQuadTree;
  engine::AddTypes<RandomMove, engine::MeshRenderer>();
  type.Base<Component>();
  type.Fields<&Self::pos, &Self::worldSize, &Self::minNodeSize, &Self::loosenessval, &Self::percent,
              &Self::count>();
}

void TestQuadTree::OnStarted() {
  // The settings are copied before DoStart; later changes to this component's fields don't reach
  // the system.
  collisionSystem.worldSize = worldSize;
  collisionSystem.pos = LMathExtension::ToLVector3(pos);
  collisionSystem.minNodeSize = minNodeSize;
  collisionSystem.loosenessval = loosenessval;
  collisionSystem.DoStart({{}, {}, {0, 1}});
  MakePrefabs();
  cylinder_ = MakePrism(20, 0.5f, 1);
  // The root of 0.5 is the distance from the centre of a unit square to its corner, so the cube is
  // 1 wide.
  cube_ = MakePrism(4, std::sqrt(0.5f), 0.5f);
  material_ = engine::Material::Make(engine::Shader::Find("Unlit/Color"));
  // With 0.1 of 100, part is 10: colliders 0 to 9 go to layer 2, 10 to 19 to layer 1, and the
  // other 80 to layer 0.
  const float part = percent * static_cast<float>(count);
  for (int32_t k = 0; k < count; ++k) {
    const float place = static_cast<float>(k);
    const int32_t layer = place < part ? 2 : place < part * 2 ? 1 : 0;
    collisionSystem.AddCollider(CreateType(layer, layer == 0));
  }
}

void TestQuadTree::MakePrefabs() {
  const auto add = [this](std::shared_ptr<const CBaseShape> shape) {
    prefabs_.push_back(std::make_shared<ColliderPrefab>(ColliderPrefab{{{std::move(shape), {}}}}));
  };
  // Nine sizes in three shapes make 27 prefabs. A circle's radius is the mean of the two half
  // extents, so 1 and 3 give 2.
  for (int32_t i = 1; i <= 3; ++i) {
    for (int32_t j = 1; j <= 3; ++j) {
      const LVector2 size{LFloat(i), LFloat(j)};
      add(std::make_shared<CAABB>(size));
      add(std::make_shared<COBB>(size, LFloat::zero));
      add(std::make_shared<CCircle>((size.x + size.y) * LFloat::half));
    }
  }
}

std::shared_ptr<ColliderProxy> TestQuadTree::CreateType(int32_t layerType, bool isStatic) {
  auto& random = engine::Service<engine::Random>();
  const auto& prefab = prefabs_[static_cast<size_t>(random.Below(0, static_cast<int32_t>(prefabs_.size())))];
  const EShape2D kind = prefab->collider().TypeId();
  // HalfWorldSize leaves a margin of 5 on each side: a world of 150 gives -70 to 70.
  const float x = random.Between(-HalfWorldSize(), HalfWorldSize());
  const float z = random.Between(-HalfWorldSize(), HalfWorldSize());

  engine::SceneObject& object = engine::Service<engine::World>().CreateObject(ToText(kind), &GetTransform());
  object.GetTransform().SetPosition({x, 0, z});
  ShowShape(object, prefab->collider());
  if (!isStatic) {
    auto& move = object.AddComponent<RandomMove>();
    // Only boxes with their own rotation turn visibly; an aligned box has to stay aligned.
    move.isNeedRotate = kind == EShape2D::OBB;
    move.halfworldSize = HalfWorldSize();
  }

  auto proxy = std::make_shared<ColliderProxy>();
  proxy->Init(prefab, LMathExtension::ToLVector2XZ(object.GetTransform().GetPosition()));
  // Both values are set before the caller hands the proxy to the collision system.
  proxy->IsStatic = isStatic;
  proxy->LayerType = layerType;
  return proxy;
}

void TestQuadTree::ShowShape(engine::SceneObject& object, const CBaseShape& shape) {
  const bool isRound = shape.TypeId() == EShape2D::Circle;
  // The casts rely on MakePrefabs, which creates only circles and boxes, and both box types derive
  // from CCircle. A ray or segment here would be undefined behaviour.
  const LFloat radius = static_cast<const CCircle&>(shape).radius;
  const LVector2 half = isRound ? LVector2(radius, radius) : static_cast<const CAABB&>(shape).size;
  // The meshes are 1 wide, so the scale is the full width: a half extent of 3 gives 6.
  object.GetTransform().SetLocalScale({2 * half.x.ToFloat(), 1, 2 * half.y.ToFloat()});
  auto& renderer = object.AddComponent<engine::MeshRenderer>();
  // The renderer gets raw pointers, while this component keeps ownership of the meshes and the
  // material.
  renderer.sharedMesh = (isRound ? cylinder_ : cube_).get();
  renderer.SetMaterial(material_.get());
}

}  // namespace collision
