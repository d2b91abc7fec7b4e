/*
 * Shows one raid mine with its owner, helpers, yield and possible actions, and lets its owner
 * choose how long he stays. Actions send a request, and when it ends the mine is asked for again.
 * The answer reaches Take, which keeps it in mine_, and Redraw works out texts and buttons from
 * it. Until then mine_ is null, which Redraw treats as a state of its own, neither free nor held.
 * While the panel is resumed, routines ask for the mine each minute and move the clock each
 * second.
 */
#include <algorithm>

#include "core/durations.h"
#include "core/every.h"
#include "data/items/cost.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/GetOneMine_Data.h"
#include "data_types/GetOnePageMineData.h"
#include "data_types/OccupyMineSuccess.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "features/mine_raids/raid_rules.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/GrabMineDetailPanel.h"
#include "panels/GrabMinePanle.h"
#include "panels/GrabMineSetTimePanel.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/format_time.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/player_tag.h"

namespace game::mine_raids {
namespace {

// What the server tells of a mine has no portraits.
void ShowPlayer(PlayerTag& tag, const PlayerLook& player) {
  tag.Show(player);
  part::Show(tag.roleImg->node().Parent(), false);
}

void AskFor(int32_t mine) { MineCGMessage::CG_Mine_Data(mine, false); }
// Whatever comes of a request, the mine is then shown as it is.
RequestEnded ThenAskFor(int32_t mine) {
  // The id is copied into the callback, so it needs neither the panel nor the row when the request
  // ends. If the panel shows another mine by then, Take drops the answer.
  return [mine](const RequestEnd&) { AskFor(mine); };
}

// Somebody who works in another player's mine.
struct HelperLine {
  Shared<HelperData> helper;
  int32_t mine = 0;
  bool is_own = false;  // the player's mine
};

// Somebody who helps in the mine. Its owner may send him away.
class SingleHelperInfo : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto line = Data<HelperLine>();
    ShowPlayer(*player, PlayerLook::Of(*line->helper));
    earned->SetText(TextOf("Raids_Earned", MUtils::FormatNumber(line->helper->outPut)));
    kick->SetActive(line->is_own);
  }
  void OnKickBtnClick() { StartRoutine(Kick(*Data<HelperLine>())); }

 private:
  // The line is taken by value: it lives in the coroutine while the question is open, even if the
  // grid gives this item another helper meanwhile.
  static Routine Kick(HelperLine line) {
    const auto asking =
        Ask(TextOf("GrabMineMainPanel_IsConfirmToKickHelper", EscapeMarkup(line.helper->name)));
    const bool agreed = co_await asking;
    if (agreed) MineCGMessage::CG_Mine_Kick(line.helper->uid, line.mine, true, ThenAskFor(line.mine));
  }

  Field<PlayerTag> player{"player"};
  Field<UILabel> earned{"earned"};
  Field<Node> kick{"kick"};
};

// A mine with its owner and helpers, and all that can be done about it.
class GrabMineDetailPanel : public PanelOf<panels::GrabMineDetailPanel> {
 public:
  void OnOpen(int32_t mine) override {
    row_ = StaticDataCenter::GetMineDataByID(mine);
    // The rest of the panel reads row_ without a check, so an id that has no row ends here.
    if (!row_) return ClosePanel();
    mine_ = nullptr;
    title->SetText(TextOf(row_->name));
    place->SetText(PlaceText(*row_));
    picture->SetImage(row_->pictureId);
    venue->SetImage(row_->pictureId);
    price->Show(PriceOfMine());
    helpersGive->SetText(
        TextOf("GrabMineDetail_Tips_helperDesc", PercentText(StaticDataCenter::GetConstVO()->helpproduce)));
    // The page counts too: ClubBonusAt reads it, so a new page can change the output of a mine
    // that is itself unchanged.
    Watch(EmDataType::GetOnePageMineData, &GrabMineDetailPanel::Redraw);
    Listen(EmDataType::GetOneMine_Data, &GrabMineDetailPanel::Take);
    Listen(EmDataType::OccupyMineSuccess, &GrabMineDetailPanel::Celebrate);
  }
  void OnResume() override {
    constexpr double kMinute = 60;
    // OnPause stops both routines by these names. This one brings in what other players do to the
    // mine; the next only redraws the time and sends nothing.
    StartRoutine(Every(kMinute, [this] { AskFor(row_->ID); }), "ask");
    StartRoutine(Every(1, [this] { ShowTime(); }), "time");
  }
  void OnPause() override {
    StopRoutine("ask");
    StopRoutine("time");
  }

