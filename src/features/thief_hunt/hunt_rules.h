#pragma once

#include <string>

#include "data/thief_hunt/wipe_out_thief_data_center.h"
#include "engine/base/signal.h"
#include "widgets/texts/count_down_timer.h"

// The thief hunt: an event in which four teams of players hit the same thieves.
namespace game::thief_hunt {

// What is left of a thief. The last one never gives in; until his shop opens, what is missing for it counts.
struct ThiefLife {
  std::string text;
  float share = 0;  // 0 to 1
};
ThiefLife LifeOf(const WipeOutThierBossData& thief, int64_t damage_for_shop);

// A line of what has happened in the hunt; empty for a kind that this version doesn't know.
std::string RecordText(const TumblingFightRecordData& record);

std::string EffectName(int32_t effect);  // empty for none

// Counts down to the end of the hunt, with which all of its screens close.
void ShowHuntTime(UICountDownTimer& timer);

void AskForHunt();
std::vector<Shared<WipeOutThierTeamData>> AllTeams();  // before the server has told how they stand
void JoinForSamples();                                 // draws a team, and then once for strength

}  // namespace game::thief_hunt
