/*
 * Lists the compounds that can be made at the star the manager offers, lets the player tick some
 * up to a limit, and sends the ticked ones in one request. RefreshData builds the entries, a click
 * on a row flips one, and Compound collects them, asks about losses, sends and shows the result.
 * While compounding_ is set the list stays as it was sent, since what happens after the answer is
 * judged by it. The refund may come before or after the answer, so it lies in a shared KeptRefund
 * that the panel and the closing callback both hold.
 */
#include <algorithm>

#include "data/formation/lineup_guards.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_uses.h"
#include "data/items/item_helpers.h"
#include "data/items/reward_popup.h"
#include "data/resonance/resonance_crystal.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HeroMaterialUpdate.h"
#include "features/heroes/common.h"
#include "features/heroes/compound_choice.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OneKeyCompoundPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/screen_slot.h"
#include "tables/rows/heroes_growth.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"

namespace game::heroes {
namespace {

constexpr int32_t kOneKeyKind = 2;  // of the request

// A compound of the list, and whether the player wants it.
struct OneKeyEntry : Record {
  Shared<OneKeyCompoundData> compound;
  bool ticked = false;
};

// The refund comes while the new heroes are shown, and is shown after them.
struct KeptRefund : Record {
  // Empty until the refund arrives, which may be after the callback that reads it was made.
  Shared<GC_Sys_Reward_Msg> notice;
};

// One compound: the hero, the others that are used up, and what becomes of him.
class HeroOneKeyCompoundItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto entry = Data<OneKeyEntry>();
    const OneKeyCompoundData& compound = *entry->compound;
    ShowCard(*mainMaterial, compound.Main());
    // Counts on across the slots, so the materials fill the cells without gaps. With 3 materials
    // and 5 cells, cells 0 to 2 are shown and 3 and 4 hidden; materials beyond the last cell are
    // not drawn.
    size_t used = 0;
    const auto cells = otherMaterial->GetComponentsInChildren<HeroPortraitCtrl>(Inactive::Include);
    for (size_t slot = 1; slot < kFormulaSlots; ++slot) {
      for (const auto& material : compound.materials[slot]) {
        if (used < cells.size()) ShowCard(*cells[used++], material);
      }
    }
    for (size_t i = 0; i < cells.size(); ++i) cells[i]->node().SetActive(i < used);
    // The result is the formula's hero, drawn at the level of the main one.
    if (const auto row = HeroTemplateVODataCenter::GetTemplateVO(compound.formulaTemp->heroID, true))
      compoundMaterial->SetPortrait(row->heroID, row->piture, row->campType, row->star,
                                    compound.Main().level);
    selectBox->SetSprite(entry->ticked ? "ui/box_on" : "ui/box_off");
  }

 private:
  static void ShowCard(HeroPortraitCtrl& card, const HeroAndMaterialHeroData& material) {
    // Stays 0 for a material without a row. A hero's picture follows its shown skin, while a plain
    // material takes the icon of its own table and passes 0 as hero id.
    int32_t picture = 0;
    if (material.IsHero()) {
      const auto hero = HeroQueries::GetHeroDataByKey(material.material.key);
      picture = MUtils::GetIcon(material.id, HeroSkins::ShownSkinOf(hero));
    } else if (const auto row = materialHeroTemplateVODataCenter::GetTemplateVO(material.id, false)) {
      picture = row->icon;
    }
    card.SetPortrait(material.IsHero() ? material.id : 0, picture, material.camp, material.star,
                     material.level);
  }

  Field<UISprite> selectBox{"selectBox"};
  Field<HeroPortraitCtrl> mainMaterial{"mainMaterial"};
  Field<Node> otherMaterial{"otherMaterial"};
  Field<HeroPortraitCtrl> compoundMaterial{"compoundMaterial"};
};
const ComponentClass<HeroOneKeyCompoundItem> kRowClass;

// All compounds that can be made at once at one star.
class HeroOneKeyCompoundPanel : public PanelOf<panels::OneKeyCompoundPanel>, public StarUpRefundScreen {
 public:
  void OnOpen() override {
    Keep(ScreenSlot<StarUpRefundScreen>::Fill(*this));
    listTable->SetItemCallbackAction({this, &HeroOneKeyCompoundPanel::OnClickRow});
    compounding_ = false;
    RefreshData();
    // Only these make a new list, in which the player has to choose again.
    Listen(EmDataType::HERO_DATA_LIST, &HeroOneKeyCompoundPanel::OnHeroesChanged);
    Listen(EmDataType::HeroMaterialUpdate, &HeroOneKeyCompoundPanel::OnHeroesChanged);
  }
  void OnStarUpRefund(const Shared<GC_Sys_Reward_Msg>& notice) override {
    // Kept while a request runs, for Compound to look at once the answer is there; at other times
    // its arrival closes the panel.
    refund_->notice = notice;
    if (!compounding_) ClosePanel();
  }

  void OnClickUpStars() {
    if (compounding_) return;
    const Orders orders = Ticked();
    if (orders.empty()) return Toast("OneKeyCompoundPanel_unSelect");
    StartRoutine(Compound(orders));
  }

 private:
  using Orders = std::vector<Shared<OneKeyCompoundData>>;

