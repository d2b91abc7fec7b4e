/*
 * Shows a hero's skins in two places: a page of the hero information panel, and a panel of its own
 * that lists every skin with its status. Both take their skins from SkinDataCenter, keep the index
 * of the selected one and derive all labels and buttons from it. A press on a button only sends a
 * request; the picture changes when the data comes back, through SetData on the page and through
 * the watched data types in the panel. The free functions at the top turn a skin's table row into
 * text and are shared by both.
 */
#include <algorithm>

#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/items/item_tips.h"
#include "data/skins/skin_data_center.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/SkinDataUpdate.h"
#include "enums/items.h"
#include "features/heroes/common.h"
#include "features/heroes/public/hero_screens.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroSkinPanel.h"
#include "panels/SkinTipsPanel.h"
#include "protocol/heronew.h"
#include "shell/format_time.h"
#include "shell/percent.h"
#include "shell/pop_tips.h"
#include "tables/rows/skins.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/texts/count_down_timer.h"

namespace game::heroes {

// Types up to 3 stay for good, and 4 and above run out.
bool IsTimeLimited(const skinTemplateVO& skin) {
  constexpr int32_t kLastTypeThatStays = 3;
  return skin.type > kLastTypeThatStays;
}

// Builds one line for each value row, such as "<attribute> +120", or with a percentage when the
// row's show is 1. Ids without a row are skipped, and if no line comes out the text says that the
// skin has no attributes.
std::string SkinValuesText(const skinTemplateVO& skin) {
  std::string text;
  for (const int32_t id : skin.values()) {
    const auto row = valueTemplateVODataCenter::GetTemplateVO(id, false);
    if (!row) continue;
    // The line break depends on the text so far and not on the position in the list, so a skipped
    // first id leaves no blank line at the top.
    text += Join(text.empty() ? "" : "\n", AttributeName(EmHeroAttributes{row->attributeType}), " +",
                 row->show == 1 ? PercentText(row->value) : Join(row->value));
  }
  return text.empty() ? TextOf("skin_attribute_no") : text;
}

// Tells the duration that the table gives, not what is left to the player. The page shows the
// latter in a timer beside it.
std::string SkinTimeText(const skinTemplateVO& skin) {
  return TextOf("skinTips09", IsTimeLimited(skin) ? TimeLeftText(skin.time) : TextOf("skinTips10"));
}

// A skin that runs out leads to its own sources even if it has a fragment. Only a lasting skin
// with a fragment id above 0 leads to the fragment's sources.
void ShowSkinSources(const skinTemplateVO& skin) {
  if (IsTimeLimited(skin) || skin.fragmentID <= 0)
    return MUtils::ShowItemSources(EItemType::Skin, skin.skinID);
  MUtils::ShowItemSources(EItemType::SkinFragment, skin.fragmentID);
}

namespace {

bool IsOwned(const SkinData& skin) { return skin.statusType != SkinDataCenter::kNotOwned; }
// The row is used unchecked, so the skinId must be one that the table has.
const skinTemplateVO& RowOf(const SkinData& skin) {
  return *skinTemplateVODataCenter::GetTemplateVO(skin.skinId, true);
}

// The player may have the hero more than once, but each costume fits one of them at a time.
std::string WhyNotWorn(int32_t skin, const HeroData& hero) {
  // A heroKey above 0 marks a skin as worn. If hero 12 wears the skin and the question comes for
  // hero 30, the answer is that another one has it on; if nobody wears it, the answer is that the
  // player doesn't own it.
  const bool worn_by_other = std::ranges::any_of(SkinDataCenter::GetAllSkin(), [&](const auto& each) {
    return each->skinId == skin && each->heroKey > 0 && each->heroKey != hero.Key();
  });
  return worn_by_other ? TextOf("HeroSkin_OnOther", TextOf(hero.heroTmpl->nameType))
                       : TextOf("HeroSkin_Not_Own");
}

// A skin in the list of the page.
class SkinChoiceCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto skin = Data<SkinData>();
    const skinTemplateVO& row = RowOf(*skin);
    portrait->SetPortrait({.heroId = row.heroID, .pictureId = row.icon, .grey = !IsOwned(*skin)});
    skinName->SetText(TextOf(row.nameKey));
    // Marks a skin that any hero wears, not just the hero of the page.
    wornMark->SetActive(skin->heroKey > 0);
    // A cell that is filled anew takes the mark from its entry, so it can't keep the one of the
    // skin it showed before.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { chosen->SetActive(selected); }

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> skinName{"labelName"};
  Field<Node> wornMark{"wornMark"};
  Field<Node> chosen{"chosen"};
};
const ComponentClass<SkinChoiceCell> kSkinCellClass;

// The page of the hero information panel on which a hero puts skins on and off.
class HeroInfoPanelSkinPage : public HeroPage {
 public:
  // The same hero comes again on a refresh, and then the player's selection stays. For a different
  // hero, or the first one after OnDisable, the selection jumps to the skin he wears, or to the
  // first in the list if he wears none.
  void SetData(const Shared<HeroData>& hero) override {
    skins_ = SkinDataCenter::GetSkinOnHero(hero->Key(), true);
    if (std::exchange(hero_, hero) != hero) {
      const auto worn =
          std::ranges::find(skins_, hero->Key(), [](const auto& skin) { return skin->heroKey; });
      selected_ = worn == skins_.end() ? 0 : static_cast<int>(worn - skins_.begin());
    }
    grid->SetItemCallbackAction({this, &HeroInfoPanelSkinPage::OnSkinClick});
    grid->SetInfoList(skins_, item);
    skinDetails->SetActive(!skins_.empty());
    // The list may have become shorter: with selected_ at 4 and three skins left, the third one,
    // index 2, is selected. An empty list must not reach Select, which reads the selected skin.
    if (!skins_.empty()) Select(std::min(selected_, static_cast<int>(skins_.size()) - 1));
  }
  // Forgetting the hero makes the next SetData count as a change, so the page reopens on the worn
  // skin.
  void OnDisable() override { hero_ = nullptr; }

