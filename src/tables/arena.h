#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace game {

// Memory for rows and for what they point to, given back all at once.
class Arena {
 public:
  void* Take(size_t size, size_t align);
  template <class T>
  std::span<T> Take(size_t count) {
    return {static_cast<T*>(Take(count * sizeof(T), alignof(T))), count};
  }
  std::string_view Copy(std::string_view text);

 private:
  std::vector<std::unique_ptr<std::byte[]>> blocks_;
  std::byte* at_ = nullptr;
  size_t left_ = 0;
  size_t next_block_ = 16 * 1024;
};

// What stays for the whole run: look-ups hand out rows and texts to whoever asks.
Arena& Lasting();

// Keeps a text for the whole run, each different text once. For the texts of rows that are made up later.
std::string_view KeepText(std::string_view text);

}  // namespace game
