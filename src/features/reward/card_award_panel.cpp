/*
 * Lets the player uncover a reward that is settled before the tap. OnOpen lays the cards face down
 * and keeps the reward and the points; OnClickCard deals the real reward to the tapped card and
 * made-up ones to the rest, and each card turns itself over after its delay. The return button
 * comes last, and until it is active CloseClick does nothing.
 */
#include "data/arena/arena_new_data_center.h"
#include "data/items/rewards.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "enums/functions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIRondomAwardPanel.h"
#include "shell/audio_manager.h"
#include "shell/pop_tips.h"
#include "widgets/items/award_ctrl.h"

namespace game::reward {
namespace {

// A card that lies face down until it turns over.
class UIRondomAwardPanel_awardCard : public Component {
 public:
  void InitObjs() {
    // A Show still pending from the last opening would turn the card over in the new round.
    CancelCalls();
    cardBg->SetActive(true);
    awardCtrl->SetRewardData(nullptr);
    bgeffect->SetActive(true);
    clickEffect->SetActive(false);
  }
  // The effects change at once, but the reward stays hidden until Show runs after delayShow
  // seconds.
  void RefreshObjs(Shared<RewardData> reward, float delayShow, bool picked) {
    rewardData_ = std::move(reward);
    clickEffect->SetActive(picked);
    bgeffect->SetActive(picked);
    CallLater(&UIRondomAwardPanel_awardCard::Show, delayShow);
  }

 private:
  void Show() {
    cardBg->SetActive(false);
    awardCtrl->SetRewardData(rewardData_, {.isshowitemname = true});
    // Growing from zero width to full width in 0.2 seconds looks like a card being turned.
    face->SetScale({0, 1, 1});
    TweenScale::Start(*face, 0.2f, {1, 1, 1}).easing = Easing::EaseOut;
    AudioMgr::PlaySound(AudioMgr::AUDIOID_TURNCARD);
  }

  Field<Node> face{"face"};
  Field<Node> cardBg{"cardBg"};
  Field<AwardCtrl> awardCtrl{"awardCtrl"};
  Field<Node> clickEffect{"clickEffect"};
  Field<Node> bgeffect{"bgeffect"};
  Shared<RewardData> rewardData_;
};

// The player picks one of three cards, which holds the reward that the server has granted already. Opened
// with [function, reward], and with the points after the fight if the arena's store does not have them.
class UIRondomAwardPanel : public PanelOf<panels::UIRondomAwardPanel> {
 public:
  void OnOpen(EmFunctionID function, Shared<RewardData> reward, Value points) override {
    CancelCalls();
    for (const auto& card : awardCtrls) card->InitObjs();
    // With any other function reward_ stays null: the return button shows at once and taps on
    // cards do nothing.
    reward_ = function == EmFunctionID::ArenaNew ? reward : nullptr;
    const auto fight = ArenaNewDataCenter::State().challengeBattleInfo;
    points_ = fight ? std::optional(fight->myAfterPoint) : std::nullopt;
    // Points passed in win over those of the store. With neither, points_ is empty and no card
    // will turn.
    if (!points.IsNone()) points_ = points.As<int32_t>();
    picked_ = false;
    returnBtn->SetActive(!reward_);
    hint->SetActive(reward_ != nullptr);
    if (!reward_) LogInfo("OpenUIRondomAwardPanel params: reward is null");
  }

  void OnClickCard(int32_t index) {
    // Seconds from the tap. The picked card is open at 0.9 (0.7 plus the 0.2 of its turn), before
    // the others start at 1.2.
    constexpr float kPickedDelay = 0.7f, kOthersDelay = 1.2f, kReturnDelay = 1.3f;
    // The exchange tests and sets picked_ in one go, so a second tap stops here.
    if (!reward_ || std::exchange(picked_, true)) return;
    hint->SetActive(false);
    if (!points_) {
      LogInfo("ArenaNewDataCenter.Instance.challengeBattleInfo is null");
      return DelayShowReturnBtn();
    }
    const auto others =
        ArenaNewDataCenter::makeRewardsFromArenaCardReward(*points_, *reward_, world().Chance());
    // Three cards need two other rewards; with fewer, the loop below would read past the end of
    // others.
    if (others.size() + 1 < awardCtrls.size()) {
      UIPopTipsManager::PopText("RewardList.count is less 2");
      return DelayShowReturnBtn();
    }
    auto other = others.begin();
    for (int32_t i = 0; i < std::ssize(awardCtrls); ++i) {
      // The iterator moves on only for cards that were not picked. With index 1, cards 0 and 2
      // take the first and second of others.
      awardCtrls[static_cast<size_t>(i)]->RefreshObjs(i == index ? reward_ : *other++,
                                                      i == index ? kPickedDelay : kOthersDelay, i == index);
    }
    CallLater(&UIRondomAwardPanel::DelayShowReturnBtn, kReturnDelay);
  }

  void OnClickSure() { ClosePanel(); }
  // It waits for a tap on a card, so that nobody misses what he has won.
  void CloseClick() override {
    if (returnBtn->IsActive()) ClosePanel();
  }

 private:
  void DelayShowReturnBtn() { returnBtn->SetActive(true); }

  Field<std::vector<Ref<UIRondomAwardPanel_awardCard>>> awardCtrls{"awardCtrls"};
  Field<Node> hint{"hint"};
  Field<Node> returnBtn{"returnBtn"};
  Shared<RewardData> reward_;
  std::optional<int32_t> points_;
  bool picked_ = false;
};

const ComponentClass<UIRondomAwardPanel_awardCard> kAwardCard;
const PanelClass<UIRondomAwardPanel, &UIRondomAwardPanel::OnClickCard, &UIRondomAwardPanel::OnClickSure>
    kCardAward(panels::UIRondomAwardPanel);
const PanelSample kCardAwardSample(panels::UIRondomAwardPanel, {.args = [] {
                                     return Args{EmFunctionID::ArenaNew, MakeRewardData({2, 2, 20}), 1200};
                                   }});

}  // namespace
}  // namespace game::reward
