/*
 * Fills a card with a hero lent by a club member or with one of the player's own, and fades the
 * two captions below it in turn. SetInfo takes the grid's data and passes a lent or missing record
 * on to SetHeroHelpInfo, which a card outside a grid can also be given directly. The lent record
 * is kept for a later tap, while OnUpdate sets both alphas from the world's clock.
 */
#include "features/club_dungeon/hero_card.h"

#include <cmath>

#include "data/heroes/hero_data.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/markup.h"
#include "engine/ui/play_sound.h"
#include "shell/texts.h"
#include "tables/static_data_center.h"
#include "widgets/parts/show.h"

namespace game::club_dungeon {
namespace {

const ComponentClass<ClubFbHeroItem> kCardClass;

}  // namespace

float TurnAlpha(double time, bool first) {
  constexpr double kTurn = 2, kFade = 0.5;  // seconds
  // A full cycle lasts four seconds, two for each caption. At 2.25 the first is past its turn and
  // gives 0, while the second is 0.25 seconds into its own and gives 0.25 / 0.5 = 0.5.
  const double shown = std::fmod(time, 2 * kTurn) - (first ? 0 : kTurn);
  if (shown < 0 || shown >= kTurn) return 0;
  return static_cast<float>(std::min({shown / kFade, (kTurn - shown) / kFade, 1.0}));
}

void ClubFbHeroItem::SetInfo() {
  const auto record = Data<Record>();
  if (!record || record.Is<ClubHeroHelpInfo>()) return SetHeroHelpInfo(record.As<ClubHeroHelpInfo>());
  // Drops the loan of earlier data, so that a tap on an own hero cannot hand it to onTap.
  lent_ = nullptr;
  const auto hero = record.As<HeroData>();
  portrait->node().SetActive(true);
  part::Show(empty, false);
  part::Show(own, false);
  portrait->SetPortrait(*hero);
  member->SetText(hero->heroTmpl ? TextOf(hero->heroTmpl->nameType) : "");
  power->SetText(Format("{0:N0}", hero->heroServerData->fightPower));
}

void ClubFbHeroItem::SetHeroHelpInfo(const Shared<ClubHeroHelpInfo>& lent) {
  const bool known = lent && lent->heroDetailed;
  lent_ = lent;
  portrait->node().SetActive(known);
  part::Show(empty, !known);
  part::Show(own, lent && lent->rolekey == RoleDataCenter::Info().roleKey);
  member->SetText(lent ? EscapeMarkup(lent->roleName) : "");
  power->SetText(known ? Format("{0:N0}", lent->heroDetailed->fightPower) : "");
  if (!known) return;
  if (const auto row = StaticDataCenter::GetHeroTemplate(lent->heroDetailed->heroId))
    portrait->SetPortrait(*row, &*lent->heroDetailed);
}

void ClubFbHeroItem::OnClick() {
  if (!onTap) return UISuperGridItemCtrl::OnClick();
  // With onTap set, a free place or an own hero ignores the tap without a sound.
  if (!lent_) return;
  SoundClick(node(), kTapSound);
  onTap(lent_);
}

void ClubFbHeroItem::OnUpdate() {
  const double time = world().Clock().time;
  member->SetAlpha(TurnAlpha(time, true));
  power->SetAlpha(TurnAlpha(time, false));
}

}  // namespace game::club_dungeon
