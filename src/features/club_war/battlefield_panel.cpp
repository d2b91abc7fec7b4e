/*
 * Runs the battlefield of a club war: one page of one club's cities, the score of both clubs and
 * the kill ranking. Two watches lead to Redraw, which draws the war data and sets a timer to ask
 * for news, whose answer comes back through the watches. Turning a page or switching sides changes
 * page_ or shows_enemy_ and redraws the cities without a new request. A tapped city passes its
 * index and side on to the city panel.
 */
#include "core/durations.h"
#include "data/club/own_club.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data_types/CLUB_WAR_MAIN_DATA.h"
#include "data_types/CLUB_WAR_MEMBER_LIST.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "engine/ui/tween.h"
#include "features/club_war/war_parts.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubWarCityInfoPanel.h"
#include "panels/ClubWarMainBattlePanel.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/pager.h"
#include "widgets/grid/super_grid.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/write.h"
#include "widgets/texts/count_down_timer.h"

namespace game::club_war {
namespace {

using ClubWar = ClubWarDataCenter;

// Integer division: 50 members would make 10 pages. MAX_MEMBER must be a multiple of 5, as members
// in a remainder would get no page.
constexpr int32_t kCitiesOfPage = 5, kPages = ClubWar::MAX_MEMBER / kCitiesOfPage;

// A member's city. It burns as it loses its stars.
class ClubWarBattleFieldMemberCtrl : public Component {
 public:
  Callback<int32_t> onTap;

  // Null: a city without an owner, from which there is nothing to take.
  void SetData(const Shared<ClubFightMemberInfo>& member, int32_t index) {
    // Kept for ruins as well, so a tap on an empty city still reports its place.
    index_ = index;
    const int32_t lost = member ? member->star : 0;  // the record counts what attackers have taken
    name->SetText(member ? EscapeMarkup(member->Name) : TextOf("ClubWarMainBattlePanel_EmptyCity"));
    power->SetText(MUtils::FormatNumber(member ? member->Battle : 0));
    // Hides the label's parent, so that whatever surrounds the number goes with it.
    power->node().Parent()->SetActive(member != nullptr);
    stars->SetStar(lost);
    // If MAX_STAR were 3, a city with 0 lost would show no fire, with 1 or 2 the big fire, and
    // with 3 the little fire on a gray city. A city without an owner looks like the last case.
    const bool in_ruins = !member || lost >= ClubWar::MAX_STAR;
    stars->node().SetActive(member != nullptr);
    city->SetGray(in_ruins);
    big_fire->SetActive(lost > 0 && !in_ruins);
    little_fire->SetActive(in_ruins);
  }
  void OnTap() { onTap(index_); }

 private:
  int32_t index_ = 0;
  Field<UILabel> name{"cityOwner"}, power{"power"};
  Field<ClubWarStarCtrl> stars{"stars"};
  Field<UISprite> city{"city"};
  Field<Node> big_fire{"bigFire"}, little_fire{"littleFire"};
};

// One of the two clubs: its stars and attacks.
class WarSide : public Component {
 public:
  void Show(const Shared<ClubFightGroupClubInfo>& club, const Shared<ClubFightGroupClubInfo>& rival) {
    node().SetActive(club != nullptr);
    if (!club) return;
    // A club wins its stars from the rival's cities, so the rival's size sets the total. With 3
    // stars a city and 12 rival members it is 36; without a rival it is 0.
    const int32_t all = ClubWar::MAX_STAR * std::min(rival ? rival->memberNum : 0, ClubWar::MAX_MEMBER);
    name->SetText(club->clubName);
    part::ShowCount(stars, club->star, all);
    bar->SetValue(Ratio(club->star, all), false);
    attacks->SetText(TextOf("ClubWar_Attacks", club->fightNum));
    // Decided by club id, not by which side of the screen this is.
    own->SetActive(club->clubId == OwnShortClubId());
  }

