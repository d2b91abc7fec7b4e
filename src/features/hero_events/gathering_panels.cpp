/*
 * Runs the event's screens from the list of heroes to the request that trades for one. The list
 * panel asks the server for the details, turns them into entries and spreads them over pages; a
 * tap on an open entry leads to the panel with its gains and costs. There a tap on a cost opens
 * the choice panel, whose published change redraws the costs. The choices are stored by the place
 * of a cost and not by entry, so they are cleared when a panel closes or a reward arrives.
 * Submitting counts again, asks before a loss and then sends the keys.
 */
#include <algorithm>

#include "core/numbers.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activitydata_center.h"
#include "data/formation/lineup_guards.h"
#include "data/heroes/hero_uses.h"
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/FRAGMENT_IN_SLOT.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HeroGatheringRewardShow.h"
#include "data_types/HeroGatheringRewardUpdate.h"
#include "data_types/HeroGatheringShow.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/TimeLimitEntryUpdate.h"
#include "engine/format.h"
#include "engine/ui/play_sound.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/hero_events/gathering.h"
#include "features/recruit/public/featured.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroGetheringAwardChoosePanel.h"
#include "panels/HeroGetheringAwardPanel.h"
#include "panels/HeroGetheringPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/award_grid.h"
#include "widgets/parts/write.h"
#include "widgets/stage/stand_figure.h"
#include "widgets/texts/count_down_timer.h"

namespace game::hero_events {
namespace {

constexpr int32_t kEntriesPerPage = 5;

// The nth image of a setting such as "4003,4004".
int32_t ImageOf(std::string_view setting, int32_t n) {
  return EntryAt(MUtils::SplitToIntList(setting, ","), n);
}

// A hero who can be had. A tap tells for what.
class UIHeroGatheringItem : public Component {
 public:
  void SetBaseInfo(const Shared<GatheringEntry>& entry) {
    entry_ = entry;
    // A cell without an entry hides itself, and ShowPage may fill it again later.
    node().SetActive(!!entry);
    if (!entry) return;
    // Camps count from 1 and images from 0: with "4003,4004", camp 2 takes place 1, which is 4004.
    bgImageCtrl->SetImage(ImageOf(StaticDataCenter::GetConstVO()->heroGetheringCampType, entry->camp - 1));
    // The first gain is taken for the hero; an entry without gains has none to show.
    const auto hero = entry->gains->empty()
                          ? nullptr
                          : HeroTemplateVODataCenter::GetTemplateVO(entry->gains->front()->rewardId, true);
    figure->Load(hero ? ModelAssetOf(hero->model, /*niceModel=*/true) : "");
    if (hero) heroPortraitCtrl->SetPortrait(*hero);
    if (hero) heroName->SetText(TextOf(hero->nameType));
    tickImage->SetActive(entry->IsTaken());
    glow->SetActive(!entry->IsTaken());
  }
  void OnClick() {
    // IsGatheringOpen comes last because it shows a toast, which a tap on an empty or taken entry
    // should not bring up.
    if (entry_ && entry_->state == GatheringEntry::kOpen && IsGatheringOpen())
      Open(panels::HeroGetheringAwardPanel, entry_);
  }

 private:
  Field<UIImageCtrl> bgImageCtrl{"bgImageCtrl"};
  Field<UIModel> figure{"figure"};
  Field<HeroPortraitCtrl> heroPortraitCtrl{"heroPortraitCtrl"};
  Field<UILabel> heroName{"heroName"};
  Field<Node> tickImage{"tickImage"};
  Field<Node> glow{"glow"};
  Shared<GatheringEntry> entry_;
};
const ComponentClass<UIHeroGatheringItem, &UIHeroGatheringItem::OnClick> kEntryClass;

// The entries of the event, up to five to a page.
class UIHeroGatheringPanel : public PanelOf<panels::HeroGetheringPanel> {
 public:
  UIHeroGatheringPanel() {
    showMoney = true;
    closeHideMoney = false;
  }

