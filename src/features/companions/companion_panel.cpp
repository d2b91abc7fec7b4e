/*
 * Shows one companion at a time and sends the visits and gifts that raise his favour. A visit
 * throws the dice, which open one of two activity panels. When it ends, OnVisited sends the
 * interaction, or just lets him talk if the visit doesn't count. A single gift is sent straight
 * away, while none or several lead to the buying or the giving panel. Incoming data redraws the
 * screen, and the answers to visits and gifts also start a talk or thanks, during which Redraw
 * leaves the shown favour to them.
 */
#include "data/bag/bag_data_center.h"
#include "data/items/after_rewards.h"
#include "data/items/item_info.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "data/under_way.h"
#include "data_types/Harem_Award.h"
#include "data_types/Harem_Interact.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/Show_Harem_Info.h"
#include "engine/format.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "enums/items.h"
#include "features/companions/companion_rules.h"
#include "features/global/public/daily_prompt.h"
#include "features/happy_go/public/dice.h"
#include "framework/anim/number_effect.h"
#include "framework/anim/part_motions.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HaremBatchUsePanel.h"
#include "panels/HaremQuickBuyPanel.h"
#include "panels/HaremSinglePanel.h"
#include "panels/HaremSleepActivityPanel.h"
#include "panels/UIHaremGameTouchPanel.h"
#include "shell/audio_manager.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "tables/rules/harem.h"
#include "widgets/buttons/pager.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/stage/hero_theatre.h"

namespace game::companions {
namespace {

// A skill of a companion, which is as strong as he likes the player.
struct SkillLine {
  Skill skill;
  // SkillText multiplies the skill's parameter by this and divides by 10, so 10 stands for the
  // full value.
  int32_t tenths = 0;  // of the highest favour
  bool IsOpen() const { return RoleDataCenter::GetLevel() >= skill.unlockLevel; }
};

// A skill that is in effect, in one line.
class SingleOwnSkill : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto line = Data<SkillLine>();
    title->SetText(TextOf(line->skill.skillName));
    content->SetText(SkillText(line->skill, line->tenths));
  }

 private:
  Field<UILabel> title{"skillTitle"};
  Field<UILabel> content{"skillValue"};
};

// A skill in the list of all, with the level that it needs.
class SingleCommondSkill : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto line = Data<SkillLine>();
    img->SetImage(line->skill.skillPicture);
    title->SetText(TextOf(line->skill.skillName));
    // The player's level goes along because a locked skill shows its full value instead of the
    // present one.
    content->SetText(PromiseText(line->skill, line->tenths, RoleDataCenter::GetLevel()));
    openContent->SetText(TextOf("HaremSkillUnlockLevel", line->skill.unlockLevel));
    openContent->SetColor(line->IsOpen() ? palette::kQuiet : palette::kLack);
    lock->SetActive(!line->IsOpen());
  }

 private:
  Field<UIImageCtrl> img{"skillIcon"};
  Field<UILabel> title{"skillTitle"};
  Field<UILabel> content{"skillValue"};
  Field<UILabel> openContent{"opensAt"};
  Field<Node> lock{"lock"};
};

// A companion at home. Visits and gifts raise his favour, and that his skills.
class UIHaremSinglePanel : public PanelOf<panels::HaremSinglePanel>, public CompanionVisit {
 public:
  void OnOpen(int32_t companion) override {
    companion_ = companion;
    // With nothing shown yet, the first Redraw welcomes the companion, even if the panel was last
    // left on the same one.
    shown_ = 0;
    wants_to_give_ = false;
    dialog->node().SetActive(false);
    // The place counts within the list that Redraw gave to the pager, so both must take it from
    // Owned(). As companion_ then differs from shown_, Redraw welcomes the new one.
    pager->onTurn = [this](int place) {
      companion_ = Owned()[static_cast<size_t>(place)];
      Redraw();
    };
    // EndVisit and OfferBought reach this panel through the slot. Without it OnVisited and
    // OnGiftsBought would not be called here.
    Keep(ScreenSlot<CompanionVisit>::Fill(*this));
    Watch({EmDataType::Show_Harem_Info, EmDataType::Harem_Interact, EmDataType::Harem_Award,
           EmDataType::ITEM_IN_SLOT},
          &UIHaremSinglePanel::Redraw);
    Listen(EmDataType::Harem_Interact, &UIHaremSinglePanel::Talk);
    Listen(EmDataType::Harem_Award, &UIHaremSinglePanel::Thank);
  }
  // The dice may have been left rolling.
  void OnResume() override { dicePlace->SetActive(false); }

