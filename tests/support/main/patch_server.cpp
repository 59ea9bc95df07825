// The two servers that a client contacts before the game: one has the configuration of its channel, the
// other the newest content.
#include <array>
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "engine/base/Json.h"
#include "tests/support/HttpServer.h"
#include "tests/support/Interrupt.h"
#include "tests/support/PatchFiles.h"

namespace {

constexpr const char* kUsage = R"(usage: patch_server [--busy N] FOLDER

Serves clients on the loopback address until it is interrupted. The first line that it prints is the address
for their app.dat. It sends them for content to FOLDER or, when app.dat adds "/NAME", to that folder below.

  --busy N   says that it is busy to each Nth request for a file, or breaks off its answer
)";

std::string Configure(const std::string& request, const std::string& files) {
  std::string path = HttpServer::Path(request);
  path = path.substr(0, path.find('?'));
  const std::string folder = path.substr(sizeof("/config") - 1);
  return HttpServer::Reply(
      "200 OK",
      engine::Json::Object({{"code", 200}, {"enableUpdate", true}, {"fileServerUrl", files + folder}})
          .Write());
}

// `answer` is the right one. Every second time only half of its headers or half of its body is left.
std::string AnswerBusy(int times, const std::string& answer) {
  const size_t body = answer.find("\r\n\r\n") + 4;
  if (times % 4 == 1) return answer.substr(0, body / 2);
  if (times % 4 == 3) return answer.substr(0, (body + answer.size()) / 2);
  constexpr std::array kAnswers = {"503 Service Unavailable", "429 Too Many Requests", "502 Bad Gateway",
                                   "504 Gateway Timeout"};
  return HttpServer::Reply(kAnswers.at(static_cast<size_t>(times / 2) % kAnswers.size()), "busy");
}

}  // namespace

int main(int count, char** arguments) {
  const game_server::Interrupt interrupt;
  const bool isBusy = count == 4 && arguments[1] == std::string_view("--busy");
  const int interval = isBusy ? std::atoi(arguments[2]) : 0;
  if ((count != 2 && !isBusy) || (isBusy && interval < 1) || arguments[count - 1][0] == '-') {
    std::fputs(kUsage, stderr);
    return 2;
  }
  const std::filesystem::path folder = arguments[count - 1];
  std::string address;
  int files = 0;
  HttpServer server([&](const std::string& request) {
    if (HttpServer::Path(request).starts_with("/config")) return Configure(request, address);
    ++files;
    const std::string answer = AnswerFile(folder, request);
    return isBusy && files % interval == 0 ? AnswerBusy(files / interval, answer) : answer;
  });
  address = server.Url("");
  std::printf("http %s/config\n", address.c_str());
  std::fflush(stdout);
  interrupt.Await();
  return 0;
}
