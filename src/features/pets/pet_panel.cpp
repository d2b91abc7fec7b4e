/*
 * Runs the pet's screen, where meals fill the wishes, and the dialog that follows its growth.
 * `Feed` sends a meal to the server; `OnFed` then starts `ShowFeeding`, which moves the bar, shows
 * the growth if the wishes are full, and asks for the pet's data as its last step. The answer
 * reaches `InitData`, which redraws the panel but holds back while a feeding is still being shown.
 * `growing_` spans the time from full wishes to that redraw and blocks further meals. Feeding on
 * and on is a named routine that calls `Feed` at intervals until `OnItemRelease` stops it.
 */
#include <algorithm>

#include "data/bag/bag_data_center.h"
#include "data/items/cost.h"
#include "data_types/BeastData.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "engine/scene/world.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/tween.h"
#include "features/global/public/daily_prompt.h"
#include "features/pets/pet.h"
#include "framework/anim/capped_time.h"
#include "framework/anim/part_motions.h"
#include "framework/panels/in_reach.h"
#include "framework/panels/open_in.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/PetPanel.h"
#include "panels/PetUnrealPanel.h"
#include "panels/PetUpSuccessPanel.h"
#include "protocol/pet.h"
#include "shell/ask.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/texts/attribute_line.h"
#include "widgets/texts/count_down_timer.h"

namespace game::pets {
namespace {

// Feeds the pet until its wishes are full, which brings a star or a new form.
class PetPanel : public PanelOf<panels::PetPanel>, public PetScreen {
 public:
  PetPanel() { isFullscreen = true; }

  void OnOpen() override {
    Keep(ScreenSlot<PetScreen>::Fill(*this));
    Watch({EmDataType::BeastData, EmDataType::ITEM_IN_SLOT}, &PetPanel::InitData);
    AskWith(&PetPanel::AskForPet);
    OnItemRelease();
  }
  // The city tells when the wishes end, also those of a feeding that the player didn't watch to its end.
  void OnClose() override {
    OnItemRelease();
    // A feeding that is cut short here would never reach the request at the end of `ShowFeeding`,
    // so it is sent now.
    if (State().feeding || IsShowingFeeding()) PetCGMessage::CG_Show_Pet_Info(false);
  }

  void OnAdvanceClick() { Feed(true); }
  void OnItemPress() {
    if (!growing_) StartRoutine(AskToFeedOn());  // a late "Stop" asks nothing
  }
  void OnUnreal() {
    if (Skins().empty()) return Toast("pet_Unreal_NotOpen");
    Open(panels::PetUnrealPanel);
  }

  void CloseClick() override {
    // Feeding stops before the question, so that no meal is eaten while the player makes up his
    // mind.
    OnItemRelease();
    CloseOnceAgreed();
  }

  // Stops feeding on and on.
  void OnItemRelease() override {
    // Every way out of feeding on comes through here: closing, "Stop", a missing meal, the growth.
    // The flag has to be cleared before `ShowButtons`, which chooses the buttons by it.
    StopRoutine(kFeedingOn);
    feeds_on_ = false;
    ShowButtons();
  }
  void OnFreshHoney() {
    if (const auto row = CurrentPet()) Meal(*row).ShowOrigin();
  }
  void OnFed() override {
    // The show of the last meal gives way to the new one, so that two routines never move the bar
    // against each other.
    if (showing_) showing_->Stop();
    showing_ = StartRoutine(ShowFeeding());
  }

