/*
 * Draws the map of the mines one page at a time and keeps it current while it is open. Taps on
 * page numbers and arrows send requests and draw nothing themselves; ShowPage draws when the
 * watched mineral data changes, reading the shared state anew. It hands each mine to a reused
 * MineralItem, which sets its own marks, effects and celebration. FollowChanges then picks the
 * moment of the next request, whose answer leads back to ShowPage. The team has to be prepared
 * before the first page comes, since the colours of the holders' names depend on it.
 */
#include <numeric>

#include "core/durations.h"
#include "data/dots/dots.h"
#include "data/items/after_rewards.h"
#include "data/items/quality.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/role/debts.h"
#include "data_types/MineralData.h"
#include "engine/scene/component_class.h"
#include "engine/ui/markup.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/tween.h"
#include "enums/activities.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "features/city/public/timed_event.h"
#include "features/mines/mine_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/MineralInfoPanel.h"
#include "panels/MineralPanel.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::mines {
namespace {

using Mines = MineralDataCenter;

// A mine on its place of the map, with who holds it.
class MineralItem : public Component {
 public:
  // `arrives`: with another page.
  void SetData(const Shared<MineralBean>& mine, bool arrives) {
    // Items are handed out by position in the list, so this one may now get another mine. A
    // celebration still under way belongs to the old one and has to end with it.
    if (mine_ && mine_->ID != mine->ID) EndCelebration();
    mine_ = mine;
    const auto kind = KindOf(*mine);
    const auto place = MineralPosTemplateVODataCenter::GetTemplateVO(mine->mineralPosId, true);
    // Without a row for its kind or its place the mine is hidden, and the rest of the item keeps
    // its old content.
    node().SetActive(kind && place);
    if (!kind || !place) return;
    if (place->posID.size() == 2) {
      node().SetPosition({place->posID[0], place->posID[1], 0});
    } else {
      LogError("Invalid mineral pos! ID: ", place->ID);
    }
    picture_->SetImage(kind->mineralIcon);
    const float size = StaticDataCenter::GetPercent(kind->iconSize);
    picture_->node().SetScale({size, size, 1});
    name_->SetText(TextOf(kind->mineralName));
    ShowHolder();
    ShowHelpers(kind->accessoryMineralCount);
    const bool robbable = IsHeld(*mine) && !TakesPart(*mine) && mine->lootGold > 0;
    const bool is_protected = FindBuff(*mine, MineralBuffType::MBT_Protect) != nullptr;
    const int64_t weakness = WeaknessOf(*mine);
    loot_icon_->SetActive(robbable);
    loot_effect_->SetActive(robbable);
    shield_icon_->SetActive(is_protected);
    shield_effect_->SetActive(is_protected);
    weakness_text_->node().SetActive(weakness > 0);
    weakness_effect_->SetActive(weakness > 0);
    weakness_text_->SetText(TextOf("Mineral_Tired", PercentText(weakness)));
    // Tiers count from 1, hence the increment before comparing: tier 3 lights the third effect. On
    // a free mine all of them stay dark.
    for (int32_t tier = 0; const Ref<Node>& effect : held_effects_)
      effect->SetActive(++tier == kind->mineralTier && IsHeld(*mine));
    if (arrives) arrives_->Play();
    if (Mines::TakeNewMine(*mine)) StartRoutine(Celebrate(kind->mineralTier));
  }
  // A celebration keeps the name folded to no width for over a second. If the item is hidden
  // meanwhile, the name has to be whole when it shows again.
  void OnDisable() override { holder_->node().SetScale({1, 1, 1}); }

  void OnClickDetail() {
    if (CheckNoDebt(kMines)) Open(panels::MineralInfoPanel, mine_);
  }

 private:
  void ShowHolder() {
    const auto& holder = mine_->mainMineralMaster;
    holder_->node().SetActive(IsHeld(*mine_));
    if (!IsHeld(*mine_)) return;
    // CompareWithMineTeam gives the index, so its results have to stay 0, 1 and 2 in this order.
    // The player's own name takes kGain and is not compared.
    constexpr Color kInks[] = {palette::kLack, palette::kText, palette::kQuiet};  // stronger, equal, weaker
    holder_->SetText(IsOwn(holder) ? MUtils::Colored(palette::kGain, EscapeMarkup(holder->roleName))
                                   : MUtils::Colored(kInks[Mines::CompareWithMineTeam(holder->fight)],
                                                     EscapeMarkup(holder->roleName)));
  }
  void ShowHelpers(int32_t places) {
    helpers_->node().Parent()->SetActive(places > 0);
    part::ShowCount(helpers_, CountHelpers(*mine_), places);
  }
  // The player's name unfolds on what he has won, with a burst: the richer the mine, the larger.
  Routine Celebrate(int32_t tier) {
    constexpr float kHidden = 1.5f, kUnfolding = 0.5f, kLargerByTier = 0.4f;
    // Tier 1 gives size 1 and tier 3 gives 1 + 0.4 * 2 = 1.8; a tier below 1 counts as 1.
    const float size = 1 + kLargerByTier * static_cast<float>(std::max(tier, 1) - 1);
    won_->node().SetScale({size, size, 1});
    // Folded before the first wait, so that the name stays out of sight until the rewards have
    // been seen and 1.5 seconds more have gone by. The burst then waits for the 0.5 seconds of
    // unfolding.
    holder_->node().SetScale({0, 1, 1});
    Routine seen = RewardsSeen();
    co_await std::move(seen);
    co_await RealSeconds(kHidden);
    TweenScale::Start(holder_->node(), kUnfolding, {1, 1, 1});
    co_await RealSeconds(kUnfolding);
    won_->Play();
  }
  void EndCelebration() {
    StopRoutines();
    holder_->node().SetScale({1, 1, 1});
  }

