/*
 * Shows the list of statues and a page for the chosen one, from which it is woken, given parts and
 * sent on to be strengthened. The same screen serves for another player's statues, and then the
 * actions that change or request anything are switched off. Updates lead to a full redraw, which
 * keeps the chosen statue if it still exists and passes it to the same selection step that a tap
 * uses. Waking and installing run as routines, one at a time; while a statue is being woken the
 * page keeps its old look, and the redraw is made up for afterwards.
 */
#include <algorithm>

#include "data/heroes/hero_texts.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/PantheonDataUpdate.h"
#include "enums/items.h"
#include "features/pantheon/part_slot.h"
#include "features/pantheon/tips.h"
#include "features/recruit/public/featured.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DirectionalRecruitPanel.h"
#include "panels/UIPantheonDecomposePanel.h"
#include "panels/UIPantheonInfoPanel.h"
#include "panels/UIPantheonMainUIPanel.h"
#include "panels/UIStatuePartsUplvPanel.h"
#include "protocol/send.h"
#include "shell/toast.h"
#include "tables/rows/skills.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/named_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::pantheon {
namespace {

// Asked at each action instead of being stored at opening, as the shared state decides whose
// statues are on view.
bool IsOwn() { return PantheonDataCenter::State().crtPDT == PantheonDataType::PDT_Self; }

// A statue in the list, which holds PantheonStatue.
class PantheonStatueIconItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto statue = Data<PantheonStatue>();
    if (!statue->statueTmpl) return;
    const bool awake = statue->servStatueData()->isEnable == 1;
    statueIcon->SetInfo({.imageID = statue->statueTmpl->icon, .grade = statue->statueTmpl->quality});
    statueIcon->SetGray(!awake);
    statueName->SetText(TextOf(statue->statueTmpl->nameKey));
    part::ShowText(lvLbl, {awake ? TextOf("Level_Short", statue->servStatueData()->statueLv) : ""});
    lockObj->SetActive(!awake);
    // The dot calls for an action, so it is kept for the player's own statues. One of three
    // reasons is enough, and the last concerns parts, not levels.
    redpoint->SetActive(IsOwn() && (statue->CanLevelUp() == GrowthCheck::Yes || statue->HasLevelUp() ||
                                    statue->HasCouldActivePart()));
    // The cell is filled again at each redraw, so the selection has to be restored from the grid's
    // own record.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { selectFrame->SetActive(selected); }

 private:
  Field<UIIconCtrl> statueIcon{"statueIcon"};
  Field<UILabel> statueName{"statueName"};
  Field<UILabel> lvLbl{"lvLbl"};
  Field<Node> lockObj{"lockObj"};
  Field<Node> redpoint{"redpoint"};
  Field<Node> selectFrame{"selectFrame"};
};

// The statues of the player, or of somebody whom he visits.
class PantheonMainUI : public PanelOf<panels::UIPantheonMainUIPanel> {
 public:
  PantheonMainUI() { isFullscreen = true; }

  void OnOpen() override {
    // Forgets the choice of an earlier opening. Id 0 is meant to match no statue, so that the
    // first Redraw picks one.
    statue_id_ = 0;
    // An earlier opening may have ended in the middle of a waking; with the flag still set, Select
    // would never refresh the page.
    waking_ = false;
    statueGrid->SetItemCallbackAction(
        [this](UISuperGridItemCtrl& cell) { Select(*cell.Data<PantheonStatue>()); });
    for (const Ref<PantheonPartIconItem>& slot : Slots())
      slot->onClick = {this, &PantheonMainUI::OnSlotClick};
    ownTools->SetActive(IsOwn());
    AskWith(&PantheonMainUI::AskForOwn);
    Watch({EmDataType::PantheonDataUpdate, EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO},
          &PantheonMainUI::Redraw);
  }
  // A covered screen has lost its effects.
  void OnResume() override {
    // If the screen was covered during a waking, the held-back redraw is made up for here. The
    // exchange clears the flag first, because Redraw would otherwise leave out the very part that
    // is missing.
    if (std::exchange(waking_, false)) Redraw();
  }
  // The choice of whose statues to show is shared state, so a visit has to be undone when the
  // screen closes.
  void OnClose() override { PantheonDataCenter::ReturnToOwn(); }

