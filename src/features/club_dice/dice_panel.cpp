/*
 * Runs the club's dice game and the screen with the rewards of its ranking. The buttons only send
 * requests. What comes back arrives in two ways: changed ShakeData redraws the counts and buttons
 * through SetShakeCubeBaseInfo, while calls through ClubDiceScreen start or end the show of a
 * throw and fill the rankings. A throw hides the controls, plays the Throw routine and ends in
 * ShowResult, which reads the game from the data center. The panel itself keeps just the ranked
 * clubs and a flag for the first answer.
 */
#include "data/club/club_data_center.h"
#include "data/club/club_screens.h"
#include "data/club/club_shake_dice_data_center.h"
#include "data/club/own_club.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/self_uid.h"
#include "data/system/server_day.h"
#include "data_types/ShakeData.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "enums/items.h"
#include "features/club_dice/dice_row.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubShakeDiceRankPanel.h"
#include "panels/ShakeDicePanel.h"
#include "protocol/club_dice.h"
#include "shell/ask.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/club_dice.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/place_rewards.h"
#include "widgets/items/price.h"
#include "widgets/motion/shake.h"
#include "widgets/players/ranking.h"

namespace game::club_dice {
namespace {

using Dice = ClubShakeDiceDataCenter;

constexpr double kFlyBackTime = 0.1;  // seconds a dice
constexpr float kShakeTime = 0.8f;

// The row for a throw with so many sixes; null beyond the table. The first row is for a throw without any.
Ptr<const ClubDodHeroTemplateVO> PrizeFor(int32_t sixes) {
  // The key is one above the number of sixes: 0 sixes read row 1, 3 sixes read row 4.
  return ClubDodHeroTemplateVODataCenter::GetTemplateVO(sixes + 1, false);
}

// Where the table of paid changes ends, the last price stays.
Ptr<const ClubDodHeroChangeTemplateVO> NextPaidChange(int32_t made) {
  if (const auto row = ClubDodHeroChangeTemplateVODataCenter::GetTemplateVO(made + 1, false)) return row;
  const auto rows = ClubDodHeroChangeTemplateVODataCenter::All();
  // With rows 1 to 5 and 7 changes made, the lookup of 8 finds nothing, so the row with the
  // highest num, 5, sets the price. Searching by num makes the order of the rows irrelevant. An
  // empty table gives null, and the paid button then stays hidden.
  const auto last = std::ranges::max_element(rows, {}, &ClubDodHeroChangeTemplateVO::num);
  return last != rows.end() && last->num > 0 ? &*last : nullptr;
}

// The server knows only the sixes. The other dice follow from the throw, so that they lie as they did when
// the player comes back.
Random ChanceOf(const GC_Club_Enter_Dice_Msg& game) {
  auto seed = static_cast<uint64_t>(ServerDay().time_since_epoch().count());
  // Each count gets three decimal digits of its own: a day count of 20000 with 3, 1 and 2 gives
  // 20000003001002. Counts below 1000 cannot run into each other, and equal values always lead to
  // the same seed.
  for (const int32_t part : {game.gameTimes, game.changeShakeTimes, game.payChangeShakeTimes})
    seed = seed * 1000 + static_cast<uint64_t>(part);
  return Random(seed);
}

void ShowRewards(AwardGridCtrl& grid, Ptr<const ClubDodHeroTemplateVO> prize) {
  // The operand of decltype is not evaluated, so a null prize is not dereferenced here. It merely
  // names the type of the empty list that is shown instead.
  grid.ShowAwards(Rewards(prize ? prize->rewards() : decltype(prize->rewards())()).ToRewardData());
}

// A member throws the dice and may change those that show no six. Every six counts for him and for his club.
class UIClubShakeCubePanel : public PanelOf<panels::ShakeDicePanel>, public ClubDiceScreen {
 public:
  void OnOpen() override {
    // The slot is filled before AskForAll sends anything, so that whoever goes through it finds
    // this screen once the answers arrive.
    Keep(ScreenSlot<ClubDiceScreen>::Fill(*this));
    // Reset at each opening, in case the panel object is used again: sixes kept from the last time
    // would otherwise count as already lying on the table.
    is_first_ = true;
    dice->ForgetKept();
    ShowShakeResultEnd();
    // The last row is taken for the best prize, which relies on the table running from few sixes
    // to many.
    if (const auto rows = ClubDodHeroTemplateVODataCenter::All(); !rows.empty())
      ShowRewards(*best, &rows.back());
    members->onTap = {};
    clubs->onTap = [this](const Shared<MessageRecord>& entry) {
      // Other clubs do not react to a tap, since the request below brings the members of the
      // player's own club.
      if (entry.As<ClubDiceRankBean>()->clubId != OwnShortClubId()) return;
      ClubDiceCGMessage::CG_Club_Show_Image(OwnShortClubId());
      tabs->SelectTab(kMembers);
    };
    Watch(EmDataType::ShakeData, &UIClubShakeCubePanel::SetShakeCubeBaseInfo);
    AskWith(&UIClubShakeCubePanel::AskForAll);
  }

