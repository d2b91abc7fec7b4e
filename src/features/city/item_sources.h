#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {
enum class EItemType : int32_t;
struct obtainTemplateVO;
}  // namespace game

// Where a thing can be got, and the way there.
namespace game::city {

// One of those ways, as the list shows it.
struct OriginData {
  int32_t iconId = 0;
  std::string place;  // as GoTo takes it
  std::string panelName;
  int32_t pageId = -1;  // for the campaign, a wave
  int32_t functionID = -1;
  std::string originA;  // key of "section|way"
  bool showGoBtn = false;
  EItemType kind{};  // of the thing
  int32_t item = 0;

  bool IsWave() const { return panelName == "City/UIFbLevelPanel" && pageId >= 1; }
};

// Frames for a limited time have two digits more than the frame that is shown.
int32_t ShownItemId(EItemType kind, int32_t itemId);
int64_t ObtainKey(EItemType kind, int32_t itemId);  // the id of its row in `obtainTemplateVO`
std::vector<OriginData> SourcesOf(const obtainTemplateVO& row);

bool IsSourceOpen(const OriginData& source);
std::string OpenCondition(const OriginData& source);  // of one that is closed
void GoToSource(const OriginData& source);

}  // namespace game::city
