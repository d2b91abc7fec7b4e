/*
 * Presents the result of a draw and offers to draw again. The panel passes the entries to a
 * component that shows notable heroes and opens eggs one at a time; each of these calls back into
 * the same loop until the entries run out, then the cards appear and the panel is told. Only then
 * does the panel release the other rewards and show its buttons, whose prices and actions come
 * from the shared recruit state. A draw can also be made from elsewhere by item alone, and then
 * the panel only shows it.
 */
#include <algorithm>
#include <memory>
#include <optional>
#include <span>

#include "data/activities/operator_gifts.h"
#include "data/companions/harem_data_center.h"
#include "data/items/after_rewards.h"
#include "data/lists.h"
#include "data/recruit/recruit_data_center.h"
#include "data/role/hero_room.h"
#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "features/recruit/egg_panels.h"
#include "features/recruit/public/draws.h"
#include "features/recruit/recruit_rules.h"
#include "features/recruit/result_cards.h"
#include "framework/panels/open_in.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/RecruitResultPanel.h"
#include "protocol/send.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/rows/recruit.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/heroes/hero_show.h"
#include "widgets/items/price.h"
#include "widgets/money/money_bar.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::recruit {
namespace {

bool IsEgg(const RecruitHeroInfo& entry) { return EmRecruitItem{entry.isFragment} == EmRecruitItem::Egg; }

// Presents the new heroes of a draw and opens its eggs one by one, then shows all its entries as cards.
class UIRecruitResultShowItemCtrl : public Component {
 public:
  void ShowAItem(const std::vector<Shared<RecruitHeroInfo>>& infoList, Callback<> endCallback) {
    // A copy of the list, so Hide can clear it without emptying the draw itself.
    itemDataList_ = infoList;
    // While this is set, a show is in progress or its cards are up; Hide empties it.
    playEndCallback_ = std::move(endCallback);
    curItemIndex_ = 0;
    cards->SetActive(false);
    showHeroCtrl->Hide();
    // Entering the loop as if a hero had just finished starts it at entry 0. An empty list goes
    // straight to the cards.
    OnAHeroShowFinished();
  }
  void Hide() {
    showHeroCtrl->Hide();
    itemDataList_.clear();
    // A hero or egg may still report back after this. The loop then finds no entries, and the
    // missing callback stops OnAllHeroShowFinished from bringing up the cards.
    playEndCallback_ = {};
  }

  // False if the cards are there already.
  bool SkipToCards() {
    if (!playEndCallback_ || cards->IsActive()) return false;
    SkipHeroes();
    return true;
  }

  // Each call shows at most one entry and returns; the shown entry calls it again when it is done.
  void OnAHeroShowFinished() {
    while (curItemIndex_ < itemDataList_.size()) {
      // The index moves on before anything is shown, so the next call continues with the following
      // entry instead of repeating this one.
      const auto entry = itemDataList_[curItemIndex_++];
      const Callback<> next{this, &UIRecruitResultShowItemCtrl::OnAHeroShowFinished};
      if (IsEgg(*entry)) {
        showHeroCtrl->Hide();
        return OpenEgg(entry, node(), next);
      }
      // Entries not worth a show of their own are passed over here but still get a card at the
      // end.
      if (!UIRecruitResultShowHeroCtrl::IsWorthShowing(*entry)) continue;
      // Since the index has moved on, this holds only what follows the current entry. If nothing
      // there is worth showing, an empty callback is passed, as there would be nothing to skip.
      const auto rest = std::span(itemDataList_).subspan(curItemIndex_);
      const bool more = std::ranges::any_of(
          rest, [](const auto& other) { return UIRecruitResultShowHeroCtrl::IsWorthShowing(*other); });
      return showHeroCtrl->Show(
          entry, next, more ? Callback<>(this, &UIRecruitResultShowItemCtrl::SkipHeroes) : Callback<>());
    }
    OnAllHeroShowFinished();
  }

