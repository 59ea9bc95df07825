// Creates the object for the distribution channel of this build. The content lists the editions of the game,
// and the channel's name tells which one this is.
#pragma once

#include "launcher/identity/Channel.h"

namespace device {

// The built-in object "Channels": it lists the editions of the game. The default one has an empty name.
class ChannelSettings final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<ChannelSettings>& type);
  void Apply() const;

  std::vector<launcher::ChannelInfo> editions;
  std::string telemetryUrl;  // address of the server for usage statistics; if empty, none are sent
};

class ChannelFactory {
 public:
  // `buildChannel` contains the name of the edition, such as "World" in "android_World_1". If there is no
  // edition of that name, the default one is used.
  static std::unique_ptr<launcher::DefaultChannel> CreateChannel(const std::string& buildChannel);
  static inline std::vector<launcher::ChannelInfo> editions;
};

// An edition with separate content for each language. If the player chooses another language, the downloaded
// content is deleted, and the next update downloads the new one.
class LanguageContentChannel final : public launcher::DefaultChannel {
 public:
  using launcher::DefaultChannel::DefaultChannel;
  void Init() override;
  std::string AssetBundleUrl() const override;
};

}  // namespace device
