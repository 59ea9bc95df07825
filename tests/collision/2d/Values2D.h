// Short functions that make values and colliders for tests of the 2D collision world.
#pragma once

#include "collision/2d/CollisionSystem.h"
#include "core/Logging.h"
#include "tests/collision/Values.h"

namespace Lockstep::Math {

// GoogleTest finds this function through the namespace of its argument, so it has to stay in
// Lockstep::Math. A failed comparison then shows raw values, in which even a difference of one
// unit is visible.
inline void PrintTo(const LVector2& v, std::ostream* out) {
  *out << "raw (" << v.x._val << ", " << v.y._val << ")";
}

}  // namespace Lockstep::Math

namespace Lockstep::Collision2D {

using Collision::Draws;
using Collision::F;
using Collision::Raw;

inline LVector2 P(double x, double y) {
  return {F(x), F(y)};
}

// Collects the simulation's log, which is not printed meanwhile.
class LogLines {
 public:
  LogLines() { Logging::Logger::RemoveHandler(Logging::Logger::kDefaultHandler); }
  ~LogLines() { Logging::Logger::RemoveHandler(handler_); }
  // The handler holds the address of this object and is removed by its id, so a copy would remove
  // the same handler a second time.
  LogLines(const LogLines&) = delete;

  std::vector<std::string> lines;

 private:
  // Declared after lines, so the vector already exists when the first message can arrive.
  int handler_ = Logging::Logger::AddHandler([this](const auto& args) { lines.push_back(args.Message); });
};

inline std::shared_ptr<ColliderProxy> MakeProxy(std::shared_ptr<const CBaseShape> shape, LVector2 place,
                                                int32_t layer = 0, bool isStatic = false) {
  auto proxy = std::make_shared<ColliderProxy>();
  // The prefab has a single part: the shape, with default values for the rest.
  proxy->Init(std::make_shared<ColliderPrefab>(ColliderPrefab{{{std::move(shape), {}}}}), place);
  proxy->LayerType = layer;
  proxy->IsStatic = isStatic;
  return proxy;
}
inline std::shared_ptr<ColliderProxy> MakeCircle(double radius, LVector2 place, int32_t layer = 0,
                                                 bool isStatic = false) {
  return MakeProxy(std::make_shared<CCircle>(F(radius)), place, layer, isStatic);
}

}  // namespace Lockstep::Collision2D
