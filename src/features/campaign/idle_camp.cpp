/*
 * Runs the idle team's camp: where it rests, what it has gathered, the list of stages it can move
 * to, and the raised yields that float upwards. What it shows is read from the shared idle and
 * role data at each refresh. IdleWaveRow is null while there is no camp, and the buttons then lead
 * to the stage list instead of their panels. HangUpAdvMgr sends its items up one after another;
 * each hides itself at the end and can then be used again.
 */
#include "features/campaign/idle_camp.h"

#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/ui/play_sound.h"
#include "features/campaign/stage_actions.h"
#include "framework/anim/capped_time.h"
#include "panels/FbIdleAwardPanel.h"
#include "panels/FbWaveDetailAwardpanel.h"
#include "shell/texts.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "widgets/parts/show.h"

namespace game::campaign {
namespace {

Ptr<const BattleNormalSetVO> IdleWaveRow() {
  return BattleNormalSetVODataCenter::GetTemplateVO(HangUpDataCenter::State().waveId, false);
}

// The last stage where the team can rest. The one that comes next may need a higher level.
Ptr<const BattleNormalSetVO> NewestCamp() {
  const RoleWarBean& war = RoleDataCenter::War();
  const auto next = BattleNormalSetVODataCenter::GetTemplateVO(war.maxWave, false);
  // The furthest wave is taken only if its conditions are met; otherwise the last one won is, and
  // the result may be null.
  if (next && StageConditions::Of(*next).Met()) return next;
  return BattleNormalSetVODataCenter::GetTemplateVO(war.maxTongguanWave, false);
}

// Whether the newest one would earn a quarter more than the camp, or there is none after the first win.
bool ShouldMove() {
  if (!IdleWaveRow()) return RoleDataCenter::War().maxTongguanWave > 0;
  const auto camp = HangUpDataCenter::State().hangData;
  const auto newest = NewestCamp();
  const auto there = newest ? IdleearnTemplateVODataCenter::GetTemplateVO(newest->IdleID, false) : nullptr;
  // Whole numbers avoid a fraction: a camp that earns 100 needs 125, as 4 * 125 = 5 * 100, while
  // 124 gives 496 and is not enough. Only the first reward is compared.
  return camp && there && 4 * there->rewardCount01 >= 5 * camp->rewardCount01;
}

// A stage to which the idle team can move.
class FbWaveListItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto wave = Data<BattleNormalSetVO>();
    const bool open = StageConditions::Of(*wave).Met(), idle = wave == IdleWaveRow();
    waveNameLabel->SetText(Join(NumberInLevel(wave->waveID), "  ", TextOf(wave->levelInfoName)));
    const std::string_view mark = EnumCollection::IsNormalBoss(wave) ? "marks/skull" : "marks/flag";
    waveIconSprite->SetSprite(open ? mark : "marks/lock");
    node().GetComponent<UIWidget>()->SetAlpha(open ? 1 : 0.6f);
    const bool newest = !idle && wave == NewestCamp();
    // New means beyond every wave where the team has camped so far, as maxOnHookWaveId records it.
    const bool is_new = newest && RoleDataCenter::War().maxOnHookWaveId < wave->waveID;
    // The stars, the idle mark and the unlock effect exclude each other, so at most one of them
    // shows.
    stars->SetActive(open && !idle && !is_new);
    part::ShowStars(*stars, BattleFieldDataCenter::StarsOf(wave->waveID));
    idleing->SetActive(idle);
    unlockEffect->SetActive(is_new);
    mayCamp->SetActive(newest && ShouldMove());
  }

  void OnClick() override {
    const auto wave = Data<BattleNormalSetVO>();
    SoundClick(node(), kTapSound);
    // A tap on the present camp has no effect beyond its sound, and a stage that fails the check
    // leaves the list open.
    if (wave == IdleWaveRow() || !CheckStage(*wave, node())) return;
    node().GetComponentInParent<IdleCamp>()->CloseWaveList();
    Open(panels::FbWaveDetailAwardpanel, wave->waveID);
  }