  void AskForOwn() {
    if (IsOwn()) PantheonCGMessage::CG_Show_Pantheon_Info(false);
  }
  void ActiveBtnClick() {
    const auto statue = Chosen();
    // Shares its check for a pending request with the slots, so a statue cannot be woken while a
    // part is being installed.
    if (!IsOwn() || !statue || IsAsking()) return;
    // Three states: without the parts there is only a message, with them the waking starts, and a
    // statue that is already awake does nothing.
    if (statue->ActiveState() == StatuePartSlotStatus::SPSS_None) return Toast("Pantheon_PartsMissing");
    if (statue->ActiveState() == StatuePartSlotStatus::SPSS_Has) asking_ = StartRoutine(Wake(statue->Id()));
  }
  void LevelUpBtnClick() {
    if (IsOwn()) Open(panels::UIPantheonInfoPanel, statue_id_);
  }
  void GetBtnClick() {
    constexpr int32_t kStatueTab = 2;
    if (IsOwn() && CheckNoDebt(recruit::kCampRecruitFunction))
      Open(panels::DirectionalRecruitPanel, kStatueTab);
  }
  void ResloveBtnClick() {
    if (IsOwn()) Open(panels::UIPantheonDecomposePanel);
  }
  void PantheonTipsClick() {
    // The tip is worth opening if there is either an attribute or a skill effect; only when both
    // are empty does the message take its place.
    if (PantheonDataCenter::TotalAttribute().empty() && PantheonDataCenter::TotalSkillEffect().empty())
      return Toast("statueTips114");
    ShowPantheonTip();
  }
  void StatueTipsClick() {
    const auto statue = Chosen();
    if (!statue) return;
    if (statue->combineAttrBlocks().empty() && statue->affectSkillEffs().empty())
      return Toast("statueTips115");
    ShowStatueTip(statue_id_);
  }
  void OnSkillClick() {
    if (Chosen()) ShowStatueSkillTip(statue_id_);
  }

 private:
  std::vector<Ref<PantheonPartIconItem>> Slots() const {
    const auto slots = parts->GetComponentsInChildren<PantheonPartIconItem>(Inactive::Include);
    return {slots.begin(), slots.end()};
  }
  // Looked up by id at each call, so the panel holds on to no statue from before an update. The
  // result can be empty, for instance before the first choice.
  Shared<PantheonStatue> Chosen() const { return PantheonDataCenter::GetStatue(statue_id_); }
  bool IsAsking() const { return asking_ && !asking_->Done(); }

  void Redraw() {
    const auto& statues = PantheonDataCenter::PantheonStatueList();
    // With no statues the page is hidden and the rest is skipped, because the choice below takes
    // an entry of the list.
    page->SetActive(!statues.empty());
    statueGrid->SetInfoList(statues, statueItem);
    pantheonFight->SetText(TextOf("statueTips3", PantheonDataCenter::TotalFight()));
    if (statues.empty()) return;
    // A new choice is made only when the old one is gone, so an update does not throw the player
    // back to another statue. It falls on the first statue that can be strengthened; a negative
    // index, such as -1, becomes 0 and so means the first in the list.
    if (!Chosen())
      statue_id_ = statues[static_cast<size_t>(std::max(0, PantheonDataCenter::FirstCanLevelUp()))]->Id();
    Select(*Chosen());
  }

