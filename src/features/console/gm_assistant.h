/*
 * Declares a component whose named fields serve as both the parameters and the buttons of a
 * developer's command tool. GMControl looks it up on its own node and writes the fields by name:
 * first a number or a list, then the boolean that sets the work off. Lists are texts with one
 * entry to a line, the form that QueueEach takes apart. The resulting commands share one deque, so
 * a single trigger can leave several of them waiting.
 */
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game::console {

// Turns the fields that a developer sets into game masters' commands, and sends those one at a time. Of the
// triggers, which are the boolean fields, one is handled and cleared in each frame.
// In their names, 10W is 100,000 ("W" is ten thousand), and debris are the fragments that make up a hero.
class GMAssistant : public Component {
 public:
  void OnUpdate() override;

  // Both lookups by grade and the one for fragments are static, so a caller needs no GMAssistant
  // on any node.
  static std::vector<int32_t> GetEquipmentIDsByGrade(int32_t grade);
  static std::vector<int32_t> GetOrnamentIDsByGrade(int32_t grade);
  static int32_t GetHeroFragmentID(int32_t heroID);  // 0 if it has none

 private:
  void HandleTrigger();
  // Queue and QueueEach are only declared here, so their definitions have to be visible wherever a
  // member calls them with new types of values.
  template <class... Values>
  void Queue(std::string_view format, const Values&... values);
  // For each line of the list, which is {0}.
  template <class... Values>
  void QueueEach(std::string_view format, const std::string& list, const Values&... values);
  void SetAllHeroLevels();
  void AddEquipmentByGrade(int32_t grade);
  void AddOrnamentByGrade(int32_t grade);
  void ShowAllBagItems();
  void SetGuideStep();
  void SendCommand(const std::string& command);
  void OnSeverHandled(bool succeed);

  // The text in braces is the name that a typed line has to use: "/gold 500" reaches gold through
  // it, and a changed text changes what has to be typed. heroDebrisCountList holds one number, not
  // a list.
  Field<int32_t> gold{"gold", 0}, diamond{"diamond", 0}, heroSoul{"heroSoul", 0}, exploit{"exploit", 0},
      roleExp{"roleExp", 0}, roleLv{"roleLv", 0}, vipLv{"vipLv", 0}, vipScore{"vipScore", 0},
      heroExp{"heroExp", 0}, heroLv{"heroLv", 0}, allHeroLv{"allHeroLv", 0},
      heroDebrisCount{"heroDebrisCount", 0}, heroDebrisID{"heroDebrisID", 0},
      heroDebrisCountList{"heroDebrisCountList", 0}, itemCount{"itemCount", 0},
      guideGroupID{"guideGroupID", 0}, guideStepID{"guideStepID", 0}, waveID{"waveID", 0},
      enterWaveID{"enterWaveID", 0};
  // These start at 1 where the others start at 0. GMControl stores 0 for a value that it can't
  // read as a number, so "/equipmentCount x" leaves 0 here and doesn't bring back the 1.
  Field<int32_t> equipmentCount{"equipmentCount", 1}, equipmentLevel{"equipmentLevel", 1},
      equipmentGradeXCount{"equipmentGradeXCount", 1}, equipmentGradeXLv{"equipmentGradeXLv", 1},
      ornamentCount{"ornamentCount", 1}, ornamentGradeXCount{"ornamentGradeXCount", 1},
      artifactCount{"artifactCount", 1}, flagCountX{"flagCountX", 1},
      materialHeroCount{"materialHeroCount", 1};
  // GMControl turns commas into line breaks, so "/heroIDList 11,12" is stored as two lines.
  Field<std::string> cmd{"cmd"}, heroId{"heroId"}, heroIDList{"heroIDList", "英雄ID列表"},
      heroDebrisIDList{"heroDebrisIDList", "英雄碎片列表"}, equipmentIdList{"equipmentIdList"},
      ornamentIdList{"ornamentIdList"}, artifactIdList{"artifactIdList"},
      itemIdList{"itemIdList", "物品id列表"}, flagIDList{"flagIDList", "部件id列表"},
      materialHeroIDList{"materialHeroIDList", "材料英雄id列表"};
  // GMControl sets a trigger to true whatever follows its name, so "/addGold 5" ignores the 5; the
  // amount has to be in its own field beforehand.
  Field<bool> doCmd{"doCmd"}, addGold{"addGold"}, addGold10W{"addGold10W"}, addGold100W{"addGold100W"},
      addGold1000W{"addGold1000W"}, addDiamond{"addDiamond"}, addDiamond10W{"addDiamond10W"},
      addRoleExp{"addRoleExp"}, setRoleLv{"setRoleLv"}, addHeroSoul{"addHeroSoul"}, addExploit{"addExploit"},
      addHero{"addHero"}, addHeroExp{"addHeroExp"}, setHeroLv{"setHeroLv"}, setAllHeroLv{"setAllHeroLv"},
      addHeroDebris{"addHeroDebris"}, addHeroDebrisList{"addHeroDebrisList"}, addEquipment{"addEquipment"},
      addEquipmentGrade1{"addEquipmentGrade1"}, addEquipmentGrade2{"addEquipmentGrade2"},
      addEquipmentGrade3{"addEquipmentGrade3"}, addEquipmentGrade4{"addEquipmentGrade4"},
      addOrnament{"addOrnament"}, addOrnamentGrade2{"addOrnamentGrade2"},
      addOrnamentGrade3{"addOrnamentGrade3"}, addOrnamentGrade4{"addOrnamentGrade4"}, addItem{"addItem"},
      addArtifact{"addArtifact"}, showAllItems{"showAllItems"}, addFlag{"addFlag"},
      addMaterialHero{"addMaterialHero"}, addVipLv{"addVipLv"}, addVipScore{"addVipScore"},
      setGuide{"setGuide"}, openWave{"openWave"}, enterWave{"enterWave"},
      resetInfiniteTower{"resetInfiniteTower"}, resetBetting{"resetBetting"},
      openAllFunction{"openAllFunction"}, resetDailyInstance{"resetDailyInstance"},
      clearLocalCache{"clearLocalCache"};

  std::deque<std::string> commands_;
  bool waits_for_server_ = false;
};

}  // namespace game::console
