/*
 * Lets scripts listen to the red dots, send dot events and ask for dots to be checked again.
 * Listening returns a DotListener whose owner object is registered along with the handler, so the
 * handler's life is tied to that listener. The RedPointManager table forwards script calls to the
 * manager or to the free functions of the data modules.
 */
#include "data/activities/activity_dots.h"
#include "data/club/club_data_center.h"
#include "data/hall/blue_diamond.h"
#include "data/role/city_dots.h"
#include "data/role/role_looks.h"
#include "data/shop/shop_dots.h"
#include "data/tasks/daily_tasks.h"
#include "framework/ui_context.h"
#include "scripting/binding.h"

// The dots for scripts: the red marks on buttons behind which there is something new.
namespace game::scripting {
namespace {

// Asks for the current context at each use, so no reference to an earlier context's manager is
// kept.
RedPointManager& Dots() { return UiContext::Current().redPoints; }

// Owns a script's callback, which ends with it. The prelude keeps it for as long as the script listens.
struct DotListener : Record {
  // It has no content; its lifetime alone is the link between the listener and its registration.
  struct Owner : Object {};
  std::unique_ptr<Owner> owner = std::make_unique<Owner>();
};

// Ends the listening at once, even if a script still holds the listener. Calling it again changes
// nothing, since the pointer is already null.
const BoundClass kBoundListener(IsA<DotListener>,
                                {{"End", [](DotListener& listener) { listener.owner = nullptr; }}});

const BoundModule kDotHost(
    "Host", {{"ListenToDot",
              [](std::string key, Callback<const Payload&> handler) {
                // The dispatcher gets a plain pointer to the owner, while the listener holds the
                // owner itself. If the returned listener is dropped, the owner is destroyed with
                // it.
                const auto listener = MakeShared<DotListener>();
                Dots().eventDispatcher.RegisterEvent(
                    key, {listener->owner.get(), [handler](const Payload& payload) { handler(payload); }});
                return listener;
              }},
             {"ListenToPanelClose",
              [](Callback<const std::string&> handler) {
                // Works as ListenToDot does, but takes no key: the handler receives the id of the
                // panel and has to pick out the ones it cares about.
                const auto listener = MakeShared<DotListener>();
                Dots().panelCloseDelegate.Add(
                    {listener->owner.get(), [handler](const std::string& id) { handler(id); }});
                return listener;
              }},
             {"DispatchDot",
              [](std::string key, Payload payload) { Dots().eventDispatcher.DispatchEvent(key, payload); }},
             {"DotData", [](std::string key) { return Dots().eventDispatcher.GetData(key); }}});

const BoundModule kDotChecks("RedPointManager",
                             {{"IsShowRedPoint", [] { return IsShowRedPoint(); }},
                              {"OperationActiviyModeExchange",
                               [](int activityId, int isLight) {
                                 // Both arguments are integers, so a fraction throws. An omitted
                                 // isLight arrives as 0.
                                 Dots().OperationActiviyModeExchange(activityId, isLight);
                               }},
                              {"DispatcherResetGiftBagRedPoint",
                               [](bool isClubChat, bool isClubIcon) {
                                 // The flags are independent: with both set both dots are lit,
                                 // with neither nothing happens. Scripts pass the chat flag first,
                                 // although the icon is handled first.
                                 if (isClubIcon) ShowGiftBagDot();
                                 if (isClubChat) LightClubChatDot();
                               }},
                              {"DispatchAllTaskRedPoint", [] { DispatchAllTaskRedPoint(); }},
                              {"DispatchOperationActivityTab", [] { DispatchOperationActivityTab(); }},
                              {"CheckMainCityShopCloseRP", [] { CheckMainCityShopCloseRP(); }},
                              {"CheckHeadIcon", [] { CheckHeadIcon(); }},
                              {"CheckHeadFrame", [] { CheckHeadFrame(); }},
                              {"CheckHeroFigureRedpoint", [] { Dots().CheckHeroFigureRedpoint(); }},
                              {"CheckBlueDiamondGiftbagRedpoint",
                               [](std::vector<Shared<RedPointInfo>> entries) {
                                 // An omitted list becomes an empty one, so the check still runs.
                                 // The entries are shared with the script, not copied; only the
                                 // vector is moved.
                                 CheckBlueDiamondGiftbagRedpoint(RedPointList(std::move(entries)));
                               }},
                              {"MysteryShopFreeOpen", [] {}}});  // that shop has no dot

}  // namespace
}  // namespace game::scripting
