// Lets clients update their content while something goes wrong: they are killed, somebody uploads a new
// version meanwhile, the server is busy or breaks off, a bundle is damaged, a new application finds newer
// content than its own. Afterwards the next start must find one complete version of the content, and the one
// after it must end with the newest version. Half of the jobs play applications that are shipped with little
// content.
#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <sstream>
#include <thread>

#include "VTPackSystem/AssetBundle.h"
#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "launcher/Types.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/publish/Publish.h"
#include "launcher/update/ResourceUpdater.h"
#include "matches/Process.h"
#include "tests/support/TestFolder.h"

namespace {

namespace fs = std::filesystem;
using matches::Process;
using std::chrono::milliseconds;
using std::chrono::steady_clock;

constexpr const char* kUsage = R"(usage: break_updates [--count N] [--jobs N] [--seed N] PACKED-CONTENT

  --count N   updates; 40. Every second one is killed, the others meet the other troubles in turn
  --jobs N    at the same time; 1
  --seed N    for other moments; 1
)";

constexpr int kVersions = 8;
constexpr int kFiles = 40;
// A bundle that each start reads. It changes with each version.
constexpr const char* kConfig = "android/config/config.ab";
// Folders that versions serve as an archive, in turn. Applications with little content lack the first two.
constexpr std::array kArchives = {"extra", "more,config", static_cast<const char*>(nullptr)};
constexpr std::array kLater = {"extra", "more", "scene"};

struct Options {
  int count = 40;
  int jobs = 1;
  int seed = 1;
  std::string content;
};

class Server {
 public:
  explicit Server(const std::vector<std::string>& arguments, const fs::path& folder)
      : process_(fs::read_symlink("/proc/self/exe").parent_path() / "patch_server", arguments, {},
                 folder / "patch_server.txt") {
    std::string word;
    while (address_.empty() && !process_.IsSilent()) {
      for (const std::string& line : process_.Read(100)) std::istringstream(line) >> word >> address_;
    }
  }
  // For app.dat.
  const std::string& GetAddress() const { return address_; }

 private:
  Process process_;
  std::string address_;
};

class Trial {
 public:
  explicit Trial(const Options& options) : options_(options), random_(static_cast<uint32_t>(options.seed)) {
    for (int version = 1; version <= kVersions; ++version) MakeVersion(version);
    server_.emplace(std::vector<std::string>{Served().string()}, folder_.path);
    busyServer_.emplace(std::vector<std::string>{"--busy", "15", Served().string()}, folder_.path);
  }

  // False after the first update that ends in another way than it must.
  bool Run() {
    Begin();
    for (int i = 0; i < options_.count; ++i) {
      // Some of the troubles need two versions.
      if (newest_ + 2 > kVersions) Begin();
      ++newest_;
      constexpr std::array kTroubles = {&Trial::UpdateFromHalfUploadedFolder, &Trial::UpdateDuringAnUpload,
                                        &Trial::UpdateFromBusyServer, &Trial::StartWithDamagedBundle,
                                        &Trial::StartNewApplication};
      const auto trouble = static_cast<size_t>(i / 2 + options_.seed) % kTroubles.size();
      if (!(i % 2 == 0 ? UpdateWithKills() : (this->*kTroubles.at(trouble))())) return false;
    }
    return true;
  }
  int GetCaught() const { return caught_; }

 private:
  int Draw(int from, int to) { return std::uniform_int_distribution(from, to)(random_); }
  fs::path Served() const { return folder_.path / "served"; }
  fs::path VersionFolder(int version) const { return Served() / std::to_string(version); }
  fs::path Shipped() const { return folder_.path / "shipped"; }
  fs::path Data() const { return folder_.path / "data"; }
  bool HasLittleContent() const { return options_.seed % 2 == 0; }

  // ---- Content

  void Begin() {
    fs::remove_all(Data());
    Ship(newest_ = 1);
  }

