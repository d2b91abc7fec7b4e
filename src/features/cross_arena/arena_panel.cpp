/*
 * Shows the season to the player and lets him look for an opponent. Opening the panel sets the
 * handlers and listeners and then asks for the season; the answer comes back as a data event and
 * fills the badge, points, countdown and ranking. A change of tab clears the ranking and asks
 * again, so the same filling code runs several times in a visit. Only the first answer of a visit
 * goes on to the news, a chain of popups in which each opens when the one before has closed. The
 * season data lives in the arena's shared state, which the click handlers read afresh.
 */
#include <algorithm>

#include "core/deadline.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/dots/dots.h"
#include "data/open_panels.h"
#include "data_types/CrossArenaSetMatchStatus.h"
#include "data_types/CrossArenaUpdateMainPanel.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "features/city/public/timed_event.h"
#include "features/cross_arena/arena_rules.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/CrossArenaBattlePanel.h"
#include "panels/CrossArenaBattlePopupPanel.h"
#include "panels/CrossArenaHonorPalacePanel.h"
#include "panels/CrossArenaIntegralChangePopupPanel.h"
#include "panels/CrossArenaLastRewardPanel.h"
#include "panels/CrossArenaPanel.h"
#include "panels/CrossArenaWarReportPanel.h"
#include "protocol/system.h"
#include "shell/ask.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/named_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/players/opponent_search.h"
#include "widgets/players/rank_row_part.h"
#include "widgets/players/ranking.h"
#include "widgets/texts/count_down_timer.h"

namespace game::cross_arena {
namespace {

using Arena = CrossArenaDataCenter;

// Has to stay equal to `Occasion::kNewDan` of the popup panel, which receives it as a plain
// number: kGround is 0, kResult 1, kNewDan 2.
constexpr int32_t kNewDan = 2;  // an occasion of the popup

// What has happened since the last visit, one after the other.
void TellReward() {
  // The end of the chain: without a reward nothing opens.
  if (const auto reward = Arena::TakeLastReward())
    Open(panels::CrossArenaLastRewardPanel, reward->rewardList);
}
void TellPoints() {
  // A change of 0 has nothing to tell, so the chain goes straight on to the reward. The season
  // data must have arrived by now, which holds because OnSeason starts the chain.
  if (Arena::State().crossArenaMainPanelData->changePoint == 0) return TellReward();
  Open(panels::CrossArenaIntegralChangePopupPanel);
  WhenPanelCloses(panels::CrossArenaIntegralChangePopupPanel, TellReward);
}
// Dan first, then points, then reward. Each step either opens its popup and leaves the next step
// to its closing, or calls the next one at once, so two of these popups never open together from
// here.
void TellNews() {
  if (!Arena::TakeDanChange()) return TellPoints();
  Open(panels::CrossArenaBattlePopupPanel, kNewDan);
  WhenPanelCloses(panels::CrossArenaBattlePopupPanel, TellPoints);
}

// What leads to a dan.
class UICrossArenaDanRankGridItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<CrossArenaExhibitioTemplateVO>();
    badge_->SetTexture(row->rankIcon);
    Arena::SetSmallDanIcon(badge_->node(), row->rankLevel);
    name_->SetText(TextOf(row->rankWord));
    needed_->SetText(TextOf(row->rankWordCode));
    // A ranking of 0 means that the dan asks for no place. The text is then emptied rather than
    // skipped, so that nothing from an earlier row can remain.
    place_->SetText(row->ranking != 0 ? TextOf("crossArena64", row->ranking) : "");
    PlayNamed(*effect_, row->pictureEffect);
  }

 private:
  Field<UITextureCtrl> badge_{"badge"};
  Field<UIParticleEffect> effect_{"effect"};
  Field<UILabel> name_{"name"}, needed_{"needed"}, place_{"place"};
};

// The dan of a player in the ranking.
class RankedDan : public RankRowPart {
 public:
  // The cast is unchecked: this part fits only rankings that are filled with
  // CrossArenaRoleRankBean, as OnSeason does.
  void Show(const MessageRecord& entry, int64_t) override {
    ShowDan(*badge_, Arena::GetDanInfoById(static_cast<const CrossArenaRoleRankBean&>(entry).sectionId));
  }
  // The player's own dan comes from the season and not from a ranking entry. Before the season is
  // known, the null dan hides the badge.
  void ShowOwn(int64_t) override {
    const auto season = Arena::State().crossArenaMainPanelData;
    ShowDan(*badge_, season ? Arena::GetDanInfoById(season->sectionId) : nullptr);
  }

