#pragma once

#include <functional>
#include <string>

#include "engine/scene/node.h"
#include "resources/load_priority.h"

namespace game {

// How the request for an instance stands.
enum class ResStatus : int32_t {
  None,
  Ok,
  Error,      // the request brought nothing
  Wait,       // asked for and not there yet
  Destroyed,  // destroyed while it was waited for; null again once it has arrived
};

// A handle to one instance of an asset. It asks the resource manager for it and gives it back, also when it
// arrives too late.
class ObjectRes : public Object {
 public:
  ObjectRes() = default;
  ~ObjectRes() override;

  const std::string& Name() const { return name_; }
  // Gives the present instance back. The new one comes with Load().
  void SetName(std::string name);
  ResStatus Status() const { return status_; }
  const Ref<Node>& Instance() const { return object_; }

  void Load(bool frame_limit = false);  // nothing unless the status is None
  void Reload(bool frame_limit = false);
  void Destroy();
  void OnLeaveScene();  // the manager forgets what is waited for

  LoadPriority Priority = LoadPriority::Default;
  bool DestoryOnRelease = false;  // instead of keeping the instance for the next user
  std::function<void()> OnResLoaded;

 protected:
  virtual void OnLoadRes() {}
  void Take(Ref<Node> object);
  void ThrowIfDestroyed() const;

 private:
  void Deliver(int request, const std::string& name, const Ref<Node>& object);

  std::string name_;
  ResStatus status_ = ResStatus::None;
  Ref<Node> object_;
  int request_ = 0;  // the newest
};

// The same for an object that stays when the scene changes.
class SceneObjectRes : public ObjectRes {
 public:
  // Takes over an instance that somebody else has made.
  void SetSceneObject(Ref<Node> object) { Take(object); }

  // Null while there is no object.
  template <class T>
  Ref<T> AddEngineComponent() {
    return Instance() ? Ref<T>(&Instance()->template AddComponent<T>()) : Ref<T>();
  }
  template <class T>
  Ref<T> GetEngineComponent() const {
    return Instance() ? Instance()->template GetComponent<T>() : Ref<T>();
  }
  template <class T>
  std::vector<T*> GetEngineComponentsInChildren(Inactive inactive) const {
    return Instance() ? Instance()->template GetComponentsInChildren<T>(inactive) : std::vector<T*>();
  }

 protected:
  void OnLoadRes() override;
};

}  // namespace game
