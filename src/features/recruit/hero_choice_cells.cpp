/*
 * Supplies the grid cells in which heroes are offered for choice. The beginners' cell resolves its
 * ItemInfo to a hero row in SetInfo, then fills whichever of its two displays the cell has: a
 * card, a still figure or both. ShowCard and ShowFigure rely on entry_ and row_ being set first.
 */
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/items/item_helpers.h"
#include "data/missing_rows.h"
#include "engine/scene/component_class.h"
#include "tables/rows/images.h"
#include "widgets/effects/skeleton_animation.h"
#include "widgets/heroes/choose_hero_item.h"

namespace game::recruit {
namespace {

// A hero of the beginners' event, from a list of ItemInfo: its card, its figure standing still, or both.
class UINewbieUpChooseHeroItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    entry_ = Data<ItemInfo>();
    owned_ = HeroQueries::GetHeroDataByHeroKey(entry_->heroKey);
    // A hero whom the player owns brings his own row. Otherwise itemId is looked up as a hero id,
    // and 0 means that there is nothing to look up.
    row_ = owned_                ? owned_->heroTmpl
           : entry_->itemId != 0 ? RowLoggedOnce<HeroTemplateVO>(entry_->itemId)
                                 : nullptr;
    if (!row_) return;
    // Either field may be absent from a cell, hence the tests.
    if (portrait) ShowCard();
    if (skeletonCtrl) ShowFigure();
  }

 private:
  void ShowCard() {
    // An owned hero appears in the skin he wears now, another in the skin that the list entry
    // names.
    const int32_t skin = owned_ ? HeroSkins::ShownSkinOf(owned_) : entry_->skinId;
    portrait->showType = entry_->showType;
    portrait->SetPortrait({.heroId = row_->heroID,
                           .pictureId = MUtils::GetIcon(row_->heroID, skin, row_->piture),
                           .type = row_->heroType,
                           .camp = row_->campType,
                           .star = row_->star,
                           .showBgImage = false,
                           .level = entry_->itemLv,
                           .grey = entry_->isGrey,
                           .isEliteTranscriptHero = entry_->sourceId == kLabyrinthHeroSource,
                           .arrangesKinds = true});
    portrait->SetSourceType(entry_->sourceType);
    // The hero key goes along only if the entry wants changes of level coloured; otherwise it is
    // 0.
    portrait->SetLevel(entry_->itemLv, "", entry_->showLevelChangeColor ? entry_->heroKey : 0);
  }
  void ShowFigure() {
    // Clearing comes before the lookup, so a cell whose model has no row shows no figure left from
    // its last hero.
    skeletonCtrl->Clear();
    skeletonCtrl->isDefaultPlay = false;
    const auto model = RowLoggedOnce<InstanceMarkTemplateVO>(row_->model);
    if (!model) return;
    skeletonCtrl->skeletonName = std::string(model->assetBundleName);
    skeletonCtrl->Play([](SkeletonAnimation& figure) {
      figure.SetAnimation("idle", true);
      // With time scaled to 0 the idle animation is set but doesn't advance, which gives the
      // standing pose.
      figure.timeScale = 0;
    });
  }

  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<SkeletonAnimationCtrl> skeletonCtrl{"skeletonCtrl"};
  Shared<ItemInfo> entry_;
  Shared<HeroData> owned_;
  Ptr<const HeroTemplateVO> row_;
};
const ComponentClass<UINewbieUpChooseHeroItem> kNewbieHeroClass;

// Adds nothing to its base; the separate type is what gets registered below.
class UIRecruitUpChooseHeroItem : public UIChooseHeroItem {};
const ComponentClass<UIRecruitUpChooseHeroItem> kRecruitUpHeroClass;

}  // namespace
}  // namespace game::recruit
