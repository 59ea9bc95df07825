/*
 * Gives each engine object an id and an anchor, the block through which handles find it. The
 * anchor's count starts at 1 for the object itself, so the anchor outlives the object as long as
 * handles remain. Ids and counts are plain variables without locks, so objects belong to one
 * thread.
 */
#include "engine/Object.h"

#include <cassert>
#include <thread>

#include "engine/ObjectCount.h"
#include "engine/TypeBuilder.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

int32_t nextID = 1;
int64_t objectCount = 0;

}  // namespace

#ifndef NDEBUG
void AssertMainThread() {
  // Whichever thread makes the first call, normally with the first object, counts as the main
  // thread from then on.
  static const std::thread::id main = std::this_thread::get_id();
  assert(main == std::this_thread::get_id() && "engine objects belong to the main thread");
}
#endif

int64_t CountObjects() {
  return objectCount;
}

void Object::Describe(TypeBuilder<Object>& type) {
  type.In("Engine");
}

Object::Object() : anchor_(new Anchor{this, 1}), type_(&TypeOf<Object>()), id_(nextID++) {
  AssertMainThread();
  ++objectCount;
}

Object::~Object() {
  --objectCount;
  // Must come before the count drops, since the anchor may be deleted there.
  Retire();
  if (--anchor_->handleCount == 0) delete anchor_;
}

void* Object::GetStart() const {
  // The Object part need not lie at the start of the whole object, so the address is converted
  // through the registered type.
  return type_->CastPart(const_cast<Object*>(this), TypeOf<Object>(), *type_);
}

// A destroyed object gets no new handles: a handle made from it reads as null for good.
RefBase::RefBase(const Object* object)
    : anchor_(object && object->anchor_->object ? object->anchor_ : &none_) {
  Hold();
}

void RefBase::Free(Anchor* anchor) {
  delete anchor;
}

void RefBase::ThrowGone() {
  constexpr const char* kMessage = "An object was used that is not set or was destroyed";
  Log::Error(kMessage);
  throw GoneReference(kMessage);
}

}  // namespace engine