  void OnBtnShakeClicked() {
    const auto& game = Dice::State().shakeDiceData;
    if (!game) return;
    if (game->gameTimes < 1) return TellNothingLeft();
    // Nothing moves yet. The throw is played when ShowShakeResultBegin is called.
    ClubDiceCGMessage::CG_Club_Start_Dice(OwnShortClubId(), MUtils::GetSelfUID());
  }
  void OnBtnFreeChangeAwardClicked() {
    if (Dice::State().shakeDiceData->changeShakeTimes < 1) return TellNothingLeft();
    Change(kFree);
  }
  KXTask<> OnBtnDiamondChangeAwardClicked() {
    // The cost is copied before the question, so a redraw of the price while it is open does not
    // alter the amount being asked about.
    const Cost cost = price->cost();
    if (!cost.Check()) co_return;
    const auto asking = Ask(TextOf("ClubDice_AskChange"), cost);
    const bool agreed = co_await asking;
    if (agreed) Change(kPaid);
  }
  void OnBtnGetAwardClicked() {
    ClubDiceCGMessage::CG_Club_Accounts_Dice(OwnShortClubId(), MUtils::GetSelfUID(), true,
                                             {&Scope(), [this](const RequestEnd& end) {
                                                // The rankings are asked for again only after the
                                                // request has ended as Done, as a failed one gives
                                                // no reason to refresh them.
                                                if (end == RequestEnd::Done) AskForRanks();
                                              }});
  }
  void OnBtnShakeDiceRankClicked() { Open(panels::ClubShakeDiceRankPanel, ranked_); }

  void ShowShakeResultBegin(bool isChange, bool isFirstOpen) override {
    LetCupWait(false);
    cup_view->SetActive(false);
    result_view->SetActive(true);
    // The prizes, the buttons and the toggle stay hidden until ShowResult, so the player cannot
    // start another throw or change from here while the routine runs.
    prizes->SetActive(false);
    buttons->SetActive(false);
    skip->node().SetActive(false);
    StartRoutine(Throw(isChange ? Dice::State().preShakeDiceCount : kNewThrow, isFirstOpen));
  }
  void ShowShakeResultEnd() override {
    LetCupWait(true);
    cup_view->SetActive(true);
    result_view->SetActive(false);
    skip->node().SetActive(true);
    dice->Clear();
  }
  bool IsInSight() override { return isUIActive(); }
  void ResetPreShakeDiceCount() override { dice->ForgetKept(); }

  void ShowRankPanelInfo(const List<Shared<ClubDiceRankBean>>& list) override {
    // The copy in a shared pointer can be held by the ranking and later by the rank panel,
    // whatever happens to the caller's list.
    ranked_ = MakeShared<List<Shared<ClubDiceRankBean>>>(list);
    clubs->Show(ranked_, &ClubDiceRankBean::clubImageCount);
    const auto& own = ClubDataCenter::State().clubInfo;
    if (!own) return;
    const auto entry = FirstWhere(list, [](const auto& each) { return each->clubId == OwnShortClubId(); });
    // A club that is missing from the list is passed on with rank 0 and a count of 0.
    clubs->ShowOwn(entry ? entry->rank : 0, Join(entry ? entry->clubImageCount : 0),
                   {.name = own->clubName, .level = own->lv});
  }
  void RefreshRankGrid(const List<Shared<ClubDiceRoleBean>>& list) override {
    members->Show(MakeShared<List<Shared<ClubDiceRoleBean>>>(list), &ClubDiceRoleBean::roleImageCount);
  }

