/*
 * Draws one member's city: its owner, the stars it has lost, its pet and defenders, and the
 * attacks made on it. The place in city_ and the side in own_side_ pick the owner, and the owner's
 * Uid picks the city's record, so all drawing hangs on Owner(). Turning the pager changes city_,
 * asks the server for that record and redraws at once from what is held; the answer then redraws
 * through the watched data. The attack button passes its own checks before anything is sent.
 */
#include "data/club/own_club.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pets/pet_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_WAR_CITY_INFO.h"
#include "data_types/CLUB_WAR_MAIN_DATA.h"
#include "data_types/CLUB_WAR_MEMBER_LIST.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "features/club_war/war_parts.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubWarCityInfoPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/pets.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/pager.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/players/beast_icon.h"
#include "widgets/players/player_tag.h"
#include "widgets/players/report_list.h"

namespace game::club_war {
namespace {

using ClubWar = ClubWarDataCenter;

// One of a city's defenders; a beaten one is grey.
class ClubWarCityHeroCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto hero = Data<ClubFightCityHeroInfo>();
    // A hero whose id has no template leaves the portrait as it was; only the grey below is still
    // applied.
    if (const auto row = StaticDataCenter::GetHeroTemplate(hero->heroId))
      portrait->SetPortraitWithoutName(kNoSkin, *row, hero->stepLv, hero->lv);
    // The result is passed for unbeaten heroes too, so a portrait that is set again for one of
    // them loses an earlier grey.
    portrait->SetGrey(hero->status == 1);
  }

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
};

// A member's city with its defenders and the attacks on it.
class ClubWarCityInfoPanel : public PanelOf<panels::ClubWarCityInfoPanel> {
 public:
  void OnOpen(int32_t city, bool ofOwnClub) override {
    // The side and the city are stored before the panel watches and asks, because Redraw and Ask
    // both read them through Owner().
    own_side_ = ofOwnClub;
    pager->onTurn = {this, &ClubWarCityInfoPanel::Step};
    // The cast holds because Redraw puts nothing but a FightInfo into a line's entry.
    log->onReplay = [](const ReportLine& line) { ShowReport(*line.entry.As<FightInfo>()); };
    city_ = city;
    Watch({EmDataType::CLUB_WAR_CITY_INFO, EmDataType::CLUB_WAR_MEMBER_LIST}, &ClubWarCityInfoPanel::Redraw);
    // New main data of the war sets off the request for the city, which completes the chain that
    // AskAnew begins.
    Listen(EmDataType::CLUB_WAR_MAIN_DATA, &ClubWarCityInfoPanel::Ask);
    AskWith(&ClubWarCityInfoPanel::AskAnew);
  }

  // The checks run from the cheapest refusal to the last: without an owner or a war the click does
  // nothing, then the count of battles and the phase each answer with a toast. The limit itself is
  // already refused: with a limit of 2, a battleNum of 1 passes and 2 does not.
  void OnAttackBtnClicked() {
    const auto owner = Owner();
    if (!owner || !War()) return;
    if (War()->battleNum >= StaticDataCenter::GetConstVO()->clubWarChallengeNum)
      return Toast("ClubWarCityInfoPanel_InsuffientAttackNum");
    if (CurrentPhase() != Phase::Fighting) return Toast(WhyNoBattle());
    ClubWar::Attack(*owner);
  }

 private:
  Shared<ClubFightMemberInfo> Owner() const { return ClubWar::GetMemberInfo(city_, own_side_); }

  void Step(int city) {
    city_ = city;
    Ask();
    Redraw();
  }
  // Others may have attacked the city since the battlefield was drawn. Its record follows the war's.
  void AskAnew() { AskForWar(); }
  // A place without an owner has no Uid to ask for, so nothing is sent.
  void Ask() {
    if (const auto owner = Owner()) ClubfightCGMessage::CG_Club_Fight_City_Info(0, owner->clubId, owner->Uid);
  }

