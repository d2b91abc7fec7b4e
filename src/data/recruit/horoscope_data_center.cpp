/*
 * Holds the state of the vow for the login and answers questions about its slots, choices and
 * chances. The init answer fills the board and, from it, the choices for the hero and artifact
 * slots; a replace answer then changes one slot in place. A draw answer stores its rewards and
 * opens the reward panel. Names, effects and rates are looked up in the tables on each request, so
 * the list of chances follows the board as it stands.
 */
#include "data/recruit/horoscope_data_center.h"

#include "core/lifetime.h"
#include "data/heroes/hero_data.h"
#include "data/heroes/hero_follower.h"
#include "data/items/item_info.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/HoroscopeAwardResult.h"
#include "data_types/HoroscopeInit.h"
#include "data_types/HoroscopeOpenState.h"
#include "data_types/HoroscopeReplaceAward.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/HoroscopeBagPanel.h"
#include "panels/HoroscopeRewardPanel.h"
#include "protocol/answers.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/wish_draws.h"

namespace game {
namespace {

using VowGroup = vowRewardGroupTemplateVO;

PerLogin<HoroscopeState> vow;

// Collects what the slot at this position may hold, numbered from 0 in the order of its reward
// list. A position that is not on the board gives an empty list.
std::vector<Shared<HoroscopeReplaceAwardData>> ChoicesOfSlot(int32_t position) {
  std::vector<Shared<HoroscopeReplaceAwardData>> choices;
  const auto slot = HoroscopeDataCenter::GetAwardBean(position);
  if (!slot) return choices;
  for (const auto& reward : *slot->rewardList) {
    auto choice = MakeShared<HoroscopeReplaceAwardData>();
    choice->index = static_cast<int32_t>(choices.size());
    choice->data = reward;
    choice->FindTemplates();
    choices.push_back(std::move(choice));
  }
  return choices;
}

Shared<HoroscopeLottoProbData> ChanceLine(const Shared<RewardData>& reward, int32_t rate) {
  auto line = MakeShared<HoroscopeLottoProbData>();
  line->name = GetCommonItemInfo(reward->rewardKind, reward->rewardId).myName;
  line->count = reward->rewardCount;
  // The cast comes before the division to keep the fraction: a rate of 1250 becomes 12.5, not 12.
  line->rate = static_cast<float>(rate) / 100;
  line->data = reward;
  return line;
}

// The slot must already hold a reward, since its id is read without a check.
int32_t RateOfSlot(const VowIndexInfoBean& slot) {
  return HoroscopeDataCenter::GetItemRate(slot.reward->rewardId, slot.group);
}

const AnswerHandlers kVowHandlers{HoroscopeDataCenter::ReceiveHoroscopeInitMessage,
                                  HoroscopeDataCenter::ReceiveHoroscopeReplaceAwardMessage,
                                  HoroscopeDataCenter::ReceiveHoroscopeAwardResultMessage,
                                  HoroscopeDataCenter::ReceiveHoroscopeOpenStateMessage};

// The flag is read whenever the follower asks, so ShowDraws() takes effect at once without another
// registration.
const Registered<HeroFollower> kHoroscopeReveal{{.shows_new = [] { return vow->IsHoroscope; }}};

}  // namespace

// Fills the templates by kind. An artifact also takes the hero template of its owner, so that both
// kinds can be filtered by camp; other kinds leave both templates as they were, null in a new
// choice.
void HoroscopeReplaceAwardData::FindTemplates() {
  if (!data) return;
  const auto kind = static_cast<EItemType>(data->rewardKind);
  if (kind == EItemType::Hero) heroTemplate = HeroTemplateVODataCenter::GetTemplateVO(data->rewardId, true);
  if (kind != EItemType::Artifact) return;
  artifactTemplate = ArtifactTemplateVODataCenter::GetTemplateVO(data->rewardId, true);
  if (artifactTemplate)
    heroTemplate = HeroTemplateVODataCenter::GetTemplateVO(artifactTemplate->ownHero, true);
}

// A choice without a hero template belongs to no camp and never matches.
bool HoroscopeReplaceAwardData::MatchCondition(int32_t campType) const {
  return heroTemplate && heroTemplate->campType == campType;
}

HoroscopeState& HoroscopeDataCenter::State() { return *vow; }

void HoroscopeDataCenter::ReceiveHoroscopeInitMessage(const Shared<GC_Show_VowDetail_Msg>& msg) {
  vow->RefreshTime = msg->refreshEndTime;
  // This has to precede the two lists of choices, because ChoicesOfSlot() finds its slot by
  // searching awardList. The slots themselves are shared with the message, not cloned.
  vow->awardList = *msg->vowIndexInfoList;
  vow->heroReplaceAwardList = ChoicesOfSlot(HERO_POSITION);
  vow->artifactReplaceAwardList = ChoicesOfSlot(ARTIFACT_POSITION);
  Publish(EmDataType::HoroscopeInit, {msg});
}

void HoroscopeDataCenter::ReceiveHoroscopeReplaceAwardMessage(
    const Shared<GC_Vow_Switch_AwardData_Msg>& msg) {
  // UpdateReplaceAward() takes the slot from this field, so it must be set first.
  vow->ReplaceAwardPosition = msg->index;
  UpdateReplaceAward(msg->newRewardData, msg->newGroup);
  Publish(EmDataType::HoroscopeReplaceAward, {msg});
  CloseLocalPanel(panels::HoroscopeBagPanel);
}

void HoroscopeDataCenter::ReceiveHoroscopeAwardResultMessage(const Shared<GC_Vow_Luck_Draw_Msg>& msg) {
  // Stored before the panel opens, so that the rewards can be read from the state by then.
  vow->lottoRewardList = *msg->addRewardDataList;
  Publish(EmDataType::HoroscopeAwardResult, {msg});
  Open(panels::HoroscopeRewardPanel);
}

// Only status 1 counts as open. The toast raised here is for a player who passes the function
// check; for others the tips are left to that check.
bool HoroscopeDataCenter::CheckOpen() {
  if (vow->HoroscopeOpenState == 1) return true;
  // The vow may pause although the player has reached it.
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Horoscope)) Toast("function_closed");
  return false;
}