 private:
  void AskForAll() {
    ClubDiceCGMessage::CG_Club_Enter_Dice(OwnShortClubId(), MUtils::GetSelfUID());
    AskForRanks();
  }
  static void AskForRanks() {
    ClubDiceCGMessage::CG_Club_Dice_Rank();
    ClubDiceCGMessage::CG_Club_Show_Image(OwnShortClubId());
  }
  static void TellNothingLeft() { MUtils::ShowNoticeWithoutCancel(TextOf("Shake_LeftTimes_NotEnough")); }
  static constexpr int kMembers = 1;  // the second tab of the rankings
  // These values are sent to the server as they are, so they cannot be renumbered on this side
  // alone.
  static constexpr int32_t kPaid = 0, kFree = 1;
  static void Change(int32_t way) {
    ClubDiceCGMessage::CG_Club_Change_Dice(OwnShortClubId(), MUtils::GetSelfUID(), way);
  }

  // It sways until it is thrown.
  void LetCupWait(bool waits) {
    constexpr float kDegrees = 4;
    cup->sway = waits ? kDegrees : 0;
    // The sway may end at a slant, so the cup is set upright whenever the state changes.
    cup->node().SetAngles({});
  }

  // Zero could not mark a new throw, because a change may have kept no six at all, and then all
  // dice have to fly back.
  static constexpr int32_t kNewThrow = -1;
  // After a throw that kept some sixes, the other dice fly back into the cup first.
  Routine Throw(int32_t kept, bool at_once) {
    if (kept != kNewThrow) {
      dice->ChangeAwardResult();
      // The wait grows with the dice that fly back: with 6 dice and 2 kept it is 0.4 seconds.
      co_await Seconds(kFlyBackTime * static_cast<double>(dice->dice.size() - kept));
    }
    // The toggle leaves out the shaking alone; the flight back above is played regardless.
    if (!at_once && !skip->Value()) {
      cup->StartShake({0, 0, -9}, {0, 0, 9}, {}, 0.06f, kShakeTime, kShakeTime);
      co_await Seconds(kShakeTime);
      cup->StopShake();
      cup->node().SetAngles({});
    }
    ShowResult(*Dice::State().shakeDiceData);
  }

  void ShowResult(const GC_Club_Enter_Dice_Msg& game) {
    const int32_t sixes = game.imageCount;
    dice->ShowShakeAwardResult(sixes, ChanceOf(game));
    buttons->SetActive(true);
    skip->node().SetActive(true);
    const auto prize = PrizeFor(sixes);
    // Without a row the prizes stay hidden, but the buttons are already back, so the game can go
    // on.
    if (!prize) return;
    prizes->SetActive(true);
    const auto better = PrizeFor(sixes + 1);
    ShowRewards(*result, prize);
    // At the top of the table there is no better row, and both grids show the same prize.
    ShowRewards(*next, better ? better : prize);
  }

  void SetShakeCubeBaseInfo() {
    const auto& game = Dice::State().shakeDiceData;
    if (!game) return;
    throws->SetText(TextOf("ClubDice_Throws", game->gameTimes));
    const auto paid = NextPaidChange(game->payChangeShakeTimes);
    if (paid) price->Show(Cost(EItemType::Diamond, 0, paid->cost));
    free_label->SetText(TextOf("ClubDice_ChangeFree", game->changeShakeTimes,
                               StaticDataCenter::GetConstVO()->godherochangetime));
    // The two ways to change exclude each other: with 2 free changes left just the free button
    // shows, with 0 left the paid one does, provided a price was found.
    free_change->node().SetActive(game->changeShakeTimes > 0);
    paid_change->SetActive(game->changeShakeTimes < 1 && paid);
    // Once every die shows a six there is nothing left to change. The count is signed and the size
    // unsigned, and cmp_less compares them by value, without a conversion that would make a
    // negative count huge.
    const bool can_change = std::cmp_less(game->imageCount, dice->dice.size());
    free_change->SetIsEnabled(can_change);
    price->node().GetComponent<UIButton3>()->SetIsEnabled(can_change);
    constexpr int32_t kHasThrown = 1;
    // The flag falls with the first answer, whatever its status. So a throw made before the screen
    // was opened is laid out here without shaking, and later answers do not start it again.
    if (std::exchange(is_first_, false) && game->gameStatus == kHasThrown) ShowShakeResultBegin(false, true);
  }

