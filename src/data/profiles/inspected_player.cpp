/*
 * Holds the line-up of the one other player being looked at and fills it step by step. A Require
 * call wipes the previous player, notes where the line-up comes from and, except for Imperial,
 * asks the server. The answer is turned into heroes and formation slots and can open the screen.
 * AskForOthersHeroDetails then fetches more about single heroes, and the answers update the stored
 * data and notify the screen. The getters return null while the line-up or the hero's data is
 * lacking.
 */
#include "core/lifetime.h"
#include "data/heroes/hero_skins.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/profiles/other_player_data_center.h"
#include "engine/base/log.h"
#include "panels/FormationOthersPanel.h"
#include "protocol/answers.h"
#include "protocol/role.h"
#include "protocol/system.h"
#include "shell/screen_slot.h"
#include "tables/rows/skins.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

PerLogin<InspectedPlayer> inspected;

// The reset comes first because it replaces the whole record: as, isAutomaton or any other field
// set before it would be lost.
void BeginInspection(InspectedAs as) {
  OtherPlayerDataCenter::ResetOthersInfo();
  inspected->as = as;
}

bool HasLineUp(bool has) {
  if (!has) LogError("others info has not received");
  return has;
}

void AddOwnFields(HeroAttributeBean& record, const ArenaHeroInfo& hero) { record.skinId = hero.skinId; }

// The worn skin is worked out from the hero's skin list; 0 means that none was found.
void AddOwnFields(HeroAttributeBean& record, const LadderHeroInfo& hero) {
  record.hp = static_cast<int32_t>(hero.baseHp);
  record.attack = hero.baseAttack;
  record.armor = hero.baseArmor;
  record.magicResistance = hero.baseMagicResistance;
  record.finishFateIds = hero.finishFateIds;
  const auto worn = HeroSkins::GetSkinTemplateVOBySkinList(ItemsOf(hero.skinList));
  record.skinId = worn ? worn->skinID : 0;
}

// Positions count from 1 and slots from 0: position 3 fills slots[2], whose index is then 3. If
// the lookup finds no slot, the formation stays unchanged.
void PlaceHero(const HeroAttributeBean& hero, int32_t position) {
  const auto& slots = inspected->othersFomation;
  if (position == 0 || position >= std::ssize(slots)) LogError("Invalide positon: ", position);
  const auto slot = EntryAt(slots, position - 1);
  if (!slot) return;
  slot->index = position;
  slot->heroId = hero.heroId;
  slot->heroKey = hero.key;
}

template <class Hero>
void KeepLineUp(const List<Shared<Hero>>& heroes) {
  inspected->othersHeroDataList.clear();
  inspected->othersFomation.clear();
  // The slots must exist before a hero is placed, since PlaceHero only fills existing ones. The
  // loop includes the maximum, so a maximum of 5 makes 6 slots.
  for (int32_t slot = 0; slot <= StaticDataCenter::maxFormationSize(); ++slot)
    inspected->othersFomation.push_back(MakeShared<ArenaEmbattleInfo>());
  if (heroes.empty()) LogInfo("the player shows no heroes");
  for (const auto& hero : heroes) {
    const auto record = MakeShared<HeroAttributeBean>();
    record->key = hero->key;
    record->heroId = hero->heroId;
    record->lv = hero->lv;
    record->fightPower = hero->fightPower;
    record->skinList = hero->skinList;
    AddOwnFields(*record, *hero);
    const auto shown = inspected->othersHeroDataList.emplace_back(MakeShared<HeroData>(record));
    // Dressing with an empty message gives the hero lists of his own, so neither gear pointer is
    // null.
    OtherPlayerDataCenter::Dress(*shown, {});  // until more is known
    PlaceHero(*record, hero->pvpbattle);
  }
}

const AnswerHandlers kLineUpHandlers{OtherPlayerDataCenter::OnLadderMatchOthersRoleInfoReceived,
                                     OtherPlayerDataCenter::OnOthersHeroAttributeDataReceived,
                                     OtherPlayerDataCenter::OnOthersEquipmentAndOrnamentsReceived};

}  // namespace

InspectedPlayer& OtherPlayerDataCenter::Inspected() { return *inspected; }

void OtherPlayerDataCenter::RequireOtherPlayInfo(int64_t roleKey, bool is_automaton) {
  BeginInspection(InspectedAs::Role);
  inspected->isAutomaton = is_automaton;
  ArenaCGMessage::CG_Show_RoleHero(roleKey, true);
}

void OtherPlayerDataCenter::RequireOtherPlayInfoInLadderMatch(int64_t roleKey, int32_t serverID) {
  BeginInspection(InspectedAs::LadderMatch);
  LadderMatchCGMessage::CG_Show_Ladder_HeroInfo(roleKey, serverID, true);
}

