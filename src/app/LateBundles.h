// Simulates a slow disk: delays each bundle by a random time, so that bundles arrive in a different order
// each time. For testing that matches don't depend on it.
#pragma once

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <random>
#include <thread>

#include "VTPackSystem/AssetBundle.h"

namespace app {

class LateBundles final : public VTPackSystem::BundleOpener {
 public:
  LateBundles(std::chrono::milliseconds latest, uint32_t seed);
  ~LateBundles() override;
  std::shared_ptr<VTPackSystem::BundleRequest> Open(std::string path) override;

 private:
  using Clock = std::chrono::steady_clock;
  struct Job {
    std::string path;
    std::shared_ptr<VTPackSystem::BundleRequest> request;
  };
  void Run();
  void Work(const Job& job) const;

  const std::unique_ptr<BundleOpener> disk_ = BundleOpener::Make();
  const std::chrono::milliseconds latest_;
  std::mt19937 random_;
  std::mutex mutex_;
  std::condition_variable wake_;
  std::multimap<Clock::time_point, Job> waiting_;  // delayed bundles by time of completion
  bool ending_ = false;
  std::thread thread_;  // last member: uses the others from the start
};

}  // namespace app
