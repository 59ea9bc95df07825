// Helpers for matches that two devices play one after the other, in the same frames.
#pragma once

#include <random>
#include <sstream>

#include "tests/lockstep/TestBattle.h"

namespace battle {

class Chance {
 public:
  explicit Chance(uint32_t seed) : random_(seed) {}
  int32_t Pick(int32_t count) { return static_cast<int32_t>(random_() % static_cast<uint32_t>(count)); }
  engine::Vector3 Place() { return {static_cast<float>(Pick(13) - 6), 0, static_cast<float>(Pick(13) - 6)}; }
  template <class List>
  auto& Of(List& list) {
    return list[static_cast<size_t>(Pick(static_cast<int32_t>(std::size(list))))];
  }

 private:
  std::mt19937 random_;
};

// The frames that the server sends. They return the first device's inputs after some ticks; those of the
// second device are lost.
class SharedFrames {
 public:
  void Send(TestConnection& connection, int32_t tick) {
    if (static_cast<size_t>(tick) == frames_.size()) frames_.push_back(Make(connection, tick).Write());
    connection.push(Json::Parse(frames_[static_cast<size_t>(tick)]));
  }

 private:
  static constexpr size_t kLag = 2;  // ticks

  Json Make(TestConnection& connection, int32_t tick) {
    sent_.emplace_back();
    for (const Json& upload : std::exchange(connection.uploads, {})) {
      for (const Json& input : upload["inputs"].Elements()) sent_.back().push_back(input.Clone());
    }
    Json inputs = Json::Array();
    if (sent_.size() > kLag) {
      for (Json& input : sent_[sent_.size() - 1 - kLag]) inputs.Elements().Add(std::move(input));
    }
    const Json player =
        Json::Object({{"playerID", battleValues.selfPlayerID}, {"inputs", std::move(inputs)}});
    return Json::Object({{"frameID", tick}, {"playerInputs", Json::Array({player})}});
  }

  std::vector<std::string> frames_;
  std::vector<std::vector<Json>> sent_;  // by the tick before which they were sent
};

// Returns the first lines that differ, or nothing. Both lists hold the state after each tick.
inline std::string Compare(const std::vector<std::string>& one, const std::vector<std::string>& other) {
  for (size_t tick = 0; tick < std::min(one.size(), other.size()); ++tick) {
    if (one[tick] == other[tick]) continue;
    std::istringstream left(one[tick]), right(other[tick]);
    std::string here, there;
    while (std::getline(left, here) && std::getline(right, there) && here == there) continue;
    return engine::Format("in tick {0}:\n{1}\n{2}", tick, here, there);
  }
  return one.size() == other.size() ? ""
                                    : engine::Format("after {0} and {1} ticks", one.size(), other.size());
}

}  // namespace battle
