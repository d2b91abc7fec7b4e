/*
 * Three panels list what the run holds: charms, heroes for hire, and the reward tiers for its
 * total score. Each watches a data event and redraws its grid from the shared run data. The first
 * two also request their lists as they open, while the award panel works from the score already
 * held. That one is opened as a preview, as a choice or as taken, and can switch between the
 * player's own tiers and the whole table.
 */
#include <algorithm>

#include "data/heroes/hero_card.h"
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data_types/EliteTranscriptBuffListUpdate.h"
#include "data_types/EliteTranscriptHeroListUpdate.h"
#include "data_types/EliteTranscriptUpdateAllScore.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "features/labyrinth/charm_card.h"
#include "features/labyrinth/rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIEliteTranscripLasttAward.h"
#include "panels/UIEmployHeroPanel.h"
#include "panels/UIEquipmentHousePanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/labyrinth.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_list_cells.h"
#include "widgets/items/award_grid.h"

namespace game::labyrinth {
namespace {

using Requests = EliteTranscriptCGMessage;

// What the run has gathered: charms, the strongest first.
class UIEquipmentHousePanel : public PanelOf<panels::UIEquipmentHousePanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::EliteTranscriptBuffListUpdate, &UIEquipmentHousePanel::Redraw);
    AskWith(&UIEquipmentHousePanel::Ask);
  }

 private:
  // The first argument selects what is asked for; the heroes' panel sends the same request with
  // kHeroes. Nothing is drawn here, as Redraw follows the watched event.
  void Ask() { Requests::CG_Get_Layer_Function_Info(kCharms, true); }

  void Redraw() {
    const auto run = Run::EliteTranscriptDatas();
    // Sorting works on a list of its own, so the order inside the run stays as it is. Without a
    // run the grid is given an empty list.
    std::vector<Shared<BuffData>> charms = run ? ItemsOf(run->buffs) : List<Shared<BuffData>>();
    // A negative CompareTo puts a charm further ahead. The sort is stable, so equal charms keep
    // their order and do not swap places between redraws.
    std::ranges::stable_sort(charms, [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });
    buffGrid->SetInfoList(charms, buffItem);
  }

  Field<UISuperGrid> buffGrid{"buffGrid"};
  Field<UIEquipmentHouseItem> buffItem{"buffItem"};
};

// The heroes for hire whom the run has gathered. They may join the team of its fights.
class UIEmployHeroPanel : public PanelOf<panels::UIEmployHeroPanel> {
 public:
  void OnOpen() override {
    heroGrid->SetItemCallbackAction([](UISuperGridItemCtrl& cell) { ShowHeroCard(cell.Data<HeroData>()); });
    Watch(EmDataType::EliteTranscriptHeroListUpdate, &UIEmployHeroPanel::Redraw);
    AskWith(&UIEmployHeroPanel::Ask);
  }

 private:
  void Ask() { Requests::CG_Get_Layer_Function_Info(kHeroes, true); }

  void Redraw() {
    const auto run = Run::EliteTranscriptDatas();
    // The run's list goes to the grid unsorted, and without a run the grid gets null.
    heroGrid->SetInfoList(run ? run->heros : nullptr, heroInfoObj);
  }

  Field<UISuperGrid> heroGrid{"heroGrid"};
  Field<HeroListItemCtrl> heroInfoObj{"heroInfoObj"};
};

int32_t TotalScore() {
  const auto run = Run::EliteTranscriptDatas();
  // A run that is not loaded or has no scores yet counts as 0 points, so callers need no check of
  // their own.
  return run && run->allScores ? run->allScores->scoreAll : 0;
}

// The rewards of a tier, which a total of points earns.
class UIEliteTranscripLasttAwardItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto tier = Data<lampRewardTemplateVO>();
    rewardGrid->ShowAwards(Rewards(tier->rewards()).ToRewardData());
    // A tier is shown as a range while another lies beyond its upper bound, and as open-ended
    // otherwise: bounds of 100 and 199 read "100-199" with a tier above them, "100+" without.
    scoreFlagLab->SetText(TextOf("lab_points", NextTier(tier->scoreHigh)
                                                   ? Join(tier->scoreLow, "-", tier->scoreHigh)
                                                   : Join(tier->scoreLow, "+")));
    // A tier whose lower bound the total has met stands out, and one still to be earned is quiet.
    // At 120 points a tier from 120 counts as reached.
    scoreFlagLab->SetColor(tier->scoreLow <= TotalScore() ? palette::kText : palette::kQuiet);
    // The selection is kept in the cell's info, so it is applied again whenever the cell is
    // filled.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { selectObj->SetActive(selected); }

 private:
  Field<AwardGridCtrl> rewardGrid{"rewardGrid"};
  Field<UILabel> scoreFlagLab{"scoreFlagLab"};
  Field<Node> selectObj{"selectObj"};
};

// What all points of the run bring at its end: a preview, the choice, or a word that it is taken.
class UIEliteTranscripLasttAward : public PanelOf<panels::UIEliteTranscripLasttAward> {
 public:
  void OnOpen(int32_t typeUI) override {
    Watch(EmDataType::EliteTranscriptUpdateAllScore, &UIEliteTranscripLasttAward::Redraw);
    // The flags and the choice are set anew at each opening, or the panel would keep the mode and
    // the chosen tier of the last one.
    may_choose_ = typeUI == kChoice;
    is_taken_ = typeUI == kTaken;
    shows_all_ = false;
    chosen_ = nullptr;
    rewardList->SetItemCallbackAction({this, &UIEliteTranscripLasttAward::OnClickRewardItem});
  }

