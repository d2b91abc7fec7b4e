/*
 * Shows the cards of a shop and of the bag, lets the player choose one, and trades them with the
 * server. ChessCards keeps the choice for both panels. When the bag is full, the shop stays open
 * and opens the give-up panel, which calls back through ScreenSlot<CardShop>: either to confirm
 * the waiting choice again or to leave the shop. In both panels asking_ lets one question or
 * request run at a time. A third panel shows the hero of a card.
 */
#include "data/lists.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data_types/RuriChessGC_Elitenew_Info.h"
#include "data_types/RuriChessGC_Elitenew_refreshShop.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "features/ruri_chess/cards.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/RuriChessHeroAttributePanel.h"
#include "panels/RuriChess_HeroGiveUpCardPanel.h"
#include "panels/RuriChess_ShopPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "tables/rows/ruri_chess.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/stage/stand_figure.h"

namespace game::ruri_chess {
namespace {

using Requests = ElitenewCGMessage;

}  // namespace

// At most one of hero and charm is set, by the card's type. If the type is another one or the row
// is missing, both pictures are hidden and the texts are empty.
void RuriChessShopPanelItemCtrl::SetInfo() {
  const auto card = Data<Card>();
  const auto hero = card->paramType == kHero ? RowLoggedOnce<HeroTemplateVO>(card->paramId) : nullptr;
  const auto charm = card->paramType == kCharm ? RowLoggedOnce<CBNBuffTemplateVO>(card->paramId) : nullptr;
  heroShowObj->SetActive(hero != nullptr);
  buffShowObj->SetActive(charm != nullptr);
  if (hero) heroPortraitCtrl->SetPortrait(*hero);
  if (charm) buffIconImg->SetImage(charm->buffIcon);
  cardName->SetText(hero ? TextOf(hero->nameType) : charm ? TextOf(charm->buffName) : "");
  desLab->SetText(hero ? TextOf("chess_hero_card") : charm ? TextOf(charm->buffDes) : "");
  SetSelectedState(info->bSelectedState);
}

// Passes paramId on as a hero's id, which it is only on a hero card. The panel closes itself if
// there is no such hero.
void RuriChessShopPanelItemCtrl::OnClickShowHeroBtn() {
  Open(panels::RuriChessHeroAttributePanel, Data<Card>()->paramId);
}

void ChessCards::Show(const std::vector<Shared<Card>>& cards) {
  // The old choice belongs to the old cards. A refreshed shop comes through here too, so the
  // player has to choose again.
  chosen_ = nullptr;
  list->SetItemCallbackAction({this, &ChessCards::OnCard});
  list->SetInfoList(cards, sample, {.bResetPos = true});
}

// A tap on the chosen card takes the choice back. Tapping A, B and B again leaves chosen_ at A,
// then B, then null, and the last tap deselects the cell.
void ChessCards::OnCard(UISuperGridItemCtrl& cell) {
  const auto card = cell.Data<Card>();
  const bool takes_back = card == chosen_;
  chosen_ = takes_back ? nullptr : card;
  list->SelectItem(cell.info->mDataIndex, {.reposition = false, .beSelect = !takes_back});
}

namespace {

// A point of the board that offers cards, of which the player takes one.
class RuriChessShopPanel : public PanelOf<panels::RuriChess_ShopPanel>, public CardShop {
 public:
  void OnOpen(Shared<ElitenewInfoBean> point) override {
    StopRoutines();
    asking_ = nullptr;
    // Comes before the slot is filled, so a panel that was opened without a shop never offers
    // itself as one. SampleShop may also pass null.
    if (!point || point->type != kShop) return ClosePanel();
    // From here on the give-up panel can reach this shop by its CardShop interface, without
    // knowing the panel.
    Keep(ScreenSlot<CardShop>::Fill(*this));
    Listen(EmDataType::RuriChessGC_Elitenew_refreshShop, &RuriChessShopPanel::OnReceiveShopRefreshMsg);
    Watch(EmDataType::RuriChessGC_Elitenew_Info, &RuriChessShopPanel::ShowStamina);
    cards->Show(ItemsOf(point->elitenewKVBean));
  }
  void CloseClick() override { Run(AskToLeave()); }
  // Closes without a question, for the give-up panel, which has already sent the request to close
  // the shop.
  void Leave() override { ClosePanel(); }

