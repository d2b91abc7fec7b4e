/*
 * Lets the player put heroes on the airship's crew and take them off. Taps edit the formation held
 * in PlaneWarDataCenter, and both grids are then redrawn from it. The panel itself keeps only
 * opened_, the formation as it began, to tell whether there is something to save. A save is sent
 * to the server, and the panel closes once the event for the saved formation arrives.
 */
#include <algorithm>

#include "data/heroes/hero_queries.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/PlaneWarSaveFormationSucc.h"
#include "engine/scene/field.h"
#include "features/guide/public/mount_point.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AirshipHeroChoosePanel.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"

namespace game::plane_war {
namespace {

using Airships = PlaneWarDataCenter;

// Who flies the player's airship.
class UIPlaneWarHeroChoosePanel : public PanelOf<panels::AirshipHeroChoosePanel> {
 public:
  void OnOpen() override {
    crew_->SetItemCallbackAction({this, &UIPlaneWarHeroChoosePanel::OnCrewMember});
    heroes_->SetItemCallbackAction({this, &UIPlaneWarHeroChoosePanel::OnHero});
    Listen(EmDataType::PlaneWarSaveFormationSucc, &UIPlaneWarHeroChoosePanel::OnSaved);
    // Has to come before FollowHeroes can run, which compares the formation with opened_.
    Begin();
    Watch(EmDataType::HERO_DATA_LIST, &UIPlaneWarHeroChoosePanel::FollowHeroes);
    constexpr int32_t kGuidePoint[] = {214503};
    guide::BindUIObject(*heroes_, kGuidePoint);
  }
  void CloseClick() override {
    // Outside a season the panel closes without a question, even with changes.
    if (!IsChanged() || !Airships::IsSeasonOn()) return ClosePanel();
    AskAndClose();
  }
  void OnSave() {
    if (Airships::CheckActivityOpen()) Airships::SaveFormationToServer();
  }

 private:
  void Begin() { opened_ = Airships::UpdateFormations(FormationEditType::INIT); }
  // Compares hero keys place by place, so order counts: 5, 7 against 7, 5 is a change.
  bool IsChanged() const {
    return !std::ranges::equal(Airships::State().fightFormationData, opened_, {}, &ItemInfo::heroKey,
                               &ItemInfo::heroKey);
  }
  KXTask<> AskAndClose() {
    const auto asking = Ask(TextOf("Arena_SaveOrNot"));
    const bool saves = co_await asking;
    // After a yes the panel stays open until OnSaved closes it.
    saves ? OnSave() : ClosePanel();
  }

  // Some of the crew may be gone, and others stand in for them.
  void FollowHeroes() {
    // An untouched formation starts over with a new baseline, while an edited one keeps its edits
    // and the old opened_.
    if (!IsChanged()) Begin();
    // The loop walks an Items value of its own, because DELETE edits the formation meanwhile.
    // Places with a key of 0 or less hold no hero to look up.
    for (const auto& place : Airships::Items(Airships::State().fightFormationData)) {
      if (place->heroKey > 0 && !HeroQueries::GetHeroDataByHeroKey(place->heroKey))
        Airships::UpdateFormations(FormationEditType::DELETE, place->heroKey);
    }
    Airships::UpdateHeroDatas();
    Redraw();
  }
  void Redraw() {
    crew_->SetInfoList(Airships::State().fightFormationData, crew_item_);
    heroes_->SetInfoList(Airships::State().selfHeroDatas, hero_item_);
  }
  void OnCrewMember(UISuperGridItemCtrl& cell) {
    if (const int64_t key = cell.Data<ItemInfo>()->heroKey; key > 0) Change(FormationEditType::DELETE, key);
  }
  void OnHero(UISuperGridItemCtrl& cell) {
    const auto hero = cell.Data<ItemInfo>();
    // One tap toggles: a hero already on the formation is taken off, any other is added.
    Change(hero->isOnFormation ? FormationEditType::DELETE : FormationEditType::ADD, hero->heroKey);
  }
  void Change(FormationEditType edit, int64_t hero) {
    Airships::UpdateFormations(edit, hero);
    Redraw();
  }
  void OnSaved() { ClosePanel(); }

  Airships::Items opened_;
  Field<UISuperGrid> crew_{"crew"}, heroes_{"heroes"};
  Field<UIChooseHeroItem> crew_item_{"crewItem"}, hero_item_{"heroItem"};
};

const PanelClass<UIPlaneWarHeroChoosePanel, &UIPlaneWarHeroChoosePanel::OnSave> kCrewPanel(
    panels::AirshipHeroChoosePanel);
const PanelSample kCrewSample(panels::AirshipHeroChoosePanel, {.player = "veteran"});

}  // namespace
}  // namespace game::plane_war
