// Web pages above the game. While one is shown the phone's back key is the page's.
#pragma once

#include "engine/Component.h"
#include "engine/base/Geometry.h"

namespace device {

// A web page on the screen. Its end closes what it shows.
class WebView final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<WebView>& type) { type.Base<Component>(); }
  using Closed = engine::Delegate<void(bool shown)>;

  // Calls `closed` once the page is closed or another takes its place.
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

  // Calls `cb` with true once the page is closed, or with false at once when there is no address.
  void LoadWebViewWithUrl(const std::string& url, const WebView::Closed& cb);
  // Made when there is none.
  WebView* WebViewCom();

 private:
  WebViewManager();
  engine::Rect fullScreenRect_;
  std::string doneText_ = "Close";
  engine::Ref<WebView> webView_;
};

}  // namespace device
