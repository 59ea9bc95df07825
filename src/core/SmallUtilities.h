// Four small helpers: a record of state callbacks, objects that follow a component's visibility, the device's
// address, and files by extension.
#pragma once

#include <functional>
#include <string>

#include "engine/SceneObject.h"

namespace core {

using StateCallback = std::function<void()>;

class State {
 public:
  State(StateCallback start, StateCallback update, StateCallback timedEvent)
      : start_(std::move(start)), update_(std::move(update)), timedEvent_(std::move(timedEvent)) {}
  void Start() const { start_(); }
  void Update() const { update_(); }
  void TimedEvent() const { timedEvent_(); }

 private:
  StateCallback start_, update_, timedEvent_;
};

// Its targets are active while it is enabled.
class VisibilitySynchronizer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<VisibilitySynchronizer>& type);
  void OnEnabled() override { Switch(true); }
  void OnDisabled() override { Switch(false); }

  std::vector<engine::Ref<engine::SceneObject>> targets;

 private:
  void Switch(bool active);
};

class NetworkHelper {
 public:
  // The first IPv4 address of the device's own name; empty when there is none.
  static std::string GetLocalIP();
};

class PathUtil {
 public:
  // Calls back for each file below `path`, or for `path` itself, that ends in one of the extensions:
  // "*.png|*.jpg", or "*" for all. Letter case does not count. Files come in the order of their names.
  static void Walk(const std::string& path, const std::string& exts,
                   const std::function<void(const std::string&)>& callback, bool isAllDirectories = false);
};

}  // namespace core
