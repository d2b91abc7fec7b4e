/*
 * Puts together a team for one room and sends it there. Clicks change team_, offer_ or camp_, and
 * Redraw and ShowOffers then draw the panel from these, so the widgets hold no state of their own
 * that counts. Dispatch decides whether heroes fit and whether the team is ready. Nothing reaches
 * the server before OnClickOnHook, which sends the room, the heroes and the chosen offer together.
 * When the player's heroes change, OnHeroes first drops those who can't go any more.
 */
#include "data/battle_hymn/on_hook_rooms.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/items/cost.h"
#include "data/items/item_helpers.h"
#include "data/items/item_info.h"
#include "data/role/debts.h"
#include "data/role/role_data_center.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/battle_hymn/dispatch.h"
#include "features/battle_hymn/rules.h"
#include "features/battle_hymn/star_conditions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIVuvazavOnHookFormationPanel.h"
#include "shell/ask.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/battle_hymn.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"

namespace game::battle_hymn {
namespace {

// A key of 0 makes the entry for an empty place.
Shared<ItemInfo> EntryFor(int64_t key) {
  const auto entry = MUtils::MakeItemInfo(key, EItemType::Hero, 0);
  entry->showType = ItemInfo::ShowType::ST_Camp;
  entry->instantTween = true;
  entry->compoundMaterialIndex = 1;  // no dots for compounds here
  return entry;
}

bool IsAway(const HeroData& hero) { return hero.heroServerData->elegyAutoId > 0; }
// A hero without a template counts as having no stars.
Worker WorkerOf(const HeroData& hero) { return {hero.Key(), hero.heroTmpl ? hero.heroTmpl->star : 0}; }

// Costs something, and lets a room bring more.
class SpeedUpOffer : public Component {
 public:
  Field<int> offer{"offer", 0};

  Ptr<const elegyAutoPayTemplateVO> Row() const {
    return elegyAutoPayTemplateVODataCenter::GetTemplateVO(offer, true);
  }
  // Shows either the price or the VIP level that is needed, never both. An offer without a table
  // row stays as it is.
  void Show(int32_t chosen) {
    const auto row = Row();
    if (!row) return;
    const bool may_buy = RoleDataCenter::Info().vipLv >= row->needVip;
    price->Show({row->PaymentType, row->itemID, row->num});
    bonus->SetText(TextOf("elegyAutoBonus", Join("+", PercentText(row->mainSpeedUp))));
    part::ShowText(needVip, {may_buy ? "" : TextOf("elegyAutoTips19", row->needVip)});
    price->node().SetActive(may_buy);
    tick->SetActive(chosen == offer);
  }

 private:
  Field<PriceCtrl> price{"price"};
  Field<UILabel> bonus{"bonus"}, needVip{"needVip"};
  Field<Node> tick{"tick"};
};

// Chooses the heroes who work in one of the hymn's rooms for some hours.
class VuvazavOnHookFormationPanel : public PanelOf<panels::UIVuvazavOnHookFormationPanel> {
 public:
  // StopRoutines ends a Choose that still waits for an answer, which would otherwise set an offer
  // for the room opened now.
  void OnOpen(Shared<OneRoomData> room) override {
    StopRoutines();
    room_ = room;
    const elegyAutoHouseTemplateVO& row = *room->roomTemplateData;
    team_ = Dispatch(room->GetHeroStar(), row.totalStarNum, row.maximum);
    offer_ = camp_ = 0;
    roomName->SetText(TextOf(row.houseName));
    onHookTimeLabel->SetText(room->GetOnHookTotalTime());
    upFormationGrid->SetItemCallbackAction({this, &VuvazavOnHookFormationPanel::OnFormationUpClicked});
    downFormationGrid->SetItemCallbackAction({this, &VuvazavOnHookFormationPanel::OnFormationDownClicked});
    tab->OnTabSelected = {this, &VuvazavOnHookFormationPanel::OnTabSelected};
    // Comes after the callback and the fields above, because selecting a tab leads through
    // OnTabSelected to Redraw, which reads room_, team_ and camp_.
    tab->SelectTab(0);
    Watch(EmDataType::HERO_DATA_LIST, &VuvazavOnHookFormationPanel::OnHeroes);
  }

