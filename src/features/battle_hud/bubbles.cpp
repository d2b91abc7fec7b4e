/*
 * Lets the actors of a fight speak in bubbles that follow them. Battle events pick scripted lines
 * of the wave or plan a remark, and whatever has a delay waits in one of two lists that Refresh
 * counts down. Either way ends in Say on a bubble that is reused when idle, and the bubble then
 * times, places and hides itself. Bubbles and remarks keep an actor's id and look him up again,
 * because he may be gone by then. The calls of Chatter skip the lists and speak at once.
 */
#include <algorithm>

#include "battle/sim/actor_lookups.h"
#include "battle/sim/actors/end_point.h"
#include "battle/sim/actors/hero.h"
#include "core/kx_debug.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "features/battle_hud/hud_part.h"
#include "features/battle_hud/public/chatter.h"
#include "framework/anim/expression_text.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/battle_hud.h"
#include "tables/rows/heroes.h"
#include "tables/rows/waves.h"

namespace game::battle_hud {
namespace {

// These numbers are compared with the openEvent column, so they must match the table.
enum class BubbleDialogueOpenEvent : int32_t { StartBattle = 1, SendBattle, PlaySkill };

// A bubble is taken for 4 seconds in all: 1 hidden, then 3 in sight.
constexpr float kBubbleDelay = 1, kBubbleSeconds = 3;
constexpr float kAboveHead = 16, kAboveTitle = 54;  // a hero's name or badge stays in sight
constexpr float kBelowFeet = 78;                    // of a hero who has no room above
constexpr Vec2 kMargin{130, 165};                   // clear of the top bar
constexpr float kLanternHeight = 170;
constexpr float kTailBelow = 10, kTailAbove = 58;  // of the bubble

// A speaker is "kind,id": 1 a monster, 2 a hero, 3 the end point, which the heroes defend.
int32_t SpeakerId(std::string_view speaker) {
  // The kind must be a single character, since the first two are skipped: "2,1003" gives 1003.
  // Text that is too short or not a number gives 0.
  return speaker.size() > 2 ? ParseNumber<int32_t>(speaker.substr(2)).value_or(0) : 0;
}

// The lines out of which a hero or monster says one when he arrives, and how long he waits with it.
struct BubbleGroup {
  // An id of 0 means that the actor has nothing to say.
  int32_t id = 0, delay_ms = 0;
};

// A hero gets no delay. Others take theirs from the monster table, and without a row there they
// stay silent.
BubbleGroup ChatterOf(const battle::ActorAIBase& actor) {
  if (const auto* hero = actor.As<battle::HeroAI>()) return {hero->heroTemp->bubbleGroupID};
  const auto row = MonsterTemplateVODataCenter::GetTemplateVO(actor.actorInfo.myId, false);
  return row ? BubbleGroup{row->bubbleGroupID, row->frequencyTem} : BubbleGroup();
}

// The speech bubble of one actor. It comes after a moment, follows him and disappears by itself.
class BubblingItem : public Component {
 public:
  // Replaces whatever this bubble was saying and starts its time afresh.
  void Say(std::string_view key, battle::ActorId actor) {
    owner_ = actor;
    timer_ = 0;
    node().SetActive(true);
    // The codes of faces stand for themselves.
    expressAndText->SetText(TextOf(key, "{0}", "{1}", "{2}", "{3}", "{4}", "{5}"));
    // Only the content is hidden. The node is already active, so the timer runs and the bubble
    // counts as taken during the delay.
    activeObj->SetUiHidden(true);
  }

  bool IsOf(battle::ActorId actor) const { return owner_ == actor; }

  void Refresh(const BattleWorld& world, float seconds) {
    if (!node().IsActive() || (timer_ += seconds) <= kBubbleDelay) return;
    const battle::ActorAIBase* actor = world.FindActor(owner_);
    if (!actor || !actor->IsAvailable() || timer_ > kBubbleDelay + kBubbleSeconds)
      return node().SetActive(false);
    activeObj->SetUiHidden(seconds == 0);  // so that nothing covers what a paused fight waits for
    const bool is_hero = actor->kind == battle::ActorKind::Hero;  // a monster walks, towards the heroes
    const float rise = is_hero ? kAboveTitle : kAboveHead;
    const bool is_lantern = actor->kind == battle::ActorKind::EndPoint;  // monsters see it from afar
    const Vec2 head =
        Fight().ToScreen(is_lantern ? actor->position + Vec3(0, kLanternHeight, 0) : actor->Head());
    const Vec2 above = KeepOnScreen(head + Vec2{0, rise}, kMargin);
    // Only a hero's bubble can move below him, when the screen's margin pushes it down too far.
    // With his head at 500 and the bubble held at 530, it goes below during the deployment, which
    // asks for 554, but stays above in the fight, where 516 is enough.
    const bool fits = !is_hero || above.y >= head.y + (IsDeploying(world) ? rise : kAboveHead);
    const Vec2 below = KeepOnScreen(Fight().ToScreen(actor->position) - Vec2{0, kBelowFeet}, kMargin);
    MoveToScreen(node(), fits ? above : below);
    // Below the feet, the tail moves to the upper edge and turns over to point up at the hero.
    tail->SetPosition({0, fits ? kTailBelow : kTailAbove, 0});
    tail->SetAngles({0, 0, fits ? 0.0f : 180.0f});
  }

