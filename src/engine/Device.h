// The device that runs the program: platform, id, language, model and the like. It also opens web addresses.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace engine {

enum class Reachability : uint8_t { None, Mobile, Local };

class Device {
 public:
  static std::unique_ptr<Device> Make();
  virtual ~Device() = default;

  // "Android", "IPhonePlayer" or "LinuxPlayer".
  virtual std::string GetPlatform() const = 0;
  // An id that stays the same over restarts and differs on every device.
  virtual std::string GetUniqueID() const = 0;
  // The user's language in English, such as "French" or "ChineseSimplified"; "Unknown" for a rare one.
  virtual std::string GetLanguage() const = 0;
  virtual std::string GetModel() const = 0;
  virtual std::string GetOperatingSystem() const = 0;
  virtual int32_t GetProcessorCount() const = 0;
  virtual Reachability GetReachability() const = 0;
  virtual bool IsDebugBuild() const = 0;
  // Opens the address in the browser, or in the program that the user has set for such addresses.
  virtual void OpenUrl(const std::string& url) = 0;

  // Opens an address where no command can, as on phones, and returns an error, empty without one. Null where
  // the device starts a command; otherwise set by the window.
  static inline std::string (*openAddress)(const std::string& url) = nullptr;
};

}  // namespace engine
