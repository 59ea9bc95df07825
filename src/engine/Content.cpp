/*
 * Loads assets by name, keeps them for later requests and unloads those no longer used. `Find` and
 * `LoadScene` read through `Load`, which logs missing content or a `FileError` and returns null.
 * `loaded_` holds only handles: records and texts belong to `own_`, while templates are scene
 * objects that the world destroys. `UnloadUnused` lets `Uses` work out from handle counts which
 * assets can go.
 */
#include "engine/Content.h"

#include "engine/Unowned.h"
#include "engine/base/Log.h"

namespace engine {

// `use` must return a pointer, as failures return null. The text lives only until `use` returns. A
// `FileError` thrown inside `use` is caught here as well; other exceptions pass through.
template <class F>
auto Content::Load(std::string_view name, ContentKind kind, F&& use) -> decltype(use(std::string_view())) {
  try {
    const std::optional<std::string> text = source_.Read(name, kind);
    if (text) return use(*text);
    Log::Error("There is no content \"{0}\"", name);
    return nullptr;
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
  // The handle is null if the asset has ended since, and then it is loaded again.
  Object* found = known == loaded_.end() ? nullptr : known->second.Get();
  if (!found) {
    // The readers receive this call, so they can register an asset before it is complete, and a
    // reference back to it then finds it instead of loading it again.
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
  // A template can be asked for by the type of a component; the result is then that component of
  // its root object. Other assets of the wrong type give null.
  const auto* object = dynamic_cast<const SceneObject*>(found);
  return object ? object->GetComponent(wanted) : nullptr;
}

Scene* Content::LoadScene(std::string_view name) {
  return Load(name, ContentKind::Scene,
              [&](std::string_view text) { return &ReadScene(std::string(name), text, name, *this); });
}

namespace {

// Finds the loaded assets that are unused: nothing outside the loaded assets refers to them, directly or
// through other assets.
class Uses {
 public:
  explicit Uses(std::vector<Object*> assets) : assets_(std::move(assets)), leadsTo_(assets_.size()) {
    // Two passes, as `Follow` skips references to parts that `Note` hasn't recorded yet. In a
    // single pass those handles would pass for uses from outside.
    for (at_ = 0; at_ < assets_.size(); ++at_) ForEachPart(*assets_[at_], [&](Object& part) { Note(part); });
    for (at_ = 0; at_ < assets_.size(); ++at_)
      ForEachPart(*assets_[at_], [&](Object& part) { Follow(part); });
  }

  std::vector<Object*> FindUnused() {
    std::vector<size_t> used;
    for (const auto& [anchor, part] : parts_) {
      if (part.handles > 0) used.push_back(part.asset);
    }
    std::vector<Object*> unused = assets_;
    while (!used.empty()) {
      const size_t asset = used.back();
      used.pop_back();
      // An asset that is already null here has been handled, which also ends cycles. If A is held
      // from outside and refers to B, while C and D refer only to each other, then C and D remain
      // as unused.
      if (!std::exchange(unused[asset], nullptr)) continue;
      used.insert(used.end(), leadsTo_[asset].begin(), leadsTo_[asset].end());
    }
    std::erase(unused, nullptr);
    return unused;
  }

 private:
  struct Part {
    size_t asset;
    int64_t handles;  // number of handles held outside the loaded assets
  };

  template <class F>
  static void ForEachPart(Object& asset, F&& call) {
    call(asset);
    const auto* object = dynamic_cast<SceneObject*>(&asset);
    if (!object) return;
    // Components and child objects count as parts, so a handle to one of them keeps the whole
    // asset.
    for (Component* component : object->GetComponents()) call(*component);
    for (const Transform* child : object->GetTransform().GetChildren())
      ForEachPart(child->GetSceneObject(), call);
  }

  void Note(Object& part) {
    const RefBase handle(&part);
    // Handles that don't count as a use: `handle` here and the object's own; for a whole asset also the one
    // in `loaded_`.
    const int64_t known = &part == assets_[at_] ? 3 : 2;
    // For a whole asset with a count of 5 this leaves 2. If one of them is a field of a loaded
    // asset, `Follow` lowers it to 1, and the asset still counts as held from outside.
    parts_[handle.Identity()] = {at_, handle.Identity()->handleCount - known};
  }

  void Follow(Object& part) {
    VisitReferences(
        part.GetStart(), part.GetType(),
        [](RefBase& reference, void* self) { static_cast<Uses*>(self)->Follow(reference); }, this);
  }
  void Follow(const RefBase& reference) {
    const auto part = parts_.find(reference.Identity());
    if (part == parts_.end()) return;
    // References between parts of the same asset are taken off too, so an asset doesn't keep
    // itself in use.
    --part->second.handles;
    leadsTo_[at_].push_back(part->second.asset);
  }

  std::vector<Object*> assets_;
  std::vector<std::vector<size_t>> leadsTo_;
  std::unordered_map<const Anchor*, Part> parts_;
  size_t at_ = 0;
};

}  // namespace

void Content::UnloadUnused() {
  // Objects without handles end first: their references would keep content in use.
  EndUnheld();
  // Entries of ended assets must go first, as `Uses` accesses each object in the list.
  std::erase_if(loaded_, [](const auto& entry) { return !entry.second; });
  // Plain pointers, as handles would raise the counts that `Uses` compares. `loaded_` must keep
  // its own handles until then, because `Note` subtracts them.
  std::vector<Object*> assets;
  for (const auto& [key, asset] : loaded_) assets.push_back(asset.Get());
  for (Object* const asset : Uses(std::move(assets)).FindUnused()) {
    if (dynamic_cast<SceneObject*>(asset)) {
      Service<World>().Destroy(*asset);
    } else {
      std::erase_if(own_, [&](const auto& own) { return own.get() == asset; });
    }
  }
  std::erase_if(loaded_, [](const auto& entry) { return !entry.second; });
}

}  // namespace engine
