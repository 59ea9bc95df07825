// Builds a JSON document from the events of a parser or decoder, within limits: a document from outside may
// need far more memory than it has bytes.
#pragma once

#include <span>

#include "engine/base/Json.h"

namespace engine {

// A list whose elements come from different senders. An element that can't be read or exceeds a limit reads
// as null, so that the other elements are kept.
struct JsonSharedList {
  std::string_view name;
  size_t values;  // largest number of values in all elements together; later elements are left out
};

struct JsonLimits {
  size_t values = SIZE_MAX;  // largest number of values, as each takes at least a hundred bytes of memory
  size_t depth = 256;        // deepest nesting of containers
  // A number that no double can hold reads as null if this is set. Otherwise the document is refused.
  bool dropsHugeNumbers = false;
  // Lists whose elements come from different senders. Each lies inside an element of the list before it.
  std::span<const JsonSharedList> lists = {};
};

// Like Json::Parse, within `limits`.
Json ParseJson(std::string_view text, const JsonLimits& limits);

class JsonBuilder {
 public:
  explicit JsonBuilder(const JsonLimits& limits);

  // `Add`, `Open` and `Close` return false when the whole document is refused. Call nothing more then.
  bool Add(Json&& scalar);
  bool Open(Json&& container);
  bool Close();
  // Sets the key of the next value.
  void SetKey(std::string_view key);
  // Called in place of `Add` for a value that can't be read.
  bool Refuse(const char* reason);

  // Number of open containers.
  size_t GetDepth() const { return open_.size() + skipped_; }
  // Drops the innermost open containers, with their content, until `depth` are left.
  void DropTo(size_t depth);
  // The innermost open container.
  const Json& GetOpen() const { return open_.back().container; }

  Json TakeResult() { return std::move(root_); }
  const char* GetRefusal() const { return refusal_; }

 private:
  struct Level {
    Json container;
    std::string key;
  };
  struct List {
    size_t depth = 0;    // nesting depth of the list's elements
    size_t end = 0;      // value of `count_` at which the list's limit is reached
    size_t element = 0;  // value of `count_` when the newest element began
  };
  bool Count();
  void BeginElement();
  bool LeaveOut(size_t list);
  void Put(Json&& value);

  const JsonLimits limits_;
  Json root_;
  std::vector<Level> open_;
  std::vector<List> lists_;
  size_t count_ = 0;
  size_t skipped_ = 0;  // number of open containers inside an element that is left out
  const char* refusal_ = nullptr;
};

}  // namespace engine
