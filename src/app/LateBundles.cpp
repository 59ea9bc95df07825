#include "app/LateBundles.h"

namespace app {

using VTPackSystem::BundleRequest;

LateBundles::LateBundles(std::chrono::milliseconds latest, uint32_t seed)
    : latest_(latest), random_(seed), thread_([this] { Run(); }) {}

LateBundles::~LateBundles() {
  {
    const std::scoped_lock lock(mutex_);
    ending_ = true;
  }
  wake_.notify_one();
  thread_.join();
}

std::shared_ptr<BundleRequest> LateBundles::Open(std::string path) {
  auto request = std::make_shared<BundleRequest>();
  const std::scoped_lock lock(mutex_);
  const std::chrono::milliseconds delay(random_() % static_cast<uint32_t>(latest_.count() + 1));
  waiting_.emplace(Clock::now() + delay, Job{std::move(path), request});
  wake_.notify_one();
  return request;
}

void LateBundles::Run() {
  std::unique_lock lock(mutex_);
  while (!ending_) {
    if (waiting_.empty()) {
      wake_.wait(lock);
      continue;
    }
    const Clock::time_point due = waiting_.begin()->first;
    if (due > Clock::now()) {
      wake_.wait_until(lock, due);
      continue;
    }
    const Job job = std::move(waiting_.extract(waiting_.begin()).mapped());
    lock.unlock();
    Work(job);
    lock.lock();
  }
}

void LateBundles::Work(const Job& job) const {
  const auto opened = disk_->Open(job.path);
  opened->done.wait(false);
  job.request->bundle = opened->bundle;
  job.request->progress = 1;
  job.request->done = true;
  job.request->done.notify_all();
}

}  // namespace app