  void Select(const PantheonStatue& statue) {
    if (!statue.statueTmpl) return;
    statue_id_ = statue.Id();
    statueGrid->SelectItem(IndexWhere(PantheonDataCenter::PantheonStatueList(),
                                      [&](const auto& each) { return each->Id() == statue_id_; }));
    // Slots are numbered from 1 in the order of the child nodes, with hidden ones included, so
    // moving a node in the layout changes which part it shows.
    int32_t site = 0;
    for (const Ref<PantheonPartIconItem>& slot : Slots()) slot->SetData(statue, ++site);
    // During a waking the list and the slots follow the data at once, but the look of the statue
    // waits for the effect.
    if (!waking_) Refresh(statue);
  }

  void Refresh(const PantheonStatue& statue) {
    const statueTemplateVO& row = *statue.statueTmpl;
    const StatueInfoNData& record = *statue.servStatueData();
    const auto state = statue.ActiveState();
    // Only an active statue counts as awake. One that has its parts but has not been woken still
    // appears dim, without a level.
    const bool awake = state == StatuePartSlotStatus::SPSS_Active;
    statueTex->SetTexture(row.texture);
    statueTex->uiTexture().SetColor(awake ? Color{1, 1, 1, 1} : Color::Hex(kAsleep));
    KeepPlaying(*circle, PantheonDataCenter::GetQualityStatueEffect(GlowOf(row.quality)));
    halo->SetColor(MUtils::GetQualityColor(row.quality).WithAlpha(awake ? 0.55f : 0.2f));
    statueFight->SetText(Format("{0:N0}", statue.Fight()));
    statueName->SetText(awake ? Join(TextOf(row.nameKey), " +", record.statueLv) : TextOf(row.nameKey));

    // Worked out once, so that the skill text, the button, its dot and the tip agree.
    const GrowthCheck growth = statue.CanLevelUp();
    ShowSkill(row, record.statueLv, growth == GrowthCheck::AtLimit);
    skillEffects->SetText(FurtherEffectLines(statue));

    // One of three things is offered: a sleeping statue can be woken, though the button works only
    // when its parts are there; an awake one can be strengthened; and one at its limit gets a text
    // instead of the level button.
    activeBtn->SetShown(!awake);
    activeBtn->SetIsEnabled(state == StatuePartSlotStatus::SPSS_Has);
    wakeDot->SetActive(state == StatuePartSlotStatus::SPSS_Has);
    levelUpBtn->SetShown(awake && growth != GrowthCheck::AtLimit);
    levelUpObj->SetActive(growth == GrowthCheck::Yes);
    part::ShowText(maxLvTip, {growth == GrowthCheck::AtLimit ? TextOf("statueTips54") : ""});
    // Hides the buttons' background on a visit; the handlers check for the owner as well.
    btnBg->SetActive(IsOwn());
  }

  void ShowSkill(const statueTemplateVO& statue, int32_t level, bool at_limit) {
    // Used below without a check of its own: a skill found for this level is taken to mean that
    // the level's row exists too.
    const auto row = PantheonDataCenter::GetStatueLvTmpl(statue.id, level);
    const auto skill = SkillAt(statue.id, level);
    skillLine->SetActive(bool(skill));
    if (!skill) return;
    skilIcon->SetInfo({.imageID = skill->iconId, .grade = statue.quality});
    skillName->SetText(TextOf(skill->nameId));
    skillType->SetText(
        Join(MUtils::GetSkillTypeDesc(skill->skillType), " · ", TextOf("Level_Short", row->lvl)));
    std::string text = TextOf("statueTips156", TextOf(skill->descId));
    // The preview speaks of the next level, so it is left out at the limit.
    if (!at_limit) text += "\n" + TextOf("statueTips152", TextOf(row->nextSkillTips));
    skillDesc->SetText(text);
  }

  void OnSlotClick(PantheonPartIconItem& slot) {
    using enum PantheonPartIconItem::SlotState;
    if (!IsOwn() || !slot.Part()) return;
    const statuePartsTemplateVO& part = *slot.Part();
    // What a tap does depends on the slot: an installed part opens its upgrade, a missing one
    // shows where to get it, and one that is ready is installed. Only the last sends a request, so
    // only it waits for an earlier one to finish.
    if (slot.State() == SS_Inst) Open(panels::UIStatuePartsUplvPanel, part.statueId, part.id);
    if (slot.State() == SS_Empty) Cost(EItemType::StatuePart, part.id, 1).ShowOrigin();
    if (slot.State() == SS_Active && !IsAsking()) asking_ = StartRoutine(Install(&slot, part));
  }

