// Measures the launcher after the download of an update of 500 MB: before the game starts, it verifies 200 MB
// of bundles and unpacks an archive of 300 MB. For comparison, md5sum and unzip do the same. `peak_MB` is
// the highest memory use during this work.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <fstream>
#include <random>

#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/ZipHelper.h"
#include "launcher/update/ResourceUpdaterHelper.h"
#include "tests/support/TestFolder.h"

namespace {

namespace fs = std::filesystem;
using VTPackSystem::ResourceUpdaterHelper;

// Writes random data that can be compressed to about half its size, as bundles can.
void WriteBundle(const fs::path& path, size_t megabytes, uint32_t seed) {
  fs::create_directories(path.parent_path());
  std::mt19937 random(seed);
  std::string block(size_t{1} << 20, '\0');
  std::ofstream file(path, std::ios::binary);
  for (size_t i = 0; i < megabytes; ++i) {
    for (char& letter : block) letter = static_cast<char>(random() & 15);
    file << block;
  }
}

struct Update {
  Update() {
    engine::Log::SetFilter(engine::LogLevel::Error);
    for (uint32_t i = 0; i < 50; ++i) WriteBundle(staging / ("android/" + std::to_string(i) + ".ab"), 4, i);
    for (uint32_t i = 0; i < 75; ++i)
      WriteBundle(folder.path / ("packed/" + std::to_string(i) + ".ab"), 4, 100 + i);
    ZipHelper::ZipDirectory(folder.path / "packed", archive, false);
    fs::remove_all(folder.path / "packed");
    for (const std::string& file : FilePathUtil::GetFileList(staging)) {
      const fs::path name = fs::path(file).lexically_relative(staging);
      assets.push_back({"", name.string(), FilePathUtil::GetFileLen(file), FilePathUtil::MD5File(file)});
    }
  }
  ~Update() { engine::Log::SetFilter(engine::LogLevel::Info); }

  TestFolder folder;
  fs::path staging = folder.path / "tmp";
  fs::path archive = staging / "android/assets.zip";
  fs::path unpacked = folder.path / "unpacked";
  ResourceUpdaterHelper::Files assets;
};

Update& GetUpdate() {
  static Update update;
  return update;
}

double PeakMegabytes() {
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;) {
    double kilobytes = 0;
    if (word == "VmHWM:" && status >> kilobytes) return kilobytes / 1024;
  }
  return 0;
}

void VerifyAndUnpack(benchmark::State& state) {
  Update& update = GetUpdate();
  std::ofstream("/proc/self/clear_refs") << 5;  // resets the highest memory use of this process
  for (auto _ : state) {
    if (!ResourceUpdaterHelper::CheckPatchFilesMD5(update.assets, update.staging) ||
        !ZipHelper::UnZip(update.archive, update.unpacked))
      state.SkipWithError("the files are refused");
    state.PauseTiming();
    fs::remove_all(update.unpacked);
    state.ResumeTiming();
  }
  state.counters["peak_MB"] = PeakMegabytes();
}
BENCHMARK(VerifyAndUnpack)->Name("Update/VerifyAndUnpack")->UseRealTime()->Unit(benchmark::kMillisecond);

void ByTools(benchmark::State& state) {
  Update& update = GetUpdate();
  const std::string command = "cd " + update.folder.path.string() +
                              " && md5sum tmp/android/* >sums && unzip -q tmp/android/assets.zip -d unpacked";
  for (auto _ : state) {
    if (std::system(command.c_str()) != 0) state.SkipWithError("md5sum or unzip failed");
    state.PauseTiming();
    fs::remove_all(update.unpacked);
    state.ResumeTiming();
  }
}
BENCHMARK(ByTools)->Name("Update/Md5sumAndUnzip")->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
