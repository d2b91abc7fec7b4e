/*
 * Shows the levels of an artifact's attributes, lets the player pay to raise them, and plays the
 * gain when they change. Data comes in through Open, which swaps the stored elements for the new
 * ones and redraws rows, buttons and prices. A button or the repeating switch goes through
 * Strengthen, which checks the costs, sets celebrates_ and sends the request. The next Open that
 * finds changed elements uses up that flag and plays the gains. While strengthening_ is under way,
 * the switch sends nothing more.
 */
#include <algorithm>

#include "data/resonance/artifact_crystal.h"
#include "engine/scene/world.h"
#include "engine/ui/progress_bar.h"
#include "features/artifacts/pages.h"
#include "framework/panels/in_reach.h"
#include "protocol/artifact.h"
#include "shell/toast.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/gain_animation.h"

namespace game::artifacts {
namespace {

// Shows what an attribute's value has gained.
class UIArtifactAttributeChangingAnimation : public GainAnimation {
 public:
  void Play(int32_t value, int32_t delta, Callback<> ended) {
    GainAnimation::Play({{lblDeltaAtt1, lblAtt1, static_cast<double>(value), static_cast<double>(delta)}},
                        std::move(ended));
  }

 private:
  Field<UILabel> lblDeltaAtt1{"lblDeltaAtt1"};
  Field<UILabel> lblAtt1{"lblAtt1"};
};
const ComponentClass<UIArtifactAttributeChangingAnimation> kChangeClass;

// One of the six attributes: how far its level has come, what it gives, and what the next level will give.
class UIArtifactStrengthenAttCtrl : public Component {
 public:
  void SetData(const Element& element, int32_t limit, int32_t next_value) {
    // PlayGain may have hidden the next value for an animation that still runs, so that is stopped
    // before the visibility is set afresh.
    change->Stop();
    next->SetActive(element.level < limit);
    nextValue->SetText(Format("{0:N0}", next_value));
    icon->SetImage(IconOf(element.kind));
    attributeName->SetText(TextOf(Join("propertyName", static_cast<int32_t>(element.kind))));
    part::ShowCount(lblCurValue, element.level, limit);
    // Level 4 with progress 0.5 under a limit of 10 fills 0.45 of the bar. A limit of 0 leaves it
    // empty and avoids the division.
    progress->SetValue(limit > 0 ? (element.level + element.progress) / limit : 0);
    lblAtt1->SetText(Format("{0:N0}", element.value));
  }
  // Expects SetData to have run for the new element, because it saves and later restores the
  // visibility of next that SetData chose.
  void PlayGain(const Element& before, const Element& now) {
    constexpr float kAfterRedraw = 0.3f, kSpark = 0.8f;
    if (before.level != now.level || before.progress != now.progress) spark->Play(kSpark, {});
    if (before.level < now.level) fullEffect->Play(kAfterRedraw);
    if (before.value == now.value) return;
    const bool grows_on = next->IsActive();
    next->SetActive(false);  // leaves its place to the gain
    change->Play(before.value, now.value - before.value,
                 Callback<>(this, [this, grows_on] { next->SetActive(grows_on); }));
  }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> attributeName{"attributeName"};
  Field<UILabel> lblCurValue{"lblCurValue"};
  Field<UIProgressBar> progress{"progress"};
  Field<UILabel> lblAtt1{"lblAtt1"};
  Field<Node> next{"next"};
  Field<UILabel> nextValue{"nextValue"};
  Field<UIArtifactAttributeChangingAnimation> change{"change"};
  Field<UIParticleEffect> fullEffect{"fullEffect"};
  Field<UIParticleEffect> spark{"spark"};  // at the end of the bar
};
const ComponentClass<UIArtifactStrengthenAttCtrl> kElementRowClass;

// A switch that strengthens again and again, faster and faster, until it is switched off or out of reach.
class ArtifacteEnhanceEffectCtrl : public Component {
 public:
  Callback<> onUse;

