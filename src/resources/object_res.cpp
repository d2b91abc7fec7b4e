/*
 * Holds one instance from the resource manager and gives it back, with the status deciding what
 * each call may do. Load() numbers its request, Deliver() takes what arrives or returns it to the
 * manager, and Destroy() gives back what is held. A request under way is not called back:
 * Destroy() only marks it, and the instance is returned when it arrives.
 */
#include "resources/object_res.h"

#include "engine/scene/world.h"
#include "resources/manager.h"

namespace game {

ObjectRes::~ObjectRes() {
  if (KXResourceManager::Exists()) Guarded("ObjectRes", [this] { Destroy(); });
}

void ObjectRes::ThrowIfDestroyed() const {
  if (status_ == ResStatus::Destroyed) throw GameError("Object already destroyed");
}

void ObjectRes::SetName(std::string name) {
  ThrowIfDestroyed();
  if (name == name_) return;
  // Before the name changes, because Destroy() releases the instance under name_.
  Destroy();
  status_ = ResStatus::None;
  name_ = std::move(name);
}

void ObjectRes::Load(bool frame_limit) {
  ThrowIfDestroyed();
  if (status_ != ResStatus::None || name_.empty()) return;
  status_ = ResStatus::Wait;
  const auto deliver = [this, request = ++request_](const std::string& name, Ref<Node> object) {
    Deliver(request, name, object);
  };
  KXResourceManager::Instance().Instantiate(name_, {this, deliver}, Priority, frame_limit);
}

void ObjectRes::Reload(bool frame_limit) {
  ThrowIfDestroyed();
  Destroy();
  status_ = ResStatus::None;
  Load(frame_limit);
}

void ObjectRes::Deliver(int request, const std::string& name, const Ref<Node>& object) {
  // Reload() during request 1 sends request 2; when 1 arrives, the numbers differ, so its instance
  // goes back under the name it was asked with.
  const bool wanted = request == request_ && status_ == ResStatus::Wait;
  if (request == request_ && status_ == ResStatus::Destroyed) status_ = ResStatus::None;
  if (!wanted) return KXResourceManager::Instance().ReleaseInstance(name, object);
  Take(object);
}

void ObjectRes::Take(Ref<Node> object) {
  object_ = object;
  // Set before the hooks below, so that they already see the result; they run for Error too.
  status_ = object ? ResStatus::Ok : ResStatus::Error;
  OnLoadRes();
  if (OnResLoaded) OnResLoaded();
}

void ObjectRes::Destroy() {
  if (status_ == ResStatus::Wait) {
    status_ = ResStatus::Destroyed;
  } else if (status_ == ResStatus::Ok || status_ == ResStatus::Error) {
    status_ = ResStatus::None;
    KXResourceManager& manager = KXResourceManager::Instance();
    const Ref<Node> object = std::exchange(object_, {});
    if (object && name_.empty()) {
      object->Destroy();  // taken over, not the manager's
    } else if (object && DestoryOnRelease) {
      manager.ReleaseAsset(name_);
      object->Destroy();
    } else if (object) {
      manager.ReleaseInstance(name_, object);
    }
  }
}

void ObjectRes::OnLeaveScene() {
  if (status_ == ResStatus::Wait || status_ == ResStatus::Destroyed) status_ = ResStatus::None;
}

void SceneObjectRes::OnLoadRes() {
  if (Instance()) Instance()->world().KeepAlive(*Instance());
}

}  // namespace game