  void OnGragEmptyClick() {
    if (MayTake()) MineCGMessage::CG_Mine_Occupy(row_->ID, true, ThenAskFor(row_->ID));
  }
  void OnGrabBtnClick() {
    if (!MayTake()) return;
    // BeginFight gets the list at this mine's tab and area as the place to go back to, and a
    // callback that asks for the mine afterwards. The id is copied, as row_ may have changed by
    // then.
    MineCGMessage::CG_Mine_Loot(row_->ID, true,
                                BeginFight({.back = {panels::GrabMinePanle, {row_->tab, row_->areaid}}},
                                           [mine = row_->ID] { AskFor(mine); }));
  }
  void OnHelpMineActionClick() {
    if (!mine_) return;
    if (std::ssize(ItemsOf(mine_->helperList)) >= kMostHelpers)
      return Toast("GrabMineDetail_ShowTips_helpersIsFull");
    // This check comes last because it shows a message of its own, so at most one appears. Unlike
    // taking a mine, helping is not checked against the price.
    if (!RefuseSecondIn(row_->areaid)) MineCGMessage::CG_Mine_Help(row_->ID, true, ThenAskFor(row_->ID));
  }
  void OnCancelBtnClick() { StartRoutine(GiveUp(), "giveUp"); }
  void OnTimeSetBtnClick() {
    if (!mine_) return;
    // `time` is how long the mine had been held when the answer came, and the next panel counts
    // with it, so it is brought up to date first. With 7100 seconds and 200 more gone by it
    // becomes 7300, and LeastHours gives 3 instead of 1. since_ stays as it is, so a second tap
    // doesn't add the time twice.
    mine_->time = static_cast<int32_t>((ServerNow() - since_) / 1000);
    Open(panels::GrabMineSetTimePanel, mine_);
  }
  void OnOwnerClick() {
    if (mine_ && mine_->uid != 0) profiles::Open(mine_->uid);
  }

 private:
  Cost PriceOfMine() const { return {EItemType{row_->costtype}, 0, row_->costnum}; }
  // Checked from left to right: without an answer nothing is taken, and RefuseSecondIn, which
  // shows a message, runs only after the price has passed.
  bool MayTake() const { return mine_ && PriceOfMine().Check() && !RefuseSecondIn(row_->areaid); }
  void Celebrate() {
    if (Raids::TakeSuccess()) success->Play();
  }

  Routine GiveUp() {
    // Relation and sum are fixed before the question, so that the request fits what the player was
    // asked even if a new answer replaces mine_ meanwhile. Redraw shows the button only to an
    // owner or a helper, so the else branch below means the owner.
    const Relation relation = RelationTo(*mine_);
    // For an owner the question names the mine's output, for a helper his own. If the mine has
    // 5000 and the player helped for 700, he is asked about 700.
    int64_t earned = mine_->outPut;
    for (const auto& helper : ItemsOf(mine_->helperList)) {
      if (relation == Relation::Helper && helper->uid == RoleDataCenter::Info().roleKey)
        earned = helper->outPut;
    }
    const auto asking = Ask(TextOf("GrabMineDetail_IsConfirmToGiveUp", MUtils::FormatNumber(earned)));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    if (relation == Relation::Helper) {
      MineCGMessage::CG_Mine_Helper_GiveUp(row_->ID, true, ThenAskFor(row_->ID));
    } else {
      MineCGMessage::CG_Mine_GiveUp(row_->ID, true, ThenAskFor(row_->ID));
    }
  }

  void Take(const Shared<GC_Mine_Data_Msg>& mine) {
    // Answers to requests for a mine shown earlier can still arrive.
    if (mine->mineId != row_->ID) return;
    mine_ = mine;
    // Server time is in milliseconds, `time` in seconds; widening first keeps a long holding from
    // overflowing. At 1000000 with 90 seconds held this gives 910000, and 30 seconds later
    // ShowTime counts 120.
    since_ = ServerNow() - int64_t{mine->time} * 1000;
    Redraw();
  }
  void ShowTime() {
    const bool held = mine_ && mine_->uid != 0;
    part::ShowText(time,
                   {held ? TextOf("Raids_HeldFor", MUtils::ClockText((ServerNow() - since_) / 1000)) : ""});
  }

