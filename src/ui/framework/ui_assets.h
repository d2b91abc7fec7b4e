#pragma once

#include <string>
#include <unordered_map>

#include "engine/asset.h"
#include "engine/base/singular.h"
#include "engine/draw/atlas.h"
#include "engine/scene/component_class.h"
#include "engine/task.h"

namespace game {

// How screens reach the game's content. The game plugs its resource facade in.
class UiAssets {
 public:
  virtual ~UiAssets() = default;
  // By name and class, such as the layout "MailPanel". None if there is none.
  virtual KXTask<Ref<Asset>> Load(std::string name, const ClassInfo& type) = 0;
  // Once for each asset that was loaded.
  virtual void Release(const std::string& /*name*/) {}
};

// Atlases that are chosen at run time, such as those of icons. Everybody who shows a sprite of one holds it; it
// is given back when nobody does.
class AtlasCenter : public Object, public Singular<AtlasCenter> {
 public:
  struct Held : Record {
    explicit Held(Ref<AtlasCenter> center) : center(center) {}
    ~Held() override;
    std::string name;
    Ref<Atlas> atlas;
    Ref<AtlasCenter> center;
  };
  explicit AtlasCenter(UiAssets& assets) : assets_(assets) {}

  // At once if anybody holds it. None if there is no such atlas.
  KXTask<Shared<Held>> Get(const std::string& atlasName);

 private:
  using Loaded = KXTaskCompletionSource<Shared<Held>>;
  KXTask<> Load(std::string name, Shared<Loaded> loaded);

  UiAssets& assets_;
  std::unordered_map<std::string, Held*> held_;
  std::unordered_map<std::string, Shared<Loaded>> loading_;
};

}  // namespace game
