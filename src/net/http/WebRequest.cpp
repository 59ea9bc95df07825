#include "net/http/WebRequest.h"

#include <curl/curl.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <chrono>
#include <optional>
#include <stdexcept>
#include <vector>

#include "engine/base/Format.h"

namespace net {
namespace {

void InitializeOnce() {
  static const CURLcode result = curl_global_init(CURL_GLOBAL_DEFAULT);
  if (result != CURLE_OK) throw std::runtime_error(curl_easy_strerror(result));
}

constexpr const char* kWebProtocols = "http,https";
// Size of curl's receive buffer. It is large, as a request continues only once a frame.
constexpr long kStreamBuffer = 256 << 10;

const char* RedirectProtocols(const std::string& url, bool keepHttps) {
  const bool isPlain = curl_strnequal(url.c_str(), "http:", 5) != 0;
  return keepHttps && !isPlain ? "https" : kWebProtocols;
}

int StatusOf(CURL* easy) {
  long status = 0;
  curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
  return static_cast<int>(status);
}

using Moment = std::chrono::steady_clock::time_point;
using std::chrono::milliseconds;

// If more time passes between two steps, the program was paused. Only this much of it counts for time-outs.
constexpr milliseconds kLongestStep(1000);
// The transfer speed is measured once in this interval.
constexpr milliseconds kSpeedWindow(1000);
constexpr int kLongestPoll = 500;

int64_t NumberOf(CURL* easy, CURLINFO info) {
  curl_off_t number = 0;
  curl_easy_getinfo(easy, info, &number);
  return number;
}

// Position in the file at which the response body starts.
int64_t BodyStart(CURL* easy, int64_t asked) {
  constexpr int kPartialContent = 206;
  const int status = StatusOf(easy);
  if (status == 0) return asked;  // a local file
  if (status != kPartialContent) return 0;
  curl_header* header = nullptr;
  int64_t start = -1;
  if (curl_easy_header(easy, "Content-Range", 0, CURLH_HEADER, -1, &header) == CURLHE_OK) {
    const std::string_view range = header->value;
    constexpr std::string_view unit = "bytes ";
    if (range.starts_with(unit))
      std::from_chars(range.data() + unit.size(), range.data() + range.size(), start);
  }
  if (start != asked) throw std::runtime_error("The server sent another part of the file than asked for");
  return start;
}

}  // namespace

struct Connections::Shared {
  const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> multi{curl_multi_init(), curl_multi_cleanup};
  std::vector<WebRequest::Transfer*> transfers;  // unfinished requests
};

Connections::Connections(int mostPerServer) {
  InitializeOnce();
  shared_ = std::make_shared<Shared>();
  if (!shared_->multi) throw std::bad_alloc();
  curl_multi_setopt(shared_->multi.get(), CURLMOPT_MAX_HOST_CONNECTIONS, long{mostPerServer});
}

struct WebRequest::Transfer {
  const std::shared_ptr<Connections::Shared> connections;
  std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> easy{curl_easy_init(), curl_easy_cleanup};
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers{nullptr, curl_slist_free_all};
  std::string body;
  std::string* text = nullptr;
  std::string* statusText = nullptr;
  bool amongHeaders = false;  // the empty line that ends the response's headers is still missing
  size_t maxText = 0;
  int64_t offset = 0;
  int64_t position = -1;  // position of the next piece; -1 before the first
  Receiver receiver;
  std::string ownError;  // set for errors that curl doesn't know of, such as an exception of `receiver`
  std::optional<CURLcode> result;
  char message[CURL_ERROR_SIZE] = "";
  int64_t timeoutMs = 0;
  int64_t connectTimeoutMs = 0;
  int32_t lowestSpeed = 0;
  milliseconds silenceTimeout{0};
  Moment stepped = std::chrono::steady_clock::now();
  milliseconds missed{0};  // pauses of the program, which time-outs leave out
  // Time and bytes since the last measurement of speed, without pauses.
  milliseconds unmeasured{0};
  int64_t measuredBytes = 0;
  milliseconds slow{0};  // how long the speed has been below `minBytesPerSecond`

  explicit Transfer(std::shared_ptr<Connections::Shared> shared) : connections(std::move(shared)) {
    if (!easy) throw std::bad_alloc();
    Set(CURLOPT_PRIVATE, this);
    curl_multi_add_handle(connections->multi.get(), easy.get());
    connections->transfers.push_back(this);
  }
  ~Transfer() {
    std::erase(connections->transfers, this);
    curl_multi_remove_handle(connections->multi.get(), easy.get());
  }
  Transfer(const Transfer&) = delete;