 private:
  // But no egg, since what is in it would stay unseen.
  void SkipHeroes() {
    while (curItemIndex_ < itemDataList_.size() && !IsEgg(*itemDataList_[curItemIndex_])) ++curItemIndex_;
    // The index now stands on the next egg, which the loop opens, or at the end, which brings the
    // cards. Of hero, egg, hero, a skip during the first hero leads to the egg, and the last hero
    // is still shown.
    OnAHeroShowFinished();
  }
  void OnAllHeroShowFinished() {
    // Empty after Hide, when a late report must not show the cards again.
    if (!playEndCallback_) return;
    showHeroCtrl->Hide();
    cards->SetActive(true);
    size_t index = 0;
    // Inactive cards are included, because a shorter draw before this one may have hidden some of
    // them.
    for (auto* card : cards->GetComponentsInChildren<UIRecruitPreviewLargeItem>(Inactive::Include)) {
      // The index grows only when a card is filled: with 3 entries, cards 0 to 2 are shown and all
      // later ones hidden.
      card->SetShown(index < itemDataList_.size());
      if (index == itemDataList_.size()) continue;
      card->SetData(itemDataList_[index++]);
      // Only the first child shrinks from 1.2 to its normal size, so the card's own scale is left
      // alone. Every card needs at least one child.
      Node& face = *card->node().Children().front();
      face.SetScale(1.2f);
      TweenScale::Start(face, 0.7f, {1, 1, 1}).easing = Easing::EaseOut;
    }
    // Within their layer, or their names would be painted small and enlarged.
    for (Node* part : cards->Children()) part->SetScale(itemDataList_.size() == 1 ? kSingleCardScale : 1);
    AudioMgr::PlaySound(AudioMgr::AUDIOID_TURNCARD);
    // Called last, when the cards are active, so that a further close click is no longer taken as
    // a skip.
    playEndCallback_();
  }

  static constexpr float kSingleCardScale = 1.6f;
  Field<UIRecruitResultShowHeroCtrl> showHeroCtrl{"showHeroCtrl"};
  Field<Node> cards{"cards"};
  std::vector<Shared<RecruitHeroInfo>> itemDataList_;
  size_t curItemIndex_ = 0;
  Callback<> playEndCallback_;
};

// What a draw brought, with buttons that draw again.
class UIRecruitResultPanel : public PanelOf<panels::RecruitResultPanel> {
 public:
  UIRecruitResultPanel() { isFullscreen = true; }

  void OnOpen(Shared<GC_Hero_Recruit_Msg> draw, bool onlyShows) override {
    // Starts holding back the other rewards before anything is shown.
    held_.emplace();
    isOpenForRecruit_ = !onlyShows;
    was_batch_ = draw->recruitHeroList->size() > 1;
    for (const auto& entry : *draw->recruitHeroList) {
      // Heroes are reported up front, whether or not their show is skipped later. Fragments and
      // eggs are left out.
      if (RecruitDataCenter::IsHero(entry->isFragment)) HaremDataCenter::OnHeroRevealed(entry->heroId);
    }
    const bool tree = RecruitDataCenter::State().recruitType == RecruitType::ProphetTree;
    bgTexture->SetTexture(tree ? kTreeBackdrop : kPlayhouseBackdrop);
    UIMoneyPanel::HideMoney();
    // Both groups stay hidden until the cards are there; OnShowResultResultFinished picks one of
    // them.
    btnGroup->SetActive(false);
    btnGroupOnlyOk->SetActive(false);
    showItemCtrl->ShowAItem(*draw->recruitHeroList,
                            {this, &UIRecruitResultPanel::OnShowResultResultFinished});
  }
  void CloseClick() override {
    // The first click jumps ahead to the next egg or to the cards; once the cards are up, a click
    // closes the panel.
    if (!showItemCtrl->SkipToCards()) UIPanelCtrlBase::CloseClick();
  }
  void OnResume() override {  // perhaps with more to pay with
    if (btnGroup->IsActive()) SetAgainInfo();
  }
  void OnClose() override {
    // Comes first, so that no show still under way can call back into the closing panel.
    showItemCtrl->Hide();
    // Needed for a panel closed before its cards appeared; otherwise it is already empty.
    held_.reset();
    // Ends the draw that DrawOnce began, since no pool's screen is behind it to do so.
    if (!isOpenForRecruit_) RecruitDataCenter::BeginDraw(0, {});
    RecruitDataCenter::State().RecruitResultPanelClose();
    ShowNewHouseGifts();
  }

