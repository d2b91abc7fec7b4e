/*
 * Puts a hero's bracketed name into the chat and remembers which key it stands for, so that a chat
 * line can later be traced back to the hero. ShareHero replaces the earlier share, and
 * SharedHeroIn reads it, so one hero at a time is shared.
 */
#include "data/heroes/hero_share.h"

#include "core/lifetime.h"
#include "data/heroes/hero_queries.h"
#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "panels/TalkPanel.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "tables/rows/functions.h"
#include "tables/rows/heroes.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

struct SharedHero {
  int64_t key = 0;
  std::string caption;  // his name in brackets
};
PerLogin<SharedHero> shared_hero;

Ptr<const NewFunctionTemplateVO> ChatFunction() {
  return NewFunctionTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(EmFunctionID::Chat), false);
}

}  // namespace

std::string ChatClosedText() {
  const auto chat = ChatFunction();
  if (!chat) return "";
  // A level condition goes before the wave condition, which is consulted if openLv is 0.
  if (chat->openLv != 0) return TextOf("ChatSystemNotOpen", chat->openLv);
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(chat->openWave, false);
  return wave ? TextOf("ChatSystemNotOpen_Wave", TextOf(wave->levelInfoName)) : "";
}

bool CheckCanShare() {
  // Without a row for the chat there is no condition to fail, so sharing is allowed.
  if (!ChatFunction() || RoleDataCenter::IsFunctionOpened(EmFunctionID::Chat)) return true;
  UIPopTipsManager::PopText(ChatClosedText());
  return false;
}

void ShareHero(int64_t heroKey, bool showSource) {
  EndHeroSharing();
  std::string caption, source_text;
  if (const auto hero = HeroQueries::GetHeroDataByKey(heroKey); hero && hero->heroTmpl) {
    caption = Join("[", TextOf(hero->heroTmpl->nameType), "]");
    const std::string source = Join("HeroSource_", hero->heroServerData->sourceId);
    // A source without a text is left out rather than shown as a bare key such as HeroSource_3.
    if (showSource && HasText(source)) source_text = TextOf(source);
  }
  // The source text is not remembered, so the player may delete it without ending the share.
  Open(panels::TalkPanel, caption + source_text);
  *shared_hero = {heroKey, caption};
}

int64_t SharedHeroIn(std::string_view line) {
  if (line.find(shared_hero->caption) == line.npos) EndHeroSharing();
  return shared_hero->key;
}

void EndHeroSharing() { *shared_hero = {}; }

}  // namespace game
