#pragma once

#include "engine/scene/world.h"

namespace game::KXCore {

// A component of which there is one: the first to wake stays, and a later one removes itself from its node.
template <class T>
class SingletonBehaviour : public Component {
 public:
  // Without a registered one, the first active one of the scenes; null if there is none.
  static Ref<T> Instance() {
    if (!ms_instance_ && World::Exists()) ms_instance_ = World::Current().FindComponent<T>();
    return ms_instance_;
  }
  static void SetInstance(Ref<T> ins) { ms_instance_ = ins; }

  void OnWake() override {
    if (ms_instance_ && ms_instance_.Get() != this) return Destroy();
    ms_instance_ = static_cast<T*>(this);
  }

 private:
  static inline Ref<T> ms_instance_;  // reads as null once the component is destroyed
};

}  // namespace game::KXCore
