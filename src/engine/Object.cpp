#include "engine/Object.h"

#include "engine/TypeBuilder.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

int32_t next_id = 1;

}  // namespace

void Object::Describe(TypeBuilder<Object>& type) {
  type.Name("Engine.Object");
}

Object::Object() : anchor_(new Anchor{this, 1}), type_(&TypeOf<Object>()), id_(next_id++) {}

Object::~Object() {
  Retire();
  if (--anchor_->handles == 0) delete anchor_;
}

// A dying object has no handles any more, so that nothing can bring it back.
RefBase::RefBase(const Object* object) : anchor_(object && object->IsAlive() ? object->anchor_ : &none_) {
  ++anchor_->handles;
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
