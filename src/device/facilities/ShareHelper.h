// Shares pictures and files with other applications through the phone's share sheet.
#pragma once

#include "engine/TypeBuilder.h"
#include "engine/scene/rendering/Texture.h"

namespace device {

// Pictures and files that the player will share together.
class ShareRequest {
 public:
  static void Describe(engine::TypeBuilder<ShareRequest>& type);
  // Callback for the end of sharing. Gets the name of the result, and the application that the player has
  // chosen.
  using Result = engine::Delegate<void(std::string result, std::string target)>;

  void AddPicture(const engine::Texture& texture, const std::string& fileName);
  void AddFile(const std::string& path, const std::string& mime);
  // Lets the player choose an application for the files. `onResult` is called once, with the outcome.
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

  // Returns the request that is being prepared. Creates it if there is none.
  static std::shared_ptr<ShareRequest> ShareInstance();
  // Starts a new request, without the files that were added before.
  static std::shared_ptr<ShareRequest> InitShare(const ShareRequest::Result& shareCb);
  static void AddTextureToShare(const engine::Texture* texture);
  static void AddFileToShare(const std::string& filePath, const std::string& mime);
  // Lets the player share the files that were added. Later files belong to a new request.
  static void StartShare();

 private:
  static inline std::shared_ptr<ShareRequest> _shareIns;
};

}  // namespace device
