#pragma once

#include "engine/base/type_name.h"
#include "engine/task.h"

namespace game {

// Somebody who waits for an asset or an instance, whatever class they expect.
class AssetLoadTaskCompletionSource {
 public:
  template <class T>
  explicit AssetLoadTaskCompletionSource(const Shared<KXTaskCompletionSource<Ref<T>>>& source,
                                         bool no_reference = false)
      : no_reference_(no_reference), source_(source), deliver_(Deliver<T>) {}

  // Preloads take no reference on the asset.
  bool NoReference() const { return no_reference_; }
  // Nobody is left who would take it.
  bool Deserted() const { return source_->Deserted(); }
  void Abandon() const { source_->Abandon(); }
  // An object of another class fails the task; then, and for null, the result is false.
  bool TrySetResult(const Ref<Object>& object) const { return deliver_(*source_, object); }

 private:
  template <class T>
  static bool Deliver(TaskSource& source, const Ref<Object>& object) {
    auto& typed = static_cast<KXTaskCompletionSource<Ref<T>>&>(source);
    const Ref<T> result = object.As<T>();
    if (object && !result) {
      typed.TrySetException(std::make_exception_ptr(
          GameError(Join(TypeName(typeid(*object)), " is no ", TypeName(typeid(T))))));
      return false;
    }
    typed.TrySetResult(result);
    return bool(result);
  }

  bool no_reference_;
  Shared<TaskSource> source_;
  bool (*deliver_)(TaskSource& source, const Ref<Object>& object);
};

}  // namespace game
