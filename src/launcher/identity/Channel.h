// What differs between the editions of the client: where it asks for its configuration, where the player gets
// a newer application, where content comes from.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

class DefaultChannel {
 public:
  virtual ~DefaultChannel() = default;

  // Settles the language: the player's choice, else the device's where the build offers it, else the build's
  // own.
  virtual void Init();
  virtual std::vector<std::string> GetChannelAPIUrls() const { return channelAPIUrls; }
  virtual std::string GetDefaultChannelID() const { return defaultChannelID; }
  virtual std::string GetAppStoreAPPID() const { return androidAppID; }
  // Empty when there is no page to get a newer application from.
  virtual std::string GetAppUpdateUrl() const { return androidUrl; }
  // The patch server's address; empty until the configuration names one.
  virtual std::string AssetBundleUrl() const;

  // Makes the edition that the build data names; the default one unless somebody knows more.
  static inline std::function<std::unique_ptr<DefaultChannel>(const std::string& buildChannel)> Create;

 protected:
  std::vector<std::string> channelAPIUrls;
  std::string defaultChannelID = "TEST0001";
  std::string androidAppID;
  std::string androidUrl;
};
