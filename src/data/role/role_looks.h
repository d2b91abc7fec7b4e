#pragma once

#include <map>

#include "protocol/figure.h"
#include "protocol/role.h"

namespace game {

// A head or frame with the time at which the player last looked at it.
struct PlayerHeadTemp {
  int32_t id = 0;
  int64_t getTime = 0;
};

// The heads, frames and figures that the role owns, by id.
struct RoleLooks {
  static RoleLooks& Get();

  // Null for what the role lacks.
  Shared<HeadBean> GetHeadBeadData(int32_t key) const;
  Shared<HeadFrameBean> GetHeadFrameBeanData(int32_t key) const;
  Shared<RoleFigureNData> GetHeadFigureData(int32_t key) const;
  // Asks the server again when the first limited head runs out.
  void CheckLimitHead() const;

  std::map<int32_t, Shared<HeadBean>> playerHeadDic;
  std::map<int32_t, Shared<HeadFrameBean>> playerHeadFrameDic;
  std::map<int32_t, Shared<RoleFigureNData>> playerFigureDic;
};

// Their dots, lit while the player has one that he has not seen.
void CheckHeadFrame();
void CheckHeadIcon();

}  // namespace game