  void OnHeroesChanged() {
    // Changes during a request are passed over; Compound refreshes by itself if the panel stays
    // open.
    if (!compounding_) RefreshData();
  }
  void RefreshData() {
    const int32_t star = UIRedPointHeroCompoundManager::GetOneKeyStar(), most = Constants().heroStarNum;
    title->SetText(TextOf(star > 3 * kOneStar ? "heroStarTips2" : "OneKeyCompoundPanel_title"));
    // Stars are counted in units of kOneStar, and dividing as float keeps a part of one.
    desc->SetText(star > 0 ? TextOf("heroStarTips3", most, static_cast<float>(star) / kOneStar) : "");
    entries_.clear();
    if (star > 0) {
      for (const auto& compound : UIRedPointHeroCompoundManager::GetOneKeyCompounds(star)) {
        const auto entry = entries_.emplace_back(MakeShared<OneKeyEntry>());
        entry->compound = compound;
        // The entry is already in the list when it is counted: with a limit of 5, the first five
        // start ticked and the sixth does not.
        entry->ticked = std::ssize(entries_) <= most;
      }
    }
    listTable->SetInfoList(entries_, tableTemp, {.bResetPos = true});
    upStarsBtn->SetIsEnabled(!entries_.empty());
  }
  void OnClickRow(UISuperGridItemCtrl& cell) {
    const auto entry = cell.Data<OneKeyEntry>();
    // Only ticking is held to the limit; a tick can be taken off at any count.
    if (!entry->ticked && std::ssize(Ticked()) >= Constants().heroStarNum) return Toast("heroStarTips5");
    entry->ticked = !entry->ticked;
    // Redraws this row alone, as handing over the list again would reset its position.
    cell.SetInfo();
  }
  Orders Ticked() const {
    Orders orders;
    for (const auto& entry : entries_) {
      if (entry->ticked) orders.push_back(entry->compound);
    }
    return orders;
  }

  // Slot 0 is left out because its hero is not used up. Materials that are not heroes are passed
  // over, so the checks on losses see owned heroes only.
  static std::vector<int64_t> SpentHeroes(const Orders& orders) {
    std::vector<int64_t> keys;
    for (const auto& order : orders) {
      for (size_t slot = 1; slot < kFormulaSlots; ++slot) {
        for (const auto& entry : order->materials[slot]) {
          if (entry.IsHero()) keys.push_back(entry.material.key);
        }
      }
    }
    return keys;
  }
  // Only what the player saw is sent: a list that was made anew meanwhile ends it.
  Routine Compound(Orders orders) {
    // The routine has its own copy of the orders, which lasts through the waits below, while
    // Ticked() tells what the list says by then.
    const std::vector<int64_t> spent = SpentHeroes(orders);
    if (const std::string_view why = WhyHeroesStay(spent); !why.empty()) co_return Toast(why);
    const bool sets_crystal = std::ranges::any_of(spent, ResonanceCrystalDataCenter::JudgeIsBaselineHero);
    if (sets_crystal || !TellLosses(spent).empty()) {
      const auto asking =
          Ask(TellLosses(spent, TextOf(sets_crystal ? "crystalTips22" : "Heroes_SpendAnyway")));
      const bool agreed = co_await asking;
      // The player agreed to the losses of these orders, so ticks that differ by now end it as
      // well.
      if (!agreed || Ticked() != orders) co_return;
    }
    std::vector<Shared<HeroUpStarBean>> requests;
    for (const auto& order : orders) requests.push_back(MakeRequest(*order));
    // Set before sending, so that hero changes arriving ahead of the answer do not rebuild the
    // list that is judged below.
    compounding_ = true;
    // A new holder for each request: an earlier refund cannot count for this one, and an earlier
    // callback keeps its own.
    refund_ = MakeShared<KeptRefund>();
    const auto sending = Send<GC_Hero_Up_Star_Msg>(HeronewCGMessage::CG_Hero_Up_Star, kOneKeyKind, requests);
    const auto answer = co_await sending;
    compounding_ = false;
    // Without an answer the list still has to catch up with changes that were passed over.
    if (!answer) co_return RefreshData();
    // The refund for trained heroes closes the screen once it is there.
    const bool goes_on =
        !refund_->notice && (std::ssize(entries_) > Constants().heroStarNum || SpendsTrainedHero(orders));
    // The panel stays open for compounds left over, as with 7 entries and a limit of 5, or for a
    // refund still to come. The callback holds the refund by pointer, so it also sees a notice
    // that arrives after this line but before the heroes are closed.
    ShowCompounded(*answer.answer, [refund = refund_] { ShowRefund(refund->notice); });
    if (goes_on) co_return RefreshData();
    ClosePanel();
  }
  // Level 1 counts as untrained, so using up a hero of level 1 gives no reason to wait for a
  // refund; one of level 2 does.
  static bool SpendsTrainedHero(const Orders& orders) {
    return std::ranges::any_of(orders, [](const auto& order) {
      return std::any_of(order->materials.begin() + 1, order->materials.end(), [](const auto& slot) {
        return std::ranges::any_of(slot, [](const auto& entry) { return entry.IsHero() && entry.level > 1; });
      });
    });
  }

  Field<UILabel> title{"title"};
  Field<UILabel> desc{"desc"};
  Field<UISuperGrid> listTable{"listTable"};
  Field<UIButton3> upStarsBtn{"upStarsBtn"};
  Field<HeroOneKeyCompoundItem> tableTemp{"tableTemp"};
  std::vector<Shared<OneKeyEntry>> entries_;
  bool compounding_ = false;
  Shared<KeptRefund> refund_ = MakeShared<KeptRefund>();
};
const PanelClass<HeroOneKeyCompoundPanel, &HeroOneKeyCompoundPanel::OnClickUpStars> kOneKeyPanel(
    panels::OneKeyCompoundPanel);
const PanelSample kOneKeySample(panels::OneKeyCompoundPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::heroes
