/*
 * Checks that a StaticBatching on a parent joins its children's meshes into one shared mesh, can
 * do so again after an undo, and gives back the original meshes once destroyed.
 */
#include "battle/stage/props/StaticBatching.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/scene/SceneTypes.h"

namespace battle {
namespace {

TEST(StaticBatchingTest, ChildrenAreJoinedFromWhatTheyHadAtFirst) {
  engine::World world;
  engine::RegisterSceneTypes();
  engine::Registry::Add<StaticBatching>();
  engine::SceneObject& root = world.CreateObject("Root");
  engine::Mesh meshes[2];
  engine::MeshRenderer* children[2];
  for (size_t i = 0; i < 2; ++i) {
    engine::MeshData data;
    data.vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
    data.triangles = {{0, 1, 2}};
    // Only the second mesh has uv, so the joined mesh must fill in three entries for the first to
    // reach six.
    if (i == 1) data.uv = {{0, 0}, {0, 1}, {1, 0}};
    meshes[i].SetData(data);
    children[i] = &world.CreateObject("Child", &root.GetTransform()).AddComponent<engine::MeshRenderer>();
    children[i]->sharedMesh = &meshes[i];
  }
  auto& batching = root.AddComponent<StaticBatching>();
  batching.UnCombine();
  EXPECT_EQ(children[1]->sharedMesh, &meshes[1]) << "nothing was joined yet";
  // UnCombine leaves the renderers without a mesh, so the second pass can only succeed from the
  // meshes they had at first.
  for (int32_t time = 0; time < 2; ++time) {
    batching.Combine();
    ASSERT_EQ(children[0]->sharedMesh, children[1]->sharedMesh);
    const engine::MeshData& joined = children[1]->sharedMesh->GetData();
    EXPECT_EQ(joined.vertices.size(), 6u);
    EXPECT_EQ(joined.uv.size(), 6u);
    // The first child's three vertices come before these, which shifts 0, 1, 2 by 3.
    EXPECT_EQ(joined.triangles.at(children[1]->part.first), (std::vector<uint32_t>{3, 4, 5}));
    batching.UnCombine();
    EXPECT_FALSE(children[0]->sharedMesh);
  }
  batching.Combine();
  world.Destroy(batching);
  world.Frame(0.02);
  EXPECT_EQ(children[0]->sharedMesh, &meshes[0]);
}

}  // namespace
}  // namespace battle
