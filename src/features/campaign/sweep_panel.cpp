/*
 * Lets the player choose how often to sweep a stage and shows what the fights gave.
 * FbSaoDangUIpanel keeps the count within what is left, sends the start and closes without waiting
 * for the result. The result panel is opened with a GC_War_End_Msg, turns each fight into a
 * SweepLine and adds a line for the sum unless there was exactly one fight. A routine then reveals
 * the lines by giving the grid a longer and longer beginning of the list, and a click shows the
 * rest at once.
 */
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/campaign/war_end.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "enums/items.h"
#include "features/campaign/stage_actions.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DailySaoDangResultPanel.h"
#include "panels/FbSaoDangResultpanel.h"
#include "panels/FbSaoDangUIpanel.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "tables/rows/waves.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"
#include "widgets/players/level_progress.h"

namespace game::campaign {
namespace {

// What one fight of a sweep gave.
struct SweepLine : Record {
  SweepLine(std::string name, Rewards rewards) : name(std::move(name)), rewards(std::move(rewards)) {
    // The this-> is needed: plain rewards would name the parameter, which has already been moved
    // from.
    std::erase_if(this->rewards, [](const Amount& reward) { return reward.count <= 0; });
    // Relies on the order of EItemType, where the kinds up to PlayerExp count as currencies.
    // Within both groups the rewards keep their order.
    std::ranges::stable_partition(this->rewards,
                                  [](const Amount& reward) { return reward.kind <= EItemType::PlayerExp; });
  }
  std::string name;  // empty for the sum of all
  Rewards rewards;   // currencies first
  // True only while ShowOneByOne passes this line to the grid; SetInfo reads it to decide whether
  // the rewards pop up.
  bool is_newest = false;
};

// What one fight of a sweep has given, or all of them.
class FbSaoDangResultUIItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto line = Data<SweepLine>();
    waveIndexlabel->SetText(line->name);
    objEndLbl->SetActive(line->name.empty());
    awardGrid->ShowAwards(line->rewards.ToRewardData(), {.withImportantEff = line->is_newest});
    if (line->is_newest) StartRoutine(PopUp());
  }

 private:
  // One reward after the other, once the row has given them their size.
  Routine PopUp() {
    constexpr float kGrowth = 0.2f, kBetween = 0.1f, kUnseen = 0.01f;
    UIWidget& all = *awardGrid->node().GetComponent<UIWidget>();
    // Hidden by alpha while the row needs a frame to set the sizes that are read below.
    all.SetAlpha(0);
    co_await NextFrame();
    all.SetAlpha(1);
    float delay = 0;
    for (const Ref<AwardCtrl>& reward : awardGrid->listAwardCtrl()) {
      // The growth ends at the size the row gave the reward, which need not be 1.
      const float size = reward->node().GetComponent<UIWidget>()->zoom;
      reward->node().SetScale(kUnseen);
      // Growing takes 0.2 s and the starts lie 0.1 s apart, so neighbours overlap: the third
      // reward starts at 0.2 s and is full at 0.4 s.
      TweenScale::Start(reward->node(), kGrowth, {size, size, size}).delay = delay;
      delay += kBetween;
    }
  }

