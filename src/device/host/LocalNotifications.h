// Reminders on a machine that shows none: the log tells of those that fall due while the program runs.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace device {

class LocalNotifications {
 public:
  // The device's calls that are about them; false for another function.
  bool Call(const std::string& function, const engine::Json& data);
  // Once a frame.
  void Step();

 private:
  enum class Kind { Scheduled, Delayed };
  struct Entry {
    Kind kind;
    int64_t id;
    int64_t due;          // UTC, in ms
    int64_t repeatAfter;  // 0 for once
    std::string text;
  };
  void Add(const Entry& entry);
  void Schedule(const engine::Json& data);
  void Delay(const engine::Json& data);

  std::vector<Entry> entries_;
};

}  // namespace device
