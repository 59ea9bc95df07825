#include "device/facilities/WebViewManager.h"

#include <algorithm>

#include "device/host/DeviceCalls.h"
#include "engine/Guard.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "launcher/GameManager.h"

namespace device {

using device::DeviceCalls;
using engine::Json;
using Vantorel::GameManager;

namespace {

constexpr const char* kEscapeRoutine = "web page closed";

// Returns the back key to the game after two seconds. The key press that closed the page would otherwise
// reach the game, too.
engine::Routine EnableEscapeKeyLater(GameManager& game) {
  co_await engine::Seconds(2);
  game.enableEscapeKey = true;
}

void GiveEscapeKey(bool toGame) {
  GameManager* const game = GameManager::Instance.Get();
  if (!game) return;
  game->StopRoutine(kEscapeRoutine);
  if (toGame) {
    game->StartRoutine(EnableEscapeKeyLater(*game), kEscapeRoutine, engine::RoutineLife::WhileItExists);
  } else {
    game->enableEscapeKey = false;
  }
}

}  // namespace

void WebView::Show(const std::string& url, engine::Rect frame, const std::string& closeText, Closed closed) {
  const int32_t page = ++lastPage_;
  pages_.push_back({page, std::move(closed)});
  GiveEscapeKey(false);
  const Json request = Json::Object({{"url", url},
                                     {"width", frame.width},
                                     {"height", frame.height},
                                     {"closeText", closeText},
                                     {"seconds", 0.4}});
  DeviceCalls::Call("openWebPage", request, [self = engine::Ref(this), page](const Json&) {
    if (self) self->Close(page);
  });
}

void WebView::Close(int32_t page) {
  const auto found = std::ranges::find(pages_, page, &Page::id);
  if (found == pages_.end()) return;
  const Closed closed = std::move(found->closed);
  pages_.erase(found);
  // Return the back key to the game before the callback runs: the callback may open the next page.
  if (pages_.empty()) GiveEscapeKey(true);
  // Let Guard catch and log the callback's errors: the other pages must be closed, too.
  engine::Guard(*this, [&] {
    if (closed) closed(true);
  });
}

void WebView::OnDestroyed() {
  if (pages_.empty()) return;
  DeviceCalls::Call("closeWebPage", Json::Object());
  while (!pages_.empty()) Close(pages_.front().id);
}

void WebViewManager::Describe(engine::TypeBuilder<WebViewManager>& type) {
  engine::Registry::Add<WebView>();
  type.Methods<&WebViewManager::LoadWebViewWithUrl>();
  type.StaticProperty("Instance", [] { return &*Instance; });
  type.Properties<&WebViewManager::WebViewCom>();
}

WebViewManager::WebViewManager() {
  const auto& screen = engine::Service<engine::Screen>();
  fullScreenRect_ = {0, 0, static_cast<float>(screen.width), static_cast<float>(screen.height)};
}

WebView* WebViewManager::WebViewCom() {
  // Create the component if there is none. One that is just being destroyed can't show pages.
  if (!webView_ || !webView_->IsAlive()) {
    engine::World& world = engine::Service<engine::World>();
    engine::SceneObject* const found = world.Find("WebViewManager");
    webView_ = &(found ? *found : world.CreateObject("WebViewManager")).GetOrAddComponent<WebView>();
  }
  return webView_.Get();
}

void WebViewManager::LoadWebViewWithUrl(const std::string& url, const WebView::Closed& cb) {
  if (!url.empty()) return WebViewCom()->Show(url, fullScreenRect_, doneText_, cb);
  if (cb) cb(false);
}

}  // namespace device