  Field<UIImageCtrl> picture_{"minePicture"};
  Field<UILabel> name_{"mineName"}, holder_{"holder"}, weakness_text_{"weak"}, helpers_{"helpers"};
  Field<Node> loot_icon_{"loot"}, shield_icon_{"protected"};
  Field<std::vector<Ref<Node>>> held_effects_{"heldEffects"};  // by tier
  Field<Node> loot_effect_{"robbable"}, weakness_effect_{"tired"}, shield_effect_{"shield"};
  Field<UIParticleEffect> won_{"won"}, arrives_{"arrives"};
  Shared<MineralBean> mine_;
};

// A page's number, with marks on the one that is shown, on that of the player's mine, and on the last, which
// shows other mines on demand.
class MineralPageItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const MineralState& state = Mines::State();
    const int32_t page = *Data<int32_t>();
    part::Write(number_, {page});
    // The marks are read from the state here and not followed, so they move when ShowPage sets the
    // list again.
    shown_->SetActive(page == state.curPage);
    own_->SetActive(page == state.myPage);
    changing_->SetActive(page == state.totalPage);
  }
  void OnClick() override {
    const int32_t page = *Data<int32_t>();
    if (page == Mines::State().curPage) return;
    SoundClick(node(), kTapSound);
    Mines::Refresh(page);
  }

 private:
  Field<UILabel> number_{"number"};
  Field<Node> shown_{"shownPage"}, own_{"ownPage"}, changing_{"changingPage"};
};

// The map of the mines, page by page. Opens with a value after a fight.
class MineralPanel : public PanelOf<panels::MineralPanel> {
 public:
  // The value is not used. begins_ has to be set before AskWith, as Ask resets it: the first
  // request is for page 0, later ones are for the current page.
  void OnOpen(int32_t) override {
    SetDot(EmRedPointType::MineralDoubleRedPoint, 0);  // the arena is a way here, too
    PrepareTeam();                                     // with which the holders are compared
    Watch(EmDataType::MineralData, &MineralPanel::ShowPage);
    begins_ = true;
    AskWith(&MineralPanel::Ask);
  }

  void NextPage() { Turn(1); }
  void PrevPage() { Turn(-1); }
  void OnRefresh() { Mines::ShowOthers(); }
  void OnClickFormation() { SetDefence(); }

 private:
  // The map opens where the player's own mine is.
  void Ask() { std::exchange(begins_, false) ? Mines::Refresh(0) : AskForPage(); }
  void Turn(int32_t step) {
    const MineralState& state = Mines::State();
    if (!CheckNoDebt(kMines) || state.totalPage < 1) return;
    // Pages count from 1, so the sum is done from 0 and shifted back. Adding totalPage keeps a
    // step back from going negative: of 5 pages, back from 1 is (0 - 1 + 5) % 5 + 1 = 5, and on
    // from 5 is (4 + 1 + 5) % 5 + 1 = 1.
    Mines::Refresh((state.curPage - 1 + step + state.totalPage) % state.totalPage + 1);
  }

