// Helper functions for lists: searching, partial sorting, shuffling.
#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/Value.h"

namespace CommonExtern {

// Contains compares by operator<=>, ContainsElement by equality.
template <class T>
bool Contains(std::span<const T> array, const std::type_identity_t<T>& e) {
  return std::ranges::any_of(array, [&](const T& element) { return (element <=> e) == 0; });
}
template <class T>
bool ContainsElement(std::span<const T> array, const std::type_identity_t<T>& e) {
  return std::ranges::find(array, e) != array.end();
}
// Whether the list refers to the same object. Null and destroyed references count as equal.
template <class T>
bool ContainsObject(std::span<const engine::Ref<T>> array, const engine::Ref<T>& e) {
  return std::ranges::find(array, e) != array.end();
}
// Appends all elements, converted to T. Throws for an element of another type.
template <class T>
void GetElements(std::span<const engine::Value> src, std::vector<T>& dest) {
  for (const engine::Value& element : src) dest.push_back(element.IsNone() ? T() : T(element.As<T>()));
}
template <class T, class Range>
void Refill(std::vector<T>& list, const Range& range) {
  list.assign(std::begin(range), std::end(range));
}

// Moves the `bubbleCount` smallest elements to the front, in order. Don't change the sequence of comparisons:
// some of them draw random numbers of the simulation.
template <class T, class Comparison>
void BubbleSort(std::vector<T>& list, Comparison&& comparison, int32_t bubbleCount = 0) {
  const auto count = static_cast<int32_t>(list.size());
  if (bubbleCount <= 0 || bubbleCount >= count) bubbleCount = count - 1;
  for (int32_t i = 0; i < bubbleCount; ++i) {
    for (int32_t j = i + 1; j < count; ++j) {
      T& first = list[static_cast<size_t>(i)];
      T& second = list[static_cast<size_t>(j)];
      if (comparison(first, second) > 0) std::swap(first, second);
    }
  }
}

// Uses the engine's random generator, so the order differs on each client.
template <class T>
void Shuffle(std::vector<T>& list) {
  const auto count = static_cast<int32_t>(list.size());
  for (int32_t i = 0; i < count; ++i) {
    const int32_t j = engine::Service<engine::Random>().Between(0, count - 1);
    if (j != i) std::swap(list[static_cast<size_t>(i)], list[static_cast<size_t>(j)]);
  }
}

}  // namespace CommonExtern
