// Replaces notifications on machines without them: logs each one that is due while the program runs.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace device {

class LocalNotifications {
 public:
  // Handles a device call about notifications; false for other functions.
  bool Call(const std::string& function, const engine::Json& data);
  // Call once a frame.
  void Step();

 private:
  enum class Kind { Scheduled, Delayed };
  struct Entry {
    Kind kind;
    int64_t id;
    int64_t dueMs;          // UTC, in ms
    int64_t repeatAfterMs;  // in ms; 0 shows it only once
    std::string text;
  };
  void Add(const Entry& entry);
  void Schedule(const engine::Json& data);
  void Delay(const engine::Json& data);

  std::vector<Entry> entries_;
};

}  // namespace device
