/*
 * Collects files in a request and passes them to the phone as one JSON list of paths and MIME
 * types. ShareHelper keeps the current request in `_shareIns`: pictures and files are added to it
 * until StartShare detaches and opens it. A texture first becomes a file on disk, as the phone
 * receives only paths. The outcome comes back in the reply to the "share" call.
 */
#include "device/facilities/ShareHelper.h"

#include "device/host/DeviceCalls.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/scene/rendering/Graphics.h"

namespace device {

using engine::Json;

namespace {

// Returns a path in a new folder for each picture. Another application may still be reading an earlier
// picture with the same name.
std::filesystem::path MakePicturePath(const std::string& fileName) {
  static int32_t count = 0;
  const auto all = engine::Service<engine::Folders>().persistentData / "share";
  std::error_code ignored;
  // The folder is emptied only before the first picture of a run, so pictures shared since then
  // remain. The first "Image.png" goes to share/1/Image.png, the next to share/2/Image.png.
  if (count == 0) std::filesystem::remove_all(all, ignored);
  return all / std::to_string(++count) / fileName;
}

}  // namespace

void ShareRequest::Describe(engine::TypeBuilder<ShareRequest>&) {}

void ShareRequest::AddPicture(const engine::Texture& texture, const std::string& fileName) {
  std::string bytes;
  if (texture.image) {
    bytes = texture.image->GetText();
  } else if (texture.GetType().Is(engine::TypeOf<engine::RenderTexture>()) && engine::Graphics::current) {
    auto& drawn = const_cast<engine::RenderTexture&>(static_cast<const engine::RenderTexture&>(texture));
    const auto width = static_cast<float>(drawn.width), height = static_cast<float>(drawn.height);
    bytes = engine::Graphics::current->MakeJpeg(drawn, {0, 0, width, height});
  }
  // `bytes` is also empty for a render texture while there is no current Graphics.
  if (bytes.empty()) throw std::invalid_argument("the texture has no picture to share");
  const auto path = MakePicturePath(fileName);
  engine::WriteFile(path, bytes);
  // The type follows the bytes, not the name: a render texture added as "Image.png" is announced
  // as image/jpeg.
  AddFile(path.string(), bytes.starts_with("\x89PNG") ? "image/png" : "image/jpeg");
}

void ShareRequest::AddFile(const std::string& path, const std::string& mime) {
  files_.push_back({path, mime});
}

void ShareRequest::Open() {
  const Json files = Json::Array();
  for (const File& file : files_)
    files.Elements().Add(Json::Object({{"path", file.path}, {"mime", file.mime}}));
  // The reply may arrive after this request is gone, so the callback moves into the lambda, which
  // doesn't refer to the request.
  device::DeviceCalls::Call("share", Json::Object({{"files", files}}),
                            [result = std::exchange(onResult, {})](const Json& reply) {
                              if (result) result(reply["result"].ToText(), reply["target"].ToText());
                            });
}

void ShareHelper::Describe(engine::TypeBuilder<ShareHelper>& type) {
  engine::Registry::Add<ShareRequest>();
  type.StaticProperties<&ShareInstance>();
  type.StaticMethods<&InitShare, &AddTextureToShare, &AddFileToShare, &StartShare>();
}

std::shared_ptr<ShareRequest> ShareHelper::ShareInstance() {
  if (!_shareIns) _shareIns = std::make_shared<ShareRequest>();
  return _shareIns;
}

std::shared_ptr<ShareRequest> ShareHelper::InitShare(const ShareRequest::Result& shareCb) {
  _shareIns = std::make_shared<ShareRequest>();
  _shareIns->onResult = shareCb;
  return _shareIns;
}

void ShareHelper::AddTextureToShare(const engine::Texture* texture) {
  if (!texture) throw std::invalid_argument("there is no texture to share");
  ShareInstance()->AddPicture(*texture, "Image.png");
}

void ShareHelper::AddFileToShare(const std::string& filePath, const std::string& mime) {
  ShareInstance()->AddFile(filePath, mime);
}

void ShareHelper::StartShare() {
  const auto request = ShareInstance();
  // Detach the request before opening it: even if Open throws, the next files start a new list.
  _shareIns = nullptr;
  request->Open();
}

}  // namespace device
