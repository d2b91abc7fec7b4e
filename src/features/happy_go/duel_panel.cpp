/*
 * Plays a round of rock, paper, scissors on a panel that can't be closed until the result has been
 * shown or the request has failed. OnHand sends the player's hand, and StartShowMarraResult starts
 * the routine that reveals both hands from Duel::State(). Three flags tie these steps together:
 * one blocks further hands, one opens the way out, and one decides whether closing also brings the
 * award and fresh data.
 */
#include "data/happy_go/happy_go.h"
#include "data/role/role_data_center.h"
#include "engine/ui/markup.h"
#include "engine/ui/progress_bar.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationHappyGoPanel_mora.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/happy_go.h"
#include "tables/rows/heroes.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/player_name.h"

namespace game::happy_go {
namespace {

using Duel = OperationHappyGoMorraDataCenter;

// Rock, paper, scissors against the hero whom the player wants to please. The server decides who wins.
class UIOperationHappyGoMorra : public PanelOf<panels::OperationHappyGoPanel_mora>, public MorraScreen {
 public:
  void OnOpen() override {
    Keep(ScreenSlot<MorraScreen>::Fill(*this));
    // The flags start anew with each opening, so an earlier duel can't leave the hands blocked or
    // the panel free to close.
    asking_ = false;
    may_leave_ = played_ = false;
    const RoleInfoBean& player = RoleDataCenter::Info();
    // The name is escaped so that markup characters in it show as plain text.
    MUtils::SetPlayerName(player.nameColor, ownName, EscapeMarkup(player.name));
    if (const auto hero = HappyGoDataCenter::GetFavorHeroVO()) {
      portrait->SetPortrait(*hero);
      heroName->SetText(TextOf(hero->nameType));
    }
    // Without a template row the hint names a score of 0.
    const auto rules = HappyGoScoreTemplateVODataCenter::GetTemplateVO(1, true);
    hint->SetText(TextOf("HappyGO_Morra_WinCanGetFavorValue", rules ? rules->score : 0));
    hands->SetActive(true);
    result->SetActive(false);
    leave->SetActive(false);
    SetLuckyValue();
  }
  // The duel is played first, unless the server doesn't let it be.
  void CloseClick() override {
    if (!may_leave_) return;
    ClosePanel();
    if (!played_) return;  // the board would bring the duel back at once
    // Reached only when a result was shown. Leaving after a failed request skips both the award
    // and the new data.
    Duel::CheckShowAward();
    HappyGoDataCenter::RequestDataFromServer();
  }

  void OnHand(int32_t hand) {
    // Success doesn't clear the flag, so one accepted hand is all that an opening allows.
    if (asking_) return;
    asking_ = true;
    Duel::Play(Duel::MorraType{hand}, {&Scope(), [this](const RequestEnd& end) {
                                         // Nothing is done here on success, since ShowResult opens
                                         // the way out. Any other end lets the player either
                                         // choose a hand again or leave.
                                         if (end == RequestEnd::Done) return;
                                         asking_ = false;
                                         AllowLeaving();
                                       }});
  }
  void StartShowMarraResult() override { StartRoutine(ShowResult()); }

 private:
  void SetLuckyValue() {
    const auto most = static_cast<int64_t>(HappyGoDataCenter::GetMaxFavorValue());
    const int32_t favour = HappyGoDataCenter::GetMyFavorValue();
    part::ShowCount(favourText, favour, most);
    favourBar->SetValue(Ratio(favour, static_cast<double>(most)), false);
  }
  void AllowLeaving() {
    may_leave_ = true;
    leave->SetActive(true);
  }
  void ShowHands(Duel::MorraType own, Duel::MorraType other) {
    left->SetSprite(Duel::GetMorraImageName(own));
    right->SetSprite(Duel::GetMorraImageName(other));
  }
  // Shows two rocks for a second before the real hands. The state is read after the wait, so the
  // hands and the outcome come from the same moment.
  Routine ShowResult() {
    hands->SetActive(false);
    result->SetActive(true);
    outcome->SetText(TextOf("HappyGo_Ready"));
    ShowHands(Duel::MorraType::ROCK, Duel::MorraType::ROCK);
    co_await Seconds(1);
    const auto own = Duel::State().leftMorra, other = Duel::State().rightMorra;
    ShowHands(own, other);
    // A draw is sorted out first. Then the hand that belongs to kWon is compared with the other
    // side's: a match is a win, and what remains is a loss.
    outcome->SetText(TextOf(own == other                                ? "HappyGo_Drawn"
                            : Duel::GetMorraTypeByResult(kWon) == other ? "HappyGo_Won"
                                                                        : "HappyGo_Lost"));
    // Reads the favour again, so that a change since the opening shows up.
    SetLuckyValue();
    // Must be set by the time leaving is allowed, because CloseClick reads both flags.
    played_ = true;
    AllowLeaving();
  }

  static constexpr int32_t kWon = 1;

  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> hint{"hint"};
  // The key in the piece is the string, which here and for favourBar differs from the member's
  // name.
  Field<UILabel> favourText{"caption"};
  Field<UIProgressBar> favourBar{"favour"};
  Field<Node> hands{"hands"};
  Field<Node> result{"result"};
  Field<UISprite> left{"left"};
  Field<UISprite> right{"right"};
  Field<UILabel> outcome{"outcome"};
  Field<UILabel> ownName{"ownName"};
  Field<UILabel> heroName{"heroName"};
  Field<Node> leave{"leave"};
  bool asking_ = false, may_leave_ = false, played_ = false;
};
const PanelClass<UIOperationHappyGoMorra, &UIOperationHappyGoMorra::OnHand> kDuelPanel(
    panels::OperationHappyGoPanel_mora);
// The data is asked for beforehand because OnOpen reads the favoured hero and the favour value
// from HappyGoDataCenter.
const PanelSample kDuelSample(panels::OperationHappyGoPanel_mora,
                              {.player = "reveller",
                               .before = [] { HappyGoDataCenter::RequestDataFromServer(); }});

}  // namespace
}  // namespace game::happy_go
