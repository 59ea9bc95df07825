// Downloads one patch file. It continues a partial file, retries after connection failures, and calls
// `onFinished` exactly once, even after giving up: the checksum test then finds the incomplete file.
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

  // Starts the download. If the file is complete already, it finishes inside this call.
  void Start();
  // Call once a frame; returns true while the download runs.
  bool Step(float seconds);
  // Whether the complete file was joined from several responses. The server may have changed the file between
  // them.
  bool MayMixVersions() const { return joined_ && completedLen == assetLen; }
  std::string ToString() const;

  // Sum of `completedLen` of all downloads in this process, in bytes.
  static inline int64_t totalCompletedLen = 0;

  const int64_t assetLen;
  int64_t completedLen = 0;
  int64_t speed = 0;  // KiB per second
  const std::string assetName;
  const std::filesystem::path savePath;
  bool error = false;
  bool connectionLost = false;  // gave up after several tries; the partial file remains for the next start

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
  bool offsetRefused_ = false;                     // the server only sends the whole file
  bool joined_ = false;                            // the file continues what an earlier response brought
  bool endedEarly_ = false;                        // a response ended early, and none has brought more since
  int tries_ = 0;                                  // without progress
  int64_t furthest_ = 0;                           // greatest `completedLen` at the end of a try
  std::shared_ptr<net::Connections> connections_;  // used by the current try
  std::chrono::nanoseconds started_{};
  std::chrono::nanoseconds nextTry_{};
  int64_t lastReadSize_ = 0;
  float clip_ = 0;
};

}  // namespace VTPackSystem
