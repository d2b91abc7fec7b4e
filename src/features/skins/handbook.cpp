/*
 * Shows the costumes of the game in a grid, and one costume on a page of its own. The grid panel
 * asks for the handbook when it opens and builds its list anew at each update: the displayed table
 * rows in order, with an empty entry after them. Its cells read their row through Data, and a
 * click hands the row's skinID to the second panel. That panel also takes the key of a costume
 * that the player has, and only then can it run a countdown.
 */
#include <algorithm>

#include "data/items/item_tips.h"
#include "data/skins/skin_data_center.h"
#include "data_types/SkinHandBookUpdate.h"
#include "features/heroes/public/hero_screens.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/SkinHandBookPanel.h"
#include "panels/SkinTipsPanel.h"
#include "shell/toast.h"
#include "tables/rows/skins.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/parts/show_text.h"
#include "widgets/texts/count_down_timer.h"

namespace game::skins {
namespace {

// Of the costumes that last for a time, only these have a badge here. The others tell it on their own page.
constexpr int32_t kMarkedType = 4;

// A costume, or the place of those to come.
class SkinHandBookItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto skin = Data<skinTemplateVO>();
    // The empty entry at the end of the list has no row, so it shows the other root. Both roots
    // are set each time, which keeps a cell right when it gets a different entry.
    normalRoot->SetActive(bool(skin));
    comingSoomRoot->SetActive(!skin);
    if (!skin) return;
    // The hero may be missing from the table. The portrait then gets camp 0 and the owner's name
    // stays blank.
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(skin->heroID, false);
    portrait->SetPortrait({.heroId = skin->heroID,
                           .pictureId = skin->icon,
                           .camp = hero ? hero->campType : 0,
                           .grey = !SkinDataCenter::IsHad(skin->skinID)});
    skinName->SetText(TextOf(skin->nameKey));
    ownerName->SetText(hero ? TextOf("skinTips28", TextOf(hero->nameType)) : "");
    const bool marked = skin->type == kMarkedType;
    timeLmtRoot->SetActive(marked);
    if (marked) timeLeftLbl->SetText(heroes::SkinTimeText(*skin));
  }

 private:
  Field<Node> normalRoot{"normalRoot"};
  Field<Node> comingSoomRoot{"comingSoomRoot"};
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> skinName{"skinName"};
  Field<UILabel> ownerName{"ownerName"};
  Field<Node> timeLmtRoot{"timeLmtRoot"};
  Field<UILabel> timeLeftLbl{"timeLeftLbl"};
};
const ComponentClass<SkinHandBookItem> kSkinItemClass;

// Every costume that there is, those that the player never had in grey.
class SkinHandBookPanel : public PanelOf<panels::SkinHandBookPanel> {
 public:
  void OnOpen() override {
    grid->SetItemCallbackAction({this, &SkinHandBookPanel::OnSkinClick});
    Watch(EmDataType::SkinHandBookUpdate, &SkinHandBookPanel::UpdateList);
    AskWith(&SkinHandBookPanel::Ask);
  }

 private:
  void Ask() { SkinDataCenter::RequestSkinHandBook(); }
  void UpdateList() {
    std::vector<Ptr<const skinTemplateVO>> skins;
    for (const skinTemplateVO& row : skinTemplateVODataCenter::All()) {
      if (row.display != 0) skins.emplace_back(&row);
    }
    // Rows with the same sort value keep the order of the table.
    std::ranges::stable_sort(skins, {}, [](const auto& row) { return row->sort; });
    // The empty entry must come after the sort, which reads sort through each pointer and would
    // fail on a null one.
    skins.emplace_back();
    grid->SetInfoList(skins, item);
  }
  void OnSkinClick(UISuperGridItemCtrl& cell) {
    const auto skin = cell.Data<skinTemplateVO>();
    if (!skin) return Toast("skinTips14");
    // The id has to go as a 32-bit number, because the tips panel takes a 64-bit one for the key
    // of an owned costume.
    Open(panels::SkinTipsPanel, skin->skinID);
  }

  Field<UISuperGrid> grid{"skinGrid"};
  Field<SkinHandBookItem> item{"skinItem"};
};
const PanelClass<SkinHandBookPanel> kHandbookPanel(panels::SkinHandBookPanel);
const PanelSample kHandbookSample(panels::SkinHandBookPanel, {.player = "veteran"});

// One costume. Opened with its id, or with the key of one that the player has.
class SkinTipsPanel : public PanelOf<panels::SkinTipsPanel> {
 public:
  void OnOpen(Value skin) override {
    // The type of the argument decides, not its value: 64 bits mean a key, 32 bits an id.
    const bool owned = skin.Is<int64_t>();
    const auto data = owned ? SkinDataCenter::GetDataByKey(skin.As<int64_t>()) : nullptr;
    // An id is used as it is, so 66002 gives row 66002 without data. A key gives the id in its
    // data, or 0 if no data is found.
    const int32_t id = data ? data->skinId : owned ? 0 : skin.As<int32_t>();
    skin_ = skinTemplateVODataCenter::GetTemplateVO(id, false);
    // The rest of OnOpen and OnObtain read skin_ without a check, so a missing row has to end
    // here.
    if (!skin_) return ClosePanel();
    skinNameLbl->SetText(TextOf(skin_->nameKey));
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(skin_->heroID, false);
    part::ShowText(ownerHeroNameLbl, {hero ? TextOf("skinTips28", TextOf(hero->nameType)) : ""});
    skinDescLbl->SetText(TextOf(skin_->obtainKey));
    skinValues->SetText(heroes::SkinValuesText(*skin_));
    ShowPicture();
    // The end time is in the player's data, so a costume opened by its id shows no countdown, even
    // if it is one that lasts for a time.
    const bool runs = heroes::IsTimeLimited(*skin_) && data;
    skinTimeLbl->SetText(Join(heroes::SkinTimeText(*skin_), runs ? TextOf("skinTips15") : ""));
    skinLeftTimer->node().SetActive(runs);
    if (runs) skinLeftTimer->StartCountDown(data->limitTime, [this] { ClosePanel(); });
  }
  void OnObtain() { heroes::ShowSkinSources(*skin_); }

 private:
  // A costume without a place of its own stands in the middle.
  void ShowPicture() {
    skinTex->SetTexture(skin_->textureId);
    // A scale of 0 would make the picture vanish, so a gain of 0 or less counts as 1.
    const float gain = skin_->gain > 0 ? skin_->gain : 1;
    skinTex->node().SetPosition(
        {static_cast<float>(skin_->distanceLeft), static_cast<float>(skin_->distanceTop), 0});
    skinTex->node().SetScale({gain, gain, gain});
  }

  Field<UITextureCtrl> skinTex{"skinTex"};
  Field<UILabel> skinNameLbl{"skinNameLbl"};
  Field<UILabel> ownerHeroNameLbl{"ownerHeroNameLbl"};
  Field<UILabel> skinDescLbl{"skinDescLbl"};
  Field<UILabel> skinValues{"skinValues"};
  Field<UILabel> skinTimeLbl{"skinTimeLbl"};
  Field<UICountDownTimer> skinLeftTimer{"skinLeftTimer"};
  Ptr<const skinTemplateVO> skin_;
};
const PanelClass<SkinTipsPanel, &SkinTipsPanel::OnObtain> kSkinTipPanel(panels::SkinTipsPanel);
const PanelSample kSkinTipSample(panels::SkinTipsPanel, {.args = [] { return Args{66002}; }});

}  // namespace
}  // namespace game::skins
