#pragma once

namespace game {

struct ItemTemplateVO;

bool WaitsToBeOpened(const ItemTemplateVO& item);  // a gift, or a chest of crest gear
bool HasFragmentsToCompose();                      // of a hero, an artifact or a skin
// The bag's first tab, while it holds gifts to open, and the city's bag button, while any of the tabs is lit.
void CheckBagDots();
void CheckEquipmentToCompose();  // for copies that can be made into better equipment

}  // namespace game
