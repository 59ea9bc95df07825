// A map whose order is the same on every client: the order of insertion, except that a new key takes the slot
// freed last. Allocates only when it grows.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

namespace Lockstep::Collision {

template <class Key, class Value>
class SlotTable {
 public:
  struct Entry {
    Key key;
    Value value;
  };

  // To iterate, count up to `SlotCount()` and call `At` for each slot: entries may be added and removed
  // meanwhile.
  int32_t SlotCount() const { return static_cast<int32_t>(slots_.size()); }
  // Null for a free slot.
  Entry* At(int32_t slot) { return slots_[slot].entry ? &*slots_[slot].entry : nullptr; }

  int32_t Count() const { return count_; }
  Value* Find(const Key& key) {
    const int32_t slot = SlotOf(key);
    return slot == kNone ? nullptr : &slots_[slot].entry->value;
  }
  bool Contains(const Key& key) const { return SlotOf(key) != kNone; }

  // Returns false and changes nothing if the key exists.
  bool Add(const Key& key, const Value& value) {
    if (Contains(key)) return false;
    int32_t slot = freeHead_;
    if (slot != kNone) {
      freeHead_ = slots_[slot].next;
    } else {
      slot = SlotCount();
      slots_.emplace_back();
      if (slots_.size() > heads_.size()) Rehash();
    }
    int32_t& head = heads_[Bucket(key)];
    slots_[slot] = {Entry{key, value}, head};
    head = slot;
    ++count_;
    return true;
  }

  bool Remove(const Key& key) {
    const int32_t slot = SlotOf(key);
    if (slot == kNone) return false;
    int32_t* link = &heads_[Bucket(key)];
    while (*link != slot) link = &slots_[*link].next;
    *link = slots_[slot].next;
    slots_[slot] = {std::nullopt, freeHead_};
    freeHead_ = slot;
    --count_;
    return true;
  }

  void Clear() {
    slots_.clear();
    heads_.assign(heads_.size(), kNone);
    freeHead_ = kNone;
    count_ = 0;
  }

 private:
  static constexpr int32_t kNone = -1;

  struct Slot {
    std::optional<Entry> entry;
    // The next slot in the bucket, or in the list of free slots.
    int32_t next = kNone;
  };

  size_t Bucket(const Key& key) const {
    // Spreads keys that differ only in high bits, as pairs of ids do.
    const uint64_t mixed = static_cast<uint64_t>(std::hash<Key>()(key)) * 0x9E3779B97F4A7C15u;
    return (mixed >> 32) & (heads_.size() - 1);
  }
  int32_t SlotOf(const Key& key) const {
    int32_t slot = heads_[Bucket(key)];
    while (slot != kNone && !(slots_[slot].entry->key == key)) slot = slots_[slot].next;
    return slot;
  }
  void Rehash() {
    heads_.assign(heads_.size() * 2, kNone);
    for (int32_t slot = 0; slot < SlotCount(); ++slot) {
      if (!slots_[slot].entry) continue;
      int32_t& head = heads_[Bucket(slots_[slot].entry->key)];
      slots_[slot].next = head;
      head = slot;
    }
  }

  std::vector<Slot> slots_;
  // First slot of each bucket; the number of buckets is a power of two.
  std::vector<int32_t> heads_ = std::vector<int32_t>(16, kNone);
  int32_t freeHead_ = kNone;
  int32_t count_ = 0;
};

}  // namespace Lockstep::Collision
