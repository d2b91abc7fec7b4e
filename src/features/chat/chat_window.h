#pragma once

#include "core/deadline.h"
#include "data/chat/chat_data_center.h"
#include "data/under_way.h"
#include "engine/task.h"
#include "engine/ui/input_field.h"
#include "framework/panels/subscriptions.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"

namespace game::chat {

// The channels and the input. Some names call the chat a "horn", with which a line is sent to everybody. It
// follows the newest line; while the player reads older ones, the list stands still and a button tells of the
// news.
class UseHornSlideTab : public Component {
 public:
  void OnOpen(EmTalkMsgType channel, std::string_view draft);
  void OnClose();
  void SlideOut(Callback<> done);

  void OnItemClick();
  void OnNewLinesClick() { ShowNewest(); }

  void OnUpdate() override;

 private:
  void ShowAccess();
  void OnTabSelected(int selectId);
  void OnReceivedActivityData();
  void OnReceiveRoleInfo();
  void OnReceiveWorldOut() { stale_ = ChatDataCenter::Lines(Channel()) != shown_; }
  void OnTranslateCallBack(const Value& text, int32_t worldOutId, int32_t channel);
  void LimitInput();
  void ShowNewest();
  bool IsAtNewest() const;
  void AskWhetherSilenced();
  std::string_view Obstacle() const;  // a text key
  KXTask<> SendLine();
  void ShowTab(EmTalkMsgType channel, bool shown);
  EmTalkMsgType Channel() const { return EmTalkMsgType{curTabIndex_}; }

  Field<Node> bigWindow{"bigWindow"};
  Field<UISuperGrid> grid{"grid"};
  Field<Node> itemPerfab{"itemPerfab"};
  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<UIInput> inputWords{"inputWords"};
  Field<Node> canChatGroup{"canChatGroup"};
  Field<Node> cannotChatGroup{"cannotChatGroup"};
  Field<UILabel> limitLv{"limitLv"};
  Field<Node> newLinesBtn{"newLinesBtn"};
  Field<Node> clubDot{"clubDot"};
  Field<Vec3> bigWindowStartPos{"bigWindowStartPos"};
  Field<float> animationTime{"animationTime", 0.2f};

  Subscriptions subscriptions_;
  ChatLines shown_;
  bool stale_ = false;  // the channel has other lines than those shown
  bool was_at_newest_ = false;
  float shown_height_ = 0;  // of the list
  int curTabIndex_ = -1;
  int32_t maxWordNum_ = 0;
  Deadline next_send_;
  float refreshTimer_ = 0;  // seconds until the role is asked for
  float rest_ = 0;          // seconds until the list may be filled again
};

}  // namespace game::chat
