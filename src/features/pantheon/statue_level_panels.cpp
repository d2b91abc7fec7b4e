/*
 * Shows a statue's level with its skill and price, asks the server to raise it, and celebrates the
 * result. `UpdateData` draws the first panel from the data center, and `OnLevelUpClick` sends the
 * request after noting the quality of the first material. The server's word arrives in
 * `StatueUplvSucc`, which picks an effect by that quality and starts `Celebrate`; this one opens
 * the second panel at its end. The second panel takes nothing from the first: it reads the levels
 * and powers before and after from `sulInfo` in the pantheon's state.
 */
#include "data/heroes/hero_texts.h"
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/PantheonDataUpdate.h"
#include "data_types/PantheonStatueUplvDataUpdate.h"
#include "features/pantheon/common.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIPantheonInfoPanel.h"
#include "panels/UIStatueUpLvSuccessPanel.h"
#include "tables/rows/skills.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/named_effect.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::pantheon {
namespace {

// Raises the level of a statue, with which it opens.
class PantheonStatueInfoUI : public PanelOf<panels::UIPantheonInfoPanel> {
 public:
  PantheonStatueInfoUI() { isFullscreen = true; }

  void OnOpen(int32_t statue) override {
    statue_id_ = statue;
    Watch({EmDataType::PantheonDataUpdate, EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO},
          &PantheonStatueInfoUI::UpdateData);
    Listen(EmDataType::PantheonStatueUplvDataUpdate, &PantheonStatueInfoUI::StatueUplvSucc);
  }

  void OnLevelUpClick() {
    // The quality is noted before the request goes out. Once the level has risen, `Costs` reads
    // the row of the new level, whose first material may be another one.
    const auto costs = Costs();
    if (costs.empty()) return;
    material_quality_ = AppearanceOf(costs[0].kind, costs[0].id).grade;
    PantheonCGMessage::CG_Statue_Uplv_Info(statue_id_, true);
  }
  // The reason stands beside the button, unless something is lacking.
  void OnRefused() { CheckCosts(Costs()); }
  // The index has to match the order in which `UpdateData` hands the price fields to `ShowCosts`:
  // the first cost belongs to `needItem1`, the second to `needItem2`.
  void ObtainItem1() { ShowSource(Costs(), 0); }
  void ObtainItem2() { ShowSource(Costs(), 1); }

 private:
  // What plays by the quality of the first material, from purple on.
  static constexpr int32_t kPurple = 3;
  // Indexed by the quality less `kPurple`: quality 3 plays the first name, 4 the second and 5 the
  // third. A name added at the end extends the range of qualities that `StatueUplvSucc` accepts.
  static constexpr std::string_view kCelebrations[] = {"StatueRisesPurple", "StatueRisesRed",
                                                       "FxRisingStars"};

  void UpdateData() {
    const auto statue = PantheonDataCenter::GetStatue(statue_id_);
    // Without the statue or its row the panel keeps what it showed before.
    if (!statue || !statue->statueTmpl) return;
    const statueTemplateVO& row = *statue->statueTmpl;
    const int32_t level = statue->servStatueData()->statueLv;
    skillEffects->SetText(FurtherEffectLines(*statue));
    statueName->SetText(Join(TextOf(row.nameKey), " +", level));
    statueTex->SetTexture(row.texture);
    // A level without a skill leaves the skill's fields untouched. The test also guards
    // `SkillOutlook`, which uses the skill of this level without a check of its own.
    if (const auto skill = SkillAt(row.id, level)) {
      skilIcon->SetInfo({.imageID = skill->iconId, .grade = row.quality});
      skillName->SetText(TextOf(skill->nameId));
      skillTypeLbl->SetText(MUtils::GetSkillTypeDesc(skill->skillType));
      skillDesc->SetText(SkillOutlook(row, level));
    }

    // At the limit there is no next level, so the growth line gets an empty second value and the
    // tip takes the place of the group that raises the level.
    const bool at_limit = level >= row.lvLimit;
    growth->Show(TextOf("Heroes_Level"), Join(level), at_limit ? "" : Join(level + 1),
                 AttributeLine::kLevelImage);
    maxLvGroup->SetActive(!at_limit);
    maxLvTip->SetActive(at_limit);
    ShowCosts(Costs(), *needItem1, *needItem2);
    // The button follows this check alone, while the text beside it names a reason for two of its
    // answers. `PartsTooLow` asks for one more than the present part level, so parts at 4 ask for
    // 5, and is kept silent at the limit, where better parts would not help. Other answers leave
    // the text empty.
    const GrowthCheck check = statue->CanLevelUp();
    lvUpBtn->SetIsEnabled(check == GrowthCheck::Yes);
    part::ShowText(partLvNotEnough, {check == GrowthCheck::No ? TextOf("statueTips119")
                                     : check == GrowthCheck::PartsTooLow && !at_limit
                                         ? TextOf("statueTips59", statue->GetPartLevel() + 1)
                                         : ""});
  }

