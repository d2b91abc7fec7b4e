/*
 * Runs the page on which fortune sticks are drawn. OnEnable fills the prize list and has Ask
 * request the player's sticks and the winners, whose answers come in through ShowDrawn and
 * ShowLucky. A press or a shake of the phone leads to OnBallotClicked, which sends the request;
 * ShowDraw takes the answer and starts Reveal, which ends in ShowResult. left_ holds the sticks
 * that remain and decides the state of the buttons, while drawing_ and revealing_ keep a second
 * draw from starting before the first is shown.
 */
#include "features/offerings/fortune_sticks.h"

#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/sprite.h"
#include "engine/ui/tween.h"
#include "framework/panels/in_reach.h"
#include "platform/login/main_static_data.h"
#include "shell/audio_manager.h"
#include "shell/format_number.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/offerings.h"
#include "tables/static_data_center.h"

namespace game::offerings {
namespace {

// Ranks below 1 won nothing. A rank without a row in the table still shows its bare number, so a
// winning stick never looks like a blank.
std::string PrizeText(int32_t rank) {
  if (rank < 1) return TextOf("Impress_NoPrize");
  const auto prize = LuckDrawTemplateVODataCenter::GetTemplateVO(rank, true);
  if (!prize) return Join(rank);
  return TextOf("Impress_Result_Rank{0}", TextOf(prize->awardGradeTypeID),
                MUtils::FormatNumber(prize->awardNum));
}

// The first four grades have papers of their own.
void ColourByGrade(const Node& line, int32_t grade) {
  constexpr Color kPapers[] = {Color::Hex(0xFFD87A), Color::Hex(0xD9E4EC), Color::Hex(0xF2BE94),
                               Color::Hex(0xCFE3B4)};
  // The check for 1 comes before the cast, since a negative grade would turn into a huge size.
  // Grade 1 takes kPapers[0] and grade 4 kPapers[3]; 0 or 5 gets the default colour, which also
  // replaces the paper of an earlier row when a cell is filled again.
  const bool has_paper = grade >= 1 && static_cast<size_t>(grade) <= std::size(kPapers);
  line.GetComponent<UISprite>()->SetColor(has_paper ? kPapers[grade - 1] : Color());
}

// A grade of the prizes.
class ImpressBallotRewardItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<LuckDrawTemplateVO>();
    grade->SetText(TextOf(row->awardGradeTypeID));
    amount->SetText(MUtils::FormatNumber(row->awardNum));
    ColourByGrade(node(), row->awardGrade);
  }

 private:
  Field<UILabel> grade{"grade"}, amount{"amount"};
};

// Somebody who has won today.
class ImpressBallotRankItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto winner = Data<BallotRankBean>();
    // The winner's rank is the key into the prize table and also picks the paper below, so it has
    // to count from 1 by the time it gets here; ShowLucky sees to that.
    const auto prize = LuckDrawTemplateVODataCenter::GetTemplateVO(winner->rank, true);
    grade->SetText(prize ? TextOf(prize->awardGradeTypeID) : "");
    // The name is a player's own text, so it is escaped to keep it from being read as markup in
    // the label.
    winnerName->SetText(EscapeMarkup(winner->name));
    number->SetText(TextOf("Impress_Number", winner->BallotCode));
    ColourByGrade(node(), winner->rank);
  }

 private:
  Field<UILabel> grade{"grade"}, winnerName{"winnerName"}, number{"number"};
};

const ComponentClass<ImpressBallotRecordItem> kRecordClass;
const ComponentClass<ImpressBallotRewardItem> kPrizeClass;
const ComponentClass<ImpressBallotRankItem> kLuckyClass;
const ComponentClass<ImpressBallotPanel, &ImpressBallotPanel::OnBallotClicked,
                     &ImpressBallotPanel::OnCloseResult>
    kSticksClass;

}  // namespace

void ImpressBallotRecordItem::SetInfo() {
  const auto stick = Data<BallotBean>();
  // The index counts from 0, so the first row shows turn 1.
  turn->SetText(Join(info->mDataIndex + 1));
  number->SetText(TextOf("Impress_Number", stick->BallotCode));
  prize->SetText(PrizeText(stick->rank));
}

