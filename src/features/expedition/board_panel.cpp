/*
 * Runs the board of an expedition layer, from dealing and turning its cards to the fights that
 * some of them hide. EliteCopyManager holds the layer; answers from the server update it, and the
 * panel redraws from it. A tap goes from OnClickCard to Turn, which can end in ShowBossInfo; from
 * there the line-up opens, and saving it calls SendInto. Longer sequences are routines, and
 * `turning_` holds the one during which cards take no taps.
 */
#include <algorithm>

#include "core/numbers.h"
#include "data/activities/unlocked_gifts.h"
#include "data/expedition/elite_copy_manager.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/items/after_rewards.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/ELISITCOPY_INFODATA.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/tapped_spot.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/battle.h"
#include "enums/functions.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/expedition/card.h"
#include "features/expedition/dialogue_box.h"
#include "features/expedition/layer_rules.h"
#include "features/formation/public/formation.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/open.h"
#include "framework/panels/open_in.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EliteCopyPanel.h"
#include "panels/EliteCopyPanel_help.h"
#include "panels/EliteCopyPanel_tips.h"
#include "protocol/send.h"
#include "protocol/system.h"
#include "protocol/war.h"
#include "shell/ask.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/expedition.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/reward_list.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"

namespace game::expedition {
namespace {

using Layer = EliteCopyManager;
using Kind = EnumEliteCopyCardType;
using Card = Shared<CheckpointBoxBean>;

constexpr int32_t kAgainstMonsters = 1;  // a card's fightType
constexpr int32_t kNoCard = 0;           // cards are numbered from 1

// A board of cards: each costs provisions to turn, and the lord of the layer hides below one of them.
class EliteCopyPanel : public PanelOf<panels::EliteCopyPanel> {
 public:
  void OnOpen() override {
    constexpr int32_t kExpeditionPanel = 5;  // its number for the server, which wants to know
    StopRoutines();
    // Cleared together with the routines, so that IsTurning starts out false and a run from an
    // earlier opening cannot block taps.
    turning_ = nullptr;
    Keep(ScreenSlot<guide::EliteDialogueBox>::Fill(*dialogue));
    Listen(EmDataType::ELISITCOPY_INFODATA, &EliteCopyPanel::OnLayer);
    // Also a sign for OnLayer: while the root is hidden no board lies there, so the first answer
    // deals the cards.
    contentRoot->SetActive(false);
    fightInfo->node().SetActive(false);
    treasures->node().SetActive(false);
    dialogue->HideDialogue();
    rankBtn->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::Ranking));
    SystemCGMessage::CG_OpenPanle(kExpeditionPanel);
    AskWith(&EliteCopyPanel::Ask);
  }

  void OnClose() override { ShowFound(); }  // below cards that were still turning

  void OnClickOpenBox() {
    // Held() dereferences the store's data, so a handler that can run before the first answer has
    // to check for it.
    if (!Layer::State().EliteCopyInfoData) return;
    // With a whole key the button opens the box; with none it opens or closes the list of chests.
    if (KeysOf(Held().keyFragmentNum).whole > 0) {
      StartRoutine(OpenKeyBox());
    } else {
      treasures->Show(!treasures->IsOpen());
    }
  }
  void RequestNextCopy() {
    if (!Layer::State().EliteCopyInfoData) return;
    if (!IsLordBeaten()) return Toast("Expedition_BossFirst");
    StartRoutine(GoDeeper());
  }
  void OnClickBossInfoBg() { fightInfo->Show(false); }
  void OnClickBossInfoSure() {
    fightInfo->node().SetActive(false);  // at once, as the line-up takes its place
    // ShowBossInfo sets `fought_` before it shows this dialog, hence no check for null.
    const bool against_monsters = fought_->fightType == kAgainstMonsters;
    formation::Open({.tag = std::string(against_monsters ? CommonFormation::EliteCopyFormationTarget
                                                         : CommonFormation::PVPFormaionTag_EliteCopy),
                     .onSaved = {this, &EliteCopyPanel::SendInto},
                     .prepare = [] { PrepareFight(FightOf({})); },
                     .wave = against_monsters ? fought_->monsterId : 0,
                     .opponent = against_monsters ? nullptr : fought_->mainMineralMaster});
  }

