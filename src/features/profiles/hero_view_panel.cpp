/*
 * Shows the heroes of another player's line-up, one at a time, on a stage and in tabs. ShowHero
 * chooses a hero and asks for his record; UpdateData takes the answer, fills the stage and the
 * pages, and then asks for the gear of the bag, which reaches the pages through SetWorn. Meanwhile
 * UpdateFormation may replace the profile with a newer one. As answers come late and in any order,
 * each is compared with roleData_ or hero_key_ and dropped if it belongs to something else.
 */
#include "data/formation/common_formation.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/profiles/other_player_data_center.h"
#include "data_types/OtherPlayerDetailData.h"
#include "data_types/OtherPlayerHeroData.h"
#include "engine/ui/markup.h"
#include "engine/ui/sprite.h"
#include "features/profiles/hero_pages.h"
#include "features/profiles/profile_card.h"
#include "framework/anim/anim_center.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OtherPlayerHeroPanel.h"
#include "panels/UIAuroraPanel.h"
#include "protocol/send.h"
#include "protocol/system.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_quality_badge.h"
#include "widgets/stage/hero_theatre.h"

namespace game::profiles {
namespace {

// One hero of another player's line-up.
class OtherPlayerHeroPanel : public PanelOf<panels::OtherPlayerHeroPanel> {
 public:
  void OnOpen(Profile player, int64_t hero) override {
    heroObj->SetActive(false);
    roleData_ = player;
    strip_is_out_ = false;
    strip->SetActive(false);
    ShowStripButton();
    // Without a profile the panel stays empty and listens to nothing; the handlers below read
    // roleData_ without a check and rely on this.
    if (!roleData_) return;
    // Set before listening begins, as UpdateFormation and UpdateData both compare with it.
    hero_key_ = hero;
    Listen(EmDataType::OtherPlayerDetailData, &OtherPlayerHeroPanel::UpdateFormation);
    Listen(EmDataType::OtherPlayerHeroData, &OtherPlayerHeroPanel::UpdateData);
    heroGrid->SetItemCallbackAction({this, &OtherPlayerHeroPanel::OnHeroClick});
    tab->SelectTab(0);
    ShowHero(hero_key_);
  }

  void OnDeltaClick() {
    constexpr float kSlideSeconds = 0.25f;
    const Vec3 below(0, -260);
    strip_is_out_ = !strip_is_out_;
    // Switched on before either slide, or the row would not be seen moving. The callback reads
    // strip_is_out_ when the slide ends, so after another tap in between it follows the latest
    // state: a row that is in gets hidden, one that is out stays.
    strip->SetActive(true);
    UIAnimCenter::StartAnim(0, strip, strip_is_out_ ? below : Vec3(), strip_is_out_ ? Vec3() : below,
                            CurveMethod::Pos_EaseOut, kSlideSeconds,
                            {this, [this] { strip->SetActive(strip_is_out_); }});
    ShowStripButton();
  }
  void OnAuroraClick() {
    constexpr int32_t kOpposingSide = 2;
    Open(panels::UIAuroraPanel, kOpposingSide);
  }

 private:
  void ShowStripButton() {
    closebc->SetActive(strip_is_out_);
    closeTips->SetText(
        TextOf(strip_is_out_ ? "OtherPerson_Down_HideHeroList" : "OtherPerson_Down_ShowHeroList"));
  }

  bool HasHero(int64_t key) const {
    return IndexWhere(ItemsOf(roleData_->heroBeanList),
                      [&](const auto& hero) { return hero->heroKey == key; }) >= 0;
  }

  // A key that is not in the line-up stands for its first hero.
  void ShowHero(int64_t key) {
    const auto& heroes = ItemsOf(roleData_->heroBeanList);
    // With a line-up of keys 11 and 12, key 12 is kept and 99 becomes 11. With an empty line-up
    // there is nothing to fall back on, so 99 is kept and asked for as it is.
    hero_key_ = HasHero(key) || heroes.empty() ? key : heroes.front()->heroKey;
    OtherPlayerDataCenter::RequestOtherRoleHero(roleData_->roleId, hero_key_);
    ShowFormation();
  }
  void OnHeroClick(UISuperGridItemCtrl& cell) {
    ShowHero(cell.Data<ItemInfo>()->heroKey);
    // OnDeltaClick toggles, so it may be called only while the row is out; otherwise a choice
    // would bring the row back.
    if (strip_is_out_) OnDeltaClick();  // it covers what he can do
  }

  void UpdateFormation(const Profile& profile) {
    if (!profile || profile->roleId != roleData_->roleId) return;
    roleData_ = profile;
    // If the hero on show is still in the new line-up, redrawing is enough and no request is sent.
    // If he has left it, ShowHero moves on to the first one. An empty line-up is only redrawn.
    HasHero(hero_key_) || ItemsOf(profile->heroBeanList).empty() ? ShowFormation() : ShowHero(hero_key_);
  }

