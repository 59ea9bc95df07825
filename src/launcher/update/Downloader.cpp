#include "launcher/update/Downloader.h"

#include <cstring>
#include <stdexcept>
#include <utility>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "launcher/update/PatchServer.h"

namespace VTPackSystem {
namespace {

using engine::Log;
using launcher::PatchServer;

// Whether the server may soon answer the same request in another way: it or a proxy before it is busy.
bool IsBusy(int status) {
  return status == 429 || status == 502 || status == 503 || status == 504;
}

// Whether the server may answer a request for the whole file, though not one with an offset.
bool MayRefuseOffset(int status) {
  return status == 400 || status == 403 || status == 501;
}

// Gives up after this many tries in a row without progress. The pauses between them are 1, 2, 4, 8 and 16
// seconds.
constexpr int kMostTries = 6;

std::chrono::nanoseconds ClockTime() {
  return engine::Service<engine::Clock>().Monotonic();
}

// Thrown to end a request deliberately.
struct StopRequest : std::runtime_error {
  using std::runtime_error::runtime_error;
};

}  // namespace

void Downloader::Describe(engine::TypeBuilder<Downloader>& type) {
  using Self = Downloader;
  type.Properties<&Self::assetLen, &Self::completedLen, &Self::speed, &Self::assetName, &Self::error>();
  type.StaticProperties<&totalCompletedLen>().Methods<&Self::ToString>();
}

Downloader::Downloader(std::string url, int64_t len, std::filesystem::path path, Progress onProgress,
                       std::function<void()> onFinished)
    : assetLen(len),
      assetName(url.substr(url.rfind('/') + 1)),
      savePath(std::move(path)),
      url_(std::move(url)),
      onProgress_(std::move(onProgress)),
      onFinished_(std::move(onFinished)) {}

void Downloader::Start() {
  started_ = ClockTime();
  std::error_code none;
  const uintmax_t present = std::filesystem::file_size(savePath, none);
  const int64_t there = none ? 0 : static_cast<int64_t>(present);
  file_.open(savePath, std::ios::binary | std::ios::app);
  if (!file_) {
    error = true;
    Log::Error("Could not write {0}: {1}", savePath.string(), std::strerror(errno));
    return Finish();
  }
  Count(std::min(there, assetLen));
  furthest_ = completedLen;
  if (there >= assetLen) return Finish();
  Send();
}

void Downloader::Count(int64_t bytes) {
  totalCompletedLen += bytes;
  completedLen += bytes;
  lastReadSize_ += bytes;
}

void Downloader::Send() {
  part_ = Part::Sending;
  ++tries_;
  const std::string refused = PatchServer::WhyRefused(url_);
  if (!refused.empty()) {
    Log::Error("{0}", refused);
    return Finish();
  }
  net::WebRequest::Options options = PatchServer::MakeOptions();
  connections_ = options.connections;
  options.offset = offsetRefused_ ? 0 : completedLen;
  joined_ = options.offset > 0;
  options.receiver = [this](int64_t position, std::string_view piece) { Receive(position, piece); };
  httpRequest_ = std::make_unique<net::WebRequest>(url_, std::move(options));
}

void Downloader::Receive(int64_t position, std::string_view piece) {
  if (position == 0 && completedLen > 0) {
    // The server ignored the requested offset and sends the whole file, so overwrite the partial one.
    joined_ = false;
    Count(-completedLen);
    file_.close();
    file_.open(savePath, std::ios::binary | std::ios::trunc);
  }
  const auto room = static_cast<size_t>(assetLen - completedLen);
  const std::string_view wanted = piece.substr(0, room);
  // Flush each piece to the file, so that the download can continue from here after a restart of the program.
  if (!file_.write(wanted.data(), static_cast<std::streamsize>(wanted.size())).flush()) {
    error = true;
    throw StopRequest(engine::Format("could not write {0}: {1}", savePath.string(), std::strerror(errno)));
  }
  Count(static_cast<int64_t>(wanted.size()));
  if (wanted.size() < piece.size()) {
    error = true;
    throw StopRequest("the server sends more than its list says");
  }
}

bool Downloader::Step(float seconds) {
  if (part_ == Part::Waiting && ClockTime() >= nextTry_) Send();
  if (part_ == Part::Sending && !httpRequest_->Step()) OnEnd();
  if (part_ == Part::Over) return false;
  MeasureSpeed(seconds);
  if (onProgress_) onProgress_(*this);
  return true;
}

void Downloader::OnEnd() {
  const std::unique_ptr<net::WebRequest> request = std::move(httpRequest_);
  if (request->TimedOut()) PatchServer::RenewConnections(connections_);
  // Receiving a few bytes before a timeout doesn't count as progress, nor does receiving the same bytes again
  // from a server that ignores the requested offset.
  const int64_t least = request->TimedOut() ? PatchServer::minBytesPerSecond * PatchServer::patienceSec : 0;
  if (completedLen - furthest_ > least) {
    tries_ = 1;
    endedEarly_ = false;
  }
  furthest_ = std::max(furthest_, completedLen);
  if (request->Error().empty()) {
    Log::Info("Streaming finished in {0:N0}ms", (ClockTime() - started_).count() / 1'000'000);
    if (completedLen < assetLen) {
      // A broken connection also ends a response whose length the server didn't tell.
      if (!std::exchange(endedEarly_, true)) return Send();
      DropShortFile();
    }
  } else if (request->Status() >= 400 && !IsBusy(request->Status())) {
    Log::Warning(
        "Request finished Successfully, but the server sent an error. Status Code: {0}-{1} Message: {2}",
        request->Status(), request->Error(), request->Text().substr(0, 200));
    if (MayRefuseOffset(request->Status()) && completedLen > 0 && !offsetRefused_) {
      // Keep the partial file until `Receive` gets new data: a login page may have answered for the server.
      offsetRefused_ = true;
      return Send();
    }
    constexpr int kNoSuchRange = 416;
    if (request->Status() == kNoSuchRange) DropShortFile();
  } else {
    const std::string status = !request->TimedOut() ? "----- Request Finished with Error! " + request->Error()
                               : request->FailedToSend() ? "Connection Timed Out!"
                                                         : "Processing the request Timed Out!";
    const bool retry = !error && tries_ < kMostTries;
    // Only the last failed try is logged as an error.
    Log::Write(retry ? engine::LogLevel::Warning : engine::LogLevel::Error,
               engine::Format("status:{0}, url:{1}, savePath:{2}, ", status, url_, savePath.string()));
    if (retry) return RetryLater();
    connectionLost = !error;
  }
  Finish();
}

// Deletes the file: the server has no more data to complete it.
void Downloader::DropShortFile() {
  error = true;
  Log::Error("{0} is shorter than the server's list says", savePath.string());
  file_.close();
  std::error_code gone;
  std::filesystem::remove(savePath, gone);
}

void Downloader::RetryLater() {
  part_ = Part::Waiting;
  nextTry_ = ClockTime() + std::chrono::seconds(int64_t{1} << (tries_ - 1));
}

void Downloader::Finish() {
  part_ = Part::Over;
  file_.close();
  if (onProgress_) onProgress_(*this);
  if (onFinished_) onFinished_();
}

void Downloader::MeasureSpeed(float seconds) {
  if (speed != 0 && clip_ < 0.5f) {
    clip_ += seconds;
    return;
  }
  if (clip_ == 0) clip_ = seconds;
  const auto window = static_cast<int64_t>(clip_ * 1024);
  if (window != 0) speed = lastReadSize_ / window;
  lastReadSize_ = 0;
  clip_ = 0;
}

std::string Downloader::ToString() const {
  return engine::Format("file:{0},len:{1}--completed:{2},speed:{3}/s", assetName, assetLen, completedLen,
                        speed);
}

}  // namespace VTPackSystem
