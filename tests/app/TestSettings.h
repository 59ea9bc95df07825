// Sets launch settings for a test, and gives them their old values at its end.
#pragma once

#include <string>
#include <vector>

#include "app/LaunchSettings.h"

namespace app {

class TestSettings {
 public:
  explicit TestSettings(const std::vector<std::string>& settings) {
    for (const std::string& setting : settings) {
      const std::string name = setting.substr(0, setting.find('='));
      old_.push_back(name + "=" + LaunchSettings::Get(name));
    }
    LaunchSettings::Read(settings);
  }
  ~TestSettings() { LaunchSettings::Read(old_); }
  TestSettings(const TestSettings&) = delete;
  TestSettings& operator=(const TestSettings&) = delete;

 private:
  std::vector<std::string> old_;
};

}  // namespace app