 private:
  Field<UITextureCtrl> badge_{"badge"};
};

// The season: the player's dan, which is his rank, and his place, the ranking, and the search for an
// opponent.
class UICrossArenaMainPanel : public PanelOf<panels::CrossArenaPanel> {
 public:
  // After a fight it opens with false, after a report with true.
  void OnOpen(Value fromReport) override {
    // Leaves before any handler is set or anything is asked, as there is no season to show.
    if (Arena::GetActivityStatus() != ActivityStatus::FIGHTING) return EndSeason();  // during the last fight
    search_->onAsk = Arena::StartMatching;
    search_->onCancel = Arena::CancelMatching;
    search_->onFight = Arena::StartFight;
    search_->Stop();
    // The kind of ranking is read at the tap and not when the panel opens, so the card matches the
    // list that was loaded last.
    ranking_->onTap = [](const Shared<MessageRecord>& entry) {
      OpenCard(*entry.As<CrossArenaRoleRankBean>(), Arena::State().crossArenaMainPanelData->rankType);
    };
    // Cleared at once, so that the rows of the former tab don't stand under the new one until the
    // answer comes.
    tabs_->OnTabSelected = [this](int) {
      ranking_->Clear();
      AskWith(&UICrossArenaMainPanel::Ask);
    };
    // Stays hidden until OnSeason has a season to show.
    match_->SetActive(false);
    // Both listeners stand before the first question, so that no answer can come too early for
    // them.
    Listen(EmDataType::CrossArenaUpdateMainPanel, &UICrossArenaMainPanel::OnSeason);
    Listen(EmDataType::CrossArenaSetMatchStatus, &UICrossArenaMainPanel::OnMatch);
    // The argument has three cases. None is a plain visit, with both flags false; false comes from
    // a fight and sets after_fight_; true comes from a report, which leaves after_fight_ false and
    // opens the list of reports again.
    const bool was_watching = fromReport.Or(false);
    is_new_ = true;
    after_fight_ = !fromReport.IsNone() && !was_watching;
    AskWith(&UICrossArenaMainPanel::Ask);
    if (was_watching) Open(panels::CrossArenaWarReportPanel);
  }

  void OnPause() override { search_->GiveUp(); }

  // The season's own refusals come before the check of the teams. Lacking teams also lead to the
  // panel where they are set, while a refusal only shows its text.
  void OnClickStartMatchBtn() {
    if (const std::string_view refusal = WhyNoMatch(); !refusal.empty()) return Toast(refusal);
    if (const std::string_view lacking = LackingTeams(); !lacking.empty()) {
      Toast(lacking);
      return Open(panels::CrossArenaBattlePanel);
    }
    // Whole thousands count, and the upper value itself is left out. With 5000 and 15000 the
    // search gets 5 and 14; with 5000 for both, max keeps the range at 5 to 5 instead of 5 to 4;
    // without a dan it gets 0 and 0.
    const auto dan = Arena::GetDanInfoByScore(Arena::State().crossArenaMainPanelData->point);
    const auto least = static_cast<int32_t>(dan ? dan->waitTimeDown / 1000 : 0);
    const auto end = static_cast<int32_t>(dan ? dan->waitTimeTop / 1000 : 0);
    search_->Start(least, std::max(least, end - 1));
  }
  void OnClickShowModelBtn() {
    // The hall opens from the answer, so that it gets filled rooms. A request that did not end as
    // Done opens nothing, and a hall without pages gives only a toast.
    CrossArenaCGMessage::CG_Honor_Info(true, {&Scope(), [](const RequestEnd& end) {
                                                if (end != RequestEnd::Done) return;
                                                const auto rooms = Arena::State().honorRoomData;
                                                if (rooms->pages.empty()) return Toast("crossArena20");
                                                Open(panels::CrossArenaHonorPalacePanel, rooms);
                                              }});
  }
  void OnClickDanPreviewFrame() {
    preview_->Show(true);
    dans_->SetInfoList(Arena::ShownDans(), dan_);
  }
  void CloseDanPreviewFrame() { preview_->Show(false); }

 private:
  // A negative selection, with no tab chosen, asks for the first ranking. The exchange spends
  // after_fight_, so only the first question after a fight carries true and later changes of tab
  // send false.
  void Ask() {
    CrossArenaCGMessage::CG_Show_CrossArena(std::max(tabs_->curSelect(), 0),
                                            std::exchange(after_fight_, false), true);
  }

  // Any other status leaves the search as it is.
  void OnMatch(MatchStatus status) {
    if (status == MatchStatus::MatchSuccess) return search_->ShowFound();
    if (status == MatchStatus::CancelMatch) search_->Stop();
  }

