#pragma once

#include <cstdint>

// The dots of activities and timed events.
namespace game {

enum class ActivityType : int32_t;

// Notes whether this is the first login of a day, on which some are lit again.
void DispatchNewDayEvent();
// The dot of one activity's tab in the activity centre.
void SetActivityDot(ActivityType type, bool lit);
// Once after each login, lights the activities where things are exchanged.
void LightExchangeDots();
// Once on a new day, lights the tabs of all listed activities.
void DispatchOperationActivityTab();
void CheckBpRedPoint();  // of the battle passes
void LightLevelRedPacket();
void DispatchAchieveTaskRedPoint(int32_t light);
void DispatchLetterRedPoint(int32_t light);

// Lit once for each new instance of their activity, and off while none runs.
void CheckGiftsLimitRedPoint();
void DispatchNewTaskReachRedPoint();
void DispatchMineralDoubleRedPoint();
void DispatchNewHeroRecruitRedPoint();
void DispatchCoustomGiftBagRedPoint();  // its daily dot too
void DispatchZillionaireRedPoint();
void DispatchNewReachRedPoint();

// Lit once on the first login of a day.
void DispatchZiriGiftRedPoint();  // of the royal treasure
void DispatchCrossRecruitRankRedPoint();
void DispatchCrossRecruitRankRedPointNew();

}  // namespace game
