/*
 * Fills the link that a chat line shows for a shared hero, a club invitation or a piece of soul
 * gear. The row calls SetData first; each kind takes its values from the share's lists and returns
 * false if they are missing, and then the row keeps the link hidden. Taps on the hero and the club
 * link use the keys that SetData stored.
 */
#include "features/chat/share_links.h"

#include "data/mirror.h"
#include "data/profiles/other_player_data_center.h"
#include "engine/text.h"
#include "protocol/club.h"
#include "protocol/heronew.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "tables/rows/soul_gear.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/stage/display_model_manager.h"

namespace game::chat {
namespace {

// Guards the front() calls in the hero's and the gear's SetData; front() of an empty list is
// undefined.
bool HasIdAndKey(const CommonParamBean& share) {
  return !ItemsOf(share.intParamList).empty() && !ItemsOf(share.longParamList).empty();
}

// A hero whom the sender shows.
class UIShareHeroCtrl : public UIChatParamCtrlBase {
 public:
  bool SetData(int64_t playerKey, const CommonParamBean& share) override {
    if (!HasIdAndKey(share)) return false;
    playerkey_ = playerKey;
    herokey_ = share.longParamList->front();
    // A hero who isn't in the table still gets his link, without name and stars, because a tap
    // needs only the two keys.
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(share.intParamList->front(), false);
    caption->SetText(row ? TextOf(row->nameType) : "");
    heroStar->node().SetActive(bool(row));
    if (row) heroStar->SetStar(row->star);
    return true;
  }
  void OnShareClick() override {
    // A tap is refused while some model is on display, and nothing is requested then.
    if (DisplayModelManager::CurrentDisplayType() != EmModelDisplayType::None) return Toast("HeroIsShowing");
    HeronewCGMessage::CG_Hero_Info(playerkey_, herokey_);
    OtherPlayerDataCenter::RequestOtherRoleHero(playerkey_, herokey_);  // for his card, with what he wears
  }

 private:
  Field<HeroStarQualityCtrl> heroStar{"heroStar"};
  int64_t playerkey_ = 0, herokey_ = 0;
};

// An invitation to the sender's club. A tap joins it.
class UIShareClubCtrl : public UIChatParamCtrlBase {
 public:
  bool SetData(int64_t, const CommonParamBean& share) override {
    const auto& texts = ItemsOf(share.stringParamList);
    // The club's id comes as text: "17" gives 17, while a missing text or one that is no number
    // gives 0, and the link is refused.
    clubID_ = texts.empty() ? 0 : ParseNumber<int64_t>(texts.front()).value_or(0);
    caption->SetText(TextOf("Club_JoinTheClub"));
    return clubID_ != 0;
  }
  void OnShareClick() override { ClubCGMessage::CG_Join_Club(clubID_); }

 private:
  int64_t clubID_ = 0;
};

// A piece of soul gear that the sender shows.
class UIShareYuhunCtrl : public UIChatParamCtrlBase {
 public:
  bool SetData(int64_t, const CommonParamBean& share) override {
    if (!HasIdAndKey(share)) return false;
    const auto gear =
        SecStoneConfigureTemplateVODataCenter::GetTemplateVO(share.intParamList->front(), false);
    // The name takes two steps, from the piece to its type. If either is unknown the caption is
    // empty, but the link still counts as shown.
    const auto type = gear ? SecStoneTypeTemplateVODataCenter::GetTemplateVO(gear->typeID, false) : nullptr;
    caption->SetText(type ? TextOf(type->typeName) : "");
    return true;
  }
};

// A pointer to a virtual method calls the override, so naming the click once on the base serves
// the derived kinds too.
const ComponentClass<UIChatParamCtrlBase, &UIChatParamCtrlBase::OnShareClick> kShareLink;
const ComponentClass<UIShareHeroCtrl> kHeroLink;
const ComponentClass<UIShareClubCtrl> kClubLink;
const ComponentClass<UIShareYuhunCtrl> kGearLink;

}  // namespace
}  // namespace game::chat
