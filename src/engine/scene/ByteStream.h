// Writes and reads plain values one after another, low byte first, as packed meshes and curves are stored.
#pragma once

#include <bit>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

static_assert(std::endian::native == std::endian::little);

class ByteWriter {
 public:
  template <class T>
  requires std::is_trivially_copyable_v<T>
  void Write(const T& value) { bytes_.append(reinterpret_cast<const char*>(&value), sizeof(T)); }
  template <class T>
  void Write(const std::vector<T>& list) {
    Write(static_cast<uint32_t>(list.size()));
    if (!list.empty()) bytes_.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(T));
  }
  void Write(const std::string& text) {
    Write(static_cast<uint32_t>(text.size()));
    bytes_ += text;
  }
  std::string Take() { return std::move(bytes_); }

 private:
  std::string bytes_;
};

// Reads what a ByteWriter wrote. Throws when the bytes end too early, before it makes room for a list that
// can't be complete.
class ByteReader {
 public:
  explicit ByteReader(std::string_view bytes) : rest_(bytes) {}
  template <class T>
  requires std::is_trivially_copyable_v<T> T Read() {
    T value;
    std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
    return value;
  }
  template <class T>
  std::vector<T> ReadList() {
    const uint32_t count = Read<uint32_t>();
    if (count > rest_.size() / sizeof(T)) throw std::runtime_error("the data ends too early");
    std::vector<T> list(count);
    if (count > 0) std::memcpy(list.data(), Take(count * sizeof(T)).data(), count * sizeof(T));
    return list;
  }
  std::string ReadText() { return std::string(Take(Read<uint32_t>())); }
  // Reads the number of entries that follow. Throws when it is larger than the number of bytes that are left.
  uint32_t ReadCount() {
    const uint32_t count = Read<uint32_t>();
    if (count > rest_.size()) throw std::runtime_error("the data ends too early");
    return count;
  }
  void End() const {
    if (!rest_.empty()) throw std::runtime_error("the data is too long");
  }

 private:
  std::string_view Take(size_t size) {
    if (size > rest_.size()) throw std::runtime_error("the data ends too early");
    const std::string_view taken = rest_.substr(0, size);
    rest_.remove_prefix(size);
    return taken;
  }
  std::string_view rest_;
};

}  // namespace engine
