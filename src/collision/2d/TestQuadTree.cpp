#include "collision/2d/TestQuadTree.h"

#include "collision/2d/RandomMove.h"
#include "engine/Random.h"
#include "engine/Service.h"

using namespace Lockstep::Collision2D;
using Lockstep::Math::LMathExtension;

void TestQuadTree::Describe(engine::TypeBuilder<TestQuadTree>& type) {
  using Self = TestQuadTree;
  engine::Registry::Add<RandomMove>();
  type.Name("TestQuadTree").Base<Component>();
  type.Fields<&Self::pos, &Self::worldSize, &Self::minNodeSize, &Self::loosenessval, &Self::percent,
              &Self::count>();
}

void TestQuadTree::OnStarted() {
  collisionSystem.worldSize = worldSize;
  collisionSystem.pos = LMathExtension::ToLVector3(pos);
  collisionSystem.minNodeSize = minNodeSize;
  collisionSystem.loosenessval = loosenessval;
  collisionSystem.DoStart({{}, {}, {0, 1}});
  MakePrefabs();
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
  const float x = random.Between(-HalfWorldSize(), HalfWorldSize());
  const float z = random.Between(-HalfWorldSize(), HalfWorldSize());

  engine::SceneObject& object = engine::World::Get().CreateObject(ToText(kind), &GetTransform());
  object.GetTransform().SetPosition({x, 0, z});
  if (!isStatic) {
    auto& move = object.AddComponent<RandomMove>();
    move.isNeedRotate = kind == EShape2D::OBB;
    move.halfworldSize = HalfWorldSize();
  }

  auto proxy = std::make_shared<ColliderProxy>();
  proxy->Init(prefab, LMathExtension::ToLVector2XZ(object.GetTransform().GetPosition()));
  proxy->IsStatic = isStatic;
  proxy->LayerType = layerType;
  return proxy;
}
