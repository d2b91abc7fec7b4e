/*
 * Shows an activity's chest, lets the player fill it film by film and claims it once it is ready.
 * The content stays hidden after OnOpen until the server's answer comes; OnShowTreasureBox then
 * puts the answer into AdvertManager, and Redraw and the click handlers read it back through
 * Chest(), so the panel keeps no copy of its own. Clicks send messages or show hints, and the
 * picture changes with the next answer.
 */
#include "data/activities/activity_list.h"
#include "data/adverts/adverts.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "data/under_way.h"
#include "data_types/AdvertTreasureBoxOpen.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AdvertBaoxiangPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/live_values.h"
#include "widgets/texts/count_down_timer.h"

namespace game::adverts {
namespace {

Amount AmountOf(const Shared<RewardItemData>& reward) {
  // A missing reward becomes an empty Amount, so Redraw passes data.item without a test.
  return reward ? Amount(reward->rewardKind, reward->rewardId, reward->rewardCount) : Amount();
}

// A chest that fills with every advertising film that the player watches. Each film brings something at once,
// too. From a VIP level on he needn't watch them.
class UIAdvertBaoxiangPanel : public PanelOf<panels::AdvertBaoxiangPanel> {
 public:
  void OnOpen() override {
    content->SetActive(false);
    Listen(EmDataType::AdvertTreasureBoxOpen, &UIAdvertBaoxiangPanel::OnShowTreasureBox);
    AskWith(&UIAdvertBaoxiangPanel::Ask);
  }

  void OnClickBaoxiang() {
    // A ready chest is claimed; in any other state a click shows what is inside, if that is known.
    if (Chest().rewardState == kReady) return ActivityCGMessage::CG_Get_All_Reward(true);
    if (Chest().items) MUtils::ShowItemPoptips(MakeRewardData(AmountOf(Chest().items)), &chest->node());
  }

  KXTask<> OnClickPickUPBtn() {
    // asking_ holds back a second click while a request is under way, and a count below 1 leaves
    // nothing to fill.
    if (asking_ || Chest().count < 1) co_return;
    const bool skips = Skips();
    ActivityCGMessage::CG_Jump_Vip(skips ? kSkip : kWatch, true, asking_.Begin());
    if (skips) co_return;
    const auto film = AdvertManager::WatchFilm();
    const bool watched = co_await film;
    // After the wait only a local and a free function are used, so this line doesn't depend on the
    // panel still being open.
    if (!watched) Toast("advertTips21");
  }

 private:
  static constexpr int32_t kReady = 1, kSkip = 0, kWatch = 1;

  void Ask() { ActivityCGMessage::CG_Check_Details(true); }
  static const AdvertBaoxiangData& Chest() { return AdvertManager::State().advertBaoxiangData; }
  // With a vipLevel of 5, a player at 5 skips the film and one at 4 watches it.
  static bool Skips() { return RoleDataCenter::Info().vipLv >= Chest().vipLevel; }

  void OnShowTreasureBox(const Shared<GC_Watch_Video_Progress_Details_Msg>& answer) {
    AdvertManager::Keep(*answer);
    Redraw();
  }
  void Redraw() {
    const AdvertBaoxiangData& data = Chest();
    content->SetActive(true);
    const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::AdvertBaoxiangActivity);
    // Without a listed activity the countdown is left as it is.
    if (activity) activities::CloseAtEnd(*countDownTimer, activity->activityListData->endTime);
    // At 3 of 5 the number takes the colour of a lack and the button works; at 5 of 5 the number
    // is plain, the button is disabled and its dot is hidden.
    const bool full = data.num >= data.count;
    progress->SetValue(Ratio(data.num, data.count), false);
    const std::string watched = Join(data.num);
    filled->SetText(
        TextOf("advertTips11", full ? watched : MUtils::Colored(palette::kLack, watched), data.count));
    award->SetRewardData(MakeRewardData(AmountOf(data.item)));
    vipInfo->SetShown(data.vipLevel > 0);
    vipInfo->SetText(TextOf("advertTips14", data.vipLevel));
    stepBtn->node().SetActive(true);
    stepBtn->label->SetText(TextOf(Skips() ? "Reward_Collect" : "Interval_Step"));
    stepBtn->SetIsEnabled(!full);
    stepDot->SetActive(!full);
    ready->SetActive(data.rewardState == kReady);
    // States above kReady count as opened; below it neither mark is shown.
    opened->SetActive(data.rewardState > kReady);
    data.rewardState == kReady ? effect->Play() : effect->Stop();
  }

  Field<Node> content{"content"};
  Field<UICountDownTimer> countDownTimer{"countDownTimer"};
  Field<UIButton> chest{"chest"};
  Field<Node> ready{"ready"};
  Field<Node> opened{"opened"};
  Field<UIParticleEffect> effect{"effect"};
  Field<UIProgressBar> progress{"progress"};
  Field<UILabel> filled{"filled"};
  Field<AwardCtrl> award{"award"};
  Field<UILabel> vipInfo{"vipInfo"};
  Field<UIButton3> stepBtn{"stepBtn"};
  Field<Node> stepDot{"stepDot"};
  UnderWay asking_;
};

// Nothing here uses these objects by name: constructing them ties the panel to its class, its
// click handlers, its sample and its timed event.
const PanelClass<UIAdvertBaoxiangPanel, &UIAdvertBaoxiangPanel::OnClickBaoxiang,
                 &UIAdvertBaoxiangPanel::OnClickPickUPBtn>
    kPanel(panels::AdvertBaoxiangPanel);
const PanelSample kSample(panels::AdvertBaoxiangPanel, {.player = "reveller"});

constexpr city::TimedEvent kAdvertChestEvents[] = {
    {.activity = ActivityType::AdvertBaoxiangActivity, .served = "Advert_TreasureBox"}};
const city::TimedEvents kAdvertChestListed(kAdvertChestEvents);

}  // namespace
}  // namespace game::adverts
