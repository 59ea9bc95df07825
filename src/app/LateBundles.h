// Simulates a slow disk: delays each bundle by a random time, so that bundles arrive in a different order
// each time. For testing that matches don't depend on it.
#pragma once

#include <chrono>
#include <map>
#include <random>

#include "VTPackSystem/AssetBundle.h"
#include "engine/base/JobThread.h"

namespace app {

class LateBundles final : public VTPackSystem::BundleOpener {
 public:
  LateBundles(std::chrono::milliseconds latest, uint32_t seed);
  std::shared_ptr<VTPackSystem::BundleRequest> Open(std::string path) override;

 private:
  using Clock = engine::JobThread::Clock;
  struct Job {
    std::string path;
    std::shared_ptr<VTPackSystem::BundleRequest> request;
  };
  engine::JobThread::Next TakeDue();
  void Work(const Job& job) const;

  const std::unique_ptr<BundleOpener> disk_ = BundleOpener::Make();
  const std::chrono::milliseconds latest_;
  std::mt19937 random_;
  std::multimap<Clock::time_point, Job> waiting_;           // delayed bundles by time of completion
  engine::JobThread thread_{[this] { return TakeDue(); }};  // last member: uses the others from the start
};

}  // namespace app