  // Takes heroes from all camps, whatever tab is open. Their sorted order matters, since Fill
  // wants the best first. If Fill fails, the team is unchanged and nothing has to be redrawn.
  void OnClickOneKeyDispatch() {
    std::vector<Worker> free;
    for (const auto& hero : MUtils::SortHeroList(HeroQueries::GetHeroData())) {
      if (!IsAway(*hero)) free.push_back(WorkerOf(*hero));
    }
    if (!team_.Fill(free)) return Toast("elegyAutoTipsClient4");
    Redraw();
  }
  // The heroes' keys go out in the order of their places. If the server refuses, LookAtRooms
  // fetches the rooms again.
  void OnClickOnHook() {
    if (!CheckNoDebt(kFunction)) return;
    if (!team_.IsReady()) return Toast("elegyAutoTipsClient5");
    ElegyAutoBean run;
    run.houseId = room_->roomTemplateData->ID;
    run.useItemType = offer_;
    for (const Worker& hero : team_.heroes()) run.heroIdList->push_back(hero.key);
    ElegyCGMessage::CG_Elegy_Auto_Start(run, true, LookAtRooms);
  }
  // A click on the chosen offer takes it back. Another offer goes through Choose, and until that
  // has decided, the former choice stays.
  void OnClickSpeedUp(int32_t place) {
    const SpeedUpOffer& offer = *offers[static_cast<size_t>(place)];
    if (offer_ != offer.offer) {
      StartRoutine(Choose(offer));
      return;
    }
    offer_ = 0;
    ShowOffers();
  }

 private:
  // Only settles the choice; nothing is paid here. If the offer's own price can't be met, the
  // player is asked whether the replacement will do. An answer of no, or too little of the
  // replacement as well, leaves offer_ as it was.
  Routine Choose(const SpeedUpOffer& offer) {
    const auto row = offer.Row();
    // The VIP level is checked here too, because a click can reach an offer whose price is hidden.
    if (!row || RoleDataCenter::Info().vipLv < row->needVip) co_return;
    if (!Cost(row->PaymentType, row->itemID, row->num).Enough()) {
      const Cost instead(row->replaceType, row->replaceID, row->replaceNum);
      const auto asking = Ask(TextOf("elegyAutoTipsClient7"), instead);
      const bool agreed = co_await asking;
      if (!agreed) co_return;
      if (!instead.Enough()) {
        Toast("elegyAutoTipsClient8", AppearanceOf(instead.kind, instead.id).Name());
        co_return;
      }
    }
    offer_ = row->ID;
    ShowOffers();
  }
  void ShowOffers() {
    for (const auto& offer : offers) offer->Show(offer_);
  }

  // Empty places have the key 0, and there is nobody to remove.
  void OnFormationUpClicked(UISuperGridItemCtrl& cell) {
    if (const int64_t key = cell.Data<ItemInfo>()->heroKey) team_.Remove(key);
    Redraw();
  }
  // A tap on a hero in the team takes him out, and a tap on another adds him if there is a place.
  // Those at work in a room are refused before that.
  void OnFormationDownClicked(UISuperGridItemCtrl& cell) {
    const auto hero = HeroQueries::GetHeroDataByHeroKey(cell.Data<ItemInfo>()->heroKey);
    if (!hero) return;
    if (IsAway(*hero)) return Toast("elegyAutoTipsClient6");
    if (team_.Has(hero->Key())) {
      team_.Remove(hero->Key());
    } else if (!team_.Add(WorkerOf(*hero))) {
      return Toast("Auto_battleTeamFull_tips");
    }
    Redraw();
  }
  // Tab 0 is all camps, and so is a second tap on a camp.
  void OnTabSelected(int camp) {
    // With camp 2 open, another tap on 2 selects tab 0, which calls this again with 0. The test
    // for 0 keeps that second call from selecting the tab once more without end.
    if (camp != 0 && camp == camp_) return tab->SelectTab(0);
    camp_ = camp;
    Redraw();
  }

