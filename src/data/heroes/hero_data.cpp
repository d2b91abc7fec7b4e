/*
 * Builds a hero, reading the record's id before the record is moved.
 */
#include "data/heroes/hero_data.h"

namespace game {

HeroData::HeroData(Shared<HeroAttributeBean> record)
    : heroTmpl(HeroTemplateVODataCenter::GetTemplateVO(record->heroId, true)),
      heroServerData(std::move(record)) {}

}  // namespace game