  void ShowFormation() {
    title->SetText(TextOf("OtherPerson_Title", EscapeMarkup(roleData_->name)));
    const MUtils::ItemInfos heroes = MUtils::MakeItemInfo(ItemsOf(roleData_->heroBeanList));
    std::vector<int32_t> ids;
    for (const auto& hero : heroes) {
      // The mark has to be set before the list goes to the grid, which draws the chosen hero from
      // it.
      hero->isCheck = hero->heroKey == hero_key_;
      ids.push_back(hero->itemId);
    }
    heroGrid->SetInfoList(heroes, heroItem);
    // The halo depends on the line-up as a whole, so the ids of all its heroes are gathered;
    // without a halo the icon is still shown, but grey.
    const bool has_halo = bool(CommonFormation::CheckHaloEffectID(ids, /*self=*/false));
    const std::string icon = CommonFormation::GetAuroraIcon(/*self=*/false);
    auroraSp->SetSprite(auroraSp->HasSprite(icon) ? icon : "marks/laurel");
    auroraSp->SetGray(!has_halo);
    constexpr int32_t kNotTold = -1;  // how far he is; then he is taken to be far enough
    // A wave of -1 shows the button at once; any other has to reach the wave set in the constants
    // table.
    auroraBtn->SetActive(roleData_->waveId == kNotTold ||
                         roleData_->waveId >=
                             StaticDataCenter::GetConstVO()->lookover_OtherPeople_auroraOpenWave);
  }

  void UpdateData(const Shared<GC_Requset_Hero_Data_Msg>& record) {
    // After quick taps on two heroes, the record of the first may arrive when the second is
    // already chosen; it is dropped here.
    if (!record || record->roleKey != roleData_->roleId || record->heroKey != hero_key_) return;
    // A hero id of 0 means that he no longer exists. The player's data is then asked for again,
    // for the same formation as last time, and the stage is left as it was.
    if (record->heroAttributeBean->heroId == 0) {
      Toast("HeroHasSplited");
      return RoleCGMessage::CG_Requset_Other_Role_Data(record->roleKey,
                                                       OtherPlayerDataCenter::lastOtherFormationType());
    }
    const auto hero = MakeShared<HeroData>(record->heroAttributeBean);
    if (!hero->heroTmpl) return;
    // Comes before the stage and the pages, since all of them are given this same hero object.
    OtherPlayerDataCenter::Dress(*hero, *record);
    heroObj->SetActive(true);
    theatre->Show(*hero);
    pinzhidi->Show(*hero->heroTmpl);
    DisplayModelManager::PlayHeroBornSound(hero->heroTmpl->heroID);
    // Pages of tabs that are not selected are inactive but must be filled too, as selecting a tab
    // asks for nothing.
    for (auto* page : node().GetComponentsInChildren<OtherPlayerHeroPage>(Inactive::Include))
      page->SetData(*record, hero);
    ShowWorn();
  }

  KXTask<> ShowWorn() {
    // The key is copied because hero_key_ may change during the wait; gear that arrives for a hero
    // no longer chosen is thrown away. If no answer comes, the pages keep the empty list they
    // began with.
    const int64_t hero = hero_key_;
    const auto asking = Send<GC_Get_Equipment_Ornaments_Msg>(SystemCGMessage::CG_Get_Equipment_Ornaments,
                                                             roleData_->roleId, hero);
    const auto answer = co_await asking;
    if (!answer || hero != hero_key_) co_return;
    for (auto* page : node().GetComponentsInChildren<OtherPlayerHeroPage>(Inactive::Include))
      page->SetWorn(ItemsOf(answer->heroEquipInfoList));
  }

  Field<UILabel> title{"title"};
  Field<Node> heroObj{"heroObj"};
  Field<HeroTheatre> theatre{"theatre"};
  Field<HeroQualityBadge> pinzhidi{"pinzhidi"};
  Field<UITabCtrl> tab{"tabCtrl"};
  Field<Node> strip{"strip"};
  Field<Node> closebc{"closebc"};
  Field<UILabel> closeTips{"closeTips"};
  Field<UISuperGrid> heroGrid{"heroGrid"};
  Field<Node> heroItem{"heroItem"};
  Field<Node> auroraBtn{"auroraBtn"};
  Field<UISprite> auroraSp{"auroraSp"};
  Profile roleData_;
  // The hero asked for last, who may not be on the stage yet.
  int64_t hero_key_ = 0;
  bool strip_is_out_ = false;  // the row of heroes, which slides
};

Args SampleVisit() {
  const auto profile = MakeShared<GC_Other_Role_Data_Msg>();
  profile->roleId = 20'030'001;
  profile->name = "Old Finch";
  // Lets the aurora button show in the sample, whatever wave the constants table asks for.
  profile->waveId = -1;
  profile->heroBeanList = MakeShared<List<Shared<OtherHeroBean>>>();
  const auto hero = profile->heroBeanList->emplace_back(MakeShared<OtherHeroBean>());
  hero->heroKey = profile->roleId * 10;
  hero->heroModelId = 10'017;
  hero->level = 100;
  OtherPlayerDataCenter::RequestOtherRole(profile->roleId, 0);  // brings the others
  return {profile, hero->heroKey};
}

const PanelClass<OtherPlayerHeroPanel, &OtherPlayerHeroPanel::OnDeltaClick,
                 &OtherPlayerHeroPanel::OnAuroraClick>
    kHeroViewPanel(panels::OtherPlayerHeroPanel);
const PanelSample kHeroViewSample(panels::OtherPlayerHeroPanel, {.args = SampleVisit});

}  // namespace
}  // namespace game::profiles