 private:
  // Only valid once a layer has arrived.
  static const GC_Elisitcopy_Info_Msg& Held() { return *Layer::State().EliteCopyInfoData; }
  static bool IsLordBeaten() {
    // False as well for a layer without a lord or with one still face down.
    const auto lord = Layer::GetBoxBeanByType(Kind::Boss);
    return lord && lord->isOpen != 0 && IsBeaten(*lord);
  }

  void Ask() { ElisitcopyCGMessage::CG_Elisitcopy_Info(true); }
  bool IsTurning() const { return turning_ && !turning_->Done(); }

  // Whatever was not fought for stays behind.
  Routine GoDeeper() {
    const auto waits = [](const Card& card) { return IsFight(*card) && !IsBeaten(*card); };
    // Two such cards make the question name 2. With none the request goes out unasked, and a
    // refusal sends nothing.
    const auto guards = std::ranges::count_if(ItemsOf(Held().checkpointBoxBean), waits);
    if (guards > 0) {
      const auto asking = game::Ask(TextOf("Expedition_LeaveGuards", guards));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    ElisitcopyCGMessage::CG_Elisitcopy_nextIn(true);
    DropWaitingGift();
  }

  // The cards are dealt when the board opens and for each new layer.
  void OnLayer(const Shared<GC_Elisitcopy_Info_Msg>& layer) {
    // Taken before SetInfoDataInfo replaces it, as the comparison needs the old layer.
    const auto before = Layer::State().EliteCopyInfoData;
    const bool lies_there = before && contentRoot->IsActive();
    // From layer 4 to layer 5 the cards are collected and dealt again; another answer for layer 4
    // just redraws them in place.
    const bool is_deeper = lies_there && before->checkpointId < layer->checkpointId;
    // Such an answer is dropped whole, before it reaches the store. The running turn writes its
    // own results there.
    if (lies_there && IsTurning() && !is_deeper) return;  // whose answer is newer
    Layer::SetInfoDataInfo(layer);
    if (lies_there && !is_deeper) {
      ShowBoard();
      return ShowStanding();
    }
    // A turn or wait from the old layer must not go on over the new one.
    StopRoutines();
    // Dealing counts as turning, so cards take no taps until it is done.
    turning_ = StartRoutine(ShowLayer(is_deeper));
  }

  Routine ShowLayer(bool is_deeper) {
    constexpr float kGap = 0.02f;
    constexpr double kCollected = 0.62;
    float delay = 0;
    if (is_deeper) {
      // The delay grows before each use: the cards leave after 0.02, 0.04, 0.06 seconds and so on.
      for (const auto& card : cards_) card->Collect(contentRoot->WorldPosition(), delay += kGap);
      co_await RealSeconds(kCollected);
    }
    contentRoot->SetActive(true);
    // The store has held the new layer since OnLayer, but the old cards keep their faces until
    // they have been collected.
    ShowBoard();
    ShowStanding();
    if (Layer::GetEliteCopyTipState(Layer::FirstOpenTipShow) == 0) {
      // Set before the page opens, so it is shown once even if the player leaves in the middle.
      Layer::SetEliteCopyTipState(Layer::FirstOpenTipShow, 1);
      Routine reading = Read(OpenIn(uimgr(), panels::EliteCopyPanel_help));
      co_await std::move(reading);
    }
    BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::EnterEliteCopyLevel, Held().checkpointId);
    co_await EndOfFrame();  // the board has its places
    delay = 0;
    for (const auto& card : cards_) card->Deal(contentRoot->WorldPosition(), delay += kGap);
    // `delay` is now the start of the last card; one more gap follows it.
    co_await RealSeconds(delay + kGap);
    // Once the lord is beaten, cards still face down turn without a tap. This covers a board that
    // opens with the lord already beaten.
    if (!IsLordBeaten()) co_return;
    if (const List<int32_t> hidden = FaceDown(*Held().checkpointBoxBean); !hidden.empty()) {
      Routine revealing = Turn(hidden);
      co_await std::move(revealing);
    }
  }

  void ShowBoard() {
    const auto& cards = ItemsOf(Held().checkpointBoxBean);
    int32_t places = 0;
    for (const Card& card : cards) places = std::max(places, card->boxId);
    // Limits what a stray number can do: 12 cards of which one has boxId 40 give 12 places, not
    // 40.
    places = std::min(places, static_cast<int32_t>(std::ssize(cards)));  // the layer has no more
    for (int32_t place = 1; place <= places; ++place) {
      // Card numbers start at 1 and the copies at 0, so place n is copy n - 1. TurnOver relies on
      // the same rule.
      EliteCopyCardsCtrl& shown = cards_.At(static_cast<size_t>(place) - 1, cardSample);
      shown.node().SetActive(true);
      shown.onTap = {this, &EliteCopyPanel::OnClickCard};
      shown.SetInfo(Layer::GetCheckPointBoxBean(place));
    }
    // Copies left from a larger layer.
    cards_.HideFrom(static_cast<size_t>(places));
  }

