/*
 * Shows tips before a fight between players, one page at a time, while the game is paused.
 * OnOpen() turns the ids into rows of the table, and ViewSelect() then draws the page, the buttons
 * and the number from index_. Closing the panel reports to the guide and, if the guide had opened
 * it for the first fight in the tower, starts that fight.
 */
#include "data/pvp/replay_scene.h"
#include "engine/ui/label.h"
#include "enums/guide.h"
#include "features/results/public/tip_bubble.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/PvpPanel_BeforTip.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "tables/rows/campaign.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::campaign {
namespace {

// One tip: a picture with up to two speech bubbles.
class PvpPanel_BeforTipCtrl : public Component {
 public:
  void SetInfo(const BattlefailurePvpTemplateVO& tip) {
    title->SetText(TextOf(tip.titleDes));
    image->SetTexture(tip.pictureId);
    results::ShowBubble(*desLabBg1, tip.describe1, tip.tipsLocation1);
    results::ShowBubble(*paopaoBg2, tip.describe2, tip.tipsLocation2);
  }

 private:
  Field<UILabel> title{"tipTitle"};
  Field<UITextureCtrl> image{"image"};
  Field<Node> desLabBg1{"desLabBg1"};
  Field<Node> paopaoBg2{"paopaoBg2"};
};

// Tips before a fight between players, which waits meanwhile.
class PvpPanel_BeforTip : public PanelOf<panels::PvpPanel_BeforTip> {
 public:
  void OnOpen(Shared<List<int32_t>> tips) override {
    // The pause hangs on the token that is kept here, which is why OnClose() has no call to
    // resume.
    Keep(PauseGame());
    // The guide shows them before the first fight in the tower, which begins once they are read.
    starts_fight_ = GuidePort::Get().Position().openEvent == EmGuideEvent::FirstEnterClimbTowerPVP;
    tips_.clear();
    // No list counts as an empty one, and ids without a row are left out. Pages are therefore
    // counted from tips_: three ids with one unknown make two pages.
    for (const int32_t id : tips ? *tips : List<int32_t>()) {
      if (const auto tip = BattlefailurePvpTemplateVODataCenter::GetTemplateVO(id, true))
        tips_.push_back(tip);
    }
    ViewSelect(0);
  }

  void OnClose() override {
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank);
    // Uses what OnOpen() noted, because the guide may have moved on with the event just above.
    if (starts_fight_) ScreenSlot<PvpReplayScene>::Call(&PvpReplayScene::JumpToFight);
  }

  void OnClickNextBtn() { ViewSelect(index_ + 1 < tips_.size() ? index_ + 1 : 0); }
  // From the first of three tips this goes to index 2. Without tips the subtraction would wrap
  // around, but ViewSelect() hides the button then.
  void OnClickPrevBtn() { ViewSelect(index_ > 0 ? index_ - 1 : tips_.size() - 1); }

 private:
  // On the last tip there is no way on, but the way back turns around from the first one.
  void ViewSelect(size_t index) {
    index_ = index;
    // With no tips at all the page, both buttons and the number are hidden, and no row is read.
    page->node().SetActive(index < tips_.size());
    if (index < tips_.size()) page->SetInfo(*tips_[index]);
    // Adding to the index instead of subtracting from the size keeps this right for an empty list,
    // as sizes are unsigned.
    nextBtn->SetActive(index + 1 < tips_.size());
    prevBtn->SetActive(tips_.size() > 1);
    part::Show(pageNumber, tips_.size() > 1);
    part::ShowCount(pageNumber, index + 1, tips_.size());
  }

  Field<PvpPanel_BeforTipCtrl> page{"page"};
  Field<Node> nextBtn{"nextBtn"};
  Field<Node> prevBtn{"prevBtn"};
  Field<UILabel> pageNumber{"pageNumber"};
  std::vector<Ptr<const BattlefailurePvpTemplateVO>> tips_;
  size_t index_ = 0;
  bool starts_fight_ = false;
};

const ComponentClass<PvpPanel_BeforTipCtrl> kPvpTipClass;
const PanelClass<PvpPanel_BeforTip, &PvpPanel_BeforTip::OnClickNextBtn, &PvpPanel_BeforTip::OnClickPrevBtn>
    kPvpTipsPanel(panels::PvpPanel_BeforTip);
// The arguments have the form that OnOpen() takes. Three ids allow for a first, a middle and a
// last page, as far as the table has their rows.
const PanelSample kPvpTipsSample(panels::PvpPanel_BeforTip, {.args = [] {
                                   return Args{MakeShared<List<int32_t>>(List<int32_t>{1, 2, 3})};
                                 }});

}  // namespace
}  // namespace game::campaign
