// Compares a number with the limits that designers set for a trigger. Each trigger has its own enum of
// compare modes, as stored content refers to the enums by name.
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
