// Texts and tables that scripts store here for this program and for other scripts.
#pragma once

#include "engine/TypeBuilder.h"

namespace battle {

class GuideBoardDataManager {
 public:
  static void Describe(engine::TypeBuilder<GuideBoardDataManager>& type);
  static void Init(const engine::ScriptTable& lt);
  // Empty for an unknown board.
  static std::string GetGuideBoardText(const std::string& id);
};

class UIDataManager {
 public:
  static void Describe(engine::TypeBuilder<UIDataManager>& type);
  using TextCallback = engine::Delegate<void(std::string text)>;
  using GetTextDelegate = engine::Delegate<void(std::string textID, TextCallback callback)>;
  static inline GetTextDelegate getNPCText;
  // The scripts pass the text to `callback` at once or later. Without `getNPCText` the text is empty.
  static void GetNPCText(const std::string& textID, const TextCallback& callback);
  static void OnNPCTextCallback(const TextCallback& callback, const std::string& text);
};

class DataManager {
 public:
  static void Describe(engine::TypeBuilder<DataManager>& type);
  // An empty key stores nothing and finds nothing.
  static void SetRecord(const std::string& key, const engine::ScriptTable& obj);
  static engine::ScriptTable GetRecord(const std::string& key);
  static void SetRecordArray(const std::string& key, const engine::ScriptTable& array);
  static engine::ScriptTable GetRecordArray(const std::string& key);
  // Removes the record and the record array with that key.
  static void RemoveRecord(const std::string& key);
  static void ClearAll();
};

}  // namespace battle
