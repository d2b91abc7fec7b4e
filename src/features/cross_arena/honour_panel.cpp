/*
 * Shows the winners of past seasons, one season to a page. The rooms come as the panel's argument
 * and are kept, because each turn of the pager draws from them again. UpdatePage is the one place
 * that draws: it labels the pager, fills the grid with up to three players and names the season. A
 * tap on a player opens his card.
 */
#include "data/items/item_helpers.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "features/cross_arena/arena_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossArenaHonorPalacePanel.h"
#include "shell/texts.h"
#include "widgets/buttons/pager.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/rank_mark.h"

namespace game::cross_arena {
namespace {

using Arena = CrossArenaDataCenter;

// Who has won a season, with the hero that he shows.
class HonourItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto player = Data<CrossArenaRoleHonorBean>();
    picture_->SetTexture(MUtils::GetDrawing(player->heroCode, player->skinId));
    const auto dan = Arena::GetDanInfoById(player->sectionId);
    ShowDan(*dan_, dan);
    dan_name_->SetText(NameOf(dan));
    player_->Show(PlayerLook::Of(*player));
    server_->SetText(MUtils::ServerIdFormatString(player->serverId));
    rank_->SetRank(player->rank);
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    // The winners may come from different servers, so the card is opened as from the ranking of
    // all servers.
    OpenCard(*Data<CrossArenaRoleHonorBean>(), kAllServers);
  }

 private:
  Field<UITextureCtrl> picture_{"picture"}, dan_{"badge"};
  Field<PlayerTag> player_{"player"};
  Field<UILabel> server_{"server"}, dan_name_{"danName"};
  Field<RankMark> rank_{"rank"};
};

// The best three of each season, one season at a time and the latest first.
class UICrossArenaHonorPalacePanel : public PanelOf<panels::CrossArenaHonorPalacePanel> {
 public:
  void OnOpen(Shared<HonorRoomData> rooms) override {
    rooms_ = rooms;
    // The pager calls the same method that draws the first page, so there is one path for both.
    pager_->onTurn = {this, &UICrossArenaHonorPalacePanel::UpdatePage};
    UpdatePage(0);
  }

 private:
  void UpdatePage(int page) {
    constexpr size_t kPlaces = 3;
    // Also covers a hall without seasons: page 0 is then out of range, and nothing is drawn.
    if (page < 0 || page >= std::ssize(rooms_->pages)) return;
    std::vector<int64_t> pages;
    // A season's number is taken from its first player, so no page may be empty.
    for (const auto& each : rooms_->pages) pages.push_back(each.front()->sort);
    pager_->Show(pages, pages[static_cast<size_t>(page)]);
    // A copy, since the cut below would otherwise shorten the shared rooms for good.
    auto players = rooms_->pages[static_cast<size_t>(page)];
    // The smaller size is needed because resize would also lengthen: ten players become three, but
    // two stay two and get no empty third.
    players.resize(std::min(players.size(), kPlaces));
    players_->SetInfoList(players, player_);
    // Pages count from 0 with the latest first, so page 1 is two seasons ago.
    season_->SetText(page == 0 ? TextOf("CrossArena_LastSeason") : TextOf("CrossArena_SeasonsAgo", page + 1));
  }

  Shared<HonorRoomData> rooms_;
  Field<Pager> pager_{"pager"};
  Field<UISuperGrid> players_{"players"};
  Field<HonourItem> player_{"honoured"};
  Field<UILabel> season_{"season"};
};

const ComponentClass<HonourItem> kHonourClass;
const PanelClass<UICrossArenaHonorPalacePanel> kPalace(panels::CrossArenaHonorPalacePanel);
// `args` hands over the rooms that `before` has asked for.
const PanelSample kPalaceSample(panels::CrossArenaHonorPalacePanel,
                                {.player = "veteran",
                                 .before = [] { CrossArenaCGMessage::CG_Honor_Info(); },
                                 .args = [] { return Args{Arena::State().honorRoomData}; }});

}  // namespace
}  // namespace game::cross_arena
