// The build data file "app.dat", which comes with the application.
#pragma once

#include "engine/Routine.h"
#include "engine/TypeBuilder.h"
#include "launcher/identity/Channel.h"

namespace launcher {

// Its fields are the file's keys. What a file leaves out is empty; a missing file has defaults of its own.
struct AppDataInfo {
  static void Describe(engine::TypeBuilder<AppDataInfo>& type);
  static AppDataInfo WithoutFile();
  // Throws for a text of another form, and for a key that is none of these.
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

  static inline const std::string FileName = "app.dat";
  // Scripts may hold it while the file is read once more.
  static inline std::shared_ptr<DefaultChannel> gameChannel;
  static inline AppDataInfo appDataInfo;

  // Reads the file and makes the channel. A file that is no good is logged and counts as missing.
  static engine::Routine InitAppDataAsync();
  static void InitAppData(const engine::Delegate<void()>& done);
};

}  // namespace launcher
