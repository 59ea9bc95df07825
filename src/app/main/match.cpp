// Plays a battle between two clients on this machine; see Match.h.
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "app/Match.h"
#include "engine/base/Convert.h"

namespace {

constexpr const char* kUsage = R"(usage: ./play [OPTION...]
       match [OPTION...] PACKED-CONTENT

Starts a game server and two clients, lets them play and compares every frame.

  --seconds N          how long the battle lasts; 20
  --fps N,M            frames a second that the clients show; 60,60
  --link CONDITION,... of the network: delay=MS jitter=MS loss=% reorder=%
  --cut MS             the first client loses its connection then, for three seconds
  --client2 PROGRAM    another build of the client for the second side
  --work FOLDER        for logs and dumps; build/match for ./play
  --no-replay          does not play the recorded battle again
)";

app::MatchOptions Read(std::vector<std::string> arguments) {
  app::MatchOptions options;
  options.programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    if (name == "--help") {
      std::fputs(kUsage, stdout);
      std::exit(0);
    }
    if (name == "--no-replay") {
      options.replay = false;
      continue;
    }
    if (!name.starts_with("--")) {
      options.content = name;
      continue;
    }
    if (++i == arguments.size()) throw std::invalid_argument(name + " needs a value");
    const std::string& value = arguments[i];
    if (name == "--seconds") {
      options.seconds = engine::ParseInt32(value);
    } else if (name == "--fps") {
      const size_t comma = value.find(',');
      options.frame_rates[0] = engine::ParseInt32(value.substr(0, comma));
      options.frame_rates[1] =
          comma == value.npos ? options.frame_rates[0] : engine::ParseInt32(value.substr(comma + 1));
    } else if (name == "--link") {
      options.link = value;
    } else if (name == "--cut") {
      options.cut_ms = engine::ParseInt32(value);
    } else if (name == "--client2") {
      options.clients[1] = value;
    } else if (name == "--work") {
      options.work = std::filesystem::absolute(value);
    } else {
      throw std::invalid_argument("unknown option " + name);
    }
  }
  if (options.content.empty()) throw std::invalid_argument("there is no content to play");
  if (options.work.empty()) options.work = std::filesystem::absolute(options.content.parent_path() / "match");
  return options;
}

}  // namespace

int main(int count, char** arguments) {
  app::MatchOptions options;
  try {
    options = Read({arguments + 1, arguments + count});
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n\n%s", error.what(), kUsage);
    return 2;
  }
  try {
    return app::RunMatch(options) ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
  }
}
