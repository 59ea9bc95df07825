// Differences between editions of the client: configuration servers, store page, source of content.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/TypeBuilder.h"

namespace launcher {

// Settings of one edition of the client.
struct ChannelInfo {
  static void Describe(engine::TypeBuilder<ChannelInfo>& type);

  std::string name;  // the part of the build data's "buildChannel" after its first "_"
  bool enableMultiLanguage = false;
  std::vector<std::string> allowedLanguages{"zh-CN"};
  std::string language = "zh-CN";
  bool contentByLanguage = false;  // each language has its own content
  std::vector<std::string> channelAPIUrls;
  std::string defaultChannelID = "TEST0001";
  std::string crashReportAndroidID;
  std::string androidAppID;
  std::string androidUrl;
};

class DefaultChannel {
 public:
  // Describes the properties that scripts read, such as the languages.
  static void Describe(engine::TypeBuilder<DefaultChannel>& type);
  DefaultChannel() = default;
  explicit DefaultChannel(ChannelInfo info) : info_(std::move(info)) {}
  virtual ~DefaultChannel() = default;

  // Chooses the language: the player's choice, or the device's language if the build supports it, or else the
  // build's default.
  virtual void Init();
  // Address of the patch server; empty until the configuration contains one.
  virtual std::string AssetBundleUrl() const;

  const std::vector<std::string>& GetChannelAPIUrls() const { return info_.channelAPIUrls; }
  const std::string& GetDefaultChannelID() const { return info_.defaultChannelID; }
  const std::string& GetAppStoreAPPID() const { return info_.androidAppID; }
  // Address of the application's store page; empty if this edition has none.
  const std::string& GetAppUpdateUrl() const { return info_.androidUrl; }
  const std::string& GetCrashReportAppID() const { return info_.crashReportAndroidID; }
  const std::string& GetLanguage() const { return info_.language; }
  bool EnableMultiLanguage() const { return info_.enableMultiLanguage; }
  const std::vector<std::string>& GetAllowedLanguages() const { return info_.allowedLanguages; }

  // Creates the edition whose name is in the build data. Programs may replace this function to add editions.
  static inline std::function<std::unique_ptr<DefaultChannel>(const std::string& buildChannel)> Create;

 private:
  ChannelInfo info_;
};

}  // namespace launcher