  void OnObtain() { ShowSkinSources(RowOf(Skin())); }
  void OnWear() { SkinDataCenter::RequestDressSkin(hero_->Key(), Skin().skinKey); }
  void OnWearRefused() { UIPopTipsManager::PopText(WhyNotWorn(Skin().skinId, *hero_)); }
  void OnTakeOff() { SkinDataCenter::RequestTakeOffSkin(hero_->Key()); }
  void OnHideClick() { SkinDataCenter::RequestShowSkin(hero_->Key()); }  // its button stands for "hidden"
  void OnShowClick() { SkinDataCenter::RequestHideSkin(hero_->Key()); }

 private:
  // Needs a list with at least one skin and selected_ within it, which SetData sees to before it
  // calls Select.
  const SkinData& Skin() const { return *skins_.at(selected_); }

  // The first tap on a skin selects it; a tap on the one already selected opens its tips.
  void OnSkinClick(UISuperGridItemCtrl& cell) {
    if (cell.info->mDataIndex != selected_) return Select(cell.info->mDataIndex);
    // An owned skin is named by the key of the player's copy, any other by its id in the table.
    Open(panels::SkinTipsPanel, IsOwned(Skin()) ? Value(Skin().skinKey) : Value(Skin().skinId));
  }
  // The index is stored first because Skin() reads it for everything that follows.
  void Select(int index) {
    selected_ = index;
    grid->SelectItem(index);
    const SkinData& skin = Skin();
    skinNameLbl->SetText(TextOf(RowOf(skin).nameKey));
    skinValues->SetText(SkinValuesText(RowOf(skin)));
    ShowTime(skin);
    // A skin on another hero is owned but doesn't count as worn here, so the buttons for hiding
    // and taking off stay away.
    const bool worn = IsOwned(skin) && skin.heroKey == hero_->Key(),
               hidden = hero_->heroServerData->isHide == 1;
    // A skin that runs out can be obtained again, so its button stays even when the player owns
    // it.
    obtainBtn->SetActive(!IsOwned(skin) || IsTimeLimited(RowOf(skin)));
    hideBtn->SetActive(worn && hidden);
    showBtn->SetActive(worn && !hidden);
    takeOffBtn->SetActive(worn);
    wearBtn->node().SetActive(!worn);
    const bool is_over = IsTimeLimited(RowOf(skin)) && skin.limitTime.Passed();
    // A heroKey below 1 means that nobody wears the skin. It must be owned, free and not run out
    // before this hero can put it on.
    wearBtn->SetIsEnabled(IsOwned(skin) && skin.heroKey < 1 && !is_over);
  }
  void ShowTime(const SkinData& skin) {
    const skinTemplateVO& row = RowOf(skin);
    // Only an owned skin has an end to count down to. For the rest the timer is hidden and not
    // started.
    const bool runs = IsTimeLimited(row) && IsOwned(skin);
    skinTimeLbl->SetText(Join(SkinTimeText(row), runs ? TextOf("skinTips15") : ""));
    skinLeftTimer->node().SetActive(runs);
    if (runs) skinLeftTimer->StartCountDown(skin.limitTime);
  }

