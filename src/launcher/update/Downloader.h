// One patch file on its way to the disk. It goes on from what is there already, tries again when the
// connection fails, and finishes exactly once: also when it has given up, as the checksum tells then.
#pragma once

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <memory>
#include <string>

#include "engine/TypeBuilder.h"
#include "net/http/WebRequest.h"

namespace VTPackSystem {

class Downloader {
 public:
  static void Describe(engine::TypeBuilder<Downloader>& type);

  using Progress = std::function<void(const Downloader&)>;
  Downloader(std::string url, int64_t len, std::filesystem::path savePath, Progress onProgress,
             std::function<void()> onFinished);

  // Begins. A file that is complete finishes in this call.
  void Start();
  // Once a frame; true while it is under way.
  bool Step(float seconds);
  std::string ToString() const;

  // Bytes present over all downloads of the process.
  static inline int64_t totalCompletedLen = 0;

  const int64_t assetLen;
  int64_t completedLen = 0;
  int64_t speed = 0;  // KiB a second
  const std::string assetName;
  const std::filesystem::path savePath;
  bool error = false;
  bool connectionLost = false;  // gave up after several tries; what has arrived stays for the next start

 private:
  enum class Part { Sending, Waiting, Over };

  void Send();
  void Receive(int64_t position, std::string_view piece);
  void OnEnd();
  void DropShortFile();
  void RetryLater();
  void Finish();
  void Count(int64_t bytes);
  void MeasureSpeed(float seconds);

  const std::string url_;
  const Progress onProgress_;
  const std::function<void()> onFinished_;
  std::unique_ptr<net::WebRequest> httpRequest_;
  std::ofstream file_;
  Part part_ = Part::Over;
  int tries_ = 0;
  int64_t receivedNow_ = 0;  // in this try
  std::chrono::nanoseconds started_{};
  std::chrono::nanoseconds nextTry_{};
  int64_t lastReadSize_ = 0;
  float clip_ = 0;
};

}  // namespace VTPackSystem