  // Half of the files change with each version, and one comes and goes with it.
  void MakeVersion(int version) {
    const fs::path target = VersionFolder(version);
    fs::create_directories(Served());
    fs::copy(version == 1 ? fs::path(options_.content) : VersionFolder(version - 1), target,
             fs::copy_options::recursive);
    const auto write = [&](const std::string& name) {
      engine::WriteFile(target / "android" / name, name + std::string(static_cast<size_t>(Draw(0, 200'000)),
                                                                      static_cast<char>('a' + version)));
    };
    for (int i = 0; i < kFiles; ++i) {
      if (version == 1 || Draw(0, 1) == 0)
        write((i % 2 == 0 ? "extra/" : "more/") + std::to_string(i) + ".ab");
    }
    fs::remove(target / "android/extra" / ("only" + std::to_string(version - 1) + ".ab"));
    write("extra/only" + std::to_string(version) + ".ab");
    AddAsset(target / kConfig, "version" + std::to_string(version));
    launcher::Release release = MakeRelease(version);
    if (HasLittleContent()) {
      release.PackageMode = std::to_string(Draw(1, 2));
      const char* const archive = kArchives.at(static_cast<size_t>(version) % kArchives.size());
      if (archive) release.UpdateZipFolders = {archive};
    }
    launcher::Publish(target, release);
  }
  static launcher::Release MakeRelease(int version) {
    return {.TimeStamp = std::to_string(version), .FullVersion = std::to_string(version)};
  }

  static void AddAsset(const fs::path& file, const std::string& name) {
    std::vector<VTPackSystem::BundleAsset> assets;
    const auto bundle = VTPackSystem::AssetBundle::Open(file);
    for (const auto& entry : bundle->GetEntries())
      assets.push_back({entry.kind, entry.name, bundle->Read(entry)});
    assets.push_back({engine::ContentKind::Text, name, ""});
    engine::WriteFile(file, VTPackSystem::MakeBundle(assets));
  }

  void Ship(int version) {
    fs::remove_all(Shipped());
    fs::copy(VersionFolder(version), Shipped(), fs::copy_options::recursive);
    if (!HasLittleContent()) return;
    launcher::Release release = MakeRelease(version);
    release.PackageMode = "2";
    // Some applications still list the files that they are shipped without.
    const bool listsAll = Draw(0, 1) == 0;
    if (listsAll) launcher::Publish(Shipped(), release);
    for (const char* folder : kLater) {
      for (const std::string& file : FilePathUtil::GetFileList(Shipped() / "android" / folder, {"scene.txt"}))
        fs::remove(file);
    }
    if (!listsAll) launcher::Publish(Shipped(), release);
  }
  void ServeFolder(const std::string& name, const Server& server) const {
    engine::WriteFile(Shipped() / "app.dat",
                      engine::Format("channelID: TEST0001\nsdkID: 10000\nrequestChannelAPIUrl: true\n"
                                     "channelAPIUrls: [\"{0}/{1}\"]\ndefaultLang: en\nlanguages: [en]\n",
                                     server.GetAddress(), name));
  }

  // Replaces the files in the folder "upload" one by one, in any order. Stops after this part of them.
  void Upload(int version, double part = 1) {
    const fs::path from = VersionFolder(version);
    std::vector<std::string> files = FilePathUtil::GetFileList(from);
    std::ranges::shuffle(files, random_);
    files.resize(static_cast<size_t>(static_cast<double>(files.size()) * part));
    for (const std::string& file : files)
      engine::WriteFile(Served() / "upload" / fs::path(file).lexically_relative(from),
                        engine::ReadFile(file));
  }

  // ---- Clients

  Process Start() const {
    const std::string home = folder_.path.string();
    return Process(fs::read_symlink("/proc/self/exe").parent_path() / "client",
                   {Shipped().string(), "data=" + Data().string(), "http=1", "length=0"},
                   {{"XDG_DATA_HOME", home}, {"XDG_CONFIG_HOME", home}}, folder_.path / "errors.txt");
  }
  // Whether it ends by itself and logs no error.
  static bool Await(Process& client) {
    const steady_clock::time_point start = steady_clock::now();
    while (!client.IsSilent() && steady_clock::now() - start < std::chrono::seconds(90)) client.Read(100);
    if (!client.IsSilent()) client.Kill();
    return client.GetExitCode() == 0;
  }

  // A start in trouble may end with an error, but must leave one complete version.
  bool StartInTrouble(const std::function<void()>& meanwhile = {}) {
    Process client = Start();
    if (meanwhile) meanwhile();
    Await(client);
    return FindWholeVersion() != 0 || Fail("a start in trouble leaves no whole version");
  }
  bool EndsWithNewest(int starts = 1) {
    for (; starts > 0; --starts) {
      Process client = Start();
      if (Await(client) && FindWholeVersion(true) == newest_) return true;
    }
    return Fail("the last start doesn't end with the newest version");
  }

  // ---- Troubles

  bool UpdateWithKills() {
    // Now and then the new version comes with a new application, which empties the downloaded one.
    if (Draw(0, 4) == 0) Ship(newest_);
    for (int kills = Draw(1, 3); kills > 0; --kills) {
      // Some updates are overtaken by the next one.
      if (newest_ < kVersions && Draw(0, 3) == 0) ++newest_;
      ServeFolder(std::to_string(newest_), Draw(0, 1) == 0 ? *server_ : *busyServer_);
      Process client = Start();
      const steady_clock::time_point start = steady_clock::now();
      // Half of them end anywhere, the others soon after one of these files appears.
      constexpr std::array kMarks = {"unpacked", "tmp/version.xml", "pending", "pending"};
      const fs::path mark = Data() / kMarks.at(static_cast<size_t>(Draw(0, 3)));
      const bool moving = Draw(0, 1) == 0;
      const auto sleep = milliseconds(Draw(0, static_cast<int>(usual_.count())));
      while (steady_clock::now() - start < (moving ? usual_ : sleep) && !(moving && fs::exists(mark))) {
        client.Read(0);  // or it would wait for somebody to read
        std::this_thread::sleep_for(std::chrono::microseconds(50));
      }
      if (moving) std::this_thread::sleep_for(std::chrono::microseconds(Draw(0, 500)));
      client.Kill();
      client.GetExitCode();
      if (fs::exists(Data() / "pending")) ++caught_;
      if (FindWholeVersion() == 0) return Fail("a start after a kill finds no whole version");
    }
    ServeFolder(std::to_string(newest_), *server_);
    const steady_clock::time_point start = steady_clock::now();
    const bool good = EndsWithNewest();
    usual_ = std::chrono::duration_cast<milliseconds>(steady_clock::now() - start);
    return good;
  }

  bool UpdateFromHalfUploadedFolder() {
    ServeFolder("upload", *server_);
    Upload(newest_ - 1);
    // The version file is new already, and perhaps half of the others.
    Upload(newest_, Draw(0, 1) == 0 ? 0 : 0.5);
    engine::WriteFile(Served() / "upload/version.xml",
                      engine::ReadFile(VersionFolder(newest_) / "version.xml"));
    fs::remove_all(Data());  // otherwise the client may have the version before already
    if (!StartInTrouble()) return false;
    Upload(newest_);
    return EndsWithNewest();
  }

  bool UpdateDuringAnUpload() {
    ServeFolder("upload", *server_);
    Upload(newest_);
    ++newest_;
    const bool whole = StartInTrouble([&] {
      std::this_thread::sleep_for(milliseconds(Draw(0, static_cast<int>(usual_.count()))));
      Upload(newest_);
    });
    return whole && EndsWithNewest();
  }

  bool UpdateFromBusyServer() {
    ServeFolder(std::to_string(newest_), *busyServer_);
    return EndsWithNewest(2);
  }

  bool StartWithDamagedBundle() {
    ServeFolder(std::to_string(newest_), *server_);
    if (!EndsWithNewest()) return false;
    std::string bytes = engine::ReadFile(Data() / kConfig);
    bytes.at(static_cast<size_t>(Draw(0, static_cast<int>(bytes.size()) - 1))) ^= 1;
    engine::WriteFile(Data() / kConfig, bytes);
    return StartInTrouble() && EndsWithNewest();
  }

  // The new application has other content than the one before, and less new content than was downloaded for
  // that.
  bool StartNewApplication() {
    ++newest_;
    ServeFolder(std::to_string(newest_), *server_);
    if (!EndsWithNewest()) return false;
    Ship(newest_ - 1);
    ServeFolder(std::to_string(newest_), *server_);
    if (FindWholeVersion() != newest_ - 1)
      return Fail("a new application doesn't begin with its own content");
    return EndsWithNewest();
  }

  // ---- Results

  bool Fail(const char* what) const {
    const fs::path kept =
        fs::temp_directory_path() / ("break_updates.failed" + std::to_string(options_.seed));
    fs::remove_all(kept);
    fs::copy(folder_.path, kept, fs::copy_options::recursive);
    std::printf("version %d, seed %d: %s; see %s\n", newest_, options_.seed, what, kept.c_str());
    return false;
  }

  // The version that a start takes, when all its files are there; else 0. Shipped content may lack the files
  // that come later, unless the client was updated. Works on a copy, so that the next client has the same to
  // do.
  int FindWholeVersion(bool updated = false) {
    const fs::path copy = folder_.path / "copy";
    fs::remove_all(copy);
    fs::create_directories(Data());
    fs::copy(Data(), copy, fs::copy_options::recursive);
    engine::Folders folders;
    folders.shippedAssets = Shipped();
    folders.persistentData = copy;
    const engine::ServiceStandIn standIn(folders);
    engine::World world;
    auto& updater = world.CreateObject("updater").AddComponent<VTPackSystem::ResourceUpdater>();
    const engine::RoutineHandle start = updater.StartRoutine(updater.InitAsync());
    while (start.IsRunning()) world.Frame(0.01);
    if (!updater.localBuildVersion) return 0;
    const int version = engine::ParseInt32(updater.localBuildVersion->versionInfo->FullVersion);
    const fs::path published = VersionFolder(version) / "android";
    const bool isShipped = !updated && updater.localBuildVersion == updater.streamingBuildVersion;
    const fs::path wanted = isShipped ? Shipped() / "android" : published;
    for (const std::string& file :
         FilePathUtil::GetFileList(wanted, {"scene.txt", "scene.zip", "assets.zip"})) {
      const std::string name = fs::path(file).lexically_relative(wanted).string();
      const std::string found = VTPackSystem::ResourcePathUtil::GetResPath(name);
      if (FilePathUtil::MD5File(found) == FilePathUtil::MD5File(published / name)) continue;
      std::printf("%s isn't that of version %d\n", found.c_str(), version);
      return 0;
    }
    return version;
  }

  const Options options_;
  std::mt19937 random_;
  TestFolder folder_;
  std::optional<Server> server_;
  std::optional<Server> busyServer_;
  int newest_ = 1;
  int caught_ = 0;
  milliseconds usual_{1500};
};

bool RunJobs(const Options& options) {
  std::vector<std::unique_ptr<Process>> jobs;
  for (int i = 0; i < options.jobs; ++i) {
    const int count = options.count / options.jobs + (i < options.count % options.jobs ? 1 : 0);
    const std::vector<std::string> arguments = {"--count", std::to_string(count), "--seed",
                                                std::to_string(options.seed * 1000 + i), options.content};
    jobs.push_back(std::make_unique<Process>(fs::read_symlink("/proc/self/exe"), arguments,
                                             std::map<std::string, std::string>(), "/dev/null"));
  }
  bool good = true;
  for (const auto& job : jobs) {
    while (!job->IsSilent()) {
      for (const std::string& line : job->Read(1000)) std::printf("%s\n", line.c_str());
    }
    good = job->GetExitCode() == 0 && good;
  }
  return good;
}

Options Read(const std::vector<std::string>& arguments) {
  Options options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    if (!name.starts_with("--")) {
      options.content = name;
      continue;
    }
    if (name == "--help") {
      std::fputs(kUsage, stdout);
      std::exit(0);
    }
    if (++i == arguments.size()) throw std::invalid_argument(name + " needs a value");
    const int value = engine::ParseInt32(arguments[i]);
    if (name == "--count") {
      options.count = value;
    } else if (name == "--jobs") {
      options.jobs = value;
    } else if (name == "--seed") {
      options.seed = value;
    } else {
      throw std::invalid_argument("unknown option " + name);
    }
  }
  if (options.content.empty()) throw std::invalid_argument("there is no content to update");
  return options;
}

}  // namespace

int main(int count, char** arguments) {
  Options options;
  try {
    options = Read({arguments + 1, arguments + count});
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n\n%s", error.what(), kUsage);
    return 2;
  }
  if (options.jobs > 1) return RunJobs(options) ? 0 : 1;
  engine::Log::SetFilter(engine::LogLevel::Error);
  launcher::RegisterTypes();
  Trial trial(options);
  if (!trial.Run()) return 1;
  std::printf("%d updates came to their end, %d clients were killed while files moved\n", options.count,
              trial.GetCaught());
  return 0;
}
