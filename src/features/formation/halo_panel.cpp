/*
 * Draws halos in two forms: one icon for a team, and a panel that lists them all with their
 * bonuses. Both rely on the result that CommonFormation holds for each side. ShowHalo computes it
 * and then reads the icon back, whereas HaloLines only reads it, so whoever opens the panel must
 * have computed the right team's halo beforehand. HaloLines turns table rows into finished texts,
 * and the grid's cells merely display them.
 */
#include "features/formation/halo_panel.h"

#include <cmath>

#include "data/formation/common_formation.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIAuroraPanel.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "tables/rows/base.h"
#include "tables/rows/formation.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"

namespace game::formation {
namespace {

// A halo in the list. A fixed one always counts.
struct HaloLine : Record {
  enum class State { Inactive, Active, Fixed };
  std::string icon, description, first_bonus, second_bonus, addition;
  // Lines built from the fixed table keep this default; HaloLines overwrites it for the others.
  State state = State::Fixed;
};

// A template because two unrelated row types share these column names. An empty text key gives an
// empty bonus. Each dark level adds its constant to the value: at level 2 with 5 per level, a
// percentage value of 10 is shown as if it were 20.
template <class Row>
Shared<HaloLine> LineOfHalo(const Row& row, int32_t dark_level) {
  const auto bonus = [&](std::string_view key, int32_t type, int32_t value, int32_t per_level) {
    return key.empty() ? "" : TextOf(key, HaloBonusText(type, value, dark_level * per_level));
  };
  const auto line = MakeShared<HaloLine>();
  line->icon = row.auroraIcon;
  line->description = TextOf(row.auroraDes);
  line->first_bonus =
      bonus(row.auroraDes1, row.type1, row.value1, StaticDataCenter::GetConstVO()->aurora_dark_attValue);
  line->second_bonus =
      bonus(row.auroraDes2, row.type2, row.value2, StaticDataCenter::GetConstVO()->aurora_dark_hpValue);
  return line;
}

std::vector<Shared<HaloLine>> HaloLines(bool self) {
  std::vector<Shared<HaloLine>> lines;
  for (const AuroraTemplateVO& row : AuroraTemplateVODataCenter::All()) {
    const bool active = row.ID == CommonFormation::GetAuroraID(self);
    // Only the active halo gets the dark level; the others show their plain table values. The
    // reference points to the line itself, not to the vector's element, so it doesn't depend on
    // the vector's storage.
    HaloLine& line =
        *lines.emplace_back(LineOfHalo(row, active ? CommonFormation::GetAuroraDarkNum(self) : 0));
    line.state = active ? HaloLine::State::Active : HaloLine::State::Inactive;
    if (!active) continue;
    // Replaces the table's icon with the one ShowHalo uses, so that panel and team row agree.
    line.icon = CommonFormation::GetAuroraIcon(self);
    if (const int32_t dark_level = CommonFormation::GetAuroraDarkNum(self); dark_level > 0)
      line.addition = TextOf("halo_with_moon",
                             PercentText(dark_level * StaticDataCenter::GetConstVO()->aurora_dark_attValue));
  }
  for (const AuroraFixedCampTemplateVO& row : AuroraFixedCampTemplateVODataCenter::All()) {
    lines.emplace_back(LineOfHalo(row, 0))->addition =
        row.auroraAddDes.empty() ? "" : TextOf(row.auroraAddDes);
  }
  return lines;
}

}  // namespace

void ShowHalo(UISprite& icon, std::span<const int32_t> heroIds, bool self) {
  // Has to come before GetAuroraIcon, which reads what this call computed for the side.
  const bool has_halo = CommonFormation::CheckHaloEffectID(heroIds, self) != nullptr;
  const auto plainest = AuroraTemplateVODataCenter::GetTemplateVO(1, false);
  // Without a halo the icon of row 1 is shown in grey. If that row is missing too, the sprite
  // keeps its picture and is only greyed.
  if (has_halo || plainest)
    icon.SetSprite(has_halo ? CommonFormation::GetAuroraIcon(self) : std::string(plainest->auroraIcon));
  icon.SetGray(!has_halo);
  if (const Ref<Node> glow = icon.node().Find("haloGlow")) glow->SetActive(has_halo);
}

std::string HaloBonusText(int32_t type, int32_t value, int32_t dark_bonus) {
  constexpr int32_t kAsPercentage = 1;
  if (type != kAsPercentage) return std::to_string(value);
  // Rounds before the cast, since float products can fall just short: 28.9999 becomes 29%, where
  // the cast alone would give 28%. Under the default rounding mode a half goes to the even number,
  // so 12.5 becomes 12%.
  return Join(TruncTo<int32_t>(std::nearbyint(StaticDataCenter::GetPercent(value + dark_bonus) * 100.f)),
              "%");
}

class AuroraItemCtrl : public UISuperGridItemCtrl {
 public:
  // Sets every widget each time, empty texts included, so nothing remains from a line shown
  // before. A fixed halo is neither grey like an inactive one nor coloured and marked like the
  // active one.
  void SetInfo() override {
    const auto line = Data<HaloLine>();
    const bool active = line->state == HaloLine::State::Active;
    iconSp->SetSprite(line->icon);
    iconSp->SetGray(line->state == HaloLine::State::Inactive);
    descLbl->SetText(line->description);
    addDescLbl->SetText(line->addition);
    buff1Lbl->SetText(line->first_bonus);
    buff2Lbl->SetText(line->second_bonus);
    for (UILabel* bonus : {buff1Lbl.Get(), buff2Lbl.Get()})
      bonus->SetColor(active ? palette::kGain : palette::kQuiet);
    activeMark->SetActive(active);
  }

 private:
  Field<UISprite> iconSp{"iconSp"};
  Field<UILabel> descLbl{"descLbl"};
  Field<UILabel> addDescLbl{"addDescLbl"};
  Field<UILabel> buff1Lbl{"buff1Lbl"};
  Field<UILabel> buff2Lbl{"buff2Lbl"};
  Field<Node> activeMark{"activeMark"};
};

// Every halo, with the one lit that was computed last for the side.
class AuroraPanel : public PanelOf<panels::UIAuroraPanel> {
 public:
  void OnOpen(int32_t side) override {
    Keep(PauseFight());
    // Any side other than kOwnSide is read as the opponent's.
    grid->SetInfoList(HaloLines(side == kOwnSide), item);
  }

 private:
  Field<UISuperGrid> grid{"grid"};
  Field<AuroraItemCtrl> item{"item"};
};

static const ComponentClass<AuroraItemCtrl> kHaloCellClass;
static const PanelClass<AuroraPanel> kHaloPanel(panels::UIAuroraPanel);
static const PanelSample kHaloSample(
    panels::UIAuroraPanel, {.args = [] {
      // The panel computes nothing itself, so the sample has to do it first.
      CommonFormation::CheckHaloEffectID(std::array{10023, 10182, 10202}, true);
      return Args{kOwnSide};
    }});

}  // namespace game::formation
