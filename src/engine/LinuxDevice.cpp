/*
 * Answers questions about the device on Linux and Android from environment variables, system files
 * and system calls. Most answers are worked out anew at each call; the device id is kept after the
 * first one. OpenUrl hands an address to the openAddress callback if there is one and otherwise
 * starts a separate program, whose process a later call cleans up.
 */
#include <ifaddrs.h>
#include <net/if.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <random>
#include <thread>
#include <vector>

#include "engine/Device.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

struct Language {
  std::string_view code;
  std::string_view name;
};
// The first matching code counts, so "zh_TW" must come before "zh".
constexpr Language kLanguages[] = {
    {"zh_TW", "ChineseTraditional"},
    {"zh_HK", "ChineseTraditional"},
    {"zh_CN", "ChineseSimplified"},
    {"zh_SG", "ChineseSimplified"},
    {"zh", "Chinese"},
    {"af", "Afrikaans"},
    {"ar", "Arabic"},
    {"be", "Belarusian"},
    {"bg", "Bulgarian"},
    {"ca", "Catalan"},
    {"cs", "Czech"},
    {"da", "Danish"},
    {"de", "German"},
    {"el", "Greek"},
    {"en", "English"},
    {"es", "Spanish"},
    {"et", "Estonian"},
    {"eu", "Basque"},
    {"fi", "Finnish"},
    {"fo", "Faroese"},
    {"fr", "French"},
    {"he", "Hebrew"},
    {"hu", "Hungarian"},
    {"id", "Indonesian"},
    {"is", "Icelandic"},
    {"it", "Italian"},
    {"ja", "Japanese"},
    {"ko", "Korean"},
    {"lt", "Lithuanian"},
    {"lv", "Latvian"},
    {"nb", "Norwegian"},
    {"nl", "Dutch"},
    {"nn", "Norwegian"},
    {"no", "Norwegian"},
    {"pl", "Polish"},
    {"pt", "Portuguese"},
    {"ro", "Romanian"},
    {"ru", "Russian"},
    {"sk", "Slovak"},
    {"sl", "Slovenian"},
    {"sv", "Swedish"},
    {"th", "Thai"},
    {"tr", "Turkish"},
    {"uk", "Ukrainian"},
    {"vi", "Vietnamese"},
};

// A random id, made once and stored: programs should not pass on the machine's own id.
std::string LoadUniqueId() {
  const std::filesystem::path file = Service<Folders>().preferences / "device-id";
  constexpr size_t kLength = 32;
  if (std::filesystem::exists(file)) {
    const std::string id = ReadFile(file);
    // A file of any other length, such as one cut off while being written, is ignored and replaced
    // by a new id.
    if (id.size() == kLength) return id;
  }
  // Each number gives one hex digit. Its range of 2^32 values divides evenly by 16, so all digits
  // are equally likely.
  std::random_device random;
  std::string id;
  while (id.size() < kLength) id += "0123456789abcdef"[random() % 16];
  try {
    WriteFile(file, id);
  } catch (const std::exception& error) {
    Log::Error("This device gets a new id at its next start: {0}", error.what());
  }
  return id;
}

// "de_AT.UTF-8" is the language "de".
bool IsLanguage(std::string_view locale, std::string_view code) {
  if (!locale.starts_with(code)) return false;
  // The code must end where a letter or digit doesn't follow: "fil_PH" starts with "fi", but the
  // next "l" keeps it from counting as Finnish. The cast is needed because isalnum is undefined
  // for negative chars.
  return locale.size() == code.size() || !std::isalnum(static_cast<unsigned char>(locale[code.size()]));
}

std::string ReadFirst(std::initializer_list<const char*> files) {
  for (const char* file : files) {
    // Files of /sys and /proc don't report their true size, so read a line instead of the whole file.
    std::ifstream stream(file);
    std::string line;
    // A missing file just fails here and the next one is tried. Device tree texts end with a zero
    // byte, which getline keeps; going through c_str() drops it.
    if (std::getline(stream, line) && !line.empty()) return line.c_str();
  }
  return "Unknown";
}

#ifdef __ANDROID__
constexpr bool kOnPhone = true;
#else
constexpr bool kOnPhone = false;
#endif

// Phones have many interfaces for mobile data, but only these for a network without a price.
bool IsLocalNetwork(std::string_view interface) {
  // Off the phone every interface counts as local, so GetReachability never answers Mobile there.
  return !kOnPhone || interface.starts_with("wlan") || interface.starts_with("eth");
}

