/*
 * Shows the rooms of the towers and lets the player send heroes to them, call them back or collect
 * the rewards. AskForRooms fetches the list, keeps it in rooms_, hands each entry to the TowerRoom
 * at the same position and sets the time for the red dot. OnRoom takes a slot in that list, picks
 * one of three requests by the room's state, and then asks for the list again, so the display
 * changes through a new answer and not by local edits. FreeHeroes also reads rooms_ to leave out
 * heroes who are already placed.
 */
#include "core/durations.h"
#include "data/dots/server_dots.h"
#include "data/heroes/hero_queries.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/red_points.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DoubleTowerRoomPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/twin_towers.h"
#include "widgets/buttons/button3.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/award_grid.h"
#include "widgets/live_values.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::twin_towers {
namespace {

// The order matters: TowerRoom::Show uses the value as an index into its captions, so Free, Kept
// and Over must stay at 0, 1 and 2 or the captions must move with them.
enum class Guard { Free, Kept, Over };

// A roomState of 0 means Free whatever isFinish says. For other values isFinish decides: 0 is
// Kept, anything else is Over.
Guard StateOf(const TeamClimbOnhookNData& room) {
  return room.roomState == 0 ? Guard::Free : room.isFinish == 0 ? Guard::Kept : Guard::Over;
}

// A room of the towers. The piece is `TowerRoom`.
class TowerRoom : public Component {
 public:
  void Show(const TeamClimbOnhookNData& room) {
    const auto row = DoubleTowerRoomTemplateVODataCenter::GetTemplateVO(room.roomId, true);
    if (!row) return;
    const auto finds = DoubleTowerAutoTemplateVODataCenter::GetTemplateVO(row->mainGroupID, true);
    const Guard state = StateOf(room);
    roomName->SetText(TextOf(row->roomName));
    picture->SetImage(row->roomTex);
    awards->ShowAwards(finds ? Rewards(finds->rewards()).ToRewardData() : nullptr);
    about->SetText(TextOf("TwinTowers_RoomNeeds", row->maxHero, row->mainTime / kHour));
    about->SetShown(state == Guard::Free);
    // The countdown is started below in each state but can be seen only while the room is kept.
    left->node().SetActive(state == Guard::Kept);
    left->ShowAs("TwinTowers_RoomLeft");
    left->StartCountDown(Deadline::In(room.surplusTime));
    constexpr std::string_view kCaptions[] = {"TwinTowers_RoomSend", "TwinTowers_RoomCallBack",
                                              "TwinTowers_RoomCollect"};
    button->label->SetText(TextOf(kCaptions[static_cast<size_t>(state)]));
    ShowHeroes(ItemsOf(room.heroIdList));
  }

 private:
  // Portraits are matched to keys by position. A key without a known hero keeps its position but
  // hides its portrait, and HideFrom clears what a longer list left behind: after three heroes, a
  // list of one hides the portraits from index 1 on.
  void ShowHeroes(const List<int64_t>& keys) {
    for (size_t i = 0; i < keys.size(); ++i) {
      HeroPortraitCtrl& portrait = portraits_.At(i, heroSample);
      const auto hero = HeroQueries::GetHeroDataByKey(keys[i]);
      portrait.node().SetActive(hero != nullptr);
      if (hero) portrait.SetPortrait(*hero);
    }
    portraits_.HideFrom(keys.size());
  }

  Field<UILabel> roomName{"roomName"}, about{"about"};
  Field<UIImageCtrl> picture{"picture"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<UICountDownTimer> left{"left"};
  Field<HeroPortraitCtrl> heroSample{"heroSample"};
  Field<UIButton3> button{"act"};
  Copies<HeroPortraitCtrl> portraits_;
};
const ComponentClass<TowerRoom> kRoomClass;

// Heroes keep watch in the towers' rooms, and bring home what they find there.
class DoubleTowerRoomPanel : public PanelOf<panels::DoubleTowerRoomPanel> {
 public:
  void OnOpen() override {
    // The contents stay hidden until AskForRooms has an answer to show.
    contents->SetActive(false);
    AskWith(&DoubleTowerRoomPanel::Request);
  }