  Field<UISuperGrid> grid{"grid"};
  Field<SkinChoiceCell> item{"skinItem"};
  Field<Node> skinDetails{"skinDetails"};
  Field<UILabel> skinNameLbl{"skinNameLbl"};
  Field<UILabel> skinValues{"skinValues"};
  Field<UILabel> skinTimeLbl{"skinTimeLbl"};
  Field<UICountDownTimer> skinLeftTimer{"skinLeftTimer"};
  Field<Node> obtainBtn{"obtainBtn"};
  Field<Node> hideBtn{"hideBtn"};
  Field<Node> showBtn{"showBtn"};
  Field<UIButton3> wearBtn{"wearBtn"};
  Field<Node> takeOffBtn{"takeOffBtn"};
  Shared<HeroData> hero_;
  SkinDataCenter::Skins skins_;
  int selected_ = 0;
};
using SkinPage = HeroInfoPanelSkinPage;
const ComponentClass<SkinPage, &SkinPage::OnObtain, &SkinPage::OnWear, &SkinPage::OnWearRefused,
                     &SkinPage::OnTakeOff, &SkinPage::OnHideClick, &SkinPage::OnShowClick>
    kSkinPageClass;

// An entry has no skinServer when the hero can't put the skin on, either because the player lacks
// it or because another hero wears it. The pointer has to be tested before the status.
bool IsDressed(const HeroSkinInfo& skin) { return skin.skinServer && skin.skinServer->status == 1; }

// A skin of the change panel. Only the selected one is folded out.
struct SkinEntry {
  // The status text is made by the panel, since the cell doesn't know the hero that it depends on.
  Shared<HeroSkinInfo> skin;
  std::string status;
  bool selected = false;
};

class HeroSkinItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto& [skin, status, selected] = *Data<SkinEntry>();
    face->SetImage(skin->skinTemp->icon);
    lblSkinName->SetText(TextOf(skin->skinTemp->nameKey));
    lblSkinStatus->SetText(status);
    lblSkinAttributes->SetText(SkinValuesText(*skin->skinTemp));
    lblSkinObtain->SetText(TextOf(skin->skinTemp->obtainKey));
    content->SetActive(selected);
    selectBg->SetActive(selected);
  }

 private:
  Field<UIImageCtrl> face{"face"};
  Field<UILabel> lblSkinName{"lblSkinName"};
  Field<UILabel> lblSkinStatus{"lblSkinStatus"};
  Field<UILabel> lblSkinAttributes{"lblSkinAttributes"};
  Field<UILabel> lblSkinObtain{"lblSkinObtain"};
  Field<Node> content{"content"};
  Field<Node> selectBg{"selectBg"};
};
const ComponentClass<HeroSkinItemCtrl> kSkinEntryClass;