 private:
  Field<ExpressionAndTextCtrl> expressAndText{"expressAndText"};
  Field<Node> activeObj{"activeObj"};
  Field<Node> tail{"tail"};
  battle::ActorId owner_ = 0;
  float timer_ = 0;
};

// What heroes and monsters say in a fight: the wave's scripted lines, and chatter when they arrive.
class BubblingMgr : public HudPart, public Chatter {
 public:
  void Init(const BattleWorld&) override {
    waiting_lines_.clear();
    waiting_chatter_.clear();
    bubbles_.HideFrom(0);
    // Init runs again when a fight restarts, but the slot is filled only once.
    if (!slot_) slot_ = ScreenSlot<Chatter>::Fill(*this);
  }

  void LetHeroSpeak() override { LetOneChat(&BattleWorld::heroList, false); }
  void LetMonsterSpeak() override { LetOneChat(&BattleWorld::monsterList, false); }
  void LetBossSpeak() override { LetOneChat(&BattleWorld::monsterList, true); }

  void OnBattleEvent(const BattleWorld& world, const battle::Event& event) override {
    using enum BubbleDialogueOpenEvent;
    // Some events have no actor here, so each use below checks for null first.
    battle::ActorAIBase* actor = world.FindActor(event.actor);
    const battle::HeroAI* hero = actor ? actor->As<battle::HeroAI>() : nullptr;
    if (event.kind == EventKind::PhaseChanged &&
        battle::EBattleState{event.id} == battle::EBattleState::FIGHTING)
      SayScriptedLines(world, StartBattle, 0);
    if (event.kind == EventKind::SkillOrdered && hero)
      SayScriptedLines(world, PlaySkill, hero->actorInfo.myId);
    if (event.kind == EventKind::HeroSent && hero) {
      const bool remembered = event.value == 1;  // they would all speak at once
      if (!remembered) PlanChatter(*hero);
      // Unlike chatter, the scripted lines are also said for remembered heroes.
      SayScriptedLines(world, SendBattle, hero->actorInfo.myId);
    }
    if (event.kind == EventKind::MonsterCreated && actor) PlanChatter(*actor);
  }

  void Refresh(const BattleWorld& world) override {
    // The parameter is the battle's world, while this->world() is the component's own, which has
    // the clock.
    const float seconds = this->world().Clock().delta;
    // Bubbles go first, so one that is filled further down begins its delay with the next Refresh.
    for (const Ref<BubblingItem>& bubble : bubbles_) bubble->Refresh(world, seconds);
    // The line is spoken while the list is being erased, so SayScriptedLine must not add to
    // waiting_lines_.
    std::erase_if(waiting_lines_, [&](BubbleDialogueData& line) {
      if ((line.countdown -= seconds) <= 0) SayScriptedLine(world, *line.tmpl);
      return line.countdown <= 0;
    });
    std::erase_if(waiting_chatter_, [&](Remark& chatter) {
      if ((chatter.countdown -= seconds) > 0) return false;
      // A remark that falls due while somebody speaks is dropped, not postponed. If two monsters'
      // remarks fall due together and the first is said, the second is lost. Scripted lines due in
      // the same Refresh come first and silence chatter too.
      if (!SomebodySpeaks()) SayOneOfGroup(world, chatter);
      return true;
    });
  }

 private:
  struct BubbleDialogueData {
    const BubbleDialogueTemplateVO* tmpl;
    float countdown;
  };
  struct Remark {
    battle::ActorId actor;
    int32_t group;
    float countdown;
  };

  // Counts bubbles that are still in their hidden delay.
  bool SomebodySpeaks() const {
    return std::ranges::any_of(bubbles_, [](const auto& bubble) { return bubble->node().IsActive(); });
  }

