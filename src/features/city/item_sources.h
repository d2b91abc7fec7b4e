#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "enums/items.h"

namespace game {
struct obtainTemplateVO;
}

// Where a thing can be got, and the way there.
namespace game::city {

struct OriginData {
  int32_t iconId = 0;
  std::string panelName;
  int32_t pageId = -1;  // for the campaign, a wave
  int32_t functionID = -1;
  std::string originA;  // key of "section|way"
  bool showGoBtn = false;

  bool IsWave() const { return panelName == "City/UIFbLevelPanel" && pageId >= 1; }
};

int32_t ShownItemId(EItemType kind, int32_t itemId);
int64_t ObtainKey(EItemType kind, int32_t itemId);
std::vector<OriginData> SourcesOf(const obtainTemplateVO& row);

bool IsSourceOpen(const OriginData& source);
std::string OpenCondition(const OriginData& source);  // of one that is closed
void GoToSource(const OriginData& source);

}  // namespace game::city
