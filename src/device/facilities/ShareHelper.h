// The phone's sheet for sharing pictures and files with other applications.
#pragma once

#include "engine/TypeBuilder.h"
#include "engine/stage/rendering/Texture.h"

namespace device {

// What is to be shared, until its sheet is opened.
class ShareRequest {
 public:
  static void Describe(engine::TypeBuilder<ShareRequest>& type);
  // Gets the result's name and the application that the player picked.
  using Result = engine::Delegate<void(std::string result, std::string target)>;

  void AddPicture(const engine::Texture& texture, const std::string& fileName);
  void AddFile(const std::string& path, const std::string& mime);
  // Lets go of `onResult` once it was called.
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

  // The current request; made when there is none.
  static std::shared_ptr<ShareRequest> ShareInstance();
  // Begins anew.
  static std::shared_ptr<ShareRequest> InitShare(const ShareRequest::Result& shareCb);
  static void AddTextureToShare(const engine::Texture* texture);
  static void AddFileToShare(const std::string& filePath, const std::string& mime);
  // Opens the sheet; what is added from then on belongs to the next one.
  static void StartShare();

 private:
  static inline std::shared_ptr<ShareRequest> _shareIns;
};

}  // namespace device
