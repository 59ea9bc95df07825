/*
 * Loads a text through net::WebRequest and keeps either the content or an error. The constructors
 * create the request, or only record an error if the address is refused. `Step` drives the request
 * and, when it ends, calls `Finish` once, which stores the text and lets a derived class parse it
 * in `ProcessContent`. `LoadFile` does the same from a routine on ResourceManager, while
 * `WebRequestGet` fetches a text without creating a WebRequestFile.
 */
#include "launcher/update/WebRequestFile.h"

#include "VTPackSystem/ResourceManager.h"
#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/base/Log.h"
#include "launcher/identity/GameConfig.h"
#include "launcher/update/PatchServer.h"

namespace VTPackSystem {
namespace {

using engine::Log;

// Enough for a list of more than a hundred thousand files.
constexpr size_t kLargestFile = size_t{32} << 20;
// Two minutes, for requests to the patch server and for `WebRequestGet`. Local reads do not set
// it.
constexpr int64_t kTimeoutMs = 120'000;

// The shared pointer in the coroutine keeps the file alive until `loaded` has returned, even if
// the caller drops its own.
engine::Routine Load(std::shared_ptr<WebRequestFile> file, WebRequestFile::LoadedCallback loaded) {
  co_await *file;
  const engine::Value error = engine::TextOrNone(file->GetError());
  if (loaded) loaded(error, error.IsNone() ? engine::Value::Of(file->fileContent) : engine::Value());
}

// Takes its parameters by value, because the routine can outlive the references passed to
// `WebRequestGet`.
engine::Routine Fetch(std::string url, net::AwaitedRequest awaited,
                      engine::Delegate<void(engine::Value)> done) {
  net::WebRequest request(ResourcePathUtil::GetAbsoluteUri(url), {.timeoutMs = kTimeoutMs});
  co_await request;
  const bool failed = !request.Error().empty();
  if (failed) Log::Error("{0}\nURL:'{1}'\nUri:'{2}'", request.Error(), url, request.Url());
  // `request` is local to this routine, so it must be handed over before the routine ends. A
  // failure is reported as null.
  awaited.End(failed ? nullptr : &request);
  if (done) done(failed ? engine::Value() : engine::Value::Of(request.Text()));
}

}  // namespace

void WebRequestFile::Describe(engine::TypeBuilder<WebRequestFile>& type) {
  using Self = WebRequestFile;
  // Scripts construct through `Get`, since `LoadFile` calls `shared_from_this` and so needs an
  // object owned by a shared pointer.
  type.Constructor(&Get);
  type.StaticMethods<&Get, &WebRequestGet>();
  type.Methods<&Self::LoadFile, &Self::ToString>().Properties<&Self::exist>();
  // Gives the file the members of an iterator, so that a script coroutine can wait for it. Reset does
  // nothing.
  type.Method("MoveNext", &Self::Step).Method("Reset", [](Self&) {});
  type.Property("Current", [](Self&) { return engine::Value(); });
}

// "android/scene/scene.txt" gives the file name "scene.txt" and the path name "android/scene".
WebRequestFile::WebRequestFile(std::string file, bool local) : path(std::move(file)), isLocal(local) {
  const std::filesystem::path parts = path;
  fileName = parts.filename().string();
  pathName = parts.parent_path().string();
}

WebRequestFile::WebRequestFile(std::string file) : WebRequestFile(std::move(file), true) {
  const std::string address = ResourcePathUtil::GetAbsoluteUri(path);
  Log::Info("load path:{0},ChannelID:{1}", address, launcher::GameConfig::channelID);
  webRequest_ =
      std::make_unique<net::WebRequest>(address, net::WebRequest::Options{.maxResponse = kLargestFile});
}

WebRequestFile::WebRequestFile(std::string file, const std::string& address)
    : WebRequestFile(std::move(file), false) {
  Log::Info("load path:{0},ChannelID:{1}", address, launcher::GameConfig::channelID);
  // A refused address leaves `webRequest_` null. The constructor does not throw; the first `Step`
  // logs the error and ends the loading.
  error_ = launcher::PatchServer::WhyRefused(address);
  if (!error_.empty()) return;
  net::WebRequest::Options options = launcher::PatchServer::MakeOptions();
  // Set after `MakeOptions`, so these two values replace whatever it chose.
  options.timeoutMs = kTimeoutMs;
  options.maxResponse = kLargestFile;
  webRequest_ = std::make_unique<net::WebRequest>(address, std::move(options));
}

net::AwaitedRequest WebRequestFile::WebRequestGet(const std::string& url,
                                                  const engine::Delegate<void(engine::Value)>& done) {
  net::AwaitedRequest awaited;
  ResourceManager::Instance->StartRoutine(Fetch(url, awaited, done), {}, engine::RoutineLife::WhileItExists);
  return awaited;
}

void WebRequestFile::LoadFile(LoadedCallback loaded) {
  ResourceManager::Instance->StartRoutine(Load(shared_from_this(), std::move(loaded)), {},
                                          engine::RoutineLife::WhileItExists);
}

// The request is released only after `Finish` has read its text. Later calls find no request and
// `ended_` set, so they return false without parsing again.
bool WebRequestFile::Step() {
  if (webRequest_ && webRequest_->Step()) return true;
  if (!ended_) Finish();
  ended_ = true;
  webRequest_.reset();
  return false;
}

void WebRequestFile::Finish() {
  // Without a request, `error_` keeps the reason for the refusal and the next line returns, so
  // `webRequest_` is not null where its text is read.
  if (webRequest_) error_ = webRequest_->Error();
  if (!error_.empty()) return Log::Error("WebRequestFile error:{0}, {1}", error_, ToString());
  fileContent = webRequest_->Text();
  try {
    ProcessContent();
    // Set only after parsing, so content that `ProcessContent` rejects leaves `exist` false and
    // its message in `error_`.
    exist = true;
  } catch (const std::exception& error) {
    error_ = error.what();
    Log::Error("{0} cannot be used: {1}", path, error_);
  }
}

std::string WebRequestFile::ToString() const {
  return engine::Format("WebRequestFile fileName:{0}, pathName:{1}, path: {2}, {3}", fileName, pathName, path,
                        GetTypeName());
}

}  // namespace VTPackSystem
