#include "features/recruit/recruit_widgets.h"

#include "data/heroes/hero_queries.h"
#include "data/items/quality.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/pictures/image_ctrl.h"

// Cells and moving parts of the recruiting screens.
namespace game::recruit {
namespace {

const Vec3 kEdgeOn{0, 1, 1}, kFaceOn{1, 1, 1};

const ComponentClass<HeroIconCtr> kHeroIconClass;
const ComponentClass<UIRecruitResultItem> kResultItemClass;
const ComponentClass<UIRecruitResultHero> kResultHeroClass;
const ComponentClass<UIRecruitShowHero, &UIRecruitShowHero::SetData> kShowHeroClass;
const ComponentClass<UIRecruitRune, &UIRecruitRune::OnClick, &UIRecruitRune::BeSelected,
                     &UIRecruitRune::LightRune, &UIRecruitRune::PlayEffect>
    kRuneClass;
const ComponentClass<UIRecruitFlipAnimation, &UIRecruitFlipAnimation::StartAnimation> kFlipClass;

}  // namespace

void HeroIconCtr::SetInfo() {
  hero = Data<HeroData>();
  if (!hero) return;
  portrait->SetPortrait(*hero);
  heroName->SetText(TextOf(hero->heroTmpl->nameType));
  suo->SetActive(HeroQueries::LockOf(hero) != ItemInfo::HeroType::None);
  selected->SetActive(false);
}

void UIRecruitResultItem::SetInfo() {
  const auto row = Data<HeroTemplateVO>();
  if (!row) return;
  nameLabel->SetText(TextOf(row->nameType));
  heroPortrait->SetPortrait(*row);
}

void UIRecruitResultHero::SetData(Ptr<const HeroTemplateVO> row) {
  if (!row) return;
  icon->SetImage(row->piture);
  bg->SetSprite(HeroPaperOf(row->star).frame);
  MUtils::SetHeroTypeIcon(HeroClassOf(row->heroType), type);
  heroStar->SetStar(row->star);
  namelabel->SetText(TextOf(row->nameType));
}

void UIRecruitShowHero::SetData(const Shared<HeroData>& data) {
  if (!data || !data->heroTmpl) return;
  const HeroTemplateVO& row = *data->heroTmpl;
  namelabel->SetText(MUtils::Colored(MUtils::GetHeroQualityColor(row.star), TextOf(row.nameType)));
  if (starQuality) starQuality->SetStar(row.star);
}

void UIRecruitRune::OnEnable() {
  BeSelected(false);
  part::Show(effectGo, false);
}

void UIRecruitRune::BeSelected(bool state) {
  selected_ = state;
  part::Show(normal, !state);
  part::Show(select, state);
  autoClose_ &= state;
}

void UIRecruitRune::LightRune(bool state, float delay) {
  autoClose_ |= delay > 0;
  lightTime_ = delay;
  BeSelected(state);
}

void UIRecruitRune::OnUpdate() {
  if (!autoClose_) return;
  lightTime_ -= world().Clock().delta;
  if (lightTime_ <= 0) BeSelected(false);
}

void UIRecruitRune::PlayEffect() {
  part::Show(effectGo, false);
  part::Show(effectGo, true);
}

void UIRecruitFlipAnimation::StartAnimation(const Ref<Node>& firstGo, const Ref<Node>& secondGo) {
  firstGo_ = firstGo;
  secondGo_ = secondGo;
  firstGo->SetActive(true);
  secondGo->SetActive(false);
  firstGo->SetScale(kFaceOn);
  secondGo->SetScale(kEdgeOn);
  TweenScale::Start(*firstGo, PerTime, kEdgeOn);
  CallLater(&UIRecruitFlipAnimation::OnFlip, PerTime);
}

void UIRecruitFlipAnimation::OnFlip() {
  firstGo_->SetActive(false);
  secondGo_->SetActive(true);
  TweenScale::Start(*firstGo_, 0, kFaceOn);
  TweenScale::Start(*secondGo_, afterTime, kFaceOn);
}

}  // namespace game::recruit
