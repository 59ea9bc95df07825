// The page that shows a bar and a name over each fighter, made from the sample's templates.
#pragma once

#include "battle/data/GameLayer.h"
#include "battle/fighters/Types.h"
#include "engine/Instantiate.h"
#include "engine/ObjectFile.h"
#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/rendering/PixelTexture.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Root.h"
#include "engine/ui/Types.h"
#include "interface/Types.h"
#include "interface/followers/UIFollowTarget.h"
#include "interface/heads/CharacterHeadInfo.h"

namespace interface {

// Reads the template once in the constructor, and Add then copies it for each fighter. The class
// is also the source of assets for its own template: ReadTemplate gets `*this` and can ask Find
// for what Make has stored. It keeps a reference to the world, which must outlive it.
class HeadsPage final : engine::Assets {
 public:
  explicit HeadsPage(engine::World& world) : world_(world) {
    engine::RegisterSceneTypes();
    engine::ui::RegisterTypes();
    battle::RegisterFighterTypes();
    RegisterTypes();
    // "UI" gets index 1, the layer that the panel is put on and the page's camera shows. The names
    // are set through a static call, and the destructor clears them again.
    engine::Layers::SetNames({battle::GameLayer::Name::Default, "UI"});
    std::ranges::fill(texture_->ChangePixels(), 255);
    auto& atlas = Make<engine::Atlas>();
    atlas.texture = texture_.get();
    atlas.sprites = {{"Plain", {2, 37, 6, 6}, {}, {}}, {"Disc", {36, 1, 20, 20}, {}, {}}};
    font = &Make<engine::Font>();
    font->file = &letters_;
    engine::SceneObject& root = world.CreateObject("root");
    root.AddComponent<engine::ui::Root>();
    auto& camera = world.CreateObject("page", &root.GetTransform()).AddComponent<engine::Camera>();
    camera.settings.cullingMask = {engine::LayerMask::Bit(1)};
    camera.settings.depth = 2;
    camera.settings.clearFlags = engine::Camera::ClearFlags::Depth;
    camera.settings.orthographic = true;
    camera.settings.orthographicSize = 1;
    camera.settings.nearClipPlane = -10;
    panel.SetLayer(1);
    panel.GetTransform().SetParent(&root.GetTransform(), false);
    panel.AddComponent<engine::ui::Panel>();
    player = &world.CreateBlank("player").AddComponent<battle::Player>();
    const std::string path = "sample/interface/PlayerHead.json";
    // Comes after the atlas and the font are made, since Find can return only what is already in
    // `assets_`.
    original_ = &engine::ReadTemplate(engine::ReadFile(path), path, *this);
  }
  ~HeadsPage() override { engine::Layers::SetNames({}); }

  // The copy becomes a child of the panel and follows `fighter`, of which only the address is kept
  // here. So the transform must stay in place while the widget follows it.
  CharacterHeadInfo& Add(engine::Transform& fighter) {
    engine::SceneObject& widget = engine::Instantiate(*original_, &panel.GetTransform());
    auto& follower = widget.AddComponent<UIFollowTarget>();
    follower.target = &fighter;
    follower.disableIfInvisible = false;
    auto& head = *widget.GetComponent<CharacterHeadInfo>();
    // Counts before use, so the first fighter is "Player 1".
    head.SetName("Player " + std::to_string(++count_));
    head.SetHP(400, 400, *player);
    return head;
  }

 private:
  template <class T>
  T& Make() {
    // The vector owns the objects through pointers, so the returned reference stays valid when the
    // vector grows.
    return static_cast<T&>(*assets_.emplace_back(engine::TypeOf<T>().Create()));
  }
  // Ignores the name and returns the first asset of the wanted type, or null if there is none. A
  // second atlas or font would therefore never be found.
  engine::Object* Find(std::string_view, const engine::Type& wanted) override {
    for (const auto& asset : assets_)
      if (asset->GetType().Is(wanted)) return asset.get();
    return nullptr;
  }

  engine::World& world_;
  std::unique_ptr<engine::PixelTexture> texture_ =
      engine::PixelTexture::Make(64, 64, engine::PixelTexture::Format::Rgba);
  std::vector<std::unique_ptr<engine::Object>> assets_;
  engine::TextAsset letters_{"Letters", engine::ReadFile("sample/Resources/Letters.ttf")};
  const engine::SceneObject* original_;
  int32_t count_ = 0;

 public:
  engine::Font* font;
  // Created through `world_`, which must be declared earlier. It already exists when the
  // constructor's body runs.
  engine::SceneObject& panel = world_.CreateObject("panel");
  battle::Player* player;
};

}  // namespace interface
