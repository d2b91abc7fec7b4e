/*
 * Shows an event whose boxes are earned by buying and by spending gems, as two tracks that lead to
 * one final box in the middle. The panel keeps only the last server answer and the tapped box; a
 * Masquerade is built afresh from that answer at each redraw and each tap, to sort the boxes and
 * work out their states. Opening wires taps and listeners, then asks the server, and the answer
 * fills the panel through Redraw. The reply to a claim marks the box as taken in the kept answer
 * and redraws, without fetching the list again.
 */
#include "features/small_events/masquerade.h"

#include <algorithm>

#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/ChaosBelleInfo.h"
#include "data_types/ChaosBelleReceive.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationChaosBellePanel.h"
#include "shell/event_date.h"
#include "shell/texts.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/texts/count_down_timer.h"

namespace game::small_events {

// Only the first box that needs both amounts becomes the last one; later ones are left out, as is
// a box that needs neither. The tracks point to the answer's own records, so a status changed
// there shows in the next Masquerade.
Masquerade::Masquerade(const GC_Show_Belles_Msg& answer) : charged(answer.recharge), spent(answer.cost) {
  for (const auto& box : ItemsOf(answer.list)) {
    if (box->recharge > 0 && box->cost > 0) {
      if (!last) last = box;
    } else if (box->recharge > 0) {
      charge.push_back(box);
    } else if (box->cost > 0) {
      spending.push_back(box);
    }
  }
  // Reached depends on this ascending order. Boxes with equal needs stay in the order of the
  // answer.
  std::ranges::stable_sort(charge, {}, [](const auto& box) { return box->recharge; });
  std::ranges::stable_sort(spending, {}, [](const auto& box) { return box->cost; });
}

// Both needs are tested for every box; on a track the other need is not above zero, so a total of
// 0 already meets it.
RewardState Masquerade::StateOf(const BellesAwardInfo& box) const {
  return RewardLine::StateOf(charged >= box.recharge && spent >= box.cost, box.status == 1);
}

// As the track ascends, the count is also the index of the first box not yet reached. With needs
// of 100, 300 and 500 and 350 charged it is 2, the box for 500; with 500 charged it is 3, past the
// end.
size_t Masquerade::Reached(const Boxes& track) const {
  return static_cast<size_t>(std::ranges::count_if(
      track, [this](const auto& box) { return charged >= box->recharge && spent >= box->cost; }));
}

namespace {

// A box, with room for who stands at it.
class UIOperationChaosBelleBoxCtrl : public Component {
 public:
  Callback<const Shared<BellesAwardInfo>&> onTap;

  // A null box hides the cell and is remembered too, so that OnTap stays silent.
  void Show(const Shared<BellesAwardInfo>& box, RewardState state) {
    box_ = box;
    node().SetActive(bool(box));
    if (!box) return;
    const bool collected = state == RewardState::Collected;
    chest->SetSprite(collected ? "items/chest_open" : "items/chest_violet");
    ready->SetActive(state == RewardState::Collect);
    claimed->SetActive(collected);
    // A need of zero leaves its label empty, so a box on a track names one need and the last box
    // names both.
    part::ShowText(needCharge, {box->recharge > 0 ? TextOf("ChaosBelle_ChargeNum", box->recharge) : ""});
    part::ShowText(needSpending, {box->cost > 0 ? TextOf("ChaosBelle_ConsumeNum", box->cost) : ""});
  }
  // The kiss needs both figures in one cell. ShowTrack passes at most one of them, so it can only
  // appear in the middle.
  void Stand(bool boy_here, bool belle_here) {
    part::Show(boy, boy_here);
    part::Show(belle, belle_here);
    part::Show(kiss, boy_here && belle_here);
  }
  void OnTap() {
    if (box_) onTap(box_);
  }

