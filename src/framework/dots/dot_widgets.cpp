/*
 * Lights and darkens dots by the news published under their keys. Register() gives the dispatcher
 * one News for each key; a payload reaches News::Hear(), passes through the dot's Read() to the
 * reader of its rule, and comes back as on, off or unchanged. Each News keeps its own answer, and
 * the dot shows while any of them is lit. A closing panel can put the dot out, but the dot stays
 * registered and later news can light it again.
 */
#include "framework/dots/dot_widgets.h"

#include <algorithm>

#include "core/split.h"
#include "engine/scene/component_class.h"
#include "framework/layout/completion.h"
#include "framework/layout/paper.h"
#include "framework/panels/panel_ports.h"
#include "framework/ui_context.h"
#include "panels/UITaskNewPanel.h"

namespace game {
namespace {

using Closes = DotRule::Closes;
using Light = DotRule::Light;
using Subscribes = DotRule::Subscribes;

// Game functions, by their ids in the table NewFunctionTemplateVO.
constexpr int kDotFunction = 199;

Light On(bool lit) { return lit ? Light::On : Light::Off; }

// Dots show once their own game function is open.
Light Gated(bool lit) { return On(lit && PanelPorts::Get().IsFunctionOpened(kDotFunction)); }

bool IsEmpty(const Payload& paras) { return !paras || paras->empty(); }
// This and IsLit() look at the first value, so callers rule out a null or empty payload before
// them.
bool IsCount(const Payload& paras) { return paras->At(0).Is<int32_t>(); }
// A first value that isn't an int32_t counts as 0, so it is unlit.
bool IsLit(const Payload& paras) { return paras->At(0).Or<int32_t>(0) >= 1; }

// The server's entries; null if the payload is something else or has none.
Shared<RedPointList> Entries(const Payload& paras) {
  if (IsEmpty(paras)) return nullptr;
  // A value of another type gives a null list here, which ends up like an empty one.
  const auto entries = paras->At(0).Or(Shared<RedPointList>());
  return entries && !entries->empty() ? entries : nullptr;
}

// All five have to match. SetParams(7) leaves the rest at 0, so it fits an entry of 7, 0, 0, 0, 0
// but not one of 7, 1, 0, 0, 0.
bool IsFor(const RedPointInfo& entry, const RedPointWidget& dot) {
  return dot.params == std::array{entry.param1, entry.param2, entry.param3, entry.param4, entry.param5};
}

// Whether the list of subjects behind the flag has this one.
bool Names(const Payload& paras, const Value& subject) {
  // A cell without a subject is never named. The flag in the first value isn't looked at here;
  // readers that care about it call IsLit() themselves.
  if (subject.IsNone() || paras->size() < 2) return false;
  const auto subjects = paras->At(1).Or(Shared<List<Value>>());
  return subjects && std::ranges::find(*subjects, subject) != subjects->end();
}

Light ReadCount(RedPointWidget&, const Payload& paras) {
  if (IsEmpty(paras)) return Light::Off;
  // A payload that isn't a count leaves the dot as it was, while an empty one puts it out.
  return IsCount(paras) ? Gated(IsLit(paras)) : Light::Unchanged;
}

Light ReadServer(RedPointWidget&, const Payload& paras) {
  if (IsEmpty(paras)) return Light::Off;
  if (IsCount(paras)) return Gated(IsLit(paras));
  const auto entries = Entries(paras);
  // Only the first entry decides; a lit one further down the list has no effect.
  return entries ? Gated(entries->At(0)->isLight == 1) : Light::Off;
}

Light ReadServerActivity(RedPointWidget& dot, const Payload& paras) {
  const auto entries = Entries(paras);
  if (!entries) return Light::Off;
  // Has to run before the search, since it brings the ids up to date that the entries are compared
  // with. With `activityIDs` {3, 5}, a lit entry whose param1 is 5 lights the dot; an unlit one
  // doesn't.
  dot.mUpdateDataCallback();
  return On(std::ranges::any_of(*entries, [&](const auto& entry) {
    return entry->isLight == 1 && std::ranges::find(dot.activityIDs, entry->param1) != dot.activityIDs.end();
  }));
}

Light ReadServerCondition(RedPointWidget& dot, const Payload& paras) {
  if (IsEmpty(paras)) return Light::Off;
  // A plain count skips the check of the dots' game function, which the list below has to pass.
  if (IsCount(paras)) return On(IsLit(paras));
  const auto entries = Entries(paras);
  if (!entries) return Light::Off;
  // The first entry that fits decides, even if a later one with the same params is lit.
  const auto own = std::ranges::find_if(*entries, [&](const auto& entry) { return IsFor(*entry, dot); });
  return own == entries->end() ? Light::Off : Gated((*own)->isLight == 1);
}

// An entry is enough, lit or not.
Light ReadServerDetail(RedPointWidget& dot, const Payload& paras) {
  // Comes before any look at the payload, so a dot that can't handle news keeps its state even
  // when the payload is empty.
  if (!dot.canHandleRedPoint) return Light::Unchanged;
  const auto entries = Entries(paras);
  return On(entries && std::ranges::any_of(*entries, [&](const auto& entry) { return IsFor(*entry, dot); }));
}

Light ReadHeroEquip(RedPointWidget& dot, const Payload& paras) {
  if (IsEmpty(paras)) return Light::Off;
  // Two or three values are read alike: the subject has to be in the list, whatever the flag says.
  // Other sizes change nothing.
  return paras->size() == 2 || paras->size() == 3 ? On(Names(paras, dot.Subject())) : Light::Unchanged;
}

Light ReadFlaggedSubject(RedPointWidget& dot, const Payload& paras) {
  // Unlike in the readers that answer Unchanged, a payload of the wrong size puts the dot out.
  return On(paras && paras->size() == 2 && IsLit(paras) && Names(paras, dot.Subject()));
}

Light ReadStrongHero(RedPointWidget& dot, const Payload& paras) {
  return On(!IsEmpty(paras) && Names(paras, dot.Subject()));
}

Light ReadEquipFragment(RedPointWidget& dot, const Payload& paras) {
  if (IsEmpty(paras)) return Light::Off;
  // Without a subject the dot keeps its state here, whereas ReadOrnament() turns it off.
  if (paras->size() != 2 || dot.Subject().IsNone()) return Light::Unchanged;
  return On(Names(paras, dot.Subject()));
}

Light ReadListContains(RedPointWidget& dot, const Payload& paras) {
  if (IsEmpty(paras)) return Light::Off;
  // Compares with `containId`, which the owner sets, and not with the subject of the cell.
  return paras->size() == 2 ? On(IsLit(paras) && Names(paras, dot.containId)) : Light::Unchanged;
}

Light ReadOrnament(RedPointWidget& dot, const Payload& paras) {
  if (IsEmpty(paras)) return Light::Off;
  return paras->size() == 2 ? On(Names(paras, dot.Subject())) : Light::Unchanged;
}

Light ReadNewFunction(RedPointWidget&, const Payload& paras) { return On(!IsEmpty(paras) && IsLit(paras)); }
// Any entry will do, whatever its isLight says.
Light ReadTask(RedPointWidget&, const Payload& paras) { return On(Entries(paras) != nullptr); }
Light ReadNothing(RedPointWidget&, const Payload&) { return Light::Unchanged; }

}  // namespace

namespace dots {
// OnWake() acts on WhenMade alone. Register() doesn't look at this value, so an owner can still
// call it for a dot marked WhenTold or Never.
const DotRule kCount = {Subscribes::WhenMade, Closes::AnyNamed, ReadCount};
const DotRule kServer = {Subscribes::WhenMade, Closes::ItsPanel, ReadServer};
const DotRule kServerActivity = {Subscribes::WhenMade, Closes::ItsPanel, ReadServerActivity};
const DotRule kServerCondition = {Subscribes::WhenMade, Closes::ItsPanel, ReadServerCondition};
const DotRule kServerDetail = {Subscribes::WhenMade, Closes::ItsPanel, ReadServerDetail};
const DotRule kHeroEquip = {Subscribes::WhenMade, Closes::Never, ReadHeroEquip};
const DotRule kHeroFragment = {Subscribes::WhenMade, Closes::Never, ReadFlaggedSubject};
const DotRule kPurpleHero = {Subscribes::WhenTold, Closes::Never, ReadFlaggedSubject};
const DotRule kStrongHero = {Subscribes::Never, Closes::Never, ReadStrongHero};
const DotRule kEquipFragment = {Subscribes::Never, Closes::Never, ReadEquipFragment};
const DotRule kListContains = {Subscribes::Never, Closes::Never, ReadListContains};
const DotRule kOrnament = {Subscribes::WhenMade, Closes::Never, ReadOrnament};
const DotRule kNewFunction = {Subscribes::WhenMade, Closes::Never, ReadNewFunction};
const DotRule kTask = {Subscribes::WhenTold, Closes::Never, ReadTask};
const DotRule kNothing = {Subscribes::Never, Closes::Never, ReadNothing};
// Reads like kNewFunction but also goes out when its panel closes.
const DotRule kActivity = {Subscribes::WhenMade, Closes::ItsPanel, ReadNewFunction};
}  // namespace dots

static const ComponentClass<UIRedPoint> k1("UIRedPoint");
static const ComponentClass<UIRedPointServer> k2("UIRedPointServer");
static const ComponentClass<UIRedPointServerActivity> k3("UIRedPointServerActivity");
static const ComponentClass<UIRedPointServerCondition> k4("UIRedPointServerCondition");
static const ComponentClass<UIRedPointServerDetail> k5("UIRedPointServerDetail");
static const ComponentClass<UIRedPointHeroEquip> k6("UIRedPointHeroEquip");
static const ComponentClass<UIRedPointHeroFragment> k7("UIRedPointHeroFragment");
static const ComponentClass<UIRedPointPurpleHero> k8("UIRedPointPurpleHero");
static const ComponentClass<UIRedPointPvpHaveStorngHero> k9("UIRedPointPvpHaveStorngHero");
static const ComponentClass<UIRedPointEquipFragment> k10("UIRedPointEquipFragment");
static const ComponentClass<UIRedPointListContains> k11("UIRedPointListContains");
static const ComponentClass<UIRedPointOrnementPackItem> k12("UIRedPointOrnementPackItem");
static const ComponentClass<UIRedPointList> k13("UIRedPointList");
static const ComponentClass<UIRedPointBlackMarket> k14;

static const ComponentClass<DotMark> k18;

// Builds a row with a caption on the left and a working dot on the right. The box starts 40 before
// the right edge and is 26 wide, which leaves 14, the same margin as the caption has. `row.type`
// has to be a kind of RedPointWidget, or the cast throws std::bad_cast.
static const FieldPiece kPiece(ClassOf<RedPointWidget>(), 44, [](const FieldPiece::Row& row) -> Component& {
  paper::Sheet(row.node, "strip", "ui/well", {0, 0, row.width, row.height});
  paper::Text(row.node, "caption", {14, 0, row.width / 2, row.height}, Caption(row.field), paper::Type::Text,
              20, paper::kQuietText);
  Node& holder = paper::Box(row.node, row.field, {row.width - 40, 9, 26, 26});
  auto& dot = dynamic_cast<RedPointWidget&>(holder.AddComponent(row.type));
  dot.redPointImage = &paper::Sheet(holder, "dot", "ui/dot", {0, 0, 26, 26}).node();
  return dot;
});

void RedPointWidget::OnWake() {
  // Dark first: Register() may light the dot at once with the last news, and that must not be
  // undone.
  Show(false);
  if (isEnabled && Rule().subscribes == Subscribes::WhenMade) Register();
}

void RedPointWidget::OnDestroy() {
  // UnRegister() needs the context, which may already be gone when the dot is destroyed.
  if (UiContext::Exists()) UnRegister();
}

void RedPointWidget::Register() {
  // Lets a dot be registered again with other keys without hearing the old ones.
  UnRegister();
  RedPointManager& manager = UiContext::Current().redPoints;
  for (const std::string_view key : Split(eventkey, ',', EmptyPieces::Dropped))
    news_.emplace_back(*this, KnownDotKey(std::string(key)));
  if (news_.empty()) return;
  if (Rule().closes != Closes::Never) manager.panelCloseDelegate.AddOnce(this, &RedPointWidget::OnPanelClose);
  // Done only when the list is complete, since Hear() may come at once and looks through all of
  // `news_`. The dispatcher gets the address of each News, which a std::list keeps valid as it
  // grows.
  for (News& news : news_) manager.eventDispatcher.RegisterEvent(news.key, {&news, &News::Hear});
}

void RedPointWidget::UnRegister() {
  RedPointManager& manager = UiContext::Current().redPoints;
  manager.panelCloseDelegate.Remove(this, &RedPointWidget::OnPanelClose);
  // Uses the key stored in each News, so it works after `eventkey` has changed. The handlers have
  // to go before clear() destroys what they point to.
  for (News& news : news_) manager.eventDispatcher.UnRegisterEvent(news.key, {&news, &News::Hear});
  news_.clear();
}

void RedPointWidget::News::Hear(const Payload& paras) {
  const Light light = dot.Read(paras);
  if (light == Light::Unchanged) return;
  // The lock is checked as the news comes. A locked function makes this key dark, but the dot
  // still shows if another key is lit.
  lit = light == Light::On && (dot.function == 0 || PanelPorts::Get().IsFunctionOpened(dot.function));
  dot.Show(std::ranges::any_of(dot.news_, &News::lit));
}

void RedPointWidget::Show(bool lit) {
  if (redPointImage) redPointImage->SetActive(lit);
}

void RedPointWidget::OnPanelClose(const std::string& id) {
  if (panelName.empty()) return;
  // With a panelName of "BagPanel,ShopPanel", closing "BagPanel" puts out an AnyNamed dot but not
  // an ItsPanel one, which needs the whole name to be equal.
  const bool is_meant =
      Rule().closes == Closes::AnyNamed ? panelName.find(id) != std::string::npos : panelName == id;
  if (!is_meant) return;
  // Cleared for every key, or the next news on one of them would light the dot again through an
  // old answer of another.
  for (News& news : news_) news.lit = false;
  Show(false);
}

Value RedPointWidget::Subject() const {
  for (Component* component : node().Components()) {
    // The first component that is a DotSubject wins. Without one the result is an empty Value,
    // which Names() turns down.
    if (const auto* cell = dynamic_cast<DotSubject*>(component)) return cell->Subject();
  }
  return {};
}

void FollowDots(Node& cell, std::string_view keys) {
  const auto dot = cell.GetComponentInChildren<RedPointWidget>(Inactive::Include);
  if (!dot) return LogError(cell.Name(), " has no dot for ", keys);
  // The cell may still show the state of its former use, and Register() alone doesn't darken it
  // when the new keys have no news.
  dot->Show(false);
  dot->eventkey = std::string(keys);
  dot->Register();
}

Light UIRedPointBlackMarket::Read(const Payload& paras) {
  if (IsEmpty(paras)) return Light::Off;
  // The reverse of ReadServer(): here the count goes unchecked and the list needs the open
  // function, and any entry is enough, lit or not. The rule of kServer still decides when the dot
  // registers and closes.
  return IsCount(paras) ? On(IsLit(paras)) : Gated(Entries(paras) != nullptr);
}

}  // namespace game
