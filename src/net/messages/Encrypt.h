// The cipher of message bodies, chosen by name for each connection.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <string_view>

#include "net/buffers/Bytes.h"

namespace PomeloNet {

class EncryptInterface {
 public:
  virtual ~EncryptInterface() = default;
  // Both return a buffer of the same length; safe to call from several threads.
  virtual Pomelo::Common::BytesPtr encodeMessage(const Pomelo::Common::BytesPtr& input) const = 0;
  virtual Pomelo::Common::BytesPtr decodeMessage(const Pomelo::Common::BytesPtr& input) const = 0;
};

class NoEncrypt final : public EncryptInterface {
 public:
  Pomelo::Common::BytesPtr encodeMessage(const Pomelo::Common::BytesPtr& input) const override {
    return input;
  }
  Pomelo::Common::BytesPtr decodeMessage(const Pomelo::Common::BytesPtr& input) const override {
    return input;
  }
};

// A variant of RC4: swapping a cell with itself sets it to 0, as on the servers. Every message starts from
// the same state, so encoding and decoding are the same operation.
class Rc4Encrypt final : public EncryptInterface {
 public:
  // An empty key throws std::invalid_argument.
  explicit Rc4Encrypt(std::span<const uint8_t> encryptKeys);

  Pomelo::Common::BytesPtr encodeMessage(const Pomelo::Common::BytesPtr& input) const override;
  Pomelo::Common::BytesPtr decodeMessage(const Pomelo::Common::BytesPtr& input) const override {
    return encodeMessage(input);
  }

 private:
  static constexpr size_t keyBufferSize = 256;
  std::array<uint8_t, keyBufferSize> sandBox_;
};

class Encrypt {
 public:
  // "rc4" encrypts; any other name sends bodies unencrypted.
  Encrypt(std::span<const uint8_t> encryptKeys, std::string_view encryptType);

  Pomelo::Common::BytesPtr encodeMessage(const Pomelo::Common::BytesPtr& input) const {
    return encryptMethod_->encodeMessage(input);
  }
  Pomelo::Common::BytesPtr decodeMessage(const Pomelo::Common::BytesPtr& input) const {
    return encryptMethod_->decodeMessage(input);
  }

 private:
  std::unique_ptr<const EncryptInterface> encryptMethod_;
};

}  // namespace PomeloNet
