// Shows web pages in front of the game. While a page is open, the phone's back key closes the page and
// doesn't reach the game.
#pragma once

#include "core/Single.h"
#include "engine/Component.h"
#include "engine/base/Geometry.h"

namespace device {

// Shows web pages on the screen. They are closed when the component is destroyed.
class WebView final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<WebView>& type) { type.Base<Component>(); }
  using Closed = engine::Delegate<void(bool shown)>;

  // Shows a page. Calls `closed` when it is closed or when another page replaces it.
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
  static constexpr core::Single<WebViewManager> Instance{};

  // Shows a page, and calls `cb(true)` when it is closed. If the URL is empty, calls `cb(false)` at once.
  void LoadWebViewWithUrl(const std::string& url, const WebView::Closed& cb);
  // Returns the component that shows pages. Creates it if there is none.
  WebView* WebViewCom();

 private:
  friend core::Single<WebViewManager>;
  WebViewManager();
  engine::Rect fullScreenRect_;
  std::string doneText_ = "Close";
  engine::Ref<WebView> webView_;
};

}  // namespace device
