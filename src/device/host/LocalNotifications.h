// Replaces the phone's notifications on computers: writes each one to the log when it is due, but only while
// the program runs.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace device {

class LocalNotifications {
 public:
  // Executes `function` if it is one of the phone's functions for notifications. Returns false for any other.
  bool Call(const std::string& function, const engine::Json& data);
  // Call it once per frame.
  void Step();

 private:
  enum class Kind { Scheduled, Delayed };
  struct Entry {
    Kind kind;
    int64_t id;
    int64_t dueMs;          // when the notification is due, in ms since 1970 (UTC)
    int64_t repeatAfterMs;  // ms between repetitions; 0 if it isn't repeated
    std::string text;
  };
  void Add(const Entry& entry);
  void Schedule(const engine::Json& data);
  void Delay(const engine::Json& data);

  std::vector<Entry> entries_;
};

}  // namespace device