  // What the skill does, and what the next level makes of it.
  static std::string SkillOutlook(const statueTemplateVO& statue, int32_t level) {
    // Relies on the caller having found a skill at this level; a null one would be dereferenced
    // here.
    const std::string now = TextOf(SkillAt(statue.id, level)->descId);
    // Null at the limit, and also where the next level has no skill; then the present text stands
    // alone.
    const auto next = level < statue.lvLimit ? SkillAt(statue.id, level + 1) : nullptr;
    if (!next) return now;
    const std::string then = TextOf(next->descId);
    // If the next level's skill reads the same as now, the hint of the present level's row tells
    // what changes instead. That row exists, as `SkillAt` has already found the skill through it.
    const std::string outlook =
        then != now ? then : TextOf(PantheonDataCenter::GetStatueLvTmpl(statue.id, level)->nextSkillTips);
    return Join(TextOf("statueTips156", now), "\n",
                MUtils::Colored(palette::kGain, TextOf("statueTips152", outlook)));
  }

  // The price of the next level stands in the row of the present one: a statue at level 4 pays
  // what row 4 asks. Without a statue or a row the list is empty, which `OnLevelUpClick` takes as
  // nothing to do.
  Rewards Costs() const {
    const auto statue = PantheonDataCenter::GetStatue(statue_id_);
    const auto row = statue
                         ? PantheonDataCenter::GetStatueLvTmpl(statue_id_, statue->servStatueData()->statueLv)
                         : nullptr;
    return row ? Rewards(row->costs()) : Rewards();
  }

  // Common materials, and the very rarest, are not celebrated.
  void StatueUplvSucc(const Value& told) {
    // Quality 2 gives -1 and quality 6 gives 3, both outside the three names, while 4 gives 1.
    // Leaving here also leaves out the success panel, since `Celebrate` is what opens it.
    const int32_t place = material_quality_ - kPurple;
    if (told.IsNone() || place < 0 || place >= std::ssize(kCelebrations)) return;
    // Has to be set before the routine starts, which plays this very effect.
    upLvEffect->uiEffectName = std::string(kCelebrations[place]);
    StartRoutine(Celebrate());
  }
  // In the light of the material.
  Routine Celebrate() {
    // The glow is numbered one below the quality, so a material of quality 3 takes glow 2.
    PlayNamed(*materialGlow, PantheonDataCenter::GetQualityEffectName(GlowOf(material_quality_)));
    // The stars rise twice, so that the picture never stands still.
    for (const float seconds : {1.8f, 1.2f}) {
      // Each run is awaited before the next one starts, and the panel opens after the second.
      Routine playing = PlayUndisturbed(upLvEffect, seconds);
      co_await std::move(playing);
    }
    materialGlow->Clear();
    Open(panels::UIStatueUpLvSuccessPanel);
  }

