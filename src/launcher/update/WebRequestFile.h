// Reads a local or remote text file. Call `Step` once a frame, or let a routine await it.
#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <string_view>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/TypeBuilder.h"
#include "net/http/AwaitedRequest.h"

namespace VTPackSystem {

class WebRequestFile : public std::enable_shared_from_this<WebRequestFile> {
 public:
  // `error` is none on success, and `content` after an error.
  using LoadedCallback = engine::Delegate<void(engine::Value error, engine::Value content)>;

  static void Describe(engine::TypeBuilder<WebRequestFile>& type);
  // Reads a local file.
  explicit WebRequestFile(std::string path);
  virtual ~WebRequestFile() = default;

  static std::shared_ptr<WebRequestFile> Get(const std::string& path) {
    return std::make_shared<WebRequestFile>(path);
  }
  // Passes the response text to `done`. If loading fails, logs an error and passes an empty value. `done`
  // itself may be empty.
  static net::AwaitedRequest WebRequestGet(const std::string& url,
                                           const engine::Delegate<void(engine::Value)>& done);

  // Continues loading and returns true until the file is loaded or has failed. Content that can't be parsed
  // counts as a failure.
  bool Step();
  // Loads the file without calls of `Step` by the caller, then calls `loaded`.
  void LoadFile(LoadedCallback loaded);
  // Empty without an error.
  const std::string& GetError() const { return error_; }
  std::string ToString() const;

  bool exist = false;  // the file was read successfully
  std::string fileName;
  std::string pathName;
  const std::string path;
  std::string fileContent;
  const bool isLocal;

 protected:
  // Reads a file from the patch server. Fails if PatchServer refuses `address`.
  WebRequestFile(std::string path, const std::string& address);
  // Parses `fileContent`; throws if it is invalid.
  virtual void ProcessContent() {}
  const std::chrono::nanoseconds startTime = engine::Service<engine::Clock>().Monotonic();
  virtual std::string_view GetTypeName() const { return "WebRequestFile"; }

 private:
  WebRequestFile(std::string path, bool isLocal);
  void Finish();
  std::unique_ptr<net::WebRequest> webRequest_;
  std::string error_;
  bool ended_ = false;
};

}  // namespace VTPackSystem
