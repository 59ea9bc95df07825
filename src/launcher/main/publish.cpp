// Writes version file and lists of packed content; see Publish.h.
#include "launcher/publish/Publish.h"

#include <cstdio>
#include <map>
#include <stdexcept>

namespace {

// Command line for publishing: it turns the arguments into a Release, lets CheckRelease complete
// and check it, and passes the result to Publish. The exit code is 0 on success, 2 with the usage
// text for wrong arguments, and 1 for other errors.
constexpr const char* kUsage = R"(usage: publish PACKED-CONTENT [NAME=VALUE...]

Makes packed content ready to be shipped or served as an update.

  TimeStamp=N        later content has a greater one; the seconds since 1970, or 1 more than the folder's last one
  MainVersion=TEXT   the folder's last one, or 1.0.0 for its first release. Clients of another first number need
                       a new application
  FullVersion=TEXT   1.0.0
  Lang=CODE          zh-CN
  PackageMode=N      1; 2 for an application that is shipped with little content. Folders on a server keep 1:
                       with 2 everybody loads the whole archive when it changes, also who has a whole application
  Archive=FOLDERS    below "android", separated by commas, or empty for all folders. An application with little
                       content can be shipped without them and the scenes, and gets them as one archive. May be
                       repeated
)";

}  // namespace

int main(int count, char** arguments) {
  try {
    // The empty message makes the handler print the usage text alone, for instance after "--help".
    if (count < 2 || arguments[1][0] == '-') throw std::invalid_argument("");
    // Emptied so that CheckRelease can tell that no MainVersion was given and take the folder's
    // last one.
    launcher::Release release{.MainVersion = ""};
    // The pointers lead into `release`, so assigning through them fills it in directly.
    const std::map<std::string, std::string*> settings = {
        {"TimeStamp", &release.TimeStamp},     {"MainVersion", &release.MainVersion},
        {"FullVersion", &release.FullVersion}, {"Lang", &release.Lang},
        {"PackageMode", &release.PackageMode},
    };
    for (int i = 2; i < count; ++i) {
      const std::string argument = arguments[i];
      const std::string name = argument.substr(0, argument.find('='));
      // "Lang=en" gives the name "Lang" and the text from position 5, "en". For "Lang" without "="
      // the minimum limits the position to 4, which gives an empty value; position 5 would make
      // substr throw.
      const std::string value = argument.substr(std::min(name.size() + 1, argument.size()));
      if (name == "Archive") {
        release.UpdateZipFolders.push_back(value);
      } else if (settings.contains(name)) {
        *settings.at(name) = value;
      } else {
        throw std::invalid_argument("unknown setting " + name + "\n\n");
      }
    }
    launcher::Publish(arguments[1], launcher::CheckRelease(arguments[1], release));
    return 0;
  } catch (const std::invalid_argument& error) {
    // This handler must stay first, as std::exception is a base of invalid_argument and would
    // catch it too.
    std::fprintf(stderr, "%s%s", error.what(), kUsage);
    return 2;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
  }
}
