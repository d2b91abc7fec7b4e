#pragma once

#include <deque>
#include <string>
#include <vector>

#include "battle/sim/buffs/buff_type.h"
#include "battle/sim/skills/skill.h"

namespace game {
struct SkillBuffTemplateVO;
struct WarReportBuff;
}  // namespace game

namespace game::battle {

// One buff on one actor. It waits a start delay, acts once per interval and undoes its changes on removal.
class BuffInfo : public Pooled {
 public:
  BuffInfo();
  ~BuffInfo();

  // Life cycle: buff.cpp.
  void InitBuffInfo(SkillEffectAI& seAI, const SkillBuffTemplateVO& buffVO, ActorAIBase& curActor);
  void AddBuff();               // restarts it with one more layer
  bool UpdateBuff();            // returns false when it has run out
  void RemoveBuff();            // acts once
  void Clear();                 // ends it without undoing its changes
  void CalcBuff();              // lets the ticks that are left act at once, and ends it
  bool ConsumeBuff();           // returns whether a charge is left
  void ShortenTo(float share);  // of all its ticks and charges

  BuffType Type() const { return type_; }
  bool IsActing() const { return isActive && has_acted_; }
  void Renew();  // adds it once more, unless that would change nothing, as where halos overlap
  // Null once the caster is gone; CasterInfo() still has its values.
  ActorAIBase* Caster() const { return skillEffectAISource->myActor.Get(); }
  const ActorInfo& CasterInfo() const { return skillEffectAISource->CasterInfo(); }

  // By how much it changes a value: a share of it, which further layers raise by their own column, and
  // GetNumber().
  float GetPercentValue(float baseValue) const;
  float GetModifyPercentValue(float baseValue) const;  // the value changed by GetPercent() and GetNumber()
  // The row's share and its flat part, times the layers.
  float GetPercent() const;
  int32_t GetNumber() const;
  float LayeredPercent(int32_t percent) const;  // any other share of the row, times the layers

  void ReportHit(int32_t value) { ReportCure(-value); }
  void ReportCure(int32_t value);
  static std::string BuffTip(const SkillBuffTemplateVO& temp, int32_t attack,
                             const SkillManager::Texts& texts);

  // What each kind does: buff_kinds.cpp.
  void ProcessBuff();
  void RestoreBuff();

  // The kinds that reach other actors: buff_links.cpp.
  void ProcessHalo();
  bool HasLeftHalo() const;  // whether a halo gave this buff and none of its kind reaches the actor now
  void CheckHaloActiveCondition(int32_t conditionType, int32_t param);  // wakes a halo with that trigger
  void TransportDmg(float damage);                                      // to those whom it is linked with

  // What each tick asks for stands first, side by side.
  bool isActive = false;

 private:
  friend class BuffManager;
  friend class BuffPool;

  bool has_acted_ = false;
  int32_t age_ = 0;          // ticks since the last restart
  int32_t updated_at_ = -1;  // the tick in which its manager updated it last
  BuffType type_{};
  Handle<BuffInfo> halo_;  // that gave this buff last, if one did

 public:
  Ptr<const SkillBuffTemplateVO> buffTempVO;
  float startTime = 0, interval = 0;  // seconds
  int32_t buffCount = 0;              // ticks done and charges used
  int32_t stackNum = 0;
  Ptr<ActorAIBase> myActor;
  Shared<SkillEffectAI> skillEffectAISource;
  float baseAttack = 0;                        // what the ticks of CurHP are a share of
  int32_t haloActive = 0;                      // how often a halo may still act
  ActorId connectToId = 0, connectFromId = 0;  // the neighbours in a chain of BuffType::Connection
  Shared<WarReportBuff> report;

 private:
  bool IsTickDue() const;
  const ActorList& SideList() const;
  void UpdateTemptationLine();
  void SearchConnection();
  void ConnectTo(BuffInfo& other);
  EffectRef DrawLine(ActorAIBase& from, ActorAIBase& to, EffectPoint point) const;

  EffectRef show_effect_;
  bool has_line_ = false;
  std::vector<EffectRef> lines_;
};

// The buff records of a world. A released record rests until the next tick, because the code that removed it
// may have been called by that very record.
class BuffPool {
 public:
  BuffPool() { Grow(); }
  BuffInfo& Take(int32_t tick);
  void Release(BuffInfo& buff, int32_t tick);

 private:
  void Grow();
  void Recycle(int32_t tick);

  std::deque<BuffInfo> records_;
  std::vector<BuffInfo*> free_, resting_;
  int32_t resting_since_ = 0;
  uint32_t last_id_ = 0;
};

}  // namespace game::battle
