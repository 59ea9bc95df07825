// The application that runs the game and gives access to the phone's services. The game calls it by function
// names; the application sends messages through HostMessages.h. Authors of an application find both in
// docs/phone.md.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>

namespace device {

// A call that the application could not execute. The message contains no arguments, as they may be secret.
class HostError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class Host {
 public:
  virtual ~Host() = default;
  // The host application, or LocalHost if there is none.
  static Host& Current();
  // Set at startup; must stay valid until the program ends. Null without a host application.
  static inline Host* current = nullptr;

  // For accounts and payment. `sdkClass` is the Java class that handles the call; the result may be missing.
  virtual std::optional<std::string> CallSDK(const std::string& sdkClass, const std::string& function,
                                             const std::string& data) = 0;
  // For phone services: notifications, web pages, sharing. `data` is a JSON object.
  virtual void CallDevice(const std::string& function, const std::string& data) = 0;
  // The screen's unusable borders in pixels, as a JSON object; empty if there are none.
  virtual std::string GetScreenSafeArea() = 0;
};

}  // namespace device