void ImpressBallotPanel::OnEnable() {
  // OnUpdate dereferences the accelerometer without a check, so it has to exist from here until
  // OnDisable.
  accelerometer_.emplace();
  MainStaticData::LockScreenOrientation(true);
  // Ask and OnBallotClicked both return at once while this is set, so a value left from an earlier
  // stay would block the page.
  revealing_ = false;
  if (cup_) cup_->StopShake();
  result->node().SetActive(false);
  const auto rows = LuckDrawTemplateVODataCenter::All();
  prizes->SetInfoList(rows, prizeItem);
  constexpr int32_t kTenThousand = 10000;
  // Only the first row counts here, so the table has to begin with the top prize. The division is
  // whole: 125000 gives 12.
  topPrize->SetText(
      rows.empty() ? "" : TextOf("Impress_MaxReward_is{0}_Million", rows[0].awardNum / kTenThousand));
  Watch(EmDataType::PLAYERINFO, &ImpressBallotPanel::Redraw);
  AskWith(&ImpressBallotPanel::Ask);
}

void ImpressBallotPanel::Ask() {
  // The answer would go through ShowDrawn and put the new sticks into the list before the cup has
  // stopped shaking.
  if (revealing_) return;
  ImpressCGMessage::CG_Show_Ballot(true);
  ImpressCGMessage::CG_Show_Ranks(true);
}

// Shaking the phone draws, too.
void ImpressBallotPanel::OnUpdate() {
  const auto& reading = accelerometer_->Reading();
  // Feel gets each reading that is there, even while the result is open, and only afterwards is it
  // decided whether the shake may draw.
  if (!reading || !shake_.Feel(reading->x, world().Clock().time)) return;
  if (!result->IsOpen() && IsInReach(*this)) OnBallotClicked();
}

void ImpressBallotPanel::OnDisable() {
  ScreenPart::OnDisable();
  accelerometer_.reset();
  MainStaticData::LockScreenOrientation(false);
}

void ImpressBallotPanel::Redraw() {
  constexpr float kCupScale = 1.5f, kSway = 4;
  ShowButtons();
  // The buttons are refreshed on every change of the player's data, since the VIP level may have
  // changed, but the cup is set up once. If there was no cup to be had, cup_ stays null and the
  // next call tries again.
  if (cup_) return;
  const Ref<Node> cup = DisplayModelManager::ShowFortuneCup();
  if (!cup) return;
  cup->SetPosition({});
  cup->SetScale(kCupScale);
  // A cup that already has a shake control keeps it, so that two of them don't move the same node.
  const Ref<UIShakeCtrl> old = cup->GetComponent<UIShakeCtrl>();
  cup_ = old ? old : &cup->AddComponent<UIShakeCtrl>();
  cup_->sway = kSway;
}

void ImpressBallotPanel::ShowSticks(int32_t left) {
  // Stored first, because ShowButtons works out the size of the next draw from left_.
  left_ = left;
  for (UILabel* label : {sticksLeft.Get(), resultLeft.Get()})
    label->SetText(TextOf("Impress_SticksLeft", left));
  ShowButtons();
}

void ImpressBallotPanel::ShowButtons() {
  const int32_t needed = StaticDataCenter::GetConstVO()->impress5, vip = RoleDataCenter::Info().vipLv;
  const int32_t at_once = SticksAtOnce(left_, vip, needed);
  // With no sticks left the caption still names 1 rather than 0; the draw button is then disabled
  // and the one for drawing again hidden.
  const std::string caption = TextOf("Impress_BallotTimesPerTime", std::max(at_once, 1));
  draw->label->SetText(caption);
  drawAgain->label->SetText(caption);
  draw->SetIsEnabled(at_once > 0);
  drawAgain->node().SetActive(at_once > 0);
  severalNote->SetText(vip < needed ? TextOf("Impress_Ballot5Times_VipLev", needed) : "");
}