  void SetTimeouts() {
    const auto set = [this](CURLoption option, int64_t limit) {
      Set(option, static_cast<long>(limit > 0 ? limit + missed.count() : 0));
    };
    set(CURLOPT_TIMEOUT_MS, timeoutMs);
    set(CURLOPT_CONNECTTIMEOUT_MS, connectTimeoutMs);
  }
  void LeaveOutPause(Moment now) {
    const auto passed = std::chrono::duration_cast<milliseconds>(now - stepped);
    stepped += passed;
    unmeasured += std::min(passed, kLongestStep);
    if (passed <= kLongestStep) return;
    missed += passed - kLongestStep;
    SetTimeouts();
  }
  // Ends the request if it was too slow for too long. curl could do that itself, but would count pauses of
  // the program.
  void MeasureSpeed() {
    if (result || unmeasured < kSpeedWindow) return;
    const int64_t bytes =
        NumberOf(easy.get(), CURLINFO_SIZE_DOWNLOAD_T) + NumberOf(easy.get(), CURLINFO_SIZE_UPLOAD_T);
    const bool isConnected = NumberOf(easy.get(), CURLINFO_PRETRANSFER_TIME_T) > 0;
    const bool isSlow = isConnected && (bytes - measuredBytes) * 1000 < lowestSpeed * unmeasured.count();
    slow = isSlow ? slow + unmeasured : milliseconds(0);
    unmeasured = milliseconds(0);
    measuredBytes = bytes;
    if (silenceTimeout.count() == 0 || slow < silenceTimeout) return;
    result = CURLE_OPERATION_TIMEDOUT;
    ownError =
        engine::Format("Less than {0} bytes a second came for {1} seconds", lowestSpeed, slow.count() / 1000);
  }

  // Continues all requests on these connections.
  void Step() {
    CURLM* const multi = connections->multi.get();
    const Moment now = std::chrono::steady_clock::now();
    for (Transfer* const transfer : connections->transfers) transfer->LeaveOutPause(now);
    int running = 0, left = 0;
    if (const CURLMcode code = curl_multi_perform(multi, &running); code != CURLM_OK)
      throw std::runtime_error(curl_multi_strerror(code));
    while (const CURLMsg* const message = curl_multi_info_read(multi, &left)) {
      Transfer* ended = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &ended);
      ended->result = message->data.result;
    }
    for (Transfer* const transfer : connections->transfers) transfer->MeasureSpeed();
    if (running == 0 && !result) result = CURLE_FAILED_INIT;
  }

  template <class Value>
  void Set(CURLoption option, Value value) {
    if (curl_easy_setopt(easy.get(), option, value) != CURLE_OK) {
      throw std::runtime_error(engine::Format("The HTTP library lacks option {0}", static_cast<int>(option)));
    }
  }

  static size_t Write(const char* data, size_t, size_t size, void* self) {
    return static_cast<Transfer*>(self)->Take({data, size}) ? size : CURL_WRITEFUNC_ERROR;
  }

  // Each response starts with "HTTP/1.1 404 Not Found" or the like, redirects included.
  static size_t ReadHeader(const char* data, size_t, size_t size, void* self) {
    Transfer& transfer = *static_cast<Transfer*>(self);
    std::string_view line(data, size);
    while (!line.empty() && std::isspace(static_cast<unsigned char>(line.back()))) line.remove_suffix(1);
    if (line.empty()) transfer.amongHeaders = false;
    if (!line.starts_with("HTTP/")) return size;
    transfer.amongHeaders = true;
    const size_t status = line.find(' '), text = line.find(' ', status + 1);
    const bool hasText = status != line.npos && text != line.npos;
    *transfer.statusText = hasText ? line.substr(text + 1) : std::string_view();
    return size;
  }

  bool Take(std::string_view piece) {
    if (receiver && StatusOf(easy.get()) < 400) return HandOver(piece);
    if (piece.size() > maxText - text->size()) return false;
    text->append(piece);
    return true;
  }

  bool HandOver(std::string_view piece) {
    try {
      if (position < 0) position = BodyStart(easy.get(), offset);
      receiver(position, piece);
      position += static_cast<int64_t>(piece.size());
      return true;
    } catch (const std::exception& error) {
      ownError = error.what();
      return false;
    }
  }
};

