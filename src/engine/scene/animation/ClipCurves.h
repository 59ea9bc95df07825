// The movement of a clip: for each bone the values at certain times, with linear interpolation between them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine {

struct ClipCurves {
  template <class T>
  struct Keys {
    std::vector<float> times;  // in rising order
    std::vector<T> values;     // one for each time
  };
  struct Track {
    std::string path;  // path of the bone below the animated object, as "Hips/Spine"; empty for the object
    Keys<Vector3> position;
    Keys<Quaternion> rotation;
    Keys<Vector3> scale;
  };
  std::vector<Track> tracks;

  // Throws when keys are incomplete or out of order.
  void Check() const;
};

// Convert curves to and from the bytes that packed content holds. Reading damaged bytes throws.
std::string WriteCurves(const ClipCurves& curves);
ClipCurves ReadCurves(std::string_view bytes);

}  // namespace engine