  void OnClickRefreshBtn() {
    if (Chess::ElitenewData()->tili < 1) return Toast("chess_no_tea");
    Requests::CG_Elitenew_refreshShop(true);
  }
  // Also called by the give-up panel once a charm has gone. The chosen card is still kept, and the
  // bag is checked afresh, so with room in it the same call now leads to Take.
  void OnClickSureBtn() override {
    if (!cards->Chosen()) return Toast("chess_choose_card");
    Run(IsBagFull() ? MakeRoom() : Take());
  }

 private:
  // The routine is made before this check, so it relies on a routine doing nothing until
  // StartRoutine gets it. While another one runs, the new one is dropped.
  void Run(Routine routine) {
    if (!asking_ || asking_->Done()) asking_ = StartRoutine(std::move(routine));
  }
  static bool IsBagFull() {
    const auto rules = Chess::GetCBNTemplate();
    // With a limit of 4, four charms fill the bag and three don't. Without rules the bag never
    // counts as full.
    return rules && std::ssize(ItemsOf(Chess::ElitenewData()->fightRes)) >= rules->buffCardMaxBag;
  }

  Routine AskToLeave() {
    const auto asking = Ask(TextOf("chess_leave_shop"));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    const auto closing = Send(Requests::CG_Elitenew_closeShop);
    // The result isn't looked at: the panel closes even if the request fails.
    co_await closing;
    ClosePanel();
  }
  Routine MakeRoom() {
    const auto asking = Ask(TextOf("chess_bag_full"));
    const bool agreed = co_await asking;
    // The routine ends here and doesn't wait for the other panel. That leaves asking_ done, so
    // OnClickSureBtn can start Take when it is called from there.
    if (agreed) Open(panels::RuriChess_HeroGiveUpCardPanel);
  }
  Routine Take() {
    const List<Shared<Card>> taken{cards->Chosen()};
    const auto asking = Send<GC_Elitenew_shop_select_Msg>(Requests::CG_Elitenew_shop_select, taken);
    const auto done = co_await asking;
    // After a failure the panel stays open with its choice, so the player can try again.
    if (done) ClosePanel();
  }

  void OnReceiveShopRefreshMsg(const Shared<GC_Elitenew_refreshShop_Msg>& answer) {
    cards->Show(ItemsOf(answer->elitenewInfoBean->elitenewKVBean));
  }
  void ShowStamina() {  // which a refresh costs
    if (Chess::ElitenewData()) stamina->SetText(TextOf("chess_stamina", Chess::ElitenewData()->tili));
  }

  Field<ChessCards> cards{"cards"};
  Field<UILabel> stamina{"stamina"};
  Shared<RoutineRun> asking_;
};

// The cards in the bag, one of which has to go for a new one.
class RuriChessGiveUpCardPanel : public PanelOf<panels::RuriChess_HeroGiveUpCardPanel> {
 public:
  void OnOpen() override {
    StopRoutines();
    asking_ = nullptr;
    // The bag holds only ids. Each becomes a card of type kCharm, so that the same cells can show
    // it as in the shop.
    std::vector<Shared<Card>> held;
    if (Chess::ElitenewData()) {
      for (const int32_t id : ItemsOf(Chess::ElitenewData()->fightRes)) {
        held.push_back(MakeShared<Card>());
        held.back()->paramType = kCharm;
        held.back()->paramId = id;
      }
    }
    // With nothing to give up there is no choice to make. This also covers a missing run.
    if (held.empty()) return ClosePanel();
    cards->Show(held);
  }
  // Whoever keeps all cards takes no new one.
  void CloseClick() override { Run(KeepAll()); }
  void OnClickSureBtn() {
    if (!cards->Chosen()) return Toast("chess_choose_card");
    Run(GiveUp());
  }

