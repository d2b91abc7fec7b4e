/*
 * Shows one reward in a cell. SetRewardData stores the reward and its look, ends what the cell was
 * still waiting for or playing, and runs Begin, at once or after a delay. Begin fills the
 * UIIconCtrl, or hides the cell if there is no reward; ShowIcon then makes the cell visible, after
 * a lone flash if there was a delay. A tap goes to the handlers that were set, else to a script,
 * else to the tips. MakePlainAward builds such a cell in code where no layout has drawn one.
 */
#include "widgets/items/award_ctrl.h"

#include "data/role/role_screens.h"
#include "engine/scene/world.h"
#include "engine/ui/panel.h"
#include "engine/ui/root.h"
#include "engine/ui/tween.h"
#include "enums/items.h"
#include "framework/layout/completion.h"
#include "framework/layout/paper.h"
#include "shell/screen_slot.h"
#include "shell/script_entries.h"
#include "widgets/parts/show.h"

namespace game {
namespace {

const ComponentClass<AwardCtrl> kAwardCtrlClass;

constexpr double kFlash = 0.8;  // seconds from the flash to the icon

void StopAwardEffect(const Ref<UIParticleEffect>& effect) {
  if (effect) effect->Stop();
}

// How a reward or an icon looks that no layout has drawn: a strip with its name at the left.
Component& MakeRow(const FieldPiece::Row& row) {
  constexpr float kMargin = 14, kTop = 8, kSize = 76;
  paper::Sheet(row.node, "strip", "ui/well", {0, 0, row.width, row.height});
  paper::Text(row.node, "caption", {kMargin, 0, row.width / 2, row.height}, Caption(row.field),
              paper::Type::Text, 20, paper::kQuietText);
  AwardCtrl& award = MakePlainAward(row.node, row.field, kSize);
  // The cell's origin is its centre, so half its size goes into the position: in a row 300 wide it
  // lies at 300 - 14 - 38 = 248 and -8 - 38 = -46.
  award.node().SetPosition({row.width - kMargin - kSize / 2, -kTop - kSize / 2});
  if (&row.type == &ClassOf<AwardCtrl>()) return award;
  // Fetched before the AwardCtrl goes, since it is reached through it. A field of type UIIconCtrl
  // gets the same nodes without the reward logic.
  UIIconCtrl& icon = award.IconCtrl();
  award.Destroy();
  return icon;
}
const FieldPiece kAward(ClassOf<AwardCtrl>(), 112, MakeRow);
const FieldPiece kIcon(ClassOf<UIIconCtrl>(), 112, MakeRow);

}  // namespace

AwardCtrl& MakePlainAward(Node& parent, std::string_view name, float size) {
  const auto place = [](UIWidget& widget, Pivot pivot, Vec2 at) {
    widget.SetPivot(pivot);
    widget.node().SetPosition(Vec3(at));
  };
  Node& cell = paper::Box(parent, name, {0, 0, size, size});
  cell.GetComponent<UIWidget>()->SetPivot(Pivot::Center);
  Node& group = paper::Box(cell, "iconGroup", {});
  // The iconCtrl field of the AwardCtrl stays null; IconCtrl() finds this one because both
  // components sit on the same node.
  auto& icon = cell.AddComponent<UIIconCtrl>();
  UISprite& frame = paper::Sheet(group, "qualityBg", QualityFrame(0), {0, 0, size, size});
  place(frame, Pivot::Center, {});
  icon.qualityBg = &frame;
  UISprite& picture = paper::Sheet(group, "iconImg", "", {0, 0, size * 0.75f, size * 0.75f});
  place(picture, Pivot::Center, {});
  icon.iconImg = &picture.node().AddComponent<UIImageCtrl>();
  icon.iconImg->fitMode = true;
  UILabel& count = paper::Text(group, "lblNumber", {}, "", paper::Type::Display, 22, paper::kTextOnDark);
  // Positions count from the middle of the cell, with y upwards. At size 76 the count ends at (30,
  // -34), inside the lower right corner, and the name begins at -42, below the frame.
  place(count, Pivot::BottomRight, Vec2{size / 2 - 8, 4 - size / 2});
  count.SetEffect(LabelEffect::Outline);
  icon.lblNumber = &count;
  UILabel& caption = paper::Text(group, "lblName", {}, "", paper::Type::Text, 18);
  place(caption, Pivot::Top, {0, -size / 2 - 4});
  icon.lblName = &caption;
  auto& award = cell.AddComponent<AwardCtrl>();
  award.iconGroup = &group;
  return award;
}

UIIconCtrl& AwardCtrl::IconCtrl() {
  if (!iconCtrl) iconCtrl = node().GetComponent<UIIconCtrl>();
  return *iconCtrl;
}

void AwardCtrl::SetRewardData(const Shared<RewardData>& reward, AwardLook look) {
  // A Begin or ShowIcon still pending from the last reward would otherwise run on the new one, and
  // show it before its time.
  CancelCalls();
  rewardData_ = reward;
  look_ = look;
  StopAwardEffect(BlashEffect);
  StopAwardEffect(ImportantEffect);
  if (look.delay > 0) {
    node().SetActive(false);
    CallLater(&AwardCtrl::Begin, look.delay);
  } else {
    Begin();
  }
}

void AwardCtrl::Begin() {
  // An id of 0 alone does not mean an empty reward, since VIP points have it too; the kind must be
  // 0 as well.
  if (!rewardData_ || (rewardData_->rewardKind == 0 && rewardData_->rewardId == 0)) {
    return node().SetActive(false);
  }
  IconCtrl().noQuality = look_.noquality;
  IconCtrl().SetReward(*rewardData_);
  part::Show(IconCtrl().lblName, look_.isshowitemname);
  const bool is_vip_points =
      EItemType{rewardData_->rewardKind} == EItemType::vipnumber && rewardData_->rewardId == 0;
  if (ImgDaily) ImgDaily->SetActive(!is_vip_points);
  if (look_.showimportant) PlayBlashEffect();
  // With a delay of 0.12 the flash comes at 0.12 s and the icon at 0.92 s. Without a delay both
  // start together.
  if (look_.delay <= 0) return ShowIcon();
  // Without an iconGroup nothing can be hidden separately, so the whole cell stays hidden until
  // ShowIcon.
  if (iconGroup) {  // the flash is seen alone
    iconGroup->SetActive(false);
    node().SetActive(true);
  }
  CallLater(&AwardCtrl::ShowIcon, kFlash);
}

void AwardCtrl::ShowIcon() {
  if (look_.showimportant) PlayImportantEffect();
  if (iconGroup) iconGroup->SetActive(true);
  node().SetActive(true);
}

void AwardCtrl::PlayImportantEffect() {
  if (rewardData_ && ImportantEffect) ImportantEffect->Play();
}

void AwardCtrl::PlayBlashEffect() {
  constexpr float kLongestFlash = 2;  // then it is over, and does not come again when the cell is shown anew
  if (BlashEffect) BlashEffect->Play(kLongestFlash, {});
}

void AwardCtrl::PlayBlashEffect(std::string_view effectName) {
  // The name stays set on the effect, so later plays without a name use it too.
  if (BlashEffect) BlashEffect->uiEffectName = std::string(effectName);
  PlayBlashEffect();
}

void AwardCtrl::StopBlashEffect() { StopAwardEffect(BlashEffect); }

void AwardCtrl::PlayItemIntoBagAnimation() {
  constexpr float kFlight = 0.6f;  // seconds
  constexpr int kAbovePanels = 500;
  const Ref<Node> bag = ScreenSlot<MainCityScreen>::Call(&MainCityScreen::BagButton);
  const Ref<UIRoot> root = node().GetComponentInParent<UIRoot>();
  if (!bag || !root || !IconCtrl().iconImg) return;
  // On a panel of its own, so that it outlives the pop-up.
  Node& flyer = world().NewNode("moveImg", &root->node());
  flyer.AddComponent<UIPanel>().SetDepth(kAbovePanels);
  flyer.SetWorldPosition(IconCtrl().iconImg->node().WorldPosition());
  IconCtrl().iconImg->node().Clone(&flyer).SetPosition({});
  TweenScale::Start(flyer, kFlight, {0.4f, 0.4f, 1});
  // The flyer is a child of the root, so the bag's world position is turned into the root's
  // coordinates. Both tweens last equally long, and the end of this one destroys the flyer with
  // the cloned picture.
  auto& flight = TweenPosition::Start(flyer, kFlight, root->node().FromWorld(bag->WorldPosition()));
  flight.easing = Easing::EaseIn;
  flight.onFinished.Assign(Callback<>(&flyer, &Node::Destroy));
}

// The three handlers are kept side by side, and setting one leaves the others in place. Once they
// are cleared, a tap falls back to the script or the tips.
void AwardCtrl::ClearClickFunc() {
  onClickFunc_ = {};
  dataClickFunc_ = {};
  dataClickWithTans_ = {};
}

void AwardCtrl::OnClick() {
  if (!isOnClick) return;
  // Copies, since a handler may show other rewards with other handlers.
  const Shared<RewardData> reward = rewardData_;
  const auto plain = onClickFunc_;
  const auto with_data = dataClickFunc_;
  const auto with_node = dataClickWithTans_;
  if (plain || with_data || with_node) {
    plain();
    if (reward) with_data(reward);
    with_node(reward, node());
  } else if (reward && node().Name().find("ILR_") != std::string::npos) {
    ILRContext::CallStaticFunc("ILRAwardCtrl", "OnClick", {reward, &node()});
  } else if (reward) {
    ShowTipsOf(*reward, node());
  }
}

}  // namespace game
