/*
 * Runs three popups of the ranked arena: a rise in rank, the outcome of five challenges at once,
 * and the greeting or invitation of a higher arena. The rise has the longest path. On opening it
 * takes the pending record out of ArenaDataCenter, holds it while the swap, the stamp and the gem
 * text follow one another through callbacks, and on closing hands it back and lets ArenaScreen
 * show it. The other two draw themselves entirely in OnOpen, from their argument and the arena
 * tables. The samples at the end fill the same shared state with made-up data.
 */
#include "data/arena/arena_data_center.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "engine/ui/typewriter.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/arena/higher_arena.h"
#include "features/arena/public/rank_swap.h"
#include "framework/anim/anim_center.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ArenaChallenge5TimesResultpanel.h"
#include "panels/ArenaGoInHigherArenaPanel.h"
#include "panels/ArenaRankUpPanel.h"
#include "panels/CommonRewardPanel.h"
#include "protocol/ornament.h"
#include "shell/audio_manager.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/arena.h"
#include "tables/rows/battle.h"
#include "tables/rows/shop.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/award_grid.h"

namespace game::arena {
namespace {

using Arena = ArenaDataCenter;

// A toast, if the new rank has unlocked an offer.
void TellOfUnlockedOffer(const GC_Arena_History_Msg& msg) {
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::Arena)) return;
  const auto unlocked = [&](const Shared<ShopData>& offer) {
    // `behind` is how far the new rank lies inside the offer's limit, and it has to be smaller
    // than the rise itself, or the offer was open before. After a rise of 25 places to rank 95, a
    // limit of 100 gives 5 and counts, a limit of 120 gives 25 and was open already, and a limit
    // of 90 gives -5 and is still shut. Widening to 64 bits keeps the subtraction from
    // overflowing.
    const int64_t behind = int64_t{offer->tmpl->ranking} - msg.rank;
    return behind >= 0 && behind < msg.upRank && offer->GetCanBuyNum() != 0;
  };
  // An arena's shop has the number of its level.
  if (std::ranges::any_of(ShopDataCenter::ShopList(ArenaDataCenter::State().arenaLv), unlocked)) {
    Toast("RewardShopCanBuy_tip");
  }
}

// The player and the rival who has made way, and what a new best place brings.
class ArenaRankUpPanel : public PanelOf<panels::ArenaRankUpPanel> {
 public:
  void OnOpen(int32_t gained) override {
    // Set before Show, so that the callback is in place however soon the swap ends.
    places_->onArrived = {this, &ArenaRankUpPanel::StampRecord};
    places_->Show(Arena::GetMyRank(), gained);
    // May be null. Then the stamp, the gem text and everything in OnClose after the exchange fall
    // away, and just the rise is told.
    record_ = Arena::TakeRecord();
    message_->SetText(TextOf("ArenabreakRecordRankUp", gained));
    // Puts the whole line up at once. The typing is kept for TellOfGems, which starts it afresh.
    Typing().Finish();
    if (record_) TellOfUnlockedOffer(*record_);
    AudioMgr::PlaySound(AudioMgr::AUDIOID_ARENA_RUNKUP);
    // The mark waits for StampRecord, which runs when places_ reports the arrival.
    best_->SetActive(false);
  }
  void OnClose() override {
    // Emptying record_ first means that a stamp or gem callback arriving after the close finds
    // nothing to tell, and that a second close does nothing.
    const auto record = std::exchange(record_, nullptr);
    if (!record) return;
    Arena::KeepToldRecord(record);
    constexpr auto kTell = [] { ScreenSlot<ArenaScreen>::Call(&ArenaScreen::ShowRecord); };
    // Without gems the screen is told at once. With gems the reward panel comes first and the
    // screen waits until it closes, so the two don't cover each other.
    if (record->diamond < 1) return kTell();
    CommonRewardPanel::Show(Rewards{{EItemType::Diamond, 0, record->diamond}}.ToRewardData());
    WhenPanelCloses(panels::CommonRewardPanel, kTell);
  }

