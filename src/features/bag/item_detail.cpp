/*
 * Shows one entry of the bag in detail and acts on it. RefreshDetail keeps the entry in entry_,
 * fills in the texts and decides which buttons are seen and enabled; the click handlers work from
 * entry_, so they depend on that call having come first. For items, UseNow gathers the player's
 * state and gets a Use for it, which RefreshDetail reads to disable the button and UseItem reads
 * to act. Fragments take a shorter way, through their count alone.
 */
#include "features/bag/item_detail.h"

#include "data/bag/bag_data_center.h"
#include "data/go_to.h"
#include "data/heroes/hero_card.h"
#include "data/heroes/hero_data.h"
#include "data/heroes/hero_fragments.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "features/bag/use_rules.h"
#include "panels/BagBatchUse.h"
#include "panels/BagMulSell.h"
#include "panels/GiftpackageChoosePanel.h"
#include "panels/SkinTipsPanel.h"
#include "panels/UICommonlyFragmentPanel.h"
#include "panels/UISynthesePanel.h"
#include "protocol/skin.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/functions.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skins.h"
#include "tables/rules/heroes.h"
#include "widgets/items/bag_item.h"
#include "widgets/parts/show.h"

namespace game::bag {
namespace {

const ComponentClass<ItemDetailTab, &ItemDetailTab::OnUseClick, &ItemDetailTab::OnUseRefused,
                     &ItemDetailTab::OnSellClick, &ItemDetailTab::OnSellRefused, &ItemDetailTab::OnSkinTips,
                     &ItemDetailTab::OnHeroClick, &ItemDetailTab::OnBlankScrapsClick,
                     &ItemDetailTab::OnSourcesClick>
    kDetail;

// Null unless the item is a bag out of which the player chooses one thing.
Ptr<const giftTemplateVO> ChosenGiftOf(const ItemTemplateVO& item) {
  constexpr int32_t kChosen = 2;
  if (EItemType{item.type} != EItemType::GoodieBag) return nullptr;
  const auto gift = giftTemplateVODataCenter::GetTemplateVO(item.useID, true);
  return gift && gift->openType == kChosen ? gift : nullptr;
}

// With its name, which the bag does not show.
void TellWhatIsClosed(int32_t functionID) {
  // A level that is too low gets a toast with the function's name, as at level 20 for one that
  // opens at 30. Other reasons, or a function without a row, go to the general tips.
  const auto function = NewFunctionTemplateVODataCenter::GetTemplateVO(functionID, true);
  if (!function || RoleDataCenter::GetLevel() >= function->openLv) {
    RoleDataCenter::IsFunctionOpenedAndShowTips(functionID);
  } else {
    Toast("Function_Opens", TextOf(function->functionNameLang), TextOf(function->clickTips));
  }
}

// Takes the state afresh at each call, so a tap is judged by the present level and counts, not by
// those of the last refresh. `stack` is this entry alone, `owned` what the bag counts under the
// item's ID.
Use UseNow(const ItemDataInfo& item) {
  const ItemTemplateVO& row = *item.itemTemplateVO;
  return UseOf(row, {.role_level = RoleDataCenter::GetLevel(),
                     .may_use_horn = RoleDataCenter::Info().lastShieldTime <= 0,
                     .function_open = RoleDataCenter::IsFunctionOpened(row.usePanelID),
                     .chosen_gift = !!ChosenGiftOf(row),
                     .stack = item.itemBagInfo->count,
                     .owned = BagDataCenter::GetItemNumLongByID(row.itmeID)});
}

}  // namespace

void ItemDetailTab::RefreshDetail(const Shared<Record>& entry) {
  const auto detail = entry ? DetailOf(*entry) : std::nullopt;
  entry_ = detail ? entry : nullptr;
  node().SetActive(!!detail);
  if (!detail) return;
  ShowBagEntry(*icon, *entry);
  nameLable->SetText(detail->name);
  description->SetText(detail->about);
  part::Show(useButton, detail->has_buttons);
  part::Show(sellButton, detail->has_buttons && !detail->of_skin);
  useCaption->SetText(TextOf(FragmentsOf(*entry) ? "Cell_Compound" : "Bag_Use"));
  const auto item = entry.Is<ItemDataInfo>() ? entry.As<ItemDataInfo>() : nullptr;
  // Fragments are judged by `usable` alone. An item must also not be refused: one that needs level
  // 30 is disabled at level 20, and OnUseRefused tells why.
  useButton->SetIsEnabled(detail->usable && !(item && IsRefusal(UseNow(*item))));
  sellButton->SetIsEnabled(detail->sellable);
  skinTipButton->SetActive(detail->of_skin);
  heroButton->SetActive(detail->of_hero);
  blankScrapsButton->SetActive(detail->of_hero && HeroFragments::HasBlankScraps());
  sourcesButton->SetActive(FragmentsOf(*entry) && !detail->usable);
  // Must come after the buttons are set: for an expired item it disables the use button, which the
  // lines above may have enabled.
  ShowTimeLeft();
}

void ItemDetailTab::ShowTimeLeft() {
  const auto item = entry_.Is<ItemDataInfo>() ? entry_.As<ItemDataInfo>() : nullptr;
  const auto end = item ? item->GoodUntil() : std::nullopt;
  part::Show(timeRemainTimer, end.has_value());
  // Stops the countdown of the entry shown before, which could otherwise run out and mark the new
  // one as expired.
  timeRemainTimer->SetCounting(false);
  if (!end) return;
  if (end->Passed()) return TimeOver();
  timeRemainTimer->StartCountDown(*end, {this, &ItemDetailTab::TimeOver});
}

void ItemDetailTab::TimeOver() {
  timeRemainTimer->SetCounting(false);
  timeRemainTimer->SetText(TextOf("ID_General_Item_TimeOut"));
  useButton->SetIsEnabled(false);
}

void ItemDetailTab::OnUseClick() {
  const Shared<Record> entry = entry_;
  if (!entry) return;
  if (const auto fragments = FragmentsOf(*entry)) {
    const Use use = UseOf(*fragments);
    if (use == Use::One) Compose(*entry, 1);
    if (use == Use::Several) Open(panels::BagBatchUse, entry);
  } else if (entry.Is<ItemDataInfo>()) {
    UseItem(entry.As<ItemDataInfo>());
  }
}

void ItemDetailTab::UseItem(const Shared<ItemDataInfo>& item) {
  const ItemTemplateVO& row = *item->itemTemplateVO;
  switch (UseNow(*item)) {
    case Use::Nothing: return;
    case Use::One: return SendUse(*item, 1);
    case Use::Several: return Open(panels::BagBatchUse, item);
    case Use::Panel: GoTo(row.usePanel); return;
    // ChosenGiftOf finds its row here, since UseNow answers ChosenGift only after the same lookup
    // has succeeded.
    case Use::ChosenGift: return Open(panels::GiftpackageChoosePanel, item->Key(), ChosenGiftOf(row)->giftID);
    case Use::Synthesis: return Open(panels::UISynthesePanel, item);
    case Use::LevelTooLow: return Toast("BagUseLevelPrompt", row.uselevel);
    case Use::HornForbidden: return Toast("UseHorn_ForbidTips");
    case Use::FunctionClosed: return TellWhatIsClosed(row.usePanelID);
    case Use::TooFewToSynthesise: return Toast("Bag_Prompt_SyntheseNotEnoughTip", row.synthetic);
  }
}

void ItemDetailTab::OnUseRefused() {
  if (FragmentsOf(*entry_)) return OnSourcesClick();
  const auto item = entry_.Is<ItemDataInfo>() ? entry_.As<ItemDataInfo>() : nullptr;
  const auto end = item ? item->GoodUntil() : std::nullopt;
  // Expiry is asked first because UseNow does not look at time: UseItem could otherwise send the
  // use of an expired item as if it were still good.
  if (end && end->Passed()) return Toast("error_honey_old");
  if (item && item->itemTemplateVO->use != 0) return UseItem(item);  // which tells what it lacks
  Toast("Bag_NoUseHere");
}

void ItemDetailTab::OnSellClick() {
  if (entry_) Open(panels::BagMulSell, entry_);
}

void ItemDetailTab::OnSellRefused() { Toast("BagItemCanNotSale"); }

void ItemDetailTab::OnSkinTips() {
  // The cast holds because `of_skin`, which shows this button, is set for skin fragments only.
  const int32_t id = entry_.As<SkinFragmentData>()->skinFragmentId;
  if (const auto row = skinFragmentTemplateVODataCenter::GetTemplateVO(id, true))
    Open(panels::SkinTipsPanel, row->skinID);
}

void ItemDetailTab::OnHeroClick() {
  ShowHeroCard(HeroOfFragment(entry_.As<HeroDebrisData>()->heroDebrisTmpl->heroID));
}

// Its button shows only for fragments that do not yet make a whole; the cost in their detail names
// the type, the ID and the number one whole takes.
void ItemDetailTab::OnSourcesClick() { DetailOf(*entry_)->fragments.ShowOrigin(); }

void ItemDetailTab::OnBlankScrapsClick() {
  const HeroFragmentTemplateVO& row = *entry_.As<HeroDebrisData>()->heroDebrisTmpl;
  Open(panels::UICommonlyFragmentPanel, MakeRewardData({EItemType::HeroDebris, row.heroID, row.synthesis}));
}

}  // namespace game::bag