  // What follows a request belongs to its own outcome: a refusal celebrates nothing, now or later.
  Routine Install(Ref<PantheonPartIconItem> slot, const statuePartsTemplateVO& part) {
    // The part is read only here, before the wait. The slot is needed after it as well, and is
    // therefore held as a Ref and not as a plain reference.
    const auto placing =
        Send(PantheonCGMessage::CG_Equip_Part, part.statueId, part.statuePartsPlace, part.id);
    const auto placed = co_await placing;
    if (!placed) co_return;
    slot->PlayInstalled();
    Toast("pantheon_part_equip");
  }
  Routine Wake(int32_t statueId) {
    // Set before the request goes out, because the data update may arrive before the answer. Its
    // Redraw would then show the statue awake ahead of the effect.
    waking_ = true;
    const auto asking = Send(PantheonCGMessage::CG_Enable_Statue, statueId);
    const auto woken = co_await asking;
    if (woken) {
      // A refusal skips the effect of 2.5 seconds but not the steps after it.
      Routine playing = PlayUndisturbed(activeEffect, 2.5f);
      co_await std::move(playing);
    }
    // Cleared before Redraw, or Select would skip Refresh once more. Both outcomes come through
    // here, so a refusal does not leave the page frozen.
    waking_ = false;
    Redraw();
  }

  static constexpr uint32_t kAsleep = 0x858EC6;

  Field<UILabel> pantheonFight{"pantheonFight"};
  Field<UISuperGrid> statueGrid{"statueGrid"};
  Field<PantheonStatueIconItem> statueItem{"statueItem"};
  Field<Node> page{"statuePage"};  // all that belongs to the chosen statue
  Field<Node> parts{"parts"};
  Field<UITextureCtrl> statueTex{"statueTex"};
  Field<UISprite> halo{"halo"};
  Field<UIParticleEffect> circle{"circle"};
  Field<UILabel> statueFight{"statueFight"};
  Field<UILabel> statueName{"chosenName"};
  Field<Node> skillLine{"skillLine"};
  Field<UIIconCtrl> skilIcon{"skilIcon"};
  Field<UILabel> skillName{"skillName"};
  Field<UILabel> skillDesc{"skillDesc"};
  Field<UILabel> skillType{"skillType"};
  Field<UILabel> skillEffects{"skillEffects"};
  Field<Node> ownTools{"ownTools"};
  Field<UIButton3> levelUpBtn{"levelUpBtn"};
  Field<UIButton3> activeBtn{"activeBtn"};
  Field<Node> wakeDot{"wakeDot"};
  Field<Node> levelUpObj{"levelUpObj"};
  Field<Node> btnBg{"btnBg"};
  Field<UILabel> maxLvTip{"maxLvTip"};
  Field<UIParticleEffect> activeEffect{"wakeEffect"};
  int32_t statue_id_ = 0;
  bool waking_ = false;  // the statue keeps its old look until the effect has played
  // The last waking or installing, empty until the first one; IsAsking treats empty and finished
  // alike.
  Shared<RoutineRun> asking_;
};

const ComponentClass<PantheonStatueIconItem> kStatueItemClass;
const PanelClass<PantheonMainUI, &PantheonMainUI::ActiveBtnClick, &PantheonMainUI::LevelUpBtnClick,
                 &PantheonMainUI::GetBtnClick, &PantheonMainUI::ResloveBtnClick,
                 &PantheonMainUI::PantheonTipsClick, &PantheonMainUI::StatueTipsClick,
                 &PantheonMainUI::OnSkillClick>
    kMainPanel(panels::UIPantheonMainUIPanel);
const PanelSample kMainSample(panels::UIPantheonMainUIPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::pantheon
