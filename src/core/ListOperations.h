// Small things to do with lists: look for an element, sort a part, shuffle.
#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/Value.h"

namespace CommonExtern {

// By the elements' order, by their equality.
template <class T>
bool Contains(std::span<const T> array, const std::type_identity_t<T>& e) {
  return std::ranges::any_of(array, [&](const T& element) { return (element <=> e) == 0; });
}
template <class T>
bool ContainsElement(std::span<const T> array, const std::type_identity_t<T>& e) {
  return std::ranges::find(array, e) != array.end();
}
// The same object; two handles without a living one are equal.
template <class T>
bool ContainsObject(std::span<const engine::Ref<T>> array, const engine::Ref<T>& e) {
  return std::ranges::find(array, e) != array.end();
}
// Appends everything, converted; an element of another kind throws.
template <class T>
void GetElements(std::span<const engine::Value> src, std::vector<T>& dest) {
  for (const engine::Value& element : src) dest.push_back(element.IsNone() ? T() : T(element.As<T>()));
}
template <class T, class Range>
void Refill(std::vector<T>& list, const Range& range) {
  list.assign(std::begin(range), std::end(range));
}

// Moves the `bubbleCount` smallest elements to the front, in order. The exact sequence of comparisons counts:
// some of them draw from the simulation's generator.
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

// With the engine's generator: every client gets another order.
template <class T>
void Shuffle(std::vector<T>& list) {
  const auto count = static_cast<int32_t>(list.size());
  for (int32_t i = 0; i < count; ++i) {
    const int32_t j = engine::Service<engine::Random>().Between(0, count - 1);
    if (j != i) std::swap(list[static_cast<size_t>(i)], list[static_cast<size_t>(j)]);
  }
}

}  // namespace CommonExtern
