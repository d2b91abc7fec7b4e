#include "engine/draw/texture_sender.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include "engine/draw/gpu_name.h"

namespace game {

TextureSender::TextureSender(SDL_Window* window) {
  void* present = SDL_GL_GetCurrentContext();
  // Phones have one window only, and need none for this.
  unseen_ = SDL_CreateWindow("", 0, 0, 1, 1, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
  SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
  context_ = SDL_GL_CreateContext(unseen_ ? unseen_ : window);
  SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
  SDL_GL_MakeCurrent(window, present);
  if (!context_) return;
  std::promise<bool> works;
  thread_ = std::jthread([this, &works](const std::stop_token& stop) {
    const bool is_usable = SDL_GL_MakeCurrent(unseen_, context_) == 0 && glGetString(GL_VERSION);
    works.set_value(is_usable);
    if (is_usable) Work(stop);
    SDL_GL_MakeCurrent(unseen_, nullptr);
  });
  works_ = works.get_future().get();
}

TextureSender::~TextureSender() {
  thread_ = {};
  if (context_) SDL_GL_DeleteContext(context_);
  if (unseen_) SDL_DestroyWindow(unseen_);
}

TextureSender::Sent TextureSender::Send(std::function<std::unique_ptr<GpuName>()> make) {
  if (!Exists() || !Current().works_) return std::async(std::launch::deferred, std::move(make));
  TextureSender& sender = Current();
  std::packaged_task<std::unique_ptr<GpuName>()> job([make = std::move(make)] {
    auto made = make();
    glFinish();  // only then others may draw with it
    return made;
  });
  Sent sent = job.get_future();
  {
    const std::lock_guard lock(sender.mutex_);
    sender.jobs_.push_back(std::move(job));
  }
  sender.new_job_.notify_one();
  return sent;
}

// To the end of what was asked for, which somebody may wait for.
void TextureSender::Work(const std::stop_token& stop) {
  std::unique_lock lock(mutex_);
  while (new_job_.wait(lock, stop, [this] { return !jobs_.empty(); })) {
    auto job = std::move(jobs_.front());
    jobs_.pop_front();
    lock.unlock();
    job();
    job = {};  // with what it dropped, while nobody waits for the lock
    lock.lock();
  }
}

}  // namespace game
