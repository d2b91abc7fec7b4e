/*
 * Shows the great beast's souls and turns copies of one kind into a soul of the next level, singly
 * or, with a VIP privilege, all at once. SetData rebuilds the screen when the beast or the souls
 * change, and selecting a cell fills in the ingredients, the result and the price. A single
 * compounding asks, sends and plays its animation as one coroutine, while compounding_ holds back
 * redraws. The outcome of compounding all comes in through BeastSoulCompoundScreen, for which the
 * panel registers on opening.
 */
#include <algorithm>

#include "data/beasts/soul_rules.h"
#include "data/heroes/hero_texts.h"
#include "data/items/item_tips.h"
#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/under_way.h"
#include "data_types/BeasSoulData.h"
#include "data_types/BeastData.h"
#include "enums/items.h"
#include "features/beasts/souls.h"
#include "framework/anim/part_motions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BeastSoulDetailPanel.h"
#include "panels/CompoundBeastSoulPanel.h"
#include "panels/RoleGodBeastDetailPanel.h"
#include "panels/UIRechargePanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/percent.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/by_column.h"
#include "tables/rows/beasts.h"
#include "tables/rows/charge.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/item_marks.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/attribute_line.h"

namespace game::beasts {
namespace {

// A player without a privilege row counts as not allowed.
bool MayCompoundAll() {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  return vip && vip->synthesisAllOpen == 1;
}

// The lowest VIP level that may compound all souls at once, or -1.
int32_t VipLevelToCompoundAll() {
  // Takes the first row with the privilege, which is the lowest level as long as the table is in
  // order of levels.
  const auto vip = FirstBy<&VipPrivilegeTemplateVO::synthesisAllOpen>(1);
  return vip ? vip->vipLv : -1;
}

// A kind of soul with the number of copies that the player has.
class CompoundBeastSoulItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto soul = Data<BeastSoulData>();
    ShowSoul(*iconCtrl, *soul->tmpl, soul->svrData->count);
    equipedMark->SetActive(GodBeastDataCenter::IsBeastSoulEquiped(soul->Id()));
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { selectedMark->SetActive(selected); }

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<Node> selectedMark{"selectedMark"};
  Field<Node> equipedMark{"equipedMark"};
};
const ComponentClass<CompoundBeastSoulItemCtrl> kSoulCellClass;

// One of the copies that a soul of the next level takes. A missing one leads to its sources.
class CompoundBeastStuffCtrl : public Component {
 public:
  void SetData(Ptr<const FlagTemplateVO> row, bool is_missing) {
    // A null row empties the place: the id 0 makes OnClick do nothing, and the icon is hidden.
    // With a row the icon is switched on again, which also brings it back after FlyTo has hidden
    // it.
    soul_ = row ? row->ID : 0;
    is_missing_ = is_missing;
    soulIcon->node().SetActive(bool(row));
    if (!row) return;
    ShowSoul(*soulIcon, *row);
    soulIcon->SetGray(is_missing);
  }
  // Its soul flies to the place of the one that it goes into.
  void FlyTo(const CompoundBeastStuffCtrl& made) {
    // What flies is a separate object, so it gets the picture before the icon in this place is
    // hidden. The row is dereferenced, so the place must hold a soul.
    flight->moveObject->GetComponent<UIImageCtrl>()->SetImage(
        FlagTemplateVODataCenter::GetTemplateVO(soul_, true)->picture);
    soulIcon->node().SetActive(false);
    flight->Play(node().WorldPosition(), made.node().WorldPosition(), {});
  }
  void Burst() { compoundEffect->Play(); }
  void OnClick() {
    if (soul_ == 0) return;
    if (is_missing_) return MUtils::ShowItemSources(EItemType::flag, soul_);
    Open(panels::BeastSoulDetailPanel, soul_);
  }

