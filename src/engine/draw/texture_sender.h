#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <thread>

#include "engine/base/singular.h"

struct SDL_Window;

namespace game {

class GpuName;

// Sends large textures to the graphics card on a thread of its own, since taking the memory for one can last
// longer than a frame.
class TextureSender : public Singular<TextureSender> {
 public:
  using Sent = std::future<std::unique_ptr<GpuName>>;

  // It works in a context that shares the textures of the present one, which stays the present one.
  explicit TextureSender(SDL_Window* window);
  ~TextureSender();

  // `make` returns the finished texture. Where the driver allows no second context, it is called by whoever
  // takes the answer.
  static Sent Send(std::function<std::unique_ptr<GpuName>()> make);

 private:
  void Work(const std::stop_token& stop);

  SDL_Window* unseen_ = nullptr;  // what the context draws to, which it never does
  void* context_ = nullptr;
  bool works_ = false;
  std::mutex mutex_;
  std::condition_variable_any new_job_;
  std::deque<std::packaged_task<std::unique_ptr<GpuName>()>> jobs_;
  std::jthread thread_;
};

}  // namespace game
