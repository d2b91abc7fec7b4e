#pragma once

#include "data/items/item_entry.h"
#include "engine/pointer.h"
#include "engine/ui/label.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game {

struct HeroData;
struct HeroStaticData;
struct HeroTemplateVO;

template <>
struct EnumNames<ItemInfo::ShowType> {
  using enum ItemInfo::ShowType;
  static constexpr std::pair<std::string_view, ItemInfo::ShowType> kAll[] = {
      {"none", ST_None}, {"job", ST_Job}, {"camp", ST_Camp}, {"all", ST_All}};
};

// Everything that a card shows of a hero.
struct PortraitValues {
  int32_t heroId = 0;
  int32_t pictureId = 0;
  int32_t type = 0;
  int32_t camp = 0;
  int32_t star = 0;
  bool showBgImage = true;
  int32_t step = 0;
  int32_t level = 0;
  bool grey = false;
  bool isEliteTranscriptHero = false;
  bool arrangesKinds = false;  // moves the marks of camp and job to the card's upper corner
};

// The card of a hero, wherever one is shown. A layout leaves out what it doesn't show. The pieces are
// `HeroPortrait` and, with name and power, `HeroCard`.
//
//   portrait->SetPortrait(*hero);
class HeroPortraitCtrl : public Component, public PointerTarget {
 public:
  static constexpr int64_t kUnknown = -1;  // a power or level that the player may not see

  Field<UIImageCtrl> heroIcon{"heroIcon"};
  Field<UITextureCtrl> heroPhoto{"heroPhoto"};  // without an icon
  Field<UISprite> bgImage{"bgImage"};
  Field<UISprite> starFrame{"starFrame"};  // these two take the colour of the hero's stars
  Field<UISprite> starFoot{"starFoot"};
  Field<UIImageCtrl> pinzhikuang{"pinzhikuang"};  // the frame of the hero's quality
  Field<Node> eliteEffect{"eliteEffect"};
  Field<UISprite> heroType{"heroType"};
  Field<UISprite> heroCamp{"heroCamp"};
  Field<UILabel> heroLevel{"heroLevel"};
  Field<HeroStarQualityCtrl> heroStar{"heroStar"};
  Field<HeroStepsQualityCtrl> heroStep{"heroStep"};
  Field<UILabel> heroName{"heroName"};
  Field<UILabel> heroPower{"heroPower"};
  Field<Node> powerMark{"powerMark"};
  Field<Node> lockObj{"lockObj"};
  Field<UILabel> lockLbl{"lockLbl"};
  Field<UILabel> posLbl{"posLbl"};  // its parent is its badge

  Field<ItemInfo::ShowType> showType{"showType", ItemInfo::ShowType::ST_Camp};
  Field<bool> playStarColorAnim{"playStarColorAnim", false};
  Field<bool> IsChangeSize{"IsChangeSize", true};
  // A method of a node that a tap calls with the card. Without one the tap goes to the list cell around it.
  Field<Node> msgReceiver{"msgReceiver"};
  Field<std::string> functionName{"functionName"};
  std::string customTips;      // why a hero that is UnOpen is locked
  std::string customLockTips;  // written on the lock
  Shared<Record> heroData;     // these two are the screen's own
  Args userData;

  void SetPortrait(const PortraitValues& hero);
  void SetPortrait(const HeroData& hero);
  void SetPortrait(const HeroTemplateVO& temp, Ptr<const HeroAttributeBean> record = nullptr);
  void SetPortrait(const HeroStaticData& staticData);
  void SetPortrait(int32_t skinID, const HeroTemplateVO& temp, int32_t stars, int64_t power,
                   int32_t advanceLv, int32_t level);
  void SetPortraitWithoutName(int32_t skinID, const HeroTemplateVO& temp, int32_t advanceLv, int32_t level) {
    SetPortrait(skinID, temp, false, advanceLv, level);
  }
  // By id; an unknown hero shows a question mark.
  void SetPortrait(int32_t heroId, int32_t stars, int32_t skinID);
  void SetPortrait(int32_t heroId, int32_t stars, std::string_view name, int64_t power, int32_t skinID);
  void SetPortrait(int32_t heroId, int32_t picture, int32_t campType, int32_t star, int32_t lv);
  // These two leave the rest of the card as it is.
  void SetPortrait(std::string_view name, int32_t pictureId, int64_t power);
  void SetEmpty(int32_t pos = 0, bool displayPos = false);

  void SetStar(int32_t stars);
  void SetLevel(int64_t level, std::string_view padLeft = "", int64_t heroKey = 0);
  void SetGrey(bool grey);
  void SetName(std::string_view name);
  void SetPower(int64_t value);
  void SetPosition(int32_t pos, bool displayPos);
  void SetCampToJob(int32_t job);  // shows the job's mark where the camp's stands
  void SetSourceType(ItemInfo::HeroSourceType source);
  void SetPortraitLockState(ItemInfo::HeroType reason, int32_t lockImageId = ItemInfo::kDefaultLockImage);
  ItemInfo::HeroType LockType() const { return LockType_; }

  void OnClick() override;
  void OnPress(bool pressed) override;
  void OnLongPress() override;
  void OnTypeClick();
  void OnClickLock();
  void OnEnable() override;

 private:
  void SetPortrait(int32_t skinID, const HeroTemplateVO& temp, bool showName, int32_t advanceLv,
                   int32_t level);
  void ShowById(int32_t heroId, int32_t stars, int32_t skinID, bool showName);
  void ShowPower(std::string_view prefix, int64_t value);
  void ShowKinds(int32_t type, int32_t camp);
  void ShowQualityFrame(bool elite);
  void ArrangeKinds();
  void MakeSourceFlag();
  Routine CycleStarColor();
  bool Shows(ItemInfo::ShowType kind) const {
    return showType == kind || showType == ItemInfo::ShowType::ST_All;
  }

  Field<UIImageCtrl> trialHeroFlag{"trialHeroFlag"};  // made on first use
  ItemInfo::HeroType LockType_ = ItemInfo::HeroType::None;
  int32_t heroTypeValue_ = 0;
};

// Writes a hero's level, in the crystal's colour if the hero draws its level from there.
void WriteHeroLevel(const Ref<UILabel>& label, std::string_view prefix, int64_t level, int64_t heroKey);

}  // namespace game
