/*
 * Finds which files of a remote list must be downloaded, verifies staged downloads by MD5, and
 * offers both operations to scripts. The two public functions at the end do the work on whatever
 * thread calls them, and the functions in the unnamed namespace wrap them for scripts. Wrappers
 * that take a callback run the work in a BackgroundJob and deliver its result from a routine on
 * ResourceUpdater, so the script's list and delegate are used only after the job has ended. The
 * progress counters are static atomics that scripts can read and write at any time.
 */
#include "launcher/update/ResourceUpdaterHelper.h"

#include <algorithm>
#include <string_view>
#include <unordered_map>

#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/ForEachInParallel.h"
#include "launcher/files/Md5.h"
#include "launcher/update/BackgroundJob.h"
#include "launcher/update/InstalledContent.h"
#include "launcher/update/PatchServer.h"
#include "launcher/update/ResourceUpdater.h"

namespace VTPackSystem {

namespace fs = std::filesystem;

namespace {

// The slash is added so that only whole folder names match: "android/scene" covers
// "android/scene/a.ab" but not "android/scene2/a.ab".
bool IsInFolder(const std::string& name, const std::vector<std::string>& folders) {
  return std::ranges::any_of(folders, [&](const std::string& folder) {
    return name.starts_with(folder.ends_with('/') ? folder : folder + '/');
  });
}

// Checks one staged file and returns true only if its digest was computed and equals the listed
// one. A missing file leaves `digest` empty, so it is logged and counts as wrong.
bool Check(const VersionFileInfo& asset, const fs::path& staging, const engine::StopToken& stop) {
  const fs::path path = staging / asset.AssetPath();
  std::string digest;
  std::error_code none;
  const auto length = static_cast<int64_t>(fs::file_size(path, none));
  try {
    if (!none) digest = launcher::Md5::OfFile(path, stop);
  } catch (const std::exception& error) {
    // An exception after a stop request counts as the interruption itself. Returning here keeps a
    // half-read file from being logged as wrong and deleted below.
    if (stop.IsStopRequested()) return false;
    engine::Log::Error("{0}", error.what());
  }
  // An empty digest means that nothing was hashed. Without the first test it would match a list
  // entry whose checksum is empty.
  if (!digest.empty() && digest == asset.md5) return true;
  engine::Log::Error("----- DownLoadFiles md5check failed assetSavePath:{0} md5:{1} assetInfo.md5:{2}",
                     path.string(), digest, asset.md5);
  // With a listed length of 1000, a file of 400 bytes stays, while one of 1000 or 1200 bytes is
  // deleted because appending could not repair it. The overload with an error code ignores a
  // failed deletion.
  if (!none && length >= asset.len) fs::remove(path, none);
  return false;
}

// ---- Functions for scripts

using Files = ResourceUpdaterHelper::Files;

// Adds to what the list already holds; nothing is cleared first.
void Append(const engine::FilledList& list, const Files& files) {
  for (const VersionFileInfo& file : files) list.Add(file);
}

// Scripts see the counters as arrays with one number.
class CounterArray final : public engine::ValueArray {
 public:
  // Holds a reference, so a write through the array changes the counter itself. The counter must
  // outlive the array, as the static members used below do.
  explicit CounterArray(std::atomic<int64_t>& counter) : counter_(counter) {}
  size_t Size() const override { return 1; }
  // The index is ignored here and in `Set`: each index leads to the same number.
  engine::Value Get(size_t) const override { return engine::Value::Of(counter_.load()); }
  void Set(size_t, const engine::Value& value) override { counter_ = value.ToInt64(); }
  void Add(const engine::Value&) override { throw std::logic_error("the array has one number"); }
  // Sets the number to zero instead of removing it, so `Size` stays 1.
  void Clear() override { counter_ = 0; }

