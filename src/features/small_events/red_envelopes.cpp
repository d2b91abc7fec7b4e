/*
 * Runs two event panels: one lists day by day the gems that are paid back, the other lists gifts
 * that can be claimed once their hour has come. Each leaves at once if its event is over, and
 * otherwise subscribes before it asks the server. The first draws straight from the message it
 * receives. The second draws from the event data held by ActivitydataCenter, and asks again after
 * each claim so that the list and the red dot keep up.
 */
#include <algorithm>

#include "data/activities/activitydata_center.h"
#include "data/dots/server_dots.h"
#include "data/items/item_info.h"
#include "data/items/item_tips.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/GET_RECHARGE_GIFT_DATA_Msg.h"
#include "data_types/GET_STARGIFTBAG.h"
#include "data_types/GET_STARGIFTBAG_DATA_Msg.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIRedPacket_backmoney.h"
#include "panels/UIRedPacket_star.h"
#include "shell/event_date.h"
#include "shell/texts.h"
#include "tables/rows/items.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/live_values.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::small_events {
namespace {

// What a day of the event pays back.
class SingleDayPacket : public Component {
 public:
  // A day still to come shows a question mark, whatever amount is passed in.
  void Show(int32_t day, bool has_come, int32_t diamonds) {
    dayLabel->SetText(TextOf("SignIn_XthDay", day));
    closed->SetActive(!has_come);
    opened->SetActive(has_come);
    diamondLabel->SetText(has_come ? Format("{0:N0}", diamonds) : "?");
  }

 private:
  Field<UILabel> dayLabel{"dayLabel"};
  Field<Node> closed{"closed"};
  Field<Node> opened{"opened"};
  Field<UILabel> diamondLabel{"diamonds"};
};

// A part of the gems that the player buys comes back day by day.
class UIRedPacket_backmoney : public PanelOf<panels::UIRedPacket_backmoney> {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::SEND_PACKET)) return;
    // Nothing is known before the answer, so days left from an earlier opening are hidden until
    // then.
    days_.HideFrom(0);
    Listen(EmDataType::GET_RECHARGE_GIFT_DATA_Msg, &UIRedPacket_backmoney::Show);
    AskWith(&UIRedPacket_backmoney::Ask);
  }

 private:
  void Ask() { ActivityCGMessage::CG_GET_RECHARGE_GIFT_DATA(true); }
  void Show(const Shared<GC_GET_RECHARGE_GIFT_DATA_Msg>& answer) {
    // An afterDay of 0 opens the first day's packet all the same, while the label for the current
    // day stays empty.
    const int32_t today = std::max(answer->afterDay, 1);
    about->SetText(TextOf(answer->desc));
    currentDay->SetText(answer->afterDay > 0 ? TextOf("SignIn_XthDay", answer->afterDay) : "");
    activities::CloseAtEnd(*countDown, answer->lastTime.End());
    constexpr int32_t kMostDays = 31;
    // The clamp bounds the number of cells and keeps a negative count from turning into a huge
    // size_t in the next line.
    const int32_t days = std::clamp(answer->day, 0, kMostDays);
    std::vector<int32_t> diamonds(static_cast<size_t>(days));
    int64_t total = 0;
    for (const auto& packet : ItemsOf(answer->beanList)) {
      // The total takes in every packet, even one whose day has no cell.
      total += packet->diamond;
      // Days count from 1 and cells from 0. With 3 days and packets of 100 for day 1 and 50 for
      // day 3, the cells hold 100, 0 and 50. If a day comes twice, its cell keeps the later amount
      // while the total has both.
      if (packet->day >= 1 && packet->day <= days)
        diamonds[static_cast<size_t>(packet->day - 1)] = packet->diamond;
    }
    for (size_t i = 0; i < diamonds.size(); ++i) {
      SingleDayPacket& packet = days_.At(i, day);
      packet.node().SetActive(true);
      const auto number = static_cast<int32_t>(i) + 1;
      packet.Show(number, number <= today, diamonds[i]);
    }
    // A shorter answer than the one before would otherwise leave old days standing behind the new
    // ones.
    days_.HideFrom(diamonds.size());
    totalLabel->SetText(Format("{0:N0}", total));
  }

  Field<UILabel> about{"about"};
  Field<UILabel> currentDay{"currentDay"};
  Field<UICountDownTimer> countDown{"countDown"};
  Field<SingleDayPacket> day{"day"};
  Field<UILabel> totalLabel{"total"};
  Copies<SingleDayPacket> days_;
};

// Seconds become milliseconds. The widening comes before the multiplication, because 1,700,000,000
// * 1000 does not fit into 32 bits.
Deadline ReleaseOf(const StarGiftBagBean& gift) { return Deadline::At(int64_t{gift.time} * 1000); }