  // Reached in two ways: from OnOpen when no season is being fought, and from the countdown when
  // the season ends under an open panel.
  void EndSeason() {
    Toast("ArenaNew_Over");
    ClosePanel();
  }
  // Runs for each answer, also after a change of tab, so whatever is added here must bear
  // repetition. What may happen only once a visit belongs behind is_new_.
  void OnSeason(const Shared<GC_Show_CrossArena_Msg>& season) {
    time_->ShowAs("crossArena4");
    time_->StartCountDown(season->seasonCountdown, {this, &UICrossArenaMainPanel::EndSeason});
    const auto dan = Arena::GetDanInfoById(season->sectionId);
    ShowDan(*badge_, dan);
    dan_name_->SetText(NameOf(dan));
    PlayNamed(*effect_, dan ? dan->pictureEffect : "");
    points_->SetText(Format("{0:N0}", season->point));
    // Keep this ahead of the reads of myArenaRank below, both for the place and for the ranking's
    // own row.
    Arena::FindOwnPlace();
    // A rank of 0 or less counts as no place: -1 becomes 0 and shows the replacing text, while 12
    // shows as 12.
    const int32_t place = std::max(season->myArenaRank->rank, 0);
    place_->SetText(place > 0 ? Join(place) : TextOf("crossArena93"));
    const bool of_server = season->rankType == kOwnServer;
    // Within one server the server's name would be the same in each row, so the club stands there
    // instead.
    ranking_->Show(season->arenaRankList, &CrossArenaRoleRankBean::point,
                   [of_server](const CrossArenaRoleRankBean& player) {
                     return of_server ? player.clubName : MUtils::ServerIdFormatString(player.serverId);
                   });
    ranking_->ShowOwn(season->myArenaRank);
    unready_->SetActive(Arena::CheckEmptyFormation());
    match_->SetActive(true);
    NoteVisit();
    // Comes last, so that the popups open over a filled panel. The exchange keeps a change of tab
    // from telling the news again.
    if (std::exchange(is_new_, false)) TellNews();
  }
  static void NoteVisit() {
    SetDot(EmRedPointType::CrossArenaFirstLogin, 0);
    // The season's start is stored and not a mere flag, so the note tells which season was
    // visited.
    PlayerPreferEntries::SetString("CrossArenaFirstLogin", std::to_string(Arena::State().startTime));
  }

  bool is_new_ = false, after_fight_ = false;  // this visit, which begins with the news
  Field<UITabCtrl> tabs_{"tabs"};
  Field<UICountDownTimer> time_{"time"};
  Field<UITextureCtrl> badge_{"badge"};
  Field<UIParticleEffect> effect_{"danEffect"};
  Field<UILabel> dan_name_{"danName"}, points_{"points"}, place_{"ownPlace"};
  Field<Ranking> ranking_{"ranking"};
  Field<Node> match_{"match"}, unready_{"unready"};
  Field<InnerDialog> preview_{"preview"};
  Field<UISuperGrid> dans_{"dans"};
  Field<UICrossArenaDanRankGridItem> dan_{"danItem"};
  Field<OpponentSearch> search_{"search"};
};

const ComponentClass<UICrossArenaDanRankGridItem> kDanClass;
const ComponentClass<RankedDan> kRankedDanClass;
// The click methods have no caller in the class; they are named here as template arguments, and a
// new one has to join them.
const PanelClass<UICrossArenaMainPanel, &UICrossArenaMainPanel::OnClickStartMatchBtn,
                 &UICrossArenaMainPanel::OnClickShowModelBtn, &UICrossArenaMainPanel::OnClickDanPreviewFrame,
                 &UICrossArenaMainPanel::CloseDanPreviewFrame>
    kMainPanel(panels::CrossArenaPanel);
const PanelSample kMainSample(panels::CrossArenaPanel, {.player = "veteran"});

// The time left is worked out at each call, so it shrinks as the clock runs and falls below 0 once
// the season is over. The first of the dots named here is the one that NoteVisit clears.
constexpr city::TimedEvent kWorldArenaEvents[] = {
    {.function = EmFunctionID::CrossArena,
     .left = [] { return CrossArenaDataCenter::State().endTime - ServerNow(); },
     .served = "CrossArenaFirstLogin,CrossArenaDailyCanAward,CrossArenaDanCanAward"}};
const city::TimedEvents kWorldArenaListed(kWorldArenaEvents);

}  // namespace
}  // namespace game::cross_arena
