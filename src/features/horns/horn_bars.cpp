/*
 * Runs broadcasts across the bars at the top of the screen. Four panels share one base and differ
 * in the Horn they pass to it, which selects their state, their folding and whether a line scrolls
 * or stands still. A broadcast given on opening goes into the waiting queue of that state, becomes
 * playingNotice when its turn comes, and is moved by OnUpdate until it is over. Then a gap runs
 * down before the next one is taken. With none left the panel closes, except for the combined bar,
 * which stays open.
 */
#include <algorithm>

#include "data/role/broadcasts.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/game_flow.h"
#include "features/horns/horn_state.h"
#include "framework/anim/anim_center.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "panels/UICombineHornPanel.h"
#include "panels/UINewPlayerHornPanel.h"
#include "panels/UIPlayerHornPanel.h"
#include "panels/UISystemHornPanel.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::horns {
namespace {

constexpr float kLineSpeed = 100, kRedPacketSpeed = 200;  // units a second
constexpr float kHoldSeconds = 5, kRiseSeconds = 0.2f, kFadeSeconds = 0.15f, kHeldLineSeconds = 5.3f,
                kRise = 80;
// What stands at the upper edge of the club's grounds, and of the tower.
constexpr float kClubHeader = 104, kTowerHeader = 128;
constexpr float kFirstGap = 0.5f, kUnfoldSeconds = 0.2f, kFoldSeconds = 0.1f;

// The text of a broadcast with its badges. It begins at its node.
class TopHornNoticeBase : public Component {
 public:
  void SetInfo(const Broadcast& info) {
    // The same line component serves one broadcast after another, so the badges cloned for the
    // last text must go first.
    for (const auto& badge : std::exchange(badges_, {})) badge->Destroy();
    const HornText line = TextOfBroadcast(info);
    label->SetText(line.text);
    for (const auto& mark : line.badges) {
      Node& badge = (mark.imageID > 0 ? bluevipCtrl : vipCtrl)->Clone(&node());
      badges_.emplace_back(&badge);
      badge.SetActive(true);
      // The label needs its new text before this, because the position comes from the character in
      // the middle of the badge's gap.
      badge.SetPosition({label->CharacterBox(mark.character).x, 0});
      if (mark.imageID > 0) {
        badge.GetComponent<UIImageCtrl>()->SetImage(mark.imageID);
      } else {
        badge.GetComponentInChildren<UILabel>()->SetText(TextOf("PlayerTag_Vip", mark.viplv));
      }
    }
  }
  float textWidth() const { return label->PrintedSize().x; }
  bool ReadsFromRight() const { return label->Layout().RightToLeft(); }

 private:
  Field<UILabel> label{"label"};
  Field<Node> vipCtrl{"vipCtrl"};
  Field<Node> bluevipCtrl{"bluevipCtrl"};
  std::vector<Ref<Node>> badges_;
};

// Shows one line after the other, and closes when none waits. Argument: a broadcast to show, if any.
class UIHornPanelBase : public UIPanelCtrlBase {
 public:
  using Horn = HornScreen::Horn;
  explicit UIHornPanelBase(Horn horn = Horn::Player) : horn_(horn) {
    motion = PanelMotion::None;
    nLayer = 0;  // the back key is for the screen below
  }

  void OnOpen(const Args& args) override {
    // Even the broadcast that opens the panel goes through the queue, so it takes its place by
    // priority and does not cut off a line that is running.
    if (!args.empty()) State().waiting.Add(args[0].As<Shared<Broadcast>>());
    // Opening again during a line must leave strip and gap alone. Otherwise the gap of 0 makes the
    // next update look for a line at once.
    if (State().playingNotice) return;
    strip->SetActive(false);
    gap_ = 0;
  }
  void OnClose() override { State().playingNotice = nullptr; }

  void OnUpdate() override {
    const bool in_battle = GameStateManager::Instance().IsInBattle();
    bar->SetActive(!in_battle);
    // Returning here also stops the clock of the bar: neither shown_for_ nor gap_ moves in battle,
    // and a line goes on afterwards from where it was.
    if (in_battle) return;
    // These two bars make way for the header of the scene. In the club the strip sits at -104,
    // elsewhere without a header at 0.
    const bool is_at_the_edge = horn_ == Horn::Player || horn_ == Horn::System;
    strip->SetPosition({0, is_at_the_edge ? -HeaderOfScene() : 0, 0});
    const float passed = world().Clock().delta;
    if (State().playingNotice) return Move(passed);
    gap_ -= passed;
    // has_news cuts the gap short. It is reset when a line finishes, so the next gap is waited out
    // unless news comes again.
    if (gap_ <= 0 || State().has_news) ShowNextNotice();
  }

 private:
  BarState& State() const { return StateOf(horn_); }
  static float HeaderOfScene() {
    const GameStateManager& scenes = GameStateManager::Instance();
    return scenes.IsIn(GameState::GS_CLUB)    ? kClubHeader
           : scenes.IsIn(GameState::GS_TOWER) ? kTowerHeader
                                              : 0;
  }
  // For the player bar this reads playingNotice, so ask it only while a line is set.
  bool IsRedPacket() const { return horn_ == Horn::Player && State().playingNotice->type == kRedPacketType; }
  // The system and combined bars unfold in height, the other two in width.
  Vec3 Folded() const {
    return horn_ == Horn::System || horn_ == Horn::Combine ? Vec3(1, 0, 1) : Vec3(0, 1, 1);
  }