 private:
  std::atomic<int64_t>& counter_;
};

// The counter is a template argument so that the two lambdas reach it without capturing anything.
template <std::atomic<int64_t>* kCounter>
void DescribeCounter(engine::TypeBuilder<ResourceUpdaterHelper>& type, const char* name) {
  // Each read makes a new array over the same counter. Assigning an array copies its first number:
  // {5, 9} stores 5, and an empty array stores 0.
  type.StaticProperty(
      name, []() -> std::shared_ptr<engine::ValueArray> { return std::make_shared<CounterArray>(*kCounter); },
      [](const std::vector<int64_t>& array) { *kCounter = array.empty() ? 0 : array[0]; });
}

// Runs `work` on another thread, then `done` on the main thread.
engine::Routine RunBeside(std::function<void(const engine::StopToken&)> work, std::function<void()> done) {
  // Both functions are parameters taken by value, so they live in the coroutine while it is
  // suspended. `done` may read what `work` wrote without a lock, as it starts after the job.
  launcher::BackgroundJob job(std::move(work));
  co_await job;
  done();
}

// Needs an existing ResourceUpdater, because the routine is started on it.
void StartBeside(std::function<void(const engine::StopToken&)> work, std::function<void()> done) {
  ResourceUpdater::Instance->StartRoutine(RunBeside(std::move(work), std::move(done)), {},
                                          engine::RoutineLife::WhileItExists);
}

// Without a ResourceUpdater no folder is returned, and the comparison then skips no file.
std::vector<std::string> GetArchiveFolders() {
  return ResourceUpdater::isValid() ? ResourceUpdater::Instance->GetArchiveFolders()
                                    : std::vector<std::string>();
}

void Analyze(const engine::FilledList& versionFileList, const Files& local, const Files& remote) {
  Files found;
  ResourceUpdaterHelper::AnalyzeVersionFileList(found, local, remote, GetArchiveFolders());
  Append(versionFileList, found);
}

void AnalyzeBeside(const engine::FilledList& versionFileList, const Files& local, const Files& remote,
                   const engine::Delegate<void()>& cb) {
  // The two lambdas share this vector: the job fills it, then the main thread copies it to the
  // script's list.
  const auto found = std::make_shared<Files>();
  StartBeside(
      [=, folders = GetArchiveFolders()](const engine::StopToken&) {
        ResourceUpdaterHelper::AnalyzeVersionFileList(*found, local, remote, folders);
      },
      [=] {
        Append(versionFileList, *found);
        if (cb) cb();
      });
}

void CheckBeside(const Files& assetList, const engine::Delegate<void(bool)>& onCompleted) {
  const auto good = std::make_shared<bool>(false);
  // Resolved here, before the job starts, so the other thread receives a finished path.
  const fs::path staging = launcher::InstalledContent(ResourcePathUtil::PersistentPath()).GetStaged("");
  StartBeside(
      [=](const engine::StopToken& stop) {
        *good = ResourceUpdaterHelper::CheckPatchFilesMD5(assetList, staging, stop);
      },
      [=] {
        if (onCompleted) onCompleted(*good);
      });
}

}  // namespace

void ResourceUpdaterHelper::Describe(engine::TypeBuilder<ResourceUpdaterHelper>& type) {
  type.StaticMethods<&launcher::PatchServer::GetNowTimeStamp>();
  type.StaticMethod("GetTimeStampUrlFormat",
                    [](std::string rawName) { return launcher::PatchServer::AddTimeStamp(rawName); });
  type.StaticMethod("CheckUpdateZip", [] {
    return fs::exists(ResourcePathUtil::PersistentPath() / "tmp" / "android" / "assets.zip");
  });
  // Both overloads have one name for scripts. The one without a callback blocks until the list is
  // filled; the one with a callback returns at once.
  type.StaticMethod("AnalyzeVersionFileList", &Analyze)
      .StaticMethod("AnalyzeVersionFileList", &AnalyzeBeside);
  type.StaticMethod("CheckPatchFilesMD5", &CheckBeside);
  DescribeCounter<&extractProc>(type, "extractProc");
  DescribeCounter<&extractProgress>(type, "extractProgress");
  type.StaticProperty(
      "updateZipFileLen", [] { return updateZipFileLen.load(); },
      [](int64_t length) { updateZipFileLen = length; });
  // An update always unpacks its archive itself, so nothing is left to do.
  type.StaticMethod("UnzipUpdateZip", [](const engine::Delegate<void()>& onCompleted) {
    if (onCompleted) onCompleted();
  });
  // These functions belonged to a former way of loading content. They do nothing, but scripts still call
  // them.
  type.StaticMethod("SetRemoteUrl", [](const std::string&) {});
  type.StaticMethod("CheckBuildInfo", [](const engine::Value&) {});
  type.StaticMethod("StartDownload", [](const engine::Value&, const engine::Value&) {});
  type.StaticMethod("CheckStoreyRes", [](const engine::Value&) { return true; });
  type.StaticMethod("DownloadStorey", [](const engine::Value&, const engine::Value&) { return false; });
}

// With local files a:1 and b:2 and remote files a:1, b:3 and c:4, this appends b and c. Files that
// exist only locally are not reported. `versionFileList` must be a different vector from the two
// inputs, since it grows while they are being read.
void ResourceUpdaterHelper::AnalyzeVersionFileList(Files& versionFileList, const Files& localVersionFileList,
                                                   const Files& remoteVersionFileList,
                                                   const std::vector<std::string>& archiveFolders) {
  // Keys and values point into `localVersionFileList`, which must stay unchanged while the map is
  // used. If a name occurs twice there, the first entry counts.
  std::unordered_map<std::string_view, const VersionFileInfo*> local;
  for (const VersionFileInfo& file : localVersionFileList) local.try_emplace(file.name, &file);
  for (const VersionFileInfo& file : remoteVersionFileList) {
    if (IsInFolder(file.name, archiveFolders)) continue;
    const auto known = local.find(file.name);
    if (known == local.end() || known->second->md5 != file.md5) versionFileList.push_back(file);
  }
}

// An empty list passes. After a stop request the result is false even if no wrong file was found,
// because some files may not have been checked.
bool ResourceUpdaterHelper::CheckPatchFilesMD5(const Files& assetList, const fs::path& staging,
                                               const engine::StopToken& stop) {
  std::atomic<bool> good{true};
  launcher::ForEachInParallel(assetList.size(), [&](size_t i) {
    // The flag only ever changes from true to false, so the threads need no lock. A wrong file
    // does not end the loop: the others are still checked, and each wrong one is logged.
    if (!stop.IsStopRequested() && !Check(assetList[i], staging, stop)) good = false;
  });
  return good && !stop.IsStopRequested();
}

}  // namespace VTPackSystem
