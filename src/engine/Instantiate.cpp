/*
 * Copies a tree in two passes. The first makes each object with its components and fields and
 * lists every original beside its copy. The second visits the references in the copies and turns
 * those that lead into the tree to the copied targets. The result waits among the World's blanks
 * until World::Place, which Instantiate calls at its end.
 */
#include "engine/Instantiate.h"

#include "engine/World.h"

namespace engine {

// Builds one copy of an object tree. Constructors run meanwhile, but no callbacks before World::Place.
class TreeCopy {
 public:
  explicit TreeCopy(const SceneObject& original) : root_(MakeObject(original)) {
    root_->name_ += "(Clone)";
    Service<World>().blanks_.push_back(root_->transform_);
    // Runs only once all pairs are known, since a reference can lead to an object later in the
    // tree.
    for (const Pair& pair : pairs_) {
      VisitReferences(
          pair.copy->GetStart(), pair.copy->GetType(),
          [](RefBase& reference, void* self) { static_cast<TreeCopy*>(self)->Redirect(reference); }, this);
    }
  }
  SceneObject& GetRoot() const { return *root_; }
  static std::span<Transform* const> GetBlanks() { return Service<World>().blanks_; }

 private:
  struct Pair {
    const Object* original;
    Object* copy;
  };

  SceneObject* MakeObject(const SceneObject& original) {
    SceneObject* const object = World::MakeObject(original.name_);
    object->tag_ = original.tag_;
    object->layer_ = original.layer_;
    object->activeSelf_ = original.activeSelf_;
    Note(original, *object);
    CopyFields(object->transform_, original.transform_, TypeOf<Transform>());
    Note(*original.transform_, *object->transform_);
    object->components_.reserve(original.components_.size());
    // Starts at 1 because the transform came with the new object and was filled above.
    for (size_t i = 1; i < original.components_.size(); ++i) {
      const Component& from = *original.components_[i];
      Note(from, object->AddComponent(from.GetType(), [&](Component& to) {
        CopyFields(to.GetStart(), from.GetStart(), from.GetType());
      }));
    }
    object->transform_->children_.reserve(original.transform_->children_.size());
    for (const Transform* child : original.transform_->children_) {
      Transform* const copy = MakeObject(*child->object_)->transform_;
      copy->parent_ = object->transform_;
      object->transform_->children_.push_back(copy);
    }
    return object;
  }

  void Note(const Object& original, Object& copy) {
    original.copyIndex_ = static_cast<uint32_t>(pairs_.size());
    pairs_.push_back({&original, &copy});
  }

  // An original keeps its copyIndex_ after copying, and an object never copied has 0, so the index
  // alone proves nothing. A target outside the tree with index 0 finds the root's pair, whose
  // original is another object, and the reference stays.
  void Redirect(RefBase& reference) const {
    const Object* const target = reference.GetObject();
    if (!target || target->copyIndex_ >= pairs_.size()) return;
    const Pair& pair = pairs_[target->copyIndex_];
    if (pair.original == target) reference = RefBase(pair.copy);
  }

  // Must be declared before root_: members are initialized in this order, and MakeObject fills the
  // list while root_ is set.
  std::vector<Pair> pairs_;
  SceneObject* root_;
};

SceneObject& CopyTree(const SceneObject& original) {
  return TreeCopy(original).GetRoot();
}

SceneObject& Instantiate(const SceneObject& original, Transform* parent) {
  SceneObject& copy = CopyTree(original);
  Service<World>().Place(copy, parent);
  return copy;
}

SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation,
                         Transform* parent) {
  SceneObject& copy = CopyTree(original);
  Transform& transform = copy.GetTransform();
  if (parent) {
    const Quaternion turn = parent->GetRotation().Inverse();
    // With an unrotated parent at x = 10 and scale 2, world x = 14 becomes local x = 2.
    position = parent->GetWorldToLocal().Point(position);
    // A parent scaled to 0 has no inverse matrix. Place the copy at the parent's position then.
    if (!std::isfinite(position.x + position.y + position.z)) position = {};
    rotation = turn * rotation;
  }
  // The pose is set before Place, so that created callbacks already find it.
  transform.SetLocalPosition(position);
  transform.SetLocalRotation(rotation);
  Service<World>().Place(copy, parent);
  return copy;
}

std::span<Transform* const> GetBlanks() {
  return TreeCopy::GetBlanks();
}

// Nothing is redirected here, unlike in TreeCopy: a reference to the original itself still leads
// to the original.
Component& CopyComponent(const Component& original, SceneObject& target) {
  const Type& type = original.GetType();
  return target.AddComponent(
      type, [&](Component& copy) { CopyFields(copy.GetStart(), original.GetStart(), type); });
}

}  // namespace engine
