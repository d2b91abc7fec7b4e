#pragma once

#include <cstdint>
#include <string>

#include "engine/base/shared.h"

// What the club's stores tell open screens, each through its ScreenSlot.
namespace game {

struct ClubDiceRankBean;
struct ClubDiceRoleBean;
struct RewardData;

class ClubCreateScreen {
 public:
  virtual ~ClubCreateScreen() = default;
  virtual void RefreshName(const std::string& clubName, const std::string& clubFlag) = 0;
};

class ClubNameScreen {
 public:
  virtual ~ClubNameScreen() = default;
  virtual void OnNameSucceed() = 0;
};

// Implemented by the class of "Club/ClubFBSelectedLevelPanel", which is loaded for it.
class ClubFbLevelScreen {
 public:
  virtual ~ClubFbLevelScreen() = default;
  virtual void ShowLevelAwards(int32_t levelID) = 0;
};

class ClubRedPacketScreen {
 public:
  virtual ~ClubRedPacketScreen() = default;
  virtual void PlayPickRPAnimation(const List<Shared<RewardData>>& rewards) = 0;
};

class ClubDiceScreen {
 public:
  virtual ~ClubDiceScreen() = default;
  // The store's preShakeDiceCount is still that of the throw before.
  virtual void ShowShakeResultBegin(bool isChange, bool isFirstOpen) = 0;
  virtual void ShowShakeResultEnd() = 0;

  // The rest is called only while the screen is in sight.
  virtual bool IsInSight() = 0;
  virtual void ResetPreShakeDiceCount() = 0;  // the result view's own
  virtual void ShowRankPanelInfo(const List<Shared<ClubDiceRankBean>>& clubs) = 0;
  virtual void RefreshRankGrid(const List<Shared<ClubDiceRoleBean>>& members) = 0;
};

}  // namespace game
