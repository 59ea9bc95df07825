// Shows web pages above the game. While a page is open, the phone's back key closes it instead of reaching
// the game.
#pragma once

#include "engine/Component.h"
#include "engine/base/Geometry.h"

namespace device {

// A web page on the screen. Destroying the component closes its pages.
class WebView final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<WebView>& type) { type.Base<Component>(); }
  using Closed = engine::Delegate<void(bool shown)>;

  // Calls `closed` when the page is closed or replaced by another one.
  void Show(const std::string& url, engine::Rect frame, const std::string& closeText, Closed closed);
  void OnDestroyed() override;

 private:
  void Close(int32_t page);

  struct Page {
    int32_t id;
    Closed closed;
  };
  std::vector<Page> pages_;
  int32_t lastPage_ = 0;
};

class WebViewManager {
 public:
  static void Describe(engine::TypeBuilder<WebViewManager>& type);
  static WebViewManager& Instance();

  // Calls `cb(true)` when the page is closed, or `cb(false)` immediately for an empty URL.
  void LoadWebViewWithUrl(const std::string& url, const WebView::Closed& cb);
  // The component that shows pages; created if needed.
  WebView* WebViewCom();

 private:
  WebViewManager();
  engine::Rect fullScreenRect_;
  std::string doneText_ = "Close";
  engine::Ref<WebView> webView_;
};

}  // namespace device
