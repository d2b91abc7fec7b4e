/*
 * Fills a player's card from a raw message record: ShowStar builds the look for the base tag, then
 * reads figure, server and popularity from the record by field name.
 */
#include "features/all_star/star_player.h"

#include "data/items/item_helpers.h"
#include "data/role/server_label.h"
#include "engine/scene/component_class.h"
#include "protocol/read_fields.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"

namespace game::all_star {
namespace {

const ComponentClass<StarPlayer> kStarClass;

// The ids come from the first nested hero record, or from the player's own record if there are
// none. 0 means no figure, and ShowStar then hides the picture.
int32_t FigureOf(const MessageRecord& player) {
  const auto heroes = ReadRecords(player);
  const MessageRecord& hero = heroes.empty() ? player : *heroes.front();
  const auto id = static_cast<int32_t>(ReadNumber(hero, {"heroId"}));
  return id > 0 ? MUtils::GetDrawing(id, static_cast<int32_t>(ReadNumber(hero, {"skinId"}))) : 0;
}

}  // namespace

void StarPlayer::ShowStar(const MessageRecord& player, int32_t vip) {
  PlayerLook look = PlayerLook::Of(player);
  look.vip = vip;
  if (!shows_level_) look.level = 0;
  Show(look);
  const int32_t figure = FigureOf(player);  // none for somebody without a line-up
  figure_->node().SetActive(figure > 0);
  if (figure > 0) figure_->SetTexture(figure);
  const auto server = static_cast<int32_t>(ReadNumber(player, {"serverId"}));
  part::ShowText(server_, {server > 0 ? MUtils::ServerIdFormatString(server) : ""});
  part::Write(popularity_, {ReadNumber(player, {"popularity"})});
}

}  // namespace game::all_star
