#pragma once

#include "protocol/record.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/live_values.h"

namespace game {

// Another player's heroes side by side, from any records that speak of heroes. The piece is `HeroRow`.
//
//   heroes->Show(rival->heroBeanList);
class HeroRow : public Component {
 public:
  template <class T>
  void Show(const Shared<List<Shared<T>>>& heroes) {
    shown_ = 0;
    if (heroes) {
      for (const auto& hero : *heroes) Add(*hero);
    }
    copies_.HideFrom(shown_);
  }

 private:
  void Add(const MessageRecord& hero);  // without a row of the table it is left out

  size_t shown_ = 0;
  Copies<HeroPortraitCtrl> copies_;
  Field<HeroPortraitCtrl> sample_{"member"};
};

}  // namespace game
