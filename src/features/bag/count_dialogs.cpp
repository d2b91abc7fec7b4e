/*
 * Lets the player pick a count for one entry of the bag, to use or compose, sell or synthesise it.
 * OnOpen in the shared base keeps the entry, draws its icon and texts, and hands over to Begin,
 * which either calls Offer with the limits of the stepper or closes the dialog. Changes of the
 * stepper come back through OnCount, which asks Note for its text. A tap on confirm passes the
 * count to Confirm, whose answer decides whether the dialog closes.
 */
#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_data.h"
#include "data/items/cost.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "features/bag/use_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BagBatchUse.h"
#include "panels/BagMulSell.h"
#include "panels/UISynthesePanel.h"
#include "protocol/heronew.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/items/bag_item.h"

namespace game::bag {
namespace {

// Chooses how many of an entry of the bag to act on.
class CountDialog : public PanelOf<panels::BagBatchUse> {
 public:
  void OnOpen(Shared<Record> entry) override {
    entry_ = entry;
    // An entry without a detail closes the dialog before Begin runs, so the subclasses start from
    // an entry that is set.
    const auto detail = entry_ ? DetailOf(*entry_) : std::nullopt;
    if (!detail) return ClosePanel();
    ShowBagEntry(*iconCtrl, *entry_);
    nameLabel->SetText(detail->name);
    about->SetText(detail->about);
    stepper->onChange = {this, &CountDialog::OnCount};
    Begin();
  }
  void OnConfirmClick() {
    // Zero is stopped here, so Confirm receives at least 1.
    if (Count() > 0 && Confirm(Count())) ClosePanel();
  }

 protected:
  virtual void Begin() = 0;
  virtual std::string Note(int64_t count) const = 0;
  virtual bool Confirm(int32_t count) = 0;  // false leaves the dialog open

  // The lower limit is 1, or 0 when nothing can be had: with `most` at 0 the range is 0 to 0, and
  // OnCount disables the confirm button for a count of 0.
  void Offer(int64_t owned, int64_t most, int64_t count) {
    ownNum->SetText(TextOf("Bag_Owned", MUtils::FormatNumber(owned)));
    stepper->Reset(std::min<int64_t>(1, most), most, count);
  }
  template <class T>
  Shared<T> EntryAs() const {
    return entry_.Is<T>() ? entry_.As<T>() : nullptr;
  }
  const Record& Entry() const { return *entry_; }

 private:
  int32_t Count() const { return static_cast<int32_t>(stepper->Count()); }  // no stack holds more
  void OnCount() {
    note->SetText(Note(stepper->Count()));
    confirm->SetIsEnabled(stepper->Count() > 0);
  }

  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> about{"about"};
  Field<UILabel> ownNum{"ownNum"};
  Field<CountStepper> stepper{"stepper"};
  Field<UILabel> note{"note"};
  Field<UIButton3> confirm{"confirm"};
  Shared<Record> entry_;
};

// Uses several items at once, or composes several things from fragments.
class UIBagBatchUse : public CountDialog {
 protected:
  void Begin() override {
    // Fragments are tried first and start at the most that can be composed, 2 for 45 fragments at
    // 20 apiece; items start at 1.
    if (const auto fragments = FragmentsOf(Entry()))
      return Offer(fragments->owned, fragments->Wholes(), fragments->Wholes());
    const auto item = EntryAs<ItemDataInfo>();
    if (!item) return ClosePanel();
    const int64_t held = item->itemBagInfo->count;
    // A stack of 30 with an openItemNub of 20 offers 1 to 20, a stack of 5 offers 1 to 5.
    Offer(held, std::min<int64_t>(held, item->itemTemplateVO->openItemNub), 1);
  }
  std::string Note(int64_t count) const override {
    if (const auto fragments = FragmentsOf(Entry()))
      return TextOf("HeroShards_cost", MUtils::FormatNumber(count * fragments->needed));
    const int32_t most = EntryAs<ItemDataInfo>()->itemTemplateVO->openItemNub;
    // The limit is mentioned only when the item's own is below the general one; otherwise the note
    // is empty.
    return most < StaticDataCenter::GetConstVO()->openItemMaxNub ? TextOf("BagBatchMaxUse", most) : "";
  }
  bool Confirm(int32_t count) override {
    if (const auto item = EntryAs<ItemDataInfo>()) {
      // Checked at the tap, not at opening. A shortage shows a toast and returns false, so the
      // player can still lower the count.
      if (!Cost(EItemType::NormalItem, item->itemBagInfo->itemId, count).Enough()) {
        Toast("minusitembag_fail1");
        return false;
      }
      SendUse(*item, count);
      return true;
    }
    return Compose(Entry(), count);
  }
};

// Sells several items, or fragments of a hero.
class UIBagMulSell : public CountDialog {
 protected:
  void Begin() override {
    if (const auto item = EntryAs<ItemDataInfo>()) {
      // Set ahead of Offer because Note multiplies by it: at a price of 250, a count of 4 comes to
      // 1000.
      price_ = item->itemTemplateVO->recyclingPrice;
      Offer(item->itemBagInfo->count, item->itemBagInfo->count, 1);
    } else if (const auto hero = EntryAs<HeroDebrisData>()) {
      price_ = hero->heroDebrisTmpl->thePrice;
      Offer(hero->heroDebrisServerData->count, hero->heroDebrisServerData->count, 1);
    } else {
      ClosePanel();  // nobody buys the rest
    }
  }
  std::string Note(int64_t count) const override { return MUtils::FormatNumber(count * price_); }
  bool Confirm(int32_t count) override {
    if (const auto hero = EntryAs<HeroDebrisData>()) {
      HeronewCGMessage::CG_Sell_Herofragment(hero->heroDebrisServerData->key, count, true);
      return true;
    }
    // Begin closed the dialog for all but items and hero fragments, so what is left here is an
    // item.
    const auto sold = MakeShared<SellBagInfo>();
    sold->bagType = BagDataCenter::Item;
    sold->key = EntryAs<ItemDataInfo>()->Key();
    sold->count = count;
    BagInfoCGMessage::CG_BatchSell_BagInfo({sold}, true);
    return true;
  }

