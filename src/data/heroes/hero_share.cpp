#include "data/heroes/hero_share.h"

#include "core/lifetime.h"
#include "data/heroes/hero_queries.h"
#include "data/role/role_data_center.h"
#include "panels/TalkPanel.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "tables/rows/functions.h"
#include "tables/rows/heroes.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

PerLogin<int64_t> shared_hero_key;

Ptr<const NewFunctionTemplateVO> ChatFunction() {
  return NewFunctionTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(EmFunctionID::Chat), false);
}

}  // namespace

std::string ChatClosedText() {
  const auto chat = ChatFunction();
  if (!chat) return "";
  if (chat->openLv != 0) return TextOf("ChatSystemNotOpen", chat->openLv);
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(chat->openWave, false);
  return wave ? TextOf("ChatSystemNotOpen_Wave", TextOf(wave->levelInfoName)) : "";
}

bool CheckCanShare() {
  if (!ChatFunction() || RoleDataCenter::IsFunctionOpened(EmFunctionID::Chat)) return true;
  UIPopTipsManager::PopText(ChatClosedText());
  return false;
}

void ShareHero(int64_t heroKey, bool showSource) {
  *shared_hero_key = 0;
  std::string text;
  if (const auto hero = HeroQueries::GetHeroDataByKey(heroKey); hero && hero->heroTmpl) {
    text = Join("[", TextOf(hero->heroTmpl->nameType), "]");
    const int32_t source = hero->heroServerData->sourceId;
    if (showSource && source > 0) text += TextOf(Join("HeroSource_", source));
  }
  Open(panels::TalkPanel, text);
  *shared_hero_key = heroKey;
}

int64_t& shareHeroKey() { return *shared_hero_key; }

}  // namespace game