 private:
  void Run(Routine routine) {
    if (!asking_ || asking_->Done()) asking_ = StartRoutine(std::move(routine));
  }
  Routine GiveUp() {
    // The charm is named by its id, not by its place in the bag.
    const List<int32_t> given{cards->Chosen()->paramId};
    const auto asking = Send<GC_Elitenew_giveUpCard_Msg>(Requests::CG_Elitenew_giveUpCard, given);
    const auto done = co_await asking;
    if (!done) co_return;
    ClosePanel();
    // Goes on with the purchase that was waiting for room. It comes after the request has
    // succeeded, as the shop would otherwise find the bag still full.
    ScreenSlot<CardShop>::Call(&CardShop::OnClickSureBtn);
  }
  // Closing this panel gives up the shop as well: the server is told first, then both panels
  // close, whatever the answer. Leave is used because CloseClick would ask the player again.
  Routine KeepAll() {
    const auto asking = Send(Requests::CG_Elitenew_closeShop);
    co_await asking;
    ClosePanel();
    ScreenSlot<CardShop>::Call(&CardShop::Leave);
  }

  Field<ChessCards> cards{"cards"};
  Shared<RoutineRun> asking_;
};

// What the hero of a card can do.
class RuriChessHeroAttributePanel : public PanelOf<panels::RuriChessHeroAttributePanel> {
 public:
  void OnOpen(int32_t hero) override {
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(hero, true);
    // The parts below need the hero's row, so an unknown id closes the panel.
    if (!row) return ClosePanel();
    title->SetText(TextOf(row->nameType));
    heroPortraitCtrl->SetPortrait(*row);
    StandHero(*guest, hero);
    skills->Show(hero, kSkillLevel);
  }

 private:
  static constexpr int32_t kSkillLevel = 1;

  Field<UILabel> title{"title"};
  Field<HeroPortraitCtrl> heroPortraitCtrl{"portrait"};
  Field<UIModel> guest{"guest"};  // the hero himself
  Field<HeroSkillCells> skills{"skillCells"};
};

void AskForBoard() { Requests::CG_Elitenew_Info(); }
// Takes the first shop of the board, open or not. It needs the run that AskForBoard requests.
Args SampleShop() {
  const auto shop = FirstWhere(ItemsOf(Chess::ElitenewData()->elitenewInfoBean),
                               [](const auto& point) { return point->type == kShop; });
  return {shop};
}

// A full bag: only then does a new card ask for an old one.
Args SampleBag() {
  // Replaces the charms in the data center itself, because the panel reads its bag from there and
  // takes no arguments.
  Chess::ElitenewData()->fightRes = MakeShared<List<int32_t>>(List<int32_t>{5, 1, 3, 8});
  return {};
}

const ComponentClass<RuriChessShopPanelItemCtrl, &RuriChessShopPanelItemCtrl::OnClickShowHeroBtn> kCardClass;
const ComponentClass<ChessCards> kCardsClass;
const PanelClass<RuriChessShopPanel, &RuriChessShopPanel::OnClickRefreshBtn,
                 &RuriChessShopPanel::OnClickSureBtn>
    kShopPanel(panels::RuriChess_ShopPanel);
const PanelClass<RuriChessGiveUpCardPanel, &RuriChessGiveUpCardPanel::OnClickSureBtn> kGiveUpPanel(
    panels::RuriChess_HeroGiveUpCardPanel);
const PanelClass<RuriChessHeroAttributePanel> kHeroPanel(panels::RuriChessHeroAttributePanel);
// Needs no board, as the hero's id is all that the panel is opened with.
const PanelSample kHeroSample(panels::RuriChessHeroAttributePanel, {.args = [] { return Args{10144}; }});
const PanelSample kShopSample(panels::RuriChess_ShopPanel,
                              {.player = "veteran", .before = AskForBoard, .args = SampleShop});
const PanelSample kGiveUpSample(panels::RuriChess_HeroGiveUpCardPanel,
                                {.player = "veteran", .before = AskForBoard, .args = SampleBag});

}  // namespace
}  // namespace game::ruri_chess
