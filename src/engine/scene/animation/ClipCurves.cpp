/*
 * Turns the curves of a clip into bytes and back, and checks their keys. The layout is a mark, the
 * number of tracks, and for each track its path and the keys of position, rotation and scale.
 * WriteCurves and ReadCurves must keep the same order, since nothing in the bytes names the parts.
 */
#include "engine/scene/animation/ClipCurves.h"

#include "engine/scene/ByteStream.h"

namespace engine {
namespace {

constexpr uint32_t kCurvesMark = 0x31565243;  // "CRV1"

template <class T>
void CheckKeys(const ClipCurves::Keys<T>& keys) {
  if (keys.times.size() != keys.values.size()) throw std::invalid_argument("keys without a time or a value");
  for (size_t i = 0; i < keys.times.size(); ++i) {
    // Equal times are allowed, so 0, 1, 1, 2 passes and 0, 2, 1 throws. The test for finite times
    // is needed because comparisons with NaN are false and would let it through.
    if (!std::isfinite(keys.times[i]) || (i > 0 && keys.times[i] < keys.times[i - 1]))
      throw std::invalid_argument("keys out of order");
  }
}

template <class T>
void WriteKeys(ByteWriter& out, const ClipCurves::Keys<T>& keys) {
  // Each list carries its own count, so the two can differ in damaged bytes. Check finds that
  // after reading.
  out.Write(keys.times);
  out.Write(keys.values);
}

template <class T>
void ReadKeys(ByteReader& in, ClipCurves::Keys<T>& keys) {
  keys.times = in.ReadList<float>();
  keys.values = in.ReadList<T>();
}

}  // namespace

void ClipCurves::Check() const {
  for (const Track& track : tracks) {
    CheckKeys(track.position);
    CheckKeys(track.rotation);
    CheckKeys(track.scale);
  }
}

std::string WriteCurves(const ClipCurves& curves) {
  ByteWriter out;
  out.Write(kCurvesMark);
  out.Write(static_cast<uint32_t>(curves.tracks.size()));
  for (const ClipCurves::Track& track : curves.tracks) {
    out.Write(track.path);
    WriteKeys(out, track.position);
    WriteKeys(out, track.rotation);
    WriteKeys(out, track.scale);
  }
  return out.Take();
}

ClipCurves ReadCurves(std::string_view bytes) {
  ByteReader in(bytes);
  if (in.Read<uint32_t>() != kCurvesMark) throw std::runtime_error("these are no curves");
  ClipCurves curves;
  // ReadCount limits the number to the bytes left, so a damaged count throws before the resize.
  curves.tracks.resize(in.ReadCount());
  for (ClipCurves::Track& track : curves.tracks) {
    track.path = in.ReadText();
    ReadKeys(in, track.position);
    ReadKeys(in, track.rotation);
    ReadKeys(in, track.scale);
  }
  // Bytes left over after the last track count as damage too.
  in.End();
  curves.Check();
  return curves;
}

}  // namespace engine