  void Redraw() {
    const bool held = mine_ && mine_->uid != 0;
    ownerLine->SetActive(held);
    // An unknown mine is not a free one: before the first answer neither the owner nor this line
    // is shown.
    nobody->SetActive(mine_ && !held);
    if (held) {
      PlayerLook look = PlayerLook::Of(*mine_);
      look.power = PowerAfter(mine_->time, look.power);
      ShowPlayer(*owner, look);
    }
    ShowOutput(held);
    ShowTime();
    const Relation relation = mine_ ? RelationTo(*mine_) : Relation::None;
    std::vector<HelperLine> lines;
    for (const auto& helper : ItemsOf(mine_ ? mine_->helperList : nullptr))
      lines.push_back({helper, row_->ID, relation == Relation::Owner});
    helpers->SetInfoList(lines, helper);
    const bool others = held && relation == Relation::None;
    occupy->SetActive(mine_ && !held);
    grab->SetActive(others);
    help->SetActive(others && std::ssize(lines) < kMostHelpers);
    // Relation::None also stands for an unknown mine, hence the check of mine_.
    price->node().SetActive(mine_ && relation == Relation::None);
    giveUp->SetActive(relation != Relation::None);
    setTime->SetActive(relation == Relation::Owner);
  }

  void ShowOutput(bool held) {
    // A free mine counts as in its first hour. The hour comes from the `time` in mine_, not from
    // the running clock, so it moves on only when that is renewed.
    const auto hour = HourOf(held ? mine_->time : 0);
    const bool own = mine_ && RelationTo(*mine_) == Relation::Owner;
    // The club counts only for the player's own mine, because the page tells the size of his club,
    // not of another owner's.
    const Bonuses bonuses = held ? Bonuses{.time = mine_->timeAddition,
                                           .helpers = static_cast<int32_t>(ItemsOf(mine_->helperList).size()),
                                           .activity = Raids::State().MineAddition,
                                           .club = own ? ClubBonusAt(*row_) : 0}
                                 : Bonuses();
    const int64_t base = hour ? hour->produceunittimenum : 0;
    perMinute->SetText(TextOf("GrabMineDetail_RewardPerMinute", OutputPerMinute(base, row_->ratio, bonuses)));
    part::ShowText(bonusText, {BonusText(bonuses)});
    const int32_t weakness = held && hour ? hour->fatigue : 0;
    part::ShowText(tired, {weakness > 0 ? TextOf("GrabMineDetail_FightLabel", PercentText(weakness)) : ""});
    part::ShowText(output, {held ? TextOf("Raids_Earned", MUtils::FormatNumber(mine_->outPut)) : ""});
    const bool may_grab = held && RelationTo(*mine_) == Relation::None;
    part::ShowText(loot,
                   {may_grab ? TextOf("GrabMineDetail_NowRewardLabel", MUtils::FormatNumber(mine_->caRob),
                                      PercentText(mine_->outPut > 0 && hour ? hour->rob : 0))
                             : ""});
  }

  Field<UILabel> title{"title"};
  Field<UILabel> place{"place"};
  Field<UIImageCtrl> picture{"minePicture"};
  Field<UIImageCtrl> venue{"venue"};  // behind the edge
  Field<UILabel> perMinute{"perMinute"};
  Field<UILabel> bonusText{"bonusText"};
  Field<UILabel> tired{"tired"};
  Field<UILabel> time{"time"};
  Field<UILabel> output{"output"};
  Field<UILabel> loot{"loot"};
  Field<Node> ownerLine{"ownerLine"};
  Field<PlayerTag> owner{"owner"};
  Field<Node> nobody{"nobody"};
  Field<UISuperGrid> helpers{"helpers"};
  Field<SingleHelperInfo> helper{"helper"};
  Field<UILabel> helpersGive{"helpersGive"};
  Field<PriceCtrl> price{"price"};
  Field<Node> occupy{"occupy"};
  Field<Node> grab{"grab"};
  Field<Node> help{"help"};
  Field<Node> giveUp{"giveUp"};
  Field<Node> setTime{"setTime"};
  Field<UIParticleEffect> success{"success"};
  Ptr<const mineTemplateVO> row_;
  Shared<GC_Mine_Data_Msg> mine_;  // null until its answer is there
  int64_t since_ = 0;              // when the owner has come
};