  void OnAgainBtnClick() { Repeat(RecruitDataCenter::State().againCallback, kOnceButton); }
  // The second button: ten heroes after a single one, otherwise the same draw for gems.
  void OnAgainDiamondBtnClick() {
    const RecruitState& state = RecruitDataCenter::State();
    // The number is a button, not a count of heroes: the ten-draw after a single has its own
    // callback and uses button 0, while repeating a batch for gems uses button 1 of the same
    // callback.
    WasSingle() ? Repeat(state.againTenCallback, kOnceButton) : Repeat(state.againCallback, kTenButton);
  }

 private:
  static constexpr int32_t kTreeBackdrop = 9500010, kPlayhouseBackdrop = 9500016;
  // The button of the pool's screen that a repeat presses.
  static constexpr int32_t kOnceButton = 0, kTenButton = 1;

  static bool WasSingle() {
    using enum EmRecruitType;
    constexpr int32_t kSingles[] = {IdOf(Senior), IdOf(DirectionRecruitA), IdOf(DirectionRecruitB),
                                    IdOf(DirectionRecruitC)};
    return Contains(kSingles, RecruitDataCenter::State().curPlayRectuitID);
  }
  // 0 unless the id is a ten-draw that the second button repeats.
  static int32_t SingleOfBatch(int32_t id) {
    // Relies on the ids of the factions following one another: the ten-draw of faction 2 is
    // DirectionRecruitA10 + 1 and leads to DirectionRecruitA + 1.
    for (int32_t faction = 1; faction <= kFactions; ++faction) {
      if (id == FactionRecruitId(faction, true)) return FactionRecruitId(faction, false);
    }
    return id == IdOf(EmRecruitType::Senior10) ? IdOf(EmRecruitType::Senior) : 0;
  }
  // By value: a repeat stores new callbacks.
  static void Repeat(Callback<int32_t> again, int32_t button) { again(button); }

  void OnShowResultResultFinished() {
    // The cards are up, so the remaining rewards need not wait any longer.
    held_.reset();
    // The screen that would draw again may have been left meanwhile.
    const bool repeats = isOpenForRecruit_ && RecruitDataCenter::State().againCallback;
    btnGroup->SetActive(repeats);
    btnGroupOnlyOk->SetActive(!repeats);
    confetti->Play();
    SetAgainInfo();
  }

  // When gems have a button of their own, the first button keeps to the item price even if the
  // player is short of items. A free draw keeps its kind of price but with count 0.
  static Cost FirstPrice(const PubFreeTemplateVO& row, bool gems_apart) {
    Cost price = gems_apart ? ItemPriceOf(row) : PriceOf(row);
    if (IsFreeNow(row)) price.count = 0;
    return price;
  }

  // Each button stands under what it costs. After a single hero both would do the same, so one is left out.
  void SetAgainInfo() {
    // After Senior10, single is Senior: the first button offers one hero at Senior's price and the
    // second offers ten at the price of the Senior10 row. After Senior itself, single is 0 and
    // only the first button remains.
    const int32_t last = RecruitDataCenter::State().curPlayRectuitID, single = SingleOfBatch(last);
    const auto row = PubFreeTemplateVODataCenter::GetTemplateVO(last, false);
    // Friendship10 also offers a single draw first, but leaves single at 0, so its second button
    // appears only if its row has a diamond price.
    const int32_t once = last == IdOf(EmRecruitType::Friendship10) ? IdOf(EmRecruitType::Friendship) : single;
    const auto first = once != 0 ? PoolRow(once) : row;
    btnLabel->SetText(
        TextOf(once == 0 && was_batch_ ? "Recruit_button_ContinueTen" : "Recruit_button_ContinueOne"));
    againConsumeItem->SetShown(bool(first));
    // True only for a batch with no single counterpart in SingleOfBatch and with a diamond price;
    // both buttons then repeat that draw, one for items and one for gems.
    const bool gems_apart = row && !WasSingle() && single == 0 && row->useDiamond > 0;
    if (first) againConsumeItem->Show(FirstPrice(*first, gems_apart));
    secondOffer->SetActive(gems_apart || (row && single != 0));
    // A hidden offer keeps its old label and price, which are set again before it is next shown.
    if (!secondOffer->IsActive()) return;
    secondLabel->SetText(TextOf(single != 0 ? "Recruit_button_ContinueTen" : "Recruit_AgainWithGems"));
    secondPrice->Show(single != 0 ? PriceOf(*row) : DiamondPriceOf(*row));
  }