 private:
  Field<UISprite> waveIconSprite{"waveIconSprite"};
  Field<UILabel> waveNameLabel{"waveNameLabel"};
  Field<Node> stars{"stars"};
  Field<Node> idleing{"idleing"};
  Field<Node> unlockEffect{"unlockEffect"}, mayCamp{"mayCamp"};
};

// One raised yield on its way up.
class HangUpAdvCtrl : public Component {
 public:
  Field<float> flowTime{"flowTime", 0.33f};
  Field<float> increaseTime{"increaseTime", 0.15f};

  void Show(const RewardData& yield, size_t place) {
    node().SetActive(true);
    icon->SetInfo(yield.rewardId, yield.rewardKind, 0);
    // A yield without earlier data counts as raised from 0.
    oldCount->SetText(TextOf("Campaign_PerHour", yield.data ? yield.data->rewardState : 0));
    newCount->SetText(TextOf("Campaign_PerHour", yield.rewardCount));
    // From the third place on, the items share the last path.
    StartRoutine(Rise(kPaths[std::min(place, std::size(kPaths) - 1)]));
  }

 private:
  struct Path {
    float from, to;
  };
  static constexpr Path kPaths[] = {{-80, 360}, {-115, 360}, {-130, 350}};
  static constexpr float kRiseTime = 2;  // it fades in the second half

  Routine Rise(Path path) {
    Routine rising = Over(kRiseTime, [=, this](float done) {
      node().SetPosition({0, std::lerp(path.from, path.to, done), 0});
      node().GetComponent<UIWidget>()->SetAlpha(std::min(1.f, 2 * (1 - done)));
      // The new count appears after increaseTime: at 0.15 of 2 seconds, done is 0.075.
      newCount->SetAlpha(done * kRiseTime >= increaseTime ? 1 : 0);
    });
    co_await std::move(rising);
    // This also marks the item as free for the next Launch.
    node().SetActive(false);
  }

  Field<UIIconCtrl> icon{"icon"};
  Field<UILabel> oldCount{"oldCount"};
  Field<UILabel> newCount{"newCount"};
};

const ComponentClass<FbWaveListItemCtrl> kWaveListItemClass;
const ComponentClass<HangUpAdvCtrl> kRisingYieldClass;
const ComponentClass<HangUpAdvMgr> kRisingYieldsClass;
const ComponentClass<IdleCamp, &IdleCamp::OnGetHangAward, &IdleCamp::OnFormationClicked,
                     &IdleCamp::OnItemAward, &IdleCamp::OnMoveClick, &IdleCamp::CloseWaveList>
    kIdleCampClass;

}  // namespace

Rewards HourlyYieldOf(const IdleearnTemplateVO& earnings) {
  Rewards yields;
  for (const Reward slot : earnings.resources()) {
    // Slots without a kind are left out, so the result may be shorter than the row's list.
    if (slot.kind > 0) yields.emplace_back(slot.kind, slot.id, HangUpDataCenter::InAnHour(slot.count));
  }
  return yields;
}

