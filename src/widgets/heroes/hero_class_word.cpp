/*
 * Works out a hero's class in Show, writes its name and keeps the class in class_, from which a
 * later tap builds its tip.
 */
#include "widgets/heroes/hero_class_word.h"

#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "engine/scene/component_class.h"
#include "engine/ui/label.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"

namespace game {

static const ComponentClass<HeroClassWord, &HeroClassWord::OnClick> kClassWordClass;

void HeroClassWord::Show(const HeroTemplateVO& row) {
  class_ = HeroClassOf(row.heroType);
  node().GetComponent<UILabel>()->SetText(MUtils::GetHeroTypeName(class_));
}

// Until Show has run, class_ is 0 and the tip is that of class 0.
void HeroClassWord::OnClick() {
  MUtils::ShowTextTip(MUtils::GetHeroTypeName(class_), MUtils::GetHeroTypeContent(class_), &node());
}

}  // namespace game
