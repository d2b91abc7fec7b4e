/*
 * Shows the eight players of the knock-out and takes bets on them. The bet panel asks for the
 * players and seats them in the grid by their knock-out index; the bet button of a cell opens the
 * choice panel with that player's record, which checks the limit and the price and sends the bet.
 * The answer reaches the bet panel as a data event, and it then asks for the players again to
 * renew the numbers. Both panels follow the tournament's status and close when betting ends.
 */
#include "data/competition/competition_data_center.h"
#include "data/items/cost.h"
#include "data/items/item_tips.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/Competition_BetRoleInfo.h"
#include "data_types/Competition_BetStatus.h"
#include "data_types/Competition_Status.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CompetitionBetChooseType.h"
#include "panels/CompetitionBetPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "tables/rows/competition.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_row.h"
#include "widgets/items/price.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/player_tag.h"

namespace game::competition {
namespace {

using Competition = CompetitionDataCenter;

constexpr int32_t kGoldBet = Competition::kGoldBet, kDiamondBet = Competition::kDiamondBet;
constexpr int32_t kCandidates = 8;

// The bet named gold is paid in Silver, and any other type counts as the diamond bet. Without the
// constants row the cost is empty.
Cost CostOf(int32_t bet) {
  const auto prices = CompetitionConstantsTemplateVODataCenter::GetTemplateVO(1, true);
  if (!prices) return {};
  return bet == kGoldBet ? Cost(EItemType::Silver, 0, prices->ordinaryBettingGold)
                         : Cost(EItemType::Diamond, 0, prices->seniorBettingGold);
}

// What a bet brings whoever backs the champion.
Amount GainOf(int32_t bet) {
  // The first row of the type wins. Widening before the multiplication matters: 3,000,000 items
  // times 1,000 is beyond a signed 32-bit number.
  for (const CompetitionbettingTemplateVO& row : CompetitionbettingTemplateVODataCenter::All()) {
    if (row.bettingType == bet) return {row.itemType, row.itemID, int64_t{row.itemNum} * row.bonusTimes};
  }
  return {};
}

// Nobody bets on himself.
bool IsOwn(const ContestRoleInfo& player) { return player.roleKey == RoleDataCenter::Info().roleKey; }

bool AreBetsOver() {
  // NONE counts as not over, so a panel does not close before the status is known. Any other
  // status than betting counts as over, sign-up included.
  const EmCompetitionStatus status = Competition::Status();
  return status != EmCompetitionStatus::NONE && status != EmCompetitionStatus::CONTEST_STATUS_BETTING_BUFF;
}

// A boon or bane that a player fights with; a tap tells what it does.
class CompetitionBuffIconCtrl : public Component {
 public:
  void SetBuffInfo(int32_t buff) {
    buff_ = buff;
    // 0 or less means no boon and is not looked up; the icon hides then, as it does when the row
    // is missing.
    const auto row = buff > 0 ? CompetitionBuffTemplateVODataCenter::GetTemplateVO(buff, true) : nullptr;
    node().SetActive(row != nullptr);
    if (row) part::ShowImage(icon_, row->buffImageID);
  }
  void OnClick() {
    MUtils::ShowTextTip(TextOf("Competition_Buff_Title"), Competition::GetBuffTips(buff_), &node());
  }

 private:
  int32_t buff_ = 0;
  Field<UIImageCtrl> icon_{"icon"};
};

// One of the best eight, with the bets that the player has placed on him.
class CompetitionBetItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto player = Data<ContestRoleInfo>();
    const bool is_known = player->roleKey != 0;
    known_->SetActive(is_known);
    nobody_->SetActive(!is_known);
    // An empty seat stops here, with only the nobody part showing.
    if (!is_known) return;
    player_->Show(PlayerLook::Of(*player));
    bet_->SetIsEnabled(!IsOwn(*player));
    heroes_->Show(player->heroInfoList);
    buff_->SetBuffInfo(player->buffId);
    backers_->SetText(TextOf("Competition_Backers", player->bettingCount));
    // These are numbers of bets, not sums: 3 bets at a price of 200 show as 600. A currency
    // without bets is hidden.
    const auto [gold, diamonds] = Competition::GetMyBetOnOneRole(player->roleKey);
    gold_price_->node().SetActive(gold > 0);
    diamond_price_->node().SetActive(diamonds > 0);
    gold_price_->ShowGain(CostOf(kGoldBet).Times(gold));
    diamond_price_->ShowGain(CostOf(kDiamondBet).Times(diamonds));
  }
  void OnOwnBet() { Toast("Competition_NotOnYourself"); }
  void ClickBetButtonClick() { Open(panels::CompetitionBetChooseType, Data<ContestRoleInfo>()); }

 private:
  Field<Node> known_{"known"}, nobody_{"nobody"};
  Field<PlayerTag> player_{"player"};
  Field<HeroRow> heroes_{"heroRow"};
  Field<CompetitionBuffIconCtrl> buff_{"boon"};
  Field<UILabel> backers_{"backers"};
  Field<UIButton3> bet_{"bet"};
  Field<PriceCtrl> gold_price_{"ownGold"}, diamond_price_{"ownDiamonds"};
};

// The best eight, before they knock each other out: one may bet on who wins.
class CompetitionBetPanel : public PanelOf<panels::CompetitionBetPanel> {
 public:
  void OnOpen() override {
    Listen(EmDataType::Competition_BetStatus, &CompetitionBetPanel::OnBet);
    Watch(EmDataType::Competition_BetRoleInfo, &CompetitionBetPanel::Redraw);
    AskWith(&CompetitionBetPanel::Ask);
    Listen(EmDataType::Competition_Status, &CompetitionBetPanel::CloseInTime);
  }

