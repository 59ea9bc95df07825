// Script functions that make interface parts grey.
#include "VTPackSystem/ResourceManager.h"
#include "engine/ui/Picture.h"
#include "interface/scripts/UILuaHelper.h"
#include "interface/settings/UIGlobalSettings.h"
#include "interface/toolkit/AssetAs.h"
#include "view/looks/MaterialSwitcher.h"

namespace interface {

using engine::SceneObject;
using engine::Transform;
using engine::ui::Picture;
using engine::ui::Sprite;
using engine::ui::Widget;

namespace {

// For each sprite whose atlas is loading: the number of its latest request, by the sprite's instance id.
std::map<int32_t, int64_t> atlasRequests;

// Cuts the postfix off once, if the name ends with it: "HeroGray" without "Gray" is "Hero", while
// "Hero" stays as it is.
std::string WithoutPostfix(const std::string& name, std::string_view postfix) {
  return name.ends_with(postfix) ? name.substr(0, name.size() - postfix.size()) : name;
}

// The two kinds of widget turn grey in different ways: a Picture gets another shader, a Sprite
// another atlas. Other widgets stay as they are.
void SetWidgetGray(Widget& widget, bool gray) {
  if (widget.GetType().Is(engine::TypeOf<Picture>())) UILuaHelper::SetTextureShader(&widget, gray);
  if (auto* const sprite =
          widget.GetType().Is(engine::TypeOf<Sprite>()) ? static_cast<Sprite*>(&widget) : nullptr)
    UILuaHelper::SetSpriteGray(sprite, gray);
}

void SetAsBlackEquip(const SceneObject* obj) {
  const auto* const settings = UIGlobalSettings::Instance.Get();
  if (!obj || !settings) return;
  // The list is built once and then given to all the renderers found. It replaces their whole set
  // of materials, and nothing here remembers the old set.
  std::vector<engine::Ref<engine::Material>> materials;
  for (const auto& material : settings->uiOptions.blackEquipMaterials)
    materials.emplace_back(AssetAs<engine::Material>(material.Get()));
  for (auto* const renderer : obj->GetComponentsInChildren<engine::Renderer>())
    renderer->SetMaterials(materials);
}

}  // namespace

void UILuaHelper::SetTextureShader(Widget* tex, bool gray) {
  const engine::Shader* const shader = tex ? tex->GetShader() : nullptr;
  // Stops if the shader is already in the wanted state. Without this check, a second call with
  // `gray` would look for a name that ends with " Gray Gray".
  if (!shader || shader->name.ends_with(TSPostfix_Gray) == gray) return;
  const std::string wanted =
      gray ? shader->name + TSPostfix_Gray : WithoutPostfix(shader->name, TSPostfix_Gray);
  // If no shader has the wanted name, the widget keeps its present one.
  if (const auto* const found = engine::Shader::Find(wanted)) tex->SetShader(found);
}

void UILuaHelper::SetAtlas(Sprite* spr, engine::Object* atlasObj) {
  if (auto* const atlas = AssetAs<engine::Atlas>(atlasObj); atlas && spr) spr->SetAtlas(atlas);
}

void UILuaHelper::SetSpriteGray(Sprite* spr, bool gray) {
  if (!spr || !spr->GetAtlas()) return;
  static int64_t lastRequest = 0;
  // The counter is shared by all sprites, so a number is not used twice, even if an instance id
  // comes back after its entry was erased.
  const int64_t request = ++lastRequest;
  const int32_t id = spr->GetInstanceID();
  // Replaces the number of an earlier request for this sprite and so makes that request stale.
  // This must happen before the loading starts, because the callback looks for the entry.
  atlasRequests[id] = request;
  const VTPackSystem::ObjectLoaded loaded = [sprite = engine::Ref(spr), id, request](engine::Object* atlas) {
    const auto last = atlasRequests.find(id);
    // Suppose request 7 asks for grey and request 8 for colour. If 7 arrives first, it finds 8 and
    // stops. If 8 arrives first, it erases the entry, and 7 then finds none and stops too.
    if (last == atlasRequests.end() || last->second != request) return;
    atlasRequests.erase(last);
    // The new atlas has no sprites if the original is in no bundle and couldn't be copied. Then keep the
    // present one.
    const auto* const made = AssetAs<engine::Atlas>(atlas);
    if (made && !made->sprites.empty()) SetAtlas(sprite.Get(), atlas);
  };
  // Starts from the coloured name whichever atlas the sprite shows now. For "Icons" as well as
  // "IconsGray" the raw name is "Icons", so the postfix can't pile up.
  const std::string raw = WithoutPostfix(spr->GetAtlas()->name, AtlasPostfix_Gray);
  auto& resources = *VTPackSystem::ResourceManager::Instance;
  if (gray) {
    resources.CreateRuntimeAtlas(raw + AtlasPostfix_Gray, raw, loaded);
  } else {
    resources.LoadAtlas(raw, loaded);
  }
}

void UILuaHelper::DescribeGrayLooks(Builder& type) {
  // Changes the widgets on the root and below it, whereas SetGraySingle changes those on the
  // root's own object.
  type.StaticMethod("SetGray", [](Transform* root, bool gray) {
    if (!root) return;
    for (auto* const widget : root->GetSceneObject().GetComponentsInChildren<Widget>(true))
      SetWidgetGray(*widget, gray);
  });
  type.StaticMethod("SetGraySingle", [](Transform* root, bool gray) {
    if (!root) return;
    for (auto* const widget : root->GetSceneObject().GetComponents<Widget>()) SetWidgetGray(*widget, gray);
  });
  type.StaticMethods<&SetSpriteGray>();
  type.StaticMethod("ToggleMaterialSwitcher", [](SceneObject* obj, bool turnOn) {
    auto* const switcher = obj ? obj->GetComponent<battle::MaterialSwitcher>() : nullptr;
    if (switcher) switcher->Toggle(turnOn);
  });
  type.StaticMethods<&SetAsBlackEquip>();
}

}  // namespace interface
