/*
 * Draws the rankings that have targets to reach: cards with their leaders, one ranking with its
 * places and targets, and the list of a target's first finishers. A tap on a card opens the detail
 * panel with the card's type; that panel asks for the ranking and builds its targets from the
 * table and the task answer, and a target's row passes its finishers on to the winner panel. The
 * entrance and the detail panel listen to the same task message, so each checks the ranking type
 * in it before using it. Both collect with one receive message for each target.
 */
#include <algorithm>
#include <set>

#include "core/deadline.h"
#include "core/durations.h"
#include "data/role/role_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "data_types/RankingNew_GC_Rank_Info_Show.h"
#include "data_types/RankingNew_GC_Rank_Task_Show.h"
#include "engine/ui/play_sound.h"
#include "features/profiles/public/profile.h"
#include "features/rankings/public/server_ranking.h"
#include "features/rankings/rank_tasks.h"
#include "features/twin_towers/public/difficulty_mark.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/RankingDetailPanel.h"
#include "panels/RankingEntrancePanel.h"
#include "panels/RankingWinnerPanel.h"
#include "protocol/read_fields.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/parts/write.h"
#include "widgets/players/rank_row_part.h"
#include "widgets/stage/model.h"

namespace game::rankings {
namespace {

// How difficult the twin towers are where somebody has got to.
class RankedAscent : public RankRowPart {
 public:
  // `star` is also the field that ScoreText's table names for the twin towers, so the mark and the
  // written score come from the same number.
  void Show(const MessageRecord& entry, int64_t) override {
    ShowLevel(static_cast<int32_t>(ReadNumber(entry, {"star"})));
  }
  // Takes the value from the ServerRanking above it, not from the argument. That works because
  // ServerRanking stores its own value before it has the player's row shown; until then it is 0
  // and the mark stays hidden.
  void ShowOwn(int64_t) override {
    ShowLevel(static_cast<int32_t>(node().GetComponentInParent<ServerRanking>()->own_value()));
  }

 private:
  void ShowLevel(int32_t id) {
    // The part may stand in rows of other rankings, where the same field counts something else.
    // Without this test, 12 stars would be looked up as the twin towers' level 12.
    const bool is_of_towers =
        node().GetComponentInParent<ServerRanking>()->asked() == ERankingType::DoubleTowerRanking;
    const auto level = is_of_towers && id > 0 ? DoubleClimbTowerDataCenter::GetLevelTemplate(id) : nullptr;
    const auto chapter = level ? DoubleClimbTowerDataCenter::GetChapterTemplate(level->chapter) : nullptr;
    // The mark is switched on every call, also when a lookup finds nothing, so that a row filled
    // again doesn't keep the mark of its former entry.
    mark_->node().SetActive(chapter != nullptr);
    if (chapter) mark_->Show(DoubleClimbTowerDataCenter::GetDifficultTemplate(chapter->difficultyLv));
  }