 private:
  void StampRecord() {
    if (!record_) return;
    best_->SetActive(true);
    // The mark drops in from ten times its width and height to its normal size.
    UIAnimCenter::StartAnim(0, best_, Vec3(10, 10, 1), Vec3(1, 1, 1), CurveMethod::Scale_EastIn, 0.3f);
    AudioMgr::PlaySound(AudioMgr::AUDIOID_ARENA_RUNK_BREAK);
    // The gem text hangs on the effect's callback, which makes it the last link of the chain from
    // swap to stamp to text.
    best_effect_->Play(0.6f, {this, &ArenaRankUpPanel::TellOfGems}, 0.2f);
  }
  void TellOfGems() {
    // Checked again because the panel may have closed in the meantime, and because a record can
    // come without gems.
    if (!record_ || record_->diamond < 1) return;
    message_->SetText(TextOf("ArenabreakRecordAwardTips", record_->rank, record_->diamond));
    Typing().ResetToBeginning();
  }

  TypewriterEffect& Typing() { return *message_->node().GetComponent<TypewriterEffect>(); }

  Shared<GC_Arena_History_Msg> record_;
  Field<RankSwap> places_{"places"};
  Field<UILabel> message_{"message"};
  Field<UIParticleEffect> best_effect_{"bestEffect"};
  Field<Node> best_{"best"};
};

// What five challenges at once have brought.
class ArenaChallenge5TimesResultpanel : public PanelOf<panels::ArenaChallenge5TimesResultpanel> {
 public:
  void OnOpen(Shared<GC_Grab_Result_Msg> result) override {
    constexpr int32_t kAll = 5;
    const int32_t won = result->result / 100, lost = result->result % 100;  // "302" is 3 won and 2 lost
    // The second text also names the number of fights, for a run that ended early: 201 is 2 won
    // and 1 lost, so 3 in all, which is below kAll.
    message_->SetText(won + lost >= kAll ? TextOf("Arena_Challenge5TimesResult1", won, lost)
                                         : TextOf("Arena_Challenge5TimesResult2", won + lost, won, lost));
    Rewards gained, cards;
    for (const auto& fight : ItemsOf(result->rewardsList)) {
      const Rewards rewards(fight->rewardDataList);
      gained.insert(gained.end(), rewards.begin(), rewards.end());
      // A cardId of 0 means that the fight brought no card. A card without a row in the table is
      // left out as well.
      const auto card =
          fight->cardId != 0 ? CardTemplateVODataCenter::GetTemplateVO(fight->cardId, true) : nullptr;
      if (card) cards.push_back({card->itmeType, card->itmeID, card->itmeNum});
    }
    // Rewards are merged over all the fights before they are shown, while cards keep one entry for
    // each fight that brought one.
    gained_->ShowAwards(gained.Merged().ToRewardData());
    gained_part_->SetActive(!gained.empty());
    cards_part_->SetActive(!cards.empty());
    cards_->ShowAwards(cards.ToRewardData());
  }

 private:
  Field<UILabel> message_{"message"};
  Field<AwardGridCtrl> gained_{"gained"}, cards_{"cards"};
  Field<Node> gained_part_{"gainedPart"}, cards_part_{"cardsPart"};
};