  void ShowStanding() {
    const auto& layer = Held();
    const Keys keys = KeysOf(layer.keyFragmentNum);
    layerLabel->SetText(TextOf("ArenaLineUp_UnlockLevel", layer.checkpointId));
    tiliLabel->SetText(Join(layer.tili));
    keysLabel->SetText(Join(keys.whole));
    part::ShowCount(keyPieces, keys.loose, keys.needed);
    // Chest and key box exclude each other by the test that OnClickOpenBox uses, so the picture
    // matches what a tap does.
    chestBtn->SetActive(keys.whole == 0);
    keyBox->SetActive(keys.whole > 0);
    const auto& cards = ItemsOf(layer.checkpointBoxBean);
    // Turned cards are all minus those face down: 12 cards with 5 face down read 7 of 12.
    progress->SetText(
        TextOf("Expedition_Turned", std::ssize(cards) - std::ssize(FaceDown(cards)), cards.size()));
    nextBtn->SetIsEnabled(IsLordBeaten());

    std::vector<RewardLine> chests;
    // This layer and the next two: layer 4 lists 4, 5 and 6. One without a row in the table is
    // left out.
    for (int32_t id = layer.checkpointId; id < layer.checkpointId + 3; ++id) {
      if (const auto row = ChallengeTreasureTemplateVODataCenter::GetTemplateVO(Layer::RowOfLayer(id), false))
        chests.push_back({.title = TextOf("ArenaLineUp_UnlockLevel", id),
                          .rewards = Rewards::Parse(row->starGift1, '|', ',')});
    }
    treasureList->Show(std::move(chests));
    chestAbout->SetText(TextOf("Expedition_ChestAbout", keys.needed));
  }

  void OnClickCard(EliteCopyCardsCtrl& place) {
    if (TappedSpot::IsTooSoonToSpend() || IsTurning()) return;  // in this order, or taps during a turn count
    SoundClick(place.node(), kTapSound);
    // A face-up card costs nothing. It tells of its omen, says that its guard is beaten, or opens
    // the fight again that the player put off.
    if (place.IsFaceUp()) {
      const Card card = place.Card();
      if (!IsFight(*card)) return place.TellOfOmen();
      return IsBeaten(*card) ? Toast("EliteCopy_MonsterIsKilled") : ShowBossInfo(card);
    }
    // They turn by themselves, unless the request was lost.
    if (IsLordBeaten()) {
      turning_ = StartRoutine(Turn(FaceDown(*Held().checkpointBoxBean)));
      return;
    }
    // Checked before the request; the count itself changes just when the answer brings a new one.
    if (Held().tili < 1) return MUtils::ShowNoticeWithoutCancel(TextOf("tili_is_not_enough"));
    if (!place.Card()) return;
    // Lifted while the request is out. Turn puts it down again if no answer comes.
    place.Lift(true);
    turning_ = StartRoutine(Turn({place.Card()->boxId}));
  }

