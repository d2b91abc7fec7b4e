#pragma once

#include "data/ruri_chess/ruri_chess_data_center.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/pictures/image_ctrl.h"

// The cards that the player collects on the board of ruri chess: charms, and heroes who join him.
namespace game::ruri_chess {

using Chess = RuriChessDataCenter;
using Card = ElitenewKVBean;

constexpr int32_t kShop = 4;                    // a point's type
enum CardKind : int32_t { kCharm = 1, kHero };  // a card's paramType; its paramId says which

// A card with its picture and what it does.
class RuriChessShopPanelItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void SetSelectedState(bool selected) override { selectShowObj->SetActive(selected); }
  void OnClickShowHeroBtn();

 private:
  Field<UILabel> cardName{"cardName"}, desLab{"desLab"};
  Field<Node> selectShowObj{"selected"}, buffShowObj{"charm"}, heroShowObj{"hero"};
  Field<UIImageCtrl> buffIconImg{"charmIcon"};
  Field<HeroPortraitCtrl> heroPortraitCtrl{"portrait"};
};

// Cards side by side, of which one may be chosen. The piece is `ChessCards`.
class ChessCards : public Component {
 public:
  void Show(const std::vector<Shared<Card>>& cards);
  const Shared<Card>& Chosen() const { return chosen_; }  // null: none

 private:
  void OnCard(UISuperGridItemCtrl& cell);

  Field<UISuperGrid> list{"listGrid"};
  Field<RuriChessShopPanelItemCtrl> sample{"card"};
  Shared<Card> chosen_;
};

// The shop for the panel above it, through its ScreenSlot.
class CardShop {
 public:
  virtual ~CardShop() = default;
  virtual void OnClickSureBtn() = 0;  // the bag has room now
  virtual void Leave() = 0;           // the server has closed it
};

}  // namespace game::ruri_chess