  void SayScriptedLines(const BattleWorld& world, BubbleDialogueOpenEvent event, int32_t heroID) {
    for (const auto* row : AllBy<&BubbleDialogueTemplateVO::wave>(world.setup.waveId)) {
      if (BubbleDialogueOpenEvent{row->openEvent} != event) continue;
      // At the start of the battle every speaker's lines are due. The other events concern one
      // hero, so only lines with his id pass.
      if (event != BubbleDialogueOpenEvent::StartBattle && SpeakerId(row->speaker) != heroID) continue;
      // The table gives milliseconds: 1500 waits 1.5 seconds, and anything below 1 is said right
      // away.
      row->openTime < 1 ? SayScriptedLine(world, *row)
                        : waiting_lines_.push_back({row, row->openTime / 1000.f});
    }
  }

  void PlanChatter(const battle::ActorAIBase& actor) {
    const BubbleGroup group = ChatterOf(actor);
    if (group.id > 0) waiting_chatter_.push_back({actor.Id(), group.id, group.delay_ms / 1000.f});
  }

  // Draws one available speaker from the given list. Ordinary monsters and bosses share a list, so
  // the flag must match exactly. Others may be speaking already, but not the one drawn.
  void LetOneChat(battle::ActorList BattleWorld::*list, bool boss) {
    // These calls do not come from a battle event, so there may be no fight.
    if (!battle::RunningBattle::Get()) return;
    const BattleWorld& world = Fight().Sim().World();
    std::vector<const battle::ActorAIBase*> speakers;
    for (const battle::ActorAIBase* actor : world.*list)
      if (actor->IsAvailable() && actor->isBoss == boss) speakers.push_back(actor);
    if (speakers.empty()) return;
    const auto& speaker = *speakers[this->world().Chance().Int(0, static_cast<int32_t>(speakers.size()))];
    SayOneOfGroup(world, {speaker.Id(), ChatterOf(speaker).id, 0});
  }

  void SayOneOfGroup(const BattleWorld& world, const Remark& chatter) {
    const auto lines = AllBy<&BubbleTemplateVO::BubbleGroupID>(chatter.group);
    const battle::ActorAIBase* actor = world.FindActor(chatter.actor);
    if (lines.empty() || !actor || !actor->IsAvailable() || IsSpeaking(chatter.actor)) return;
    const int32_t drawn = this->world().Chance().Int(0, static_cast<int32_t>(lines.size()));
    BubbleFor(0).Say(lines[drawn]->textID, chatter.actor);
  }

  void SayScriptedLine(const BattleWorld& world, const BubbleDialogueTemplateVO& row) {
    const bool is_monster = row.speaker.starts_with('1'), is_hero = row.speaker.starts_with('2');
    // The end point needs no id, so 0 is an error only for monsters and heroes.
    const int32_t id = SpeakerId(row.speaker);
    if ((is_monster || is_hero) && id == 0)
      return KXDebug::LogUI(is_hero ? "parse heroID failed" : "parse monsterID failed");
    Ptr<const battle::ActorAIBase> speaker;
    if (is_monster) speaker = GetEnemyById(world, id);
    if (is_hero) speaker = GetHeroById(world, id);
    if (row.speaker.starts_with('3')) speaker = world.FindClosestEndPoint({});
    // A hero's new line replaces the one in his own bubble. Other speakers pass 0 and get an idle
    // bubble. Without a speaker the line is dropped.
    if (speaker) BubbleFor(is_hero ? speaker->Id() : 0).Say(row.textID, speaker->Id());
  }

  // A hidden bubble keeps its last owner, so the owner alone does not prove that he is speaking.
  bool IsSpeaking(battle::ActorId actor) const {
    return std::ranges::any_of(
        bubbles_, [=](const auto& item) { return item->node().IsActive() && item->IsOf(actor); });
  }

  // The owner's bubble, else an idle one, else a new one.
  BubblingItem& BubbleFor(battle::ActorId owner) {
    auto found =
        std::ranges::find_if(bubbles_, [=](const auto& item) { return owner != 0 && item->IsOf(owner); });
    if (found == bubbles_.end())
      found = std::ranges::find_if(bubbles_, [](const auto& item) { return !item->node().IsActive(); });
    // If both searches fail, the index equals the number of bubbles: with three, all busy, it is
    // 3, which asks for a fourth.
    return bubbles_.At(found - bubbles_.begin(), bubbleTemplate);
  }

  Field<BubblingItem> bubbleTemplate{"bubbleTemplate"};
  Copies<BubblingItem> bubbles_;
  std::vector<BubbleDialogueData> waiting_lines_;
  std::vector<Remark> waiting_chatter_;
  Shared<Record> slot_;
};

const ComponentClass<BubblingItem> kBubbleClass;
const ComponentClass<BubblingMgr> kBubblesClass;

}  // namespace
}  // namespace game::battle_hud
