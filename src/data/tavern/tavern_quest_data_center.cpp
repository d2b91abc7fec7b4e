/*
 * Mirrors the tavern quests of one login and answers questions about them: filtered lists, dots
 * and sprite names. Requests leave through Operate and change nothing here; the quests change when
 * UpdateQuest receives an answer. The first answer of a login is taken as the whole list, and
 * later ones as changes to single quests. Each answer is then published and the dots are set
 * again.
 */
#include "data/tavern/tavern_quest_data_center.h"

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/publish.h"
#include "data/system/daily_gate.h"
#include "data_types/TavernQuestData.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "tables/rows/tavern.h"

namespace game {
namespace {

using Tavern = TavernQuestDataCenter;

constexpr std::string_view questLevelStar[] = {"star01_Tavern", "star02_Tavern", "star03_Tavern",
                                               "star04_Tavern", "star05_Tavern", "star06_Tavern",
                                               "star07_Tavern"};
constexpr std::string_view questLevelBg[] = {"bg_level01", "bg_level02", "bg_level03", "bg_level04",
                                             "bg_level05", "bg_level06", "bg_level07"};
constexpr std::string_view tavernCampSp[] = {"herokind01", "herokind02", "herokind03", "herokind04",
                                             "herokind05"};
constexpr std::string_view tavernJobSp[] = {"BZ_TY_attack", "BZ_TY_attack_maney", "BZ_TY_defense",
                                            "BZ_TY_aid", "BZ_TY_attack"};
constexpr std::string_view tavernStarSp[] = {"herokind06", "herokind07", "herokind08", "herokind09",
                                             "herokind10", "herokind11", "herokind12", "herokind13",
                                             "herokind14", "herokind15"};

constexpr DailyGate kTavernInvitation{"mainCityTavernCanTavern"};

PerLogin<TavernState> tavern;

// The star filters have the same numbers as the stars, so TQFT_Star5 is compared directly with a
// `questStar` of 5. The ready filter also lets through quests in the state TQS_Start. A quest
// without a row fails the star filters.
bool PassesQuestFilter(const TavernQuestBean& quest, int32_t filter) {
  if (filter == Tavern::TQFT_None) return true;
  if (filter == Tavern::TQFT_Completed) return quest.state == Tavern::TQS_Complete;
  if (filter == Tavern::TQFT_Ready)
    return quest.state == Tavern::TQS_Ready || quest.state == Tavern::TQS_Start;
  if (filter < Tavern::TQFT_Star3 || filter > Tavern::TQFT_Star7) return false;
  const auto row = RowLoggedOnce<TavernQuestTemplateVO>(quest.questID);
  return row && row->questStar == filter;
}

const AnswerHandlers kTavernHandlers{Tavern::UpdateQuest};

}  // namespace

void DispatchTavernQuestEvent() {
  SetDot(EmRedPointType::TavernQuestHasCompleted, Tavern::CheckTavernQuestRedpoint(Tavern::TQS_Complete));
  // Once the gate is closed, this dot is left as it is; only the dot for completed quests is still
  // updated.
  if (!kTavernInvitation.IsOpen()) return;
  const bool ready = Tavern::CheckTavernQuestRedpoint(Tavern::TQS_Ready);
  SetDot(EmRedPointType::TavernQuestCanTavern, ready);
  // Closes only when a quest is ready. Until then each call tries again, so the day's invitation
  // isn't used up while there is nothing to start.
  if (ready) kTavernInvitation.Close();
}

TavernState& TavernQuestDataCenter::State() { return *tavern; }

// RefreshQuest and TimeOverQuest pass 0 as the id, as they concern no single quest. Only
// AcceptQuest sends heroes.
void TavernQuestDataCenter::Operate(int64_t tavernid, TavernQuestState operation,
                                    const List<int64_t>& herokeys) {
  TavernCGMessage::CG_Tavern_Operate(tavernid, operation, herokeys, true);
}

void TavernQuestDataCenter::UpdateQuest(const Shared<GC_Tavern_Info_Msg>& msg) {
  TavernState& state = State();
  state.refreshTimes = msg->refrestTimes;
  // Reads the old flag and sets it in one step, so only the first answer takes the branch that
  // replaces everything.
  if (std::exchange(state.hasQuestList, true)) {
    for (const auto& quest : ItemsOf(msg->TavernQuestBeanList))
      quest->state == TQS_Delete ? RemoveQuest(quest->id) : SetQuest(quest);
  } else {
    state.quests.Replace(ItemsOf(msg->TavernQuestBeanList));
  }
  Publish(EmDataType::TavernQuestData, {1});
  DispatchTavernQuestEvent();
}

void TavernQuestDataCenter::SetQuest(const Shared<TavernQuestBean>& bean) {
  // Must run before the quest is stored, or it would never look new. If one answer brings several
  // new quests, the last id stays. Quests of the first list don't come through here and so don't
  // count as new.
  if (!GetQuest(bean->id)) State().newAddQuestID = bean->id;
  State().quests.Upsert(bean);
}

std::vector<Shared<TavernQuestBean>> TavernQuestDataCenter::GetTavernQuestData(int32_t filter) {
  return State().quests.Where([&](const TavernQuestBean& quest) { return PassesQuestFilter(quest, filter); });
}

// A quest without a table row doesn't light a dot, even if its state fits.
bool TavernQuestDataCenter::CheckTavernQuestRedpoint(int32_t tavernQuestState) {
  return State().quests.FindIf([&](const TavernQuestBean& quest) {
    return quest.state == tavernQuestState && RowLoggedOnce<TavernQuestTemplateVO>(quest.questID);
  }) != nullptr;
}

// Levels start at 1 and the entries at 0: level 1 gives "star01_Tavern", while level 0 gives an
// empty name.
std::string_view TavernQuestDataCenter::GetQuestLevelStar(int32_t level) {
  return EntryAt(questLevelStar, level - 1);
}
std::string_view TavernQuestDataCenter::GetQuestLevelBg(int32_t level) {
  return EntryAt(questLevelBg, level - 1);
}
std::string_view TavernQuestDataCenter::GetCampSp(int32_t camp) { return EntryAt(tavernCampSp, camp - 1); }
// Only the last digit of the job counts, and it is used as the index without subtracting 1: job 12
// gives entry 2, "BZ_TY_defense".
std::string_view TavernQuestDataCenter::GetJobSp(int32_t job) { return EntryAt(tavernJobSp, job % 10); }

std::string_view TavernQuestDataCenter::GetStarSp(int32_t star) {
  constexpr int32_t kOneStar = 10000;
  // Only whole stars have a sprite: 30000 gives entry 2, "herokind08", while 15000 gives an empty
  // name. A value of 0 leads to index -1 and is empty too.
  return star % kOneStar == 0 ? EntryAt(tavernStarSp, star / kOneStar - 1) : "";
}

}  // namespace game
