/*
 * Assembles a document on the stack `open_`, where a container is filled before `Close` puts it
 * into its parent. Within a shared list, an element that is too deep or exceeds the list's share
 * is dropped alone: the stack is cut back to the list, and `skipped_` counts the containers to
 * ignore until the element ends. Outside such lists, or when the total runs out, the document is
 * refused.
 */
#include "engine/base/JsonBuilder.h"

#include <algorithm>

namespace engine {
namespace {

// Deepest nesting inside an element of a JsonSharedList. It is counted from the element, so that containers
// around the list don't matter.
constexpr size_t kMaxElementDepth = 128;

}  // namespace

JsonBuilder::JsonBuilder(const JsonLimits& limits) : limits_(limits) {
  constexpr size_t kUsualDepth = 12;
  open_.reserve(kUsualDepth);
  lists_.reserve(limits.lists.size());
}

bool JsonBuilder::Add(Json&& scalar) {
  if (skipped_ > 0) return true;
  if (Count()) Put(std::move(scalar));
  return !refusal_;
}

bool JsonBuilder::Open(Json&& container) {
  const size_t deepest = lists_.empty() ? limits_.depth : lists_.back().depth + kMaxElementDepth;
  if (skipped_ == 0 && open_.size() >= deepest) Refuse("The document is nested too deeply.");
  if (skipped_ > 0 || refusal_ || !Count()) {
    // This container's `Close` will still come, so it is counted on top of those that `LeaveOut`
    // has counted.
    ++skipped_;
    return !refusal_;
  }
  const bool isShared = container.IsArray() && !open_.empty() && lists_.size() < limits_.lists.size() &&
                        limits_.lists[lists_.size()].name == open_.back().key;
  open_.push_back({std::move(container), {}});
  // The list itself is already counted: with `count_` at 5 and a share of 10, its elements may
  // fill up to 15.
  if (isShared) lists_.push_back({open_.size(), count_ + limits_.lists[lists_.size()].values, count_});
  return true;
}

bool JsonBuilder::Close() {
  if (skipped_ > 0) {
    --skipped_;
    return true;
  }
  Json done = std::move(open_.back().container);
  DropTo(open_.size() - 1);
  Put(std::move(done));
  return true;
}

void JsonBuilder::SetKey(std::string_view key) {
  if (skipped_ == 0) open_.back().key = key;
}

void JsonBuilder::DropTo(size_t depth) {
  // Skipped containers are the innermost, so they go first: with 3 open, 2 skipped and `depth` 4,
  // one skipped container goes and all 3 stay.
  skipped_ -= std::min(skipped_, GetDepth() - depth);
  open_.resize(std::min(open_.size(), depth));
  while (!lists_.empty() && lists_.back().depth > depth) lists_.pop_back();
}

bool JsonBuilder::Refuse(const char* reason) {
  if (skipped_ > 0) return true;
  BeginElement();
  if (!lists_.empty()) return LeaveOut(lists_.size() - 1);
  refusal_ = reason;
  return false;
}

void JsonBuilder::BeginElement() {
  if (!lists_.empty() && lists_.back().depth == open_.size()) lists_.back().element = count_;
}

// Counts the next value; false when it must not be added.
bool JsonBuilder::Count() {
  BeginElement();
  if (count_ == limits_.values) {
    refusal_ = "The document holds too many values.";
    return false;
  }
  for (size_t i = 0; i < lists_.size(); ++i) {
    if (count_ >= lists_[i].end) return !LeaveOut(i);
  }
  ++count_;
  return true;
}

// Leaves out the element of `list` that is being read. Always returns true, as the document can be read on.
bool JsonBuilder::LeaveOut(size_t list) {
  lists_.resize(list + 1);
  const List& shared = lists_.back();
  skipped_ = open_.size() - shared.depth;
  open_.resize(shared.depth);
  // Gives back what the dropped element had used; the null in its place costs one. An element that
  // began at the limit gets no null.
  count_ = shared.element;
  if (count_ < shared.end) {
    ++count_;
    Put({});
  }
  return true;
}

void JsonBuilder::Put(Json&& value) {
  if (open_.empty()) {
    root_ = std::move(value);
  } else if (Level& level = open_.back(); level.container.IsArray()) {
    level.container.Elements().Add(std::move(value));
  } else {
    level.container.Members().Set(level.key, std::move(value));
  }
}

}  // namespace engine