// Greets the player in a higher arena, or asks whether to go there.
class ArenaGoInHigherArenaPanel : public PanelOf<panels::ArenaGoInHigherArenaPanel> {
 public:
  void OnOpen(int32_t occasion) override {
    // Any occasion other than kFirstVisit is treated as an invitation.
    greets_ = occasion == kFirstVisit;
    // The greeting names the arena at offset 0, the invitation the one at offset 1. If there is no
    // such level, the name stays empty and no sample rewards are listed.
    const auto level = LevelAbove(greets_ ? 0 : 1);
    const std::string name = level ? TextOf(level->arenaNameId) : "";
    message_->SetText(greets_ ? TextOf("Arena_GoInHigherLvArena", name, Arena::GetMyRank())
                              : TextOf("ArenaGoInHigherArenaPanel_Tip2", name));
    Rewards sample;
    if (level && !greets_) {
      for (const auto& [kind, id] : {std::pair(level->showItemType1, level->showItemId1),
                                     std::pair(level->showItemType2, level->showItemId2),
                                     std::pair(level->showItemType3, level->showItemId3)}) {
        // A kind of 0 or less marks an unused slot in the row. The amount stays 0, since the row
        // gives just a kind and an id for these samples.
        if (kind > 0) sample.push_back({kind, id, 0});
      }
    }
    awards_->ShowAwards(sample.ToRewardData());
    // An invitation offers two answers and the sample rewards, a greeting a single button, so
    // exactly one of the two sets is visible.
    for (Node* part : {enter_.Get(), stay_.Get(), &awards_->node()}) part->SetActive(!greets_);
    fine_->SetActive(greets_);
  }
  void OnClose() override {
    // Sent on closing and not from a button, so it goes out whichever way the greeting is
    // dismissed.
    if (greets_) ArenaCGMessage::CG_Arena_Enter_New(true);
  }

  void OnEnterBtnClicked() {
    ArenaCGMessage::CG_Arena_Apply(true);
    ClosePanel();
  }
  void OnExistBtnClicked() {
    // A refusal that the state already holds isn't sent again. During a greeting this handler just
    // closes the panel, and OnClose does the sending.
    if (!greets_ && Arena::State().applyStatus != kStays) ArenaCGMessage::CG_Arena_Not_Apply(true);
    ClosePanel();
  }

 private:
  bool greets_ = false;
  Field<UILabel> message_{"message"};
  Field<AwardGridCtrl> awards_{"awards"};
  Field<Node> enter_{"enter"}, stay_{"stay"}, fine_{"fine"};
};

Args SampleResult() {
  const auto result = MakeShared<GC_Grab_Result_Msg>();
  // Takes the branch for a full run: 302 / 100 is 3 won, 302 % 100 is 2 lost, and together they
  // reach 5.
  result->result = 302;
  const auto fight = MakeShared<RewardsList>();
  fight->rewardDataList = Rewards{{EItemType::Silver, 0, 5000}, {EItemType::Honor, 0, 120}}.ToRewardData();
  fight->cardId = 1401;
  result->rewardsList->push_back(fight);
  return {result, false};
}

Args SampleRise() {
  PvpDataCenter::State().rightInfo.name = "Tobin";
  PvpDataCenter::State().rightInfo.level = 66;
  LastFight().opponent = {.power = 48260, .image = 1013};
  const auto record = MakeShared<GC_Arena_History_Msg>();
  record->rank = Arena::GetMyRank();
  record->diamond = 40;
  // The record goes through the data center and not through the arguments, because OnOpen fetches
  // it with TakeRecord. Its 40 gems make the gem text and the reward panel appear too.
  Arena::OnRecordBroken(record);
  return {12};
}

const PanelClass<ArenaRankUpPanel> kRankUp(panels::ArenaRankUpPanel);
const PanelClass<ArenaChallenge5TimesResultpanel> kFive(panels::ArenaChallenge5TimesResultpanel);
// The click handlers are named here from outside the class, so they have to stay public.
const PanelClass<ArenaGoInHigherArenaPanel, &ArenaGoInHigherArenaPanel::OnEnterBtnClicked,
                 &ArenaGoInHigherArenaPanel::OnExistBtnClicked>
    kHigher(panels::ArenaGoInHigherArenaPanel);
// The arena list is requested first, since SampleRise reads the player's own rank from the state.
const PanelSample kRankUpSample(panels::ArenaRankUpPanel, {.player = "veteran",
                                                           .before = [] { Arena::RequestArenaList(true); },
                                                           .args = SampleRise});
const PanelSample kFiveSample(panels::ArenaChallenge5TimesResultpanel, {.args = SampleResult});
const PanelSample kHigherSample(panels::ArenaGoInHigherArenaPanel,
                                {.player = "veteran",
                                 .before = [] { Arena::RequestArenaList(true); },
                                 .args = [] { return Args{kInvited}; }});

}  // namespace
}  // namespace game::arena