  void Redraw() {
    // Places count from 0 while the title counts from 1, so a city_ of 4 is headed 5.
    std::vector<int64_t> places;
    for (int32_t i = 0; i < ClubWar::MAX_MEMBER; ++i) places.push_back(i);
    pager->Show(std::move(places), city_);
    title->SetText(TextOf("Text_Pair", TextOf("ClubWarCityInfoPanel_Title"), city_ + 1));

    const auto owner = Owner();
    empty->SetActive(!owner);
    full->SetActive(owner != nullptr);
    taken->SetActive(owner != nullptr);
    // The log is emptied before leaving, or the attacks on the city shown before would stay on an
    // empty one.
    if (!owner) return log->Show({});
    // The owner's star counts what the city has lost, not what it has left; the label below
    // subtracts it from MAX_STAR.
    const int32_t lost = owner->star;
    stars->SetStar(lost);
    // The cast comes before the division and keeps the fraction: 1 star lost of 3 would read
    // 33.33%, where whole numbers would give 33%.
    share->SetText(Format("{0:0.##}%", static_cast<float>(lost) * 100 / ClubWar::MAX_STAR));
    star_title->SetText(
        TextOf(own_side_ ? "ClubWarCityInfoPanel_EnemyStarTitle1" : "ClubWarCityInfoPanel_MyStarTitle1"));
    guardian->Show({.name = owner->Name,
                    .level = owner->lv,
                    .vip = owner->vipLv,
                    .power = owner->Battle,
                    .hall = HallMembership::Of(*owner)});
    left->SetText(TextOf("ClubWar_StarsLeft", ClubWar::MAX_STAR - lost));
    // This goes by the owner's club, not by own_side_. The button vanishes for cities of the
    // player's club and is merely disabled for a city with no stars left.
    attack->node().SetActive(owner->clubId != OwnShortClubId());
    attack->SetIsEnabled(lost < ClubWar::MAX_STAR);

    // Until the city's record has come, its defenders and attacks are empty.
    const auto record = ClubWar::GetCityInfo(owner->Uid);
    const auto pet = record && record->petId > 0 ? PetDataCenter::GetPetTempVO(record->petId, 0) : nullptr;
    pet ? beast->SetIcon(*pet) : beast->SetEmpty();
    auto defenders = record ? ItemsOf(record->heroInfo) : List<Shared<ClubFightCityHeroInfo>>();
    // The defenders stand by pvpIndex, whatever order the record has them in; equal ones keep
    // theirs.
    std::ranges::stable_sort(defenders, {}, [](const auto& hero) { return hero->pvpIndex; });
    heroes->SetInfoList(defenders, hero);
    std::vector<ReportLine> lines;
    for (const auto& fight : record ? ItemsOf(record->fightInfo) : List<Shared<FightInfo>>()) {
      // The result is told from the attacker's view, and uid is the attacker's. The player's own
      // win therefore reads as two lines, his mark and the success; another member's win has the
      // success alone.
      const bool won = fight->result == 1, own = fight->uid == RoleDataCenter::Info().roleKey;
      lines.push_back({.entry = fight,
                       .won = won,
                       .outcome = Join(own ? TextOf("ClubWar_YourAttack") : "", own ? "\n" : "",
                                       TextOf(won ? "ClubWarCityInfoPanel_AttackSucceed"
                                                  : "ClubWarCityInfoPanel_AttackFailed")),
                       .age = ServerNow() - fight->time});
    }
    log->Show(std::move(lines));
  }

  int32_t city_ = 0;
  bool own_side_ = false;
  Field<Pager> pager{"pager"};
  Field<UILabel> title{"cityTitle"}, share{"starShare"}, star_title{"starTitle"}, left{"starsLeft"};
  Field<ClubWarStarCtrl> stars{"stars"};
  Field<Node> empty{"emptyCity"}, full{"fullCity"}, taken{"lostStars"};
  Field<PlayerTag> guardian{"player"};
  Field<BeastIconCtrl> beast{"beast"};
  Field<UISuperGrid> heroes{"heroes"};
  Field<ClubWarCityHeroCtrl> hero{"cityHero"};
  Field<ReportList> log{"log"};
  Field<UIButton3> attack{"attack"};
};

const ComponentClass<ClubWarCityHeroCtrl> kHeroClass;
const PanelClass<ClubWarCityInfoPanel, &ClubWarCityInfoPanel::OnAttackBtnClicked> kCityPanel(
    panels::ClubWarCityInfoPanel);
int32_t AttackedCity() {
  const auto& cities = ClubWar::State().enemyClubMemberList;
  // Entries without an owner are passed over. When no city has lost a star, the negative index is
  // raised to 0, so the sample opens the first city.
  return std::max(IndexWhere(cities, [](const auto& owner) { return owner && owner->star > 0; }), 0);
}
const PanelSample kCitySample(panels::ClubWarCityInfoPanel,
                              {.player = "member",
                               .before =
                                   [] {
                                     // The member list is required only when the war's request has
                                     // ended, and AttackedCity needs that list to choose a city.
                                     ClubfightCGMessage::CG_Show_Club_Fight_Info(
                                         0, true, [](const RequestEnd&) { ClubWar::RequireMemberList(); });
                                   },
                               .args =
                                   [] {
                                     return Args{AttackedCity(), false};
                                   }});

}  // namespace
}  // namespace game::club_war
