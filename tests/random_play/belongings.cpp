/*
 * Turns the client's data stores into lines of text, so that the belongings before and after a
 * login can be compared as two sets. A line names a thing together with its amount or its fields,
 * so a change shows as one line gone and another one new. The set sorts the lines, and the order
 * in which a store keeps its things makes no difference.
 */
#include "random_play/belongings.h"

#include "data/artifacts/artifact_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/beasts/god_beast_data_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_materials.h"
#include "data/heroes/hero_queries.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/pantheon/pantheon_data_center.h"
#include "data/role/role_data_center.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "protocol/message_text.h"

namespace game {

std::set<std::string> Belongings() {
  std::set<std::string> lines;
  // Joins its parts into one line. Lines that are equal become one, which is why a thing with a
  // key of its own is listed with it.
  const auto add = [&](const auto&... parts) { lines.insert(Join(parts...)); };
  const RoleInfoBean& role = RoleDataCenter::Info();
  add("level ", role.lv, ", experience ", role.curExp, ", VIP points ", role.vipIntegral);
  // All resources share a line, so a change in one of them replaces the whole line.
  add(MessageText(RoleDataCenter::Resources()));
  for (const auto& hero : HeroQueries::GetAllHero()) {
    // Relies on each hero in the list having its server record. The key comes first in the line
    // and tells heroes of the same heroId apart.
    const HeroAttributeBean& record = *hero->heroServerData;
    add("hero ", record.key, ": ", record.heroId, " level ", record.lv, " step ", record.stepLv, " power ",
        record.fightPower);
  }
  for (const int32_t id : RoleDataCenter::GetOwendHeroIds()) add("once had hero ", id);
  for (const auto& stack : HeroFragments::GetHeroDebrisData()) {
    const HeroFragmentMsgBean& record = *stack->heroDebrisServerData;
    add("hero fragment ", record.heroFragmentId, " x ", record.count);
  }
  for (const auto& stack : HeroMaterialControl::HeroMaterialList())
    add("material hero ", stack->GetID(), " x ", stack->GetCount());
  for (const auto& item : BagDataCenter::GetItemsInBag())
    add("item ", item->itemBagInfo->itemId, " x ", item->itemBagInfo->count);
  for (const auto& stack : BagDataCenter::GetFragmentInBag())
    add("fragment ", stack->fragmentBagInfo->itemId, " x ", stack->fragmentBagInfo->count);
  // The whole record goes in as text, so a change in any field that the text shows is noticed, not
  // just a change in number.
  for (const auto& piece : BagDataCenter::GetEquipsInBag()) add(MessageText(*piece->equipBagInfo));
  for (const auto& piece : ArtifactDataCenter::State().artifactInBag)
    add(MessageText(*piece->artifactBagInfo));
  for (const auto& piece : OrnamentDataCenter::State().ornamentSlotInBag)
    add(MessageText(*piece->OrnamentBagInfo));
  for (const auto& statue : PantheonDataCenter::PantheonStatueList())
    add(MessageText(*statue->servStatueData()));
  for (const auto& part : PantheonDataCenter::StatuePartList())
    add("statue part ", part->partCode, " x ", part->count);
  for (const auto& soul : GodBeastDataCenter::Souls()) add("soul ", soul->Id(), " x ", soul->svrData->count);
  // This line is there even when both counts are 0.
  add("soul stones: ", YuHunDataCenter::GetYuHunCount(), " and ", YuHunDataCenter::GetExpYuHunCount());
  for (const CommonFormation::Tag tag :
       {CommonFormation::BattleFormationTag, CommonFormation::HangUpFormationTag,
        CommonFormation::PVPFormationTag_ArenaNewDefense}) {
    int32_t place = 0;
    for (const int64_t key : CommonFormation::GetFormation(tag)) {
      // Counts empty places too, so the number is the position in the formation: the keys 0, 42
      // give "place 2: hero 42" and no line for place 1.
      ++place;
      if (key > 0) add(tag, " place ", place, ": hero ", key);
    }
  }
  return lines;
}

}  // namespace game
