/*
 * Maps the path of an HTTP request to a file below a folder and answers with its content, whole or
 * from an offset on, or with an error status.
 */
#include "tests/support/PatchFiles.h"

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "tests/support/HttpServer.h"

std::string AnswerFile(const std::filesystem::path& folder, const std::string& request) {
  std::string path = HttpServer::Path(request);
  path = path.substr(0, path.find('?'));
  for (size_t at; (at = path.find("%20")) != path.npos;) path.replace(at, 3, " ");
  // relative_path drops the leading slash; joined with an absolute path, the folder would be
  // discarded.
  const std::filesystem::path file = folder / std::filesystem::path(path).relative_path();
  if (path.find("..") != path.npos || !std::filesystem::is_regular_file(file))
    return HttpServer::Reply("404 Not Found", "no such file");
  const std::string content = engine::ReadFile(file);
  const size_t range = request.find("Range: bytes=");
  if (range == request.npos) return HttpServer::Reply("200 OK", content);
  const size_t from = std::stoul(request.substr(range + 13));
  if (from >= content.size()) return HttpServer::Reply("416 Range Not Satisfiable", "");
  // With 10 bytes of content and from at 4, the header says 4-9/10: the last position is included.
  return HttpServer::Reply(
      "206 Partial Content", content.substr(from),
      engine::Format("Content-Range: bytes {0}-{1}/{2}\r\n", from, content.size() - 1, content.size()));
}
