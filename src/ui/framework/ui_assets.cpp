#include "ui/framework/ui_assets.h"

namespace game {

AtlasCenter::Held::~Held() {
  if (!center || !atlas) return;
  center->held_.erase(name);
  center->assets_.Release(name);
}

KXTask<Shared<AtlasCenter::Held>> AtlasCenter::Get(std::string atlasName) {
  const auto held = held_.find(atlasName);
  if (held != held_.end()) co_return Shared<Held>(held->second);
  const auto under_way = loading_.find(atlasName);
  if (under_way != loading_.end()) {
    const KXTask<Shared<Held>> shared = under_way->second->Task();
    const Shared<Held> result = co_await shared;
    co_return result;
  }
  const auto loaded = MakeShared<Loaded>();
  loading_[atlasName] = loaded;
  auto result = Shared<Held>();
  try {
    const KXTask<Ref<Asset>> loading = assets_.Load(atlasName, ClassOf<Atlas>());
    const Ref<Asset> asset = co_await loading;
    if (asset) {
      result = MakeShared<Held>(this);
      result->name = atlasName;
      result->atlas = asset.As<Atlas>();
      held_[atlasName] = result.Get();
    }
  } catch (...) {
    LogCurrentException(atlasName);
  }
  loading_.erase(atlasName);
  loaded->TrySetResult(result);
  co_return result;
}

}  // namespace game
