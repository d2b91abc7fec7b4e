/*
 * Turns the entries of a draw into cards, small or large, and tells what an entry is when its card
 * is tapped. Both kinds of card pass through Fill, which stores the entry, finds its table row and
 * hands stars, picture and camp to ShowHero. What Fill leaves in myInfo_, heroTmpl_ and heroStar_
 * then decides the titles, marks and effects, so a card must be filled before its effects are
 * played. At the end it builds a made-up draw for samples.
 */
#include "features/recruit/result_cards.h"

#include <algorithm>

#include "data/heroes/hero_card.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_tips.h"
#include "data/recruit/recruit_data_center.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/items.h"
#include "features/recruit/recruit_rules.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/recruit.h"
#include "tables/static_data_center.h"
#include "widgets/effects/named_effect.h"
#include "widgets/heroes/hero_show.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/items/item_marks.h"
#include "widgets/pictures/image_ctrl.h"

// The cards that show what was drawn: heroes, fragments and eggs.
namespace game::recruit {
namespace {

// Stars are kept in units of kOneStar, so this stands for five whole stars.
constexpr int32_t kShiningStar = 5 * kOneStar;
constexpr std::string_view normalBackEffect = "UI_wupiguang_A", specialBackEffect = "UI_wupiguang_C";
constexpr std::string_view kRarityEffects[] = {"RecruitResultUIpanel_choukalan_01",
                                               "RecruitResultUIpanel_choukazi_01",
                                               "RecruitResultUIpanel_choukajin_01"};
constexpr std::string_view kCampEffects[] = {"pangu_liuguang01", "ailisi_liuguang01", "laina_liuguang01",
                                             "tianshi_liuguang01", "sadan_liuguang01"};

// The names are counted from 1; any other number plays nothing.
void PlayNumbered(UIParticleEffect& effect, std::span<const std::string_view> names, int32_t number) {
  // The sign is tested before the cast, since a negative number would turn into a huge size. With
  // three names, 3 picks index 2 and 4 picks none.
  const bool is_known = number > 0 && static_cast<size_t>(number) <= names.size();
  PlayNamed(effect, is_known ? names[static_cast<size_t>(number - 1)] : "");
}

// The hero whom the player has got, and not just one of his kind: others may already make him stronger.
Shared<HeroData> LastGained(int32_t id) {
  const HeroList all = HeroQueries::GetHerosByHeroId(id);
  // The highest Key counts as the latest gain. If the player owns none, max_element returns the
  // end and the caller gets null.
  const auto last = std::ranges::max_element(all, {}, &HeroData::Key);
  return last == all.end() ? nullptr : *last;
}

const ComponentClass<UIRecruitPreviewItem, &UIRecruitPreviewItem::OnClick> kSmallCardClass;
const ComponentClass<UIRecruitPreviewLargeItem, &UIRecruitPreviewLargeItem::OnClick> kLargeCardClass;

}  // namespace

// Despite its name, isFragment holds a kind of entry (hero, fragments or egg), not a yes or no.
// Both tests read myInfo_ unchecked, so it must be set first.
bool RecruitCard::IsHero() const { return RecruitDataCenter::IsHero(myInfo_->isFragment); }
bool RecruitCard::IsEgg() const { return EmRecruitItem{myInfo_->isFragment} == EmRecruitItem::Egg; }

// The member pointer picks the picture column: small cards pass piture, large ones fullPortrait.
void RecruitCard::Fill(const Shared<RecruitHeroInfo>& info, int32_t HeroTemplateVO::*picture) {
  // Stored first, because IsEgg and IsHero below read it.
  myInfo_ = info;
  // Cleared so that a card filled again with an egg does not keep the previous hero.
  heroTmpl_ = nullptr;
  // This also runs for fragments, so a set heroTmpl_ does not mean that the entry is a hero. Code
  // that needs a real hero asks IsHero as well.
  if (!IsEgg()) heroTmpl_ = HeroTemplateVODataCenter::GetTemplateVO(RecruitDataCenter::HeroOf(*info), false);
  const bool fragment = !IsHero() && !IsEgg();
  namelabel->SetShown(fragment);
  namelabel->SetText(std::to_string(info->count));
  fragmentBg->SetShown(fragment);

  if (heroTmpl_) return ShowHero(heroTmpl_->star, (*heroTmpl_).*picture, heroTmpl_->campType);
  // Fragments without a hero row fall back to their own table, which has one picture for both
  // sizes of card.
  if (const auto row = HeroFragmentTemplateVODataCenter::GetTemplateVO(info->heroId, false);
      row && fragment) {
    return ShowHero(row->star, row->piture, row->campType);
  }
  const auto constants = StaticDataCenter::GetConstVO();
  // An egg, or an entry with no row, is shown with 0 stars, which hides the foot, stars and camp.
  ShowHero(0, IsEgg() ? constants->heroEggIcon : 0, 0);
  // Must follow ShowHero, which has just set the background for 0 stars. The quality is in whole
  // stars, hence the factor.
  if (IsEgg()) bg->SetSprite(HeroPaperOf(constants->heroEggQuality * kOneStar).frame);
}

void RecruitCard::ShowHero(int32_t stars, int32_t picture, int32_t camp) {
  // Kept for the effects, which are chosen later by star.
  heroStar_ = stars;
  icon->SetImage(picture);
  bg->SetSprite(HeroPaperOf(stars).frame);
  foot->SetShown(stars > 0);
  star->SetShown(stars > 0);
  type->SetShown(stars > 0);
  if (stars <= 0) return;
  foot->SetSprite(HeroPaperOf(stars).foot);
  star->SetStar(stars);
  MUtils::SetHeroCampIcon(camp, type);
}

void RecruitCard::OnClick() {
  if (!myInfo_) return;
  if (IsHero()) {
    // A hero the player owns opens with his own data; one who is no longer among the player's
    // heroes opens by id alone.
    const auto own = LastGained(myInfo_->heroId);
    return own ? ShowHeroCard(own) : ShowHeroCard(myInfo_->heroId);
  }
  if (!IsEgg()) return MUtils::ShowItemPoptips(EItemType::HeroDebris, myInfo_->heroId, &node());
  const auto constants = StaticDataCenter::GetConstVO();
  MUtils::ShowTextTip(TextOf(constants->heroEggNameTips), TextOf(constants->heroEggTips), &icon->node());
}

void UIRecruitPreviewItem::SetData(const Shared<RecruitHeroInfo>& info) {
  Fill(info, &HeroTemplateVO::piture);
}

// A five-star hero gets the special effect and no back effect. Five-star fragments and eggs get
// the special back effect, and everything else the normal one. Needs SetData first.
void UIRecruitPreviewItem::PlayBackEffect() {
  const bool shines = heroStar_ == kShiningStar;
  PlaySpacial(shines && IsHero());
  if (shines && IsHero()) return backEffect->Stop();
  PlayNamed(*backEffect, shines || IsEgg() ? specialBackEffect : normalBackEffect);
}

void UIRecruitPreviewItem::PlaySpacial(bool state) { state ? spacialEffect->Play() : spacialEffect->Stop(); }

void UIRecruitPreviewLargeItem::SetData(const Shared<RecruitHeroInfo>& info) {
  Fill(info, &HeroTemplateVO::fullPortrait);
  title->SetText(heroTmpl_ ? TextOf(heroTmpl_->nameType)
                 : IsEgg() ? TextOf(StaticDataCenter::GetConstVO()->heroEggNameTips)
                           : "");
  newMark->SetActive(IsHero() && info->isNew == 1);
  const int32_t rarity = heroTmpl_ ? heroTmpl_->heroRarity : 0;
  constexpr int32_t kRare = 2;
  specialBg->SetShown(IsHero() && rarity >= kRare);
  specialBg->SetColor(RarityLookOf(rarity).light);
  // Here higher stars shine too, unlike on the small card. A shining entry of rarity 3 and camp 1
  // plays the third rarity effect and the first camp effect; number 0 plays none.
  const bool shines = heroTmpl_ && heroStar_ >= kShiningStar;
  PlayNumbered(*backEffect, kRarityEffects, shines ? rarity : 0);
  PlayNumbered(*forwardEffect, kCampEffects, shines ? heroTmpl_->campType : 0);
}

Shared<GC_Hero_Recruit_Msg> SampleDraw() {
  const auto draw = MakeShared<GC_Hero_Recruit_Msg>();
  const auto pool = RecruityPreviewTemplateVODataCenter::All();
  for (size_t i = 0; i < kHeroesInBatch && !pool.empty(); ++i) {
    RecruitHeroInfo& hero = *draw->recruitHeroList->emplace_back(MakeShared<RecruitHeroInfo>());
    hero.isFragment = static_cast<int32_t>(EmRecruitItem::Hero);
    // Starts at the last row and steps by 7, wrapping round: a pool of 20 gives indexes 19, 6, 13,
    // 0 and so on. Heroes may repeat in a small pool, and an empty pool gives an empty draw.
    hero.heroId = pool[(pool.size() - 1 + i * 7) % pool.size()].heroId;
    hero.count = 1;
    hero.isNew = i == 0;
  }
  return draw;
}

}  // namespace game::recruit
