#include "net/http/HttpHelper.h"

#include <curl/curl.h>

#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"

namespace net {
namespace {

constexpr int64_t kPostTimeoutMs = 100'000;

void Post(const std::string& url, const std::string& body, std::string contentType,
          const HttpHelper::TextCallback& callback) {
  WebRequest request(url, {.method = WebRequest::Method::Post,
                           .timeoutMs = kPostTimeoutMs,
                           .contentType = std::move(contentType),
                           .body = engine::MendUtf8(body)});
  request.Run();
  if (request.FailedToSend()) {
    if (callback) callback(&request.Text());
    throw std::runtime_error("request.GetRequestStream() fail: " + request.Error());
  }
  if (!request.Error().empty()) throw std::runtime_error(request.Error());
  if (callback) callback(&request.Text());
}

}  // namespace

HttpHelper::Routine HttpHelper::RequestUrl(const std::string& url, int timeoutSec, RequestCallback callback) {
  const auto request =
      std::make_shared<WebRequest>(url, WebRequest::Options{.timeoutMs = int64_t{1000} * timeoutSec});
  return [request, callback = std::move(callback)] {
    if (request->Step()) return true;
    const bool failed = !request->Error().empty();
    if (failed) engine::Log::Error("{0}\nURL:'{1}'", request->Error(), request->Url());
    if (callback) callback(failed ? nullptr : request.get());
    return false;
  };
}

HttpHelper::Routine HttpHelper::RequestUrl(const std::string& url, int timeoutSec, TextCallback callback) {
  return
      [url, timeoutSec, callback = std::move(callback), request = std::shared_ptr<WebRequest>()]() mutable {
        if (!request) {
          engine::Log::Info("RequestUrl {0} timeoutSec {1}", url, timeoutSec);
          request =
              std::make_shared<WebRequest>(url, WebRequest::Options{.timeoutMs = int64_t{1000} * timeoutSec});
        }
        if (request->Step()) return true;
        const bool failed = !request->Error().empty();
        if (failed) engine::Log::Warning("WWW {0} error {1}", url, request->Error());
        if (callback) callback(failed ? nullptr : &request->Text());
        return false;
      };
}

void HttpHelper::RequestWWW(const std::string& url, int timeoutSec, TextCallback callback) {
  RunRoutine(RequestUrl(url, timeoutSec, std::move(callback)));
}

void HttpHelper::RunRoutine(Routine routine) {
  if (!routineHost) throw std::logic_error("Nothing runs the request's routine yet");
  routineHost(std::move(routine));
}

bool HttpHelper::IsUrlExist(const std::string& url, int timeOutMS) {
  WebRequest request(url, {.method = WebRequest::Method::Head, .timeoutMs = timeOutMS});
  request.Run();
  if (!request.Error().empty()) engine::Log::Info("{0} doesn't exist: {1}", url, request.Error());
  return request.Error().empty() && request.Status() == 200;
}

void HttpHelper::HttpPost(const std::string& url, const std::string& postDataStr,
                          const TextCallback& callback) {
  Post(url, postDataStr, "application/x-www-form-urlencoded", callback);
}

void HttpHelper::HttpPostJson(const std::string& url, const std::string& postDataStr,
                              const TextCallback& callback) {
  Post(url, postDataStr, "application/json", callback);
}

std::string HttpHelper::EscapeURL(const std::string& text) {
  // For length 0 curl measures the text itself, with the same result.
  const std::string valid = engine::MendUtf8(text);
  const std::unique_ptr<char, decltype(&curl_free)> escaped(
      curl_easy_escape(nullptr, valid.data(), static_cast<int>(valid.size())), curl_free);
  if (!escaped) throw std::length_error("The text is too long to escape");
  return escaped.get();
}

}  // namespace net
