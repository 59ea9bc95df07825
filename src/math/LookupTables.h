// Constant tables of the simulation's trigonometry (raw fixed-point values) and of its hash primes.
#pragma once

#include <array>
#include <cstdint>

namespace Lockstep::Math {

// Sines of one turn in steps of 0.05 degrees.
struct LUTSin {
  static constexpr int32_t COUNT = 7200;
  static constexpr int32_t HALF_COUNT = COUNT / 2;
  static const int32_t table[COUNT + 1];
};
struct LUTCos {
  static constexpr int32_t COUNT = 7200;
  static constexpr int32_t HALF_COUNT = COUNT / 2;
  static const int32_t table[COUNT + 1];
};

// Arcsines of the values from -1 to 1.
struct LUTAsin {
  static constexpr int32_t COUNT = 4000;
  static constexpr int32_t HALF_COUNT = COUNT / 2;
  static const int32_t table[COUNT + 1];
};
struct LUTAcos {
  static constexpr int32_t COUNT = 4000;
  static constexpr int32_t HALF_COUNT = COUNT / 2;
  static const int32_t table[COUNT + 1];
};

// Arctangents of ratios from 1: bucket k covers k + 1 to k + 2 and has _arySize[k] entries.
struct LUTAtan2 {
  static constexpr int32_t MaxQueryIdx = 1000;
  static const int32_t _startIdx[MaxQueryIdx + 1];
  static const int32_t _arySize[MaxQueryIdx + 1];
  static const int32_t _tblTbl[45413];
};

// The primes below 10000.
struct PrimerLUT {
  static constexpr int32_t COUNT = 1229;
  static const std::array<int32_t, COUNT> primers;

  // Uses the low 32 bits of the index, modulo COUNT.
  static int32_t GetPrimer(int64_t idx) {
    const int32_t rest = static_cast<int32_t>(idx) % COUNT;
    return primers[rest < 0 ? rest + COUNT : rest];
  }
};

}  // namespace Lockstep::Math
