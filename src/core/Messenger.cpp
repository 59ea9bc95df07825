/*
 * Keeps a table from event names to listener lists and runs the broadcasts. Add, Remove and the
 * pruning in Find copy a list, change the copy and then put it into the table, so a broadcast
 * holding the old list goes on undisturbed. A stored list has at least one listener, because an
 * event that loses its last one is erased; this is why front() is used without a check. The first
 * listener's argument count holds for the whole event.
 */
#include "core/Messenger.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/Log.h"

namespace core {
namespace {

// Names used in error messages: "Callback", "Callback`1" to "Callback`4".
std::string TypeName(size_t count) {
  return count == 0 ? "Callback" : engine::Format("Callback`{0}", count);
}

}  // namespace

struct Messenger::Table {
  // With is_transparent here and equal_to<> in the map, find accepts a string_view without
  // building a std::string for each broadcast.
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  std::unordered_map<std::string, Event, Hash, std::equal_to<>> events;
  std::vector<std::string> permanent;
};

Messenger::Table& Messenger::GetTable() {
  // Never destroyed: static objects still remove their listeners while the process ends.
  static auto* const table = new Table;
  return *table;
}

// Doesn't prune, so the list may still hold listeners whose receivers are gone; Call copes with
// them. The pointer leads into the table and ends with the entry.
const Messenger::Event* Messenger::LookUp(std::string_view eventType) {
  const auto& events = GetTable().events;
  const auto found = events.find(eventType);
  return found == events.end() ? nullptr : &found->second;
}

// Each pass that drops listeners starts again with a new search, as destructors run at its end may
// have changed the table. With one dead and one live listener, the first pass stores the live one
// alone and the second returns the event.
const Messenger::Event* Messenger::Find(std::string_view eventType) {
  const auto gone = [](const auto& listener) { return !listener->Alive(); };
  while (true) {
    auto& events = GetTable().events;
    const auto found = events.find(eventType);
    if (found == events.end()) return nullptr;
    if (std::ranges::none_of(*found->second.chain, gone)) return &found->second;
    // Released at the end of the function: destroying its listeners may change the table again.
    const std::shared_ptr<const Listeners> before = found->second.chain;
    auto rest = std::make_shared<Listeners>(*before);
    std::erase_if(*rest, gone);
    if (rest->empty()) {
      events.erase(found);
    } else {
      found->second.chain = std::move(rest);
    }
  }
}

bool Messenger::Has(std::string_view eventType, const Listener& listener) {
  const Event* event = Find(eventType);
  return event &&
         std::ranges::any_of(*event->chain, [&](const auto& entry) { return entry->Same(listener); });
}

void Messenger::Add(std::string_view eventType, std::shared_ptr<const Listener> listener) {
  const Event* event = Find(eventType);
  // Only the counts are compared here; parameter types matter when a listener reads its arguments.
  if (event && event->chain->front()->count != listener->count) {
    throw ListenerException(
        engine::Format("Attempting to add listener with inconsistent signature for event type {0}. Current "
                       "listeners have type "
                       "{1} and listener being added has type {2}",
                       eventType, TypeName(event->chain->front()->count), TypeName(listener->count)));
  }
  auto chain = event ? std::make_shared<Listeners>(*event->chain) : std::make_shared<Listeners>();
  // Duplicates are accepted: a listener added twice is called twice and must be removed twice.
  chain->push_back(std::move(listener));
  GetTable().events.insert_or_assign(std::string(eventType), Event{std::move(chain)});
}

void Messenger::Remove(std::string_view eventType, const Listener& listener) {
  const Event* event = Find(eventType);
  if (!event) {
    engine::Log::Error(
        "Attempting to remove listener for type \"{0}\" but Messenger doesn't know about this event type.",
        eventType);
    return;
  }
  if (event->chain->front()->count != listener.count) {
    throw ListenerException(
        engine::Format("Attempting to remove listener with inconsistent signature for event type {0}. "
                       "Current listeners have "
                       "type {1} and listener being removed has type {2}",
                       eventType, TypeName(event->chain->front()->count), TypeName(listener.count)));
  }
  const auto last = std::find_if(event->chain->rbegin(), event->chain->rend(),
                                 [&](const auto& entry) { return entry->Same(listener); });
  if (last == event->chain->rend()) {
    // Removing an unknown listener without arguments is no error.
    if (listener.count > 0) engine::Log::Error("Listener not reigstered:{0}", eventType);
    return;
  }
  auto chain = std::make_shared<Listeners>(*event->chain);
  // Turns the reverse iterator into a forward index. With three listeners and a match at index 1,
  // rend - last is 2, and minus 1 gives 1.
  chain->erase(chain->begin() + (event->chain->rend() - last - 1));
  const auto entry = GetTable().events.find(eventType);
  if (chain->empty()) {
    GetTable().events.erase(entry);
  } else {
    entry->second.chain = std::move(chain);
  }
}

void Messenger::Call(std::string_view eventType, const Event& event, std::span<const engine::Value> arguments,
                     bool fromScript) {
  // Holds the list during the calls. A listener may remove itself or the whole event, after which
  // `event` may no longer be used.
  const std::shared_ptr<const Listeners> chain = event.chain;
  if (chain->front()->count != arguments.size()) {
    // A wrong number of arguments is no error if the receivers of all listeners were destroyed.
    if (!Find(eventType)) return;
    const BroadcastException error(engine::Format(
        "Broadcasting message \"{0}\" but listeners have a different signature than the broadcaster.",
        eventType));
    if (!onError) throw error;
    return onError(eventType, error);
  }
  bool gone = false;
  for (const auto& listener : *chain) {
    try {
      // The operator |= doesn't short-circuit, so listeners after a dead one are still called.
      gone |= !listener->Call(arguments, fromScript);
    } catch (const std::exception& error) {
      if (!onError) throw;
      onError(eventType, error);
    }
  }
  // Prunes only after the loop. If an exception leaves the loop, the dead listeners stay until the
  // next Find for this event.
  if (gone) Find(eventType);
}

void Messenger::BroadcastFromScript(std::string_view eventType, std::span<const engine::Value> arguments) {
  if (const Event* event = LookUp(eventType)) Call(eventType, *event, arguments, true);
}

// Marks the name, not the entry, so it also works before the event has listeners.
void Messenger::MarkAsPermanent(std::string_view eventType) {
  GetTable().permanent.emplace_back(eventType);
}

void Messenger::Cleanup() {
  const auto& permanent = GetTable().permanent;
  // Destroyed after the loop, as the listeners' destructors may remove others.
  std::vector<Event> ended;
  std::erase_if(GetTable().events, [&](auto& entry) {
    if (std::find(permanent.begin(), permanent.end(), entry.first) != permanent.end()) return false;
    ended.push_back(entry.second);
    return true;
  });
}

void Messenger::PrintEventTable() {
  engine::Log::Info("\t\t\t=== MESSENGER PrintEventTable ===");
  std::vector<std::pair<std::string, size_t>> rows;
  // Copied into rows because the hash map has no useful order to print.
  for (const auto& [name, event] : GetTable().events) rows.emplace_back(name, event.chain->front()->count);
  std::sort(rows.begin(), rows.end());
  for (const auto& [name, count] : rows) engine::Log::Info("\t\t\t{0}\t\t{1}", name, TypeName(count));
  engine::Log::Info("\n");
}

}  // namespace core
