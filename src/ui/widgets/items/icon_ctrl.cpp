/*
 * Shows an item as picture, frame, texts and marks. SetInfo looks the item up and SetInfoWithJudge
 * fills the widgets, skipping those the layout lacks; SetNone goes the same way with an empty
 * bundle.
 */
#include "ui/widgets/items/icon_ctrl.h"

#include "core/short_number.h"
#include "engine/scene/node.h"

namespace game {
namespace {

const ComponentClass<UIIconCtrl> kIconCtrlClass("UIIconCtrl");

// An empty text hides its label, which is how callers switch off what doesn't apply.
void Write(const Ref<UILabel>& label, const std::string& text) {
  if (!label) return;
  label->SetShown(!text.empty());
  label->SetText(text);
}

void ShowImage(const Ref<UIImageCtrl>& image, int id) {
  if (!image) return;
  // With an id of 0 or below the node goes off and the picture is left as it was.
  image->node().SetActive(id > 0);
  if (id > 0) image->SetImage(id);
}

void Show(const Ref<UIWidget>& mark, bool shown) {
  if (mark) mark->SetShown(shown);
}

}  // namespace

std::string_view QualityFrame(int32_t grade, bool isGold) {
  constexpr std::string_view kFrames[] = {"ui/quality_white",  "ui/quality_green", "ui/quality_blue",
                                          "ui/quality_purple", "ui/quality_red",   "ui/quality_orange",
                                          "ui/quality_orange", "ui/quality_blue",  "ui/quality_orange"};
  constexpr int32_t kSpecial = 95, kGold = 5, kPurple = 3;
  // Gold wins over any grade and gives frame 5, orange.
  if (isGold) grade = kGold;
  if (grade == kSpecial) grade = kPurple;
  // Only the last digit counts from 111 to 139: 112 becomes 2, blue.
  if (grade > 110 && grade < 140) grade %= 10;  // three families of soul gear
  // Whatever is still outside 0 to 8 gets the white frame, such as -1, or 119, which has become 9.
  return kFrames[grade >= 0 && static_cast<size_t>(grade) < std::size(kFrames) ? grade : 0];
}

void UIIconCtrl::SetInfoWithJudge(const CommonItemInfoBundle& info, bool formateNum) {
  info_ = info;
  // A count of 0 leaves the text empty, and so the label hidden, unless showZeroCount is set.
  const bool counted = info_.ownCount > 0 || showZeroCount;
  Write(lblNumber, !counted ? "" : formateNum ? ShortNumber(info_.ownCount) : std::to_string(info_.ownCount));
  Write(lblName, info_.myName);
  Write(heroLv, info_.heroLevel > 0 ? std::to_string(info_.heroLevel) : "");
  Write(secStonePos, std::string(info_.secStonePosMark));
  ShowImage(iconImg, info_.iconID);
  ShowImage(heroLevelImg, info_.heroLevelIconID);
  if (qualityBg) {
    qualityBg->SetShown(true);
    qualityBg->SetSprite(QualityFrame(info_.grade, info_.isGoldEdge));
  }
  // Skin fragments borrow this mark if the layout has none of their own.
  Show(heroFragmentMark, info_.isHeroFragment() || (info_.isSkinFrament() && !skinFragmentMark));
  Show(skinFragmentMark, info_.isSkinFrament());
}

void UIIconCtrl::SetInfo(int id, int type, int64_t count, bool formateNum) {
  auto info = GetCommonItemInfo(type, id);
  if (!info.known) return SetNone();
  info.ownCount = count;
  SetInfoWithJudge(info, formateNum);
}

void UIIconCtrl::SetNone() {
  SetInfoWithJudge({});
  // These two must follow the call above, which shows the frame for any bundle and, with
  // showZeroCount, a "0".
  if (lblNumber) lblNumber->SetShown(false);
  if (qualityBg) qualityBg->SetShown(false);
}

void UIIconCtrl::SetGray(bool gray) {
  // heroLv, secStonePos and the fragment marks keep their colours.
  for (const Ref<UIImageCtrl>& image : {Ref(iconImg), Ref(heroLevelImg)}) {
    if (image) image->SetGray(gray);
  }
  if (qualityBg) qualityBg->SetGray(gray);
  for (const Ref<UILabel>& label : {Ref(lblName), Ref(lblNumber)}) {
    if (label) label->SetGray(gray);
  }
}

void UIIconCtrl::Tell(const std::string& function) {
  if (msgReceiver && !function.empty()) msgReceiver->Send(function, {Value(this)});
}

}  // namespace game
