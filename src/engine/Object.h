// What every engine object has: its registered type, an id that is never used again, and an end that all
// handles see at once while its memory lasts until the frame is over.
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
  // Where the whole object begins; its fields are counted from there.
  void* GetStart() const;
  int32_t GetInstanceId() const { return id_; }
  // False from the moment it was destroyed.
  bool IsAlive() const { return alive_; }

 protected:
  // For a class whose objects are made without the registry.
  explicit Object(const Type& type) : Object() { type_ = &type; }
  // All handles read as none from here on, but for the time of its end callbacks.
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
  // Its place among the originals while a tree is copied.
  mutable uint32_t copyPlace_ = 0;
};

}  // namespace engine
