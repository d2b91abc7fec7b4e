#pragma once

#include "data/items/item_info.h"
#include "engine/base/port.h"
#include "engine/ui/label.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {

struct ArtifactDebrisData;
struct EquipDataInfo;
struct FragmentDataInfo;
struct HeroDebrisData;
struct HeroMaterialData;
struct ItemDataInfo;
struct OrnamentChipsDataInfo;
struct OrnamentDataInfo;
struct OrnamentsTemplateVO;
struct RewardData;
struct SkinData;
struct SkinFragmentData;
struct skinTemplateVO;

// The frame around a thing of a quality, such as "ui/quality_blue".
std::string_view QualityFrame(int32_t grade, bool isGold = false);

// Shows what a thing is, beside the cell that was tapped. The screens above bring it.
class ItemTips : public Port<ItemTips> {
 public:
  virtual void Show(const RewardData&, Node& /*cell*/) {}
};
// The item's tip; for equipment of a camp, the panel that describes the piece.
void ShowTipsOf(const RewardData& reward, Node& cell);

// What an icon shows, for things that no table describes.
struct IconValues {
  std::string_view name = {};
  int64_t number = 0;
  int32_t imageID = 0;
  int32_t grade = 0;
  int32_t heroUpImg = 0;  // a badge over the image
  bool isGoldPurpleHero = false;
  bool isHeroFragment = false;
  bool isSkinFrag = false;
  bool formatNumber = true;
};

// A thing of any kind, as cells show it: an image in the frame of its quality, with its name and count. A
// layout leaves out what it doesn't show. The pieces are `ItemIcon` and, with the name, `ItemCell`.
//
//   icon->SetInfo(id, kind, count);
class UIIconCtrl : public Component, public PointerTarget {
 public:
  Field<UIImageCtrl> iconImg{"iconImg"};
  Field<UIImageCtrl> heroLevelImg{"heroLevelImg"};
  Field<UISprite> qualityBg{"qualityBg"};
  Field<Node> QualityPlus{"QualityPlus"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblNumber{"lblNumber"};
  Field<HeroStarQualityCtrl> heroStar{"heroStar"};
  Field<HeroStarQualityCtrl> equipStar{"equipStar"};  // null: the other row
  Field<UISprite> campType{"campType"};
  Field<UISprite> heroFragmentMark{"heroFragmentMark"};
  Field<UISprite> skinFragmentMark{"skinFragmentMark"};  // null: the other mark
  Field<Node> timeRoot{"timeRoot"};
  Field<UILabel> timeLbl{"timeLbl"};
  Field<UILabel> heroLv{"heroLv"};
  Field<UILabel> secStonePos{"secStonePos"};  // the numeral of the place where a soul stone fits

  Field<bool> showTipsOnClick{"showTipsOnClick", false};
  Field<bool> showZeroCount{"showZeroCount", false};
  Field<bool> showOneCount{"showOneCount", false};  // the same for SetInfo(values)
  Field<bool> noQuality{"noQuality", false};        // the name stays uncoloured
  // Methods of a node that are called with the icon.
  Field<Node> msgReceiver{"msgReceiver"};
  Field<std::string> functionName{"functionName"};
  Field<std::string> longPressFunctionName{"longPressFunctionName"};
  Args userDataArray;  // the screen's own, until the icon is filled again

  // Kind 0 shows nothing; an unknown thing shows a question mark.
  void SetInfo(int32_t id, int32_t type, int64_t count, bool formateNum = true, int32_t artifactGrade = 0);
  void SetInfo(int32_t id, EItemType kind, int64_t count = 0, bool formateNum = true,
               int32_t artifactGrade = 0) {
    SetInfo(id, static_cast<int32_t>(kind), count, formateNum, artifactGrade);
  }
  void SetInfo(const CommonItemInfoBundle& thing, bool formateNum = true, bool setAtrifactEffect = true);
  void SetReward(const RewardData& reward);
  void ShowOwned(int32_t type, int32_t id);  // with the player's number of it; stars and camp stay
  // These two keep the kind. The first chooses the marks that fit the values; the second keeps the marks,
  // too, and shows name and number as they are given.
  void SetInfoAndMarks(const IconValues& values, Args userData = {});
  void SetInfo(const IconValues& values, Args userData = {});
  void SetNone();
  // A tap opens this in place of the card that things of this kind have, until the icon is filled again.
  void DescribeWith(Callback<> card);

  // Things that the player owns (icon_holdings.cpp).
  void SetEquipWithOutName(const EquipDataInfo& equip);
  void SetFragmentWithOutName(const FragmentDataInfo& fragment);
  void SetItemWithOutName(const ItemDataInfo& item);
  void SetMaterialHeroWithOutName(const HeroMaterialData& material);
  void SetHeroFragmentWithOutName(const HeroDebrisData& debris);
  void SetSkinFragmentWithOutName(const SkinFragmentData& fragment);
  void SetSkinWithOutName(const SkinData& skin);
  void SetSkinWithOutName(const skinTemplateVO& skin) { ShowSkin(skin, 0, false); }
  void SetOrnamentWithOutName(const OrnamentsTemplateVO& ornament);
  void SetOrnamentWithOutName(const OrnamentDataInfo& ornament);
  void SetOrnamentChips(const OrnamentChipsDataInfo& chips);
  void SetOrnamentChips(const OrnamentsTemplateVO& ornament, int64_t count);
  void SetOrnamentChipTempVO(const OrnamentsTemplateVO& ornament) { SetOrnamentChips(ornament, 0); }
  void SetPantheonPartsWithOutName(int32_t partCode, int64_t count);
  void SetArtifactDebrisData(const ArtifactDebrisData& debris);
  void SetArtifactDebrisData(int32_t debrisId, int64_t count);

  void SetQualityBG(int32_t grade, bool isGold);
  void SetSecStonePos(std::string_view posMark);
  void SetHerolv(int32_t lv);
  void SetStarSpriteWithJudge(int32_t type, int32_t starNum);
  void SetCampSpriteWithJudge(int32_t type, int32_t camp);
  void SetGray(bool gray);

  int32_t itemType() const { return itemType_; }
  int32_t itemId() const { return itemId_; }

  void OnClick() override;
  void OnLongPress() override;

 private:
  void ShowThing(const ItemAppearance& thing, std::string_view name, int64_t count, bool format,
                 bool artifact_effect);
  void ShowLookedUp(ItemAppearance thing, std::string_view extra, int64_t count, bool format);
  void ShowSkin(const skinTemplateVO& skin, int64_t count, bool is_fragment);
  void Describe(int32_t kind, int32_t id, int32_t grade);
  void ShowMarks(int32_t camp_kind, int32_t camp, int32_t star_kind, int32_t stars);
  void ShowName(std::string_view name, int32_t grade);
  void ShowBadge(int32_t image, int32_t grade);
  void ShowTimeLimit(bool limited);
  void Tell(const std::string& function);

  // What a tap describes.
  int32_t itemType_ = 0;
  int32_t itemId_ = 0;
  int32_t itemGrade_ = 0;
  int32_t skinId_ = 0;
  int32_t equip_camp_ = 0;
  int32_t equip_stars_ = 0;
};

}  // namespace game
