/*
 * Tests the checks themselves: each row of kPlants but the sound one plants a fault in a sound
 * panel, and the checker must report it. The test registers Planted once per row, as "Planted/"
 * and the row's name, and PlantedLayouts supplies the layout altered for that row. Planted looks
 * at its own PanelID to misbehave while opening or, through OnPlantClick, when pressed. The
 * beginning of a row's expected message also decides, in TrialOf, which trial the panel goes
 * through. Two more tests hold CheckStays to a dot that only a login lights and to a player who is
 * signed out.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <map>

#include "core/durations.h"
#include "data/dots/dots.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "data_types/HeroSlotState.h"
#include "data_types/UPDATE_MAIL_LIST.h"
#include "engine/draw/screen.h"
#include "engine/scene/palette.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/port.h"
#include "engine/ui/sprite.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_pages.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/panel_check.h"
#include "panels/stay_check.h"
#include "protocol/arenanew.h"
#include "protocol/charge.h"
#include "protocol/heronew.h"
#include "protocol/role.h"
#include "shell/game_content.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "support/running_game.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/texts/count_down_timer.h"

namespace game {
namespace {

// Answers a tap in the first cell alone. The list in the DeafCell layout is filled with two
// entries, so its second cell stays silent.
struct HalfDeafCell : UISuperGridItemCtrl {
  void OnClick() override {
    if (nDataIndex == 0) RoleCGMessage::CG_Update_Role();
  }
};
const ComponentClass<HalfDeafCell> kHalfDeafCell;

constexpr std::string_view kSecondPage = "Page 2";

// A sound panel, until a fault is planted in it.
class Planted : public UIPanelCtrlBase {
 public:
  // Holds the faults that show on opening; those that need a press are in kPlants. The nodes
  // looked up by path exist only where a row's layout change adds them, hence the test before each
  // use.
  void OnOpen(const Args& args) override {
    label->SetText(args.at(0).As<std::string>());
    // The first opening brings "Hello" and passes; the page registered in the test brings "Page 2"
    // and throws.
    if (PanelID() == "Planted/Torn" && label->Text() == kSecondPage) throw GameError("not expected");
    // Up to a height of 720 this panel is sound, so a trial on an ordinary wide screen finds
    // nothing.
    if (PanelID() == "Planted/Astray" && MainScreen().Size().y > 720) card->node().SetPosition({0, 2000});
    // Worked out once, on opening. At a width of 1728 a new panel puts the card at 432, while one
    // that was open before the resize keeps the quarter of the old width.
    if (PanelID() == "Planted/Askew") card->node().SetPosition({MainScreen().Size().x / 4, 0});
    // The number is copied into the label and nothing watches it, so the label falls behind when
    // the gems change. Outgrown does the same with the level.
    if (PanelID() == "Planted/Stale") label->SetText(Join(RoleDataCenter::Resources().diamond));
    if (PanelID() == "Planted/Outgrown") label->SetText(Join(RoleDataCenter::GetLevel()));
    // Also fixed on opening: once the gems are gone, Faded keeps its old colour and StillOn its
    // enabled button, where a newly opened panel would differ.
    const bool can_pay = RoleDataCenter::Resources().diamond > 0;
    if (PanelID() == "Planted/Faded") label->SetColor(can_pay ? palette::kGain : palette::kLack);
    if (PanelID() == "Planted/StillOn") card->node().GetComponent<UIButton>()->SetEnabled(can_pay);
    if (const auto list = node().Find("card/list"))
      list->GetComponent<UISuperGrid>()->SetInfoList(std::vector{1, 2}, list->Find("cell"));
    // The countdown keeps itself up to date, but the label holds the hour of opening. After a
    // pause of two hours a new panel shows a number higher by 2.
    if (const auto clock = node().Find("card/clock")) {
      clock->GetComponent<UICountDownTimer>()->StartCountDown(Deadline::In(kDay));
      label->SetText(Join(ServerNow() / kHour));
    }
    // Shows a price of 1 gem, whatever the press really costs. Dear relies on the difference.
    if (const auto price = node().Find("card/price"))
      price->GetComponent<PriceCtrl>()->Show({EItemType::Diamond, 0, 1});
    if (const auto award = node().Find("card/award"))
      award->GetComponent<AwardCtrl>()->SetRewardData(MakeRewardData({EItemType::Silver, 0, 99}));
    // Makes its claim before the answer has come and corrects it only in the callback, so a late
    // answer leaves the wrong text standing.
    if (PanelID() == "Planted/Hasty") {
      label->SetText("Nobody has come yet");
      RoleCGMessage::CG_Update_Role(false, {this, [this](const RequestEnd&) { label->SetText("Hello"); }});
    }
    // CountUp changes the label with each drawing although no data changed, so drawing again never
    // gives the same picture.
    if (PanelID() == "Planted/Restarts") Watch({}, &Planted::CountUp);
  }
  void CountUp() { label->SetText(Join(++drawn_)); }
  // Defined below kPlants, because it searches that table, while the table's functions need the
  // complete class.
  void OnPlantClick();
  // Only a target for the Subscription row, which needs a receiver that belongs to the panel.
  void OnData(const Args&) {}

  Field<UILabel> label{"label"};
  Field<UISprite> card{"card"};

 private:
  int drawn_ = 0;
};
// Names OnPlantClick here so that "/:OnPlantClick" in the layout can find it.
const ComponentClass<Planted, &Planted::OnPlantClick> kPlanted;

// The sound layout that all rows start from. A row's change replaces the first place where its
// text occurs, so adding an earlier "label", "UISprite" or "UIButton" here would move the planted
// faults.
constexpr std::string_view kPlantedLayout = R"({"components": [{"type": "Planted"}], "children": [
  {"name": "card", "components": [{"type": "UISprite", "sprite": "ui/card", "width": 300, "height": 100},
                                  {"type": "BoxCollider"}, {"type": "UIButton", "onClick": "/:OnPlantClick"}],
   "children": [{"name": "label", "components": [{"type": "UILabel"}]}]}]})";
constexpr std::string_view kLongText = "Far more words than such a small card has ever had the room for";

// Sound unless the request is refused, so the fault shows in the "refused" trial and not with
// ordinary answers.
void ThrowIfRefused(Planted&) {
  RoleCGMessage::CG_Update_Role(true, [](RequestEnd end) {
    if (end == RequestEnd::Refused) throw GameError("not expected");
  });
}

// An answer that is missing comes once the player has reconnected.
void ThrowIfLate(Planted&) {
  // The time is taken when the request is sent, not when the answer comes. An answer after 5
  // seconds passes; one after 21 throws.
  RoleCGMessage::CG_Update_Role(true, [sent = World::Current().Clock().real_time](RequestEnd) {
    if (World::Current().Clock().real_time > sent + 20) throw GameError("not expected");
  });
}

constexpr int32_t kPouch = 4;  // of gems: a product

// For gems.
void BuyAnArenaTicket(Planted&) { ArenanewCGMessage::CG_BuyChallange_Arenanew(1, true); }

// One planted fault. The name becomes part of the panel's ID and is also the name under which its
// layout is loaded. By default a press does nothing and the layout stays as it is, so a row gives
// only what its fault needs.
struct Plant {
  std::string name;
  // Searched for in the faults found, so signs such as parentheses must be escaped. Its first
  // words must match a name in kNamed if the fault needs a trial other than "with data".
  std::string said;  // a pattern; empty for no fault
  void (*press)(Planted&) = [](Planted&) {};
  std::pair<std::string, std::string> change = {};  // in the layout
};

const Plant kPlants[] = {
    {"Sound", ""},
    {"Throws", "with data, pressing card: .*broken", [](Planted&) { throw GameError("broken"); }},
    {"Crashes", "pressing card: crashes", [](Planted&) { std::abort(); }},
    {"Undrawn", "it has no layout"},
    {"Misspelt", "laid out by itself: label", [](Planted&) {}, {"\"label\"", "\"lable\""}},
    {"Blank",
     "the list card has no items",
     [](Planted&) {},
     {"\"UISprite\"", R"("UIScrollView"}, {"type": "UISuperGrid"}, {"type": "UISprite")"}},
    {"Key", "no text for the key Nowhere", [](Planted&) { TextOf("Nowhere"); }},
    {"ShownKey", "is a key", [](Planted& panel) { panel.label->SetText("hero_level"); }},
    {"NoDate", "1970\" .*a moment that never was",
     [](Planted& panel) { panel.label->SetText("1 Jan 1970"); }},
    {"Moment", "a moment that never was", [](Planted& panel) { panel.label->SetText("1,794,922,658"); }},
    {"Sprite", "ui/nowhere", [](Planted& panel) { panel.card->SetSprite("ui/nowhere"); }},
    {"Noise", "sound 987654", [](Planted&) { UIPort::Get().PlaySound(987654); }},
    {"LongText", "card/label leaves its box", [](Planted& panel) { panel.label->SetText(kLongText); }},
    {"CutText",
     "is cut off",
     [](Planted& panel) { panel.label->SetText(kLongText); },
     {"\"UILabel\"", R"("UILabel", "width": 200, "height": 30, "overflow": "clamp")"}},
    {"TinyText",
     "shrinks too much",
     [](Planted& panel) { panel.label->SetText(kLongText); },
     {"\"UILabel\"", R"("UILabel", "width": 200, "height": 18)"}},
    {"Blocker", "closing: touches stay blocked",
     [](Planted&) { static const BlockToken token = BlockTouches(); }},
    {"Pause", "closing: the game stays paused",
     [](Planted&) { static const PauseToken token = PauseGame(); }},
    {"Subscription", "closing: a subscription",
     [](Planted& panel) {
       // Subscribes and never unsubscribes, so the subscription is still there when the panel
       // closes.
       DynamicDataCenter::Current().RequestData(EmDataType::UPDATE_MAIL_LIST, {&panel, &Planted::OnData},
                                                false);
     }},
    {"Empty", "with empty lists, .*no entry",
     [](Planted&) {
       // Static, so that one delegate serves however often the card is pressed, and it does not
       // depend on the life of the panel.
       static const DynamicDataCenter::DataReceiveDelegate first = [](const Args& args) {
         // Takes for granted that the list has an entry, which holds with ordinary data and fails
         // with empty lists.
         if (args.at(0).As<Shared<GC_Open_Hero_Index_Msg>>()->indexs->empty()) throw GameError("no entry");
       };
       DynamicDataCenter::Current().RequestData(EmDataType::HeroSlotState, first, false, false);
       HeronewCGMessage::CG_Open_Hero_Index();
     }},
    {"Refused", "refused, .*not expected", ThrowIfRefused},
    {"Unanswered", "unanswered, .*not expected", ThrowIfLate},
    {"Doubles",
     "one tap sends twice CG_Update_Role",
     [](Planted&) {
       // Two requests from one press, with nothing in between that waits for the first answer.
       RoleCGMessage::CG_Update_Role();
       RoleCGMessage::CG_Update_Role();
     },
     {"\"UISprite\"", R"("UIIconCtrl"}, {"type": "UISprite")"}},
    {"Thanks", "refused, it says \"Many thanks",
     [](Planted&) {
       // The thanks do not wait for the answer, so they appear even when the request is refused.
       RoleCGMessage::CG_Update_Role();
       UIPopTipsManager::PopText("Many thanks!");
     }},
    {"Forgets",
     "refused, card changes from \"1\" to \"\"",
     [](Planted& panel) {
       // Empties the field right after sending. If the request is refused, what the player had
       // entered is lost.
       RoleCGMessage::CG_Update_Role();
       panel.card->node().GetComponent<UIInput>()->SetValue("");
     },
     {"\"UISprite\"", R"("UIInput"}, {"type": "UISprite")"}},
    {"DeafCell",
     "its second cell answers no tap",
     [](Planted&) {},
     {R"({"name": "label")",
      R"({"name": "list", "components": [{"type": "UIScrollView"}, {"type": "UISuperGrid"}],
       "children": [{"name": "cell", "components": [{"type": "HalfDeafCell"}, {"type": "BoxCollider"},
                                                    {"type": "UISprite", "sprite": "ui/card", "width": 80, "height": 40}]}]},
      {"name": "label")"}},
    {"Squashed",
     "the picture marks/lock at card/picture is drawn 300% as wide",
     [](Planted&) {},
     {R"({"name": "label")",
      R"({"name": "picture", "components": [{"type": "UISprite", "sprite": "marks/lock", "width": 60, "height": 20}]},
      {"name": "label")"}},
    {"Blurred",
     "card/picture is enlarged to [0-9]+% of its pixels",
     [](Planted&) {},
     {R"({"name": "label")",
      R"({"name": "picture", "components": [{"type": "UISprite", "sprite": "marks/lock", "width": 300}]},
      {"name": "label")"}},
    {"DarkTab",
     "no dot on second 2 tells that card",
     [](Planted&) {},
     {R"({"name": "label")",
      R"({"name": "bar", "components": [{"type": "UITabCtrl"}], "children": [
        {"name": "first", "components": [{"type": "UITabCellCtrl"}]},
        {"name": "second", "components": [{"type": "UITabCellCtrl", "attachedPage": "/prize"}]}]},
      {"name": "prize", "active": false, "components": [{"type": "UISprite", "sprite": "ui/card"}, {"type": "UIButton"}],
       "children": [{"name": "caption", "components": [{"type": "UILabel", "text": "Collect"}]}]},
      {"name": "label")"}},
    {"Hasty", "answered late, opening: it says too soon \"Nobody has come yet"},
    {"Stale", "left open, opening: after something else card/label still shows"},
    {"Faded",
     "left open, opening: without money card/label still shows \"Hello #35692C\", opened anew \"Hello "
     "#B02A1E\""},
    {"StillOn", "left open, opening: without money card still shows nothing, opened anew \"\\(off\\)\""},
    {"Sleeps",
     "left open, opening: after a pause of two hours card/label still shows",
     [](Planted&) {},
     {R"({"name": "label")",
      R"({"name": "clock", "components": [{"type": "UILabel"}, {"type": "UICountDownTimer"}]}, {"name": "label")"}},
    {"Outgrown", "left open, opening: after a rise card/label still shows"},
    {"Restarts", "left open, opening: drawn again, card/label shows"},
    {"Dear",
     "paying, pressing card: shows the price 1, but takes [0-9]+ Gems",
     BuyAnArenaTicket,
     {R"({"name": "label")",
      R"({"name": "price", "components": [{"type": "PriceCtrl"}],
       "children": [{"name": "amount", "components": [{"type": "UILabel"}]}]}, {"name": "label")"}},
    {"Poor",
     "paying, pressing card: shows 99 Gold, but gives 0",
     BuyAnArenaTicket,
     {R"({"name": "label")",
      R"({"name": "award", "components": [{"type": "AwardCtrl"}, {"type": "UIIconCtrl"}]}, {"name": "label")"}},
    {"Greedy", "paying, pressing card: buys for whoever only taps on",
     [](Planted&) { ChargeCGMessage::CG_Charge_Direct(kPouch); }},
    {"Paged", "paying, pressing card: takes untold [0-9]+ Gems",
     [](Planted& panel) {
       // The first page says "Hello" and buys nothing, so the purchase is found only if the
       // checker goes on to the second page.
       if (panel.label->Text() == kSecondPage) BuyAnArenaTicket(panel);
     }},
    {"Hurried", "in haste, tapping card: two taps in two places paid 2 times, a single one 1",
     [](Planted&) { ArenanewCGMessage::CG_BuyChallange_Arenanew(1, /*needWait=*/false); }},
    {"Unsettled", "in haste, .*card pays, and lacks", BuyAnArenaTicket, {"UIButton", "UIButton3"}},
    {"Torn", "paying, opening: .*not expected"},
    {"Askew", "resized, opening: resized to 1728x720, card stands at .*, opened anew at"},
    {"Astray", "on a tablet, opening: no finger reaches card"},
};