  Field<UITextureCtrl> statueTex{"statueTex"};
  Field<UILabel> statueName{"chosenName"};
  Field<UIIconCtrl> skilIcon{"skilIcon"};
  Field<UILabel> skillName{"skillName"};
  Field<UILabel> skillTypeLbl{"skillType"};
  Field<UILabel> skillDesc{"skillDesc"};
  Field<UILabel> skillEffects{"skillEffects"};
  Field<AttributeLine> growth{"growth"};
  Field<UILabel> partLvNotEnough{"partLvNotEnough"};
  Field<PriceCtrl> needItem1{"needItem1"};
  Field<PriceCtrl> needItem2{"needItem2"};
  Field<UIButton3> lvUpBtn{"lvUpBtn"};
  Field<Node> maxLvGroup{"maxLvGroup"};
  Field<Node> maxLvTip{"maxLvTip"};
  Field<UIParticleEffect> upLvEffect{"upLvEffect"};
  Field<UIParticleEffect> materialGlow{"materialGlow"};
  // The quality is written at the click and read when the answer comes, so it has to outlast the
  // request.
  int32_t statue_id_ = 0, material_quality_ = 0;
};

// Compares the statue before and after the last level-up.
class PantheonStatueUpLevelSuccessUI : public PanelOf<panels::UIStatueUpLvSuccessPanel> {
 public:
  void OnOpen() override {
    const auto& growth = PantheonDataCenter::State().sulInfo;
    // Before any level-up there is no `sulInfo`, and the panel then stays as its layout has it.
    const auto row = growth ? statueTemplateVODataCenter::GetTemplateVO(growth->statueId, false) : nullptr;
    if (!row) return;
    statueTex->SetTexture(row->texture);
    statueName->SetText(TextOf(row->nameKey));
    level->Show(TextOf("Heroes_Level"), Join(growth->startLv), Join(growth->endLv),
                AttributeLine::kLevelImage);
    power->Show(TextOf("Pantheon_Power"), Format("{0:N0}", growth->startPower),
                Format("{0:N0}", growth->endPower), AttributeLine::kPowerImage);
    std::vector<std::string> effects;
    const auto skill = SkillAt(row->id, growth->endLv), before = SkillAt(row->id, growth->startLv);
    // The old icon appears only when both levels have a skill and the icons differ. A skill that
    // merely grew stronger under the same picture shows one icon.
    const bool looks_new = skill && before && skill->iconId != before->iconId;
    skillBefore->SetActive(looks_new);
    if (looks_new) oldSkillIcon->SetInfo({.imageID = before->iconId, .grade = row->quality});
    skillIcon->SetShown(bool(skill));
    if (skill) {
      skillIcon->SetInfo({.imageID = skill->iconId, .grade = row->quality});
      effects.emplace_back(skill->descId);
    }
    // Only what this level-up has opened: going from 4 to 5 adds effects that stand at 5, not
    // those of 4.
    std::ranges::move(OpenedEffects(*row, growth->startLv, growth->endLv), std::back_inserter(effects));
    // A lone effect is shown as plain text; several, or none, go through `EffectLines`.
    skillEffects->SetText(effects.size() == 1 ? TextOf(effects[0]) : EffectLines(effects, *row));
  }

 private:
  Field<UITextureCtrl> statueTex{"statueTex"};
  Field<UILabel> statueName{"chosenName"};
  Field<AttributeLine> level{"level"};
  Field<AttributeLine> power{"power"};
  Field<Node> skillBefore{"skillBefore"};
  Field<UIIconCtrl> oldSkillIcon{"oldSkillIcon"};
  Field<UIIconCtrl> skillIcon{"skillIcon"};
  Field<UILabel> skillEffects{"skillEffects"};
};

const PanelClass<PantheonStatueInfoUI, &PantheonStatueInfoUI::OnLevelUpClick,
                 &PantheonStatueInfoUI::OnRefused, &PantheonStatueInfoUI::ObtainItem1,
                 &PantheonStatueInfoUI::ObtainItem2>
    kLevelPanel(panels::UIPantheonInfoPanel);
const PanelClass<PantheonStatueUpLevelSuccessUI> kStatueRaisedPanel(panels::UIStatueUpLvSuccessPanel);
const PanelSample kLevelSample(panels::UIPantheonInfoPanel,
                               {.player = "veteran", .args = [] { return Args{1}; }});
// The panel stays blank without a level-up to compare, so the sample asks for one of statue 1
// first.
const PanelSample kStatueRaisedSample(panels::UIStatueUpLvSuccessPanel,
                                      {.player = "veteran",
                                       .before = [] { PantheonCGMessage::CG_Statue_Uplv_Info(1, true); }});

}  // namespace
}  // namespace game::pantheon
