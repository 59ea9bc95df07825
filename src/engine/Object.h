// Base class of engine objects. Each has its registered type and an id that is never used again. Once it is
// destroyed all handles read as null, though its memory lasts until the end of the frame.
#pragma once

#include "engine/Ref.h"

namespace engine {

class Type;
template <class T>
class TypeBuilder;

class Object {
 public:
  static void Describe(TypeBuilder<Object>& type);
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  const Type& GetType() const { return *type_; }
  // Address of the whole object, from which field offsets count.
  void* GetStart() const;
  int32_t GetInstanceID() const { return id_; }
  // False from the moment the object was destroyed.
  bool IsAlive() const { return alive_; }

 protected:
  // For a class whose objects are made without the registry.
  explicit Object(const Type& type) : Object() { type_ = &type; }
  // Makes all handles read as null. World lets them work again while the end callbacks run.
  void Retire() {
    alive_ = false;
    ShowInHandles(false);
  }

 private:
  bool ShowsInHandles() const { return anchor_->object != nullptr; }
  void ShowInHandles(bool shown) { anchor_->object = shown ? this : nullptr; }
  friend class RefBase;
  friend class TreeCopy;
  friend class Type;
  friend class World;
  Anchor* anchor_;
  const Type* type_;
  int32_t id_;
  bool alive_ = true;
  // position in TreeCopy's list while this object is copied
  mutable uint32_t copyIndex_ = 0;
};

}  // namespace engine
