/*
 * Reveals the prizes of a draw one by one. OnOpen copies the results out of the data center, hands
 * each to an item shrunk to nothing and starts Reveal, which lets them pop up in the order of the
 * list, with an entrance before a hero worth showing. A tap during the reveal stops it and shows
 * the rest at once. From then on okBtn is active, and CloseClick closes the panel. The sample at
 * the end fills the same shared list, so that the panel has something to show without a draw.
 */
#include <algorithm>

#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/recruit/horoscope_data_center.h"
#include "data/recruit/recruit_data_center.h"
#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "enums/items.h"
#include "features/recruit/public/draws.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HoroscopeRewardPanel.h"
#include "protocol/recruit.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/heroes/hero_show.h"
#include "widgets/items/award_ctrl.h"

namespace game::wish_draws {
namespace {

using Draws = std::vector<Shared<VowDrawAwardInfo>>;

bool IsMainPrize(const VowDrawAwardInfo& draw) {
  return draw.pos == HoroscopeDataCenter::HERO_POSITION || draw.pos == HoroscopeDataCenter::ARTIFACT_POSITION;
}

// Fills a RecruitHeroInfo just to put the question to the recruit screen's own test, so that both
// agree on which heroes get an entrance. Despite its name, isFragment takes a kind here and not a
// yes or no.
bool IsNewHero(const VowDrawAwardInfo& draw) {
  RecruitHeroInfo hero;
  hero.isFragment = static_cast<int32_t>(EmRecruitItem::Hero);
  hero.heroId = draw.heroId;
  hero.isNew = draw.isNew;
  return EItemType{draw.addRewardData->rewardKind} == EItemType::Hero &&
         UIRecruitResultShowHeroCtrl::IsWorthShowing(hero);
}

// One prize, which pops up when its turn comes.
class UIHoroscopeAwardItem : public Component {
 public:
  void Show(const Shared<VowDrawAwardInfo>& draw) {
    draw_ = draw;
    // Hidden by scale and not by switching the node off, so that Reveal can let it grow.
    node().SetScale(0);
    back->Stop();
    award->SetRewardData(draw->addRewardData, {.isshowitemname = true});
  }
  void Celebrate() {
    constexpr int32_t kLastPlace = 8;  // of the board, where the gems are
    node().SetScale(1);
    if (IsMainPrize(*draw_)) award->PlayImportantEffect();
    // The last place gets the back effect even though it is no main prize.
    if (IsMainPrize(*draw_) || draw_->pos == kLastPlace) back->Play();
  }

 private:
  Field<AwardCtrl> award{"award"};
  Field<UIParticleEffect> back{"back"};
  Shared<VowDrawAwardInfo> draw_;
};

// What was drawn, one after the other; new heroes make an entrance.
class UIHoroscopeRewardPanel : public PanelOf<panels::HoroscopeRewardPanel>, public PointerTarget {
 public:
  UIHoroscopeRewardPanel() { isFullscreen = true; }

  void OnOpen() override {
    // The vector is copied, so the indices used by Reveal hold even if the shared list changes
    // meanwhile. The entries themselves stay shared.
    draws_ = HoroscopeDataCenter::State().lottoRewardList;
    okBtn->SetActive(false);
    showHeroCtrl->Hide();
    prizes->SetScale(draws_.size() == 1 ? kSingleScale : 1);
    // Items without a draw are switched off: a single draw leaves only items[0] on. Draws beyond
    // the number of items are not shown.
    for (size_t i = 0; i < items.size(); ++i) {
      items[i]->node().SetActive(i < draws_.size());
      if (i < draws_.size()) items[i]->Show(draws_[i]);
    }
    // Ends a reveal left over from an earlier opening, since two of them would scale the same
    // items.
    StopRoutines();
    reveal_ = StartRoutine(Reveal());
  }
  // Does nothing once okBtn is active, so a stray tap can cut the reveal short but not close the
  // panel.
  void OnClick() override {
    if (!okBtn->IsActive()) CloseClick();
  }
  // Nobody leaves before seeing all that was drawn.
  void CloseClick() override {
    if (okBtn->IsActive()) return ClosePanel();
    // The routine has to stop before ShowAll, or it would go on shrinking and growing items that
    // are already shown in full.
    if (reveal_) reveal_->Stop();
    ShowAll();
  }
  void OnClose() override {
    showHeroCtrl->Hide();
    recruit::ShowNewHouseGifts();
  }