 private:
  Field<UISprite> chest{"chest"};
  Field<Node> ready{"ready"};
  Field<Node> claimed{"claimed"};
  Field<UILabel> needCharge{"needCharge"};
  Field<UILabel> needSpending{"needSpending"};
  Field<Node> boy{"boy"};
  Field<Node> belle{"belle"};
  Field<Node> kiss{"kiss"};
  Shared<BellesAwardInfo> box_;
};

// Two masks walk towards each other while the player buys and spends gems.
class UIOperationChaosBellePanel : public PanelOf<panels::OperationChaosBellePanel> {
 public:
  using Box = UIOperationChaosBelleBoxCtrl;

  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::CHAOSBELLE)) return;
    detail->Show(false);
    burst->Stop();
    // Inactive cells are included because one hidden for lack of a box may get one from a later
    // answer.
    for (Box* box : node().GetComponentsInChildren<Box>(Inactive::Include)) {
      box->onTap = {this, &UIOperationChaosBellePanel::OnChaosBelleItemClick};
    }
    Listen(EmDataType::ChaosBelleInfo, &UIOperationChaosBellePanel::RefreshChaosBelleInfo);
    Listen(EmDataType::ChaosBelleReceive, &UIOperationChaosBellePanel::OnBoxTaken);
    AskWith(&UIOperationChaosBellePanel::Ask);
  }

  void OnReceiveBtnClick() {
    if (chosen_) ChargeCGMessage::CG_Get_Belles_Award(chosen_->id, true);
  }
  void OnCloseAwardDetailBtnClick() { detail->Show(false); }

 private:
  static constexpr float kFlourish = 0.6f;  // seconds, before the last box tells what is in it

  void Ask() { ChargeCGMessage::CG_Show_Belles(true); }
  void RefreshChaosBelleInfo(const Shared<GC_Show_Belles_Msg>& answer) {
    event_ = answer;
    // event_ must be set before Redraw, which dereferences it without a check.
    time->SetText(Join(EventDate(answer->beginTime), " – ", EventDate(answer->endTime)));
    activities::CloseAtEnd(*timeLeft, answer->endTime);
    Redraw();
  }

  void Redraw() {
    const Masquerade event(*event_);
    chargeLabel->SetText(TextOf("ChaosBelle_CurChargeNum", event.charged));
    spendingLabel->SetText(TextOf("ChaosBelle_CurConsumeNum", event.spent));
    const size_t boy = event.Reached(event.charge), belle = event.Reached(event.spending);
    ShowTrack(*leftTrack, event, event.charge, boy, true);
    ShowTrack(*rightTrack, event, event.spending, belle, false);
    finale->SetActive(bool(event.last));
    if (event.last) finalAwards->ShowAwards(event.last->rewardList);
    center->Show(event.last, event.last ? event.StateOf(*event.last) : RewardState::NotYet);
    // An empty track counts as walked to its end, since 0 >= 0, and its figure stands in the
    // middle from the start.
    center->Stand(boy >= event.charge.size(), belle >= event.spending.size());
  }
  // Both tracks begin outside and lead to the middle.
  static void ShowTrack(Node& track, const Masquerade& event, const Masquerade::Boxes& boxes, size_t place,
                        bool is_boy) {
    std::vector<Box*> cells = track.GetComponentsInChildren<Box>(Inactive::Include);
    // The right track is filled from its last child backwards, so its smallest need lies at the
    // opposite end to the left track's.
    if (!is_boy) std::ranges::reverse(cells);
    for (size_t i = 0; Box * box : cells) {
      // With 3 boxes and 5 cells, cells 3 and 4 get null and hide. A place of 3 then matches no
      // visible cell, and Redraw shows that figure in the middle instead.
      const auto record = i < boxes.size() ? boxes[i] : nullptr;
      box->Show(record, record ? event.StateOf(*record) : RewardState::NotYet);
      box->Stand(is_boy && place == i, !is_boy && place == i);
      ++i;
    }
  }

  void OnChaosBelleItemClick(const Shared<BellesAwardInfo>& box) {
    chosen_ = box;
    const RewardState state = Masquerade(*event_).StateOf(*box);
    awards->ShowAwards(box->rewardList);
    // A box not yet reached keeps the button in sight but disabled; a collected one swaps it for
    // the received mark.
    receiveBtn->node().SetActive(state != RewardState::Collected);
    receiveBtn->SetIsEnabled(state == RewardState::Collect);
    received->SetActive(state == RewardState::Collected);
    if (box->recharge > 0 && box->cost > 0) {
      // A second tap during the burst does not start it again.
      if (!burst->IsPlaying()) burst->Play(kFlourish, {this, &UIOperationChaosBellePanel::ShowDetail});
    } else {
      burst->Stop();
      ShowDetail();
    }
  }
  void ShowDetail() { detail->Show(true); }

  void OnBoxTaken(const Shared<GC_Get_Belles_Award_Msg>& answer) {
    detail->node().SetActive(false);
    const auto box =
        event_ ? FirstWhere(ItemsOf(event_->list), [&](const auto& each) { return each->id == answer->id; })
               : nullptr;
    if (!box) return;
    // The record belongs to event_, so the Masquerade built in Redraw sees it as collected.
    box->status = 1;
    CommonRewardPanel::Show(box->rewardList);
    Redraw();
  }

  Field<UILabel> time{"time"};
  Field<UICountDownTimer> timeLeft{"timeLeft"};
  Field<UILabel> chargeLabel{"charged"};
  Field<UILabel> spendingLabel{"spent"};
  Field<Node> leftTrack{"leftTrack"};
  Field<Node> rightTrack{"rightTrack"};
  Field<Box> center{"center"};
  Field<UIParticleEffect> burst{"burst"};
  Field<Node> finale{"finale"};
  Field<AwardGridCtrl> finalAwards{"finalAwards"};
  Field<InnerDialog> detail{"detail"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<UIButton3> receiveBtn{"receiveBtn"};
  Field<Node> received{"received"};
  // Null until the first answer; OnBoxTaken checks for that.
  Shared<GC_Show_Belles_Msg> event_;
  Shared<BellesAwardInfo> chosen_;
};

const ComponentClass<UIOperationChaosBelleBoxCtrl, &UIOperationChaosBelleBoxCtrl::OnTap> kBox;
const PanelClass<UIOperationChaosBellePanel, &UIOperationChaosBellePanel::OnReceiveBtnClick,
                 &UIOperationChaosBellePanel::OnCloseAwardDetailBtnClick>
    kMasqueradePanel(panels::OperationChaosBellePanel);
const PanelSample kMasqueradeSample(panels::OperationChaosBellePanel, {.player = "reveller"});

constexpr city::TimedEvent kMasqueradeEvents[] = {
    {.activity = ActivityType::CHAOSBELLE, .served = "ChaosBelle"}};
const city::TimedEvents kMasqueradeListed(kMasqueradeEvents);

}  // namespace
}  // namespace game::small_events