  void OnClickAllRewardBtn() {
    shows_all_ = !shows_all_;
    Redraw();
  }
  void OnClickSureBtn() {
    // The tiers are worked out afresh from the current total. With one tier reached no choice is
    // needed and its id is sent; with several, the player must have tapped one first.
    const auto tiers = ReachedTiers(TotalScore());
    if (tiers.empty()) return;
    if (tiers.size() > 1 && !chosen_) return Toast("lampTips76");
    Requests::CG_Get_Layer_ScoreAll_Award(tiers.size() > 1 ? chosen_->id : tiers.front()->id, true);
  }

 private:
  void Redraw() {
    const auto run = Run::EliteTranscriptDatas();
    // Once taken, it stays so until the next OnOpen. Either the opening argument or the score data
    // can set it, so an update after the request turns the choice into the taken view.
    is_taken_ = is_taken_ || (run && run->allScores && run->allScores->scoreAllStatus == 1);
    const int32_t total = TotalScore();
    const Tier next = NextTier(total);
    std::vector<Ptr<const lampRewardTemplateVO>> rows;
    if (shows_all_) {
      // The rows are pointers into the table and not copies, so the grid's cells read the table's
      // own data.
      for (const auto& row : lampRewardTemplateVODataCenter::All()) rows.emplace_back(&row);
      std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->sort; });
    } else {
      for (const Tier tier : ReachedTiers(total)) rows.emplace_back(tier);
      // Only the preview looks ahead: it adds the tiers that the next threshold would bring. In a
      // choice they must stay out, since each row shown there can be picked.
      if (next && !may_choose_ && !is_taken_) {
        for (const Tier tier : ReachedTiers(next->scoreLow)) rows.emplace_back(tier);
      }
    }
    rewardList->SetInfoList(rows, item);
    curScoreLab->SetText(TextOf("lab_total", total));
    const bool chooses = may_choose_ && !is_taken_;
    // The order of these cases matters. Taken outranks the rest, and the whole table has no
    // message when there is a choice or nothing further to reach. By the third case a choice shows
    // just the reached tiers, so more than one row means that the player has to pick.
    if (is_taken_) {
      message->SetText(TextOf("lab_taken"));
    } else if (shows_all_ && (chooses || !next)) {
      message->SetText("");
    } else if (chooses && rows.size() > 1) {
      message->SetText(TextOf("lampTips75"));
    } else if (chooses || !next) {
      message->SetText(TextOf("lab_yours"));
    } else {
      // With the next tier at 150 and a total of 120 this tells of 30 missing points.
      message->SetText(TextOf("lab_missing", next->scoreLow - total));
    }
    // The caption names the list that a tap would lead to, not the one on view.
    allCaption->SetText(TextOf(shows_all_ ? "lab_own" : "lab_all"));
    // Hidden beside the whole table, where rows cannot be picked.
    sureBtn->SetActive(chooses && !shows_all_);
  }
  void OnClickRewardItem(UISuperGridItemCtrl& cell) {
    // Rows answer taps just while a choice is open and the list holds the player's own tiers.
    // Otherwise a tier not yet earned could end up in chosen_, which OnClickSureBtn sends.
    if (!may_choose_ || is_taken_ || shows_all_) return;
    chosen_ = cell.Data<lampRewardTemplateVO>();
    rewardList->SelectItem(cell.info->mDataIndex, {.reposition = false});
  }

  Field<UILabel> curScoreLab{"curScoreLab"}, message{"message"}, allCaption{"allBtn"};
  Field<UISuperGrid> rewardList{"rewardList"};
  Field<UIEliteTranscripLasttAwardItem> item{"tier"};
  Field<Node> sureBtn{"sureBtn"};
  // Null until a row is tapped; it points to a row of the table.
  Ptr<const lampRewardTemplateVO> chosen_;
  bool may_choose_ = false, is_taken_ = false, shows_all_ = false;
};

const ComponentClass<UIEliteTranscripLasttAwardItem> kTierClass;
const PanelClass<UIEquipmentHousePanel> kCharmsPanel(panels::UIEquipmentHousePanel);
const PanelClass<UIEmployHeroPanel> kHeroesPanel(panels::UIEmployHeroPanel);
// The two buttons are bound here, while taps on rows are bound in OnOpen through the grid.
const PanelClass<UIEliteTranscripLasttAward, &UIEliteTranscripLasttAward::OnClickAllRewardBtn,
                 &UIEliteTranscripLasttAward::OnClickSureBtn>
    kAwardPanel(panels::UIEliteTranscripLasttAward);
const PanelSample kCharmsSample(panels::UIEquipmentHousePanel, {.player = "veteran", .before = AskForRun});
const PanelSample kHeroesSample(panels::UIEmployHeroPanel, {.player = "veteran", .before = AskForRun});

Args AfterRun() {
  const auto run = Run::EliteTranscriptDatas();
  // Writes the score straight into the run's data, so that TotalScore yields 120 when the sample
  // draws its tiers.
  if (run && run->allScores) run->allScores->scoreAll = 120;
  return {int32_t{kChoice}};
}
const PanelSample kAwardSample(panels::UIEliteTranscripLasttAward,
                               {.player = "veteran", .before = AskForRun, .args = AfterRun});

}  // namespace
}  // namespace game::labyrinth