// The payload says whether the city marks the vow as new.
void HoroscopeDataCenter::ReceiveHoroscopeOpenStateMessage(const Shared<GC_Vow_Open_Status_Msg>& msg) {
  vow->HoroscopeOpenState = msg->status;
  // Status 1 with a stored 0 gives the payload 1, while any other stored value gives 0. The
  // preference is not written here, so the mark returns with each open answer until it changes.
  const bool is_new = msg->status == 1 && PlayerPreferEntries::HoroscopeOpen.Get() == 0;
  Publish(EmDataType::HoroscopeOpenState, {is_new ? 1 : 0});
}

void HoroscopeDataCenter::UpdateReplaceAward(const Shared<RewardData>& data, int32_t group) {
  const auto slot = GetAwardBean(vow->ReplaceAwardPosition);
  if (!slot) return;
  // The slot is shared with awardList, so writing to it updates the board and with it the rates,
  // which depend on both group and reward. The lists of choices stay as the init answer built
  // them.
  slot->group = group;
  slot->reward = data;
}

Shared<VowIndexInfoBean> HoroscopeDataCenter::GetAwardBean(int32_t position) {
  return FirstWhere(vow->awardList, [&](const auto& slot) { return slot->index == position; });
}

Shared<RewardData> HoroscopeDataCenter::GetRewardDataByPosition(int32_t pos) {
  const auto slot = GetAwardBean(pos);
  return slot ? slot->reward : nullptr;
}

// Rewards are compared by id alone, without kind or count. If the third choice has the id, the
// result is 2; a result of 0 can mean the first choice as well as no match.
int32_t HoroscopeDataCenter::GetDataIndex(int32_t tab, const HoroscopeReplaceAwardData& data) {
  if (tab != HERO_POSITION && tab != ARTIFACT_POSITION) return 0;
  const auto same =
      FirstWhere(tab == HERO_POSITION ? vow->heroReplaceAwardList : vow->artifactReplaceAwardList,
                 [&](const auto& choice) { return choice->data->rewardId == data.data->rewardId; });
  return same ? same->index : 0;
}

// Looks in the vow groups first and falls back on the random goods. With group 3 the row must
// match both item and group; with group 0 the first row for the item will do. An item in neither
// table has rate 0.
int32_t HoroscopeDataCenter::GetItemRate(int32_t itemId, int32_t group) {
  const auto row = group == 0 ? GetVowTemplate(itemId)
                              : FirstBy<&VowGroup::itemId, &VowGroup::rewardGroupId>(itemId, group);
  // A row whose rate is 0 does not settle the matter: if the goods table has 300 for the item, the
  // result is 300, that is 3 percent.
  if (row && row->refreshFalse != 0) return row->refreshFalse;  // which holds the rate
  const auto goods = FirstBy<&vowRandomGoodsTemplateVO::itemId>(itemId);
  return goods ? goods->refreshFalse : 0;
}

// Slots with 2500 and 1250 add up to 3750, or 37.5 percent; the sum is not scaled to a whole.
int32_t HoroscopeDataCenter::GetTotalRate() {
  int32_t total = 0;
  for (const auto& slot : vow->awardList) total += RateOfSlot(*slot);
  return total;
}

std::vector<Shared<HoroscopeLottoProbData>> HoroscopeDataCenter::GetLottoProbListData() {
  std::vector<Shared<HoroscopeLottoProbData>> lines;
  for (const auto& slot : vow->awardList) lines.push_back(ChanceLine(slot->reward, RateOfSlot(*slot)));
  return lines;
}

Ptr<const vowRewardGroupTemplateVO> HoroscopeDataCenter::GetVowTemplate(int32_t itemId) {
  return FirstBy<&VowGroup::itemId>(itemId);
}

// Unlike the overload by item id, this one needs kind, id and count to match, so the same item in
// another amount can have another effect. If no such row exists or its effect is empty, the random
// goods are searched by id alone, and the last resort is an empty string.
std::string HoroscopeDataCenter::GetVowTemplate(const RewardData& data) {
  const auto row = FirstBy<&VowGroup::itemType, &VowGroup::itemId, &VowGroup::num>(
      data.rewardKind, data.rewardId, data.rewardCount);
  if (row && !row->effect.empty()) return std::string(row->effect);
  const auto goods = FirstBy<&vowRandomGoodsTemplateVO::itemId>(data.rewardId);
  return goods ? std::string(goods->effect) : "";
}

}  // namespace game
