#include "net/messages/Encrypt.h"

#include <numeric>
#include <stdexcept>

#include "engine/base/Log.h"
#include "net/buffers/MemoryPool.h"

namespace PomeloNet {

namespace {

// Swaps two cells as the servers do: swapping a cell with itself sets it to 0. std::swap wouldn't.
void Swap(uint8_t& a, uint8_t& b) {
  a ^= b;
  b ^= a;
  a ^= b;
}

}  // namespace

Rc4Encrypt::Rc4Encrypt(std::span<const uint8_t> encryptKeys) {
  if (encryptKeys.empty()) throw std::invalid_argument("The cipher needs a key");
  std::iota(sandBox_.begin(), sandBox_.end(), uint8_t{0});
  uint8_t j = 0;
  for (size_t i = 0; i < sandBox_.size(); ++i) {
    j = static_cast<uint8_t>(j + sandBox_[i] + encryptKeys[i % encryptKeys.size()]);
    Swap(sandBox_[i], sandBox_[j]);
  }
}

Pomelo::Common::BytesPtr Rc4Encrypt::encodeMessage(const Pomelo::Common::BytesPtr& input) const {
  auto state = sandBox_;
  const Pomelo::Common::BytesPtr output = Pomelo::Common::MemoryPool::Instance->Alloc(input->Length());
  const std::span<const uint8_t> from = input->Used();
  const std::span<uint8_t> to = output->Used();
  uint8_t i = 0;
  uint8_t j = 0;
  for (size_t k = 0; k < from.size(); ++k) {
    ++i;
    j = static_cast<uint8_t>(j + state[i]);
    Swap(state[i], state[j]);
    to[k] = from[k] ^ state[static_cast<uint8_t>(state[i] + state[j])];
  }
  return output;
}

Encrypt::Encrypt(std::span<const uint8_t> encryptKeys, std::string_view encryptType) {
  if (encryptType == "rc4") {
    encryptMethod_ = std::make_unique<Rc4Encrypt>(encryptKeys);
  } else {
    engine::Log::Info("[Pomelo] encryption is disabled");
    encryptMethod_ = std::make_unique<NoEncrypt>();
  }
}

}  // namespace PomeloNet
