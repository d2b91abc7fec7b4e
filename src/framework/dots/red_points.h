#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/signal.h"
#include "framework/dots/event_dispatcher.h"
#include "protocol/redpoint.h"

namespace game {

enum class EmRedPointType : int32_t;

using RedPointList = List<Shared<RedPointInfo>>;

// The key under which a kind of dot is published: its name, or its digits if it has none. Some kinds have a
// dot for each activity, slot or position and write its number behind the name.
std::string DotKey(EmRedPointType type);
std::string DotKey(EmRedPointType type, int64_t number);
// One kind has two names; its key is always the same.
std::string KnownDotKey(const std::string& name);

// The one place where it is published that something waits for the player. A payload is a count, [n], lit
// from 1 on; the server's entries of that kind, [RedPointList]; or a flag and what a screen needs to mark the
// right item. Null and an empty one are off, and the last one counts.
class RedPointManager {
 public:
  EventDispatcher eventDispatcher;
  // Called with the id of a panel that its player closed: dots that led there go out.
  Signal<const std::string&> panelCloseDelegate;

  // Merges the entries into the lists of their kinds and publishes these.
  void HandleRedPointMessage(const GC_Red_Point_Msg& msg);
  // Publishes again what is known, for instance when a function was opened.
  void DispatcherAllRedPoint();

  // Entries that the game itself puts in.
  void OperationActiviyModeExchange(int activityId, int isLight);
  // Once after each login, for the activities where things are exchanged.
  void OperationActiviyModeExchange(const std::vector<int>& activityIds);
  void OperationActivityResetGiftBag(int isLight, bool newDay);  // the server's word counts on a new day only
  void ClubContributClicked(int isLight);
  void LadderMatchGetReward(int count);

  // For scripts: lights the figure's dot again if the server has ever lit it.
  void CheckHeroFigureRedpoint();

  // At logout. The lists of the server stay until another role comes.
  void RemoveAllData();
  void SetRole(int serverID, int64_t roleKey);

 private:
  void Merge(const Shared<RedPointInfo>& entry);
  void PutIn(EmRedPointType type, int isLight, int64_t param1 = 0);

  std::unordered_map<std::string, Shared<RedPointList>> redPointDic_;
  std::pair<int, int64_t> role_;
  bool exchanges_told_ = false;
};

}  // namespace game
