#pragma once

#include "data/heroes/hero_compound.h"
#include "engine/ui/toggle.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/heroes/hero_portrait.h"

namespace game {

// A dot that is lit while a hero can be compounded: raised by other heroes, which are used up, and the player
// has all of them.
class UIRedPointHeroCompound : public Component {
 public:
  void SetInfo(const HeroCompoundRedPointData& data);
  void Reset(std::span<const int64_t> ignoreKeys = {});
  void Hide();  // until the next SetInfo()

 private:
  std::optional<HeroCompoundRedPointData> data_;
};

// A hero or material hero that may be chosen, from a list of ItemInfo. The piece is `ChooseHeroItem`.
class UIChooseHeroItem : public UISuperGridItemCtrl {
 public:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> lblChooseNum{"lblChooseNum"};
  Field<UILabel> num{"num"};
  Field<UISprite> heroFragmentMark{"heroFragmentMark"};
  Field<UIToggle> toggle{"toggle"};
  Field<UIImageCtrl> teamImage{"teamImage"};
  Field<UITextureCtrl> difficultTexture{"difficultTexture"};
  Field<std::vector<Ref<Node>>> difflicultNumList{"difflicultNumList"};
  Field<UIRedPointHeroCompound> heroCompoundRedPointCtrl{"heroCompoundRedPointCtrl"};
  Field<bool> marksWhoCanGrow{"marksWhoCanGrow", false};  // with that dot; only where a tap makes them grow
  Field<UIWidget> canBeMaterialObj{"canBeMaterialObj"};   // these two beat
  Field<UIWidget> isLockObj{"isLockObj"};
  Field<Node> formationFlag{"formationFlag"};
  Field<Node> teamFlag{"teamFlag"};
  Field<Node> neededFlag{"neededFlag"};
  Field<UILabel> neededFor{"neededFor"};
  Field<Node> unSplitFlag{"unSplitFlag"};
  Field<Node> stationFlag{"stationFlag"};
  Field<Node> exploringGo{"exploringGo"};
  Field<Node> doubleTowerOnHookExploringGo{"doubleTowerOnHookExploringGo"};
  Field<Node> emptyGo{"emptyGo"};

  Shared<ItemInfo> itemInfo;
  Shared<HeroData> heroData;
  Ptr<const HeroTemplateVO> tmpl;

  void SetInfo() override;
  void SetInfo(const Shared<ItemInfo>& data, bool isHandBook);  // outside a grid; the hero is found by its id
  void SetSelectedState(bool tf) override;
  void SetChooseNum(int32_t count);
  bool IsMaterialHero() const;
  bool IsLock() const;
  void SetDoubleTowerDifficultIcon();
  void RefreshHeroCompoundRedPoint();

 private:
  void Bind(const Shared<ItemInfo>& entry);
  void ShowHero(int32_t picture, bool in_grid);
  void ShowLock(bool ignored);
  void ShowMaterialHero();
  void ShowCompoundDot(bool wanted);
  void ShowCheckMark(std::string_view sprite);
  void BeatMaterialMark(bool beats);
  void LockTakesTouches(bool takes);
  int64_t KeyForLevelColor() const { return itemInfo->showLevelChangeColor ? itemInfo->heroKey : 0; }

  std::string toggleDefauleSpriteName_;
};

// The hero of an entry, and his picture. `owned` is null if the player doesn't have him.
Ptr<const HeroTemplateVO> RowOfEntry(const ItemInfo& entry, const Shared<HeroData>& owned);
int32_t IconOfEntry(const HeroTemplateVO& row, const ItemInfo& entry, const Shared<HeroData>& owned);

}  // namespace game
