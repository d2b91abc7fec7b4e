/*
 * Shows one soul stone on a card, with the buttons that fit its owner and the hero, and a second
 * card for the worn stone it would replace. ShowDetail opens the panel, OnOpen keeps the
 * arguments, and RefreshDetialShow collects the worn stones, fills the cards and places them near
 * the anchor. Dressing and strengthening close the panel, while a lock request leaves it open
 * until the lock message brings a refresh. OnUpdate closes it on a touch that ends elsewhere.
 */
#include "data/items/quality.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data_types/GC_Show_YuhunDetail_Lock.h"
#include "data_types/YuHunLockEvent.h"
#include "data_types/YuhunStrengthen_AttrUpdate.h"
#include "engine/input.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/box.h"
#include "features/soul_gear/cells.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/YuHunBagUIPanel.h"
#include "panels/YuHunDetailPanel.h"
#include "panels/YuHunStrengtheningPanel.h"
#include "protocol/yuhun.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/screen_points.h"

namespace game::soul_gear {
namespace {

// One stone with its attributes, and what its owner can do with it for a hero.
class YuHunDetailCtrl : public Component {
 public:
  // `worn` is what the hero wears. Others' stones offer nothing.
  void SetDetailShow(const Shared<YuHunData>& gear, int64_t heroKey, const WornYuHun& worn, bool own) {
    // Kept for the button handlers, which run later and have no other source for the stone and the
    // hero. The stone must not be null, as it is dereferenced right below.
    gear_ = gear;
    hero_ = heroKey;
    const SecStoneConfigureTemplateVO& row = *gear->templateData;
    const auto* set = SetOf(*gear);
    stoneName->SetText(set ? TextOf(set->typeName) : "");
    stonePlace->SetText(
        gear->IsExpStone() ? "" : TextOf("SoulGear_Position", MUtils::GetSecStonePostion(row.position)));
    yuHunSlotCtrl->SetYuHunData(gear);
    ShowAttributeLines(*attrsGrid, *gear);
    suitSkillCtrl->ShowYuHunSuitSkill(*gear, worn);

    // Gates every button and the dressed mark, so neither another player's stone nor an experience
    // stone shows any of them.
    const bool offers = own && !gear->IsExpStone();
    const auto here = worn.find(row.position);
    // Stones are compared by key, since the same stone can be held by different objects after an
    // update.
    const bool taken = here != worn.end(), worn_here = taken && here->second->Key() == gear->Key();
    // Without a hero, only the lock and strengthen buttons can remain.
    const bool for_hero = offers && heroKey > 0;
    isDressedObj->SetActive(for_hero && gear->serverData->heroKey == heroKey);
    lockBtnObj->SetActive(offers && gear->IsLocked());
    unlockBtnObj->SetActive(offers && !gear->IsLocked());
    // For a hero exactly one of these three shows. If he wears key 7 at position 3, the card of 7
    // offers to take it off, a card of key 9 for that position offers to replace, and with
    // position 3 free the card of 9 offers to put it on.
    putOnBtnObj->SetActive(for_hero && !taken);
    replaceBtnObj->SetActive(for_hero && taken && !worn_here);
    takeOffBtnObj->SetActive(for_hero && worn_here);
    strengthBtnObj->SetActive(offers &&
                              gear->serverData->yuhunLv < StaticDataCenter::GetConstVO()->yuhunLevelLimit);
    node().SetActive(true);
  }

  void OnClickTakeOffBtn() {
    // Addresses the hero who wears the stone by its own data, not hero_.
    YuhunCGMessage::CG_Unsnatch_Yuhun(gear_->serverData->heroKey, {gear_->Key()}, true);
    CloseLocalPanel(panels::YuHunDetailPanel);
  }
  void OnClickPutOnBtn() {
    YuhunCGMessage::CG_Dress_Yuhun(hero_, {gear_->Key()}, true);
    CloseLocalPanel(panels::YuHunDetailPanel);
  }
  void OnClickStrengthBtn() {
    Open(panels::YuHunStrengtheningPanel, gear_->Key());
    CloseLocalPanel(panels::YuHunDetailPanel);
  }
  void OnClickLockBtn() {
    // The selection goes before the lock request is sent, and listeners hear of it only if
    // RemoveSelection returns true.
    if (YuHunDataCenter::RemoveSelection(gear_->Key())) Publish(EmDataType::YuhunStrengthen_AttrUpdate);
    YuHunDataCenter::SendMsgChangeCG_Lock_Yuhun(*gear_);
    Publish(EmDataType::YuHunLockEvent, {gear_});
  }

 private:
  Field<YuHunSlotCtrl> yuHunSlotCtrl{"yuHunSlotCtrl"};
  Field<UILabel> stoneName{"stoneName"};
  Field<UILabel> stonePlace{"stonePlace"};
  Field<Node> attrsGrid{"attrsGrid"};
  Field<YuHunSuitSkillCtrl> suitSkillCtrl{"suitSkillCtrl"};
  Field<Node> isDressedObj{"isDressedObj"};
  Field<Node> lockBtnObj{"lockBtnObj"};
  Field<Node> unlockBtnObj{"unlockBtnObj"};
  Field<Node> putOnBtnObj{"putOnBtnObj"};
  Field<Node> takeOffBtnObj{"takeOffBtnObj"};
  Field<Node> replaceBtnObj{"replaceBtnObj"};
  Field<Node> strengthBtnObj{"strengthBtnObj"};
  Shared<YuHunData> gear_;
  int64_t hero_ = 0;
};
const ComponentClass<YuHunDetailCtrl, &YuHunDetailCtrl::OnClickTakeOffBtn, &YuHunDetailCtrl::OnClickPutOnBtn,
                     &YuHunDetailCtrl::OnClickStrengthBtn, &YuHunDetailCtrl::OnClickLockBtn>
    kCardClass;

// Opened with [stone, hero, anchor, whether it only informs, what another player wears]. The worn stone that
// it would replace stands beside it.
class YuHunDetailPanel : public PanelOf<panels::YuHunDetailPanel> {
 public:
  YuHunDetailPanel() { motion = PanelMotion::None; }

