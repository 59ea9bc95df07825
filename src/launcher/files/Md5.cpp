/*
 * Computes MD5 digests with OpenSSL, piece by piece through `Add` and `Finish`, or at once for a
 * text or a file. `Finish` closes the calculation, so it comes last and once per object.
 */
#include "launcher/files/Md5.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <stdexcept>
#include <system_error>
#include <vector>

#include "core/UtilExTools.h"

namespace launcher {
namespace {

void Check(int result) {
  if (result != 1) throw std::runtime_error("MD5 is not available");
}

}  // namespace

// Defined here so that the header doesn't need OpenSSL. For the same reason the destructor is
// defined in this file, where `State` is complete.
struct Md5::State {
  std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context{EVP_MD_CTX_new(), EVP_MD_CTX_free};
};

Md5::Md5() : state_(std::make_unique<State>()) {
  Check(EVP_DigestInit_ex(state_->context.get(), EVP_md5(), nullptr));
}

Md5::~Md5() = default;

void Md5::Add(std::string_view bytes) {
  Check(EVP_DigestUpdate(state_->context.get(), bytes.data(), bytes.size()));
}

std::string Md5::Finish() {
  // 16 bytes give the 32 digits of the result.
  std::array<uint8_t, 16> digest{};
  Check(EVP_DigestFinal_ex(state_->context.get(), digest.data(), nullptr));
  return UtilEx::toHexString(digest);
}

std::string Md5::Of(std::string_view bytes) {
  Md5 md5;
  md5.Add(bytes);
  return md5.Finish();
}

std::string Md5::OfFile(const std::filesystem::path& path, const engine::StopToken& stop) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  // Uses `errno`, so it must be called directly after the failed system call.
  const auto fail = [&] {
    throw std::system_error(errno, std::generic_category(), "Could not read " + path.string());
  };
  if (file < 0) fail();
  // Created after the check above, so a negative descriptor is never closed.
  const std::unique_ptr<const int, void (*)(const int*)> closer(&file, [](const int* f) { close(*f); });
  Md5 md5;
  std::vector<char> buffer(size_t{256} << 10);
  while (true) {
    if (stop.IsStopRequested()) throw std::runtime_error("stopped");
    const ssize_t size = read(file, buffer.data(), buffer.size());
    // A signal interrupted the read before any data arrived; try again.
    if (size < 0 && errno == EINTR) continue;
    if (size < 0) fail();
    if (size == 0) return md5.Finish();
    md5.Add({buffer.data(), static_cast<size_t>(size)});
  }
}

}  // namespace launcher