  void OnOpen() override {
    entries_.clear();
    emptyNote->SetActive(false);
    // With no entries yet this hides the cells and both arrows, so nothing from an earlier opening
    // shows while the answer is awaited.
    ShowPage(0);
    Listen(EmDataType::HeroGatheringShow, &UIHeroGatheringPanel::OnHeroGatheringShow);
    Listen(EmDataType::HeroGatheringRewardShow, &UIHeroGatheringPanel::OnShowReward);
    // Leaves before the request if the event is over; IsGatheringOpen has already told the player
    // why.
    if (!IsGatheringOpen()) return ClosePanel();
    AskWith(&UIHeroGatheringPanel::AskForDetail);
  }
  void OnClose() override {
    // Choices left here would otherwise turn up at the same places the next time.
    ActivitydataCenter::ClearGatheringChoices();
    Publish(EmDataType::TimeLimitEntryUpdate);
  }

  void OnClickLeftBtn() { ShowPage(page_ - 1); }
  void OnClickRightBtn() { ShowPage(page_ + 1); }

 private:
  void AskForDetail() { ActivityDetails::RequestActivityDetail(ActivityType::HeroGatheringActivitiy); }
  void OnHeroGatheringShow(const Shared<GC_Show_Hero_Exchange_Activity_Detail_Msg>& detail) {
    if (!detail) return;
    activities::CloseAtEnd(*timer, detail->endTime,
                           {panels::HeroGetheringAwardChoosePanel, panels::HeroGetheringAwardPanel},
                           "heroGethering17");
    timeLabel->SetText(recruit::PeriodText("statueUp3", detail->startTime, detail->endTime));
    // The list is rebuilt but page_ is kept, so the player stays on the same page after a reward.
    entries_.clear();
    for (const auto& sent : *detail->activityItemBeanList)
      entries_.push_back(MakeShared<GatheringEntry>(*sent));
    emptyNote->SetActive(entries_.empty());
    ShowPage(page_);
  }
  void ShowPage(int32_t page) {
    const auto entries = static_cast<int32_t>(entries_.size());
    // At least one page even without entries, or the next line would divide by zero.
    const int32_t pages = std::max((entries + kEntriesPerPage - 1) / kEntriesPerPage, 1);
    // Spreads the entries evenly instead of filling the first page: 7 entries need 2 pages, and (7
    // + 1) / 2 gives 4 to each, so the pages start at places 0 and 4 rather than 0 and 5.
    const int32_t on_each = (entries + pages - 1) / pages;
    // The arrows and a list that has become shorter can both ask for a page that isn't there.
    page_ = std::clamp(page, 0, pages - 1);
    int32_t place = page_ * on_each;
    const int32_t end = place + on_each;
    // Hidden cells have to be included, because SetBaseInfo switches off those without an entry
    // and they could not be found again.
    for (UIHeroGatheringItem* cell : item->GetComponentsInChildren<UIHeroGatheringItem>(Inactive::Include))
      cell->SetBaseInfo(place < end ? EntryAt(entries_, place++) : nullptr);
    leftBtn->SetActive(page_ > 0);
    rightBtn->SetActive(page_ < pages - 1);
  }
  void OnShowReward(const Value&) {
    // The chosen things have been spent, and the states of the entries have changed, so both are
    // renewed.
    ActivitydataCenter::ClearGatheringChoices();
    AskForDetail();
  }