 private:
  Field<UILabel> name{"clubName"}, stars{"starCount"}, attacks{"attacks"};
  Field<UIProgressBar> bar{"progress"};
  Field<Node> own{"ownMark"};
};

// A member with the number of heroes that he has beaten.
class ClubWarKillRankItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto killer = Data<KillHeroInfo>();
    name->SetText(EscapeMarkup(killer->name));
    part::Write(count, {killer->killHeroCount});
  }

 private:
  Field<UILabel> name{"killerName"}, count{"kills"};
};

// The cities of both clubs, five at a time. The enemy's come first.
class ClubWarBattleFieldPanel : public PanelOf<panels::ClubWarMainBattlePanel> {
 public:
  void OnOpen() override {
    // DrawCities reads both values, so they are reset before anything is drawn.
    page_ = 0;
    shows_enemy_ = true;
    kills->Show(false);
    pager->onTurn = [this](int page) {
      page_ = page;
      Turn();
    };
    for (const auto& city : cities) {
      // The side is read at the moment of the tap, so these callbacks stay right after a switch.
      // The last argument is true for a city of the player's own club.
      city->onTap = [this](int32_t index) { Open(panels::ClubWarCityInfoPanel, index, !shows_enemy_); };
    }
    DrawCities();
    Watch({EmDataType::CLUB_WAR_MEMBER_LIST, EmDataType::CLUB_WAR_MAIN_DATA},
          &ClubWarBattleFieldPanel::Redraw);
    AskWith(&ClubWarBattleFieldPanel::Ask);
  }

  void OnSituationBtnClicked() { ClubfightCGMessage::CG_Club_Fight_Info(OwnShortClubId()); }
  void OnHeroKillLogClicked() {
    // The dialog opens even without war data. Its list is filled here and not in Redraw, so it
    // shows the kills as they stood when it was opened.
    kills->Show(true);
    if (War()) killers->SetInfoList(War()->killHeroCount, killer);
  }
  void OnHeroSkillRankDlgClicked() { kills->Show(false); }
  void OnSwitchSide() {
    shows_enemy_ = !shows_enemy_;
    page_ = 0;  // the last pages may hold nothing but ruins
    Turn();
  }

 private:
  void Ask() { AskForWar(); }
  void Leave() {
    Toast("ClubWarMainPanel_YourClubHasNotTakeIn");
    // The city panel is opened from this one and shows a city of the same war, so it must not stay
    // behind.
    CloseLocalPanel(panels::ClubWarCityInfoPanel);
    ClosePanel();
  }
  void Redraw() {
    const auto war = War();
    // Leaves the screen as it is and sets no timer; the next change of either watched type tries
    // again.
    if (!war) return;
    if (!ClubWar::IsMyClubInMatch()) return Leave();
    const auto first = EntryAt(ItemsOf(war->groupClubInfo), 0),
               second = EntryAt(ItemsOf(war->groupClubInfo), 1);
    // Each club is also passed as the other's rival, because its possible stars depend on the
    // other's members.
    own->Show(first, second);
    enemy->Show(second, first);
    clock->StartCountDown(ClubWar::StageEnd());
    const int32_t all = StaticDataCenter::GetConstVO()->clubWarChallengeNum;
    // With 3 attacks allowed and 1 fought, 2 are left; the maximum stops the number from going
    // below 0. Outside the fighting phase the label gives the reason instead.
    attacks->SetText(CurrentPhase() == Phase::Fighting
                         ? TextOf("ClubWar_AttacksLeft", std::max(all - war->battleNum, 0), all)
                         : TextOf(WhyNoBattle()));
    constexpr size_t kNamed = 2;  // of the members with the most kills
    std::string best;
    // The names come from the front of the list without sorting, so its order decides who is
    // named. The minimum covers short lists: one entry gives one line, none an empty text.
    for (size_t i = 0; i < std::min(ItemsOf(war->killHeroCount).size(), kNamed); ++i) {
      const auto& hero = war->killHeroCount->At(i);
      best += Join(i == 0 ? "" : "\n",
                   TextOf("ClubWarMainBattlePanel_KillHero", EscapeMarkup(hero->name), hero->killHeroCount));
    }
    kill_log->SetText(best);
    DrawCities();
    constexpr int64_t kNewsPause = kHour / 12;  // between two looks at what the others have done
    // Five minutes ahead. Redraw runs again on the answer and sets the next wait, which keeps the
    // news coming.
    AskAtEnd("ClubWarNews", Deadline::In(kNewsPause), Callback<>(&Scope(), [this] { Ask(); }));
  }

