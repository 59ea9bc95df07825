#include "engine/Content.h"

#include "engine/base/Log.h"

namespace engine {

template <class F>
auto Content::Load(std::string_view name, ContentKind kind, F&& use) -> decltype(use(std::string_view())) {
  const std::optional<std::string> text = source_.Read(name, kind);
  if (!text) {
    Log::Error("There is no content \"{0}\"", name);
    return nullptr;
  }
  try {
    return use(*text);
  } catch (const FileError& error) {
    Log::Error("{0}", error.what());
    return nullptr;
  }
}

SceneObject* Content::FindTemplate(std::string_view name) {
  return Find<SceneObject>(name);
}

Object* Content::Find(std::string_view name, const Type& wanted) {
  const ContentKind kind = wanted.Is(TypeOf<TextAsset>()) ? ContentKind::Text
                           : wanted.Is(TypeOf<SceneObject>()) || wanted.Is(TypeOf<Component>())
                               ? ContentKind::Template
                               : ContentKind::Record;
  const Key key(kind, name);
  const auto known = loaded_.find(key);
  Object* found = known == loaded_.end() ? nullptr : known->second.Get();
  if (!found) {
    const auto keep = [&](Object& asset) { loaded_[key] = &asset; };
    found = Load(name, kind, [&](std::string_view text) -> Object* {
      if (kind == ContentKind::Template) return &ReadTemplate(text, name, *this, keep);
      std::unique_ptr<Object> asset;
      if (kind == ContentKind::Record) {
        asset = ReadRecord(text, name, *this, keep);
      } else {
        asset = std::make_unique<TextAsset>(std::string(name), std::string(text));
        keep(*asset);
      }
      return own_.emplace_back(std::move(asset)).get();
    });
  }
  if (!found || found->GetType().Is(wanted)) return found;
  const auto* object = dynamic_cast<const SceneObject*>(found);
  return object ? object->GetComponent(wanted) : nullptr;
}

std::string Content::NameOf(const Object& asset) const {
  for (const auto& [key, object] : loaded_) {
    if (object == &asset) return key.second;
  }
  return {};
}

Scene* Content::LoadScene(std::string_view name) {
  return Load(name, ContentKind::Scene,
              [&](std::string_view text) { return &ReadScene(std::string(name), text, name, *this); });
}

}  // namespace engine
