#include "engine/drawing/painters.h"

#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

#include "engine/log.h"

namespace Engine::Painters {

using Paintings = std::vector<Painting>;

// They wait for work: starting a thread for each picture would take longer than most pictures.
class Threads {
 public:
  Threads() {
    const unsigned cores = std::max(std::thread::hardware_concurrency(), 2u);
    for (unsigned i = 1; i < cores; ++i) threads.emplace_back([this](const std::stop_token& ended) { Work(ended); });
  }

  std::future<Paintings> Begin(std::packaged_task<Paintings()> task) {
    std::future<Paintings> paintings = task.get_future();
    {
      const std::lock_guard lock(changing);
      waiting.push_back(std::move(task));
    }
    called.notify_one();
    return paintings;
  }

 private:
  void Work(const std::stop_token& ended) {
    std::unique_lock lock(changing);
    while (called.wait(lock, ended, [this] { return !waiting.empty(); })) {
      std::packaged_task<Paintings()> task = std::move(waiting.front());
      waiting.pop_front();
      lock.unlock();
      task();
      lock.lock();
    }
  }

  std::mutex changing;  // what waits
  std::condition_variable_any called;
  std::deque<std::packaged_task<Paintings()>> waiting;
  std::vector<std::jthread> threads;
};

static std::vector<std::future<Paintings>> begun;

void Begin(std::function<Paintings()> paint) {
  static Threads threads;
  begun.push_back(threads.Begin(std::packaged_task<Paintings()>([paint = std::move(paint)] {
    Paintings paintings = paint();
    for (auto& [spot, sizes] : paintings)
      for (Atlas::Raster& size : sizes) size = Atlas::Framed(spot, size);
    return paintings;
  })));
}

void Await() {
  for (std::future<Paintings>& each : begun)
    Log::Guarded("a picture", [&] {
      for (const auto& [spot, sizes] : each.get()) Atlas::Fill(spot, sizes);
    });
  begun.clear();
}

}  // namespace Engine::Painters
