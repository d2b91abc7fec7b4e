/*
 * Small widgets that turn data they are given into labels, pictures and positions. The text item
 * takes its string in SetInfo and works out how high its cell must be, while the head frame is
 * filled from outside through SetData. The refund link and the circle set themselves up on start.
 * The club button decides at each click whether to run its handlers or to show a toast.
 */
#include "widgets/waiting/lines.h"

#include "data/help.h"
#include "data/items/item_info.h"
#include "engine/ui/box.h"
#include "framework/panels/panel_ports.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/club.h"
#include "widgets/parts/show.h"
#include "widgets/parts/write.h"

namespace game {
namespace {

const ComponentClass<UICommonTextItemCtrl> kTextItemClass;
const ComponentClass<ClubFunctionBtnCtrl> kClubButtonClass;
const ComponentClass<DetailDescriptionCtrl, &DetailDescriptionCtrl::OnDetailBtnClick> kRefundLinkClass;
const ComponentClass<UIHeadFrameCtrl> kHeadFrameItemClass;
const ComponentClass<MakeTopCircleTitle> kCircle;

}  // namespace

void UICommonTextItemCtrl::SetInfo() {
  constexpr float kGap = 10;
  const auto text = Data<std::string>();
  // Without data the label is emptied, so that no former text stays in it.
  lblText->SetText(text ? std::string_view(*text) : "");
  // A box is measured by its grid, which knows the width that the text wraps at.
  if (!node().GetComponent<UIBox>()) cellHeight = lblText->Height() + kGap;
}

// The sound belongs to an open function only. A closed one without a table row does nothing at
// all.
void ClubFunctionBtnCtrl::OnClick() {
  if (PanelPorts::Get().IsClubFunctionOpened(functionID)) {
    clickHandle.Run();
    AudioMgr::PlaySound(AudioMgr::AUDIOID_BUTTON);
  } else if (const auto row = ClubFunctionTemplateVODataCenter::GetTemplateVO(functionID, false)) {
    Toast(row->clickTips);
  }
}

void DetailDescriptionCtrl::OnStart() { part::Write(lblBtnName, {"[u]", TextOf("Refund_BtnName"), "[/u]"}); }
void DetailDescriptionCtrl::OnDetailBtnClick() { ShowHelp("Refund_DetailDescription"); }

void UIHeadFrameCtrl::SetData(const CommonItemInfoBundle& bundle) {
  part::ShowImage(headFrameIcon, bundle.iconID);
  part::Write(headFramename, {bundle.myName});
  part::Write(desc, {bundle.desc});
}

void MakeTopCircleTitle::SetObjectsPos() {
  const auto& children = node().Children();
  // Half of the whole spread lies left of the top: three children 50 degrees apart stand at -50, 0
  // and 50, two at -25 and 25.
  float angle = -changeAngle * static_cast<float>(children.size() - 1) / 2;
  for (Node* child : children) {
    // Sine gives x and cosine y, so angle 0 is the top and positive angles go right: 50 degrees at
    // radius 50 is about (38, 32).
    child->SetPosition({std::sin(angle * kDegrees) * radius, std::cos(angle * kDegrees) * radius});
    angle += changeAngle;
  }
}

}  // namespace game