// The one that finds the fault. A sound panel goes through all, and so does what only differs from the first.
std::string_view TrialOf(const Plant& plant) {
  // The beginnings of messages that name a trial. None is the beginning of another, so their order
  // does not matter.
  constexpr std::string_view kNamed[] = {"with empty lists", "refused", "unanswered", "answered late",
                                         "left open",        "resized", "paying",     "in haste"};
  const auto named =
      std::ranges::find_if(kNamed, [&](std::string_view trial) { return plant.said.starts_with(trial); });
  // An empty result means all trials. "refused, it says" gives "refused", and "pressing card:
  // crashes" matches no name and gives "with data". Astray is taken out by name, since its message
  // begins with "on a tablet", which is not in the list and would send it to "with data".
  return plant.said.empty() || plant.name == "Astray" ? "" : named != std::end(kNamed) ? *named : "with data";
}

// Runs the press of the row whose name fits the panel's ID. For an ID without a row nothing
// happens.
void Planted::OnPlantClick() {
  for (const Plant& plant : kPlants) {
    if (PanelID() == "Planted/" + plant.name) plant.press(*this);
  }
}

// The planted layouts, before the game's own.
class PlantedLayouts : public AssetProvider {
 public:
  explicit PlantedLayouts(GameContent& content) : content_(content) {}