  void OnBtnClicked() { isItemPressed_ ? OnItemRelease() : OnItemPress(); }
  void OnItemPress() {
    slowTime_ = 0;
    // The first pause counts from the press, so switching on does not strengthen at once.
    preTriggerTime_ = world().Clock().real_time;
    Switch(true);
  }
  void OnItemRelease() { Switch(false); }
  // A switch that was on when it was hidden comes back switched off.
  void OnEnable() override { OnItemRelease(); }
  void OnUpdate() override {
    // Each use shortens the pause by 0.03, so it falls from 0.6 to its least, 0.3, after ten uses.
    constexpr double kFirstPause = 0.6, kFaster = 0.03, kLeastPause = 0.3;
    if (isItemPressed_ && !IsInReach(*this)) return OnItemRelease();
    const double now = world().Clock().real_time;
    if (!isItemPressed_ || now - preTriggerTime_ < std::max(kFirstPause - kFaster * slowTime_, kLeastPause))
      return;
    // Count and time are set before the call, so a handler that switches off or on again has the
    // last word.
    ++slowTime_;
    preTriggerTime_ = now;
    onUse();
  }

 private:
  void Switch(bool on) {
    isItemPressed_ = on;
    lblAutoStrength->SetText(TextOf(on ? "Artifact_Stop_Auto_Enhance" : "Artifact_Auto_Enhance"));
  }

  Field<UILabel> lblAutoStrength{"lblAutoStrength"};
  double preTriggerTime_ = 0;
  int slowTime_ = 0;
  bool isItemPressed_ = false;
};
const ComponentClass<ArtifacteEnhanceEffectCtrl, &ArtifacteEnhanceEffectCtrl::OnBtnClicked> kAutoClass;

// Raises the levels of an artifact's attributes. The server says which.
class UIArtifactStrongerPanel : public UIArtifactTabContentBase {
 public:
  void Open(const Artifact& artifact) override {
    // Close clears artifact_, so a reopened page counts as new and has no old levels to compare.
    const bool same = artifact_ == artifact;
    artifact_ = artifact;
    const std::vector<Element> before = std::exchange(elements_, ElementsOf(*artifact));
    const int32_t limit = ArtifactDataCenter::GetArtifactMaxLvByGrade(GradeOf(*artifact));
    const int32_t total = ArtifactDataCenter::GetTotalLevel(artifact);
    // The levels of another artifact are no measure for a gain, so the new ones then stand on both
    // sides and no gain plays.
    if (!same || elements_ != before) ShowElements(same ? before : elements_, limit);
    artifactTotalLv->SetText(TextOf(
        "ArtifactStrongLevel",
        ArtifactResonanceCrystalDataCenter::LevelTextChangeColor(Join(total), artifact->Key()), limit));
    // Without a price for this total, ShowCosts hides the prices and Strengthen returns before
    // sending.
    cost_ = ArtifactEnhConsumeTemplateVODataCenter::GetTemplateVO(total, false);
    const bool full = total >= limit && !HasLentLevels(*artifact);  // which may lie beyond the limit
    strengthenBtns->SetActive(!full);
    autoStrengthen->node().SetActive(!full);
    autoStrengthen->onUse = {this, &UIArtifactStrongerPanel::StrengthenByItself};
    // Otherwise the switch would go on spending on the artifact now shown.
    if (!same) autoStrengthen->OnItemRelease();
    const bool highest = IsHighestGrade(*artifact);
    stepBtn->SetActive(full && !highest);
    finished->SetActive(full && highest);
    ShowCosts(full);
  }
  void Close() override {
    autoStrengthen->OnItemRelease();
    artifact_ = nullptr;
    celebrates_ = false;
  }

  void OnBtnClick(int32_t times) { Strengthen(times, true); }
  void OnOpenStepPanel() { onLeave(ArtifactDetailIndex::Advance); }