// A gift that waits for its hour.
class UIRedPacket_staritem : public UISuperGridItemCtrl {
 public:
  // A gift is in one of three states: claimed, waiting for its release, or ready. Claimed wins
  // over the clock, so a taken gift shows neither a countdown nor the claim button.
  void SetInfo() override {
    constexpr int32_t kClaimed = 1;
    const auto gift = Data<StarGiftBagBean>();
    const Deadline release = ReleaseOf(*gift);
    const bool claimed = gift->status == kClaimed, waits = !claimed && !release.Passed();
    picture->SetImage(gift->picId);
    if (const auto row = ItemTemplateVODataCenter::GetTemplateVO(gift->itemId, true))
      giftName->SetText(TextOf(row->nameID));
    releaseTime->SetShown(waits);
    releaseTime->SetText(EventDate(release.End()));
    countDown->node().SetActive(waits);
    if (waits) activities::ShowTimeLeft(*countDown, release.End());
    claim->SetActive(!claimed && !waits);
    taken->SetActive(claimed);
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    MUtils::ShowItemPoptips(EItemType::GoodieBag, Data<StarGiftBagBean>()->itemId, &node());
  }
  // The reply arrives at UIRedPacket_star::OnClaimed, which has the list fetched again; the cell
  // does not change its own state.
  void OnClaimClick() { ActivityCGMessage::CG_GET_STARGIFTBAG(Data<StarGiftBagBean>()->itemId, true); }

 private:
  Field<UIImageCtrl> picture{"picture"};
  Field<UILabel> giftName{"giftName"};
  Field<UILabel> releaseTime{"releaseTime"};
  Field<UICountDownTimer> countDown{"countDown"};
  Field<Node> claim{"claim"};
  Field<Node> taken{"taken"};
};

// Gifts that are given out one after the other.
class UIRedPacket_star : public PanelOf<panels::UIRedPacket_star> {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::STAR_PACKET)) return;
    // Redraw takes no message and reads the stored event, whereas OnClaimed needs the reply itself
    // for the item's id.
    Watch(EmDataType::GET_STARGIFTBAG_DATA_Msg, &UIRedPacket_star::Redraw);
    Listen(EmDataType::GET_STARGIFTBAG, &UIRedPacket_star::OnClaimed);
    AskWith(&UIRedPacket_star::Ask);
    activities::CloseWithEvent(*this, ActivityType::STAR_PACKET);
  }

 private:
  void Ask() { ActivityCGMessage::CG_GET_STARGIFTBAG_DATA(true); }
  void Redraw() {
    const auto& event = ActivitydataCenter::State().currentStarPacketData;
    // The stored event may still be null, and then the panel stays as it is.
    if (!event) return;
    about->SetText(TextOf(event->desc));
    const auto date = [](int32_t seconds) { return EventDate(int64_t{seconds} * 1000); };
    period->SetText(Join(date(event->startTime), " – ", date(event->endTime)));
    grid->SetInfoList(event->beanList, giftItem);
    // Takes the first gift in list order that is still to be released, which is the soonest one as
    // long as the list runs by time. A claimed status plays no part here.
    const auto next =
        FirstWhere(ItemsOf(event->beanList), [](const auto& gift) { return !ReleaseOf(*gift).Passed(); });
    // When no gift is waiting, a default Deadline is passed instead of a release time.
    AskForDotAt(EmRedPointType::StarEnvelopes, next ? ReleaseOf(*next) : Deadline());
  }
  void OnClaimed(const Shared<GC_GET_STARGIFTBAG_Msg>& answer) {
    // The table row supplies the item type for the popup. Without a row the popup is skipped, but
    // the list is still fetched again.
    if (const auto row = ItemTemplateVODataCenter::GetTemplateVO(answer->itemId, true))
      CommonRewardPanel::Show(Rewards{{row->type, answer->itemId, 1}}.ToRewardData());
    Ask();
  }

  Field<UILabel> about{"about"};
  Field<UILabel> period{"period"};
  Field<UISuperGrid> grid{"grid"};
  Field<UIRedPacket_staritem> giftItem{"giftItem"};
};

const ComponentClass<SingleDayPacket> kDay;
const ComponentClass<UIRedPacket_staritem, &UIRedPacket_staritem::OnClaimClick> kGift;
const PanelClass<UIRedPacket_backmoney> kBackPanel(panels::UIRedPacket_backmoney);
const PanelClass<UIRedPacket_star> kStarPanel(panels::UIRedPacket_star);
const PanelSample kBackSample(panels::UIRedPacket_backmoney, {.player = "reveller"});
const PanelSample kStarSample(panels::UIRedPacket_star, {.player = "reveller"});

// Only the star gifts are listed here, not the event behind the pay-back panel.
constexpr city::TimedEvent kEnvelopesEvents[] = {
    {.activity = ActivityType::STAR_PACKET, .served = "StarEnvelopes"}};
const city::TimedEvents kEnvelopesListed(kEnvelopesEvents);

}  // namespace
}  // namespace game::small_events
