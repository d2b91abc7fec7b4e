#pragma once

#include <cstdint>

namespace game {

// The name of something that lives in the graphics context. After the context was lost it reads 0, and its
// owner makes it anew before the next use.
class GpuName {
 public:
  enum class Kind { Texture, Buffer, Frame, Program };

  explicit GpuName(Kind kind) : kind_(kind) {}
  ~GpuName();
  GpuName(const GpuName&) = delete;
  GpuName& operator=(const GpuName&) = delete;

  uint32_t Get() const { return context_ == current_context_ ? name_ : 0; }
  uint32_t Make();
  void Drop();

  // Every new context has a number of its own; 0: there is none.
  static void SetContext(uint32_t number) { current_context_ = number; }
  static bool HasContext() { return current_context_ != 0; }

 private:
  static inline uint32_t current_context_ = 0;
  Kind kind_;
  uint32_t name_ = 0;
  uint32_t context_ = 0;
};

}  // namespace game
