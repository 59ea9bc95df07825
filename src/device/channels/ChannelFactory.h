// Creates the distribution channel named in the build data, from the editions listed in the content.
#pragma once

#include "launcher/identity/Channel.h"

namespace device {

// The built-in record "Channels". The edition with an empty name is the default.
class ChannelSettings final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<ChannelSettings>& type);
  void Apply() const;

  std::vector<launcher::ChannelInfo> editions;
  std::string telemetryUrl;  // base address; empty to send nothing
};

class ChannelFactory {
 public:
  // `buildChannel` is like "android_World_1". Uses the default edition if there is none named "World".
  static std::unique_ptr<launcher::DefaultChannel> CreateChannel(const std::string& buildChannel);
  static inline std::vector<launcher::ChannelInfo> editions;
};

// An edition in which each language has its own content. After a change of language the downloaded content is
// deleted, and the next update downloads the new one.
class LanguageContentChannel final : public launcher::DefaultChannel {
 public:
  using launcher::DefaultChannel::DefaultChannel;
  void Init() override;
  std::string AssetBundleUrl() const override;
};

}  // namespace device
