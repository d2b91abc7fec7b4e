/*
 * Carries hero draws from the price check to the screens that show the result. A screen asks
 * PlayRecruit first, which needs both the pool's table row and its entry in the last
 * GC_Show_Recruit_Msg. The answer to a draw reaches GC_Hero_Recruit, which passes it to a result
 * panel, to the ten-draw sequence or to HeroRecruit. The sequence is driven once a frame through
 * UpdataRecruitHeroStatus, and RecruitState::batch keeps that call from sending a batch while an
 * earlier one is unanswered.
 */
#include "data/recruit/recruit_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/bag/bag_data_center.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_follower.h"
#include "data/items/cost.h"
#include "data/lists.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/recruit/newbie_up.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "data_types/RECRUIT_HERO.h"
#include "data_types/RECRUIT_HERO_TEN.h"
#include "data_types/RECRUIT_SHOW.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "framework/ui_context.h"
#include "panels/RecruitPanel.h"
#include "panels/RecruitResultPanel.h"
#include "panels/UILimitRecruitPanel.h"
#include "panels/UITenRecruitHeroPanel.h"
#include "protocol/answers.h"
#include "tables/rows/charge.h"
#include "tables/rows/heroes.h"
#include "tables/rows/recruit.h"

namespace game {
namespace {

constexpr int32_t kRecruitWithDot = 2;
constexpr int32_t kSequenceRecruit = 5;
constexpr int32_t kVipRecruits[] = {7, 8};
constexpr int32_t kPaid = 0;             // isFree
constexpr int32_t kShownAsSequence = 1;  // showStatus
constexpr int32_t kMovieRarities = 3;

PerLogin<RecruitState> recruit;

// Without the privilege, these recruits take only diamonds.
bool TakesOnlyDiamonds(const PubFreeTemplateVO& row) {
  // Pools other than 7 and 8 are never limited here. A missing privilege row counts as having no
  // privilege.
  if (!Contains(kVipRecruits, row.ID) || recruit->vipRecruitsOpenToAll) return false;
  const auto privilege = RoleDataCenter::GetVipPrivilegeTemplateVo();
  return !privilege || privilege->pubRecruitDiamond != 1;
}

Cost ItemsFor(const PubFreeTemplateVO& row) { return {row.itmeType, row.itmeID, row.itmeNum}; }

bool CheckDrawPrice(const PubFreeTemplateVO& row, bool with_diamonds) {
  // Tickets are checked only if neither the caller nor the pool demands diamonds, so tickets are
  // no help where TakesOnlyDiamonds holds.
  const bool takes_diamonds = with_diamonds || TakesOnlyDiamonds(row);
  return (takes_diamonds ? Cost(EItemType::Diamond, 0, row.useDiamond) : ItemsFor(row)).Check();
}

void GC_Show_Recruit(const Shared<GC_Show_Recruit_Msg>& answer) {
  // Must come before the lookup: GetRecruitInfo reads the stored answer, and would otherwise give
  // the dot the time from the previous one.
  RecruitDataCenter::ShowRecruit(answer);
  const auto free = RecruitDataCenter::GetRecruitInfo(kRecruitWithDot);
  if (free) LightDotAt(EmRedPointType::RecruitCanFree, free->freeCdTime);
}

void GC_Hero_Recruit(const Shared<GC_Hero_Recruit_Msg>& answer) {
  // The event counts every draw.
  if (NewbieUpControl::CheckNewbieUpIsOpen()) NewbierecruitupCGMessage::CG_Show_NewbieRecruit_Up_Info(false);
  // The exchange clears the flag as it is read, so a used gift bag claims a single answer and the
  // next draw goes the usual way. For that answer showStatus is not looked at.
  if (std::exchange(BagDataCenter::State().isHeroGiftBagUsed, false)) {
    Open(panels::RecruitResultPanel, answer, true);
  } else if (answer->showStatus == kShownAsSequence) {
    RecruitDataCenter::TenHeroRecruitUpdateData(answer);
  } else {
    RecruitDataCenter::HeroRecruit(answer);
  }
}

const AnswerHandlers kRecruitHandlers{GC_Show_Recruit, GC_Hero_Recruit};

const Registered<TopicFunction> kRecruitingFunction{
    {.id = EmFunctionID::GodClub,
     .opened = [] { RecruitCGMessage::CG_Show_Recruit(true); },
     .has_city_dot = true}};

// The pools of the factions, for a single draw and for ten.
constexpr int32_t kRecruitsWithOwnReveal[] = {12, 13, 14, 26, 27, 28};

bool ShowsRecruits() {
  return IsPanelActive(panels::RecruitPanel) || IsPanelActive(panels::UITenRecruitHeroPanel) ||
         IsPanelActive(panels::UILimitRecruitPanel) ||
         Contains(kRecruitsWithOwnReveal, recruit->curPlayRectuitID);
}
const Registered<HeroFollower> kRecruitReveal{{.shows_new = ShowsRecruits}};

}  // namespace

RecruitState& RecruitDataCenter::State() { return *recruit; }

void RecruitDataCenter::ShowRecruit(const Shared<GC_Show_Recruit_Msg>& msg) {
  recruit->recruitData = msg;
  Publish(EmDataType::RECRUIT_SHOW, {msg});
}

void RecruitDataCenter::HeroRecruit(const Shared<GC_Hero_Recruit_Msg>& msg) {
  auto& heroes = *msg->recruitHeroList;
  Random& chance = UiContext::Current().world.Chance();
  // Reorders the answer's own list in place, so whoever receives the published message sees the
  // heroes in this order. The isNew flags are moved afterwards because they depend on the final
  // order.
  for (auto& hero : heroes) {
    std::swap(hero, heroes[static_cast<size_t>(chance.Int(0, static_cast<int32_t>(heroes.size())))]);
  }
  // The new one is the first of its kind that is shown.
  for (const auto& hero : heroes) {
    const auto first =
        std::ranges::find(heroes, hero->heroId, [](const auto& other) { return other->heroId; });
    // Example: A(0), B(0), A(1) becomes A(1), B(0), A(0), as the third entry trades flags with the
    // first. A hero that is itself the first of its kind trades with itself, which changes
    // nothing.
    if (hero->isNew != 0) std::swap((*first)->isNew, hero->isNew);
  }
  Publish(EmDataType::RECRUIT_HERO, {msg});
}

void RecruitDataCenter::TenHeroRecruitUpdateData(const Shared<GC_Hero_Recruit_Msg>& msg) {
  // The sequence that asked for this batch has been cleared, and its heroes must not turn up in a
  // sequence begun since.
  if (recruit->batch == RecruitState::Batch::Abandoned) return;
  recruit->sequence.AddBatch(*msg->recruitHeroList);
  Publish(EmDataType::RECRUIT_HERO_TEN, {msg});
}

Shared<RecruitInfo> RecruitDataCenter::GetRecruitInfo(int32_t recruitID) {
  // Before the first GC_Show_Recruit_Msg there is nothing to search. PlayRecruit takes the null as
  // CannotPay.
  if (!recruit->recruitData) return nullptr;
  return FirstWhere(*recruit->recruitData->recruitList,
                    [&](const auto& info) { return info->recruitId == recruitID; });
}

void RecruitDataCenter::BeginDraw(int32_t pool, const Callback<int32_t>& again) {
  recruit->curPlayRectuitID = pool;
  // One call serves both offers, the single draw and the ten; PlayRecruit sets them separately.
  recruit->againCallback = recruit->againTenCallback = again;
}

void RecruitDataCenter::EndDraws() { recruit->againCallback = recruit->againTenCallback = {}; }

RecruitDataCenter::DrawPrice RecruitDataCenter::PlayRecruit(int32_t pool, bool with_diamonds,
                                                            Callback<int32_t> again,
                                                            Callback<int32_t> again_ten) {
  const auto row = PubFreeTemplateVODataCenter::GetTemplateVO(pool, true);
  const auto info = GetRecruitInfo(pool);
  if (!row || !info) return DrawPrice::CannotPay;
  recruit->againCallback = std::move(again);
  recruit->againTenCallback = std::move(again_ten);
  // A pool with freeCD below 1 has no free draws, whatever its time says. A free draw skips the
  // price check, so neither tickets nor diamonds are needed.
  const bool free = row->freeCD >= 1 && info->freeCdTime.Passed();
  if (!free && !CheckDrawPrice(*row, with_diamonds)) return DrawPrice::CannotPay;
  // Set only once the draw may go ahead, so a refused one leaves the previous pool here, although
  // the two callbacks have already been replaced.
  recruit->curPlayRectuitID = pool;
  return free ? DrawPrice::Free : DrawPrice::Paid;
}

bool RecruitDataCenter::IsShowRemainAgain(int32_t recruitID) {
  const auto row = PubFreeTemplateVODataCenter::GetTemplateVO(recruitID, true);
  // A useDiamond of 0 means that there is no diamond price to fall back on, so the answer is false
  // even without tickets.
  return row && !ItemsFor(*row).Enough() && row->useDiamond > 0;
}

int32_t RecruitDataCenter::GetTopRecruitEnableVIP(bool isUseItem) {
  int32_t level = 0;
  for (const VipPrivilegeTemplateVO& row : VipPrivilegeTemplateVODataCenter::All()) {
    // Assigned before the test, so the level of the last row is returned if no row has the
    // privilege, and 0 if there are no rows. With levels 0 to 3 and the privilege from 2 on, the
    // loop stops at 2; this relies on rows in ascending order.
    level = row.vipLv;
    if ((isUseItem ? row.pubRecruitItem : row.pubRecruitDiamond) == 1) break;
  }
  return level;
}

int32_t RecruitDataCenter::FindMaxRarity(Heroes herosGainedList) {
  int32_t rarity = 0;
  for (const auto& gained : herosGainedList) {
    // The heroId of a fragment is no key into the hero table, see HeroOf, so fragments do not
    // count. A draw of fragments alone gives 0, and with it no movie.
    if (!IsHero(gained->isFragment)) continue;
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(gained->heroId, true);
    if (row) rarity = std::max(rarity, row->heroRarity);
  }
  return rarity;
}

EmRecruitMovieType RecruitDataCenter::ChooseRecruitResultMovie(Heroes herosGainedList, bool isOne) {
  const int32_t rarity = FindMaxRarity(herosGainedList);
  if (rarity < 1 || rarity > kMovieRarities) return EmRecruitMovieType::none;
  // Relies on the order of EmRecruitMovieType: 1 to 3 for one hero, 4 to 6 for several. Rarity 2
  // gives 2, one_hero_1, for a single draw and 3 + 2 = 5, unpacking_1, otherwise.
  return static_cast<EmRecruitMovieType>(isOne ? rarity : kMovieRarities + rarity);
}

void RecruitDataCenter::UpdataRecruitHeroStatus() {
  // TakeRequest is reached only while no batch is open, so a request waits in the sequence until
  // then. An abandoned batch also blocks it, until its own request has ended.
  if (recruit->batch == RecruitState::Batch::None && recruit->sequence.TakeRequest()) RequestTenHeroRecruit();
}

void RecruitDataCenter::RequestTenHeroRecruit() {
  const auto row = PubFreeTemplateVODataCenter::GetTemplateVO(kSequenceRecruit, true);
  if (!row) return recruit->sequence.End();
  // Set before sending, so that the next frame finds the batch open and sends no second one.
  recruit->batch = RecruitState::Batch::UnderWay;
  RecruitCGMessage::CG_Hero_Recruit(row->ID, row->systemType, kPaid, recruit->sequence.WithGems(),
                                    kShownAsSequence, true, [](RequestEnd end) {
                                      const auto batch =
                                          std::exchange(recruit->batch, RecruitState::Batch::None);
                                      // After an abandoned batch the sequence may already be a new
                                      // one, which the failure of the old request must not end.
                                      // The batch goes back to None in either case.
                                      if (end != RequestEnd::Done && batch == RecruitState::Batch::UnderWay)
                                        recruit->sequence.End();
                                    });
}

void RecruitDataCenter::ClearTenRecruitData() {
  // The request cannot be called back, so it is only marked; TenHeroRecruitUpdateData then drops
  // its heroes. With no request open the batch stays None, or the next sequence would be blocked.
  if (recruit->batch == RecruitState::Batch::UnderWay) recruit->batch = RecruitState::Batch::Abandoned;
  recruit->sequence.Clear();
}

}  // namespace game