  Field<UIClubShakeCubeCollection> dice{"shakeCubeResult"};
  Field<UIShakeCtrl> cup{"cup"};
  Field<Node> cup_view{"shakePanel"}, result_view{"shakeResultPanel"}, prizes{"resultAwards"};
  Field<Node> buttons{"resultButtons"};
  Field<AwardGridCtrl> best{"bestAwards"}, result{"awards"}, next{"nextAwards"};
  Field<UILabel> throws{"throws"}, free_label{"freeLabel"};
  Field<UIButton3> free_change{"changeFree"};
  Field<Node> paid_change{"paid"};
  Field<PriceCtrl> price{"changePaid"};
  Field<UIToggle> skip{"skipAnimation"};
  Field<UITabCtrl> tabs{"tabs"};
  Field<Ranking> clubs{"clubs"}, members{"members"};
  Shared<List<Shared<ClubDiceRankBean>>> ranked_;  // the clubs, for the screen of their rewards
  bool is_first_ = true;                           // the next answer is the first since the screen was opened
};

// What the best clubs of the dice game receive, and where the player's own stands.
class UIClubShakeCubeClubRankPage : public PanelOf<panels::ClubShakeDiceRankPanel> {
 public:
  void OnOpen(Shared<List<Shared<ClubDiceRankBean>>> clubs) override {
    rewards->Show(PlaceRewards<&ClubDodHeroRankTemplateVO::rank, &ClubDodHeroRankTemplateVO::rank>());
    const auto& own = ClubDataCenter::State().clubInfo;
    my_club->SetActive(own != nullptr);
    if (!own) return;
    name->SetText(own->clubName);
    const auto entry =
        FirstWhere(ItemsOf(clubs), [](const auto& each) { return each->clubId == OwnShortClubId(); });
    // A club outside the list gets a text in place of a number.
    rank->SetText(entry ? Join(entry->rank) : TextOf("Impress_lable_NoRank"));
  }

 private:
  Field<RewardList> rewards{"rewards"};
  Field<Node> my_club{"myClub"};
  Field<UILabel> name{"myClubName"}, rank{"myClubRank"};
};

const PanelClass<
    UIClubShakeCubePanel, &UIClubShakeCubePanel::OnBtnShakeClicked,
    &UIClubShakeCubePanel::OnBtnFreeChangeAwardClicked, &UIClubShakeCubePanel::OnBtnDiamondChangeAwardClicked,
    &UIClubShakeCubePanel::OnBtnGetAwardClicked, &UIClubShakeCubePanel::OnBtnShakeDiceRankClicked>
    kDicePanel(panels::ShakeDicePanel);
const PanelClass<UIClubShakeCubeClubRankPage> kRankPanel(panels::ClubShakeDiceRankPanel);
const PanelSample kDiceSample(panels::ShakeDicePanel, {.player = "member"});
const PanelSample kRankSample(panels::ClubShakeDiceRankPanel,
                              {.player = "member", .args = [] {
                                 // The panel requests nothing itself, so the sample builds a list
                                 // with one entry. It carries the own club's id, which the search
                                 // in OnOpen needs to find rank 7.
                                 const auto own = MakeShared<ClubDiceRankBean>();
                                 own->clubId = OwnShortClubId();
                                 own->rank = 7;
                                 const auto clubs = MakeShared<List<Shared<ClubDiceRankBean>>>();
                                 clubs->push_back(own);
                                 return Args{clubs};
                               }});

}  // namespace
}  // namespace game::club_dice
