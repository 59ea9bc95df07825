// The single-precision pose of a scene object and its place in the hierarchy.
#pragma once

#include "engine/Component.h"

namespace engine {

class Scene;

class Transform final : public Component {
 public:
  static void Describe(TypeBuilder<Transform>& type);

  Transform* GetParent() const { return parent_; }
  // Keeps the world pose by default, else the local values. Null or a destroyed parent makes this a root of
  // its scene. A destroyed transform stays where it is.
  void SetParent(Transform* parent, bool keepWorldPose = true);
  size_t GetChildCount() const { return children_.size(); }
  // Children are in insertion order; an index without a child throws.
  Transform& GetChild(size_t index) const;
  std::span<Transform* const> GetChildren() const { return children_; }
  Transform& GetRoot();
  bool IsChildOf(const Transform& ancestor) const;

  // The descendant at "a/b/c" from here, inactive ones included; null when there is none.
  Transform* Find(std::string_view path) const { return FindAmong(children_, path); }
  // Like `Find`, but the path begins with the name of one of `siblings`.
  static Transform* FindAmong(std::span<Transform* const> siblings, std::string_view path);
  // This object or a descendant of that name, depth first, inactive ones included.
  Transform* FindInTree(std::string_view name);

  Vector3 GetLocalPosition() const { return position_; }
  Quaternion GetLocalRotation() const { return rotation_; }
  Vector3 GetLocalScale() const { return scale_; }
  Vector3 GetLocalEulerAngles() const { return rotation_.EulerAngles(); }
  void SetLocalPosition(Vector3 position);
  void SetLocalRotation(Quaternion rotation);
  void SetLocalScale(Vector3 scale);
  void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }

  Vector3 GetPosition() const;
  Quaternion GetRotation() const;
  Vector3 GetEulerAngles() const { return GetRotation().EulerAngles(); }
  // Product of the scales up to the root; exact while no rotated ancestor is scaled unevenly.
  Vector3 GetLossyScale() const;
  void SetPosition(Vector3 position);
  void SetRotation(Quaternion rotation);
  void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }

  Vector3 GetForward() const { return GetRotation() * Vector3::Forward(); }
  Vector3 GetUp() const { return GetRotation() * Vector3::Up(); }
  Vector3 GetRight() const { return GetRotation() * Vector3::Right(); }

  Matrix GetLocalToWorld() const;
  Matrix GetWorldToLocal() const { return GetLocalToWorld().Inverse(); }

  // Translate and Rotate use the object's own axes.
  void Translate(Vector3 offset) { SetPosition(GetPosition() + GetRotation() * offset); }
  void Rotate(Vector3 degrees) { SetLocalRotation(rotation_ * Quaternion::Euler(degrees)); }
  void LookAt(Vector3 target, Vector3 up = Vector3::Up()) {
    SetRotation(Quaternion::LookRotation(target - GetPosition(), up));
  }

  // Changes whenever the world pose may have changed; compare it with the last value to notice that.
  uint64_t GetPoseVersion() const;

 private:
  friend class SceneObject;
  friend class TreeCopy;
  friend class World;
  void Changed();
  // Sets the scene of this object and of all below.
  void SetScene(Scene* scene);
  // The list that holds this transform: its parent's children, the roots of its scene, or for a root outside
  // all scenes the world's `blanks_`.
  std::vector<Transform*>& Siblings();
  void LeaveSiblings();
  // Moves this object to another scene. Only for a root.
  void MoveTo(Scene& scene);

  Transform* parent_ = nullptr;
  std::vector<Transform*> children_;
  Vector3 position_;
  Quaternion rotation_;
  Vector3 scale_ = Vector3::One();
  uint64_t version_ = 1;  // not 0, so that an observer that starts with 0 notices the first pose
};

}  // namespace engine