  void DrawCities() {
    std::vector<int64_t> pages;
    for (int32_t i = 0; i < kPages; ++i) pages.push_back(i);
    pager->Show(std::move(pages), page_);
    part::ShowCount(shown_page, page_ + 1, kPages);
    field->SetActive(ClubWar::GetMemberInfo(0, !shows_enemy_) != nullptr);  // no ruins before the answer
    for (int32_t i = 0; i < std::ssize(cities); ++i) {
      // Counts through the whole side, not the page: the third city of page_ 2 is 2 * 5 + 2 = 12.
      // The scene must hold kCitiesOfPage cities, or pages would overlap or leave gaps.
      const int32_t index = page_ * kCitiesOfPage + i;
      cities[i]->SetData(ClubWar::GetMemberInfo(index, !shows_enemy_), index);
    }
    side->SetText(TextOf(shows_enemy_ ? "ClubWar_EnemyCities" : "ClubWar_OwnCities"));
    // The button names the side that a press would bring, the opposite of the title above.
    switch_caption->SetText(TextOf(shows_enemy_ ? "ClubWar_ShowOwnCities" : "ClubWar_ShowEnemyCities"));
  }

  // For changes made by the player: the new cities are set first and then fade in over a quarter
  // of a second. Redraw calls DrawCities directly, so arriving news does not make the field blink.
  void Turn() {
    DrawCities();
    TweenAlpha& curtain = UITweener::Begin<TweenAlpha>(*field, 0.25f);
    curtain.from = 0;
    curtain.to = 1;
  }

  int32_t page_ = 0;
  bool shows_enemy_ = true;
  Field<WarSide> own{"ownSide"}, enemy{"enemySide"};
  Field<UICountDownTimer> clock{"clock"};
  Field<Pager> pager{"pager"};
  Field<std::vector<Ref<ClubWarBattleFieldMemberCtrl>>> cities{"cities"};
  Field<UILabel> attacks{"attacksLeft"}, kill_log{"killLog"}, shown_page{"shownPage"}, side{"shownSide"},
      switch_caption{"switchCaption"};
  Field<InnerDialog> kills{"killRanking"};
  Field<Node> field{"field"};
  Field<UISuperGrid> killers{"killers"};
  Field<ClubWarKillRankItemCtrl> killer{"killer"};
};

const ComponentClass<ClubWarBattleFieldMemberCtrl, &ClubWarBattleFieldMemberCtrl::OnTap> kCityClass;
const ComponentClass<WarSide> kWarSideClass;
const ComponentClass<ClubWarKillRankItemCtrl> kKillerClass;
// Page turns and city taps are not listed, since OnOpen connects them through callbacks.
const PanelClass<ClubWarBattleFieldPanel, &ClubWarBattleFieldPanel::OnSituationBtnClicked,
                 &ClubWarBattleFieldPanel::OnHeroKillLogClicked,
                 &ClubWarBattleFieldPanel::OnHeroSkillRankDlgClicked, &ClubWarBattleFieldPanel::OnSwitchSide>
    kFieldPanel(panels::ClubWarMainBattlePanel);
const PanelSample kFieldSample(panels::ClubWarMainBattlePanel, {.player = "member", .before = AskForWar});

}  // namespace
}  // namespace game::club_war