  Field<UILabel> waveIndexlabel{"waveIndexlabel"};
  Field<Node> objEndLbl{"objEndLbl"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
};

// What each fight of a sweep gave, one after the other, and then their sum.
class FbSaoDangResultpanel : public PanelOf<panels::FbSaoDangResultpanel> {
 public:
  void OnOpen(Shared<GC_War_End_Msg> end) override {
    lines_.clear();
    Rewards sum;
    for (const auto& fight : ItemsOf(end->RewardsList)) {
      const Rewards rewards(fight->rewardDataList);
      // The number is worked out before the line is added, so the first fight is 1 and not 0.
      lines_.push_back(MakeShared<SweepLine>(NameOfFight(end->waveId, lines_.size() + 1), rewards));
      sum.insert(sum.end(), rewards.begin(), rewards.end());
    }
    // Counted before the line for the sum joins the list, which would make it one too many.
    lblSaoDangTimes->SetText(TextOf("Fb_Complete_SD_Times", lines_.size()));
    if (sum.empty()) LogWarning("Reward length is wrong!");
    levelProgress->ShowGain(sum, kLineGap);
    // A single fight would only be repeated by its sum. Two fights give three lines, and no fights
    // give the sum alone, so there is at least one line to show.
    if (lines_.size() != 1) lines_.push_back(MakeShared<SweepLine>("", sum.Merged()));
    const int32_t factor = RewardFactorOf(end->waveId);
    doubleRewardTip->SetActive(factor == 2);
    tripleRewardTip->SetActive(factor == 3);
    // A reveal left from an earlier opening would go on with the new lines.
    StopRoutines();
    StartRoutine(ShowOneByOne());
  }

  void OnClose() override { RoleDataCenter::CheckIsShowBlackMarket(); }

  void OnSureClick() {
    // The first click during a reveal completes it, and the next one closes the panel. The count
    // in the grid tells the two apart.
    if (saodangGrid->itemInfoCount() == std::ssize(lines_)) return ClosePanel();
    // Has to come first, or the routine's next step would shorten the list again.
    StopRoutines();
    ShowLines(lines_.size());
  }

 private:
  static constexpr float kLineGap = 0.4f;

  static std::string NameOfFight(int32_t wave, size_t number) {
    // Fights of a daily trial carry the trial's own title and no number.
    if (!IsDailyTrial(wave)) return TextOf("Fb_Sweep_Wave", number);
    const auto trial = BattleNormalSetVODataCenter::GetTemplateVO(wave, true);
    return trial ? TextOf(trial->levelInfoName) : "";
  }

  // The rewards of the newest line pop up.
  Routine ShowOneByOne() {
    for (size_t count = 1; count <= lines_.size(); ++count) {
      // The first line appears without a wait, so three lines need two waits of 0.4 s.
      if (count > 1) co_await CappedSeconds(kLineGap);
      lines_[count - 1]->is_newest = true;
      ShowLines(count);
      // Taken back at once, or the rewards of this line would pop up again when the next line
      // refills the grid.
      lines_[count - 1]->is_newest = false;
    }
  }

  void ShowLines(size_t count) {
    // The grid gets a copy of the first lines while lines_ stays whole. Its position is reset only
    // for the first line; later ones are scrolled to.
    saodangGrid->SetInfoList(std::vector(lines_.begin(), lines_.begin() + static_cast<ptrdiff_t>(count)),
                             resultItem, {.bResetPos = count == 1});
    // Scrolling takes 0.2 s, half the gap, so it is over before the next line comes.
    saodangGrid->SelectItem(static_cast<int>(count) - 1, {.beSelect = false, .inTime = kLineGap / 2});
    // The wording follows what OnSureClick will do: close when all lines are shown, otherwise show
    // them all.
    sureText->SetText(TextOf(count == lines_.size() ? "Campaign_Splendid" : "Campaign_ShowAll"));
  }

  Field<UILabel> lblSaoDangTimes{"lblSaoDangTimes"};
  Field<Node> doubleRewardTip{"doubleRewardTip"};
  Field<Node> tripleRewardTip{"tripleRewardTip"};
  Field<UISuperGrid> saodangGrid{"saodangGrid"};
  Field<FbSaoDangResultUIItem> resultItem{"resultItem"};
  Field<LevelProgress> levelProgress{"levelProgress"};
  Field<UILabel> sureText{"sureText"};
  std::vector<Shared<SweepLine>> lines_;
};

// The same for a daily trial.
class UIDailySaoDangResultPanel : public FbSaoDangResultpanel {};

// Chooses how often a stage is swept, which brings its rewards without a fight.
class FbSaoDangUIpanel : public PanelOf<panels::FbSaoDangUIpanel> {
 public:
  void OnOpen(int32_t wave, int32_t done, int32_t stars) override {
    wave_ = BattleNormalSetVODataCenter::GetTemplateVO(wave, true);
    // Never negative: a limit of 10 with 12 done leaves 0. The wave needs a row, since limit and
    // price are read from it.
    max_ = std::max(0, wave_->rePlayTimes - done);
    stars_ = stars;
    Choose(max_);
  }