  Field<Node> item{"item"};
  Field<Node> emptyNote{"emptyNote"};
  Field<UICountDownTimer> timer{"timer"};
  Field<UILabel> timeLabel{"timeLabel"};
  Field<Node> leftBtn{"leftBtn"};
  Field<Node> rightBtn{"rightBtn"};
  std::vector<Shared<GatheringEntry>> entries_;
  int32_t page_ = 0;
};
const PanelClass<UIHeroGatheringPanel, &UIHeroGatheringPanel::OnClickLeftBtn,
                 &UIHeroGatheringPanel::OnClickRightBtn>
    kGatheringPanel(panels::HeroGetheringPanel);
const PanelSample kGatheringSample(panels::HeroGetheringPanel, {.player = "host"});

// A cell knows only its own data, so the line carries the place that finds the matching list of
// choices.
struct CostLine : Record {
  Shared<RewardData> cost;
  int32_t place = 0;  // among the costs
};

// What is gathered one by one tells how far the player has come; of items the price is enough.
bool IsCollected(const RewardData& cost) {
  using enum EItemType;
  const EItemType kind{cost.rewardKind};
  return IsHandedIn(cost) || kind == HeroDebris || kind == ArtifactDebris || kind == SkinFragment;
}

// One cost. The player chooses heroes, artifacts and costumes by a tap; of the rest it tells what it is.
class UIHeroGatheringAwardItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto line = Data<CostLine>();
    const RewardData& cost = *line->cost;
    const int64_t count = CountOf(cost, static_cast<size_t>(line->place));
    const bool enough = count >= cost.rewardCount, any = cost.rewardKind == static_cast<int32_t>(kAnyHero);
    awardCtrl->node().SetActive(!any);
    anyHero->node().SetActive(any);
    if (any) {
      constexpr int32_t kHighestImageStar = 5 * kStar;
      const std::string_view images = StaticDataCenter::GetConstVO()->heroGetheringIcon;
      // The images run from five stars downwards: five stars take place 0, three stars (5 - 3) =
      // 2, the third image.
      anyHero->SetPortrait({.pictureId = ImageOf(images, (kHighestImageStar - cost.quality) / kStar),
                            .camp = cost.rewardId,
                            .star = cost.quality,
                            .grey = !enough});
    } else {
      awardCtrl->SetRewardData(line->cost);
      awardCtrl->IconCtrl().SetGray(!enough);
      part::Write(awardCtrl->IconCtrl().lblNumber, {});  // the line below tells it
      // Set or cleared each time, so a cell that is given another cost doesn't keep the tap of the
      // one before.
      if (IsHandedIn(cost))
        awardCtrl->SetOnClickFunc(Callback<>(this, &UIHeroGatheringAwardItem::OnClick));
      else
        awardCtrl->ClearClickFunc();
    }
    const auto marked = [&](const std::string& number) {
      return enough ? number : MUtils::Colored(palette::kLack, number);
    };
    const std::string need = Format("{0:N0}", cost.rewardCount);
    // With 1 of 3 heroes chosen this reads "1/3" with the 1 coloured; for plain items the price
    // stands alone and takes the colour itself when the player has too little.
    countLabel->SetText(IsCollected(cost) ? Join(marked(Format("{0:N0}", count)), "/", need) : marked(need));
    // Points only to a lack that a tap can mend, not to missing items.
    greenTarget->SetActive(!enough && IsHandedIn(cost));
  }
  void OnClick() override {
    const auto line = Data<CostLine>();
    // The kind is tested first, so a tap on a plain item stays silent even after the event has
    // ended.
    if (!IsHandedIn(*line->cost) || !IsGatheringOpen()) return;
    SoundClick(node(), kTapSound);
    Open(panels::HeroGetheringAwardChoosePanel, line->cost, line->place);
  }

 private:
  Field<AwardCtrl> awardCtrl{"awardCtrl"};
  Field<HeroPortraitCtrl> anyHero{"anyHero"};
  Field<UILabel> countLabel{"countLabel"};
  Field<Node> greenTarget{"greenTarget"};
};
const ComponentClass<UIHeroGatheringAwardItem> kCostClass;

