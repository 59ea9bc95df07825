// What differs between the editions of the client: where it asks for its configuration, where the player gets
// a newer application, where content comes from.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/TypeBuilder.h"

namespace launcher {

// The values of one edition.
struct ChannelInfo {
  static void Describe(engine::TypeBuilder<ChannelInfo>& type);

  std::string name;  // as the build data's "buildChannel" has it behind its first "_"
  bool enableMultiLanguage = false;
  std::vector<std::string> allowedLanguages{"zh-CN"};
  std::string language = "zh-CN";
  bool contentByLanguage = false;  // each language has content of its own
  std::vector<std::string> channelAPIUrls;
  std::string defaultChannelID = "TEST0001";
  std::string crashReportAndroidID;
  std::string androidAppID;
  std::string androidUrl;
};

class DefaultChannel {
 public:
  // Scripts offer its languages.
  static void Describe(engine::TypeBuilder<DefaultChannel>& type);
  DefaultChannel() = default;
  explicit DefaultChannel(ChannelInfo info) : info_(std::move(info)) {}
  virtual ~DefaultChannel() = default;

  // Settles the language: the player's choice, else the device's where the build offers it, else the build's
  // own.
  virtual void Init();
  // The patch server's address; empty until the configuration names one.
  virtual std::string AssetBundleUrl() const;

  const std::vector<std::string>& GetChannelAPIUrls() const { return info_.channelAPIUrls; }
  const std::string& GetDefaultChannelID() const { return info_.defaultChannelID; }
  const std::string& GetAppStoreAPPID() const { return info_.androidAppID; }
  // Empty when there is no page to get a newer application from.
  const std::string& GetAppUpdateUrl() const { return info_.androidUrl; }
  const std::string& GetCrashReportAppID() const { return info_.crashReportAndroidID; }
  const std::string& GetLanguage() const { return info_.language; }
  bool EnableMultiLanguage() const { return info_.enableMultiLanguage; }
  const std::vector<std::string>& GetAllowedLanguages() const { return info_.allowedLanguages; }

  // Makes the edition that the build data names; the default one unless somebody knows more.
  static inline std::function<std::unique_ptr<DefaultChannel>(const std::string& buildChannel)> Create;

 private:
  ChannelInfo info_;
};

}  // namespace launcher
