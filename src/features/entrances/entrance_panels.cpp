/*
 * Shows lists of game modes as cells, each with its picture, lock, live state and way in. A panel
 * turns its list number into entries through Entries, and the shared base fills the grid and
 * refills it whenever watched data changes. Each cell looks up the Way of its function for the
 * live state and the dots, and works out everything else anew in SetInfo. The two panels differ in
 * their entries and in what they do on opening: one serves the guide, the other asks the server
 * for news.
 */
#include <algorithm>

#include "core/deadline.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/mines/extra_yield.h"
#include "data/role/role_data_center.h"
#include "data_types/CrossArenaUpdateHonorRoomPanel.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/PLAYERINFO.h"
#include "engine/ui/play_sound.h"
#include "enums/guide.h"
#include "features/entrances/ways.h"
#include "features/guide/public/mount_point.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CompetitiveEntrancePVPUIpanel.h"
#include "panels/CompetitiveEntranceUIpanel.h"
#include "shell/guide.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "tables/rows/functions.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/stage/landscape.h"
#include "widgets/stage/model.h"
#include "widgets/texts/count_down_timer.h"

namespace game::entrances {
namespace {

// Functions.
constexpr int32_t kMines = 181, kCrossArena = 232, kTwinTowers = 264, kLabyrinth = 222, kClimbingTower = 192;

// Only the mines can have an extra yield. Without one the text is empty, which makes the cell hide
// the bonus.
std::string ExtraYield(int32_t function) {
  const std::optional<int32_t> extra = function == kMines ? ExtraMineYield() : std::nullopt;
  return extra ? TextOf("Entrance_ExtraYield", PercentText(*extra)) : "";
}

// A mode: its picture, whether it is open, and what goes on there now.
class EntranceItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const Entry& entry = *Data<Entry>();
    const Way* way = WayOf(entry.function);
    // A preview counts as open, so it has no padlock and its figure moves, but it gets no button
    // to enter.
    const bool open = entry.IsPreview() || RoleDataCenter::IsFunctionOpened(entry.function);
    const auto function = NewFunctionTemplateVODataCenter::GetTemplateVO(entry.function, false);
    name_->SetText(TextOf(entry.name));
    about_->SetText(TextOf(entry.about));
    ShowPicture(ModelAssetOf(entry.picture, /*niceModel=*/false), open);
    ShowPlace(entry.function);
    padlock_->SetActive(!open);
    part::Show(enter_, open && !entry.IsPreview());
    // The hint needs both a closed mode and a row in the function table; a function without a row
    // simply shows no hint.
    part::ShowText(locked_, {open || !function ? "" : TextOf(function->clickTips)});
    bonus_->SetText(open ? ExtraYield(entry.function) : "");
    // The parent is hidden along with the label, so that no empty frame remains.
    bonus_->node().Parent()->SetActive(!bonus_->Text().empty());
    tower_point_->SetActive(entry.function == kClimbingTower);
    // A closed mode, or one without a live function, gets a default Live. This also clears what
    // the cell showed before.
    ShowLive(open && way && way->live ? way->live() : Live());
    FollowDots(node(), open && way ? way->dots : "");
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    Enter(*Data<Entry>());
  }

 private:
  // Only who can be visited moves.
  void ShowPicture(std::string_view asset, bool open) {
    if (!open) {
      picture_->Load(asset);
      return picture_->Stop();
    }
    // Asked before Appear, which may change the animation. Data changes run this again and again,
    // so a figure that already stood goes back to idling, while one still in its birth is left to
    // finish.
    const bool stands = picture_->AssetName() == asset && !picture_->IsPlaying(UIModel::kBirth);
    picture_->Appear(asset);
    if (stands && !picture_->IsPlaying(UIModel::kIdle)) picture_->Play(UIModel::kIdle, true);
  }
  void ShowPlace(int32_t function) {
    // The two lists run in parallel: with functions 181 and 232, function 232 gives 1. A function
    // not listed gives 2, past the end of two sceneries, and gets none. There must never be more
    // sceneries than functions, or an unlisted mode would take the first extra one.
    const auto at = static_cast<size_t>(std::ranges::find(functions_, function) - functions_.begin());
    landscape_->Show(at < sceneries_.size() ? sceneries_[at] : nullptr);
  }
  void ShowLive(const Live& live) {
    enter_->SetIsEnabled(!live.closed);
    caption_->SetText(TextOf(live.button));
    running_->SetActive(live.running);
    part::Show(time_, !live.text.empty());
    if (live.text.empty()) return;
    if (live.until == 0) {
      // Stops a countdown that may still run from an earlier state and would write over the fixed
      // text.
      time_->SetCounting(false);
      return time_->SetText(TextOf(live.text));
    }
    time_->ShowAs(live.text);
    // When the time is up SetInfo runs again, so the cell asks for the live state that follows.
    time_->StartCountDown(Deadline::At(live.until), {this, &EntranceItem::SetInfo});
  }