 private:
  void Ask() { ContestCGMessage::CG_Get_SignupRoleList(true); }
  void CloseInTime() {
    if (!AreBetsOver()) return;
    Toast("Competition_BetsOver");
    ClosePanel();
  }
  void OnBet() {
    if (!Competition::BetRoleSuccess()) return;
    Toast("Competition_Bet_Success");
    // Asks again so that the backers and the player's own bets are up to date; the answer comes to
    // Redraw.
    Ask();
  }
  // In the order in which they will meet.
  void Redraw() {
    if (Competition::State().betRoleInfoList.empty()) return;  // the answer is on its way
    // Every seat starts with the same blank record, whose roleKey of 0 makes the cell show nobody.
    // The grid thus gets eight entries even when fewer players are known.
    std::vector<Shared<ContestRoleInfo>> seats(kCandidates, MakeShared<ContestRoleInfo>());
    for (const auto& player : Competition::State().betRoleInfoList) {
      // The index counts from 1, so player 3 takes seats[2]. The test keeps 0 or 9 from reaching
      // outside the list.
      if (player->indexEliminate >= 1 && player->indexEliminate <= kCandidates)
        seats[static_cast<size_t>(player->indexEliminate - 1)] = player;
    }
    candidates_->SetInfoList(seats, candidate_);
  }

  Field<UISuperGrid> candidates_{"candidates"};
  Field<CompetitionBetItemCtrl> candidate_{"candidate"};
};

// Bets gold or diamonds on one of them.
class CompetitionChooseBetTypePanel : public PanelOf<panels::CompetitionBetChooseType> {
 public:
  void OnOpen(Shared<ContestRoleInfo> candidate) override {
    player_ = candidate->roleKey;
    // A player's name is free text; escaped, its characters are not read as the label's markup.
    message_->SetText(TextOf("Competition_YouCanBet_Choose", EscapeMarkup(candidate->roleName)));
    const auto [gold, diamonds] = Competition::GetMyBetOnOneRole(player_);
    placed_->SetText(TextOf("Competition_AlreadyBet_DiamondX_GoldY", gold, diamonds));
    // The count here is what Bet holds against the limit, while the line above tells only of this
    // candidate.
    part::ShowCount(bets_, Competition::State().bettingCount, MostBets());
    gold_->Show(CostOf(kGoldBet));
    diamonds_->Show(CostOf(kDiamondBet));
    gold_gain_->ShowGain(GainOf(kGoldBet));
    diamond_gain_->ShowGain(GainOf(kDiamondBet));
    Listen(EmDataType::Competition_Status, &CompetitionChooseBetTypePanel::CloseInTime);
  }

  void OnCoinBetClick() { Bet(kGoldBet); }
  void OnDiamondBetClick() {
    // A missing privilege row refuses like a row without the right. The panel stays open then, so
    // the gold bet can still be chosen.
    const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
    if (!vip || vip->goldBetting != 1) return Toast("competition_bet_vip_tips");
    Bet(kDiamondBet);
  }

 private:
  // Closes without a word, since the bet panel gives the toast when it closes for the same reason.
  void CloseInTime() {
    if (AreBetsOver()) ClosePanel();
  }
  static int32_t MostBets() {
    // Without the constants row the limit is 0, and Bet refuses even the first bet, as 0 >= 0.
    const auto limits = CompetitionConstantsTemplateVODataCenter::GetTemplateVO(1, true);
    return limits ? limits->bettingTimes : 0;
  }
  void Bet(int32_t type) {
    if (Competition::State().bettingCount >= MostBets()) return Toast("Competition_BetsUsedUp");
    // A cost that fails Check sends nothing, but the panel closes in either case. Only the used-up
    // limit above leaves it open.
    if (CostOf(type).Check()) ContestCGMessage::CG_Contest_Betting(player_, type, true);
    ClosePanel();
  }

  int64_t player_ = 0;
  Field<UILabel> message_{"message"}, placed_{"placed"}, bets_{"bets"};
  Field<PriceCtrl> gold_{"goldBet"}, diamonds_{"diamondBet"}, gold_gain_{"goldGain"},
      diamond_gain_{"diamondGain"};
};

const ComponentClass<CompetitionBuffIconCtrl, &CompetitionBuffIconCtrl::OnClick> kBuffIconClass;
const ComponentClass<CompetitionBetItemCtrl, &CompetitionBetItemCtrl::ClickBetButtonClick,
                     &CompetitionBetItemCtrl::OnOwnBet>
    kCandidateClass;
const PanelClass<CompetitionBetPanel> kBetPanel(panels::CompetitionBetPanel);
const PanelClass<CompetitionChooseBetTypePanel, &CompetitionChooseBetTypePanel::OnCoinBetClick,
                 &CompetitionChooseBetTypePanel::OnDiamondBetClick>
    kChoicePanel(panels::CompetitionBetChooseType);
const PanelSample kChoiceSample(panels::CompetitionBetChooseType,
                                {.player = "star10",
                                 .before =
                                     [] {
                                       ContestCGMessage::CG_Get_MainContestInfo();
                                       ContestCGMessage::CG_Get_SignupRoleList();
                                     },
                                 .args =
                                     [] {
                                       // Picks somebody other than the player himself, whom the
                                       // list would not let him bet on.
                                       return Args{
                                           FirstWhere(Competition::State().betRoleInfoList,
                                                      [](const auto& each) { return !IsOwn(*each); })};
                                     }});
const PanelSample kBetSample(panels::CompetitionBetPanel, {.player = "star10", .before = [] {
                                                             ContestCGMessage::CG_Get_MainContestInfo();
                                                           }});

}  // namespace
}  // namespace game::competition
