#pragma once

#include <string>

#include "data/mines/mineral_data_center.h"
#include "tables/rows/mines.h"

namespace game {
enum class MineralBuffType : int32_t;
}

// The mining war: players hold mines, rob others and drive them out.
namespace game::mines {

constexpr int32_t kMines = 181;      // the id of the function, which a debt may lock
constexpr int32_t kSpecialMine = 3;  // a type whose holder cannot be driven out

// The calendar of the mines: one hour is a month there, and like a clock it counts 12, 1, 2.
struct WorldDate {
  int64_t year = 0, month = 0;
  bool operator==(const WorldDate&) const = default;
};
WorldDate DateOf(int64_t world_time);  // milliseconds
// The event that runs, or the one that comes next. Null after the last one.
Ptr<const MineralWorldTemplateVO> EventAt(int64_t world_time, bool runs);

Ptr<const MineralTemplateVO> KindOf(const MineralBean& mine);
bool IsHeld(const MineralBean& mine);
bool IsOwn(const Shared<MineralMaster>& holder);  // the player, whose place it is
bool TakesPart(const MineralBean& mine);          // as its owner or as a helper
bool HasPlace();                                  // in any mine
int64_t CountHelpers(const MineralBean& mine);
Shared<MineralBuffBean> FindBuff(const MineralBean& mine, MineralBuffType type);
// By how many hundredths of a percent whoever holds the mine has grown weaker since he came.
int64_t WeaknessOf(const MineralBean& mine);
// What the owner's place gives, and what the helpers add to that.
std::string OutputText(const MineralBean& mine);
std::string HelperOutputText(const MineralBean& mine);  // what each helper's place gives

inline void AskForPage() { MineralDataCenter::Refresh(MineralDataCenter::State().curPage); }

void PrepareTeam();  // the first time, the main team goes to the mines
// Lets the player choose the team that holds his mine.
void SetDefence();

bool CheckMayApply();  // as a helper; tells the player how long he has to wait since the last time

// Each tells the player why if it cannot be done. A held mine is fought for.
void Rob(const Shared<MineralBean>& mine);
KXTask<> Seize(Shared<MineralBean> mine, int32_t page, RequestEnded taken);

}  // namespace game::mines