 private:
  // The end of a feeding asks anyway. Before, the answer would be the grown pet that the player has yet to
  // see.
  void AskForPet() {
    if (!State().feeding && !IsShowingFeeding()) PetCGMessage::CG_Show_Pet_Info(false);
  }
  // False before the first feeding, when there is no run yet.
  bool IsShowingFeeding() const { return showing_ && !showing_->Done(); }
  KXTask<> CloseOnceAgreed() {
    // Asks only when there are wishes to lose, and passes on how long they still last. Without an
    // end the panel closes at once.
    if (const auto end = growing_ ? std::nullopt : WishEnd()) {  // full wishes come true
      const auto asking = global::AskDaily(global::EMPTYPROMPTTYPE::PetTip, end->Left());
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    // Calls the base by name; the panel's own `CloseClick` would come back here and ask again.
    UIPanelCtrlBase::CloseClick();
  }
  static constexpr std::string_view kFeedingOn = "feeding on";
  static PetDataCenter::Pet& State() { return PetDataCenter::State(); }
  static Cost Meal(const PetTemplateVO& row) {
    // A row that earns a star is fed from the star columns; every other row takes the columns of
    // the advance.
    return row.upgradeType == kStarUp ? Cost(row.starUpType, row.starUpID, row.starUpNum)
                                      : Cost(row.advancedType, row.advancedId, row.advancedNum);
  }

  void InitData() {
    const auto row = CurrentPet();
    // While a feeding is being shown the new data waits, or the grown pet would appear before its
    // growth. Nothing is lost, since `ShowFeeding` asks for the data again when it ends.
    if (!row || IsShowingFeeding()) return;
    // Reads and clears the flag in one step: this redraw brings the grown pet, and from now on it
    // can be fed again.
    const bool has_grown = std::exchange(growing_, false);
    skinsDot->SetActive(std::ranges::any_of(Skins(), [](const auto& skin) { return CanUnlock(*skin); }));
    const bool grown = row->upgradeType == kFullyGrown;
    petName->SetText(TextOf(row->sacredNameID));
    rank->SetText(TextOf("Pet_Rank", row->sacredLv));
    powerValue->SetText(Format("{0:N0}", State().curPetPower));
    stage->Show(row->model, true, EmModelDisplayType::PetModelDisplayInfo);
    // A pet that works for its third star shows two lit ones.
    ShowStars(row->sacredStar - 1, StarsOfRank(*row));  // sacredStar is the one that the pet works for
    ShowAttributes(*attributes, *row);
    attrDes->SetText(TextOf(row->propertyTypeDescribeID));
    notFullLevelObj->SetActive(!grown);
    fullLevelObj->SetActive(grown);
    goal->SetText(TextOf(row->upgradeType == kAdvance ? "Pet_WillGrow" : "Pet_WillStar"));
    price->Show(Meal(*row));
    // After a growth the bar runs up from empty to what was left over; otherwise it is set
    // straight to the value.
    has_grown ? FillAnew() : ShowWishes(State().openWishValue);
    ShowButtons();

    const auto end = WishEnd();
    // Both calls run without an end too, so that a timer from earlier data is hidden and stops
    // counting.
    emptyWishTimer->SetShown(end.has_value());
    emptyWishTimer->SetCounting(end.has_value());
    if (!end) return;
    emptyWishTimer->ShowAs("PetPanel_tip02");
    // When the time runs out, the panel asks the server for the pet instead of emptying the bar
    // itself.
    emptyWishTimer->AskAtEnd(*end, {this, &PetPanel::OnWishesForgotten});
  }
  // None for a meal that keeps, or that the player lacks.
  static std::optional<Deadline> HoneyEnd() {
    const auto row = CurrentPet();
    const auto honey = row ? BagDataCenter::GetItemByID(Meal(*row).id) : nullptr;
    // The honey is whatever item the present row asks for, so the end may change when the pet
    // moves on to another row.
    return honey ? honey->GoodUntil() : std::nullopt;
  }
  static bool IsHoneyOld() {
    const auto end = HoneyEnd();
    return end && end->Passed();
  }
  // Fresh honey makes the old good again, so the way to it stands in place of what feeds the pet.
  void ShowButtons() {
    const auto end = HoneyEnd();
    const bool is_old = IsHoneyOld();
    // While feeding on, the button to stop is shown and the one for a single meal is visible but
    // disabled. Old honey hides the ways to feed and shows the way to fresh honey instead.
    autoObj->SetActive(!feeds_on_ && !is_old);
    cancelAutoObj->SetActive(feeds_on_);
    price->node().SetActive(!is_old);
    advanceBtn->node().SetActive(!is_old);
    advanceBtn->SetIsEnabled(!feeds_on_);
    freshHoney->SetActive(is_old);
    // The time runs only for honey that is still good; for a meal without an end, or one gone old,
    // the timer is hidden and stopped.
    honeyTimer->SetShown(end && !is_old);
    honeyTimer->SetCounting(end && !is_old);
    if (!end || is_old) return;
    honeyTimer->ShowAs("Pet_HoneyKeeps");
    honeyTimer->StartCountDown(*end);
  }
  void OnWishesForgotten() { PetCGMessage::CG_Show_Pet_Info(false); }

  void ShowStars(int32_t lit, int32_t total) {
    int32_t i = 0;
    // Stars beyond what the rank can earn are hidden: with a total of 5, the children from index 5
    // on go. Those that stay are then lit from the left count.
    for (Node* star : stars->Children()) star->SetActive(i++ < total);
    part::ShowStars(*stars, lit);
  }
  void ShowWishes(int32_t value) {
    const auto row = CurrentPet();
    // At least 1, so that neither a missing pet nor a zero in the table divides by zero below.
    const int32_t full = row ? std::max(1, row->thresholdValueOfBlessing) : 1;
    // The bar stops at full while the label shows the true number: 130 of 100 fills the bar to 1
    // and reads 130.
    const float part = std::min(1.0f, static_cast<float>(value) / static_cast<float>(full));
    wishSlider->SetValue(part);
    part::ShowCount(wishValueLabel, value, full);
    curWishTips->SetText(IsHoneyOld() ? TextOf("error_honey_old") : PetDataCenter::GetCurrentPetTips(part));
  }

  void Feed(bool blocks_touches) {
    const auto row = CurrentPet();
    // `growing_` without a running show means that the grown pet has not arrived, so it is asked
    // for again instead of being fed. `showing_` isn't null here, because `growing_` is set
    // nowhere but in `ShowFeeding`.
    if (growing_ && showing_->Done())
      return PetCGMessage::CG_Show_Pet_Info(true);  // the last answer was lost
    // One meal at a time: calls that come while the server has yet to answer, or while the pet
    // grows, do nothing. `FeedOn` depends on this, as it calls without looking at the state.
    if (!row || row->upgradeType == kFullyGrown || State().feeding || growing_) return;
    // Without a meal at hand, feeding on ends as well; otherwise the check would be repeated at
    // each interval.
    if (!Meal(*row).Check()) return OnItemRelease();
    // The callback may outlive the panel, so it holds a `Ref` and tests it before it stops the
    // feeding.
    PetCGMessage::CG_Pet_Up(blocks_touches,
                            PetDataCenter::State().feeding.Begin(0, [panel = Ref<PetPanel>(this)] {
                              if (panel) panel->OnItemRelease();
                            }));
  }

  Routine AskToFeedOn() {
    const auto asking = Ask(TextOf("PetAutoUpTip"));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    // Set before `ShowButtons`, which then offers the button to stop.
    feeds_on_ = true;
    ShowButtons();
    // Started under a name, by which `OnItemRelease` can stop it.
    StartRoutine(FeedOn(), kFeedingOn);
  }
  Routine FeedOn() {
    // The first try comes after 0.2 seconds, the next ones about three times a second. A try isn't
    // a meal: `Feed` drops those that come too early.
    constexpr double kBegin = 0.2, kGap = 0.333;
    co_await Seconds(kBegin);
    while (IsInReach(*this)) {
      Feed(false);  // "Stop" has to answer at any time
      co_await Seconds(kGap);
    }
    // Reached when the panel is no longer in reach; it puts the flag and the buttons back.
    OnItemRelease();
  }

  // The server's pet has grown already; this one follows when the player has seen it.
  Routine ShowFeeding() {
    // Taken before the first wait and kept to the end, so that the whole show speaks of the pet as
    // it was when fed.
    const auto row = CurrentPet();
    if (!row) co_return;
    const int32_t before = State().sliderStartWishValue, after = State().openWishValue;
    // With a threshold of 100, a meal from 80 to 120 makes the pet grow, and one to 99 doesn't.
    // From here on `Feed` sends no meals, until `InitData` clears the flag.
    growing_ = after >= row->thresholdValueOfBlessing;
    upEffect->Play();
    spark->Play(price->node().WorldPosition(), EndOfWishes(), {});
    // The bar waits for the spark to reach it.
    co_await Seconds(spark->duration);
    if (State().critNum > 0) {
      UIPopTipsManager::PopText(Join(State().critNum, TextOf("Pet_CritNum")));
      critEffect->Play();
    }
    Routine filling = Fill(before, after);
    co_await std::move(filling);
    if (growing_) {
      constexpr double kWord = 1.2;  // before the dialog comes, the word above has gone
      // Only a critical meal has put up a word to wait for.
      if (State().critNum > 0) co_await Seconds(kWord);
      Routine growth = ShowGrowth(*row);
      co_await std::move(growth);
    }
    // Comes last because `InitData` ignores data while this routine runs. If another meal is
    // already on its way, the end of its own show asks instead.
    if (!State().feeding) PetCGMessage::CG_Show_Pet_Info(false);
  }
  // With the wishes that the growth has left over.
  void FillAnew() {
    ShowWishes(0);
    StartRoutine(Fill(0, State().openWishValue));
  }
  Vec3 EndOfWishes() const {
    const auto bar = wishSlider->node().GetComponent<UIWidget>();
    // The point is reckoned from the middle of the bar: where `ReachAt` gives 0.75 on a bar 200
    // wide, it lies 50 to the right of the centre.
    return bar->node().ToWorld().Point(
        {(wishSlider->ReachAt(wishSlider->Value()) - 0.5f) * bar->Width(), 0, 0});
  }
  Routine Fill(int32_t from, int32_t to) {
    constexpr float kSeconds = 0.25f;
    Routine filling = Over(kSeconds, [=, this](float done) {
      // The fraction is cut off on the way: from 80 to 120, half done shows 100, and done at 1
      // lands on `to`.
      ShowWishes(from + static_cast<int32_t>(static_cast<float>(to - from) * done));
    });
    co_await std::move(filling);
  }
  Routine ShowGrowth(const PetTemplateVO& row) {
    // Ends feeding on before the dialog opens. The show itself goes on, as it is a routine apart
    // from the named one.
    OnItemRelease();
    advanceEffect->Play(0.5f, {});
    co_await Seconds(0.5);
    // Judged by the row that the pet had while feeding, which says what its full wishes bring.
    const auto gained =
        row.upgradeType == kAdvance ? PetUpSuccessType::PetAdvance : PetUpSuccessType::PetStarUp;
    // The rest waits until the player has closed the dialog, looking once a frame. If no dialog
    // comes, it goes on at once.
    const auto opening = OpenIn(uimgr(), panels::PetUpSuccessPanel, gained);
    const Ref<UIPanelCtrlBase> success = co_await opening;
    while (success && success->isUIActive()) co_await NextFrame();

    stage->PlayLevelUpEffect();
    ShowWishes(0);  // they have come true
    spark->Play(stage->node().WorldPosition(), EndOfWishes(), {});
    co_await Seconds(spark->duration);
    // The star that the old row worked for is the one just earned.
    const int32_t star = row.sacredStar;
    // A row that ends its rank lies one above the rank's stars: 6 against 5, so there is no star
    // to light. A star-up row with 3 goes on and lights the third.
    if (star > StarsOfRank(row)) co_return;
    ShowStars(star, StarsOfRank(row));
    // Stars are counted from 1 and children from 0, so the third star is the child at 2. The
    // layout needs at least as many children as a rank has stars.
    Node& lit = *stars->Children()[static_cast<size_t>(star - 1)];
    // The star starts at eight times its size and settles in 0.15 seconds; the wait below leaves
    // time for that and a short look.
    lit.SetScale(8);
    TweenScale::Start(lit, 0.15f, {1, 1, 1});
    co_await Seconds(0.3);
  }

  Field<Node> skinsDot{"skinsDot"};
  Field<UILabel> petName{"petName"};
  Field<UILabel> rank{"rank"};
  Field<UILabel> powerValue{"powerValue"};
  Field<DisplayModelManager> stage{"stage"};
  Field<Node> stars{"stars"};
  Field<Node> attributes{"attributes"};
  Field<UILabel> attrDes{"attrDes"};
  Field<Node> notFullLevelObj{"notFullLevelObj"};
  Field<Node> fullLevelObj{"fullLevelObj"};
  Field<UILabel> goal{"goal"};
  Field<PriceCtrl> price{"meal"};
  Field<UIProgressBar> wishSlider{"wishSlider"};
  Field<UILabel> wishValueLabel{"wishValueLabel"};
  Field<UILabel> curWishTips{"curWishTips"};
  Field<UICountDownTimer> emptyWishTimer{"emptyWishTimer"};
  Field<UICountDownTimer> honeyTimer{"honeyTimer"};
  Field<Node> autoObj{"autoObj"};
  Field<Node> cancelAutoObj{"cancelAutoObj"};
  Field<UIButton3> advanceBtn{"advanceBtn"};
  Field<Node> freshHoney{"freshHoney"};
  Field<UIParticleEffect> upEffect{"upEffect"};
  Field<MoveToTargetAnimation> spark{"spark"};
  Field<UIParticleEffect> advanceEffect{"advanceEffect"};
  Field<UIParticleEffect> critEffect{"critEffect"};
  // Kept so that a new feeding can stop the show and other methods can tell whether it is over.
  Shared<RoutineRun> showing_;  // the last feeding
  bool growing_ = false;        // until the grown pet is here
  bool feeds_on_ = false;       // until the bar is full
};

// Compares the pet before and after its growth.
class PetUpSuccessPanel : public PanelOf<panels::PetUpSuccessPanel> {
 public:
  void OnOpen(PetUpSuccessType gained) override {
    const auto before = CurrentPet();
    // Counts on the table listing the stages of growth with consecutive IDs. The current pet is
    // still the old one here, since `ShowFeeding` asks for the new data only after this dialog has
    // closed.
    const auto after = before ? PetTemplateVODataCenter::GetTemplateVO(before->ID + 1, false) : nullptr;
    if (!after) return;
    const auto& pet = PetDataCenter::State();
    const bool star = gained == PetUpSuccessType::PetStarUp;
    fromPortrait->SetInfo({.imageID = before->headIcon, .grade = before->grade});
    toPortrait->SetInfo({.imageID = after->headIcon, .grade = after->grade});
    // `sacredStar` is the star being worked for, so one less has been earned: 3 is shown as 2,
    // before and after alike.
    fromRank->SetText(TextOf("Pet_RankAndStars", before->sacredLv, before->sacredStar - 1));
    toRank->SetText(TextOf("Pet_RankAndStars", after->sacredLv, after->sacredStar - 1));
    newName->SetText(TextOf(after->sacredNameID));
    StartRoutine(CountUp(before, after));
    // A pet that is now fully grown gets its own text; otherwise the text names the present wish
    // value.
    successDes->SetText(
        after->upgradeType == kFullyGrown
            ? TextOf("Pet_FullyGrown")
            : TextOf(star ? "pet_StarUp_AddWishValue" : "Pet_AdvanUp_AddWishValue", pet.curWishValue));
  }

