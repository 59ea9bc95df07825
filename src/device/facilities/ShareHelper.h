// Shares pictures and files with other applications through the phone's share sheet.
#pragma once

#include "engine/TypeBuilder.h"
#include "engine/scene/rendering/Texture.h"

namespace device {

// Collects pictures and files until the share sheet is opened.
class ShareRequest {
 public:
  static void Describe(engine::TypeBuilder<ShareRequest>& type);
  // Called with the result's name and the application that the player chose.
  using Result = engine::Delegate<void(std::string result, std::string target)>;

  void AddPicture(const engine::Texture& texture, const std::string& fileName);
  void AddFile(const std::string& path, const std::string& mime);
  // Opens the share sheet. `onResult` is cleared after its call.
  void Open();

  Result onResult;

 private:
  struct File {
    std::string path;
    std::string mime;
  };
  std::vector<File> files_;
};

class ShareHelper {
 public:
  static void Describe(engine::TypeBuilder<ShareHelper>& type);

  // The current request; created if needed.
  static std::shared_ptr<ShareRequest> ShareInstance();
  // Starts a new request.
  static std::shared_ptr<ShareRequest> InitShare(const ShareRequest::Result& shareCb);
  static void AddTextureToShare(const engine::Texture* texture);
  static void AddFileToShare(const std::string& filePath, const std::string& mime);
  // Opens the share sheet. Files added later belong to the next request.
  static void StartShare();

 private:
  static inline std::shared_ptr<ShareRequest> _shareIns;
};

}  // namespace device
