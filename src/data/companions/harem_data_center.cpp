#include "data/companions/harem_data_center.h"

#include "core/lifetime.h"
#include "data/heroes/hero_texts.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "protocol/answers.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/skins.h"

namespace game {
namespace {

PerLogin<HaremState> harem;

void GC_Show_Harem_Info(const Shared<GC_Show_Harem_Info_Msg>& answer) {
  harem->HaremListdata = *answer->harems;
  Publish(EmDataType::Show_Harem_Info, {answer});
}

void GC_Harem_Interact(const Shared<GC_Harem_Interact_Msg>& answer) {
  for (const auto& held : harem->HaremListdata) {
    const int32_t gained = answer->harems->favor - held->favor;
    if (held->haremId == answer->harems->haremId && gained > 0) {
      Toast("Harem_ReceiveFavor", gained);
    }
  }
  Publish(EmDataType::Harem_Interact, {answer});
}

const AnswerHandlers kHaremHandlers{GC_Show_Harem_Info, GC_Harem_Interact};

}  // namespace

HaremState& HaremDataCenter::State() { return *harem; }

std::vector<int32_t> HaremDataCenter::GetHaremHeroList() {
  std::vector<int32_t> ids;
  for (const auto& companion : harem->HaremListdata) {
    if (companion->haremStatu == 1) ids.push_back(companion->haremId);
  }
  return ids;
}

std::string HaremDataCenter::GetAttributeName(HaremSkillType hstype) {
  return BonusAttributeName(static_cast<int32_t>(hstype));
}

void HaremDataCenter::OnHeroRevealed(int32_t heroId) {
  if (HaremTemplateVODataCenter::CheckHasID(heroId) &&
      RoleDataCenter::IsFunctionOpened(EmFunctionID::Harem)) {
    harem->newHaremHeroId = heroId;
  }
}

}  // namespace game
