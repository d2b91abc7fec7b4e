/*
 * Sells heroes from a pool chosen by camp. OpenPanel numbers the pictures and selects one; a tap
 * on a picture reaches OnFactionPicClick, which keeps the number in curFaction_ and shows the
 * prices. Both buttons and the result's again callback end in RecruitHero, which runs the checks
 * and then hands the pool to Draw of the base class. ClosePanel sets curFaction_ back to 0, and
 * RecruitHero refuses to draw while it is 0.
 */
#include "features/recruit/faction_recruit.h"

#include "data/open_panels.h"
#include "data/role/hero_room.h"
#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "features/recruit/public/featured.h"
#include "features/recruit/recruit_rules.h"
#include "panels/RecruitResultPanel.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/recruit.h"
#include "tables/static_data_center.h"
#include "widgets/items/price.h"

// Recruiting from one of the three camps of heroes.
namespace game::recruit {

static const ComponentClass<RecruitFactionItem, &RecruitFactionItem::OnClick> kFactionItemClass;
static const ComponentClass<UIRecruitDirectionalCtrl, &UIRecruitDirectionalCtrl::OnOnceBtnClick,
                            &UIRecruitDirectionalCtrl::OnTenBtnClick>
    kDirectionalClass;

void RecruitFactionItem::SetInfo(int32_t faction, Callback<int32_t> callback) {
  faction_ = faction;
  callback_ = std::move(callback);
}

void RecruitFactionItem::SetSelect(bool state) {
  unSelect->SetActive(!state);
  select->SetActive(state);
  const float scale = state ? 1 : 0.7f;
  TweenScale::Start(node(), 0.3f, {scale, scale, 1}).easing = Easing::EaseOut;
}

void UIRecruitDirectionalCtrl::OpenPanel() {
  int32_t faction = 0;
  // Numbers start at 1 in the order of the children, hidden ones included. OnFactionPicClick
  // counts in the same way, so both loops must walk the same list.
  for (auto* picture : node().GetComponentsInChildren<RecruitFactionItem>(Inactive::Include)) {
    picture->SetInfo(++faction, {this, &UIRecruitDirectionalCtrl::OnFactionPicClick});
  }
  // Goes through the click handler so that highlight, prices and curFaction_ agree from the start.
  OnFactionPicClick(kFactions);
}

void UIRecruitDirectionalCtrl::ClosePanel() {
  // The result is ignored: a running draw brings a toast, but the closing goes on.
  CheckNotWaiting();
  RecruitDataCenter::BeginDraw(0, {});
  RecruitDataCenter::ShowType(RecruitType::None);
  curFaction_ = 0;
}

void UIRecruitDirectionalCtrl::SetRecruitLimitCount(int32_t count) {
  curRecruitLimitCountLab->SetText(
      TextOf("recruitmentRestrictions3", count, StaticDataCenter::GetConstVO()->recruitmentRestrictions2));
}

void UIRecruitDirectionalCtrl::OnFactionPicClick(int32_t faction) {
  curFaction_ = faction;
  int32_t each = 0;
  for (auto* picture : node().GetComponentsInChildren<RecruitFactionItem>(Inactive::Include)) {
    picture->SetSelect(++each == faction);
  }
  // Both prices come from the row for one hero. Without a row the highlight has moved already, but
  // the old prices stay.
  const auto row = PoolRow(FactionRecruitId(faction, false));
  if (!row) return;
  const Cost once = ItemPriceOf(*row);
  consume1->Show(once);
  consume10->Show(once.Times(kHeroesInBatch));
}

bool UIRecruitDirectionalCtrl::CheckNotWaiting() {
  if (Waiting()) Toast("DirectionalRecruitUIpanel_waitServBack");
  return !Waiting();
}

void UIRecruitDirectionalCtrl::RecruitHero(bool ten) {
  if (!CheckNoDebt(kCampRecruitFunction) || curFaction_ == 0 || !CheckNotWaiting()) return;
  CloseLocalPanel(panels::RecruitResultPanel);
  const auto row = PoolRow(FactionRecruitId(curFaction_, ten));
  // The row for ten has its own itmeNum, so the room is checked for as many heroes as will come.
  // The first check that fails ends the attempt before BeginDraw.
  if (!row || !CheckHeroRoom(row->itmeNum) || !ItemPriceOf(*row).Check()) return;
  RecruitDataCenter::BeginDraw(row->ID, {this, &UIRecruitDirectionalCtrl::AgainRecruitHero});
  Draw(row->ID, false, false);
}

Routine UIRecruitDirectionalCtrl::Celebrate(Shared<GC_Hero_Recruit_Msg> answer) {
  AudioMgr::PlaySound(AudioMgr::WISHING_TREE_SOUND);
  return UIRecruitBaseCtrl::Celebrate(std::move(answer));
}

}  // namespace game::recruit
