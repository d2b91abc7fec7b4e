/*
 * Presents one hero on the whole screen, with story, figure, backdrop and effects, and passes taps
 * on to the caller. Showing an entry of a draw comes down to showing a hero id, which stores the
 * callbacks, fills the pieces and then starts the entrance, effects and sound. Both kinds of tap
 * go through the same time check, measured from the moment the show began. The rarity looks are
 * also handed out to other code through a lookup.
 */
#include "widgets/heroes/hero_show.h"

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_share.h"
#include "data/items/quality.h"
#include "data/recruit/recruit_data_center.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "framework/anim/entrance.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/effects/skeleton_animation.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/items/item_marks.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/stage/model.h"

namespace game {
namespace {

constexpr RarityLook kRarityLooks[] = {{Color::Hex(0xF1EADB), "props/lantern_red", 220028},
                                       {Color::Hex(0x7FC4FF), "props/lantern_teal", 220030},
                                       {Color::Hex(0xD59BFF), "props/lantern_plum", 220037},
                                       {Color::Hex(0xFFD36B), "props/lantern_gold", 220038},
                                       {Color::Hex(0xFF8A70), "props/lantern_gold", 220031}};
// Indexed by heroQuality, from 0.
constexpr std::string_view kQualityRibbons[] = {"ui/ribbon_teal", "ui/ribbon_teal", "ui/ribbon", "ui/ribbon"};
constexpr int32_t kRarityBackdrops = 10004000, kRaritiesWithBackdrop = 3;

using HeroShow = UIRecruitResultShowHeroCtrl;
const ComponentClass<UIRecruitResultHeroInfo> kHeroInfoClass;
const ComponentClass<HeroShow, &HeroShow::OnClick, &HeroShow::OnClickAllSkip, &HeroShow::OnShare>
    kHeroShowClass;

}  // namespace

// The cast turns a negative rarity into a huge number, so one comparison covers both ends: -1 and
// 5 both get the first look.
const RarityLook& RarityLookOf(int32_t heroRarity) {
  return kRarityLooks[static_cast<size_t>(heroRarity) < std::size(kRarityLooks) ? heroRarity : 0];
}

void UIRecruitResultHeroInfo::SetInfo(int32_t heroId) {
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(heroId, true);
  SetShown(bool(row));
  if (!row) return;
  const auto quality = static_cast<size_t>(row->heroQuality);
  qualityBg->SetSprite(kQualityRibbons[quality < std::size(kQualityRibbons) ? quality : 0]);
  heroName->SetText(TextOf(row->nameType));
  heroNameDes->SetText(TextOf(row->heroDesc));
  // The word follows heroQuality, but its colour follows the star number.
  rarity->SetText(MUtils::Colored(MUtils::GetHeroQualityColor(row->star),
                                  TextOf(Join("heroQuality_", row->heroQuality))));
  heroStar->SetStar(row->star);
  MUtils::SetHeroCampIcon(row->campType, heroCamp);
}

// Plain fragments are refused here as well, so an entry that passes this check is never turned
// away by Show.
bool HeroShow::IsWorthShowing(const RecruitHeroInfo& info) {
  const auto kind = EmRecruitItem{info.isFragment};
  if (info.isNew != 1 || (kind != EmRecruitItem::Hero && kind != EmRecruitItem::HeroToFragment)) return false;
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(RecruitDataCenter::HeroOf(info), false);
  return row && row->showBirthAction == 1;
}

// A fragment is refused before anything changes: the callbacks are neither stored nor called, and
// what was on screen stays.
void HeroShow::Show(const Shared<RecruitHeroInfo>& info, Callback<> endCallback, Callback<> allEndCallback) {
  if (EmRecruitItem{info->isFragment} == EmRecruitItem::Fragment) {
    return LogError("Immediately Hero fragment is no supported");
  }
  Show(RecruitDataCenter::HeroOf(*info), std::move(endCallback), std::move(allEndCallback));
}

void HeroShow::Show(int32_t heroId, Callback<> endCallback, Callback<> allEndCallback) {
  hero_id_ = heroId;
  shown_at_ = world().Clock().time;
  shared_ = false;
  // Both are replaced even when empty, so a tap can't run a callback left from an earlier show.
  playEndCallback_ = std::move(endCallback);
  playAllEndCallback_ = std::move(allEndCallback);
  node().SetActive(true);
  clickToSkipTip->SetShown(bool(playEndCallback_));
  skipAllBtn->SetActive(bool(playAllEndCallback_));
  resultHeroInfo->SetInfo(heroId);

  const auto row = HeroTemplateVODataCenter::GetTemplateVO(heroId, false);
  shareBtn->SetActive(row && row->star >= StaticDataCenter::GetConstVO()->showShareButton);
  // The callbacks, hint and skip button are already set by now, so a hero without a row can still
  // be tapped away.
  if (!row) return;
  ShowFigure(*row);
  verticalCard->SetTexture(row->showPortrait);
  // Rarity 2 gives 10004002. Any rarity outside 1 to 3 releases the texture, or the backdrop of
  // the previous hero would remain.
  if (row->heroRarity >= 1 && row->heroRarity <= kRaritiesWithBackdrop) {
    recruitBg->SetTexture(kRarityBackdrops + row->heroRarity);
  } else {
    recruitBg->ReleaseTexture();
  }
  // Only the hue changes; the rays keep the alpha they have.
  rays->SetColor(RarityLookOf(row->heroRarity).light.WithAlpha(rays->Alpha()));
  node().GetComponent<UIEntrance>()->Play();
  showEffect->Play();
  confetti->Play();
  DisplayModelManager::PlayHeroBornSound(heroId);
}

void HeroShow::ShowFigure(const HeroTemplateVO& row) {
  // Star number 50000 is the fifth paper, red, so the base is "bases/red".
  base->SetSprite(Join("bases/", HeroPaperOf(row.star).color));
  // Cleared before the asset is checked, so that a hero without a model doesn't stand there as the
  // previous one.
  skeletonCtrl->Clear();
  const std::string_view asset = ModelAssetOf(row.model, true);
  if (asset.empty()) return;
  skeletonCtrl->skeletonName = std::string(asset);
  skeletonCtrl->Play([](SkeletonAnimation& figure) {
    // The idle animation is queued only if the first one could be set.
    if (figure.SetAnimation("ShengLi01", false)) figure.AddAnimation("idle");
  });
}

void HeroShow::Hide() {
  skeletonCtrl->Clear();
  verticalCard->ReleaseTexture();
  node().SetActive(false);
  playEndCallback_ = {};
}

// The gap keeps the tap that ended one show from ending the next as well.
void HeroShow::Skip(Callback<> next) {
  // `next` is a copy of the member, because the callback may call Hide or Show, which overwrite
  // that member while it is still running. With a gap of 0.3, a tap 0.2 after the start is dropped
  // and one at 0.4 counts.
  if (world().Clock().time - shown_at_ > minClickGap) next();
}

void HeroShow::OnShare() {
  if (!CheckCanShare()) return;
  // Stays set until the next Show resets it.
  shared_ = true;
  const auto hero = HeroQueries::GetHeroDataByHeroId(hero_id_);
  if (hero) ShareHero(hero->Key(), true);
}

}  // namespace game