// Sends nothing and ignores the key. AskForOthersHeroDetails sends nothing for this kind either.
void OtherPlayerDataCenter::RequireImperialOtherPlayInfo(int64_t) { BeginInspection(InspectedAs::Imperial); }

// It isn't among kLineUpHandlers; its caller decides with opens whether the screen comes up.
void OtherPlayerDataCenter::OnOthersRoleInfoReceived(const GC_Show_RoleHero_Msg& msg, bool opens) {
  inspected->othersInfo = msg.arenaInfo;
  KeepLineUp(ItemsOf(msg.arenaInfo->arenaHeroList));
  if (opens) Open(panels::FormationOthersPanel);
}

void OtherPlayerDataCenter::OnLadderMatchOthersRoleInfoReceived(
    const Shared<GC_Show_Ladder_HeroInfo_Msg>& msg) {
  inspected->lmOthersInfo = msg->info;
  // This answer brings the equipment along, so GetOthersEquipmentOrnamentData finds it by hero key
  // without a further request.
  for (const auto& hero : ItemsOf(msg->info->heroList))
    inspected->lmOthersEquipmentDatas[hero->key] = hero->equipList;
  KeepLineUp(ItemsOf(msg->info->heroList));
  Open(panels::FormationOthersPanel);
}

void OtherPlayerDataCenter::OnOthersHeroAttributeDataReceived(const Shared<GC_Select_RoleHero_Msg>& msg) {
  const auto details = msg->showHeroDetailed;
  const auto hero = FirstWhere(inspected->othersHeroDataList, [&](const auto& shown) {
    return shown->Key() == details->key && shown->heroServerData->heroId == details->heroId;
  });
  // An answer may come after another player was chosen; if its hero isn't in the list, the details
  // are dropped.
  if (!hero) return LogError("Hero data is not exist, heroID = ", details->heroId);
  // Only the server data is swapped. The HeroData object stays, so whoever already holds it sees
  // the details too.
  hero->heroServerData = details;
  ScreenSlot<OthersFormationScreen>::Call(&OthersFormationScreen::OnOnOthersHeroDataReceived, hero);
}

void OtherPlayerDataCenter::OnOthersEquipmentAndOrnamentsReceived(
    const Shared<GC_Get_Equipment_Ornaments_Msg>& msg) {
  Upsert(inspected->othersEquipmentOrnamentDataList, msg, &GC_Get_Equipment_Ornaments_Msg::herokey);
  ScreenSlot<OthersFormationScreen>::Call(&OthersFormationScreen::OnOthersEquimentOrnamentReceived);
}

void OtherPlayerDataCenter::AskForOthersHeroDetails(int64_t heroKey) {
  InspectedPlayer& player = Inspected();
  if (!HasLineUp(player.othersInfo || player.lmOthersInfo)) return;
  if (Contains(player.requiredHeroDatas, heroKey)) return;
  // Noted before sending, so that repeated calls ask once. A call made before the line-up came has
  // already returned without being noted and can be repeated later.
  player.requiredHeroDatas.push_back(heroKey);
  if (player.isLadderMatch() && player.lmOthersInfo)
    ArenaCGMessage::CG_Select_RoleHero(player.lmOthersInfo->roleKey, heroKey, true);
  // A ladder match ends here after its one request, and kinds other than Role have sent nothing.
  // Only Role goes on to ask for the hero's data through the profile cache as well.
  if (player.as != InspectedAs::Role || !player.othersInfo) return;
  ArenaCGMessage::CG_Select_RoleHero(player.othersInfo->roleKey, heroKey, true);
  RequestOtherRoleHero(player.othersInfo->roleKey, heroKey);
}

Shared<HeroData> OtherPlayerDataCenter::GetOthersHeroData(int64_t heroKey) {
  const InspectedPlayer& player = Inspected();
  if (!HasLineUp(player.othersInfo || player.lmOthersInfo)) return nullptr;
  return FirstWhere(player.othersHeroDataList, [&](const auto& hero) { return hero->Key() == heroKey; });
}

InspectedPlayer::Equipment OtherPlayerDataCenter::GetOthersEquipmentOrnamentData(int64_t heroKey) {
  const InspectedPlayer& player = Inspected();
  // Each kind is checked against its own source. A missing line-up is logged, while a hero without
  // known equipment gives null silently.
  if (!HasLineUp(player.isLadderMatch() ? player.lmOthersInfo != nullptr : player.othersInfo != nullptr))
    return nullptr;
  if (player.isLadderMatch()) {
    const auto worn = player.lmOthersEquipmentDatas.find(heroKey);
    return worn == player.lmOthersEquipmentDatas.end() ? nullptr : worn->second;
  }
  const auto answer = FirstWhere(player.othersEquipmentOrnamentDataList,
                                 [&](const auto& msg) { return msg->herokey == heroKey; });
  return answer ? answer->heroEquipInfoList : nullptr;
}

}  // namespace game
