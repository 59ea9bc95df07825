/*
 * Serves one connection at a time on its own thread: it accepts, reads the request, passes it to
 * the answer function and writes what that returns. For https, a fresh key and certificate are
 * written to the test folder first, and each connection makes a handshake before the same
 * conversation. The destructor wakes the thread with a connection of its own.
 */
#include "tests/support/HttpServer.h"

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>

namespace {

namespace ssl = boost::asio::ssl;
using boost::asio::ip::tcp;

// The file is closed on return, which flushes it, so it can be loaded right afterwards.
void WritePem(const std::string& path, const std::function<void(FILE*)>& write) {
  const std::unique_ptr<FILE, int (*)(FILE*)> file(fopen(path.c_str(), "w"), fclose);
  write(file.get());
}

// Makes a self-signed certificate for 127.0.0.1, which is valid for an hour.
void MakeCertificate(const std::string& certificateFile, const std::string& keyFile) {
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
  const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
  X509* const made = certificate.get();
  X509_set_version(made, X509_VERSION_3);
  // Begins a minute ago, so that a slightly slower clock accepts it too.
  X509_gmtime_adj(X509_getm_notBefore(made), -60);
  X509_gmtime_adj(X509_getm_notAfter(made), 3600);
  X509_set_pubkey(made, key.get());
  X509_NAME* const name = X509_get_subject_name(made);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1,
                             0);
  X509_set_issuer_name(made, name);
  // Clients check an IP address against this extension and not against the common name.
  X509_EXTENSION* const address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
  X509_add_ext(made, address, -1);
  // `X509_add_ext` has added a copy, so this one is still ours to free.
  X509_EXTENSION_free(address);
  // The signature covers all that was set above, so it must come last.
  X509_sign(made, key.get(), EVP_sha256());
  WritePem(certificateFile, [&](FILE* file) { PEM_write_X509(file, made); });
  WritePem(keyFile,
           [&](FILE* file) { PEM_write_PrivateKey(file, key.get(), nullptr, nullptr, 0, nullptr, nullptr); });
}

}  // namespace

struct HttpServer::Encryption {
  ssl::context context{ssl::context::tls_server};

  Encryption(const std::string& certificateFile, const std::string& keyFile) {
    MakeCertificate(certificateFile, keyFile);
    context.use_certificate_file(certificateFile, ssl::context::pem);
    context.use_private_key_file(keyFile, ssl::context::pem);
  }
};

HttpServer::HttpServer(Answer answer, Scheme scheme) : answer_(std::move(answer)) {
  if (scheme == Scheme::Https) {
    encryption_ = std::make_unique<Encryption>(CertificateFile(), folder_.path / "key.pem");
  }
  // `Serve` reads `encryption_`, so the thread starts after it is set. The acceptor is already
  // listening, and early clients wait in its queue.
  thread_ = std::thread([this] { Serve(); });
}

HttpServer::~HttpServer() {
  // Must be set before the connection below, which ends the blocking `accept` so that `Serve` sees
  // it.
  stop_ = true;
  boost::system::error_code ignored;
  tcp::socket waker(context_);
  waker.connect(acceptor_.local_endpoint(), ignored);
  thread_.join();
}

std::string HttpServer::Url(const std::string& path) const {
  return (encryption_ ? "https" : "http") +
         ("://127.0.0.1:" + std::to_string(acceptor_.local_endpoint().port())) + path;
}

// `headers` is inserted as it is, so each header in it must end with "\r\n".
std::string HttpServer::Reply(const std::string& status, const std::string& body,
                              const std::string& headers) {
  return "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + headers +
         "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

// "GET /a?b=1 HTTP/1.1" has spaces at 3 and 10, which gives "/a?b=1": the query is included.
std::string HttpServer::Path(const std::string& request) {
  const size_t start = request.find(' ') + 1;
  return request.substr(start, request.find(' ', start) - start);
}

void HttpServer::Serve() {
  while (true) {
    tcp::socket client = acceptor_.accept();
    if (stop_) return;
    if (!encryption_) {
      Converse(client);
      continue;
    }
    boost::system::error_code end;
    ssl::stream<tcp::socket> stream(std::move(client), encryption_->context);
    stream.handshake(ssl::stream_base::server, end);
    // A client that rejects the certificate ends here, without a call of `answer_`.
    if (end) continue;
    Converse(stream);
    stream.shutdown(end);
  }
}

template <class Stream>
void HttpServer::Converse(Stream& client) {
  boost::system::error_code ignored;
  std::string request;
  const size_t head =
      boost::asio::read_until(client, boost::asio::dynamic_buffer(request), "\r\n\r\n", ignored);
  if (head == 0) return;  // the client has gone
  if (const size_t length = request.find("Content-Length: "); length != std::string::npos) {
    // `head` counts up to the blank line, but part of the body may have been read too. With a head
    // of 100, a length of 20 and 105 bytes read, 15 are still to come.
    const size_t total = head + std::stoul(request.substr(length + 16));
    if (request.size() < total) {
      boost::asio::read(client, boost::asio::dynamic_buffer(request, total),
                        boost::asio::transfer_exactly(total - request.size()), ignored);
    }
  }
  boost::asio::write(client, boost::asio::buffer(answer_(request)), ignored);
}
