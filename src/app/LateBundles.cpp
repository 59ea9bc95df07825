/*
 * Opens bundles on a separate thread after a random delay. Open queues a job by its due time and
 * returns the unfinished request at once. The thread gets the earliest job from TakeDue, and Work
 * completes the request.
 */
#include "app/LateBundles.h"

namespace app {

using VTPackSystem::BundleRequest;

LateBundles::LateBundles(std::chrono::milliseconds latest, uint32_t seed) : latest_(latest), random_(seed) {}

std::shared_ptr<BundleRequest> LateBundles::Open(std::string path) {
  auto request = std::make_shared<BundleRequest>();
  // The + 1 includes the limit: 100 gives delays from 0 to 100 ms.
  const std::chrono::milliseconds delay(random_() % static_cast<uint32_t>(latest_.count() + 1));
  thread_.Change([&] { waiting_.emplace(Clock::now() + delay, Job{std::move(path), request}); });
  return request;
}

engine::JobThread::Next LateBundles::TakeDue() {
  if (waiting_.empty()) return {};
  const Clock::time_point due = waiting_.begin()->first;
  // Nothing is due yet, so tell the thread when to ask again.
  if (due > Clock::now()) return {nullptr, due};
  return {[this, job = std::move(waiting_.extract(waiting_.begin()).mapped())] { Work(job); }, {}};
}

void LateBundles::Work(const Job& job) const {
  const auto opened = disk_->Open(job.path);
  opened->done.wait(false);
  job.request->bundle = opened->bundle;
  job.request->progress = 1;
  // Set this last: whoever sees it may read the bundle.
  job.request->done = true;
  job.request->done.notify_all();
}

}  // namespace app
