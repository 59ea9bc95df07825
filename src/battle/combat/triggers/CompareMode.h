// Compares a number with designers' limits. Each trigger keeps an enum of its own, whose name is used by
// content.
#pragma once

namespace battle {

// `upper` is only for the two Between modes.
template <class Mode, class T>
bool Matches(Mode mode, const T& value, const T& bound, const T& upper) {
  switch (mode) {
    case Mode::Equal:
      return value == bound;
    case Mode::LessThan:
      return value < bound;
    case Mode::GreaterThan:
      return value > bound;
    case Mode::LessThanOrEqual:
      return value <= bound;
    case Mode::GreaterThanOrEqual:
      return value >= bound;
    case Mode::BetweenInclusive:
      return bound <= value && value <= upper;
    case Mode::BetweenExclusive:
      return bound < value && value < upper;
  }
  return false;
}

}  // namespace battle