  void ShowPage() {
    const MineralState& state = Mines::State();
    const auto map =
        state.mapData ? MineralMapTemplateVODataCenter::GetTemplateVO(state.mapData->ID, true) : nullptr;
    if (!map) return;
    land_->SetTexture(map->mapName);
    for (int32_t number = 0; const Ref<Node>& effect : map_effects_)
      effect->SetActive(++number == map->mapEffect);
    constexpr int32_t kOtherMinesOnDemand = 2;
    refresh_->SetActive(map->type == kOtherMinesOnDemand);
    defence_->SetActive(state.myMineral && IsOwn(state.myMineral->mainMineralMaster));
    std::vector<int32_t> pages(std::max(state.totalPage, 0));
    std::iota(pages.begin(), pages.end(), 1);
    pages_->SetInfoList(pages, page_);
    // Stores the new ID and compares the old one in one step. A refresh of the same map therefore
    // neither fades in nor replays the arrival of its mines.
    const bool arrives = std::exchange(shown_map_, map->ID) != map->ID;
    if (arrives) FadeIn();
    size_t shown = 0;
    for (const auto& mine : ItemsOf(state.mapData->MineralList)) {
      mines_.At(shown++, mine_).SetData(mine, arrives);
    }
    // A page with fewer mines than the last one leaves copies over, which must not go on showing
    // old mines.
    mines_.HideFrom(shown);
    FollowChanges();
    ShowWorld();
  }
  // Protections end, the world grows a month older, holders tire with each hour, and ore comes that can be
  // robbed: the first of these asks for the page again.
  void FollowChanges() {
    const MineralState& state = Mines::State();
    Deadline first = HourFrom(state.myMineral->arrivedAt, state.worldTime);
    const auto consider = [&](Deadline change) {
      // Moments already gone are left out, as they would ask for the page at once. If `first`
      // itself has gone by, the next moment that is still ahead takes its place.
      if (!change.Passed() && (first.Passed() || change < first)) first = change;
    };
    for (const auto& mine : ItemsOf(state.mapData->MineralList)) {
      if (const auto protection = FindBuff(*mine, MineralBuffType::MBT_Protect))
        consider(protection->endTime);
      if (IsHeld(*mine)) consider(HourFrom(mine->arrivedAt, mine->occupyTime));
      consider(mine->beLootTime);
    }
    AskAtEnd("MineChanges", first, Callback<>(&Scope(), [this] { Refresh(); }));
  }
  // When the next hour is full of a time that had run so long by then.
  static Deadline HourFrom(int64_t then, int64_t run) { return Deadline::At(then + kHour - run % kHour); }
  void FadeIn() {
    ground_->SetAlpha(0);
    TweenAlpha::Start(ground_->node(), 0.5f, 1);
  }

  // The answer tells the time of its own moment.
  void ShowWorld() {
    const MineralState& state = Mines::State();
    const WorldDate date = DateOf(StaticDataCenter::GetConstVO()->mineralFirstyear + state.worldTime);
    date_->SetText(TextOf("MineralChronlogicalmethod", date.year, date.month));
    const bool runs = !state.bigEvtTime.Passed();
    const auto event = EventAt(state.worldTime, runs);
    event_->SetText(event ? TextOf(event->name) : TextOf("MineralWorld99"));
    for (Node* sign : {danger_.Get(), stir_.Get()}) sign->SetActive(runs);
    // Counts to the end of a running event, or else to the start of the next. That start is in
    // world time and becomes clock time through the moment of the answer: at world hour 47, an
    // event of hour 50 begins 3 hours after arrivedAt.
    const Deadline next = runs ? state.bigEvtTime
                          : event
                              ? Deadline::At(state.myMineral->arrivedAt + event->updateTime - state.worldTime)
                              : Deadline();
    event_time_->node().SetActive(!next.Passed());
    event_time_->ShowAs(runs ? "Mineral_EventEnds" : "Mineral_EventBegins");
    event_time_->AskAtEnd(next, {});
  }

  Field<UITextureCtrl> land_{"land"};
  Field<std::vector<Ref<Node>>> map_effects_{"mapEffects"};
  Field<UIWidget> ground_{"ground"};
  Field<MineralItem> mine_{"mine"};
  Copies<MineralItem> mines_;
  Field<UISuperGrid> pages_{"pages"};
  Field<MineralPageItemCtrl> page_{"page"};
  Field<Node> refresh_{"refresh"}, defence_{"defence"}, danger_{"danger"}, stir_{"stir"};
  Field<UILabel> date_{"date"}, event_{"event"};
  Field<UICountDownTimer> event_time_{"eventTime"};
  // 0 means that no map has been drawn yet, so the first one counts as an arrival as long as its
  // ID is not 0.
  int32_t shown_map_ = 0;
  bool begins_ = false;  // the panel has just been opened
};

const ComponentClass<MineralItem, &MineralItem::OnClickDetail> kMineClass;
const ComponentClass<MineralPageItemCtrl> kPageClass;
const PanelClass<MineralPanel, &MineralPanel::NextPage, &MineralPanel::PrevPage, &MineralPanel::OnRefresh,
                 &MineralPanel::OnClickFormation>
    kMapPanel(panels::MineralPanel);

constexpr city::TimedEvent kMinesEvents[] = {
    {.activity = ActivityType::MINERALDOUBLEAWARD, .visited = "MineralDoubleRedPoint"}};
const city::TimedEvents kMinesListed(kMinesEvents);

}  // namespace
}  // namespace game::mines
