#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "protocol/chessplay.h"

namespace game {

struct ChessFractionTemplateVO;
struct ChessLatticeTemplateVO;
struct ChessRewardTemplateVO;

enum class ZillionaireMessageType : int32_t {
  ThrowNormalDice = 1,
  ThrowAnyDice,
  BuyNormalDice,
  RnadomGirdLevelChange,
  AnyDiceNumChange,
  NormalDiceNumChange,
  ThrowDiceNum,
};

enum class ZillionaireGridType : int32_t {
  None = -1,
  StartingPointGrid,
  NormalAwardGrid,
  IntegralGrid,
  AnyDiceGrid,
  DestinyGrid,
  SpecialPlaceGrid,
};

// Level changes and the return to the start act at once, the others on the next throw.
enum class ZillionaireDestinyResult : int32_t {
  None,
  NextDiceDouble,
  NextDiceAddTwo,
  NextDiceBack,
  RandomGirdLevelAddOne,
  RandomGridLevelMinusOne,
  ReturnStartPoint,
  NextIntegralDouble,
};

// A grid of the board with its rows.
struct ZillionaireGridData : Record {
  explicit ZillionaireGridData(Shared<ChessGrild> grid);

  // At most MaxGridLevel. A level without a row keeps the reward of the one before.
  void SetLevel(int32_t level);

  Shared<ChessGrild> chessGird;  // shared with AllGridList
  Ptr<const ChessLatticeTemplateVO> gridTemplate;
  Ptr<const ChessRewardTemplateVO> normalGirdAwardTemplate;
  Ptr<const ChessFractionTemplateVO> integralGridAwardTemplate;
  ZillionaireGridType gridType = ZillionaireGridType::None;
  bool IsShowLevel = false;
  int32_t ItemNum = 0, IntegralNum = 0;
  int32_t MaxGridLevel = 0;  // that of the last row of its rewards
};

struct ZillionaireState {
  using Grids = std::vector<Shared<ChessGrild>>;

  Deadline ZillionaireCountdown;
  int32_t CurrentGridID = 0, CurrentIntegral = 0, CurrentEventID = 0;
  int32_t NormalDiceNum = 0, AnyDiceNum = 0, AlreadyBuyDiceNum = 0;
  Grids AllGridList;  // by id
  std::vector<Shared<ZillionaireGridData>> AllGridData;
  std::vector<Shared<ChessPlayGiftbean>> ZillionaireGiftBagList;
  std::vector<Shared<ChessPlayScoreAwardBean>> ZillionaireIntegralList;

  // The destiny result that acts on the next throw. CurrentEventID is what the last one has drawn.
  int32_t CacheEventID = 0;

  // The last throw, until the board has played the move, and what it changes elsewhere. What the server tells
  // of the whole board meanwhile knows them already.
  Shared<GC_ChessPlay_Operate_Msg> thrown;
  Grids RandomGridLevelChangeList;
  int32_t ThrowDiceNum = 0;  // what the dice shows, if that differs from the steps

  bool ZillionairePopGiveDice = true;  // the day's dice have not been announced since the login
};

// The dice board game. The server decides every throw.
class ZillionaireDataCenter {
 public:
  static ZillionaireState& State();

  static void SendZillionaireMessage(ZillionaireMessageType message, int32_t value,
                                     const RequestEnded& ended = {});
  // What a throw has brought becomes the player's. Until then the counters show what was before.
  static void CommitThrow();
  static void ReceiveZillionaireInitMsg(const Shared<GC_ChessPlay_Msg>& msg);
  static void ReceiveZillionaireRollDIceMsg(const Shared<GC_ChessPlay_Operate_Msg>& msg);
  static void ReceiveZillionaireGiftBagMsg(const Shared<GC_ChessPlay_Gift_Msg>& msg);
  static void ReceiveZillionaireIntegralListMsg(const Shared<GC_ChessPlay_Score_Award_List_Msg>& msg);

  static bool AnnounceDice() { return std::exchange(State().ZillionairePopGiveDice, false); }  // once
  // Holds the current destiny result for the next throw, unless it acts at once.
  static void HoldCurrentEvent();
  static bool IsChosen(const GC_ChessPlay_Operate_Msg& thrown) {
    return ZillionaireMessageType{thrown.type} == ZillionaireMessageType::ThrowAnyDice;
  }
  static Shared<ZillionaireGridData> GetGridDataByID(int32_t gridId);
  static void BuildAllGridData();  // rebuilds AllGridData
  static void DispatchZillionaireRedPoint();
};

}  // namespace game
