/*
 * Prints a rectangle as its low corner and size, not its stored high edges.
 */
#include "collision/2d/LRect.h"

#include "engine/base/Format.h"

namespace Lockstep::UnsafeCollision2D {

std::string LRect::ToString() const {
  return engine::Format("(x:{0}, y:{1}, width:{2}, height:{3})", x, y, width(), height());
}

}  // namespace Lockstep::UnsafeCollision2D
