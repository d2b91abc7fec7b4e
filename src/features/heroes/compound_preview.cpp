/*
 * Shows a hero beside what he becomes through a compound, and runs the caller's callback once the
 * player agrees. OnOpen keeps the callback and the name of the rare hero, then draws as much as
 * its input allows. OnClickSureBtn reads both back later and asks once more if a rare name was
 * given.
 */
#include "data/heroes/hero_data.h"
#include "data/items/quality.h"
#include "engine/base/callback_argument.h"
#include "features/heroes/growth_lines.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroCompoundShowPanel.h"
#include "protocol/common.h"
#include "shell/ask.h"
#include "tables/rows/heroes.h"
#include "widgets/heroes/hero_portrait.h"

namespace game::heroes {
namespace {

// The hero now and after its compound.
class HeroCompoundShowPanel : public PanelOf<panels::HeroCompoundShowPanel> {
 public:
  void OnOpen(Shared<HeroData> hero, Bean preview, std::string rareHero, Shared<CallbackArgument> confirmed,
              std::string ending) override {
    rare_hero_ = rareHero;
    confirmed_ = confirmed;
    const std::string leave = TextOf("Workshop_OthersLeave");
    // An empty ending leaves the plain sentence; otherwise it is added in the warning colour.
    othersLeave->SetText(
        ending.empty() ? leave : TextOf("Text_Pair", leave, MUtils::Colored(palette::kLack, ending)));
    // Without a hero only the text above is set. Without a preview the present hero is drawn too,
    // but neither the grown one nor the attributes.
    if (!hero) return;
    ShowHero(*beforHeroPortrait, hero->heroTmpl, *hero->heroServerData);
    if (!preview) return;
    ShowGrownHero(*guest, *heroName, preview->heroId);
    ShowHero(*afterHeroPortrait, HeroTemplateVODataCenter::GetTemplateVO(preview->heroId, false), *preview);
    attributes->Show(GrowthOf(*hero->heroServerData), GrowthOf(*preview));
  }
  void OnClose() override { confirmed_ = nullptr; }

  KXTask<> OnClickSureBtn() {
    if (!rare_hero_.empty()) {
      const auto asking = Ask(TextOf("HeroCompoundPanel_tips", rare_hero_));
      const bool agreed = co_await asking;
      // A refusal leaves the panel open and the callback uncalled.
      if (!agreed) co_return;
    }
    // The callback is copied before closing, since OnClose empties confirmed_. It runs after
    // ClosePanel, and a null one is skipped.
    const auto confirmed = confirmed_;
    ClosePanel();
    if (confirmed) confirmed->Call();
  }

 private:
  static void ShowHero(HeroPortraitCtrl& portrait, Ptr<const HeroTemplateVO> row,
                       const HeroAttributeBean& record) {
    // The lookup for the preview's hero may find no row; the portrait then stays as it was.
    if (!row) return;
    portrait.SetPortrait(*row, &record);
    portrait.SetLevel(record.lv, "", record.key);
    portrait.SetSourceType(ItemInfo::HeroSourceType{record.isTrial});
  }

  Field<UIModel> guest{"guest"};
  Field<UILabel> heroName{"heroName"};
  Field<HeroPortraitCtrl> beforHeroPortrait{"beforHeroPortrait"};
  Field<HeroPortraitCtrl> afterHeroPortrait{"afterHeroPortrait"};
  Field<UILabel> othersLeave{"othersLeave"};
  Field<GrowthLines> attributes{"attributes"};
  std::string rare_hero_;
  Shared<CallbackArgument> confirmed_;
};
const PanelClass<HeroCompoundShowPanel, &HeroCompoundShowPanel::OnClickSureBtn> kPreviewPanel(
    panels::HeroCompoundShowPanel);
const PanelSample kPreviewSample(
    panels::HeroCompoundShowPanel,
    {.player = "veteran", .args = [] {
       return Args{SampleHero(), SampleGrowth(0, true), "", MakeShared<CallbackArgument>()};
     }});

}  // namespace
}  // namespace game::heroes