  KXTask<> OnRoom(int slot) {
    const auto room = EntryAt(rooms_, slot);
    if (!room) co_return;
    const Guard state = StateOf(*room);
    if (state == Guard::Kept) {
      // Calling heroes back is the one action that needs the player's consent. The question
      // suspends this method, and a new list may replace rooms_ meanwhile, so the slot is looked
      // up again before anything is sent.
      const auto asking = Ask(TextOf("TwinTowers_RoomCallBackAsk"));
      const bool agreed = co_await asking;
      const auto now = EntryAt(rooms_, slot);
      if (!agreed || !now || StateOf(*now) != Guard::Kept) co_return;  // their watch may be over by now
    }
    if (state == Guard::Free) {
      const auto row = DoubleTowerRoomTemplateVODataCenter::GetTemplateVO(room->roomId, true);
      // Without a row the count is 0 and the list empty; the test of row on the next line then
      // comes before maxHero is read.
      const List<int64_t> heroes = FreeHeroes(row ? row->maxHero : 0);
      // A room is filled completely or not at all: if it takes 3 heroes and 2 are free, the player
      // gets a toast and nothing is sent.
      if (!row || std::ssize(heroes) < row->maxHero) co_return Toast("TwinTowers_RoomNobody");
      // The request takes mainTime divided by 1000, so 3600000 in the table goes out as 3600.
      const auto sending = Send(TeamclimbCGMessage::CG_Start_Onhook, room->roomId,
                                static_cast<int32_t>(row->mainTime / 1000), heroes);
      co_await sending;
    } else {
      // Over collects the reward. What else gets here is Kept, and the player has agreed to call
      // the heroes back.
      const auto ending = Send(state == Guard::Over ? TeamclimbCGMessage::CG_Fetch_Onhook_Reward
                                                    : TeamclimbCGMessage::CG_Cancel_Onhook,
                               room->roomId);
      co_await ending;
    }
    // The list is asked for again without looking at how the request ended, so the rooms show what
    // the server now holds.
    AskForRooms();
  }

 private:
  void Request() { AskForRooms(); }
  KXTask<> AskForRooms() {
    const auto asking = Send<GC_Show_Onhook_Info_Msg>(TeamclimbCGMessage::CG_Show_Onhook_Info);
    const auto answer = co_await asking;
    // Without an answer the old rooms stay in place, or the contents stay hidden if this was the
    // first request.
    if (!answer) co_return;
    rooms_ = ItemsOf(answer->teamClimbOnhookList);
    contents->SetActive(true);
    size_t place = 0;
    // Pieces without an entry are hidden. Entries beyond the last piece are not drawn, but they
    // still count for the red dot and in FreeHeroes.
    for (const Ref<TowerRoom>& room : rooms) {
      const auto state = EntryAt(rooms_, static_cast<int32_t>(place++));
      room->node().SetActive(state != nullptr);
      if (state) room->Show(*state);
    }
    // Finds the shortest time still running, with 0 standing for none found yet: times of 0, 7200
    // and 3600 give 3600.
    int64_t next = 0;
    for (const auto& room : rooms_) {
      if (room->surplusTime > 0 && (next == 0 || room->surplusTime < next)) next = room->surplusTime;
    }
    AskForDotAt(EmRedPointType::DoubleTowerOnHook, Deadline::In(next));
  }

  // The strongest who keep no other room.
  List<int64_t> FreeHeroes(int32_t count) const {
    // This is a local copy, so erasing and sorting leave the order of the hero data alone.
    auto heroes = HeroQueries::GetAllHero();
    // Rooms whose watch is over count as well, so their heroes stay unavailable for as long as the
    // room lists them.
    std::erase_if(heroes, [&](const Shared<HeroData>& hero) {
      return std::ranges::any_of(
          rooms_, [&](const auto& room) { return Contains(ItemsOf(room->heroIdList), hero->Key()); });
    });
    // The sort is stable, so heroes of equal power keep the order in which GetAllHero gave them.
    std::ranges::stable_sort(heroes, std::greater(),
                             [](const auto& hero) { return hero->heroServerData->fightPower; });
    List<int64_t> keys;
    // With a count of 3, powers of 900, 700, 700 and 500 give the first three. Too few heroes give
    // a shorter list, which OnRoom checks for.
    for (const auto& hero : heroes) {
      if (std::ssize(keys) < count) keys.push_back(hero->Key());
    }
    return keys;
  }

  Field<Node> contents{"contents"};
  Field<std::vector<Ref<TowerRoom>>> rooms{"rooms"};
  // The last answer, in the server's order. Its indexes are the slots that OnRoom receives and the
  // positions of the pieces in rooms.
  List<Shared<TeamClimbOnhookNData>> rooms_;
};

const PanelClass<DoubleTowerRoomPanel, &DoubleTowerRoomPanel::OnRoom> kRoomPanel(
    panels::DoubleTowerRoomPanel);
const PanelSample kRoomSample(panels::DoubleTowerRoomPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::twin_towers