  Field<twin_towers::DifficultyMark> mark_{"difficulty"};
};

// Who stands beside a ranking, and on the card that leads to it.
std::string_view ChampionOf(ERankingType type) {
  switch (type) {
    case ERankingType::HeroCampRanking_1: return "heroes/tiger";
    case ERankingType::HeroCampRanking_2: return "heroes/elf";
    case ERankingType::HeroCampRanking_3: return "heroes/diver";
    case ERankingType::ClimbTowerRanking: return "heroes/wizard";
    case ERankingType::DoubleTowerRanking: return "heroes/countess";
    default: return "heroes/queen";
  }
}

std::string FinishTime(const RankTaskInfo& finisher) { return MUtils::GetTime(finisher.finishTime); }

// Who reached a target first, and the way to those who came next.
class RankTaskFinisher : public Component {
 public:
  // Keeps the task, because both click handlers read it later. A target that nobody has reached
  // shows just the `nobody` label and returns before the first finisher is read.
  void Show(const Shared<RankTask>& task) {
    task_ = task;
    const bool anybody = !task->finishers.empty();
    found_->SetActive(anybody);
    part::Show(nobody_, !anybody);
    if (!anybody) return;
    player_->Show(PlayerLook::Of(*task->finishers.front()));
    // The tag's level label serves for the finishing time here, so it is written after the tag has
    // been filled from the record.
    part::Write(player_->labelLevel,
                {TextOf("RankingNew_Detial_TaskTime", FinishTime(*task->finishers.front()))});
    part::Show(player_->labelLevel, true);
  }
  // Reads the first finisher without a test, so the task must have at least one.
  void OnClikItem() { profiles::Open(task_->finishers.front()->roleKey, OtherPlayerInfoType::ArenaNew); }
  void OnClickLook() {
    // The panel gets a list of its own, while the records in it stay shared with the task. It
    // holds at most five, since TasksOf stops there.
    auto winners = MakeShared<List<Shared<RankTaskInfo>>>(task_->finishers);
    Open(panels::RankingWinnerPanel, task_->row->ID, task_->row->type, winners);
  }

 private:
  Field<Node> found_{"found"};
  Field<UILabel> nobody_{"nobody"};
  Field<PlayerTag> player_{"player"};
  Shared<RankTask> task_;
};

// A ranking with its targets, whose rewards everybody gets once somebody has reached them.
class RankingDetailPanel : public PanelOf<panels::RankingDetailPanel> {
 public:
  // The order matters: the row and collect handlers are set before any lines are shown, the task
  // answer is listened for before Ask sends the requests that bring it, and ShowTasks comes after
  // Ask because it reads the type from asked().
  void OnOpen(int32_t type) override {
    tabs->SelectTab(0);  // each ranking begins with its places
    tasks->onRow = [](const RewardLine& line, Node& row) {
      row.GetComponentInChildren<RankTaskFinisher>(Inactive::Include)->Show(line.entry.As<RankTask>());
    };
    // The type is captured by value, as this runs long after OnOpen has returned. The line's id is
    // the ID of the target's table row, which ShowTasks puts there.
    tasks->onCollect = [type](const RewardLine& line) {
      RankCGMessage::CG_Rank_Task_Receive(line.id, type, true);
    };
    rankingTitleLab->SetText(TextOf(Join("RankingDetailPanel_title", type)));
    champion->Load(ChampionOf(ERankingType{type}));
    Listen(EmDataType::RankingNew_GC_Rank_Task_Show, &RankingDetailPanel::OnTasks);
    ranking->Ask(ERankingType{type});
    // With no finishers yet, the targets are listed from the table alone, so the tab has its lines
    // before the answer comes.
    ShowTasks(nullptr);
  }

 private:
  // The entrance panel's requests bring this message for other rankings too; those answers must
  // not replace the targets shown here.
  void OnTasks(const Shared<GC_Rank_Task_Show_Msg>& answer) {
    if (ERankingType{answer->rankType} == ranking->asked()) ShowTasks(answer->rankTaskInfo);
  }
  void ShowTasks(const Shared<List<Shared<RankTaskInfo>>>& finishers) {
    const ERankingType type = ranking->asked();
    std::vector<RewardLine> lines;
    for (const Shared<RankTask>& task : TasksOf(static_cast<int32_t>(type), finishers)) {
      // The twin towers have a text of their own. For the others the type's number ends the key,
      // so type 35 gives RankingNew_Detial_TaskTitle35.
      const std::string key = type == ERankingType::DoubleTowerRanking
                                  ? "doubleTower38"
                                  : Join("RankingNew_Detial_TaskTitle", static_cast<int32_t>(type));
      // The least score is worded by ScoreText, as the scores of the ranking are, so a target may
      // name a floor instead of a bare number. The task itself travels in `entry`, where the onRow
      // handler casts it back to RankTask.
      lines.push_back({.id = task->row->ID,
                       .title = TextOf(key, ScoreText(type, task->row->minScore)),
                       .rewards = task->row->rewards(),
                       .state = task->State(),
                       .entry = task});
    }
    tasks->Show(lines);
    // The dot is lit as soon as one target is ready to collect; collected and unreached ones don't
    // count.
    tasksDot->SetActive(std::ranges::count(lines, RewardState::Collect, &RewardLine::state) > 0);
  }