 private:
  // Once the dialog has unfolded.
  Routine CountUp(Ptr<const PetTemplateVO> before, Ptr<const PetTemplateVO> after) {
    constexpr float kUnfolding = 0.25f, kCounting = 0.6f;
    // Both powers are read once at the start, so that data arriving during the count can't shift
    // its ends.
    const int64_t power_before = PetDataCenter::State().curPetPower,
                  power_after = PetDataCenter::State().powerAfter;
    const auto show = [=, this](float progress) {
      // The first 0.25 of the 0.85 seconds count nothing. Halfway, 0.425 seconds have passed and
      // 0.175 of them count, which is about 0.29 of the way.
      const float counted = std::max(0.0f, progress * (kUnfolding + kCounting) - kUnfolding);
      // The end is set to exactly 1, so that rounding can't leave the numbers short of their final
      // values.
      const float part = progress < 1 ? counted / kCounting : 1;
      power->Show(TextOf("Pet_Power"), Format("{0:N0}", power_before),
                  Format("{0:N0}", CountedTo(part, power_before, power_after)), AttributeLine::kPowerImage);
      ShowAttributes(*attributes, *before, after, part);
    };
    Routine counting = Over(kUnfolding + kCounting, show);
    co_await std::move(counting);
  }

  Field<UIIconCtrl> fromPortrait{"fromPortrait"};
  Field<UIIconCtrl> toPortrait{"toPortrait"};
  Field<UILabel> fromRank{"fromRank"};
  Field<UILabel> toRank{"toRank"};
  Field<UILabel> newName{"newName"};
  Field<AttributeLine> power{"power"};
  Field<Node> attributes{"attributes"};
  Field<UILabel> successDes{"successDes"};
};

const PanelClass<PetPanel, &PetPanel::OnAdvanceClick, &PetPanel::OnItemPress, &PetPanel::OnItemRelease,
                 &PetPanel::OnFreshHoney, &PetPanel::OnUnreal>
    kPetPanel(panels::PetPanel);
const PanelClass<PetUpSuccessPanel> kSuccessPanel(panels::PetUpSuccessPanel);
// Feeds the sample's pet directly, without the checks in `PetPanel::Feed`, so that the dialog
// opens on the state after two meals.
void FeedTwice() {
  PetCGMessage::CG_Pet_Up(true);
  PetCGMessage::CG_Pet_Up(true);
}
const PanelSample kPetSample(panels::PetPanel, {.player = "veteran"});
const PanelSample kSuccessSample(panels::PetUpSuccessPanel,
                                 {.player = "veteran", .before = FeedTwice, .args = [] {
                                    return Args{PetUpSuccessType::PetAdvance};
                                  }});

}  // namespace
}  // namespace game::pets
