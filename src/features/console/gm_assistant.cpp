/*
 * Turns switches and values set on a component into console commands for the server. On every
 * update HandleTrigger looks for a set switch, whose action mostly puts text commands into
 * commands_; SendCommand then sends the front one over HTTP. Only one request is under way at a
 * time, guarded by waits_for_server_, and the command stays at the front until OnSeverHandled
 * removes it. A failed command is logged and dropped, not repeated. A few switches bypass the
 * queue, such as those for the guide, the bag listing and the local cache.
 */
#include "features/console/gm_assistant.h"

#include "core/split.h"
#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_queries.h"
#include "engine/http.h"
#include "engine/preferences.h"
#include "engine/scene/component_class.h"
#include "features/console/gm_command.h"
#include "protocol/war.h"
#include "shell/guide.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/equipment.h"
#include "tables/rows/heroes.h"
#include "tables/rows/ornaments.h"

namespace game::console {
namespace {

const ComponentClass<GMAssistant> kAssistantClass;

// Of the rows that the tables mark for these commands in `fragment`.
template <class Row>
std::vector<int32_t> IdsOfGrade(int32_t Row::*id, int32_t grade) {
  // The member pointer names the id column, so one search serves equipment and ornaments alike.
  std::vector<int32_t> ids;
  for (const Row& row : DataCenter<Row>::All()) {
    if (row.grade == grade && row.fragment == 1) ids.push_back(row.*id);
  }
  return ids;
}

// What a field holds, which can then be formatted.
int32_t Plain(int32_t number) { return number; }
// The view refers to the string passed in, so it must be used within the same expression, as Queue
// does.
std::string_view Plain(const std::string& text) { return text; }

}  // namespace

template <class... Values>
void GMAssistant::Queue(std::string_view format, const Values&... values) {
  std::string command = Format(format, Plain(values)...);
  // An empty command is dropped here, for example when doCmd is set while cmd is blank.
  if (!command.empty()) commands_.push_back(std::move(command));
}

template <class... Values>
void GMAssistant::QueueEach(std::string_view format, const std::string& list, const Values&... values) {
  // A list of 11 and 12 on separate lines gives two commands with the same further values; blank
  // lines give none. Each piece becomes a std::string because Plain takes no view.
  for (const std::string_view line : SplitAtAny(list, "\r\n", EmptyPieces::Dropped))
    Queue(format, std::string(line), values...);
}

void GMAssistant::HandleTrigger() {
  using Gm = GMAssistant;
  // Pairs each switch with its action. The lambdas capture nothing and so convert to plain
  // function pointers, which lets the table be constexpr. The order of the rows is also the order
  // of precedence when several switches are set.
  static constexpr std::pair<Field<bool> Gm::*, void (*)(Gm&)> kTriggers[] = {
      {&Gm::doCmd, [](Gm& gm) { gm.Queue("{0}", gm.cmd); }},
      {&Gm::addGold, [](Gm& gm) { gm.Queue("!addGold {0}", gm.gold); }},
      {&Gm::addGold10W, [](Gm& gm) { gm.Queue("!addGold 100000"); }},
      {&Gm::addGold100W, [](Gm& gm) { gm.Queue("!addGold 1000000"); }},
      {&Gm::addGold1000W, [](Gm& gm) { gm.Queue("!addGold 10000000"); }},
      {&Gm::addDiamond, [](Gm& gm) { gm.Queue("!addDiamond {0}", gm.diamond); }},
      {&Gm::addDiamond10W, [](Gm& gm) { gm.Queue("!addDiamond 100000"); }},
      {&Gm::addRoleExp, [](Gm& gm) { gm.Queue("!addRoleExp {0}", gm.roleExp); }},
      {&Gm::setRoleLv, [](Gm& gm) { gm.Queue("!addRoleLevel {0}", gm.roleLv); }},
      {&Gm::addHeroSoul, [](Gm& gm) { gm.Queue("!addHeroSoul {0}", gm.heroSoul); }},
      {&Gm::addExploit, [](Gm& gm) { gm.Queue("!addExploit {0}", gm.exploit); }},
      {&Gm::addHero, [](Gm& gm) { gm.QueueEach("!addHero {0}", gm.heroIDList); }},
      {&Gm::addHeroExp, [](Gm& gm) { gm.Queue("!addHeroExp {0} {1}", gm.heroId, gm.heroExp); }},
      {&Gm::setHeroLv, [](Gm& gm) { gm.Queue("!addHeroLevel {0} {1}", gm.heroId, gm.heroLv); }},
      {&Gm::setAllHeroLv, [](Gm& gm) { gm.SetAllHeroLevels(); }},
      {&Gm::addHeroDebris,
       [](Gm& gm) { gm.Queue("!addHeroFragment {0} {1}", gm.heroDebrisID, gm.heroDebrisCount); }},
      {&Gm::addHeroDebrisList,
       [](Gm& gm) { gm.QueueEach("!addHeroFragment {0} {1}", gm.heroDebrisIDList, gm.heroDebrisCountList); }},
      {&Gm::addEquipment,
       [](Gm& gm) {
         // Count and level are shared by the whole list of ids.
         gm.QueueEach("!addEquip {0} {1} {2}", gm.equipmentIdList, gm.equipmentCount, gm.equipmentLevel);
       }},
      {&Gm::addEquipmentGrade1, [](Gm& gm) { gm.AddEquipmentByGrade(1); }},
      {&Gm::addEquipmentGrade2, [](Gm& gm) { gm.AddEquipmentByGrade(2); }},
      {&Gm::addEquipmentGrade3, [](Gm& gm) { gm.AddEquipmentByGrade(3); }},
      {&Gm::addEquipmentGrade4, [](Gm& gm) { gm.AddEquipmentByGrade(4); }},
      {&Gm::addOrnament,
       [](Gm& gm) { gm.QueueEach("!addOrnaments {0} {1}", gm.ornamentIdList, gm.ornamentCount); }},
      {&Gm::addOrnamentGrade2, [](Gm& gm) { gm.AddOrnamentByGrade(2); }},
      {&Gm::addOrnamentGrade3, [](Gm& gm) { gm.AddOrnamentByGrade(3); }},
      {&Gm::addOrnamentGrade4, [](Gm& gm) { gm.AddOrnamentByGrade(4); }},
      {&Gm::addItem, [](Gm& gm) { gm.QueueEach("!giveItem {0} {1}", gm.itemIdList, gm.itemCount); }},
      {&Gm::addArtifact,
       [](Gm& gm) { gm.QueueEach("!addArtifact {0} {1}", gm.artifactIdList, gm.artifactCount); }},
      {&Gm::showAllItems, [](Gm& gm) { gm.ShowAllBagItems(); }},
      {&Gm::addFlag, [](Gm& gm) { gm.QueueEach("!addStatuePart {0} {1}", gm.flagIDList, gm.flagCountX); }},
      {&Gm::addMaterialHero,
       [](Gm& gm) { gm.QueueEach("!addMaterialHero {0} {1}", gm.materialHeroIDList, gm.materialHeroCount); }},
      {&Gm::addVipLv, [](Gm& gm) { gm.Queue("!changeVip {0}", gm.vipLv); }},
      {&Gm::addVipScore, [](Gm& gm) { gm.Queue("!addVipFen {0}", gm.vipScore); }},
      {&Gm::setGuide, [](Gm& gm) { gm.SetGuideStep(); }},
      {&Gm::openWave, [](Gm& gm) { gm.Queue("!openAllWave {0}", gm.waveID); }},
      {&Gm::enterWave, [](Gm& gm) { WarCGMessage::CG_War_Start(/*isFast=*/0, gm.enterWaveID, /*num=*/1); }},
      {&Gm::resetInfiniteTower, [](Gm& gm) { gm.Queue("!resetClimb"); }},
      {&Gm::resetBetting, [](Gm& gm) { gm.Queue("!resetMammon"); }},
      {&Gm::openAllFunction, [](Gm& gm) { gm.Queue("!openAllFunction"); }},
      {&Gm::resetDailyInstance, [](Gm& gm) { gm.Queue("!reSetWarDaily"); }},
      {&Gm::clearLocalCache, [](Gm&) { Preferences::Current().DeleteAll(); }},
  };
  for (const auto& [trigger, handle] : kTriggers) {
    if (!(this->*trigger)) continue;
    // Cleared before the action runs, so one setting of the switch acts once.
    this->*trigger = false;
    // Leaves after the first hit; other switches stay set and get their turn in later updates.
    return handle(*this);
  }
}

void GMAssistant::OnUpdate() {
  HandleTrigger();
  // Triggers are handled first, so a command queued just now can leave in the same update if
  // nothing is under way.
  if (!commands_.empty() && !waits_for_server_) SendCommand(commands_.front());
}

void GMAssistant::SendCommand(const std::string& command) {
  const auto url = CommandUrl(command);
  // Without an address the command ends as a failure and leaves the queue, which keeps it from
  // blocking those behind it. The parameter refers to the front of that queue, so it must not be
  // used after this call.
  if (!url) return OnSeverHandled(false);
  // Set before sending, so that a reply arriving at once can clear it without being overwritten.
  waits_for_server_ = true;
  LogInfo("Send command: ", command);
  Http::Current().Send({.url = *url}, {this, [this](const HttpReply& reply) { OnSeverHandled(reply.Ok()); }});
}

void GMAssistant::OnSeverHandled(bool succeed) {
  // The queue must not be empty. New commands join at the back and no second one is sent
  // meanwhile, so the front is still the command this result belongs to. It is moved out before
  // the pop destroys its place.
  const std::string command = std::move(commands_.front());
  commands_.pop_front();
  // The count is taken after the pop: with three commands queued, the first result reports 2
  // remaining.
  Log(succeed ? LogKind::Info : LogKind::Error, Join("command: ", command, succeed ? " is" : " is not",
                                                     " arrived at server, RemainCount = ", commands_.size()));
  UIPopTipsManager::PopText("执行命令：" + command);
  // Lets the next update send the following command, after success and failure alike.
  waits_for_server_ = false;
}

void GMAssistant::SetAllHeroLevels() {
  // Queues one command per hero, so a roster of 30 takes 30 requests, one after another.
  for (const auto& hero : HeroQueries::GetHeroData())
    Queue("!addHeroLevel {0} {1}", hero->heroTmpl->heroID, allHeroLv);
}

void GMAssistant::AddEquipmentByGrade(int32_t grade) {
  // The same count and level fields serve all four grade switches; only the ids differ.
  for (const int32_t id : GetEquipmentIDsByGrade(grade))
    Queue("!addEquip {0} {1} {2}", id, equipmentGradeXCount, equipmentGradeXLv);
}

void GMAssistant::AddOrnamentByGrade(int32_t grade) {
  for (const int32_t id : GetOrnamentIDsByGrade(grade))
    Queue("!addOrnaments {0} {1}", id, ornamentGradeXCount);
}

void GMAssistant::ShowAllBagItems() {
  LogInfo(std::string(48, '='));
  for (const auto& item : BagDataCenter::GetItemsInBag()) {
    // Items without a table row are left out, as their id and name come from it.
    if (const auto row = item->itemTemplateVO)
      LogInfo("id = ", row->itmeID, ", name = ", TextOf(row->nameID), ", count = ", item->itemBagInfo->count);
  }
}

void GMAssistant::SetGuideStep() {
  // Goes straight to the guide and not through commands_, so it does not wait for queued commands.
  // The tip below reports the values asked for, not an answer.
  GuidePort::Get().SetCurGuideStatusOnSvr(guideGroupID, guideStepID);
  UIPopTipsManager::PopText(
      Format("set guide: groupID = {0}, stepID = {1}", Plain(guideGroupID), Plain(guideStepID)));
}

std::vector<int32_t> GMAssistant::GetEquipmentIDsByGrade(int32_t grade) {
  return IdsOfGrade(&EquipTemplateVO::equipID, grade);
}
std::vector<int32_t> GMAssistant::GetOrnamentIDsByGrade(int32_t grade) {
  return IdsOfGrade(&OrnamentsTemplateVO::ornamentsID, grade);
}

int32_t GMAssistant::GetHeroFragmentID(int32_t heroID) {
  constexpr int32_t kFragmentsPerHero = 100;  // ids that are kept free for those of one hero
  // Tries the ids of the hero's reincarnations in list order and returns the first fragment id
  // that the table knows. An id of 12 is looked up as 1200; 0 means that none was found.
  for (const int32_t id : HeroQueries::GetReincarnationList(heroID)) {
    const int32_t fragment = id * kFragmentsPerHero;
    if (HeroFragmentTemplateVODataCenter::CheckHasID(fragment)) return fragment;
  }
  return 0;
}

}  // namespace game::console