 private:
  // While the answer is awaited, no button can be pressed.
  void Strengthen(int32_t times, bool awaits) {
    if (!artifact_ || RefusesLentLevels(*artifact_) || !cost_) return;
    // Every cost has to pass before anything is sent, and the first that fails ends it.
    for (const Reward& each : cost_->costs()) {
      if (!Cost(each).Times(Multiple(times)).Check()) return;
    }
    // Set before sending, so that the Open with the new levels finds it. The callback takes it
    // back, so that a later change is not celebrated by mistake.
    celebrates_ = true;
    ArtifactCGMessage::CG_Streng_Artifact(artifact_->Key(), times, awaits, strengthening_.Begin(0, [this] {
      celebrates_ = false;
      autoStrengthen->OnItemRelease();
    }));
  }
  // Ends where the player would have to do something else. "Stop" has to answer at any time.
  void StrengthenByItself() {
    // A use that comes while a request is under way is dropped, not queued; the switch tries again
    // after its next pause.
    if (strengthening_) return;
    const auto may_pay = [](const Reward& each) { return Cost(each).Times(Multiple(1)).Enough(); };
    const bool goes_on =
        artifact_ && !HasLentLevels(*artifact_) && cost_ && std::ranges::all_of(cost_->costs(), may_pay);
    if (!goes_on) autoStrengthen->OnItemRelease();
    // Runs even after the release above, and makes its own checks before it sends.
    Strengthen(1, false);
  }
  // How many times the single price is paid for so many strengthenings at once.
  static int32_t Multiple(int32_t times) {
    const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
    if (times == 100) return constants.artifactenhanceitemcost3;
    return times == 10 ? constants.artifactenhanceitemcost2 : constants.artifactenhanceitemcost;
  }

  // What a strengthening of this page has changed is celebrated.
  void ShowElements(const std::vector<Element>& before, int32_t limit) {
    const bool celebrates = std::exchange(celebrates_, false);
    const std::vector<Element> next = ElementsOf(*artifact_, 1);
    size_t i = 0;
    // Row i takes element i, so the rows must stand in the order of ElementsOf, and there must not
    // be more of them than elements.
    for (auto* row : node().GetComponentsInChildren<UIArtifactStrengthenAttCtrl>(Inactive::Include)) {
      // The artifact's limit is shared out evenly: with six elements, 120 allows 20 each. Whole
      // division drops any rest.
      row->SetData(elements_[i], limit / static_cast<int32_t>(std::size(kElements)), next[i].value);
      if (celebrates) row->PlayGain(before[i], elements_[i]);
      ++i;
    }
  }
  void ShowCosts(bool full) {
    const auto costs = cost_ && !full ? cost_->costs() : decltype(cost_->costs())();
    const auto prices = priceRow->GetComponentsInChildren<PriceCtrl>(Inactive::Include);
    // Slots without a cost are hidden, and costs beyond the last slot are not shown.
    for (size_t i = 0; i < prices.size(); ++i) {
      prices[i]->node().SetActive(i < costs.size());
      if (i < costs.size()) prices[i]->Show(costs[i]);
    }
  }

  Field<UILabel> artifactTotalLv{"artifactTotalLv"};
  Field<Node> priceRow{"priceRow"};
  Field<Node> strengthenBtns{"strengthenBtns"};
  Field<ArtifacteEnhanceEffectCtrl> autoStrengthen{"autoStrengthen"};
  Field<Node> stepBtn{"stepBtn"}, finished{"finished"};
  Artifact artifact_;
  std::vector<Element> elements_;
  Ptr<const ArtifactEnhConsumeTemplateVO> cost_;
  UnderWay strengthening_;
  bool celebrates_ = false;  // the next change
};
using StrongerPage = UIArtifactStrongerPanel;
const ComponentClass<StrongerPage, &StrongerPage::OnBtnClick, &StrongerPage::OnOpenStepPanel> kStrongerClass;

}  // namespace
}  // namespace game::artifacts