void ImpressBallotPanel::ShowDrawn(const GC_Show_Ballot_Msg& answer) {
  ShowSticks(answer.canBallot);
  ShowList(ItemsOf(answer.BallotsList));
}

void ImpressBallotPanel::ShowLucky(const GC_Show_Ranks_Msg& answer) {
  // The places of a ranking that isn't by grade count from 0.
  if (answer.isBest != 1) {
    // Place 0 becomes rank 1, as the prize table and the papers expect. This changes the entries
    // of the answer itself, so the same answer must not be passed in twice.
    for (const auto& winner : ItemsOf(answer.BallotsList)) ++winner->rank;
  }
  lucky->SetInfoList(answer.BallotsList, luckyItem);
}

void ImpressBallotPanel::OnBallotClicked() {
  // drawing_ covers the time until the server answers, and revealing_ the time from the answer
  // until the result is shown.
  if (drawing_ || revealing_) return;
  // Worked out as in ShowButtons, so the number sent matches the caption. A shake gets here
  // without a button, which is why a count of 0 needs its own notice.
  const int32_t count =
      SticksAtOnce(left_, RoleDataCenter::Info().vipLv, StaticDataCenter::GetConstVO()->impress5);
  if (count < 1) return MUtils::ShowNoticeWithoutCancel(TextOf("Impress_BallotTimes_NotEnough"));
  ImpressCGMessage::CG_Ballot(count, true, drawing_.Begin());
}

void ImpressBallotPanel::OnCloseResult() { result->Show(false); }

void ImpressBallotPanel::ShowDraw(const Shared<GC_Ballot_Msg>& answer) {
  ShowSticks(answer->canBallot);
  // A reveal that is still running is stopped first, so that it can't show its older answer over
  // this one.
  StopRoutines();
  // Set before the routine starts: with the result already open Reveal never waits, and ShowResult
  // may clear the flag before StartRoutine returns.
  revealing_ = true;
  StartRoutine(Reveal(answer));
}

// The cup is shaken first, but not once more for those who go on drawing.
Routine ImpressBallotPanel::Reveal(Shared<GC_Ballot_Msg> answer) {
  // One swing takes 0.9 / 8 = 0.1125 seconds. The answer is a parameter by value, so the routine
  // shares ownership of it across the wait.
  constexpr float kSeconds = 0.9f, kDegrees = 14, kSwing = kSeconds / 8;
  constexpr int32_t kSound = 200017;
  AudioMgr::PlaySound(kSound);
  if (!result->IsOpen()) {
    if (cup_) cup_->StartShake({0, 0, -kDegrees}, {0, 0, kDegrees}, {}, kSwing, kSeconds, kSeconds);
    co_await Seconds(kSeconds);
    if (cup_) cup_->StopShake();
  }
  ShowResult(*answer);
}

void ImpressBallotPanel::ShowResult(const GC_Ballot_Msg& answer) {
  // Cleared before the early return below, or an answer without sticks would leave drawing
  // blocked.
  revealing_ = false;
  const Sticks all = ItemsOf(answer.BallotsList), drawn = DrawnLast(all, answer.curTimes);
  ShowList(all);
  // The code below reads front(), which needs at least one stick.
  if (drawn.empty()) return;
  result->Show(true);
  one->SetActive(drawn.size() == 1);
  several->SetActive(drawn.size() > 1);
  // DrawnLast puts the earliest stick of this draw in front, so for a draw of several this is the
  // first one.
  resultNumber->SetText(Join(drawn.front()->BallotCode));
  resultPrize->SetText(PrizeText(drawn.front()->rank));
  // The number starts at three times its size and shrinks to normal within 0.2 seconds.
  resultNumber->node().SetScale(3);
  TweenScale::Start(resultNumber->node(), 0.2f, {1, 1, 1});
  resultSparks->Play();
  results->SetInfoList(drawn, resultStick);
  // This draw may have changed the list of winners, so it is asked for again.
  ImpressCGMessage::CG_Show_Ranks(true);
}

}  // namespace game::offerings
