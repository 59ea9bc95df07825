#include "engine/Unowned.h"

#include <vector>

namespace engine {
namespace {

struct Unowned {
  std::vector<std::unique_ptr<Object>> all;
  size_t cleanUpAt = 64;  // size of `all` at which EndUnheld deletes objects without handles
};

Unowned& GetUnowned() {
  static Unowned unowned;
  return unowned;
}

}  // namespace

void KeepWhileHeld(std::unique_ptr<Object> object) {
  Unowned& unowned = GetUnowned();
  unowned.all.push_back(std::move(object));
  if (unowned.all.size() >= unowned.cleanUpAt) EndUnheld();
}

void EndUnheld() {
  Unowned& unowned = GetUnowned();
  // Only two handles are left: the object's own, and the temporary one here.
  std::erase_if(unowned.all, [](const auto& own) { return RefBase(own.get()).Identity()->handleCount == 2; });
  unowned.cleanUpAt = unowned.all.size() * 2 + 64;
}

}  // namespace engine
