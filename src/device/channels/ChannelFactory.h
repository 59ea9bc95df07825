// Makes the distribution channel that the build data names, out of the editions that the program comes with.
#pragma once

#include "launcher/identity/Channel.h"

namespace device {

// The record "Channels" among the built-in ones. The edition without a name is the default one.
class ChannelSettings final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<ChannelSettings>& type);
  void Apply() const;

  std::vector<launcher::ChannelInfo> editions;
  std::string telemetryUrl;  // base address; empty to send nothing
};

class ChannelFactory {
 public:
  // `buildChannel` is like "android_World_1". Without an edition of that name it is the default one.
  static std::unique_ptr<launcher::DefaultChannel> CreateChannel(const std::string& buildChannel);
  static inline std::vector<launcher::ChannelInfo> editions;
};

// An edition whose languages have content of their own. After a change of language the downloaded content
// goes, and the next update brings the new one.
class LanguageContentChannel final : public launcher::DefaultChannel {
 public:
  using launcher::DefaultChannel::DefaultChannel;
  void Init() override;
  std::string AssetBundleUrl() const override;
};

}  // namespace device
