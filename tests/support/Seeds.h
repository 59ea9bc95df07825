// Seeds for tests that draw what they do.
#pragma once

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <utility>

// Calls `play` for the seeds from 1 to `usual`. An environment variable may ask for others: 5000 for as many,
// 13-13 only for the 13th.
template <class Play>
void ForEachSeed(const char* variable, int32_t usual, Play&& play) {
  int32_t first = 1;
  int32_t last = usual;
  if (const char* const wanted = std::getenv(variable)) {
    if (std::sscanf(wanted, "%d-%d", &first, &last) == 1) last = std::exchange(first, 1);
  }
  for (int32_t seed = first; seed <= last; ++seed) play(seed);
}
