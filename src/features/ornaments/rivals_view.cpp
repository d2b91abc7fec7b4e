/*
 * Lists the rivals who have a wanted piece, both players and automata, and starts raids on them.
 * RivalsView::Open hides the grid and asks the server for a first batch; UpdateGridUI fills and
 * shows it when the answer is there, and OnBtnHuanYiPiClicked asks for another batch. Each row
 * draws itself from its own rival data and hands that data to the routine Raid, which checks
 * energy and truce before it sends the request. CheckRaidEnergy is shared with the box that raids
 * for all pieces.
 */
#include "features/ornaments/rivals_view.h"

#include <algorithm>

#include "data/items/owned.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/profiles/other_player_data_center.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/formation/public/formation.h"
#include "features/guide/public/mount_point.h"
#include "features/ornaments/ornament_head.h"
#include "framework/dots/function_switches.h"
#include "panels/StrengthEnergyBuyPanel.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/rows/functions.h"
#include "tables/rows/heroes.h"
#include "tables/rows/ornaments.h"
#include "tables/static_data_center.h"

// The players from whom a missing piece of an ornament can be raided.
namespace game::ornaments {
namespace {

using RivalRow = UIOrnamentPlayerItemCtrl;
using RivalsView = UIOrnamentPickChoosePlayerPanel;
const ComponentClass<RivalRow, &RivalRow::OnHeroPortraitCtrl, &RivalRow::OnBeastIconClicked,
                     &RivalRow::OnBtnQiangDuoClicked, &RivalRow::OnBtnQiangWuCiClicked>
    kRowClass;
const ComponentClass<RivalsView, &RivalsView::OnBtnHuanYiPiClicked> kRivalsClass;

constexpr int32_t kFirstBatch = 0, kNextBatch = 1;  // of rivals
constexpr int32_t kOneRaid = 1, kFiveRaids = 2;
constexpr double kBatchGap = 10;  // seconds
constexpr int32_t kRaidMountPoint = 13001;

Cost RaidEnergy() { return {EItemType::Energy, 0, StaticDataCenter::GetConstVO()->energyConsumption}; }

bool MayRaidFiveTimes() {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  // Either the VIP row grants it or the function has been opened. Without a VIP row the answer is
  // no, whatever the function says.
  return vip && (vip->loots5 == 1 || RoleDataCenter::IsFunctionOpened(EmFunctionID::OrnamentPentaGrab));
}

std::string FiveRaidsHint() {
  // Names both ways that MayRaidFiveTimes accepts: the first VIP level with loots5 set to 1, and
  // the level at which the function opens. A row that is not found gives 0.
  const auto vip = FirstBy<&VipPrivilegeTemplateVO::loots5>(1);
  const auto function = NewFunctionTemplateVODataCenter::GetTemplateVO(
      static_cast<int32_t>(EmFunctionID::OrnamentPentaGrab), true);
  return TextOf("Ornament_PentaGrabEnableTip", vip ? vip->vipLv : 0, function ? function->openLv : 0);
}

// Asks before it ends the player's truce.
Routine Raid(Shared<OrnamentRoleInfoItemData> rival, int32_t times) {
  // Energy comes first, so that nobody is asked to give up a truce for a raid they cannot pay for.
  // The rival is held by a shared pointer of the routine's own, and so outlives a list that is
  // replaced while the question is open.
  if (!CheckRaidEnergy()) co_return;
  // Automata do not put the truce at stake, so raiding them goes ahead without the question.
  if (rival->IsPlayer() && !RoleDataCenter::Info().nowarTime.Passed()) {
    const auto asking = Ask(TextOf("Ornament_Will_LoseAvoidFight"));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
  }
  constexpr bool kToOwners = true;  // the screen comes back with those who have the piece
  OrnamentCGMessage::CG_Grab_OrnamentsChip(
      rival->data->rolekey, rival->ornamentChipsTemVO->ornamentsID, times, true,
      BeginFight({.pvpType = EmPVPType::Grab, .back = {.args = {kToOwners}, .scene = SceneStart::Ornament}}));
}

}  // namespace

bool CheckRaidEnergy() {
  // On false the panel for buying energy is already opening, so callers only have to stop.
  if (RaidEnergy().Enough()) return true;
  Open(panels::StrengthEnergyBuyPanel, static_cast<int32_t>(EItemType::Energy));
  return false;
}

void RivalRow::SetInfo() {
  const auto rival = Data<OrnamentRoleInfoItemData>();
  const RoleInfo& role = *rival->data;
  // An automaton is named by a text's key.
  const std::string name = rival->IsPlayer()
                               ? SystemDataCenter::CombineClubAndName(role.nickname, role.clubFlag)
                               : std::string(Localization::Get(role.nickname));
  player->Show({.name = name,
                .image = role.headpic,
                .level = role.lv,
                .power = role.battlevalue,
                .hall = HallMembership::Of(role)});
  const OrnamentsTemplateVO& piece = *rival->ornamentChipsTemVO;
  lblProbely->SetText(TextOf(ChanceKey(rival->IsPlayer() ? piece.player : piece.robot)));
  // Five raids at once come with VIP levels, which a server under review does not show.
  btnQiangWuCi->SetActive(!rival->IsPlayer() && !FunctionOpenMgr::Current().hideInReview &&
                          MayRaidFiveTimes());
  // The same condition as in OnBeastIconClicked, so the empty icon is the one that answers with
  // the toast.
  const bool has_beast = role.pet && role.pet->petId > 0;
  has_beast ? beastIcon->SetIcon(*role.pet) : beastIcon->SetEmpty();
  ShowHeroes(ItemsOf(role.heroList));
}

void RivalRow::ShowHeroes(const List<Shared<ArenaHeroInfo>>& team) {
  // Hidden portraits are included because rows are reused: those that a smaller team left hidden
  // must be found again, or the loop below would clone more than needed.
  auto portraits = heroes->GetComponentsInChildren<HeroPortraitCtrl>(Inactive::Include);
  // With 3 portraits and a team of 5 this adds Hero (4) and Hero (5). The layout must hold at
  // least one portrait, since the first serves as the pattern.
  while (portraits.size() < team.size()) {
    Node& copy = portraits.front()->node().Clone(portraits.front()->node().Parent());
    copy.SetName(Format("Hero ({0})", portraits.size() + 1));
    portraits.push_back(&*copy.GetComponent<HeroPortraitCtrl>());
  }
  for (size_t i = 0; i < portraits.size(); ++i) {
    // Portraits beyond the team get no hero and are hidden, as are heroes without a row in the
    // table. With 5 portraits and a team of 3, the last two disappear.
    const auto hero = EntryAt(team, static_cast<int32_t>(i));
    const auto form = hero ? HeroTemplateVODataCenter::GetTemplateVO(hero->heroId, true) : nullptr;
    portraits[i]->node().SetActive(bool(form));
    if (!form) continue;
    portraits[i]->SetPortrait(hero->skinId, *form, hero->traitLv, 0, 0, hero->lv);
    // OnHeroPortraitCtrl reads this back from place 0 as the same shared type, so the two have to
    // be changed together.
    portraits[i]->userData = {hero};
  }
}

void RivalRow::OnHeroPortraitCtrl(HeroPortraitCtrl* portrait) {
  // Set before the line-up is requested, so that it can open on the hero that was clicked.
  formation::SetDefaultShowHeroID(portrait->userData.at(0).As<Shared<ArenaHeroInfo>>()->heroId);
  ShowLineUp();
}

void RivalRow::ShowLineUp() {
  const auto rival = Data<OrnamentRoleInfoItemData>();
  // The second argument is true for an automaton, hence the negation.
  OtherPlayerDataCenter::RequireOtherPlayInfo(rival->data->rolekey, !rival->IsPlayer());
}

void RivalRow::OnBeastIconClicked() {
  const auto& pet = Data<OrnamentRoleInfoItemData>()->data->pet;
  if (!pet || pet->petId < 1) return Toast("Arena_BeastLocked");
  ShowLineUp();
}

void RivalRow::OnBtnQiangDuoClicked() { StartRoutine(Raid(Data<OrnamentRoleInfoItemData>(), kOneRaid)); }

void RivalRow::OnBtnQiangWuCiClicked() {
  if (!MayRaidFiveTimes()) return UIPopTipsManager::PopText(FiveRaidsHint());
  StartRoutine(Raid(Data<OrnamentRoleInfoItemData>(), kFiveRaids));
}

void RivalsView::Open(const OrnamentsTemplateVO& piece) {
  // The address is kept for as long as the page is used: for the answers of the server, for
  // further batches and for the raids. It therefore has to point to a table row.
  piece_ = &piece;
  node().SetActive(true);
  pieceName->SetText(NameOf(piece));
  ShowEnergy();
  grid->node().SetActive(false);  // until the server has told who has the piece
  OrnamentCGMessage::CG_Grab_RoleList(piece.ornamentsID, kFirstBatch, true);
}

void RivalsView::ShowEnergy() {
  energyLeft->SetText(TextOf("Ornament_EnergyLeft", OwnedCount(EItemType::Energy)));
  lblConsumeJingLi->Show(RaidEnergy());
}

void RivalsView::UpdateGridUI(const Shared<GC_Grab_RoleInfoList_Msg>& msg) {
  // Without a piece there is nothing to attach the rivals to, which is the case until Open has
  // been called.
  if (!piece_) return;
  std::vector<Shared<OrnamentRoleInfoItemData>> rivals;
  for (const auto& role : ItemsOf(msg->grabRoleInfoList)) {
    const auto& rival = rivals.emplace_back(MakeShared<OrnamentRoleInfoItemData>());
    rival->data = role;
    // The roles in the message are joined with the piece here, since each row needs both for the
    // chance it shows and for its raid.
    rival->ornamentChipsTemVO = piece_;
  }
  // Rivals with an equal Order stay in the sequence in which the server sent them.
  std::ranges::stable_sort(rivals, {}, [](const auto& rival) { return rival->Order(); });
  grid->node().SetActive(true);
  grid->SetInfoList(rivals, playerItem, {.bResetPos = true});
  // Asked for only after the list has been set, as the cells come from it. With no rivals there is
  // no first cell, and the guide gets no button to point at.
  const auto first = grid->GetItemObjectByDataIndex(0);
  if (first) guide::BindUIObject(*first->node().FindInTree("btnQiangDuo"), kRaidMountPoint);
}

void RivalsView::OnBtnHuanYiPiClicked() {
  if (!piece_) return;
  const double now = world().Clock().real_time;
  // A request at second 100 sets next_batch_ to 110: a click at 109 only gets the toast, one at
  // 110 goes through. The label counts down the same gap, given as 10,000 milliseconds, and then
  // returns to its usual text.
  if (now < next_batch_) return Toast("OrnamentPick_ChooseCD");
  next_batch_ = now + kBatchGap;
  lblChangeCD->StartCountDown(Deadline::In(static_cast<int64_t>(kBatchGap * 1000)),
                              [this] { lblChangeCD->SetText(TextOf("OrnamentPick_ChangeNext")); });
  OrnamentCGMessage::CG_Grab_RoleList(piece_->ornamentsID, kNextBatch, true);
}

}  // namespace game::ornaments
