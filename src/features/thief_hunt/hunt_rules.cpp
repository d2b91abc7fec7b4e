/*
 * Turns the hunt's raw data into text and holds the few steps that its screens share. RecordText
 * finds a record's type in a table, picks a text and fills three placeholders through Say, which
 * reads names and shares from the template tables. LifeOf gives a thief's life as words and as a
 * share. The remaining functions send requests, list the teams, tie the hunt's panels to its end
 * time and bring a sample player into the hunt.
 */
#include "features/thief_hunt/hunt_rules.h"

#include <algorithm>

#include "data/lists.h"
#include "engine/ui/markup.h"
#include "features/activities/public/activity_view.h"
#include "panels/WipeOutThierAttackBuffListPanel.h"
#include "panels/WipeOutThierAwardPanel.h"
#include "panels/WipeOutThierBossShopPanel.h"
#include "panels/WipeOutThierChooseAwardPanel.h"
#include "panels/WipeOutThierPanel.h"
#include "panels/WipeOutThierRankPanel.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/thief_hunt.h"
#include "widgets/live_values.h"

// What the screens of the thief hunt tell of its thieves and its news.
namespace game::thief_hunt {
namespace {

using Hunt = WipeOutThierDataCenter;

// As a total of hit points, this marks the thief that LifeOf measures by damage instead.
constexpr int64_t kEndless = -1;

// What the placeholders of a record's text stand for.
enum class Word { None, Player, Thief, Team, Share, DrumShare, Value };
using enum Word;

// How a record of a type, as the server numbers them, is told. Without a text, the one of its effect is
// taken, with this ending.
struct RecordKind {
  int32_t type;
  std::string_view text, ending;
  Word words[3];
};
// Types 3 to 8 have no text here, so RecordText reads their value as an effect's id and takes that
// effect's key. Type 6 with the key Tip gives Tip1, type 7 gives Tip2. Type 1 uses the same value
// as a plain number.
constexpr RecordKind kRecords[] = {{1, "TumblingTips45", "", {Player, Thief, Value}},
                                   {2, "TumblingTips71", "", {Player, Thief, None}},
                                   {3, "", "", {Thief, Share, None}},
                                   {4, "", "", {Player, Share, None}},
                                   {5, "", "", {Team, Share, None}},
                                   {6, "", "1", {Player, Thief, None}},
                                   {7, "", "2", {Player, DrumShare, None}},
                                   {8, "", "", {Team, Player, Share}}};

template <class Row>
std::string NameOf(int32_t id) {
  const auto row = DataCenter<Row>::GetTemplateVO(id, false);
  return row ? TextOf(row->nameId) : "";
}

std::string ShareOf(int64_t effect) {
  const auto row = TumblingBuffTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(effect), false);
  return row ? PercentText(row->ability) : "";
}

// Thief and Team both read bossId: in records of types 5 and 8 that field holds a team's id.
// DrumShare takes the share of effect 1, whatever effect the record itself names.
std::string Say(Word word, const TumblingFightRecordData& record) {
  constexpr int32_t kDrum = 1;
  switch (word) {
    // Players choose their names, so markup in one is escaped before it goes into a label's text.
    case Player: return EscapeMarkup(record.roleName);
    case Thief: return NameOf<TumblingBossTemplateVO>(record.bossId);
    case Team: return NameOf<TumblingTeamTemplateVO>(record.bossId);
    case Share: return ShareOf(record.operationValue);
    case DrumShare: return ShareOf(kDrum);
    case Value: return Format("{0:N0}", record.operationValue);
    default: return "";
  }
}

}  // namespace

ThiefLife LifeOf(const WipeOutThierBossData& thief, int64_t damage_for_shop) {
  int64_t left = thief.GetNowHp(), whole = thief.GetTotalHp();
  if (whole == kEndless) {
    // Leaving here once the damage is reached also keeps the rest above zero below. With 1,000
    // needed and 400 done, the text is 600/1,000 and the share 0.6; from 1,000 on the bar is full.
    if (thief.GetTotalHurt() >= damage_for_shop) return {TextOf("Hunt_Endless"), 1};
    left = damage_for_shop - thief.GetTotalHurt();
    whole = damage_for_shop;
  }
  return {Format("{0:N0}/{1:N0}", left, whole), Ratio(static_cast<double>(left), static_cast<double>(whole))};
}

std::string RecordText(const TumblingFightRecordData& record) {
  const auto kind = std::ranges::find(kRecords, record.operationType, &RecordKind::type);
  if (kind == std::end(kRecords)) return "";
  std::string text(kind->text);
  if (text.empty()) {
    const auto effect =
        TumblingBuffTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(record.operationValue), false);
    // Without the effect's row there is no key to look up, so the line stays empty.
    if (!effect) return "";
    text = Join(effect->record, kind->ending);
  }
  // Three words are passed whatever the type; None fills an unused place with nothing.
  return TextOf(text, Say(kind->words[0], record), Say(kind->words[1], record), Say(kind->words[2], record));
}

std::string EffectName(int32_t effect) {
  const auto row = TumblingBuffTemplateVODataCenter::GetTemplateVO(effect, false);
  return row ? TextOf(row->buffKey) : "";
}

void ShowHuntTime(UICountDownTimer& timer) {
  // A panel has to be in this list to close with the hunt.
  activities::CloseAtEnd(timer, Hunt::State().EndTime,
                         {panels::WipeOutThierPanel, panels::WipeOutThierBossShopPanel,
                          panels::WipeOutThierChooseAwardPanel, panels::WipeOutThierAwardPanel,
                          panels::WipeOutThierAttackBuffListPanel, panels::WipeOutThierRankPanel});
}

void AskForHunt() { TumblingCGMessage::CG_Show_Tumbling_Activity_ILR(); }

// Each call makes new objects, so compare teams by GetTeamID and not by pointer.
std::vector<Shared<WipeOutThierTeamData>> AllTeams() {
  std::vector<Shared<WipeOutThierTeamData>> teams;
  for (const auto& row : TumblingTeamTemplateVODataCenter::All())
    teams.push_back(MakeShared<WipeOutThierTeamData>(row));
  return teams;
}

void JoinForSamples() {
  // The other requests wait for the end of this one, because they need a player who has a team.
  TumblingCGMessage::CG_Tumbling_Choose_Team_ILR(true, [](const RequestEnd&) {
    AskForHunt();
    TumblingCGMessage::CG_Tumbling_Draw_ILR(1);
    TumblingCGMessage::CG_Show_Tumbling_Boss_ILR(1);
  });
}

}  // namespace game::thief_hunt