  KXTask<> OnVisitClick() {
    // Neither a full favour nor a lack of visits forbids the visit. The first only brings a
    // notice, the second needs the player's consent. OnVisited checks both again and sends nothing
    // in these cases.
    if (GiftsWanted(companion_) < 1) {
      Toast("Companions_Full", NameOf(companion_));
    } else if (VisitsLeft() < 1) {
      const auto asking =
          global::AskDaily(global::EMPTYPROMPTTYPE::CompanionVisit, TextOf("Companions_NoVisits"));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    ThrowDice();
  }
  void OnGiftClick() {
    // While a single gift sent from here is under way, further clicks are dropped, so that one
    // gift isn't sent twice.
    if (giving_) return;
    if (GiftsWanted(companion_) < 1) return Toast("Companions_Full", NameOf(companion_));
    const int64_t owned = BagDataCenter::GetItemNumLongByID(Rules().giftId);
    // Remembers the wish while the player buys, so that Redraw can offer the gifts once they are
    // in the bag. A click with gifts at hand clears it.
    wants_to_give_ = owned < 1;
    if (owned < 1) return Open(panels::HaremQuickBuyPanel, Rules().giftId, companion_);
    if (owned > 1) return OpenGifts();
    // With just one gift there is no number to choose, so the giving panel is left out.
    HaremCGMessage::CG_Harem_Award(companion_, 1, true, giving_.Begin());
  }
  void OnVisited() override {
    // A visit that doesn't count makes him talk at once. For one that does, the talk waits for the
    // Harem_Interact data.
    if (VisitsThatCount() < 1) return Talk();
    HaremCGMessage::CG_Harem_Interact(companion_);
  }
  void OnGiftsBought() override { OpenGifts(); }
  void OnDialogClick() {
    dialog->Show(false);
    // The heart flies only now because Redraw held the new favour back while the dialog was open.
    thanks_ = StartRoutine(ShowLiking(), "thanks");
  }

 private:
  static std::vector<int32_t> Owned() {
    std::vector<int32_t> heroes;
    for (const auto& companion : Companions()) {
      if (companion->isUnlock) heroes.push_back(companion->haremdata->heroID);
    }
    return heroes;
  }

  // Whoever can't like the player better takes none of the day's visits from the others.
  int32_t VisitsThatCount() const { return GiftsWanted(companion_) < 1 ? 0 : VisitsLeft(); }

  void Redraw() {
    const auto companion = CompanionOf(companion_);
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(companion_, true);
    // Without a row or a hero the screen stays as it was, and shown_ isn't touched, so the welcome
    // is still to come.
    if (!companion || !hero) return;
    const HaremTemplateVO& row = *companion->haremdata;
    const std::vector<int32_t> owned = Owned();
    pager->Show({owned.begin(), owned.end()}, companion_);
    theatre->Show(*hero, EmModelDisplayType::haremDisplayInfo);
    home->SetText(TextOf(row.palaceName));
    // The exchange notes the companion as shown while it compares, so he is welcomed once and
    // later redraws only refresh the numbers.
    if (std::exchange(shown_, companion_) != companion_) {
      Welcome();
    } else if (!dialog->IsOpen() && (!thanks_ || thanks_->Done())) {
      // Left out while he talks or gives thanks. Those routines compare the label with the new
      // favour, and a change here would get ahead of them.
      ShowFavour(*companion);
    }
    const int32_t visits_left = VisitsThatCount();
    part::ShowText(visits, {visits_left > 0 ? TextOf("Companions_VisitsLeft", visits_left) : ""});
    const int64_t gifts = BagDataCenter::GetItemNumLongByID(Rules().giftId);
    part::ShowText(giftsOwned, {gifts > 0 ? TextOf("Bag_Owned", gifts) : ""});
    ShowSkills(row, FavorTenths(row, companion->fitNum));
    // The wish is looked at only when there are gifts, so it outlives redraws that come before the
    // purchase arrives. The exchange clears it, so the panel opens once.
    if (gifts > 0 && std::exchange(wants_to_give_, false))
      CallLater(&UIHaremSinglePanel::OfferBought,
                0.1f);  // the notice of what was bought comes with the gifts
  }

  void OfferBought() {
    // The callback holds no pointer to this panel but looks in the slot when it runs.
    AfterRewards([] { ScreenSlot<CompanionVisit>::Call(&CompanionVisit::OnGiftsBought); });
  }
  void OpenGifts() {
    Open(panels::HaremBatchUsePanel, BagDataCenter::GetItemByID(Rules().giftId), companion_);
  }

  void Welcome() {
    // TakeGift reads companion_ after its wait, so thanks still running for the companion before
    // would go on with the new one.
    StopRoutine("thanks");
    pleased->Stop();
    theatre->stage->showModelCtrl->AddButterflyInMode(*butterfly);
    Cheer();
    // Redraw, the one caller, has already found this companion, so the result isn't null.
    ShowFavour(*CompanionOf(companion_));
    // Shows the number at once instead of counting on from that of the companion before.
    favour->SetNumEnd();
  }
  void Cheer() {
    static constexpr ModelAnimation kCheer[] = {{"ChuSheng01", 0, true}, {"DaiJi01", 4}};
    theatre->stage->showModelCtrl->SetAnimaArray(kCheer);
  }

  // The number counts on by itself. The bar goes by the hundred, as the skills do.
  void ShowFavour(const SingleHaremData& companion) {
    constexpr int32_t kStep = 100;
    const int32_t steps = companion.fitNum / kStep, most = companion.haremdata->upperLimit;
    // A favour of 250 is 2 full steps, so the bar stands at 200 while the label counts to 250.
    favourBar->SetValue(Ratio(steps * kStep, most));
    favour->lastStr = Format("/{0:N0}", most);
    favour->SetNumValue(companion.fitNum);
    constexpr int32_t kPercentPerStep = 10;
    // At 250 the text names 20 percent now and 30 percent from 300 on.
    const int32_t percent = steps * kPercentPerStep, next = (steps + 1) * kStep;
    // When the next step lies beyond the limit, there is nothing to grow to: with 1000 of 1000 it
    // would be 1100, and only the share is shown.
    share->SetText(next > most ? TextOf("Companions_Share", percent)
                               : TextOf("Companions_ShareGrows", percent, next, percent + kPercentPerStep));
  }

  void ShowSkills(const HaremTemplateVO& row, int32_t tenths) {
    std::vector<SkillLine> all;
    for (const Skill& skill : row.skills()) all.push_back({skill, tenths});
    // Both grids get the same lines at the same tenths. This one leaves out those that the
    // player's level doesn't open yet.
    ownSkills->SetInfoList(Where(all, [](const SkillLine& line) { return line.IsOpen(); }), ownSkill);
    allSkills->SetInfoList(all, anySkill);
  }

  void ThrowDice() { StartRoutine(Roll(), "dice"); }
  // Odd numbers find him asleep, with even ones he blows bubbles.
  Routine Roll() {
    const int32_t thrown = world().Chance().Int(1, happy_go::DiceCtrl::kSides + 1);
    dicePlace->SetActive(true);
    dice->Roll(thrown);
    // The thrown number stays in view for a second after the roll, and the dice are hidden before
    // either panel opens.
    co_await Seconds(happy_go::DiceCtrl::kSeconds + 1);
    dicePlace->SetActive(false);
    if (thrown % 2 == 1) {
      Open(panels::HaremSleepActivityPanel, companion_);
    } else {
      Open(panels::UIHaremGameTouchPanel, companion_);
    }
  }

  void Talk() {
    constexpr int32_t kSayings = 4;
    dialog->Show(true);
    words->SetText(TextOf(Join("Companions_Talk", world().Chance().Int(1, kSayings + 1))));
  }
  void Thank() { thanks_ = StartRoutine(TakeGift(), "thanks"); }

  Routine TakeGift() {
    flyingGift->moveObject->GetComponent<UIImageCtrl>()->SetImage(
        AppearanceOf(EItemType::NormalItem, Rules().giftId).iconID);
    flyingGift->Play(giftButton->WorldPosition(), theatre->node().WorldPosition(), {});
    co_await Seconds(flyingGift->duration);
    constexpr int32_t kPleasedSound = 300035;
    AudioMgr::PlaySound(kPleasedSound);
    pleased->Play();
    Cheer();
    // Looked up after the flight, so that it has the latest favour.
    const auto companion = CompanionOf(companion_);
    // What the label shows counts as the old favour: 120 there and 150 now give a notice of 30.
    // This must come before ShowFavour, which gives the label its new value.
    const int32_t gained = companion->fitNum - static_cast<int32_t>(favour->numValue());
    if (gained > 0) Toast("HaremGetRewardFitNumTips", gained);
    ShowFavour(*companion);
  }
  Routine ShowLiking() {
    const auto companion = CompanionOf(companion_);
    // No heart flies if the label has already reached the favour, as after a talk that brought
    // nothing.
    if (companion->fitNum <= favour->numValue()) co_return;
    flyingHeart->Play(theatre->node().WorldPosition(), favour->node().WorldPosition(), {});
    co_await Seconds(flyingHeart->duration);
    Cheer();
    ShowFavour(*companion);
  }

  Field<Pager> pager{"pager"};
  Field<HeroTheatre> theatre{"theatre"};
  Field<UILabel> home{"home"};
  Field<UIProgressBar> favourBar{"favourBar"};
  Field<NumberEffect> favour{"favour"};
  Field<UILabel> share{"share"};
  Field<UILabel> visits{"visits"};
  Field<UILabel> giftsOwned{"giftsOwned"};
  Field<UISuperGrid> ownSkills{"ownSkills"};
  Field<SingleOwnSkill> ownSkill{"ownSkill"};
  Field<UISuperGrid> allSkills{"allSkills"};
  Field<SingleCommondSkill> anySkill{"anySkill"};
  Field<Node> dicePlace{"dicePlace"};
  Field<happy_go::DiceCtrl> dice{"dice"};
  Field<InnerDialog> dialog{"dialog"};
  Field<UILabel> words{"words"};
  Field<UIParticleEffect> pleased{"pleased"};
  Field<Node> butterfly{"butterfly"};
  Field<Node> giftButton{"gift"};
  Field<MoveToTargetAnimation> flyingGift{"flyingGift"};
  Field<MoveToTargetAnimation> flyingHeart{"flyingHeart"};
  int32_t companion_ = 0, shown_ = 0;
  bool wants_to_give_ = false;  // and buys something for it
  // The latest run of TakeGift or ShowLiking, null before the first. Redraw asks it whether the
  // favour may be refreshed.
  Shared<RoutineRun> thanks_;
  UnderWay giving_;
};

const ComponentClass<SingleOwnSkill> kOwnSkillClass;
const ComponentClass<SingleCommondSkill> kAnySkillClass;
const PanelClass<UIHaremSinglePanel, &UIHaremSinglePanel::OnVisitClick, &UIHaremSinglePanel::OnGiftClick,
                 &UIHaremSinglePanel::OnDialogClick>
    kCompanionPanel(panels::HaremSinglePanel);
const PanelSample kCompanionSample(panels::HaremSinglePanel, {.player = "reveller", .args = FirstCompanion});

}  // namespace
}  // namespace game::companions