  // The name comes without "Planted/", as in the table. Names not in the table go on to the game's
  // content, and so does Undrawn, which must be left without a layout.
  KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo& type, LoadPriority priority) override {
    const Plant* plant = std::ranges::find(kPlants, name, &Plant::name);
    if (plant == std::end(kPlants) || name == "Undrawn") return content_.Load(name, type, priority);
    std::string text(kPlantedLayout);
    // A row without a change has two empty strings: the first is found at 0 and nothing is
    // replaced. A text that the layout does not hold gives npos, and replace throws
    // std::out_of_range.
    text.replace(text.find(plant->change.first), plant->change.first.size(), plant->change.second);
    std::vector<std::string> errors;
    // The Ref is made from a bare pointer, so the template is kept in layouts_. Being held by
    // unique_ptr, it stays where it is when the vector grows.
    layouts_.push_back(Template::Parse(text, name, {}, errors));
    // Mistakes in an altered layout go to the log instead of vanishing with the local list.
    for (const std::string& error : errors) LogError(error);
    return Ref<Asset>(layouts_.back().get());
  }

 private:
  GameContent& content_;
  std::vector<std::unique_ptr<Template>> layouts_;
};

TEST(PanelCheck, FindsEachPlantedFaultAndNoneInASoundPanel) {
  RunningGame game;
  // Made after the game, whose content it refers to, and therefore destroyed before it.
  const PlantedLayouts layouts(game.Content());
  std::vector<std::string> ids;
  std::map<std::string, std::string> trials;
  for (const Plant& plant : kPlants) {
    // This reference is good until the next emplace_back, which may move the strings; it is not
    // used beyond its own round.
    const std::string& id = ids.emplace_back("Planted/" + plant.name);
    trials[id] = TrialOf(plant);
    PanelClasses::Add(id, ClassOf<Planted>());
    // OnOpen reads args.at(0) as a string, so every planted panel needs this one argument.
    PanelSample(id, {.args = [] { return Args{std::string("Hello")}; }});
  }
  for (const std::string_view id : {"Planted/Paged", "Planted/Torn"})
    PanelPages(id, "keeper", [] { return PanelPages::List{{std::string(kSecondPage)}}; });
  // The trials must all be entered by now, because the checker asks for them through this lambda.
  // Limiting each panel to the trial that finds its fault saves the others.
  auto faults =
      CheckPanels(game, ids, {.jobs = 2, .only = [&](const std::string& id) { return trials[id]; }});
  for (const Plant& plant : kPlants) {
    SCOPED_TRACE(plant.name);
    const std::vector<std::string>& found = faults["Planted/" + plant.name];
    if (plant.said.empty()) {
      EXPECT_THAT(found, testing::IsEmpty());
    } else {
      // One matching fault is enough; a planted fault may cause further ones.
      EXPECT_THAT(found, testing::Contains(testing::ContainsRegex(plant.said)));
    }
  }
}

