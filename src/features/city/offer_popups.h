#pragma once

#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "engine/task.h"

namespace game::city {

// What opens by itself in the city waits for this: that nothing covers it, no lesson speaks, and nothing else
// has opened by itself since the player came there. That may be at once.
KXTask<> RoomForPopUp();
void NotePopUp(bool covers_city = false);  // one opens now
bool HadPopUp();                           // since he came
void BeginVisit();                         // he comes to the city
void EndCover();  // nothing covers the city any more: he is back, unless that was a pop-up

// Opens offers by themselves while the player is in the city. Its subscriptions end with it.
class OfferPopups : public Object {
 public:
  explicit OfferPopups(bool from_login);

 private:
  KXTask<> WelcomeBack();
  void CheckIfOpenLimitActivityPanel(const Args&);
  KXTask<> ShowLimitedOffers();
  void ShowStageGift(const Args& paras);
  KXTask<> ShowStageGiftOfLogin();

  bool waits_ = false;  // for room, with new limited offers
};

}  // namespace game::city
