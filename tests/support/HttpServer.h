// A web server for tests, on its own thread. It gives one answer to each connection.
#pragma once

#include <atomic>
#include <boost/asio/ip/tcp.hpp>
#include <functional>
#include <memory>
#include <string>
#include <thread>

#include "tests/support/TestFolder.h"

class HttpServer {
 public:
  // Gets the whole request and gives the whole response.
  using Answer = std::function<std::string(const std::string& request)>;
  enum class Scheme { Http, Https };

  explicit HttpServer(Answer answer, Scheme scheme = Scheme::Http);
  ~HttpServer();

  std::string Url(const std::string& path) const;
  // For https: what a client must trust.
  std::string CertificateFile() const { return folder_.path / "certificate.pem"; }

  static std::string Reply(const std::string& status, const std::string& body,
                           const std::string& headers = "");
  // The path that a request asks for.
  static std::string Path(const std::string& request);

 private:
  struct Encryption;
  void Serve();
  template <class Stream>
  void Converse(Stream& client);

  const Answer answer_;
  TestFolder folder_;
  std::unique_ptr<Encryption> encryption_;
  boost::asio::io_context context_;
  boost::asio::ip::tcp::acceptor acceptor_{context_, {boost::asio::ip::make_address("127.0.0.1"), 0}};
  std::atomic<bool> stop_ = false;
  std::thread thread_;
};