// How long the owner wants to stay.
class GrabMineSetTimePanel : public PanelOf<panels::GrabMineSetTimePanel> {
 public:
  void OnOpen(Shared<GC_Mine_Data_Msg> mine) override {
    constexpr int32_t kUsual = 5;
    mine_ = mine;
    const auto row = StaticDataCenter::GetMineDataByID(mine->mineId);
    picture->SetImage(row ? row->pictureId : 0);
    state->SetText(mine->setTime > 0 ? TextOf("Raids_TimeIsSet", mine->setTime) : TextOf("Raids_TimeNotSet"));
    hours->Reset(LeastHours(mine->time), kMostHours, mine->setTime > 0 ? mine->setTime : kUsual);
  }
  KXTask<> OnSetReceiveMineBtnClick() {
    // LeastHours lets 1 hour be chosen until two have passed, and stops at 24, so the chosen time
    // may already be over. At 3700 seconds, 1 hour is 3600000 against 3700000 milliseconds, and
    // the player is asked first.
    if (hours->Count() * kHour <= int64_t{mine_->time} * 1000) {
      const auto asking = Ask(TextOf("Raids_TimeHasPassed"));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    MineCGMessage::CG_Mine_SetTime(mine_->mineId, static_cast<int32_t>(hours->Count()), true,
                                   ThenAskFor(mine_->mineId));
    ClosePanel();
  }

 private:
  Field<UIImageCtrl> picture{"minePicture"};
  Field<UILabel> state{"state"};
  Field<CountStepper> hours{"hours"};
  Shared<GC_Mine_Data_Msg> mine_;
};

const ComponentClass<SingleHelperInfo, &SingleHelperInfo::OnKickBtnClick> kHelperClass;
const PanelClass<GrabMineDetailPanel, &GrabMineDetailPanel::OnGragEmptyClick,
                 &GrabMineDetailPanel::OnGrabBtnClick, &GrabMineDetailPanel::OnHelpMineActionClick,
                 &GrabMineDetailPanel::OnCancelBtnClick, &GrabMineDetailPanel::OnTimeSetBtnClick,
                 &GrabMineDetailPanel::OnOwnerClick>
    kMinePanel(panels::GrabMineDetailPanel);
const PanelClass<GrabMineSetTimePanel, &GrabMineSetTimePanel::OnSetReceiveMineBtnClick> kTimePanel(
    panels::GrabMineSetTimePanel);

void AskForFirstPage() { MineCGMessage::CG_Tab_Data(1, 1); }
int32_t MostHelpedMine() {
  constexpr int32_t kAnyMine = 1011;
  const auto page = Raids::State().CurrentMineMsg;
  // An empty list has no largest element to read, so a fixed mine stands in for it. Among equally
  // helped mines the first wins.
  if (!page || ItemsOf(page->mineList).empty()) return kAnyMine;
  return (*std::ranges::max_element(ItemsOf(page->mineList), {}, &MineData::helped))->mineId;
}
// The arguments are a function because the page isn't there yet when this constant is built; it is
// asked for before the panel opens.
const PanelSample kMineSample(panels::GrabMineDetailPanel, {.player = "reveller",
                                                            .before = AskForFirstPage,
                                                            .args = [] { return Args{MostHelpedMine()}; }});
const PanelSample kTimeSample(panels::GrabMineSetTimePanel, {.player = "reveller", .args = [] {
                                                               // The panel takes a whole message, so one is made
                                                               // with just the id. No page is asked for here:
                                                               // unless one is already loaded, the fixed mine is
                                                               // used.
                                                               const auto mine =
                                                                   MakeShared<GC_Mine_Data_Msg>();
                                                               mine->mineId = MostHelpedMine();
                                                               return Args{mine};
                                                             }});

}  // namespace
}  // namespace game::mine_raids
