#include "features/all_star/championship.h"

#include <algorithm>

#include "core/numbers.h"
#include "data/formation/common_formation.h"
#include "data/formation/duellists.h"
#include "data/items/item_helpers.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/role/server_label.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "enums/battle.h"
#include "enums/modes.h"
#include "features/all_star/rounds.h"
#include "features/formation/public/formation.h"
#include "framework/panels/open.h"
#include "panels/CrossServerAllStarSpeciallyTipsPanel.h"
#include "protocol/pvp.h"
#include "protocol/read_fields.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/all_star.h"
#include "tables/rules/shares.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"
#include "widgets/texts/count_down_timer.h"

namespace game::all_star {
namespace {

const ComponentClass<StageClock> kClockClass;
const ComponentClass<CheeringReward, &CheeringReward::OnCollect> kCheeringClass;
const ComponentClass<SpecialBonus, &SpecialBonus::OnAbout> kBonusClass;
const ComponentClass<StarPlayer> kStarClass;

// When a section's team can be set; in the last of its stages fights go on.
struct TeamTime {
  Section section;
  Stage first, last;
};
constexpr TeamTime kTeamTimes[] = {
    {Section::CSASSUI_Scorebattle, Stage::CSASS_Prebattle_Over, Stage::CSASS_Scorebattle},
    {Section::CSASSUI_Teambattle, Stage::CSASS_Teambattle_Show, Stage::CSASS_Teambattle},
    {Section::CSASSUI_Champoinbattle, Stage::CSASS_Championbattle_Show, Stage::CSASS_Championbattle}};

bool TakesPart(Section section) {
  if (section == Section::CSASSUI_Scorebattle) return WorldStars::SelfIsInScoreBattle();
  return section == Section::CSASSUI_Teambattle ? WorldStars::IsTeamBattleHasMe()
                                                : WorldStars::IsChampionBattleHasMe();
}

std::string_view RefusalNow(Section section) {
  // The battle for scores has no rounds.
  const auto round = section == Section::CSASSUI_Scorebattle ? std::nullopt : RoundStateOf(section);
  const bool fighting = round && round->progress == RoundState::kUnderWay;
  return TeamRefusal({section, WorldStars::State().crtStatus, TakesPart(section), round ? round->fight : 0,
                      WorldStars::IsCanSetFormation(), fighting});
}

bool EarnedCheering() {
  const auto rules = WorldStars::Constants();
  return rules && WorldStars::State().haveInspireTimes >= rules->inspireNum;
}

}  // namespace

Rewards PrizeOf(std::string_view text) {
  const std::vector<int32_t> parts = MUtils::SplitToIntList(text, ",");
  return parts.size() < 3 ? Rewards() : Rewards{{parts[1], parts[0], parts[2]}};
}

std::string_view TeamRefusal(const TeamQuestion& question) {
  const auto time = std::ranges::find(kTeamTimes, question.section, &TeamTime::section);
  if (time == std::end(kTeamTimes) || question.stage < time->first) return "interfaceId153";
  const bool has_fights = question.section != Section::CSASSUI_Scorebattle && question.stage == time->last;
  if (has_fights && (question.fight > 1 || question.fighting))
    return "csaClickTips66";                                 // the round has begun
  if (question.stage > time->last) return "interfaceId152";  // the section is over
  if (!question.takes_part) return "csaClickTips30";
  return question.unlocked ? "" : "csaTips96";  // a fight is about to begin
}

void SetTeam(Section section, Callback<> saved) {
  formation::Open({.tag = std::string(CommonFormation::CrossServAllStarFormationTag),
                   .onSaved = saved,
                   .refusal = [section] { return RefusalNow(section); }});
}

int64_t OwnPower() {
  const int64_t set = CommonFormation::GetFormationPower(CommonFormation::CrossServAllStarFormationTag);
  if (set > 0) return set;
  // Otherwise some of the campaign's heroes fight, of which the server tells together with the others.
  for (const auto& match : WorldStars::GetPlayer16()) {
    for (const auto& player : ItemsOf(match->allStarRoleList)) {
      if (player->roleKey == WorldStars::State().crossServRoleKey) return player->battlevalue;
    }
  }
  const auto known = WorldStars::GetSelfScoreBattle();
  return known ? known->fight : DuellistsPower();
}

void Replay(EmBattleResultStatus kind, int64_t report, WayBack back, std::optional<bool> won) {
  PvpCGMessage::CG_PVP_Battle_Report(static_cast<int32_t>(kind), report, true,
                                     BeginFight({.type = BattleType::CROSSSERVER_ALLSTAR_BATTLE,
                                                 .back = std::move(back),
                                                 .report = Join(report),
                                                 .isWon = won}));
}

void StageClock::Redraw() {
  const CrossAllStarState& championship = WorldStars::State();
  UICountDownTimer& timer = *node().GetComponent<UICountDownTimer>();
  const int32_t stage = std::max(static_cast<int32_t>(championship.crtStatus), 0);
  timer.ShowAs(Join("WorldStar_Stage", stage));
  timer.StartCountDown(championship.statusCountDown);
}

void CheeringReward::Redraw() {
  const auto rules = WorldStars::Constants();
  if (!rules) return;
  const CrossAllStarState& championship = WorldStars::State();
  const auto prize = PrizeOf(rules->inspireRewardID).ToRewardData();
  if (!prize->empty()) award_->SetRewardData(prize->front());
  cheers_->SetText(
      championship.canGetInspireReward
          ? TextOf("csaInterfaceId11", Join(championship.haveInspireTimes, "/", rules->inspireNum))
          : TextOf("csaClickTips38"));
  collect_->node().SetActive(championship.canGetInspireReward && EarnedCheering());
}

void CheeringReward::OnCollect() {
  CrossallstarCGMessage::CG_Cross_AllStar_Request_buy(kCheeringReward, 1, true);
}

int64_t WithBonus(int64_t count, EditionBonus bonus) {
  const auto row = csaSpeciallyTemplateVODataCenter::GetTemplateVO(WorldStars::State().specialId, false);
  return row && row->typeID == bonus ? count + count * row->pro / kWholeShare : count;
}

Rewards WithBonus(Rewards rewards, EditionBonus bonus) {
  for (Amount& reward : rewards) reward.count = WithBonus(reward.count, bonus);
  return rewards;
}

std::string BonusText(int32_t bonus) {
  const auto row = csaSpeciallyTemplateVODataCenter::GetTemplateVO(bonus, false);
  constexpr int32_t kPerPercent = kWholeShare / 100;
  std::string text = row ? TextOf(row->key2, row->pro / kPerPercent) : "";
  for (const int32_t favourite : kFavouriteBlessings) {
    const std::string gain = WorldStars::GetCsaBuffShow(favourite);
    if (!gain.empty()) text += (text.empty() ? "" : "\n") + gain;
  }
  return text;
}

void SpecialBonus::Redraw() {
  badge_->SetActive(csaSpeciallyTemplateVODataCenter::GetTemplateVO(WorldStars::State().specialId, false) !=
                    nullptr);
}

void SpecialBonus::OnAbout() {
  Open(panels::CrossServerAllStarSpeciallyTipsPanel, BonusText(WorldStars::State().specialId), badge_.Get());
}

int32_t FigureOf(const MessageRecord& player) {
  const auto heroes = ReadRecords(player);
  const MessageRecord& hero = heroes.empty() ? player : *heroes.front();
  const auto id = static_cast<int32_t>(ReadNumber(hero, {"heroId"}));
  return id > 0 ? MUtils::GetDrawing(id, static_cast<int32_t>(ReadNumber(hero, {"skinId"}))) : 0;
}

void StarPlayer::ShowStar(const MessageRecord& player, int32_t vip) {
  PlayerLook look = PlayerLook::Of(player);
  look.vip = vip;
  Show(look);
  const int32_t figure = FigureOf(player);  // none for somebody without a line-up
  figure_->node().SetActive(figure > 0);
  if (figure > 0) figure_->SetTexture(figure);
  const auto server = static_cast<int32_t>(ReadNumber(player, {"serverId"}));
  part::ShowText(server_, {server > 0 ? MUtils::ServerIdFormatString(server) : ""});
  part::Write(popularity_, {ReadNumber(player, {"popularity"})});
}

}  // namespace game::all_star