TEST(StayCheck, FindsADotThatOnlyALoginWorksOut) {
  RunningGame game;
  // Static, so that the lambda below can use it without a capture. The moment lies a quarter of an
  // hour ahead, within the stay: the dot is dark at first and due later, but look runs only after
  // a login.
  static const int64_t ripens = ServerNow() + kHour / 4;
  const auto look = [] { SetDot(EmRedPointType::ChaosBelle, ServerNow() > ripens); };
  EXPECT_THAT(CheckStays(game, {{.player = "keeper", .from = 0, .to = 0.5, .after_login = look}}, 1, false),
              testing::Contains(testing::HasSubstr("only a new login shows lit dot \"ChaosBelle\"")));
}

TEST(StayCheck, SaysThatThePlayerWasSignedOutInPlaceOfAllThatHeMisses) {
  RunningGame game;
  constexpr double kBeforeFive = 16, kAfterFive = 17.1;  // when the new day signs everybody out
  // ElementsAre allows exactly one complaint, so a list of all that differs after the signing out
  // would fail.
  EXPECT_THAT(CheckStays(game, {{.player = "keeper", .from = kBeforeFive, .to = kAfterFive}}, 1, false),
              testing::ElementsAre(testing::HasSubstr("the login has timed out")));
}

}  // namespace
}  // namespace game
