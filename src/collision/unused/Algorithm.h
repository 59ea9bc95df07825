// Unused except by BVH.
// Selection and partition within a range [first, last) of a list. The order of swaps is fixed, so that equal
// elements end up in the same order on every client. A comparison returns a number below, at or above 0.
#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <utility>

namespace Lockstep::Algorithm {

template <class F, class T>
concept Comparison = std::regular_invocable<const F&, const T&, const T&>;

template <class T>
void Swap(std::span<T> data, int32_t a, int32_t b) {
  std::swap(data[a], data[b]);
}

template <class T, Comparison<T> F>
const T& Median(const T& a, const T& b, const T& c, const F& comp) {
  if (comp(a, b) < 0) return comp(b, c) < 0 ? b : comp(a, c) < 0 ? c : a;
  return comp(a, c) < 0 ? a : comp(b, c) < 0 ? c : b;
}

// Partitions a non-empty range around a pivot. Returns the cut: elements before it don't order after the
// pivot, elements from it on don't order before the pivot.
template <class T, Comparison<T> F>
int32_t Partition(std::span<T> data, int32_t first, int32_t last, const F& comp) {
  const T pivot = Median<T>(data[first], data[last - 1], data[(first + last) / 2], comp);
  int32_t i = first;
  int32_t j = last;
  while (true) {
    while (comp(data[i], pivot) < 0) ++i;
    --j;
    while (comp(pivot, data[j]) < 0) --j;
    if (i >= j) return i;
    Swap(data, i, j);
    ++i;
  }
}

// Moves elements that pass to the front. Returns the index of the first one that fails.
template <class T, std::predicate<const T&> F>
int32_t Partition(std::span<T> data, int32_t first, int32_t last, const F& passes) {
  int32_t i = first;
  int32_t j = last;
  while (true) {
    while (i < last && passes(data[i])) ++i;
    --j;
    while (j >= first && !passes(data[j])) --j;
    if (i >= j) return i;
    Swap(data, i, j);
    ++i;
  }
}

// Partitions the range so that no element before `nth` orders after one from `nth` on. If a cut falls on
// `nth` the search ends there, and data[nth] need not be the smallest of its part.
template <class T, Comparison<T> F>
const T& NthElement(std::span<T> data, int32_t first, int32_t nth, int32_t last, const F& comp) {
  while (last - first > 3) {
    const int32_t cut = Partition(data, first, last, comp);
    if (cut == nth) return data[nth];
    (cut > nth ? last : first) = cut;
  }
  for (int32_t i = first + 1; i < last; ++i) {
    for (int32_t j = i; j > first && comp(data[j - 1], data[j]) > 0; --j) Swap(data, j - 1, j);
  }
  return data[nth];
}

}  // namespace Lockstep::Algorithm
