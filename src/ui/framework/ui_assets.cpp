/*
 * Shares atlases among their users: Get hands out the one held, joins a load under way or starts
 * one, and the last holder to let go releases the atlas.
 */
#include "ui/framework/ui_assets.h"

namespace game {

AtlasCenter::Held::~Held() {
  if (!center || !atlas) return;
  center->held_.erase(name);
  center->assets_.Release(name);
}

KXTask<Shared<AtlasCenter::Held>> AtlasCenter::Get(const std::string& atlasName) {
  const auto held = held_.find(atlasName);
  if (held != held_.end()) return Shared<Held>(held->second);
  const auto under_way = loading_.find(atlasName);
  if (under_way != loading_.end()) return under_way->second->Task();
  const auto loaded = MakeShared<Loaded>();
  // Entered before Load starts, because Load takes the entry out again.
  loading_[atlasName] = loaded;
  Load(atlasName, loaded);
  return loaded->Task();
}

KXTask<> AtlasCenter::Load(std::string name, Shared<Loaded> loaded) {
  Ref<Asset> asset;
  try {
    const KXTask<Ref<Asset>> loading = assets_.Load(name, ClassOf<Atlas>());
    asset = co_await loading;
  } catch (...) {
    LogCurrentException(name);
  }
  loading_.erase(name);
  Shared<Held> held;
  if (asset) {
    held = MakeShared<Held>(this);
    held->name = name;
    held->atlas = asset.As<Atlas>();
    // A bare pointer, so the table itself keeps no atlas alive; ~Held removes it.
    held_[name] = held.Get();
  }
  // Reached after a failed load too, with none, so that nobody waits forever.
  loaded->TrySetResult(held);
}

}  // namespace game