  Field<UILabel> rankingTitleLab{"title"};
  Field<UIModel> champion{"champion"};
  Field<UITabCtrl> tabs{"tabs"};
  Field<ServerRanking> ranking{"ranking"};
  Field<RewardList> tasks{"tasks"};
  Field<Node> tasksDot{"tasksDot"};
};

// Who has finished a task first.
class RankingWinnerPanel : public PanelOf<panels::RankingWinnerPanel> {
 public:
  // The first two arguments, the task's ID and the ranking's type, aren't needed: the finishers
  // arrive complete and in order, so nothing is requested.
  void OnOpen(int32_t, int32_t, Shared<List<Shared<RankTaskInfo>>> finishers) override {
    ranking->Show(finishers, FinishTime);
  }

 private:
  Field<Ranking> ranking{"ranking"};
};

// A ranking with who leads it.
class RankingCard : public UISuperGridItemCtrl {
 public:
  Field<int> rankingType{"rankingType", 0};

  void OnWake() override { champion_->Load(ChampionOf(ERankingType{int32_t{rankingType}})); }
  // A null leader means that nobody is ranked: the player's tag gives way to the `nobody` label,
  // and the score isn't written.
  void SetRankInfo(const Shared<RankInfo>& leader) {
    part::Show(player_, bool(leader));
    part::Show(nobody_, !leader);
    if (!leader) return;
    player_->Show(PlayerLook::Of(*leader));
    const ERankingType type{int32_t{rankingType}};
    // The class of the record decides which field holds the score: points for a hero camp, the
    // tower's id for a tower, stars otherwise. A TowerRankInfo with towerId 120 on the climbing
    // tower's card is thus written by ScoreText as floor 120.
    const int64_t value = leader.Is<HeroCampRankInfo>() ? leader.As<HeroCampRankInfo>()->heroPoints
                          : leader.Is<TowerRankInfo>()  ? leader.As<TowerRankInfo>()->towerId
                                                        : leader->star;
    score_->SetText(leader.Is<HeroCampRankInfo>() ? TextOf("Report_Points", value) : ScoreText(type, value));
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    Open(panels::RankingDetailPanel, int32_t{rankingType});
  }

 private:
  Field<UIModel> champion_{"champion"};
  Field<PlayerTag> player_{"player"};
  Field<UILabel> nobody_{"nobody"};
  Field<UILabel> score_{"score"};
};

// The rankings that have tasks.
class RankingEntrancePanel : public PanelOf<panels::RankingEntrancePanel> {
 public:
  // Both answers are listened for before the leaders are asked for.
  void OnOpen() override {
    Listen(EmDataType::RankingNew_GC_Rank_Info_Show, &RankingEntrancePanel::OnLeaders);
    Listen(EmDataType::RankingNew_GC_Rank_Task_Show, &RankingEntrancePanel::OnTasks);
    AskWith(&RankingEntrancePanel::Ask);
  }

  // The targets come with the player's own place.
  void OnCollectAll() {
    // Only marks each ranking and asks for it; the collecting itself happens in OnTasks. The mark
    // is set before the request, so the answer finds it. As this is a set, a second press before
    // the answers come adds no second mark.
    for (const RankingCard* card : node().GetComponentsInChildren<RankingCard>()) {
      collecting_.insert(card->rankingType);
      RankCGMessage::CG_Self_Rank(card->rankingType, true);
    }
  }

