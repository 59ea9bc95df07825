// The application that runs the game on a phone (the host application), and gives it access to the phone's
// services. The game calls its functions by name. The application sends messages to the game through
// HostMessages.h. docs/phone.md describes both directions.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>

namespace device {

// Thrown if the application can't execute a call. The message doesn't contain the call's arguments, which may
// be secret.
class HostError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class Host {
 public:
  virtual ~Host() = default;
  // The host application; null if there is none. Set when the program starts, and valid until it ends.
  static inline Host* current = nullptr;

  // Calls a function for accounts or payment. `sdkClass` is the Java class that has this function. Not every
  // function returns a result.
  virtual std::optional<std::string> CallSDK(const std::string& sdkClass, const std::string& function,
                                             const std::string& data) = 0;
  // Calls a function for other services: notifications, web pages, sharing. `data` is a JSON object.
  virtual void CallDevice(const std::string& function, const std::string& data) = 0;
  // Returns how wide the borders are that the game can't use, for example because of a notch: a JSON object
  // with pixels. Empty if there are none.
  virtual std::string GetScreenSafeArea() = 0;
};

// Returns the host application. If there is none, as on a computer, returns the LocalHost that replaces it.
Host& AnsweringHost();

}  // namespace device