  void OnOpen(Shared<YuHunData> gear, int64_t hero, Ref<Node> at, bool informs,
              Shared<List<Shared<YuHunData>>> others) override {
    gear_ = gear;
    if (!gear_) return ClosePanel();
    hero_ = hero;
    at_ = at;
    informs_ = informs;
    others_ = others;
    // OnUpdate ignores touches that end in this frame. Otherwise the touch that opened the panel
    // could close it at once.
    opened_in_ = world().Clock().frame;
    // The strengthening screen goes on taking touches.
    node().GetComponent<BoxCollider>()->SetEnabled(!IsLocalPanelOpen(panels::YuHunStrengtheningPanel));
    Listen(EmDataType::GC_Show_YuhunDetail_Lock, &YuHunDetailPanel::OnReceiveMessageLock);
    RefreshDetialShow();
  }
  void OnClose() override {
    others_ = nullptr;
    at_ = nullptr;
  }
  void OnUpdate() override {
    const auto touch = Input::Current().Primary();
    if (!isUIActive() || !touch || !touch->ended || touch->canceled || world().Clock().frame == opened_in_)
      return;
    // No touch closes the panel during the lesson on stones, so the guide can rely on it staying
    // open.
    if (IsLessonOnStones()) return;
    const Ref<Node> touched = PointerEvents::Current().Selected();
    // Touches on either card keep the panel, so its buttons can be used.
    if (touched && touched->GetComponentInParent<YuHunDetailCtrl>()) return;
    const auto slot = touched ? touched->GetComponentInParent<YuHunSlotCtrl>() : nullptr;
    // A slot that gives a stone keeps the panel open too. An empty slot, another widget or nothing
    // at all closes it.
    if (!slot || !slot->GetClickYuHunData()) CloseClick();
  }

 private:
  void OnReceiveMessageLock() {
    // Looks the stone up again by key, because the one held here may be an outdated object.
    // Another player's stones are not looked up, and a stone no longer stored leaves the cards as
    // they are.
    const auto stored = others_ ? nullptr : YuHunDataCenter::GetYuHunByKey(gear_->Key());
    if (!stored) return;
    gear_ = stored;
    RefreshDetialShow();
  }
  void RefreshDetialShow() {
    WornYuHun worn;
    if (others_) {
      // Keyed by position like the dictionary of an own hero, so both cases share the code below.
      // If two stones have the same position, the first one stays.
      for (const auto& gear : *others_) worn.emplace(gear->templateData->position, gear);
    } else {
      worn = YuHunDataCenter::GetHeroYuHunDic(hero_);
    }
    detailPanel1->SetDetailShow(gear_, hero_, worn, !others_);
    // The cards know nothing of informs_; it takes effect only through this node.
    objs4Hide->SetActive(!informs_ && !others_);
    const auto rival = worn.find(gear_->templateData->position);
    // The second card appears only for an own hero who wears a different stone in this position.
    // Looking at key 9 while key 7 is worn there shows both, and looking at 7 itself shows one
    // card.
    const bool compares = !others_ && rival != worn.end() && rival->second->Key() != gear_->Key();
    detailPanel2->node().SetActive(compares);
    // The iterator may be the end of the map, so it is followed only under this condition.
    if (compares) detailPanel2->SetDetailShow(rival->second, hero_, worn, true);
    // Comes last because hiding or filling the second card can change the size to be placed.
    Place();
  }
  void Place() {
    // The layout is brought up to date before the size is read for the screen limits.
    ArrangeTree(node());
    // The anchor's world position is turned into the panel's own coordinates. Without an anchor
    // the cards aim for the origin.
    const Vec3 wanted = at_ ? node().FromWorld(at_->WorldPosition()) : Vec3();
    const Vec2 screen = node().GetComponent<UIWidget>()->Size();
    detailsGridOffset->node().SetPosition(
        Vec3(KeepOnScreen({wanted.x, wanted.y}, detailsGridOffset->Size(), screen)));
  }

  Field<UIWidget> detailsGridOffset{"detailsGridOffset"};
  Field<YuHunDetailCtrl> detailPanel1{"detailPanel1"};
  Field<YuHunDetailCtrl> detailPanel2{"detailPanel2"};
  Field<Node> objs4Hide{"objs4Hide"};
  Shared<YuHunData> gear_;
  int64_t hero_ = 0;
  Ref<Node> at_;
  bool informs_ = false;
  Shared<List<Shared<YuHunData>>> others_;
  int64_t opened_in_ = 0;
};
const PanelClass<YuHunDetailPanel> kDetailPanel(panels::YuHunDetailPanel);
const PanelSample kDetailSample(panels::YuHunDetailPanel,
                                {.player = "veteran",
                                 .before = [] { Open(panels::YuHunBagUIPanel, SampleWearer()); },
                                 .args =
                                     [] {
                                       return Args{SampleStone(), SampleWearer()};
                                     }});

}  // namespace

void ShowDetail(const Shared<YuHunData>& gear, int64_t heroKey, const Ref<Node>& at, bool informs) {
  // No list of another player's stones is passed, so the panel takes the stone as the player's
  // own.
  Open(panels::YuHunDetailPanel, gear, heroKey, at, informs);
}

}  // namespace game::soul_gear
