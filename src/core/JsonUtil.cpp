/*
 * Reads and writes the fields of a record through its type description, with a context that gives
 * references to engine objects no meaning.
 */
#include "core/JsonUtil.h"

namespace Lockstep::Util::JsonUtil {
namespace {

// References to engine objects are errors, as these records are read without other objects.
struct NoReferences final : engine::LoadContext, engine::SaveContext {
  // Only loading fails on a reference; saving one writes the default Json value that `Name`
  // returns.
  void Link(engine::RefBase&, const engine::Json&, const engine::Type& wanted) override {
    throw engine::JsonError("A record cannot refer to a " + wanted.GetName());
  }
  engine::Json Name(const engine::RefBase&, const engine::Type&) override { return {}; }
};

}  // namespace

void Read(void* object, const engine::Type& type, std::string_view txt) {
  NoReferences context;
  engine::ReadFields(object, type, engine::Json::Parse(txt), context);
}

std::string Write(const void* object, const engine::Type& type) {
  NoReferences context;
  return engine::WriteFields(object, type, context).Write(true);
}

std::string ConvertJsonString(std::string_view str) {
  // Text of nothing but whitespace is returned as it is and never reaches the parser.
  if (str.find_first_not_of(" \t\r\n") == str.npos) return std::string(str);
  return engine::Json::Parse(str).Write(true);
}

}  // namespace Lockstep::Util::JsonUtil
