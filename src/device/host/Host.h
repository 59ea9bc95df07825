// The application around the game, which holds the phone's services. The game calls it by function names;
// what it has to say later comes as messages (HostMessages.h). docs/phone.md lists both for those who write
// one.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>

namespace device {

// A call that the application could not answer. It names no data, as that may be secret.
class HostError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class Host {
 public:
  virtual ~Host() = default;
  // The one that the program runs in; without one the local answers.
  static Host& Current();
  // Set by whoever knows the application; outlives its use.
  static inline Host* current = nullptr;

  // Accounts and payment: `sdkClass` names the part of the application that answers, perhaps with nothing.
  virtual std::optional<std::string> CallSDK(const std::string& sdkClass, const std::string& function,
                                             const std::string& data) = 0;
  // The device itself: notifications, web pages, sharing. `data` is a JSON object.
  virtual void CallDevice(const std::string& function, const std::string& data) = 0;
  // A JSON object of insets in pixels; empty when all of the screen is free.
  virtual std::string GetScreenSafeArea() = 0;
};

}  // namespace device
