/*
 * Joins the costume table with the skins a hero owns, one line per costume, and keeps the lines in
 * the shared heroSkinInfolist. The lines come either from a list the caller passes or from the
 * server's skin list, and an answer about wearing then marks them. GetWearHeroSkin() and its index
 * read these lines, so they speak of the hero for whom they were last built. The model getters
 * ignore the lines and start from the hero's own record.
 */
#include "data/heroes/hero_skins.h"

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/lists.h"
#include "protocol/shown_skin.h"
#include "protocol/skin.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/skins.h"

namespace game {
namespace {

constexpr int32_t kSkinWorn = 1;

// Adds a line for each table row of the hero's baseheroID, owned or not; skinServer stays null for
// a costume he lacks. The list has to be empty before, as index is the line's place in it, and the
// hero needs his table row.
void BuildSkinLines(const HeroData& hero, std::span<const Shared<HeroSkin>> owned) {
  auto& lines = HeroStore::State().heroSkinInfolist;
  for (const skinTemplateVO& row : skinTemplateVODataCenter::All()) {
    if (row.heroID != hero.heroTmpl->baseheroID) continue;
    auto line = MakeShared<HeroSkinInfo>();
    line->heroKey = hero.Key();
    line->skinTemp = &row;
    line->index = static_cast<int32_t>(lines.size());
    for (const auto& skin : owned) {
      if (skin->skinId == row.skinID) line->skinServer = skin;
    }
    lines.push_back(std::move(line));
  }
}

Shared<HeroSkin> NewWornSkin(int32_t id) {
  auto skin = MakeShared<HeroSkin>();
  skin->skinId = id;
  skin->status = kSkinWorn;
  return skin;
}

// A line that was not owned gets a record when its costume is the one put on. With skin 11 worn
// and 12 not owned, id 12 sets 11 to 0 and gives the line of 12 a new worn record.
void MarkWornLine(int32_t id) {
  for (const auto& line : HeroStore::State().heroSkinInfolist) {
    if (line->skinServer) {
      line->skinServer->status = line->skinServer->skinId == id ? kSkinWorn : 0;
    } else if (line->skinTemp->skinID == id) {
      line->skinServer = NewWornSkin(id);
    }
  }
}

void MarkWornSkin(List<Shared<HeroSkin>>& skins, int32_t id) {
  for (const auto& skin : skins) skin->status = skin->skinId == id ? kSkinWorn : 0;
  if (!FirstWhere(skins, [&](const auto& skin) { return skin->skinId == id; })) {
    skins.push_back(NewWornSkin(id));
  }
}

}  // namespace

void HeroSkins::RefreshHeroSkinInfoList(const Shared<HeroData>& hero,
                                        std::span<const Shared<SkinData>> available) {
  // Cleared before the test for null, so that without a hero no lines of the previous one remain.
  State().heroSkinInfolist.clear();
  if (!hero) return;
  std::vector<Shared<HeroSkin>> owned;
  for (const auto& skin : available) {
    const auto entry = owned.emplace_back(MakeShared<HeroSkin>());
    entry->skinId = skin->skinId;
    // A costume that another hero is wearing still counts as owned here, only not as worn.
    entry->status = skin->heroKey == hero->Key() ? kSkinWorn : 0;
  }
  BuildSkinLines(*hero, owned);
}

void HeroSkins::OnReceiveHeroSkinListData(const GC_Show_Skin_Data_Msg& msg) {
  State().heroSkinInfolist.clear();
  if (const auto hero = HeroQueries::GetHeroDataByHeroKey(msg.key); hero && hero->heroTmpl) {
    BuildSkinLines(*hero, *msg.skinList);
  } else {
    LogError("英雄key： ", msg.key, " 找不到");
  }
  if (const auto owned = HeroQueries::GetHeroDataByKey(msg.key))
    owned->heroServerData->skinList = msg.skinList;
}

void HeroSkins::OnReceiveHeroWearSkinData(const GC_Wear_Skin_Msg& msg) {
  MarkWornLine(msg.skinId);
  if (const auto hero = HeroQueries::GetHeroDataByKey(msg.key))
    MarkWornSkin(*hero->heroServerData->skinList, msg.skinId);
  Toast("Skin_Wear_Success");
}

Shared<HeroSkinInfo> HeroSkins::GetWearHeroSkin() {
  return EntryAt(State().heroSkinInfolist, GetWearHeroSkinIndex());
}

// Gives -1 if no line is worn, and the last one if several are.
int32_t HeroSkins::GetWearHeroSkinIndex() {
  int32_t worn = -1;
  for (const auto& line : State().heroSkinInfolist) {
    if (line->skinServer && line->skinServer->status == kSkinWorn) worn = line->index;
  }
  return worn;
}

int32_t HeroSkins::ShownSkinOf(const Shared<HeroData>& hero) {
  return hero ? ShownSkin(*hero->heroServerData) : 0;
}

int32_t HeroSkins::GetHeroModel(const Shared<HeroData>& hero) {
  return hero && hero->heroTmpl ? GetHeroModel(*hero->heroTmpl, *hero->heroServerData) : 0;
}

int32_t HeroSkins::GetHeroModel(const HeroTemplateVO& row, const HeroAttributeBean& record) {
  return ModelIn(row, ShownSkin(record));
}

// A skin without a row in the costume table falls back to the model of the hero's row.
int32_t HeroSkins::ModelIn(const HeroTemplateVO& row, int32_t skin) {
  const auto costume = skinTemplateVODataCenter::GetTemplateVO(skin, false);
  return costume ? costume->model : row.model;
}

Ptr<const skinTemplateVO> HeroSkins::GetSkinTemplateVOBySkinList(std::span<const Shared<HeroSkin>> skinList) {
  const auto worn = FirstWhere(skinList, [](const auto& skin) { return skin->status == kSkinWorn; });
  return worn ? skinTemplateVODataCenter::GetTemplateVO(worn->skinId, false) : nullptr;
}

}  // namespace game