 private:
  Field<UIIconCtrl> soulIcon{"soulIcon"};
  Field<UIParticleEffect> compoundEffect{"compoundEffect"};
  Field<MoveToTargetAnimation> flight{"moveToTargetAni"};
  int32_t soul_ = 0;
  bool is_missing_ = false;
};
const ComponentClass<CompoundBeastStuffCtrl, &CompoundBeastStuffCtrl::OnClick> kStuffClass;

// The great beast's souls: which it wears, and compounding three of a kind into a better one.
class CompoundBeastSoulPanel : public PanelOf<panels::CompoundBeastSoulPanel>, BeastSoulCompoundScreen {
 public:
  void OnOpen() override {
    // Through this slot the panel is reached as the screen that answers isCompoundAll and receives
    // OnCompoundAllFinished.
    Keep(ScreenSlot<BeastSoulCompoundScreen>::Fill(*this));
    // Clears what an earlier opening may have left. The id 0 matches no soul, so SetData selects
    // the first one.
    selectedSoulId_ = 0;
    compounding_ = false;
    compound_all_ = {};
    listGrid->ResetPosition();
    listGrid->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) { Select(cell.info->mDataIndex); });
    Watch(EmDataType::BeastData, &CompoundBeastSoulPanel::SetData);
    Watch(EmDataType::BeasSoulData, &CompoundBeastSoulPanel::SetData);
  }

  void OnBeastClicked() { Open(panels::RoleGodBeastDetailPanel, GodBeastDataCenter::Beast()); }

  // What is missing is bought with the same request.
  KXTask<> OnCompoundBtnClicked() {
    // This shared pointer keeps the soul alive across the waits below, even if an update replaces
    // it in the data center.
    const auto soul = Selected();
    if (!soul || compounding_) co_return;
    const Cost price(EItemType::Diamond, 0, PriceOfMissing(*soul));
    if (!price.Check()) co_return;
    const auto asking = AskForGems(TextOf("GodBeast_BuyQuestion"), price);
    const bool agreed = co_await asking;
    // Data may have changed while the question was open. The request goes out only if the same
    // soul is still selected, its price is the one the player agreed to, and no other compounding
    // has begun.
    if (!agreed || compounding_ || Selected() != soul || price.count != PriceOfMissing(*soul)) co_return;
    // Both are worked out before the request, while the souls and their counts are still the old
    // ones. Soul 205, for example, becomes 206.
    const int32_t next = NextShown(*soul), made = soul->Id() + 1;  // ids go on with the levels of a soul
    // Has to be set before sending: the update that comes with the answer would otherwise redraw
    // the ingredients before they have flown.
    compounding_ = true;
    const auto sending = Send(FlagCGMessage::CG_Compose_Flag, soul->Id());
    const auto sent = co_await sending;
    if (sent) {
      const auto showing = StartRoutine(ShowCompounded())->Finished();
      co_await showing;
      // The selection moves on only after a success and once the animation is over; after a
      // failure the same soul stays selected.
      selectedSoulId_ = next;
    }
    // Reached after success and failure alike. The flag must fall before SetData, which would
    // return at once otherwise, and the call makes up for the updates that were held back.
    compounding_ = false;
    SetData();
    if (sent) Open(panels::BeastSoulDetailPanel, made);
  }

  KXTask<> OnCompoundAllBtnClicked() {
    if (!GodBeastDataCenter::ThereIsBeastSoulToCompound()) {
      Toast("GodBeast_NoSoulToCompound");
      co_return;
    }
    // Players without the privilege are asked too, with a text that names the level they need. If
    // they agree, they are led to the recharge panel and nothing is sent.
    const bool allowed = MayCompoundAll();
    const auto asking = Ask(allowed ? TextOf("GodBeast_CompoundAllTip")
                                    : TextOf("GodBeast_CompoundAllActiveTip2", VipLevelToCompoundAll()));
    const bool agreed = co_await asking;
    // Tested after the wait, because another request may have begun while the question was open.
    if (!agreed || compound_all_) co_return;
    if (!allowed) {
      Open(panels::UIRechargePanel);
      co_return;
    }
    // The selected kind may be used up by this, so the selection goes back to the first soul.
    selectedSoulId_ = 0;
    FlagCGMessage::CG_Compose_All_Flag(true, compound_all_.Begin());
  }

 private:
  bool isCompoundAll() const override { return bool(compound_all_); }
  void OnCompoundAllFinished(const Shared<GC_Get_FlagList_Msg>& msg) override {
    CommonRewardPanel::Clear();
    for (const auto& soul : ItemsOf(msg->flagList)) {
      // The message has the new counts and the data center must still have the old ones, so this
      // has to run before the new list is taken over. With 4 copies before and 6 now, 2 are shown;
      // kinds that shrank or stayed equal are left out.
      const int32_t gained = soul->count - GodBeastDataCenter::GetSoulCount(soul->id);
      if (gained > 0) CommonRewardPanel::AddItem(static_cast<int32_t>(EItemType::flag), soul->id, gained);
    }
    CommonRewardPanel::ShowList();
  }

  Shared<BeastSoulData> Selected() const { return GodBeastDataCenter::GetBeasSoulDataById(selectedSoulId_); }

  void SetData() {
    if (compounding_) return;  // the player still looks at what goes into the new soul
    const auto& beast = GodBeastDataCenter::Beast();
    beastBtn->SetActive(beast && beast->petid > 0);
    const auto better = GodBeastDataCenter::HigherSoulsToEquip();
    const auto worn = GodBeastDataCenter::WornSouls();
    int32_t place = 0;
    // Hidden cells are included, so that each keeps its number.
    for (GodBeastEquipSoulCtrl* soul :
         places->GetComponentsInChildren<GodBeastEquipSoulCtrl>(Inactive::Include)) {
      // The worn souls are indexed from 0, positions from 1: the second cell shows worn[1] and is
      // checked for a better soul at position 2. There must be an entry for each cell in the
      // layout.
      soul->SetData(worn[place], place + 1, Contains(better, place + 1));
      ++place;
    }
    souls_ = SoulsToCompound(GodBeastDataCenter::Souls());
    listGrid->SetInfoList(souls_, soulItem);
    // The place of a soul can change with the list, so the selection is found again by its id. If
    // it is gone, the -1 becomes 0 below and the first soul is selected.
    const int32_t kept =
        IndexWhere(souls_, [this](const auto& soul) { return soul->Id() == selectedSoulId_; });
    // Has to come before Select, which reads an entry of the list unchecked.
    if (souls_.empty()) return ShowCompoundInfo(nullptr);
    Select(std::max(kept, 0));
  }

  void Select(int index) {
    selectedSoulId_ = souls_[index]->Id();
    listGrid->SelectItem(index);
    ShowCompoundInfo(souls_[index]);
  }

  void ShowCompoundInfo(const Shared<BeastSoulData>& soul) {
    const int32_t copies = soul ? soul->svrData->count : 0;
    int32_t place = 0;
    // The first places stand for copies the player has, the rest are missing: with 2 copies,
    // places 0 and 1 look normal and place 2 is grey. Without a soul each place is emptied.
    for (CompoundBeastStuffCtrl* stuff :
         stuffs->GetComponentsInChildren<CompoundBeastStuffCtrl>(Inactive::Include))
      stuff->SetData(soul ? soul->tmpl : nullptr, place++ >= copies);
    // The next level has the id that follows. If there is no such row, the picture, name and
    // effect of the result are left empty.
    const auto next = soul ? FlagTemplateVODataCenter::GetTemplateVO(soul->Id() + 1, true) : nullptr;
    nextLvSoul->SetData(next, false);
    nextLvName->SetText(next ? SoulName(*next) : "");
    nextLvEffect->node().SetActive(bool(next));
    if (next)
      nextLvEffect->Show(BonusAttributeName(next->effectType),
                         Join("+", PercentText(soul->tmpl->effectValue)),
                         Join("+", PercentText(next->effectValue)),
                         MUtils::GetAttrIconID(EmHeroAttributes{next->effectType}));

    // Decides between the two buttons, of which at most one shows. If three copies are needed, 1
    // copy leaves 2 missing and offers the purchase; 5 copies give 0 rather than -2 and offer
    // compounding. Without a soul both are hidden.
    const int32_t missing = std::max(0, GodBeastDataCenter::kSoulsToCompound - copies);
    compoundBtn->SetActive(soul && missing == 0);
    buyBtn->node().SetActive(soul && missing > 0);
    if (soul) buyBtn->Show(Cost{EItemType::Diamond, 0, PriceOfMissing(*soul)});
    part::ShowText(
        buyTip, {soul && missing > 0 ? TextOf("GodBeast_BuyCompoundTip2", missing, soul->tmpl->flagLv) : ""});
    part::ShowText(
        compoundAllActiveTip,
        {MayCompoundAll() ? "" : TextOf("GodBeast_CompoundAllActiveTip", VipLevelToCompoundAll())});
  }

  Routine ShowCompounded() {
    constexpr double kFlight = 0.5, kBurst = 0.6;
    // Lives as long as the coroutine, so touches stay blocked through both waits.
    const BlockToken block = BlockTouches();
    // Unlike in ShowCompoundInfo, hidden places are passed over here, as they have nothing to
    // show.
    for (CompoundBeastStuffCtrl* stuff : stuffs->GetComponentsInChildren<CompoundBeastStuffCtrl>())
      stuff->FlyTo(*nextLvSoul);
    // The flights are started without waiting for them, so this pause stands for their duration
    // and the burst comes as they arrive. With the second pause the caller waits 1.1 seconds in
    // all.
    co_await RealSeconds(kFlight);
    nextLvSoul->Burst();
    co_await RealSeconds(kBurst);
  }

  Field<Node> beastBtn{"beastBtn"};
  Field<Node> places{"places"};
  Field<UISuperGrid> listGrid{"listGrid"};
  Field<CompoundBeastSoulItemCtrl> soulItem{"soulItem"};
  Field<Node> stuffs{"stuffs"};
  Field<CompoundBeastStuffCtrl> nextLvSoul{"nextLvSoul"};
  Field<UILabel> nextLvName{"nextLvName"};
  Field<AttributeLine> nextLvEffect{"nextLvEffect"};
  Field<Node> compoundBtn{"compoundBtn"};
  Field<PriceCtrl> buyBtn{"buyBtn"};
  Field<UILabel> buyTip{"buyTip"};
  Field<UILabel> compoundAllActiveTip{"compoundAllActiveTip"};
  // The same list, in the same order, as the grid shows. Select turns a grid index into a soul
  // with it, so the two must be set together.
  SoulList souls_;
  int32_t selectedSoulId_ = 0;
  // True from sending until the animation is over. It stops both SetData and a second compounding.
  bool compounding_ = false;
  UnderWay compound_all_;
};
using Compound = CompoundBeastSoulPanel;
const PanelClass<Compound, &Compound::OnBeastClicked, &Compound::OnCompoundBtnClicked,
                 &Compound::OnCompoundAllBtnClicked>
    kCompoundPanel(panels::CompoundBeastSoulPanel);
const PanelSample kCompoundSample(panels::CompoundBeastSoulPanel, {.player = "collector"});

}  // namespace
}  // namespace game::beasts
