// The two servers that a client contacts before the game: one has the configuration of its channel, the
// other the newest content.
#include <cstdio>

#include "engine/base/Json.h"
#include "tests/support/HttpServer.h"
#include "tests/support/Interrupt.h"
#include "tests/support/PatchFiles.h"

namespace {

constexpr const char* kUsage = R"(usage: patch_server FOLDER

Serves clients on the loopback address until it is interrupted. The first line that it prints is the address
for their app.dat. It sends them for content to FOLDER or, when app.dat adds "/NAME", to that folder below.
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

}  // namespace

int main(int count, char** arguments) {
  const game_server::Interrupt interrupt;
  if (count != 2 || arguments[1][0] == '-') {
    std::fputs(kUsage, stderr);
    return 2;
  }
  const std::filesystem::path folder = arguments[1];
  std::string address;
  HttpServer server([&](const std::string& request) {
    return HttpServer::Path(request).starts_with("/config") ? Configure(request, address)
                                                            : AnswerFile(folder, request);
  });
  address = server.Url("");
  std::printf("http %s/config\n", address.c_str());
  std::fflush(stdout);
  interrupt.Await();
  return 0;
}