 private:
  static constexpr float kSingleScale = 1.5f, kGrowing = 0.2f, kPause = 0.1f;
  static constexpr double kEntrance = 4;  // seconds, unless a tap ends it or sharing the hero prolongs it

  Routine Reveal() {
    for (size_t i = 0; i < std::min(items.size(), draws_.size()); ++i) {
      if (IsNewHero(*draws_[i])) {
        // Set before Show, so that an end reported while Show still runs is not overwritten.
        is_presenting_ = true;
        showHeroCtrl->Show(draws_[i]->heroId, {this, &UIHoroscopeRewardPanel::EndEntrance});
        const double end = world().Clock().time + kEntrance;
        // EndEntrance ends the wait at once. Otherwise an entrance begun at 20 s on the world
        // clock lasts until 24 s, or longer for as long as the hero is being shared.
        while (is_presenting_ && (showHeroCtrl->IsShared() || world().Clock().time < end))
          co_await NextFrame();
        showHeroCtrl->Hide();
      }
      Routine growing = Over(kGrowing, [=, this](float done) { items[i]->node().SetScale(done); });
      // Growing takes 0.2 seconds and the pause after it 0.1, so ten prizes without an entrance
      // take about 3 seconds.
      co_await std::move(growing);
      items[i]->Celebrate();
      co_await RealSeconds(kPause);
    }
    ShowAll();
  }
  void EndEntrance() { is_presenting_ = false; }
  // Ends both a full reveal and one cut short, so it also hides an entrance that may be under way.
  // Prizes that were skipped appear without the effects of Celebrate.
  void ShowAll() {
    showHeroCtrl->Hide();
    for (const auto& item : items) item->node().SetScale(1);
    okBtn->SetActive(true);
  }

  Field<Node> prizes{"prizes"};
  Field<std::vector<Ref<UIHoroscopeAwardItem>>> items{"items"};
  Field<UIRecruitResultShowHeroCtrl> showHeroCtrl{"showHeroCtrl"};
  Field<Node> okBtn{"okBtn"};
  Draws draws_;
  Shared<RoutineRun> reveal_;
  bool is_presenting_ = false;
};

const ComponentClass<UIHoroscopeAwardItem> kItemClass;
const PanelClass<UIHoroscopeRewardPanel> kResultPanel(panels::HoroscopeRewardPanel);
// A hero whom the player has, and tickets: the entrance of a new one would lie over the prizes.
const PanelSample kResultSample(panels::HoroscopeRewardPanel,
                                {.player = "reveller", .before = [] {
                                   constexpr int32_t kHero = 10015, kTicket = 201;
                                   Draws& draws = HoroscopeDataCenter::State().lottoRewardList;
                                   // The list is shared state, so results from before would
                                   // otherwise stay in front of the sample's.
                                   draws.clear();
                                   for (int32_t pos = 1; pos <= 10; ++pos) {
                                     VowDrawAwardInfo& draw =
                                         *draws.emplace_back(MakeShared<VowDrawAwardInfo>());
                                     // Position 1 holds the hero, the others as many tickets as
                                     // their position says: position 4 gives 4.
                                     draw.pos = pos;
                                     draw.heroId = pos == 1 ? kHero : 0;
                                     draw.addRewardData =
                                         pos == 1 ? MakeRewardData({EItemType::Hero, kHero, 1})
                                                  : MakeRewardData({EItemType::NormalItem, kTicket, pos});
                                   }
                                 }});

}  // namespace
}  // namespace game::wish_draws