// The same in a screen of its own, for the line-up.
class HeroSkinChangePanel : public PanelOf<panels::HeroSkinPanel> {
 public:
  // The list is refreshed for this hero before the index of the worn skin is asked for, as that
  // call isn't told which hero is meant. Watching comes last because Redraw needs both hero_ and
  // selected_.
  void OnOpen(Shared<HeroData> hero) override {
    hero_ = hero;
    if (!hero_) return ClosePanel();
    HeroSkins::RefreshHeroSkinInfoList(hero_, SkinDataCenter::GetSkinOnHero(hero_->Key(), false));
    selected_ = HeroSkins::GetWearHeroSkinIndex();
    skinList->SetItemCallbackAction({this, &HeroSkinChangePanel::OnSkinTabClick});
    DisplayModelManager::PlayHeroBornSound(hero_->heroTmpl->heroID);
    Watch({EmDataType::HERO_DATA_LIST, EmDataType::SkinDataUpdate}, &HeroSkinChangePanel::Redraw);
  }
  // Relies on current_ being set. Redraw enables the button only for a selected skin that has a
  // skinServer and isn't worn yet.
  void OnChangeSkinBtnClicked() {
    HeronewCGMessage::CG_Wear_Skin(current_->skinTemp->skinID, current_->heroKey, true);
  }
  void OnChangeSkinRefused() {
    if (current_) UIPopTipsManager::PopText(StatusOf(*current_));
  }

 private:
  // Gives the list and the refusal the same wording, so a tap that is turned down repeats what the
  // entry says.
  std::string StatusOf(const HeroSkinInfo& skin) const {
    if (!skin.skinServer) return WhyNotWorn(skin.skinTemp->skinID, *hero_);
    return TextOf(IsDressed(skin) ? "HeroSkin_Dressed" : "HeroSkin_Not_Dress");
  }
  void OnSkinTabClick(UISuperGridItemCtrl& cell) {
    selected_ = cell.info->mDataIndex;
    DisplayModelManager::PlayHeroBornSound(hero_->heroTmpl->heroID);
    Redraw();
  }
  void Redraw() {
    HeroSkins::RefreshHeroSkinInfoList(hero_, SkinDataCenter::GetSkinOnHero(hero_->Key(), false));
    const int32_t level = hero_->heroServerData->lv;
    // The maximum is never shown below the level itself: level 105 with a maximum of 100 gives 105
    // for both numbers.
    labelLevel->SetText(
        TextOf("Heroes_LevelOfMax", level,
               std::max<int32_t>(level, HeroGrowth::GetHeroMaxLevel(hero_->heroTmpl->heroID))));
    std::vector<SkinEntry> entries;
    // Cleared first, so that an index that is no longer in the list leaves no skin selected
    // instead of an outdated one.
    current_ = nullptr;
    for (const auto& skin : HeroStore::State().heroSkinInfolist) {
      // The selection is matched with the skin's own index, while a tap stores the position in the
      // grid. The two must agree, so the entries keep the order of the list.
      entries.push_back({skin, StatusOf(*skin), skin->index == selected_});
      if (skin->index == selected_) current_ = skin;
    }
    // The selected entry shows more than the others, so the rows can't share one height.
    skinList->SetInfoList(entries, skinEntry, {.varyH = true});
    const bool is_dressed = current_ && IsDressed(*current_);
    btnDress->SetIsEnabled(current_ && current_->skinServer && !is_dressed);
    // With the worn skin or none selected, the hero stands as he is. Any other skin is a preview,
    // built from his table row with the skin's model.
    if (!current_ || is_dressed) return theatre->Show(*hero_);
    theatre->Show(*hero_->heroTmpl, EmModelDisplayType::HeroPanelHeroDisplayInfo, current_->skinTemp->model,
                  hero_->heroServerData->fightPower);
  }

  Field<HeroTheatre> theatre{"theatre"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UISuperGrid> skinList{"skinList"};
  Field<HeroSkinItemCtrl> skinEntry{"skinEntry"};
  Field<UIButton3> btnDress{"btnDress"};
  Shared<HeroData> hero_;
  Shared<HeroSkinInfo> current_;
  int selected_ = -1;  // in the list; at first the one that the hero wears
};
const PanelClass<HeroSkinChangePanel, &HeroSkinChangePanel::OnChangeSkinBtnClicked,
                 &HeroSkinChangePanel::OnChangeSkinRefused>
    kSkinPanel(panels::HeroSkinPanel);
const PanelSample kSkinSample(panels::HeroSkinPanel,
                              {.player = "veteran", .args = [] { return Args{SampleHero()}; }});

}  // namespace
}  // namespace game::heroes
