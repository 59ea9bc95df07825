// Unused: the program finds types with engine::Type.
// Searches the program's registered types.
#pragma once

#include "engine/Object.h"
#include "engine/Type.h"

namespace core {

class ReflectionUtility {
 public:
  // In the order of registration.
  static std::span<const engine::Type* const> GetTypes() { return engine::Registry::All(); }
  // All derived types that can be instantiated.
  static std::vector<const engine::Type*> GetSubTypes(const engine::Type& baseType) {
    std::vector<const engine::Type*> found;
    for (const engine::Type* type : GetInterfaces(baseType)) {
      if (type != &baseType && type->CanCreate()) found.push_back(type);
    }
    return found;
  }
  // The type itself and all types derived from it.
  static std::vector<const engine::Type*> GetInterfaces(const engine::Type& iType) {
    std::vector<const engine::Type*> found;
    for (const engine::Type* type : GetTypes()) {
      if (type->Is(iType)) found.push_back(type);
    }
    return found;
  }
  // The stored fields whose type is `fieldType` or derived from it.
  static std::vector<const engine::Field*> GetFieldsOfType(const engine::Type& classType,
                                                           const engine::Type& fieldType) {
    std::vector<const engine::Field*> found;
    for (const engine::Field& field : classType.GetAllFields()) {
      if (field.type->Is(fieldType)) found.push_back(&field);
    }
    return found;
  }
};

}  // namespace core