WebRequest::WebRequest(std::string url, Options options) : url_(std::move(url)) {
  InitializeOnce();
  if (!options.connections) options.connections = std::make_shared<Connections>(0);
  transfer_ = std::make_unique<Transfer>(options.connections->shared_);
  Transfer& transfer = *transfer_;
  transfer.text = &text_;
  transfer.statusText = &statusText_;
  transfer.maxText = options.maxResponse;
  transfer.body = std::move(options.body);
  transfer.Set(CURLOPT_URL, url_.c_str());
  transfer.Set(CURLOPT_PROTOCOLS_STR, options.method == Method::Get ? "http,https,file" : kWebProtocols);
  transfer.Set(CURLOPT_REDIR_PROTOCOLS_STR, RedirectProtocols(url_, options.keepHttps));
  transfer.Set(CURLOPT_FOLLOWLOCATION, 1L);
  transfer.Set(CURLOPT_MAXREDIRS, 32L);
  transfer.timeoutMs = options.timeoutMs;
  transfer.connectTimeoutMs = options.connectTimeoutMs;
  transfer.SetTimeouts();
  transfer.lowestSpeed = options.minBytesPerSecond;
  transfer.silenceTimeout = std::chrono::seconds(options.silenceTimeoutSec);
  transfer.Set(CURLOPT_NOSIGNAL, 1L);
  // Without this a request that ends waits for its name lookup: many seconds if the name server is silent.
  transfer.Set(CURLOPT_QUICK_EXIT, 1L);
  transfer.Set(CURLOPT_ERRORBUFFER, transfer.message);
  transfer.Set(CURLOPT_WRITEFUNCTION, &Transfer::Write);
  transfer.Set(CURLOPT_WRITEDATA, &transfer);
  transfer.Set(CURLOPT_HEADERFUNCTION, &Transfer::ReadHeader);
  transfer.Set(CURLOPT_HEADERDATA, &transfer);
  if (!options.certificateFile.empty()) transfer.Set(CURLOPT_CAINFO, options.certificateFile.c_str());
  if (options.offset > 0) {
    transfer.offset = options.offset;
    transfer.Set(CURLOPT_RANGE, (engine::ToText(options.offset) + '-').c_str());
  }
  if (options.receiver) {
    transfer.receiver = std::move(options.receiver);
    transfer.Set(CURLOPT_BUFFERSIZE, kStreamBuffer);
  }
  if (options.method == Method::Head) transfer.Set(CURLOPT_NOBODY, 1L);
  if (options.method == Method::Post) {
    transfer.Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer.body.size()));
    transfer.Set(CURLOPT_POSTFIELDS, transfer.body.c_str());
    transfer.headers.reset(curl_slist_append(nullptr, ("Content-Type: " + options.contentType).c_str()));
    transfer.Set(CURLOPT_HTTPHEADER, transfer.headers.get());
  }
}

WebRequest::~WebRequest() = default;

bool WebRequest::Step() {
  if (!transfer_) return false;
  if (!transfer_->result) transfer_->Step();
  if (!transfer_->result) return true;
  Finish(*transfer_->result);
  return false;
}

void WebRequest::Run() {
  while (Step()) {
    curl_multi_poll(transfer_->connections->multi.get(), nullptr, 0, kLongestPoll, nullptr);
  }
}

void WebRequest::Finish(int result) {
  CURL* const easy = transfer_->easy.get();
  status_ = StatusOf(easy);
  if (const auto code = static_cast<CURLcode>(result); code != CURLE_OK) {
    failedToSend_ = NumberOf(easy, CURLINFO_PRETRANSFER_TIME_T) == 0 || code == CURLE_SEND_ERROR;
    timedOut_ = code == CURLE_OPERATION_TIMEDOUT;
    error_ = transfer_->message[0] != 0 ? transfer_->message : curl_easy_strerror(code);
    if (!transfer_->ownError.empty()) error_ = transfer_->ownError;
  } else if (transfer_->amongHeaders) {
    // curl takes the response for an empty one.
    error_ = "The connection was closed among the response's headers";
  } else if (status_ >= 400) {
    error_ = engine::Format("The server answered with status {0}", status_);
  }
  transfer_.reset();
}

}  // namespace net