  Field<UIRecruitResultShowItemCtrl> showItemCtrl{"showItemCtrl"};
  Field<Node> btnGroup{"btnGroup"};
  Field<Node> btnGroupOnlyOk{"btnGroupOnlyOk"};
  Field<PriceCtrl> againConsumeItem{"againConsumeItem"};
  Field<UILabel> btnLabel{"btnLabel"};
  Field<Node> secondOffer{"secondOffer"};
  Field<UILabel> secondLabel{"secondLabel"};
  Field<PriceCtrl> secondPrice{"secondPrice"};
  Field<UITextureCtrl> bgTexture{"bgTexture"};
  Field<UIParticleEffect> confetti{"cardConfetti"};
  bool isOpenForRecruit_ = true, was_batch_ = false;
  std::optional<RewardsHeld> held_;  // what the draw brings besides its heroes, until the cards are there
};

const ComponentClass<UIRecruitResultShowItemCtrl> kShowItemClass;
const PanelClass<UIRecruitResultPanel, &UIRecruitResultPanel::OnAgainBtnClick,
                 &UIRecruitResultPanel::OnAgainDiamondBtnClick>
    kResultPanel(panels::RecruitResultPanel);
// The pool is set before the panel opens, because SetAgainInfo reads the last pool from the shared
// state.
const PanelSample kResultSample(panels::RecruitResultPanel, {.args = [] {
                                  RecruitDataCenter::BeginDraw(IdOf(EmRecruitType::Senior10), {});
                                  return Args{SampleDraw()};
                                }});

}  // namespace

void ShowNewHouseGifts() {
  if (!IsPopGmGift()) return;
  Open(panels::OperationLimitActivityPanel);
  // Marked only once the offer has been opened, so a call that finds nothing to pop up changes
  // nothing.
  MarkGmGiftsShown();
}

void DrawOnce(int32_t pool) {
  const auto row = PoolRow(pool);
  // Uses the item price and not PriceOf, so diamonds never step in for a missing item. Room for
  // one hero is checked before anything is sent.
  if (!row || !ItemPriceOf(*row).Check() || !CheckHeroRoom(1)) return;
  RecruitDataCenter::BeginDraw(pool, {});  // the result presents the hero, and nobody else
  constexpr int32_t kNotFree = 0, kWithItem = 0, kUsualShow = 0;
  // The hold on rewards is created together with the request, before the answer can bring any. It
  // is shared because the callback below needs to keep it as well.
  RecruitCGMessage::CG_Hero_Recruit(row->ID, row->systemType, kNotFree, kWithItem, kUsualShow, true,
                                    [held = std::make_shared<RewardsHeld>()](const RequestEnd& end) {
                                      constexpr bool kOnlyShows = true;
                                      const auto drawn = OutcomeOf<GC_Hero_Recruit_Msg>(end);
                                      // A failed draw opens no panel, so the draw begun above has
                                      // to be ended here.
                                      if (!drawn) return RecruitDataCenter::BeginDraw(0, {});
                                      const auto opening =
                                          OpenIn(UIPanelManagerLocal::Instance(), panels::RecruitResultPanel,
                                                 drawn.answer, kOnlyShows);
                                      // Keeps the hold alive until the panel has opened and made
                                      // its own in OnOpen, leaving no gap in which rewards could
                                      // pop up over it.
                                      opening.OnCompleted([held] {});  // by then the screen holds them
                                    });
}

}  // namespace game::recruit
