#include "engine/Unowned.h"

#include <vector>

namespace engine {
namespace {

struct Unowned {
  std::vector<std::unique_ptr<Object>> all;
  size_t most = 64;  // as many may gather before somebody looks through them
};

Unowned& GetUnowned() {
  static Unowned unowned;
  return unowned;
}

}  // namespace

void KeepWhileHeld(std::unique_ptr<Object> object) {
  Unowned& unowned = GetUnowned();
  unowned.all.push_back(std::move(object));
  if (unowned.all.size() >= unowned.most) EndUnheld();
}

void EndUnheld() {
  Unowned& unowned = GetUnowned();
  // Its own handle and the one that asks are left.
  std::erase_if(unowned.all, [](const auto& own) { return RefBase(own.get()).Identity()->handles == 2; });
  unowned.most = unowned.all.size() * 2 + 64;
}

}  // namespace engine
