/*
 * Holds the present layer of cards for one login and answers questions about its cards, events and
 * fights. SetInfoDataInfo stores a layer, and later updates patch that same object, so an event or
 * card update that comes before it is only logged and dropped. Most queries count or search the
 * layer's card list. SetBattleData must run before a fight's ratios are read or its end is sent,
 * since both use the card it records; Clear forgets that card and the active events but keeps the
 * layer.
 */
#include "data/expedition/elite_copy_manager.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "engine/preferences.h"
#include "enums/battle.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "panels/EliteCopyPanel.h"
#include "tables/rows/expedition.h"
#include "tables/rows/role.h"

namespace game {
namespace {

using CardKind = EnumEliteCopyCardType;
using CardEvent = EnumEliteCopySpecialEvent;
using LayerRow = ChallengeBattleTemplateVO;

constexpr int32_t kCardStands = 0, kCardDefeated = 1, kCardEventEnded = 3;  // a card's isKill

// By the kind's and the event's value.
constexpr std::string_view kCardIcons[] = {"",
                                           "items/chest_gold",
                                           "items/crystal_ball",
                                           "marks/skull",
                                           "items/crown",
                                           "items/cards",
                                           "items/bread",
                                           "items/bag",
                                           "items/candle"};
constexpr std::string_view kCardEventIcons[] = {
    "", "items/heart", "marks/lock", "marks/lowered", "items/gold", "items/gold_pile", "marks/health"};

PerLogin<EliteCopyState> elite_copy;

// Callers need no null check of their own: without a layer they walk an empty list, so counts are
// 0 and searches find nothing.
const List<Shared<CheckpointBoxBean>>& LayerCards() {
  const auto& layer = elite_copy->EliteCopyInfoData;
  return ItemsOf(layer ? layer->checkpointBoxBean : nullptr);
}

template <class Test>
int32_t CountCards(Test test) {
  return static_cast<int32_t>(
      std::ranges::count_if(LayerCards(), [&](const auto& card) { return test(*card); }));
}

int32_t CountCardsOf(CardKind kind) {
  return CountCards([&](const auto& card) { return CardKind{card.status} == kind; });
}

bool IsFightCard(const CheckpointBoxBean& card) {
  return CardKind{card.status} == CardKind::EliteMonster || CardKind{card.status} == CardKind::Boss;
}

// Also true when there is no fight card or no layer at all, so callers that mean a finished layer
// must test more than this.
bool AreShownFightsWon() {
  return CountCards([](const auto& card) { return IsFightCard(card) && card.isKill != kCardDefeated; }) == 0;
}

// Changes the held card objects in place. An id is skipped if no card has it or if its card is not
// a special event, so a fight card's isKill is never touched here.
void MarkEventCards(const List<int32_t>& box_ids, int32_t mark) {
  for (const int32_t id : box_ids) {
    const auto carries = [&](const auto& card) {
      return card->boxId == id && CardKind{card->status} == CardKind::SpecialEvent;
    };
    if (const auto card = FirstWhere(LayerCards(), carries)) card->isKill = mark;
  }
}

// The caller names one column for elite monsters and one for the boss. With no row, or for another
// kind of card, the answer is 100 percent, which leaves the figure unchanged.
int32_t CardFightRatio(int32_t LayerRow::*monster, int32_t LayerRow::*boss) {
  const auto row = elite_copy->challengBattleTemplate;
  if (row && elite_copy->EliteBattleType == CardKind::Boss) return (*row).*boss;
  return row && elite_copy->EliteBattleType == CardKind::EliteMonster ? (*row).*monster : 100;
}

// Server and role are part of the key, so each character on a device has its own record of the
// tips it has seen.
std::string CardTipKey(std::string_view tag) {
  return Join(RolePort::Get().ServerId(), "_", RoleDataCenter::Info().roleKey, "_", tag);
}

}  // namespace

EliteCopyState& EliteCopyManager::State() { return *elite_copy; }

// Relies on the last row having the highest ID. If that is 30, layer 12 uses row 12 and layer 35
// uses row 30; with an empty table the layer number comes back as it is.
int32_t EliteCopyManager::RowOfLayer(int32_t layer) {
  const auto rows = ChallengeBattleTemplateVODataCenter::All();
  return rows.empty() ? layer : std::min(layer, rows.back().ID);
}

void EliteCopyManager::Clear() {
  EliteCopyState& state = State();
  state.EliteCopySpecialEventList.clear();
  state.pointBoxId = 0;
  state.EliteBattleType = CardKind::Null;
  state.challengBattleTemplate = nullptr;
}

void EliteCopyManager::SetInfoDataInfo(const Shared<GC_Elisitcopy_Info_Msg>& layer) {
  State().EliteCopyInfoData = layer;
  // These are the layer's own lists, so the comparison inside finds no change: the cards keep the
  // marks they came with, and only the active events are rebuilt.
  SetEliteSpecialEvent(layer->specialId, layer->boxId);
}

void EliteCopyManager::SetEliteSpecialEvent(Shared<List<int32_t>> eventIds, Shared<List<int32_t>> boxIds) {
  const auto layer = State().EliteCopyInfoData;
  if (!layer) return LogWarning("the elite copy's events came before its layer");
  if (eventIds != layer->specialId || boxIds != layer->boxId) {
    // The old cards are marked while layer->boxId still names them, and before the new ones. A
    // card in both lists thus ends as standing; in the reverse order it would end as 3, its event
    // over.
    MarkEventCards(ItemsOf(layer->boxId), kCardEventEnded);
    layer->specialId = eventIds;
    layer->boxId = boxIds;
    MarkEventCards(ItemsOf(boxIds), kCardStands);
  }
  auto& active = State().EliteCopySpecialEventList;
  active.clear();
  for (const int32_t id : ItemsOf(eventIds)) {
    // Keyed by the row's type, not by the id: of two events of one type the later stays, and an id
    // without a row is left out.
    if (const auto row = ChallengeEventTemplateVODataCenter::GetTemplateVO(id, true))
      active[CardEvent{row->EventType}] = row;
  }
}

void EliteCopyManager::UpdateInfo(const Shared<CheckpointBoxBean>& card) {
  const auto layer = State().EliteCopyInfoData;
  if (!layer) return LogWarning("a card of the elite copy came before its layer");
  // A card not yet held is appended. Otherwise the pointer in the list is replaced, so a card
  // fetched earlier with GetCheckPointBoxBean is no longer the one in the layer.
  if (!GetCheckPointBoxBean(card->boxId)) return layer->checkpointBoxBean->push_back(card);
  for (auto& held : *layer->checkpointBoxBean) {
    if (held->boxId == card->boxId) held = card;
  }
}

void EliteCopyManager::SetStamina(int32_t n) {
  if (const auto layer = State().EliteCopyInfoData) layer->tili = n;
}

void EliteCopyManager::SetkeyFragment(int32_t n) {
  if (const auto layer = State().EliteCopyInfoData) layer->keyFragmentNum = n;
}

void EliteCopyManager::SetBattleData(int32_t layer, int32_t boxId, CardType kind) {
  EliteCopyState& state = State();
  state.pointBoxId = boxId;
  state.EliteBattleType = kind;
  state.challengBattleTemplate = ChallengeBattleTemplateVODataCenter::GetTemplateVO(RowOfLayer(layer), true);
}

bool EliteCopyManager::IsFighting() {
  return CurrentFight().type == BattleType::ELITE_BATTLE &&
         CurrentFight().back.panel == panels::EliteCopyPanel;
}

void EliteCopyManager::SendCardFinished(int32_t endPointHp) {
  ElisitcopyCGMessage::CG_Elisitcopy_finish(State().pointBoxId, endPointHp, true);
}

void EliteCopyManager::SetEliteCopyRedPoint() {
  const auto layer = State().EliteCopyInfoData;
  const auto waits = [](const auto& card) { return IsFightCard(card) && card.isKill == kCardStands; };
  // Lit while there is stamina to spend or a fight still to win; without a layer both dots go out.
  const bool lit = layer && (layer->tili > 0 || CountCards(waits) > 0);
  SetDot(EmRedPointType::EliteInstanceHasPhysical, lit);
  SetDot(EmRedPointType::EliteInstanceHasTili, lit);
}

std::string_view EliteCopyManager::GetCardIconName(CardType kind) {
  return EntryAt(kCardIcons, static_cast<int32_t>(kind));
}

std::string_view EliteCopyManager::GetSpecialEventIconName(CardEvent event) {
  return EntryAt(kCardEventIcons, static_cast<int32_t>(event));
}

int32_t EliteCopyManager::GetEliteCopyTipState(std::string_view tag) {
  return Preferences::Current().GetInt(CardTipKey(tag), 0);
}
void EliteCopyManager::SetEliteCopyTipState(std::string_view tag, int32_t value) {
  Preferences::Current().SetInt(CardTipKey(tag), value);
}

const std::vector<int64_t>& EliteCopyManager::GetEliteCopyFormationHeroData() {
  // The list is loaded anew on each call into the login's state, so the returned reference shows
  // the result of the latest call.
  auto& keys = State().EliteCopyFormation;
  keys = CommonFormation::LoadFormation(CommonFormation::EliteCopyFormationTarget)
             .value_or(CommonFormation::Keys());
  // An empty formation, even a saved one, is filled below with the strongest heroes, up to the
  // level row's pvpPlayer. If that is 5 and the player has 3 heroes, all 3 go in; without a row
  // for the level the list stays empty.
  if (!keys.empty()) return keys;
  const auto level = PlayerExpTemplateVODataCenter::GetTemplateVO(RoleDataCenter::GetLevel(), true);
  HeroList heroes = HeroQueries::GetAllHero();
  std::ranges::stable_sort(heroes,
                           [](const auto& a, const auto& b) { return HeroOrder::SortHeroByPower(a, b) < 0; });
  for (const auto& hero : heroes) {
    if (level && std::ssize(keys) < level->pvpPlayer) keys.push_back(hero->Key());
  }
  return keys;
}

Shared<CheckpointBoxBean> EliteCopyManager::GetCheckPointBoxBean(int32_t boxId) {
  return FirstWhere(LayerCards(), [&](const auto& card) { return card->boxId == boxId; });
}

Shared<CheckpointBoxBean> EliteCopyManager::GetBoxBeanByType(CardType kind) {
  return FirstWhere(LayerCards(), [&](const auto& card) { return CardKind{card->status} == kind; });
}

int32_t EliteCopyManager::GetEliteSpecialEvent(CardEvent event) {
  const auto active = State().EliteCopySpecialEventList.find(event);
  // An inactive event and an active one whose parameter is 0 look the same to the caller.
  return active == State().EliteCopySpecialEventList.end() ? 0 : active->second->EventParameter;
}

int32_t EliteCopyManager::GetSpecialMoneySort() {
  const auto layer = State().EliteCopyInfoData;
  if (!layer) return 0;
  const auto place = [&](CardEvent event) {
    return IndexWhere(ItemsOf(layer->specialId), [&](int32_t id) { return CardEvent{id} == event; });
  };
  const int32_t halved = place(CardEvent::MoneyHalf);
  // Halving at place 0 and doubling at place 1 give 1, and the reverse gives 0. Halving alone also
  // gives 0, since the place of the missing event is negative.
  return halved >= 0 && halved < place(CardEvent::MoneyDouble);
}

int32_t EliteCopyManager::GetCurrentHpRatio() {
  return CardFightRatio(&LayerRow::hpRatio, &LayerRow::hpRatioB);
}
int32_t EliteCopyManager::GetCurrentAtkRatio() {
  return CardFightRatio(&LayerRow::atkRatio, &LayerRow::atkRatioB);
}
int32_t EliteCopyManager::GetCurrentArmorRatio() {
  return CardFightRatio(&LayerRow::armorRatio, &LayerRow::armorRatioB);
}
int32_t EliteCopyManager::GetCurrentMagicResistanceRatio() {
  return CardFightRatio(&LayerRow::magicResRatio, &LayerRow::magicResRatioB);
}

bool EliteCopyManager::IsFinishAllBattle() {
  const auto layer = State().EliteCopyInfoData;
  const auto row =
      layer ? DataCenter<LayerRow>::GetTemplateVO(RowOfLayer(layer->checkpointId), true) : nullptr;
  // Won fights alone are not enough, as more monsters may still turn up. If the row has 3 monsters
  // and 1 boss, two beaten monsters pass the first test but fail the count, 2 against 3.
  return row && AreShownFightsWon() && CountCardsOf(CardKind::EliteMonster) == row->MonsterNum &&
         CountCardsOf(CardKind::Boss) == row->BossNum;
}

bool EliteCopyManager::IsHaveBattleCard() { return CountCards(IsFightCard) > 0; }

int32_t EliteCopyManager::GetKilldMonsterCount(CardType kind) {
  return CountCards(
      [&](const auto& card) { return CardKind{card.status} == kind && card.isKill == kCardDefeated; });
}

bool EliteCopyManager::CheckGetAllCard() {
  // The layer is tested first because without one the count of closed cards would be 0 as well,
  // and would read as all open.
  return State().EliteCopyInfoData && CountCards([](const auto& card) { return card.isOpen == 0; }) == 0;
}

bool EliteCopyManager::CheckIsAllFinished() { return CheckGetAllCard() && AreShownFightsWon(); }

}  // namespace game