  void AddSaoDangTime() { Choose(times_ + 1); }
  void ReduceSaoDangTime() { Choose(times_ - 1); }
  void SaoDang() {
    if (stars_ < BattleFieldDataCenter::kMaxStars)
      return MUtils::ShowNoticeWithoutCancel(
          TextOf(stars_ == 0 ? "Fb_SaoDang_PassWave_First" : "Fb_SaoDang_PassWave_Need_3Star"));
    WarCGMessage::CG_War_Start(kBySweep, wave_->waveID, times_);
    ClosePanel();
  }

 private:
  void Choose(int32_t times) {
    // The upper limit comes last and wins. With 3 left, 0 becomes 1 and 4 becomes 3; with none
    // left the result is 0, which disables startBtn. std::clamp would not do, as it requires a
    // lower bound no higher than the upper one.
    times_ = std::min(std::max(times, 1), max_);
    part::ShowCount(lblSaoDangTimes, times_, max_);
    // Widened before the multiplication, so that a large product does not overflow 32 bits.
    lblConsume->Show(Cost{EItemType::Strength, 0, int64_t{times_} * wave_->powerCast});
    btnReduceTimes->SetIsEnabled(times_ > 1);
    btnAddTimes->SetIsEnabled(times_ < max_);
    startBtn->SetIsEnabled(times_ > 0);
  }

  Field<UILabel> lblSaoDangTimes{"lblSaoDangTimes"};
  Field<PriceCtrl> lblConsume{"lblConsume"};
  Field<UIButton3> btnReduceTimes{"btnReduceTimes"};
  Field<UIButton3> btnAddTimes{"btnAddTimes"};
  Field<UIButton3> startBtn{"startBtn"};
  Ptr<const BattleNormalSetVO> wave_;
  int32_t times_ = 0, max_ = 0, stars_ = 0;
};

Args SweepOf(int32_t wave) {
  const auto end = MakeShared<GC_War_End_Msg>();
  end->waveId = wave;
  const auto fight = MakeShared<RewardsInfo>();
  fight->rewardDataList =
      FixedRewardsOf(*BattleNormalSetVODataCenter::GetTemplateVO(10101, true)).ToRewardData();
  // Both entries share one fight. Two are enough to bring up the line for the sum.
  end->RewardsList->assign(2, fight);
  return {end};
}

const ComponentClass<FbSaoDangResultUIItem> kSweepLineClass;
const PanelClass<FbSaoDangResultpanel, &FbSaoDangResultpanel::OnSureClick> kSweepPanel(
    panels::FbSaoDangResultpanel);
const PanelSample kSweepSample(panels::FbSaoDangResultpanel, {.args = [] { return SweepOf(10101); }});
const PanelClass<UIDailySaoDangResultPanel, &FbSaoDangResultpanel::OnSureClick> kDailySweepPanel(
    panels::DailySaoDangResultPanel);
const PanelSample kDailySweepSample(panels::DailySaoDangResultPanel,
                                    {.args = [] { return SweepOf(1000101); }});

const PanelClass<FbSaoDangUIpanel, &FbSaoDangUIpanel::AddSaoDangTime, &FbSaoDangUIpanel::ReduceSaoDangTime,
                 &FbSaoDangUIpanel::SaoDang>
    kSweepChoicePanel(panels::FbSaoDangUIpanel);
const PanelSample kSweepChoiceSample(panels::FbSaoDangUIpanel, {.args = [] { return Args{10101, 7, 3}; }});

}  // namespace
}  // namespace game::campaign
