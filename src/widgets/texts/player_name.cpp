/*
 * Writes a player's name in colour and sets marks to its left. The marks are children of the
 * label, so moving the label right by their total width carries them along, and the outermost one
 * stands where the label stood. Marks and the shift stay on the label between calls, which lets a
 * reused cell be set again with other flags.
 */
#include "widgets/texts/player_name.h"

#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "tables/rows/role.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {
namespace {

struct NameMark {
  std::string_view name;
  int image;  // 0: keeps its room and shows nothing
  float width;
};
constexpr NameMark kChampionMark{"imchampion", 9015048, 30};
constexpr NameMark kBlueDiamondMark{"imblueDiamond", 0, 40};
constexpr NameMark kYearDiamondMark{"imyearblueDiamond", 0, 38};

// How far the marks have moved a label, so that a reused cell does not drift.
class NameMarkShift : public Component {
 public:
  float shift = 0;
};
const ComponentClass<NameMarkShift> kNameMarkShiftClass;

// Adds the mark's width to `room` if it is shown.
void PlaceNameMark(UILabel& label, const NameMark& mark, bool shown, float& room) {
  Ref<Node> node = label.node().Find(mark.name);
  // An earlier player's mark is hidden here, not removed, and serves again later.
  if (node) node->SetActive(shown);
  if (!shown) return;
  if (!node) node = &label.world().NewNode(mark.name, &label.node());
  Ref<UIImageCtrl> image = node->GetComponent<UIImageCtrl>();
  if (!image) image = &node->AddComponent<UIImageCtrl>();
  room += mark.width;
  // With all three shown, room grows to 30, 70 and 108, and the marks stand at -30, -70 and -108.
  node->SetPosition({-room, 0, 0});
  node->SetScale(1);
  image->spriteSize = true;
  if (mark.image != 0) image->SetImage(mark.image);
  image->uiSprite().SetDepth(label.Depth());
}

void ShiftNameLabel(Node& label, float room) {
  Ref<NameMarkShift> moved = label.GetComponent<NameMarkShift>();
  if (!moved && room == 0) return;
  if (!moved) moved = &label.AddComponent<NameMarkShift>();
  // Just the difference moves it: when room falls from 108 to 30, the label goes back by 78.
  label.SetPosition(label.Position() + Vec3(room - moved->shift, 0, 0));
  moved->shift = room;
}

}  // namespace

std::string MUtils::SetPlayerName(int32_t nameColorID, const Ref<UILabel>& nameLbl,
                                  std::string_view nameStr) {
  const auto row = nameColourTemplateVODataCenter::GetTemplateVO(nameColorID, false);
  // Without a row for the colour the name stays free of tags.
  std::string text = row ? Join("[", row->colour, "]", nameStr, "[-]") : std::string(nameStr);
  if (nameLbl) nameLbl->SetText(text);
  return text;
}

void MUtils::SetPlayerName(const Ref<UILabel>& nameLbl, std::string_view name, bool isChampion,
                           int32_t nameColorID, bool hasBlueDiamond) {
  if (!nameLbl) return;
  float room = 0;
  PlaceNameMark(*nameLbl, kChampionMark, isChampion, room);
  PlaceNameMark(*nameLbl, kBlueDiamondMark, hasBlueDiamond, room);
  PlaceNameMark(*nameLbl, kYearDiamondMark, hasBlueDiamond, room);
  ShiftNameLabel(nameLbl->node(), room);
  // A champion's red lies inside the tags of the name colour, if there is one.
  const std::string text = isChampion ? Join("[ff0000]", name, "[-]") : std::string(name);
  if (nameColorID == 0) return nameLbl->SetText(text);
  SetPlayerName(nameColorID, nameLbl, text);
}

}  // namespace game
