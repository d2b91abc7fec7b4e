/*
 * Answers questions about a layer from the tables and the cards passed in, and keeps no state of
 * its own.
 */
#include "features/expedition/layer_rules.h"

#include <algorithm>

#include "core/numbers.h"
#include "data/expedition/elite_copy_manager.h"
#include "data/lists.h"
#include "enums/modes.h"
#include "tables/rows/base.h"
#include "tables/rows/expedition.h"
#include "tables/static_data_center.h"

namespace game::expedition {

Keys KeysOf(int32_t fragments) {
  // At least 1, so that the division holds for a table value of 0. With 10 needed, 23 fragments
  // make 2 whole keys and 3 loose.
  const int32_t needed = std::max(StaticDataCenter::GetConstVO()->ruriTrickKey, 1);
  return {fragments / needed, fragments % needed, needed};
}

List<int32_t> FaceDown(const List<Shared<CheckpointBoxBean>>& cards) {
  List<int32_t> ids;
  for (const auto& card : cards) {
    if (card->isOpen == 0) ids.push_back(card->boxId);
  }
  return ids;
}

Spoils SpoilsOf(const CheckpointBoxBean& card, int32_t layer) {
  const auto row =
      ChallengeBattleTemplateVODataCenter::GetTemplateVO(EliteCopyManager::RowOfLayer(layer), true);
  // A layer without a row brings neither provisions nor drops.
  if (!row) return {};
  const bool is_boss = EnumEliteCopyCardType{card.status} == EnumEliteCopyCardType::Boss;
  Spoils spoils;
  const std::vector<int32_t> changes =
      MUtils::SplitToIntList(is_boss ? row->BossWinChange : row->MonsterWinChang, ",");
  if (!changes.empty()) spoils.provisions = changes.front();
  // Once state is set, only the provisions remain. Otherwise typeIndex picks the drop's id from
  // the list separated by "|", and an id without a row leaves the drops empty.
  if (card.state != 0) return spoils;
  const int32_t id =
      EntryAt(MUtils::SplitToIntList(is_boss ? row->BOSSDrop : row->MonsterDrop, "|"), card.typeIndex);
  if (const auto drops = ChallengeSpoilsTemplateVODataCenter::GetTemplateVO(id, true))
    spoils.drops = drops->rewards();
  return spoils;
}

std::string_view TipOf(EnumEliteCopyCardType kind) {
  using M = EliteCopyManager;
  // Indexed by the number of the kind, so the order must match the enum; entry 0 has no key.
  constexpr std::string_view kTags[] = {"",
                                        M::FirstTipCardType_Box,
                                        M::FirstCardType_SpecialEvent,
                                        M::FirstCardType_EliteMonster,
                                        M::FirstCardType_Boss,
                                        M::FirstCardType_JokerBox,
                                        M::FirstCardType_HappinessBox,
                                        M::FirstCardType_LoseBox,
                                        M::FirstCardType_NullBox};
  return EntryAt(kTags, static_cast<int32_t>(kind));
}

}  // namespace game::expedition