 private:
  int64_t price_ = 0;
};

// Makes one thing from several of the same kind, as often as the player likes.
class UISynthesePanel : public CountDialog {
 protected:
  void Begin() override {
    constexpr int64_t kMostAtOnce = 50;
    const auto item = EntryAs<ItemDataInfo>();
    if (!item) return ClosePanel();
    const int64_t held = item->itemBagInfo->count;
    // The count is of things to make, not of parts: 1000 parts at 5 each would make 200, and
    // kMostAtOnce cuts that to 50.
    const FragmentCount parts{held, item->itemTemplateVO->synthetic};
    whole->SetInfo(item->itemTemplateVO->syntheticID, EItemType::NormalItem, 1);
    Offer(held, std::min(parts.Wholes(), kMostAtOnce), 1);
  }
  std::string Note(int64_t) const override {
    const ItemTemplateVO& part = *EntryAs<ItemDataInfo>()->itemTemplateVO;
    // This local row hides the field of the same name. Without a row the name is left blank, while
    // the needed number still shows.
    const auto whole = ItemTemplateVODataCenter::GetTemplateVO(part.syntheticID, false);
    return TextOf("Bag_Prompt_SystheseNeedCount", part.synthetic, whole ? TextOf(whole->nameID) : "");
  }
  bool Confirm(int32_t count) override {
    SendUse(*EntryAs<ItemDataInfo>(), count);
    return true;
  }

 private:
  Field<UIIconCtrl> whole{"whole"};  // what comes of it
};

Shared<Record> SampleItem(int32_t id) { return BagDataCenter::GetItemByID(id); }

const PanelClass<UIBagBatchUse, &UIBagBatchUse::OnConfirmClick> kBatchUse(panels::BagBatchUse);
// The lookup sits inside the lambda, so it runs when the sample asks for its arguments and not
// while the constants are set up.
const PanelSample kBatchUseSample(panels::BagBatchUse,
                                  {.player = "veteran", .args = [] { return Args{SampleItem(401)}; }});
const PanelClass<UIBagMulSell, &UIBagMulSell::OnConfirmClick> kMulSell(panels::BagMulSell);
const PanelSample kMulSellSample(panels::BagMulSell,
                                 {.player = "veteran", .args = [] { return Args{SampleItem(112)}; }});
const PanelClass<UISynthesePanel, &UISynthesePanel::OnConfirmClick> kSynthese(panels::UISynthesePanel);
const PanelSample kSyntheseSample(panels::UISynthesePanel,
                                  {.player = "veteran", .args = [] { return Args{SampleItem(410)}; }});

}  // namespace
}  // namespace game::bag