  // Whatever the outcome, the player can go on.
  Routine Turn(List<int32_t> ids) {
    const auto asking = Send<GC_Elisitcopy_open_Msg>(ElisitcopyCGMessage::CG_Elisitcopy_open, ids);
    const auto opened = co_await asking;
    if (!opened) {
      for (const auto& card : cards_) card->Lift(false);
      co_return;
    }
    // Both are read before the cards turn: TurnOver updates the cards in the store, and SetStamina
    // below replaces the count that the comparison needs.
    const bool by_itself = IsLordBeaten();
    const int32_t before = Held().tili;
    // Kept in the panel rather than in this routine, so that OnClose can still show the finds if
    // the panel closes during the turn.
    found_ = FoundIn(*opened.answer);
    Routine turning = TurnOver(opened->checkpointBoxBean, by_itself ? kNoCard : ids.front());
    co_await std::move(turning);
    // Counters and event follow the cards, so the numbers on the board change once the faces are
    // up.
    Layer::SetEliteSpecialEvent(opened->specialId, opened->boxId);
    Layer::SetStamina(opened->tili);
    Layer::SetkeyFragment(opened->keyFragmentNum);
    ShowBoard();
    ShowStanding();
    const auto show_found = [&] {
      ShowFound();
      // From 7 provisions, an answer of 9 plays the gain and one of 6 the loss; 7 plays neither.
      // The effect runs as its own routine, so cards can be tapped while it waits.
      if (opened->tili != before) StartRoutine(MarkProvisions(opened->tili > before));
    };
    // Cards that turned by themselves bring their finds but open no tip and no fight.
    if (by_itself || ItemsOf(opened->checkpointBoxBean).empty()) co_return show_found();

    const Card last = opened->checkpointBoxBean->back();
    // One tip for each kind of card, the first time it turns up. It is read to the end before
    // finds and fight appear.
    if (const std::string_view tag = TipOf(Kind{last->status}); Layer::GetEliteCopyTipState(tag) == 0) {
      Layer::SetEliteCopyTipState(tag, 1);
      Routine reading = Read(OpenIn(uimgr(), panels::EliteCopyPanel_tips, last->status));
      co_await std::move(reading);
    }
    show_found();
    if (!IsFight(*last)) co_return;
    ShowBossInfo(last);
    if (last->fightType != kAgainstMonsters)
      BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstGetEliteCopyPvp, 0);
  }

  // The exchange empties `found_`, so the finds are handed over once, whether Turn or OnClose
  // comes first.
  void ShowFound() { CommonRewardPanel::Show(std::exchange(found_, {}).Merged().ToRewardData()); }

  // What the card has brought or cost, once its finds or its guard cover the counter no longer.
  Routine MarkProvisions(bool more) {
    Routine seen = RewardsSeen();
    co_await std::move(seen);
    while (fightInfo->node().IsActive()) co_await NextFrame();
    (more ? gainEffect : lossEffect)->Play();
  }

  // One after the other: the tapped one at its leisure; all of them quickly if none was tapped.
  Routine TurnOver(Shared<List<Card>> cards, int32_t tapped) {
    constexpr double kGap = 0.08, kTurn = 0.35;
    const bool quickly = tapped == kNoCard;
    for (const Card& card : ItemsOf(cards)) {
      // Before the range check, so the store learns of a card even if the board has no place for
      // it.
      Layer::UpdateInfo(card);
      if (card->boxId < 1 || card->boxId > std::ssize(cards_)) continue;
      EliteCopyCardsCtrl& place = cards_.At(static_cast<size_t>(card->boxId) - 1, cardSample);
      if (card->boxId == tapped) {
        Routine revealing = place.Reveal(card, contentRoot->WorldPosition());
        co_await std::move(revealing);
      } else {
        // Started but not awaited, so quick turns overlap. Ten cards start 0.08 seconds apart, and
        // the wait after the loop ends at 0.8 + 0.35 = 1.15 seconds.
        place.StartRoutine(place.TurnOver(card));
        co_await RealSeconds(quickly ? kGap : kTurn);
      }
    }
    if (quickly) co_await RealSeconds(kTurn);
  }
  static Rewards FoundIn(const GC_Elisitcopy_open_Msg& opened) {
    Rewards found;
    for (const Card& card : ItemsOf(opened.checkpointBoxBean)) {
      const Rewards rewards(card->RewardData);
      found.insert(found.end(), rewards.begin(), rewards.end());
    }
    // Whole keys alone join the finds. Loose fragments show up just in the counter.
    if (const int32_t keys = KeysOf(opened.count).whole; keys > 0)
      found.push_back({EItemType::NormalItem, kKey, int64_t{keys}});
    return found;
  }

  // Until the player has closed it.
  Routine Read(KXTask<Ref<UIPanelCtrlBase>> opening) {
    const Ref<UIPanelCtrlBase> page = co_await opening;
    while (page && uimgr().IsPanelOpen(page->PanelID())) co_await NextFrame();
  }

  Routine OpenKeyBox() {
    const auto asking = Send<GC_Elisitcopy_openBox_Msg>(ElisitcopyCGMessage::CG_Elisitcopy_openBox);
    const auto opened = co_await asking;
    // Without an answer the key count stays as it was and the player can try again.
    if (!opened) co_return;
    Layer::SetkeyFragment(opened->keyFragmentNum);
    ShowStanding();
  }

  void ShowBossInfo(const Card& card) {
    // Remembered for the two steps that follow, OnClickBossInfoSure and SendInto.
    fought_ = card;
    const auto kind = ChallengeCarInfoTemplateVODataCenter::GetTemplateVO(card->status, true);
    // A kind without a row in the table leaves the title empty.
    fightTitle->SetText(kind ? TextOf(kind->NameId) : "");
    fightIcon->SetSprite(Layer::GetCardIconName(Kind{card->status}));
    const bool against_monsters = card->fightType == kAgainstMonsters;
    fightKind->SetText(TextOf(against_monsters ? "Expedition_Pve" : "Expedition_Pvp"));
    const Spoils spoils = SpoilsOf(*card, Held().checkpointId);
    winTili->SetText(Join("+", spoils.provisions));
    winTili->node().SetActive(spoils.provisions > 0);
    awardTable->ShowAwards(spoils.drops.ToRewardData());
    nothingMore->SetActive(IsLordBeaten());
    fightInfo->Show(true);
  }

  static Fight FightOf(std::vector<Shared<ArenaEmbattleInfo>> team) {
    return {.type = BattleType::ELITE_BATTLE, .back = {panels::EliteCopyPanel}, .team = std::move(team)};
  }

  // Called once the line-up is saved. Against a player the request carries what BeginFight
  // returns, and that is all; against monsters the battle is prepared and started here.
  void SendInto() {
    if (fought_->fightType != kAgainstMonsters)
      return ElisitcopyCGMessage::CG_ElisitcopyPvp_Fight(fought_->boxId, true, BeginFight(FightOf({})));
    // Layer, card and kind are stored before the battle starts, as StartFight itself is given no
    // more than the monsters' id.
    Layer::SetBattleData(Held().checkpointId, fought_->boxId, Kind{fought_->status});
    PrepareFight(FightOf(MUtils::MakeXYInfoToArenaEmbattleInfo(Layer::GetEliteCopyFormationHeroData())));
    GameStateManager::Instance().StartFight(SceneStart::EliteCopyBattle, BattleType::ELITE_BATTLE,
                                            fought_->monsterId);
    HeroQueries::SetHeroHelpList(nullptr);
  }

  Field<Node> contentRoot{"contentRoot"}, rankBtn{"rankBtn"}, chestBtn{"chestBtn"}, keyBox{"keyBox"};
  Field<UILabel> layerLabel{"layerLabel"}, tiliLabel{"tiliLabel"}, keysLabel{"keysLabel"};
  Field<UILabel> keyPieces{"keyPieces"}, progress{"progress"}, chestAbout{"chestAbout"};
  Field<UIButton3> nextBtn{"nextBtn"};
  Field<EliteCopyCardsCtrl> cardSample{"cardSample"};
  Field<InnerDialog> treasures{"treasures"};
  Field<RewardList> treasureList{"treasureList"};
  Field<UIParticleEffect> gainEffect{"gainEffect"}, lossEffect{"lossEffect"};
  Field<EliteCopyGuideDialogue> dialogue{"dialogue"};
  // Before a fight.
  Field<InnerDialog> fightInfo{"fightInfo"};
  Field<Node> nothingMore{"nothingMore"};
  Field<UISprite> fightIcon{"fightIcon"};
  Field<UILabel> fightTitle{"fightTitle"}, fightKind{"fightKind"}, winTili{"winTili"};
  Field<AwardGridCtrl> awardTable{"awardTable"};

  Copies<EliteCopyCardsCtrl> cards_;
  Shared<RoutineRun> turning_;  // the board takes no taps until it is done
  // Null until ShowBossInfo has run for the first time.
  Card fought_;
  Rewards found_;  // below cards that still turn
};

const PanelClass<EliteCopyPanel, &EliteCopyPanel::OnClickOpenBox, &EliteCopyPanel::RequestNextCopy,
                 &EliteCopyPanel::OnClickBossInfoBg, &EliteCopyPanel::OnClickBossInfoSure>
    kBoardPanel(panels::EliteCopyPanel);
// The sample marks the first help page as seen; otherwise ShowLayer would wait for it to be closed
// and deal no cards.
const PanelSample kBoardSample(panels::EliteCopyPanel,
                               {.player = "veteran",
                                .before = [] { Layer::SetEliteCopyTipState(Layer::FirstOpenTipShow, 1); }});

}  // namespace
}  // namespace game::expedition