  // What the modes of these functions are shown before, in this order. All others have the city's hills.
  Field<std::vector<int>> functions_{"functions"};
  Field<std::vector<Ref<Template>>> sceneries_{"sceneries"};
  Field<Landscape> landscape_{"landscape"};
  Field<UIModel> picture_{"picture"};
  Field<UILabel> name_{"entryName"};
  Field<UILabel> about_{"about"};
  Field<UILabel> locked_{"locked"};
  Field<UIButton3> enter_{"enter"};
  Field<UILabel> caption_{"enterCaption"};
  Field<UICountDownTimer> time_{"time"};
  Field<Node> padlock_{"padlock"};
  Field<Node> running_{"running"};
  Field<UILabel> bonus_{"bonus"};
  Field<Node> tower_point_{"towerPoint"};  // where an idle player is led
};

// A list of modes; opens with the type of the rows to show, 1 without any.
template <const auto& id>
class EntrancePanel : public PanelOf<id> {
 public:
  void OnOpen(int32_t list) override {
    // Set before the entries are shown, as ShowEntries reads it then and at each later refresh.
    list_ = std::max(list, 1);
    ShowEntries();
    // What is open, running or earning extra depends on this data, so the whole list is built
    // again when it changes.
    this->Watch({EmDataType::PLAYERINFO, EmDataType::CrossArenaUpdateHonorRoomPanel,
                 EmDataType::OperationActivityShowItemDetail, EmDataType::OperationActivityShowList},
                &EntrancePanel::ShowEntries);
  }

 protected:
  virtual std::vector<Entry> Entries(int32_t type) const = 0;
  void ShowEntries() { grid_->SetInfoList(Entries(list_), item_); }

  Field<UISuperGrid> grid_{"grid"};
  Field<EntranceItem> item_{"entry"};

 private:
  int32_t list_ = 1;
};

// The challenges.
class UICompetitiveEntrancePanel : public EntrancePanel<panels::CompetitiveEntranceUIpanel> {
 public:
  void OnOpen(int32_t list) override {
    // The base comes first, because the guide's points are bound to a grid that must already hold
    // its entries.
    EntrancePanel::OnOpen(list);
    guide::BindUIObject(*grid_, kGuidePoints);
    const int32_t group = GuidePort::Get().Position().groupID;
    // Only a guide that stands at one of these groups makes the list scroll by itself.
    if (std::ranges::count(kTowerGuides, group)) StartRoutine(ShowTwinTowers());
    if (EliteTranscriptDataCenter::EliteTranscriptIsOpen()) {
      BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstOpenFunction, kLabyrinth);
    }
  }

 private:
  static constexpr int32_t kGuidePoints[] = {24001, 24002};  // the first two entries
  static constexpr int32_t kTowerGuides[] = {2152, 5220};    // these point at the twin towers

  std::vector<Entry> Entries(int32_t type) const override { return Challenges(type); }

  // The guide's finger must find the entry in sight.
  Routine ShowTwinTowers() {
    // Held until the routine ends, so the player cannot move the list during the wait or before
    // the scroll.
    const auto blocked = BlockTouches();
    co_await RealSeconds(0.8);
    const auto entries = Entries(1);
    const auto towers = std::ranges::find(entries, kTwinTowers, &Entry::function);
    // If the towers are not in the list, the last entry is brought into sight: with five entries,
    // index 4.
    const auto index = towers == entries.end() ? std::ssize(entries) - 1 : towers - entries.begin();
    // Moves the grid to the entry without marking it as selected.
    grid_->SelectItem(static_cast<int>(index), {.beSelect = false});
  }
};

// The duels.
class UICompetitivePVPEntrancePanel : public EntrancePanel<panels::CompetitiveEntrancePVPUIpanel> {
 public:
  void OnOpen(int32_t list) override {
    EntrancePanel::OnOpen(list);
    AskWith(&UICompetitivePVPEntrancePanel::Ask);
  }
  // The city may have to tell of a lost fort.
  void OnClose() override { CrossAllianceDataCenter::RequestMainPanelData(); }

 private:
  void Ask() {
    // Asked only if the player has the arena open, since its cell shows live news only then.
    if (RoleDataCenter::IsFunctionOpened(kCrossArena)) CrossArenaCGMessage::CG_Honor_Info(true);
    const auto bonus = RichMines();
    // The bonus may be absent or come without its activity data, and without an id there is
    // nothing to ask for.
    if (bonus && bonus->activityListData) {
      ActivityCGMessage::CG_Show_ActivityDetail(bonus->activityListData->activityId, false);
    }
  }
  std::vector<Entry> Entries(int32_t type) const override { return Duels(type); }
};

const ComponentClass<EntranceItem, &EntranceItem::OnClick> kItemClass;
const PanelClass<UICompetitiveEntrancePanel> kChallenges(panels::CompetitiveEntranceUIpanel);
const PanelClass<UICompetitivePVPEntrancePanel> kDuels(panels::CompetitiveEntrancePVPUIpanel);
const PanelSample kChallengesSample(panels::CompetitiveEntranceUIpanel, {.player = "veteran"});
const PanelSample kDuelsSample(panels::CompetitiveEntrancePVPUIpanel, {.player = "veteran"});

}  // namespace
}  // namespace game::entrances