  // Some of the team may be gone, or at work elsewhere.
  void OnHeroes() {
    // Goes over a copy, since heroes() refers to the team's own list and Remove changes the team.
    for (const Worker& chosen : std::vector(team_.heroes())) {
      const auto hero = HeroQueries::GetHeroDataByHeroKey(chosen.key);
      if (chosen.key != 0 && (!hero || IsAway(*hero))) team_.Remove(chosen.key);
    }
    ShowOffers();
    Redraw();
  }
  // The camp filters only the lower list. Chosen heroes of other camps stay in the team and in
  // their places above.
  void Redraw() {
    constexpr int kPlacesInRow = 4;
    std::vector<Shared<ItemInfo>> places, heroes;
    for (const Worker& hero : team_.heroes()) places.push_back(EntryFor(hero.key));
    // Fills the last row with closed places: a room for 5 heroes gets 3 of them, and one for 4
    // gets none. Their hint tells how many places the room really has.
    while (places.size() % kPlacesInRow != 0) {
      places.push_back(EntryFor(0));
      places.back()->heroType = ItemInfo::HeroType::UnOpen;
      places.back()->customTips = TextOf("elegyAutoPlaces", std::ssize(team_.heroes()));
    }
    for (const auto& hero : MUtils::SortHeroList(HeroQueries::GetHeroData(camp_))) {
      heroes.push_back(EntryFor(hero->Key()));
      heroes.back()->isOnFormation = team_.Has(hero->Key());
    }
    upFormationGrid->SetInfoList(places, upItem);
    downFormationGrid->SetInfoList(heroes, downItem);
    conditions->Show(team_.conditions(), team_.met());
    const int32_t wanted = room_->roomTemplateData->totalStarNum;
    part::ShowCount(totalStarLabel, team_.Stars() / kOneStar, wanted / kOneStar);
    // Compares the undivided numbers, so a lack that the whole stars in the label would hide still
    // shows in the colour.
    totalStarLabel->SetColor(team_.Stars() < wanted ? palette::kLack : palette::kGain);
  }

  Field<UILabel> roomName{"roomName"}, totalStarLabel{"totalStars"}, onHookTimeLabel{"runTime"};
  Field<StarConditions> conditions{"conditions"};
  Field<std::vector<Ref<SpeedUpOffer>>> offers{"offers"};
  Field<UISuperGrid> upFormationGrid{"places"}, downFormationGrid{"heroes"};
  Field<UIChooseHeroItem> upItem{"place"}, downItem{"hero"};
  Field<UITabCtrl> tab{"tabs"};
  Shared<OneRoomData> room_;
  Dispatch team_;
  int32_t offer_ = 0;  // the chosen one; 0 is none
  int32_t camp_ = 0;
};

const ComponentClass<SpeedUpOffer> kOfferClass;
const PanelClass<VuvazavOnHookFormationPanel, &VuvazavOnHookFormationPanel::OnClickOneKeyDispatch,
                 &VuvazavOnHookFormationPanel::OnClickOnHook, &VuvazavOnHookFormationPanel::OnClickSpeedUp>
    kSendPanel(panels::UIVuvazavOnHookFormationPanel);
// The sample looks up room 1, which needs the rooms' data besides that of the book.
void AskForRooms() {
  AskForHymn();
  ElegyCGMessage::CG_Elegy_Auto_Init();
}
const PanelSample kSendSample(panels::UIVuvazavOnHookFormationPanel,
                              {.player = "veteran", .before = AskForRooms, .args = [] {
                                 return Args{VuvazavOnHookDataCenter::GetRoomDataByID(1)};
                               }});

}  // namespace
}  // namespace game::battle_hymn
