#pragma once

#include <string>

#include "engine/pointer.h"
#include "engine/ui/label.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {

struct PetTemplateVO;
struct RolePet;

// A player's great beast, wherever players are listed. The piece is `BeastIcon`.
//
//   beast->SetIcon(*rival->pet);
class BeastIconCtrl : public Component, public PointerTarget {
 public:
  Field<UIImageCtrl> iconImage{"iconImage"};
  Field<UISprite> iconBg{"iconBg"};
  Field<UILabel> iconAdvance{"iconAdvance"};  // how far it has come
  Field<UILabel> beastName{"beastName"};      // a layout that has room adds it
  Field<Node> lockMark{"lockMark"};           // the player has no beast
  // A method of a node that a tap calls with the icon.
  Field<Node> msgReceiver{"msgReceiver"};
  Field<std::string> functionName{"functionName"};

  void SetIcon(const PetTemplateVO& row);
  void SetIcon(const RolePet& pet);  // a pet without a row changes nothing
  // With the looks of a costume, if that isn't 0, and its own rank. Without a pet, it is empty.
  void SetPet(int32_t pet, int32_t costume);
  void SetIcon(int32_t iconID, int32_t grade, std::string_view petName, int32_t advance);
  void SetEmpty();

  void OnClick() override;
};

}  // namespace game