  void ShowNextNotice() {
    State().playingNotice = State().waiting.Take();
    strip->SetActive(bool(State().playingNotice));
    if (!State().playingNotice) {
      // The combined bar stays open with its strip hidden. Its gap is used up by then, so it looks
      // into the queue on each update outside battle.
      if (horn_ != Horn::Combine) ClosePanel();
      return;
    }
    backBg->SetActive(!IsRedPacket());
    redpacketBackBg->SetActive(IsRedPacket());
    UIAnimCenter::StartAnim(0, backgrounds, Folded(), Vec3(1, 1, 1), CurveMethod::Scale_Linear,
                            kUnfoldSeconds);
    line->SetInfo(*State().playingNotice);
    shown_for_ = 0;
    // Places the new line at its start within this frame. Without it the text would first appear
    // where the previous line ended.
    Move(0);
  }

  void Move(float seconds) {
    shown_for_ += seconds;
    if (!(horn_ == Horn::Combine ? Hold() : Scroll())) OnOneNoticeFinished();
  }

  // These two return whether the line is still there.
  bool Scroll() {
    // The text begins at its node and the container is centred on 0. With room 400 and width 200,
    // a line read from the left starts at x 200 and is gone at -400, after 600 units or 6 seconds
    // at the usual speed. A line read from the right goes from -400 to 200.
    const float room = containerPanel->Width(), width = line->textWidth();
    const float way = shown_for_ * (IsRedPacket() ? kRedPacketSpeed : kLineSpeed);
    line->node().SetPosition({line->ReadsFromRight() ? way - room / 2 - width : room / 2 - way, 0});
    return way <= room + width;
  }
  bool Hold() {
    // Stays 0 for the first 5 seconds, then drives rise and fade together. At 5.1 s the line has
    // risen 40 units and its alpha is about 0.33; at 5.15 s it is invisible, and at 5.3 s it ends.
    const float leaving = std::max(0.0f, shown_for_ - kHoldSeconds);
    const float width = line->textWidth(), shown = std::min(width, containerPanel->Width());
    // A short line is centred: width 100 gives -50. With width 600 in a container of 400, a line
    // read from the left starts at -200, and one read from the right at -400, so that its right
    // end meets the edge at 200.
    const float left =
        line->ReadsFromRight() ? shown / 2 - width : -shown / 2;  // a long one from its beginning
    line->node().SetPosition({left, kRise * std::min(1.0f, leaving / kRiseSeconds)});
    line->node().GetComponent<UIWidget>()->SetAlpha(std::max(0.0f, 1 - leaving / kFadeSeconds));
    return shown_for_ < kHeldLineSeconds;
  }

  void OnOneNoticeFinished() {
    State().playingNotice = nullptr;
    State().has_news = false;
    UIAnimCenter::StartAnim(0, backgrounds, Folded(), CurveMethod::Scale_Linear, kFoldSeconds);
    const auto usual = static_cast<float>(StaticDataCenter::GetConstVO()->hornintervaltime) / 1000;
    // had_gap_ is touched only if something waits. The first such gap is short, and later ones
    // take the interval from the table, turned from milliseconds into seconds. With an empty queue
    // the short gap still outlasts the folding before the panel closes.
    gap_ = State().waiting.Empty() || !std::exchange(had_gap_, true) ? kFirstGap : usual;
    if (horn_ != Horn::NewPlayer) RequestLouder();
  }

  Field<Node> bar{"bar"};
  Field<Node> strip{"strip"};
  Field<Node> backgrounds{"backgrounds"};
  Field<Node> backBg{"backBg"};
  Field<Node> redpacketBackBg{"redpacketBackBg"};
  Field<UIWidget> containerPanel{"containerPanel"};
  Field<TopHornNoticeBase> line{"line"};
  Horn horn_;
  float shown_for_ = 0, gap_ = 0;  // seconds
  bool had_gap_ = false;
};

struct UIPlayerHornPanel : UIHornPanelBase {};
struct UISystemHornPanel : UIHornPanelBase {
  UISystemHornPanel() : UIHornPanelBase(Horn::System) {}
};
struct UINewPlayerHornPanel : UIHornPanelBase {
  UINewPlayerHornPanel() : UIHornPanelBase(Horn::NewPlayer) {}
};
struct UICombineHornPanel : UIHornPanelBase {
  UICombineHornPanel() : UIHornPanelBase(Horn::Combine) {}
};

// Covers two kinds of parameter: a name with a VIP level and a key of a text.
Args SampleBroadcast() {
  const auto notice = MakeShared<Broadcast>();
  notice->triggerid = "Broadcast_Recruited";
  notice->paramList = MakeShared<List<Shared<BroadcastParam>>>();
  for (const char* param : {"Marigold<5>", "$hero_wizard"})
    notice->paramList->emplace_back(MakeShared<BroadcastParam>())->param = param;
  return {notice};
}

template <class Bar>
struct BarClass {
  // The sample starts a city scene first, because OnUpdate asks the game state for battle and
  // scene.
  explicit BarClass(std::string_view id)
      : panel(id),
        sample(id, {.before = [] { GameStateManager::Instance().Start(SceneStart::City); },
                    .args = SampleBroadcast}) {}
  PanelClass<Bar> panel;
  PanelSample sample;
};

const ComponentClass<TopHornNoticeBase> kHornLine;
const BarClass<UIPlayerHornPanel> kPlayerBar(panels::UIPlayerHornPanel);
const BarClass<UISystemHornPanel> kSystemBar(panels::UISystemHornPanel);
const BarClass<UINewPlayerHornPanel> kNewPlayerBar(panels::UINewPlayerHornPanel);
const BarClass<UICombineHornPanel> kCombinedBar(panels::UICombineHornPanel);

}  // namespace
}  // namespace game::horns
