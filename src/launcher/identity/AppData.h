// The build data file "app.dat", shipped with the application.
#pragma once

#include "engine/Routine.h"
#include "engine/TypeBuilder.h"
#include "launcher/identity/Channel.h"

namespace launcher {

// Fields are named like the file's keys. Keys missing in the file are empty; without a file the defaults of
// WithoutFile apply.
struct AppDataInfo {
  static void Describe(engine::TypeBuilder<AppDataInfo>& type);
  static AppDataInfo WithoutFile();
  // Throws for malformed text and for unknown keys.
  static AppDataInfo Read(const std::string& yaml);

  std::string channelID;
  int32_t sdkID = 0;
  std::vector<std::string> plugins;
  std::string buildChannel;
  bool requestChannelAPIUrl = false;
  std::vector<std::string> channelAPIUrls;
  std::string orientation;
  std::string defaultLang;
  std::vector<std::string> languages;
};

class AppData {
 public:
  static void Describe(engine::TypeBuilder<AppData>& type);

  static inline std::string FileName = "app.dat";
  // Edition of this client. A shared pointer, because scripts may keep the old object while the file is read
  // again.
  static inline std::shared_ptr<DefaultChannel> gameChannel;
  static inline AppDataInfo appDataInfo;

  // Reads the file and creates the channel. An invalid file is logged and treated as missing.
  static engine::Routine InitAppDataAsync();
  static void InitAppData(const engine::Delegate<void()>& done);
};

}  // namespace launcher
