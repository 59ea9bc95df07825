// Reads one text file, local or remote, while it is stepped once a frame; a routine can await it.
#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <string_view>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/TypeBuilder.h"
#include "net/http/WebRequest.h"

namespace VTPackSystem {

class WebRequestFile : public std::enable_shared_from_this<WebRequestFile> {
 public:
  // Without an error its text is empty.
  using LoadedCallback = engine::Delegate<void(std::string error, std::string content)>;

  static void Describe(engine::TypeBuilder<WebRequestFile>& type);
  // A local file.
  explicit WebRequestFile(std::string path);
  virtual ~WebRequestFile() = default;

  static std::shared_ptr<WebRequestFile> Get(const std::string& path) {
    return std::make_shared<WebRequestFile>(path);
  }
  // Hands over the answer's text; nothing, after an error in the log, when there is none.
  static void WebRequestGet(const std::string& url, const engine::Delegate<void(engine::Value)>& done);

  // True while it waits. What the content is refused for counts as a failed read.
  bool Step();
  // Steps by itself from now on and calls back at the end.
  void LoadFile(LoadedCallback loaded);
  // What went wrong; empty when nothing did.
  const std::string& GetError() const { return error_; }
  std::string ToString() const;

  bool exist = false;  // the read succeeded
  std::string fileName;
  std::string pathName;
  const std::string path;
  std::string fileContent;
  const bool isLocal;

 protected:
  // A file below the patch server's address; see PatchServer.h for what is refused.
  WebRequestFile(std::string path, const std::string& address);
  // Throws for content that is no good.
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