// What one entry gives and takes.
class UIHeroGatheringAwardPanel : public PanelOf<panels::HeroGetheringAwardPanel> {
 public:
  void OnOpen(Shared<GatheringEntry> entry) override {
    entry_ = std::move(entry);
    // Without an entry nothing is watched, which matters because Redraw uses entry_ unchecked.
    if (!entry_) return;
    awards->ShowAwards(entry_->gains);
    // Needs at least one gain, the first being the hero who stands as guest.
    StandHero(*guest, entry_->gains->front()->rewardId);
    // Heroes, player values, items and fragments can all change what CountOf finds, so each of
    // them redraws the costs.
    Watch({EmDataType::HERO_DATA_LIST, EmDataType::PLAYERINFO, EmDataType::ITEM_IN_SLOT,
           EmDataType::FRAGMENT_IN_SLOT},
          &UIHeroGatheringAwardPanel::Redraw);
    Listen(EmDataType::HeroGatheringRewardUpdate, &UIHeroGatheringAwardPanel::Redraw);
    Listen(EmDataType::HeroGatheringRewardShow, &UIHeroGatheringAwardPanel::ClosePanel);
  }
  void OnClose() override {
    // The lists go by place alone, so the next entry would otherwise begin with the choices made
    // for this one.
    ActivitydataCenter::ClearGatheringChoices();
    entry_ = nullptr;
  }
  KXTask<> OnClickSubmitBtn() {
    if (!entry_) co_return;
    // Drops lost choices first, so that the counts below hold for this moment.
    Redraw();
    size_t place = 0;
    for (const auto& cost : *entry_->costs) {
      if (CountOf(*cost, place++) < cost->rewardCount) co_return Toast("heroGethering16");
    }
    // Copied before the question is asked: the panel may close while the player thinks, and
    // OnClose clears entry_ and the stored choices. The keys are gathered into locals for the same
    // reason.
    const int32_t entry = entry_->id;
    // One list for each place, in the order of the costs. If an item stands at place 3, its list
    // is sent empty.
    std::array<std::vector<int64_t>, 4> keys;
    std::vector<int64_t> all;
    for (size_t i = 0; i < keys.size(); ++i) {
      for (const auto& chosen : Chosen()[i]) keys[i].push_back(chosen->key);
      all.insert(all.end(), keys[i].begin(), keys[i].end());
    }
    if (IsTrainedChosen() || !TellLosses(all).empty()) {
      // If something trained is among the choices, its question is used even when there are other
      // losses to tell.
      const std::string_view question = IsTrainedChosen() ? "heroGethering21" : "Heroes_SpendAnyway";
      const auto asking = Ask(TellLosses(all, TextOf(question)));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
      // Time has passed since the choices were checked, and a hero may have been put to use
      // meanwhile. Without a question there is no such gap.
      if (const std::string_view why = WhyHeroesStay(all); !why.empty()) co_return Toast(why);
    }
    // The panel isn't closed here; it closes when HeroGatheringRewardShow arrives.
    ActivityCGMessage::CG_Hero_Exchange_Reward(entry, keys[0], keys[1], keys[2], keys[3], true);
  }

 private:
  void Redraw() {
    // Has to come before the grid is filled, as the cells count the stored choices while they are
    // drawn.
    DropLostChoices();
    std::vector<Shared<CostLine>> lines;
    for (const auto& cost : *entry_->costs) {
      const auto line = lines.emplace_back(MakeShared<CostLine>());
      line->cost = cost;
      // The line is already in the list, so its place is the size less one: 0 for the first.
      line->place = static_cast<int32_t>(lines.size()) - 1;
    }
    materialSuperGrid->SetInfoList(lines, MaterialItem);
  }

  Field<UIModel> guest{"guest"};  // who joins
  Field<AwardGridCtrl> awards{"awards"};
  Field<UISuperGrid> materialSuperGrid{"materialSuperGrid"};
  Field<UIHeroGatheringAwardItem> MaterialItem{"MaterialItem"};
  Shared<GatheringEntry> entry_;
};
const PanelClass<UIHeroGatheringAwardPanel, &UIHeroGatheringAwardPanel::OnClickSubmitBtn> kAwardPanel(
    panels::HeroGetheringAwardPanel);

Shared<RewardData> SampleThing(EItemType kind, int32_t id, int32_t count, int32_t quality = 0) {
  const auto thing = MakeRewardData({kind, id, count});
  thing->quality = quality;
  return thing;
}
// Covers the different looks of a cost: any hero, a certain hero, an artifact and a plain item
// that can't be tapped.
const PanelSample kAwardSample(panels::HeroGetheringAwardPanel,
                               {.player = "host", .args = [] {
                                  const auto entry = MakeShared<GatheringEntry>(ExchangeHeroItemBean());
                                  entry->gains->push_back(SampleThing(EItemType::Hero, 10126, 1));
                                  *entry->costs = {SampleThing(kAnyHero, 0, 3, 3 * kStar),
                                                   SampleThing(EItemType::Hero, 10015, 1),
                                                   SampleThing(EItemType::Artifact, 35001, 1),
                                                   SampleThing(EItemType::Silver, 0, 100000)};
                                  return Args{entry};
                                }});

constexpr city::TimedEvent kGatheringEvents[] = {
    {.activity = ActivityType::HeroGatheringActivitiy, .served = "Hero_Gather", .obstacle = [] {
       // An empty text means nothing stands in the way. An activity that isn't listed is treated
       // like one that has ended.
       const auto gathering = ListedActivities::GetActivityByTYpe(ActivityType::HeroGatheringActivitiy);
       return std::string_view(gathering && !gathering->HasEnded() ? "" : "heroGethering17");
     }}};
const city::TimedEvents kGatheringListed(kGatheringEvents);

}  // namespace
}  // namespace game::hero_events