class LinuxDevice final : public Device {
  std::string GetPlatform() const override { return kOnPhone ? "Android" : "LinuxPlayer"; }
  std::string GetUniqueID() const override {
    // Loaded at the first call, so the Folders service must exist by then.
    if (id_.empty()) id_ = LoadUniqueId();
    return id_;
  }
  std::string GetLanguage() const override {
    std::string_view locale;
    // The usual precedence of locale variables: LC_ALL overrides LC_MESSAGES, which overrides
    // LANG. A variable set to an empty text counts as not set.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
      const char* const value = std::getenv(name);
      if (value && *value) {
        locale = value;
        break;
      }
    }
    // "C.UTF-8" also passes as "C", because a dot follows the code.
    if (locale.empty() || IsLanguage(locale, "C") || locale == "POSIX") return "English";
    for (const Language& language : kLanguages) {
      if (IsLanguage(locale, language.code)) return std::string(language.name);
    }
    return "Unknown";
  }
  std::string GetModel() const override {
    return ReadFirst({"/sys/class/dmi/id/product_name", "/proc/device-tree/model"});
  }
  std::string GetOperatingSystem() const override {
    utsname system{};
    uname(&system);
    return Format("{0} {1}", system.sysname, system.release);
  }
  int32_t GetProcessorCount() const override {
    // hardware_concurrency returns 0 when the number is unknown.
    return std::max(1, static_cast<int32_t>(std::thread::hardware_concurrency()));
  }
  Reachability GetReachability() const override {
    ifaddrs* list = nullptr;
    if (getifaddrs(&list) != 0) return Reachability::None;
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> owner(list, freeifaddrs);
    constexpr unsigned kUp = IFF_UP | IFF_RUNNING;
    Reachability best = Reachability::None;
    for (const ifaddrs* at = list; at; at = at->ifa_next) {
      // Both flags must be set, hence the comparison with kUp instead of a test for any bit.
      const bool outward = (at->ifa_flags & kUp) == kUp && !(at->ifa_flags & IFF_LOOPBACK);
      // ifa_addr is null for an interface without an address, so that test must come before
      // sa_family is read.
      if (!outward || !at->ifa_addr || at->ifa_addr->sa_family != AF_INET) continue;
      // The highest enum value wins, so this depends on the order of the values in Reachability,
      // not on that of the interfaces.
      best = std::max(best, IsLocalNetwork(at->ifa_name) ? Reachability::Local : Reachability::Mobile);
    }
    return best;
  }
  bool IsDebugBuild() const override {
#ifdef NDEBUG
    return false;
#else
    return true;
#endif
  }
  void OpenUrl(const std::string& url) override {
    // Without a scheme the opening program could take the address for an option or a file.
    const size_t colon = url.find(':');
    // Refuses "-a:b" and "/tmp/a:b" for their first character. An empty text has no colon, so
    // front() is never reached for it.
    if (colon == 0 || colon == url.npos || !std::isalpha(static_cast<unsigned char>(url.front()))) {
      Log::Error("[{0}] is no address to open", url);
      return;
    }
    if (openAddress) {
      // The callback returns an empty text on success.
      if (const std::string error = openAddress(url); !error.empty())
        Log::Error("[{0}] could not be opened: {1}", url, error);
      return;
    }
    // waitpid with WNOHANG returns 0 only while the program still runs. Finished ones are
    // collected and dropped here; without this they would remain as zombie processes.
    std::erase_if(openers_, [](pid_t opener) { return waitpid(opener, nullptr, WNOHANG) != 0; });
    // The argument list needs writable char pointers, so both texts are copied. No shell is
    // involved, so the address needs no quoting.
    std::string program = "xdg-open", address = url;
    char* const arguments[] = {program.data(), address.data(), nullptr};
    pid_t opener = 0;
    // posix_spawnp returns the error number itself instead of setting errno.
    if (const int error = posix_spawnp(&opener, program.c_str(), nullptr, nullptr, arguments, environ)) {
      Log::Error("[{0}] could not be opened: {1}", url, std::generic_category().message(error));
      return;
    }
    openers_.push_back(opener);
  }

  mutable std::string id_;
  std::vector<pid_t> openers_;
};

}  // namespace

std::unique_ptr<Device> Device::Make() {
  return std::make_unique<LinuxDevice>();
}

}  // namespace engine