 private:
  void Ask() { RankCGMessage::CG_Rank_Info_Show(true); }
  void OnTasks(const Shared<GC_Rank_Task_Show_Msg>& answer) {
    // Erasing tests and clears the mark in one step. Task answers that weren't asked for by
    // OnCollectAll, such as those the detail panel causes, collect nothing, and one mark collects
    // once.
    if (collecting_.erase(answer->rankType) == 0) return;
    for (const Shared<RankTask>& task : TasksOf(answer->rankType, answer->rankTaskInfo)) {
      // The state comes from the status in the first finisher's record, so a target without
      // finishers is passed over.
      if (task->State() == RewardState::Collect)
        RankCGMessage::CG_Rank_Task_Receive(task->row->ID, answer->rankType, true);
    }
  }
  // The two towers have a leader field each in the answer, while the other cards search the list
  // of camp leaders by type.
  void OnLeaders(const Shared<GC_Rank_Info_Show_Msg>& answer) {
    for (RankingCard* card : node().GetComponentsInChildren<RankingCard>()) {
      switch (const ERankingType type{int32_t{card->rankingType}}; type) {
        case ERankingType::ClimbTowerRanking: card->SetRankInfo(answer->towerRankInfo); break;
        case ERankingType::DoubleTowerRanking: card->SetRankInfo(answer->teamClimbRankInfo); break;
        default: {
          // Stays null if no record has the card's type, and the card then shows that nobody
          // leads. If several had it, the last would win.
          Shared<RankInfo> best;
          for (const auto& leader : *answer->heroCampRankInfo) {
            if (ERankingType{leader->rankType} == type) best = leader;
          }
          card->SetRankInfo(best);
        }
      }
    }
  }

  std::set<int32_t> collecting_;  // the rankings whose targets are to be collected once they are known
};

const ComponentClass<RankTaskFinisher, &RankTaskFinisher::OnClikItem, &RankTaskFinisher::OnClickLook>
    kFinisherClass;
const ComponentClass<RankedAscent> kAscentClass;
const ComponentClass<RankingCard, &RankingCard::OnClick> kCardClass;
const PanelClass<RankingDetailPanel> kDetailPanel(panels::RankingDetailPanel);
const PanelClass<RankingWinnerPanel> kWinnerPanel(panels::RankingWinnerPanel);
const PanelClass<RankingEntrancePanel, &RankingEntrancePanel::OnCollectAll> kEntrancePanel(
    panels::RankingEntrancePanel);
const PanelSample kDetailSample(panels::RankingDetailPanel,
                                {.player = "veteran", .args = [] {
                                   return Args{static_cast<int32_t>(ERankingType::HeroCampRanking_1)};
                                 }});
const PanelSample kWinnerSample(panels::RankingWinnerPanel, {.args = [] {
                                  struct Finisher {
                                    std::string_view name;
                                    int32_t image, level;
                                    int64_t hours_ago;
                                  };
                                  // The times run from 31 hours ago to 1 hour ago, so the earliest
                                  // finisher comes first, as in the lists TasksOf sorts.
                                  auto winners = MakeShared<List<Shared<RankTaskInfo>>>();
                                  for (const Finisher& finisher : {Finisher{"Old Finch", 1001, 58, 31},
                                                                   {"Lumen", 1024, 44, 26},
                                                                   {"Bramblewick", 1016, 36, 9},
                                                                   {"Marigold", 1007, 24, 1}}) {
                                    const auto winner = winners->emplace_back(MakeShared<RankTaskInfo>());
                                    winner->name = finisher.name;
                                    winner->image = finisher.image;
                                    winner->lv = finisher.level;
                                    winner->finishTime = ServerNow() - finisher.hours_ago * kHour;
                                  }
                                  // The ID 1 and the type 35 just fill the panel's argument list,
                                  // as OnOpen reads neither.
                                  return Args{1, 35, winners};
                                }});

}  // namespace
}  // namespace game::rankings
