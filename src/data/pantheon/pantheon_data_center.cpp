/*
 * Keeps the statues and statue parts of the player, and the statues of another player he looks at,
 * as the server reports them. Handlers store an answer, touch the dot where growth may have become
 * possible, and then publish an event on which screens read the new state. Most queries go through
 * PantheonStatueList, which returns the own or the other list by crtPDT. The dot and single statue
 * updates use the own list directly, so a visit does not disturb them.
 */
#include "data/pantheon/pantheon_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/dots/means_dots.h"
#include "data/dots/server_dots.h"
#include "data/items/holding.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/PantheonDataUpdate.h"
#include "data_types/PantheonDecompose.h"
#include "data_types/PantheonDrawCardDataUpdate.h"
#include "data_types/PantheonDrawCardResultDataUpdate.h"
#include "data_types/PantheonErrorCode.h"
#include "data_types/PantheonPartUplvDataUpdate.h"
#include "data_types/PantheonPartUpstarDataUpdate.h"
#include "data_types/PantheonStatueUplvDataUpdate.h"
#include "engine/base/ordered_map.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "panels/UIPantheonMainUIPanel.h"
#include "protocol/answers.h"
#include "shell/texts.h"
#include "tables/by_column.h"

namespace game {
namespace {

// State() hands out only the Screens part of this; the statue lists and the parts are reached
// through PantheonDataCenter's functions.
struct Pantheon : PantheonDataCenter::Screens {
  PantheonDataCenter::Statues own, other;
  Mirror<PartNData, &PartNData::partKey> parts;
};
PerLogin<Pantheon> pantheon;

constexpr int32_t kFirstProbabilityIcon = 9001179;
constexpr int32_t kMaxListedUnits = 100'000;  // whatever counts the server claims
constexpr std::string_view kProbabilityKeys[] = {"statueTips36", "statueTips37", "statueTips38",
                                                 "statueTips39", "statueTips40"};
constexpr std::string_view kEffectColors[] = {"Lan", "Zi", "Hong", "Huang", "Cheng"};
// The vocation and the text key of its heading. A vocation that is not listed gets its lines
// without a heading.
constexpr std::pair<int32_t, std::string_view> kVocationHeadings[] = {
    {34, "statueTips100"}, {33, "statueTips102"}, {32, "statueTips101"}};

std::string QualityEffect(std::string_view stem, int32_t quality) {
  // Qualities count from 1, so 1 picks "Lan" and 5 picks "Cheng". Anything outside gives an empty
  // name instead of reading past the table.
  return quality >= 1 && quality <= std::ssize(kEffectColors) ? Join(stem, kEffectColors[quality - 1], "01")
                                                              : "";
}

Shared<PantheonStatue> StatueAmong(const PantheonDataCenter::Statues& statues, int32_t id) {
  const auto found = std::ranges::find(statues, id, [](const auto& statue) { return statue->Id(); });
  return found == statues.end() ? nullptr : *found;
}

Ptr<const PartInfoNData> InstalledPart(int32_t statueId, int32_t partId) {
  // Searches the statues on display, so while another player is shown this is that player's part.
  const auto statue = PantheonDataCenter::GetStatue(statueId);
  return statue ? statue->GetPart(partId) : nullptr;
}

void CheckPantheonDot() {
  // Reads the own list whatever is on display. One statue that meets one of the three conditions
  // is enough.
  SetDot(EmRedPointType::PantheonRedPoint, std::ranges::any_of(pantheon->own, [](const auto& statue) {
           return statue->CanLevelUp() == GrowthCheck::Yes || statue->HasLevelUp() ||
                  statue->HasCouldActivePart();
         }));
}

// Stores an answer in the member that kept names and then announces it, in this order, so that a
// listener finds the new message. The members belong to Screens, which is why pointers written as
// &Pantheon::... fit the parameter.
template <class Answer, Shared<Answer> PantheonDataCenter::Screens::*kept, DataType type>
void KeepGrowth(const Shared<Answer>& msg) {
  (*pantheon).*kept = msg;
  Publish(type, {"TRUE"});
}

void GC_Update_Statue_Info(const Shared<GC_Update_Statue_Info_Msg>& msg) {
  PantheonDataCenter::UpdateStatueInfo(msg->statueInfoList);
}

void GC_Part_Resolve(const Shared<GC_Part_Resolve_Msg>& msg) {
  // Only a failure is announced, with its code; a success publishes nothing here.
  if (msg->feedback != kSuccess) Publish(EmDataType::PantheonErrorCode, {msg->feedback});
}

void InitDrawCardData(const Shared<GC_Show_Draw_Part_Msg>& msg) {
  pantheon->drawsKnown = true;
  pantheon->freeTenTaken = msg->isFirst;
  pantheon->oneNextFreeTime = msg->nextFreeTime;
  // The free draw's dot is asked for at the time the server names, so it does not depend on
  // another answer arriving then.
  AskForDotAt(EmRedPointType::FreeStatueDraw, Deadline::At(msg->nextFreeTime));
  Publish(EmDataType::PantheonDrawCardDataUpdate);
}

void InitDrawCardResult(const Shared<GC_Draw_Part_Msg>& msg) {
  pantheon->drawPartList = ItemsOf(msg->drawPartList);
  // The event carries only the number of parts; the parts themselves are read from drawPartList,
  // which is therefore set first.
  Publish(EmDataType::PantheonDrawCardResultDataUpdate,
          {static_cast<int32_t>(pantheon->drawPartList.size())});
}

const AnswerHandlers kPantheonHandlers{
    PantheonDataCenter::InitStatueData,
    PantheonDataCenter::InitPartData,
    GC_Update_Statue_Info,
    GC_Part_Resolve,
    InitDrawCardData,
    InitDrawCardResult,
    KeepGrowth<GC_Part_Upstar_Info_Msg, &Pantheon::partUpstarData, EmDataType::PantheonPartUpstarDataUpdate>,
    KeepGrowth<GC_Part_Uplv_Info_Msg, &Pantheon::partUplvData, EmDataType::PantheonPartUplvDataUpdate>,
    KeepGrowth<GC_Statue_Uplv_Info_Msg, &Pantheon::sulInfo, EmDataType::PantheonStatueUplvDataUpdate>};

// Widens the count to int64_t. A pointer to GetPartCount would not convert to a function type with
// that result.
int64_t CountStatueParts(int32_t id) { return PantheonDataCenter::GetPartCount(id); }
const Registered<Holding> kStatuePartHolding{{EItemType::StatuePart, kAsMoney | kAsCell, CountStatueParts}};

const Registered<DotOfMeans> kPantheonDots{{CheckPantheonDot}};

}  // namespace

Ptr<const statuePartsTemplateVO> PantheonPackPartsData::GetPartsTemplate() const {
  // The row may be missing for a code the server sent. That is logged with the code, and callers
  // have to cope with null, as the two getters below do by returning 0.
  const auto row = statuePartsTemplateVODataCenter::GetTemplateVO(partData->partCode, false);
  if (!row)
    LogError("Error PantheonPackPartsData GetPartsTemplate() temp is null partCode = ", partData->partCode);
  return row;
}

int32_t PantheonPackPartsData::GetPartsGrade() const {
  const auto row = GetPartsTemplate();
  return row ? row->quality : 0;
}

int32_t PantheonPackPartsData::GetDecomposeNum() const {
  const auto row = GetPartsTemplate();
  // The amount is the third entry of decompose, so a shorter list counts as 0.
  return row && row->decompose.size() > 2 ? row->decompose[2] : 0;
}

PantheonDataCenter::Screens& PantheonDataCenter::State() { return *pantheon; }

const PantheonDataCenter::Statues& PantheonDataCenter::PantheonStatueList() {
  // Everything that reads through here, such as totals, skill effects and growth previews, follows
  // the player on display.
  return pantheon->crtPDT == PantheonDataType::PDT_Self ? pantheon->own : pantheon->other;
}

Shared<PantheonStatue> PantheonDataCenter::GetStatue(int32_t statueID) {
  return StatueAmong(PantheonStatueList(), statueID);
}

const std::vector<Shared<PartNData>>& PantheonDataCenter::StatuePartList() { return pantheon->parts.All(); }

int32_t PantheonDataCenter::GetPartCount(int32_t partID) {
  // The mirror is keyed by partKey, so a search by partCode has to scan. No match counts as 0.
  const auto part =
      pantheon->parts.FindIf([partID](const PartNData& each) { return each.partCode == partID; });
  return part ? part->count : 0;
}

Ptr<const statueLvTemplateVO> PantheonDataCenter::GetStatueLvTmpl(int32_t statueID, int32_t lv) {
  return FirstBy<&statueLvTemplateVO::statueId, &statueLvTemplateVO::lvl>(statueID, lv);
}

std::vector<AttrBlock> PantheonDataCenter::TotalAttribute() {
  std::vector<AttrBlock> blocks;
  for (const auto& statue : PantheonStatueList())
    std::ranges::move(statue->combineAttrBlocks(), std::back_inserter(blocks));
  // Each statue has combined its own blocks already, but two statues may grant the same property,
  // so the joined list is combined once more.
  return CombineAttrBlocks(blocks);
}

std::vector<std::string> PantheonDataCenter::TotalSkillEffect() {
  std::vector<std::string> keys;
  for (const auto& statue : PantheonStatueList())
    std::ranges::move(statue->affectSkillEffs(), std::back_inserter(keys));
  return keys;
}

// Lists the opened extra attributes of the installed parts as text, grouped by vocation. The first
// pass collects the blocks of each vocation, and the second writes a heading and the summed lines,
// so equal attributes from different parts become one line.
std::string PantheonDataCenter::GetAllAppendAttrs() {
  OrderedMap<int32_t, std::vector<AttrBlock>> by_vocation;
  for (const auto& statue : PantheonStatueList()) {
    for (const auto& part : ItemsOf(statue->servStatueData()->partInfoList)) {
      const auto row = statuePartsTemplateVODataCenter::GetTemplateVO(part->partCode, false);
      // A part without a row or with extraVocation 0 has nothing to add under a vocation.
      if (!row || row->extraVocation == 0) continue;
      for (const auto& extra : PartExtraAttrs(*row, part.Get())) {
        // Only the AttrBlock part is copied into the group; isOpen and openLv are dropped, as they
        // have done their work here.
        if (extra.isOpen) by_vocation[row->extraVocation].push_back(extra);
      }
    }
  }
  std::string text;
  for (const auto& [vocation, blocks] : by_vocation) {
    for (const auto& [headed, key] : kVocationHeadings) {
      if (headed == vocation) text += TextOf(key) + "\n";
    }
    // The format skips {0}, the colour, and leaves name and value.
    for (const AttrBlock& block : CombineAttrBlocks(blocks)) text += block.ToString("• {1} +{2}\n");
  }
  // Cuts the line breaks at the end. For an empty text the search yields npos, and npos + 1 wraps
  // to 0, so the result is empty as well.
  return text.substr(0, text.find_last_not_of('\n') + 1);
}

int64_t PantheonDataCenter::TotalFight() {
  int64_t sum = 0;
  for (const auto& statue : PantheonStatueList()) sum += statue->Fight();
  return sum;
}

int32_t PantheonDataCenter::FirstCanLevelUp() {
  const Statues& statues = PantheonStatueList();
  const auto found =
      std::ranges::find(statues, GrowthCheck::Yes, [](const auto& statue) { return statue->CanLevelUp(); });
  // This is a position in the displayed list, not a statue id; -1 means that none can level up.
  return found == statues.end() ? -1 : static_cast<int32_t>(found - statues.begin());
}

void PantheonDataCenter::JudgePantheonRedPoint() { TouchDots(CheckPantheonDot); }

PantheonDataCenter::Changes PantheonDataCenter::GetPartUplvSuccessAttrData(int32_t statueId, int32_t partId,
                                                                           int32_t startLv, int32_t endLv) {
  const auto part = InstalledPart(statueId, partId);
  // A missing row for the reached level ends in an empty result, while a missing row for the start
  // level is passed on as null.
  const auto reached = PartLevelRow(partId, endLv);
  if (!part || !reached) return {};
  // The same bonus stands on both sides, so the difference comes from the level alone.
  return PartLevelAttrs({PartLevelRow(partId, startLv), GetPartBonus(*part)}, {reached, GetPartBonus(*part)});
}

PantheonDataCenter::Changes PantheonDataCenter::GetPartUpstarSuccessAttrData(int32_t statueId, int32_t partId,
                                                                             int32_t partLv,
                                                                             int32_t startIncrement,
                                                                             int32_t curIncrement) {
  if (!InstalledPart(statueId, partId)) return {};
  const auto level = PartLevelRow(partId, partLv);
  // The reverse of the level preview: one level row on both sides, and only the star increment
  // changes.
  return PartLevelAttrs({level, startIncrement}, {level, curIncrement});
}

std::vector<PartUpLvAppendAttrBlock> PantheonDataCenter::GetPartUplvUnlockAppendAttrs(int32_t statueId,
                                                                                      int32_t partId,
                                                                                      int32_t endLv) {
  const auto statue = GetStatue(statueId);
  if (!statue) return {};
  auto blocks = statue->GetPartAppendAttr(partId);
  // Keeps what opens exactly at endLv: for 10, a block with openLv 5 is dropped.
  std::erase_if(blocks, [endLv](const auto& block) { return block.openLv != endLv; });
  return blocks;
}

std::vector<StatueProbabilityData> PantheonDataCenter::GetStatueProbabilityData() {
  std::vector<StatueProbabilityData> lines;
  const auto row = statueConsTemplateVODataCenter::GetTemplateVO(1, true);
  // Bounded by the shorter of the row's list and the key table, so neither is overrun; without a
  // row there are no lines. Icon ids run on from the first, so the second line has 9001180.
  for (size_t i = 0; row && i < std::min(row->statueRecruitycleShow.size(), std::size(kProbabilityKeys)); ++i)
    lines.push_back({kFirstProbabilityIcon + static_cast<int32_t>(i), kProbabilityKeys[i],
                     row->statueRecruitycleShow[i]});
  return lines;
}

std::string PantheonDataCenter::GetQualityEffectName(int32_t quality) {
  return QualityEffect("StatueRecruitNewPartsPanel_SpecialEffects_Bg", quality);
}

std::string PantheonDataCenter::GetQualityStatueEffect(int32_t quality) {
  return QualityEffect("StatueMainPanel_SpecialEffects_Fazhen", quality);
}

std::array<std::string, 2> PantheonDataCenter::GetDoubleQualityEffectName(int32_t quality) {
  return {QualityEffect("StatueMainPanel_SpecialEffects_IconGlowBack", quality),
          QualityEffect("StatueMainPanel_SpecialEffects_IconGlowFront", quality)};
}

std::vector<PantheonPackPartsData> PantheonDataCenter::GetPackPartsDatas() {
  // A copy, so that sorting for this list leaves the mirror's own order alone.
  std::vector<Shared<PartNData>> parts = pantheon->parts.All();
  std::ranges::stable_sort(parts, {}, [](const auto& part) { return part->partCode; });
  std::vector<PantheonPackPartsData> units;
  int32_t listed = 0;
  for (const auto& part : parts) {
    // Each unit of a stack becomes an entry of its own, numbered across all stacks: counts of 2
    // and 3 give the numbers 1 to 5. The limit applies to the total, not to one stack.
    for (int32_t i = 0; i < part->count && listed < kMaxListedUnits; ++i) units.push_back({part, ++listed});
  }
  return units;
}

bool PantheonDataCenter::IsContain(const PantheonPackPartsData& data) {
  return std::ranges::count(pantheon->SelectPartsData, data) > 0;
}

void PantheonDataCenter::AddPartsPackData(const PantheonPackPartsData& data) {
  // Selecting the same unit twice has no effect, so one removal is enough to deselect it.
  if (!IsContain(data)) pantheon->SelectPartsData.push_back(data);
}

void PantheonDataCenter::RemovePartsPackData(const PantheonPackPartsData& data) {
  // The copy matters: data may refer to an element of this very list, and std::erase moves
  // elements while it still compares with the value.
  std::erase(pantheon->SelectPartsData, PantheonPackPartsData(data));
}

void PantheonDataCenter::InitStatueData(const Shared<GC_Show_Pantheon_Info_Msg>& msg) {
  // Type 0 is the player himself; any other type fills the list of the visited player. The chosen
  // list is replaced as a whole.
  Statues& statues = msg->type == 0 ? pantheon->own : pantheon->other;
  statues.clear();
  for (const auto& record : ItemsOf(msg->statueInfoList))
    statues.push_back(MakeShared<PantheonStatue>(record));
  // Sorting by id makes positions, such as the one FirstCanLevelUp returns, independent of the
  // order in the message.
  std::ranges::stable_sort(statues, {}, [](const auto& statue) { return statue->Id(); });
  if (msg->type != 0) {
    // Switched before the panel opens, so that it reads the visited player's statues from the
    // start. Type 0 leaves crtPDT as it is.
    pantheon->crtPDT = PantheonDataType::PDT_Other;
    Open(panels::UIPantheonMainUIPanel);
  }
  JudgePantheonRedPoint();
  Publish(EmDataType::PantheonDataUpdate, {"TRUE"});
}

// Always the player's own statue, also while he looks at another player's.
void PantheonDataCenter::UpdateStatueInfo(const Shared<StatueInfoNData>& sinData) {
  const auto statue = StatueAmong(pantheon->own, sinData->statueId);
  // An update for a statue that the own list lacks is ignored: nothing is added and nothing is
  // published.
  if (!statue) return;
  // The statue object stays and only its record is exchanged, so those who hold the Shared see the
  // new data.
  statue->SetServStatueData(sinData);
  JudgePantheonRedPoint();
  Publish(EmDataType::PantheonDataUpdate, {"TRUE"});
}

void PantheonDataCenter::InitPartData(const Shared<GC_Show_Part_Info_Msg>& msg) {
  constexpr int32_t kHeld = 0;  // a statusType; otherwise the last one of the stack is gone
  // The message is applied as changes: stacks that it does not mention stay as they are.
  for (const auto& part : ItemsOf(msg->partList)) {
    if (part->statusType == kHeld) {
      pantheon->parts.Upsert(part);
    } else {
      pantheon->parts.Remove(part->partKey);
    }
  }
  // Dot and events come after the whole list is applied, so no listener sees it half done. The
  // second event carries the message itself, for those who need the changed stacks and not just
  // the news of a change.
  JudgePantheonRedPoint();
  Publish(EmDataType::PantheonDataUpdate, {"TRUE"});
  Publish(EmDataType::PantheonDecompose, {msg});
}

}  // namespace game
