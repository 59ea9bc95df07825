/*
 * Stores values with an optional expiry, which is checked on reading: an expired item is hidden by
 * `Find` but stays in the map until it is overwritten or deleted.
 */
#include "lockstep/states/BlackboardMemory.h"

namespace battle {

void BlackboardMemory::SetValue(int32_t key, engine::Value value, float expiredTime) {
  BlackboardItem& item = mItems_[key];
  item.m_Value = std::move(value);
  // A time of 0 expires at once.
  item.m_ExpiredTime = expiredTime < 0 ? std::nullopt : std::optional<Expiry>(Expiry(expiredTime));
}

const engine::Value* BlackboardMemory::Find(int32_t key) const {
  const auto found = mItems_.find(key);
  if (found == mItems_.end()) return nullptr;
  const BlackboardItem& item = found->second;
  return item.m_ExpiredTime && item.m_ExpiredTime->IsReached() ? nullptr : &item.m_Value;
}

}  // namespace battle