void IdleCamp::RefreshHangUp() {
  const HangUpDataCenter& idle = HangUpDataCenter::State();
  const auto wave = IdleWaveRow();
  campName->SetText(wave ? TextOf(wave->levelInfoName) : TextOf("Campaign_NoCamp"));
  move->SetText(TextOf(wave ? "Campaign_Move" : "Campaign_SetCamp"));
  // The button is there only with a camp, and can be pressed only once there is something to
  // collect.
  collect->node().SetActive(wave != nullptr);
  collect->SetIsEnabled(idle.HasRes());
  // The list that the button opens has the stages of this map alone.
  const auto newest = NewestCamp();
  mayCamp->SetActive(newest && ShouldMove() &&
                     LevelOfWave(newest->waveID) == MapPosition::Current().curLevelID);
  const float full = idle.Pile();
  // Up to and including 0.5 it is the sack, above that the gold pile, and from 1 on the gem pile.
  const std::string_view growing = full > 0.5f ? "items/gold_pile" : "items/sack";
  statue->SetSprite(full >= 1 ? "items/gem_pile" : growing);
  hasResRedpoint->SetActive(idle.WantsDot());
  // Before anything has accrued, the cells show what will.
  const Rewards kinds = idle.hangData ? HourlyYieldOf(*idle.hangData) : Rewards();
  for (size_t i = 0; i < awardCtrlArray.size(); ++i) {
    awardCtrlArray[i]->node().SetActive(i < kinds.size());
    // Cells beyond the yields are hidden and must not read from kinds.
    if (i >= kinds.size()) continue;
    const auto kind = static_cast<int32_t>(kinds[i].kind);
    awardCtrlArray[i]->SetInfo(kinds[i].id, kind, idle.GetRewardCount(kind));
  }
}

void IdleCamp::PlayResGainEffect() {
  awardEffect->node().SetActive(true);
  awardEffect->Play();
}

void IdleCamp::OnGetHangAward() { HangUpDataCenter::State().Collect(); }

void IdleCamp::OnFormationClicked() {
  const auto wave = IdleWaveRow();
  // Without a camp there are no details to show, so the player is asked to choose a stage first.
  wave ? Open(panels::FbWaveDetailAwardpanel, wave->waveID) : OnMoveClick();
}

void IdleCamp::OnItemAward() { IdleWaveRow() ? Open(panels::FbIdleAwardPanel) : OnMoveClick(); }

void IdleCamp::OnMoveClick() {
  std::vector<Ptr<const BattleNormalSetVO>> waves;
  int last_open = 0;
  for (const int32_t id : MapPosition::Current().WavesOnMap()) {
    // Taken before the push, so the size is the place this wave is about to get. With waves 11, 12
    // and 13 and maxWave 12, the list opens at place 1; if none is open, at 0.
    if (id <= RoleDataCenter::War().maxWave) last_open = static_cast<int>(waves.size());
    waves.push_back(BattleNormalSetVODataCenter::GetTemplateVO(id, true));
  }
  waveList->SetActive(true);
  waveListGrid->SetInfoList(waves, waveItem, {.bResetPos = true});
  waveListGrid->SelectItem(last_open, {.beSelect = false});
}

void HangUpAdvMgr::Show(const Shared<List<Shared<RewardData>>>& showList) {
  if (!showList) return;
  // The erase below works on a copy, so the caller's list keeps all its entries.
  List<Shared<RewardData>> raised = *showList;
  std::erase_if(raised, [](const auto& yield) {
    // A yield that has not grown is dropped; one with no earlier data stays.
    return yield->data && yield->rewardCount <= yield->data->rewardState;
  });
  // The list is moved into the routine, which goes on using it between its waits after this call
  // has returned.
  StartRoutine(Launch(std::move(raised)));
}

void HangUpAdvMgr::Clear() {
  for (const Ref<Node>& item : items_) item->SetActive(false);
}

Routine HangUpAdvMgr::Launch(List<Shared<RewardData>> yields) {
  for (size_t place = 0; place < yields.size(); ++place) {
    // Show makes an item active at once, so the next round cannot pick the same one.
    const auto unused = std::ranges::find_if(items_, [](const Ref<Node>& item) { return !item->IsActive(); });
    const Ref<Node> node = unused != items_.end()
                               ? *unused
                               : items_.emplace_back(&hangUpAdvCtrl->Clone(hangUpAdvCtrl->Parent()));
    const auto item = node->GetComponent<HangUpAdvCtrl>();
    item->Show(*yields[place], place);
    // An item rises for 2 seconds and the next follows after 0.33 by default, so a long list needs
    // about seven clones before the first is free again.
    co_await CappedSeconds(item->flowTime);
  }
}

}  // namespace game::campaign
