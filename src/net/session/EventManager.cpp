/*
 * Keeps the two kinds of callbacks and runs them. A response callback is taken out of its map
 * before it is called, while push handlers stay in a table per route and are called from a
 * snapshot of it. Callbacks may therefore call this class again, as its mutexes are released by
 * then.
 */
#include "net/session/EventManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Log.h"
#include "net/log/TrafficLog.h"

namespace PomeloNet {

class EventManager::HandlerTable {
 public:
  struct Handler {
    uint32_t id;
    NetCallback callback;
  };
  using Handlers = std::vector<Handler>;

  bool Add(uint32_t id, NetCallback callback) {
    const std::lock_guard guard(mutex_);
    if (Find(*handlers_, id) != handlers_->end()) return false;
    auto changed = std::make_shared<Handlers>(*handlers_);
    changed->push_back({id, std::move(callback)});
    handlers_ = std::move(changed);
    return true;
  }
  void Remove(uint32_t id) {
    std::shared_ptr<const Handlers> before;  // the old handlers; destroyed after the mutex is unlocked
    const std::lock_guard guard(mutex_);
    if (Find(*handlers_, id) == handlers_->end()) return;
    auto changed = std::make_shared<Handlers>(*handlers_);
    // This destroys only a copy of the callback; the old list still holds the original until
    // `before` is released.
    changed->erase(Find(*changed, id));
    before = std::exchange(handlers_, std::move(changed));
  }
  // A running event keeps the list it began with: a handler removed meanwhile may still be called
  // once more, and an added one waits for the next event.
  std::shared_ptr<const Handlers> Snapshot() const {
    const std::lock_guard guard(mutex_);
    return handlers_;
  }

 private:
  static Handlers::const_iterator Find(const Handlers& handlers, uint32_t id) {
    return std::find_if(handlers.begin(), handlers.end(), [id](const Handler& h) { return h.id == id; });
  }

  mutable std::mutex mutex_;
  // Each change replaces the whole list by a changed copy, so that calls that are running can go on with the
  // old list.
  std::shared_ptr<const Handlers> handlers_ = std::make_shared<const Handlers>();
};

void EventManager::AddCallBack(uint32_t id, NetCallback callback) {
  if (id == 0 || !callback) return;
  const std::lock_guard guard(callBackLock_);
  if (!callBackMap_.try_emplace(id, std::move(callback)).second)
    throw std::logic_error("A callback waits for request " + std::to_string(id) + " already");
}

void EventManager::RemoveCallBack(uint32_t id) {
  // Declared before the guard, so it is destroyed after the unlock. The destructor of a captured
  // object may call this class again, which would deadlock if the mutex were still locked.
  decltype(callBackMap_)::node_type removed;
  const std::lock_guard guard(callBackLock_);
  removed = callBackMap_.extract(id);
}

void EventManager::InvokeCallBack(uint32_t id, const engine::Json& data) {
  decltype(callBackMap_)::node_type entry;
  {
    const std::lock_guard guard(callBackLock_);
    entry = callBackMap_.extract(id);
  }
  // Extracting under the lock means that only one of two threads with the same id gets the entry.
  // Ids without a callback have no effect.
  if (entry) entry.mapped()(data, id);
}

void EventManager::AddOnEvent(std::string_view eventName, uint32_t callbackID, NetCallback callback) {
  std::shared_ptr<HandlerTable> table;
  {
    const std::lock_guard guard(eventLock_);
    // A table stays after its last handler is removed. After `copyEventMap`, changes to a shared
    // table reach both connections, but a route first added here gets a table in this map alone.
    std::shared_ptr<HandlerTable>& entry = eventMap_[std::string(eventName)];
    if (!entry) entry = std::make_shared<HandlerTable>();
    table = entry;
  }
  if (!table->Add(callbackID, std::move(callback)))
    engine::Log::Error("RegistNetEvent:{0} failed, because it's already registed!", eventName);
}

std::shared_ptr<EventManager::HandlerTable> EventManager::FindTable(std::string_view route) const {
  const std::lock_guard guard(eventLock_);
  const auto found = eventMap_.find(route);
  return found == eventMap_.end() ? nullptr : found->second;
}

void EventManager::RemoveOnEvent(std::string_view eventName, uint32_t callbackID) {
  const auto table = FindTable(eventName);
  if (table) table->Remove(callbackID);
}

void EventManager::InvokeOnEvent(std::string_view route, const engine::Json& msg) {
  const auto table = FindTable(route);
  if (!table) {
    if (RouteFilterForLog(route))
      LogTraffic(engine::LogLevel::Info, "route[{0}] does not have event bounded.", route);
    return;
  }
  const auto handlers = table->Snapshot();
  for (const HandlerTable::Handler& handler : *handlers) {
    // AddOnEvent accepts empty callbacks, and calling an empty std::function would throw.
    if (handler.callback) handler.callback(msg, 0);
  }
}

void EventManager::copyEventMap(EventMap events) {
  const std::lock_guard guard(eventLock_);
  // The swap leaves the old map in the parameter, which is destroyed after the unlock. Tables
  // shared with another connection keep their handlers, even when Dispose passes an empty map.
  eventMap_.swap(events);
}

EventManager::EventMap EventManager::getEventMap() const {
  const std::lock_guard guard(eventLock_);
  return eventMap_;
}

void EventManager::Dispose() {
  copyEventMap({});
  DropCallBacks();
}

void EventManager::DropCallBacks() {
  decltype(callBackMap_) callbacks;
  const std::lock_guard guard(callBackLock_);
  callbacks.swap(callBackMap_);
}

}  // namespace PomeloNet
