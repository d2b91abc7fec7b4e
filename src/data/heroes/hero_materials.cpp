/*
 * Holds the player's stacks of material heroes and presents them as single units that can be
 * chosen beside real heroes. Server messages replace or change the stacks; each change then sorts
 * them, drops the unit list and touches the dots before listeners are told. The unit list is
 * rebuilt on the next request. A unit's key is therefore its place in that list, and choices that
 * outlive a change have to be tested again with Exists.
 */
#include "data/heroes/hero_materials.h"

#include <algorithm>
#include <optional>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_uses.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/HeroMaterialInit.h"
#include "data_types/HeroMaterialUpdate.h"

namespace game {
namespace {

constexpr int32_t kMaxUnitsPerStack = 100000;  // a corrupt count must not exhaust the memory

struct MaterialState {
  std::vector<Shared<HeroMaterialData>> stacks;
  std::optional<MaterialPackList> units;  // made when asked for
};
PerLogin<MaterialState> materials;

void OnMaterialsChanged() {
  // The unit numbers follow this order, so the units have to be dropped after it.
  std::stable_sort(materials->stacks.begin(), materials->stacks.end(),
                   [](const auto& a, const auto& b) { return a->GetID() < b->GetID(); });
  materials->units.reset();
  TouchDots(HeroDots::CheckMainCityHeroRP);
}

}  // namespace

HeroMaterialData::HeroMaterialData(Shared<HeroMaterialNData> record)
    : serverBean(std::move(record)),
      templateData(materialHeroTemplateVODataCenter::GetTemplateVO(GetID(), false)) {
  if (!templateData) LogError("HeroMaterialData GetTemplate() templateData is null codeid = ", GetID());
}

const materialHeroTemplateVO& HeroMaterialData::Row() const {
  // Lets the getters return default values for an id that the table lacks, instead of following a
  // null pointer.
  static const materialHeroTemplateVO kBlank{};
  return templateData ? *templateData : kBlank;
}

bool CompoundMaterial::Exists() const {
  if (IsHero()) return !!HeroQueries::GetHeroDataByKey(key);
  const auto unit = HeroMaterialControl::GetHeroMaterialPackByKey(key);
  // The key alone is not enough. With two units of id 7 and one of id 9, key 2 is a 7; once one 7
  // is used up, key 2 is the 9, and a choice of {2, 7} no longer exists.
  return unit && unit->materialData->GetID() == material_id;
}

bool CompoundMaterial::MayBeUsedUp() const {
  // Exists comes first, so the hero looked up again here is not null. A hero must also have no
  // reason to stay.
  return Exists() && (!IsHero() || WhyHeroStays(*HeroQueries::GetHeroDataByKey(key)).empty());
}

std::vector<int64_t> HeroKeysOf(const CompoundMaterials& materials) {
  std::vector<int64_t> keys;
  for (const CompoundMaterial& material : materials) {
    // Units are left out because their keys may equal those of heroes.
    if (material.IsHero()) keys.push_back(material.key);
  }
  return keys;
}

HeroAndMaterialHeroData::HeroAndMaterialHeroData(const HeroData& hero)
    : material{hero.Key()},
      id(hero.heroTmpl->heroID),
      camp(hero.heroTmpl->campType),
      star(hero.heroTmpl->star),
      level(hero.heroServerData->lv) {}

HeroAndMaterialHeroData::HeroAndMaterialHeroData(const HeroMaterialPackData& unit)
    : material{unit.identifier, unit.materialData->GetID()},
      id(unit.materialData->GetID()),
      camp(unit.materialData->GetCamp()),
      star(unit.materialData->GetStar()),
      level(unit.materialData->GetLv()) {}

void HeroMaterialControl::ReceiveHeroMaterialInitData(const Shared<GC_Init_Hero_Material_Msg>& msg) {
  materials->stacks.clear();
  for (const auto& record : *msg->heroMaterialInfos) {
    if (record->count > 0) materials->stacks.push_back(MakeShared<HeroMaterialData>(record));
  }
  OnMaterialsChanged();
  Publish(EmDataType::HeroMaterialInit, {msg});
}

void HeroMaterialControl::ReceiveHeroMaterialUpdateData(const Shared<GC_Update_Hero_Material_Msg>& msg) {
  const Shared<HeroMaterialNData>& record = msg->heroMaterialInfo;
  auto& stacks = materials->stacks;
  const auto held = FirstWhere(stacks, [&](const auto& s) { return s->GetID() == record->heroMaterialId; });
  if (record->count < 1) {
    // If no stack has the id, held is null and nothing is erased.
    std::erase(stacks, held);
  } else if (held) {
    // The stack object and its template stay, which is right because the id is the same.
    held->UpdateBean(record);
  } else {
    stacks.push_back(MakeShared<HeroMaterialData>(record));
  }
  // Must precede Publish, so that listeners see sorted stacks and fresh units.
  OnMaterialsChanged();
  Publish(EmDataType::HeroMaterialUpdate, {msg});
}

const std::vector<Shared<HeroMaterialData>>& HeroMaterialControl::HeroMaterialList() {
  return materials->stacks;
}

int64_t HeroMaterialControl::GetItemCount(int32_t id) {
  int64_t count = 0;
  for (const auto& stack : materials->stacks) {
    if (stack->GetID() == id) count += stack->GetCount();
  }
  return count;
}

int32_t HeroMaterialControl::GetSortID() {
  // The sort value of the stack with the lowest id, or 0 if there are none.
  return materials->stacks.empty() ? 0 : materials->stacks.front()->GetSortID();
}

const MaterialPackList& HeroMaterialControl::GetMaterialPackList() {
  if (materials->units) return *materials->units;
  MaterialPackList& units = materials->units.emplace();
  for (const auto& stack : materials->stacks) {
    for (int32_t left = std::min(stack->GetCount(), kMaxUnitsPerStack); left > 0; --left) {
      // Numbering from the current size keeps the key one above the index, across stacks too. The
      // reference returned ends its use with the next change of the store.
      units.push_back(MakeShared<HeroMaterialPackData>(std::ssize(units) + 1, stack));
    }
  }
  return units;
}

Shared<HeroMaterialPackData> HeroMaterialControl::GetHeroMaterialPackByKey(int64_t key) {
  const MaterialPackList& units = GetMaterialPackList();
  // Keys start at 1, so 0 and keys past the end give null.
  return key >= 1 && key <= std::ssize(units) ? units[static_cast<size_t>(key - 1)] : nullptr;
}

}  // namespace game
