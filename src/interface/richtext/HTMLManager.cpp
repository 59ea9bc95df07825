/*
 * Fills the shared settings in HTMLLayout and hands clicked links to a script listener. OnCreated
 * installs the colours, the font size rule and the lookups for fonts and atlases, and sets `ready`
 * last. FindAtlas loads atlases on demand and counts each arrival in `atlasesLoaded`, which labels
 * compare to learn when to lay out their text again. Clicks end in onLinkClicked, which reads the
 * target from the sender's HTMLLink.
 */
#include "interface/richtext/HTMLManager.h"

#include <map>

#include "VTPackSystem/ResourceManager.h"
#include "engine/SceneObject.h"
#include "engine/base/Log.h"
#include "interface/richtext/HTMLLayout.h"
#include "interface/richtext/HTMLLink.h"
#include "interface/richtext/UIHTMLLabel.h"
#include "launcher/framework/BuiltIn.h"

namespace interface {

namespace {

// Returns the atlas if it is loaded. Otherwise returns null, and starts loading it unless that has begun
// already.
engine::Atlas* FindAtlas(const std::string& name) {
  static std::map<std::string, engine::Ref<engine::Object>> known;
  static std::map<std::string, bool> asked;
  if (engine::Object* const atlas = known[name].Get()) return static_cast<engine::Atlas*>(atlas);
  if (std::exchange(asked[name], true)) return nullptr;
  VTPackSystem::ResourceManager::Instance->LoadAtlas(
      name, VTPackSystem::ObjectLoaded([name](engine::Object* loaded) {
        // Clearing the mark after a failed load too lets the next call try again.
        asked[name] = false;
        if (!loaded || !loaded->GetType().Is(engine::TypeOf<engine::Atlas>())) return;
        known[name] = loaded;
        ++HTMLLayout::atlasesLoaded;
      }));
  // Not null if the callback has already run inside LoadAtlas.
  return static_cast<engine::Atlas*>(known[name].Get());
}

}  // namespace

void HTMLManager::Describe(engine::TypeBuilder<HTMLManager>& type) {
  using Self = HTMLManager;
  type.Base<Component>().Methods<&Self::SetLinkListener, &Self::ClearLinkListener, &Self::onLinkClicked>();
}

void HTMLManager::OnCreated() {
  HTMLLayout::linkColor = {1, 128.0f / 255, 0, 1};
  HTMLLayout::linkHoverColor = {1, 1, 0, 1};
  HTMLLayout::linkPressedFactor = 0.5f;
  HTMLLayout::defaultFontSize = 20;
  // The label being laid out sets `currentFontSize`; with 0 there, texts get size 20.
  HTMLLayout::getFontSize = [] {
    return UIHTMLLabel::currentFontSize > 0 ? UIHTMLLabel::currentFontSize : HTMLLayout::defaultFontSize;
  };
  // UIHTMLLabel sends a message with this name, so it must match the method registered in
  // Describe.
  HTMLLayout::linkFunctionName = "onLinkClicked";
  HTMLLayout::findFont = [](const std::string& name) { return launcher::BuiltIn::Find<engine::Font>(name); };
  HTMLLayout::findAtlas = &FindAtlas;
  HTMLLayout::ready = true;
}

void HTMLManager::onLinkClicked(engine::SceneObject* senderGo) {
  const auto* const link = senderGo ? senderGo->GetComponent<HTMLLink>() : nullptr;
  if (!link) return;
  engine::Log::Info("[UI] onLickClicked: {0}", link->linkText);
  const engine::Value text = engine::Value::Of(link->linkText);
  // Call a copy of the listener, as the listener may clear the member.
  const engine::ScriptFunction listener = onLinkClickedFunc_;
  if (listener) listener({&text, 1});
}

}  // namespace interface
