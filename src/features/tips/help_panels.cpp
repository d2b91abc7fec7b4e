#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_reveal.h"
#include "engine/ui/scroll_view.h"
#include "enums/guide.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AllStarPreheatingHelpPanel.h"
#include "panels/UIFateTriggerPanel.h"
#include "panels/UIHelpPanel.h"
#include "shell/format_time.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/fate_cells.h"

namespace game::tips {
namespace {

// A help text on a page of its own. Opened with [text], or with [format, milliseconds for its {0}], and
// perhaps with another title.
class UIHelpPanel : public PanelOf<panels::UIHelpPanel> {
 public:
  UIHelpPanel() { nLayer = 4; }  // above the dialogs that it explains
  void OnOpen(std::string text, Value time, std::string title) override {
    ribbon->SetText(title.empty() ? TextOf("Help_Title") : title);
    // Scripts and tables give the time as either kind of whole number.
    lblHelpInfo->SetText(time.IsNone() ? text : Format(text, TimeLeftText(time.Or(int64_t{time.Or(0)}))));
    scrollView->ResetPosition();
  }

 private:
  Field<UILabel> ribbon{"title"};
  Field<UILabel> lblHelpInfo{"lblHelpInfo"};
  Field<UIScrollView> scrollView{"scrollView"};
};

// The rules of the all-star contest, which its layout writes.
class UIAllStarPreheatHelpPanel : public PanelOf<panels::AllStarPreheatingHelpPanel> {
 public:
  void OnOpen() override { scrollView->ResetPosition(); }

 private:
  Field<UIScrollView> scrollView{"scrollView"};
};

// The bonds that have just become active.
class UIFateTriggerPanel : public PanelOf<panels::UIFateTriggerPanel> {
 public:
  void OnOpen(Shared<FateList> fates) override {
    if (!fates) fates = HeroFates::TakeNewFates();
    if (!fates) LogInfo("No new enabled fates");
    listGrid->SetInfoList(fates, fateItem, {.bResetPos = true});
  }
  void OnClose() override {
    HeroReveal::EndNewHeroes();
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank);
  }

 private:
  Field<UISuperGrid> listGrid{"listGrid"};
  Field<FateItemCtrl> fateItem{"fateItem"};
};

Args SampleFates() {
  const auto fates = MakeShared<FateList>();
  for (const StoryTemplateVO& row : StoryTemplateVODataCenter::All()) {
    if (row.equipID1 > 0) continue;  // nobody wears its gear
    const Shared<FateItemData>& fate = fates->emplace_back(MakeShared<FateItemData>());
    fate->id = row.ID;
    fate->fateTmpl = &row;
    fate->hasGot = true;
  }
  return {fates};
}

const PanelClass<UIHelpPanel> kHelp(panels::UIHelpPanel);
const PanelSample kHelpSample(panels::UIHelpPanel,
                              {.args = [] { return Args{TextOf("Refund_DetailDescription")}; }});
const PanelClass<UIAllStarPreheatHelpPanel> kAllStarHelp(panels::AllStarPreheatingHelpPanel);
const PanelClass<UIFateTriggerPanel> kFateTrigger(panels::UIFateTriggerPanel);
const PanelSample kFateTriggerSample(panels::UIFateTriggerPanel, {.args = SampleFates});

}  // namespace
}  // namespace game::tips
