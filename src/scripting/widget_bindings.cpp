/*
 * Builds the tables through which scripts read and drive the widgets of a screen. A BoundClass
 * pairs a type test with up to three lists in a fixed order: calls, values to read, values to
 * write; {} holds the place of an empty list. A BoundModule has a name instead of a type test, and
 * its functions get what they work on as plain arguments. The lambdas mostly pass their arguments
 * on to the widget, converting where the two sides differ, and the state that a script's picture
 * needs is kept in a component on the sprite's own node.
 */
#include <cmath>

#include "data/items/item_tips.h"
#include "engine/draw/texture.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/sprite.h"
#include "framework/panels/panel.h"
#include "framework/pointer_callbacks.h"
#include "scripting/binding.h"
#include "widgets/buttons/tabs.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/award_grid.h"
#include "widgets/money/money_bar.h"
#include "widgets/pictures/image_ctrl.h"

// What scripts may do with the widgets of a screen.
namespace game::scripting {
namespace {

// Keeps the texture that a script has given to a sprite, as an atlas of one.
class GivenPicture : public Component {
 public:
  // The sprite gets a plain pointer to the atlas, so this component, which sits on the same node,
  // has to own it for as long as the sprite shows it. A null texture takes the picture away: null
  // atlas, empty sprite name.
  void Show(UISprite& sprite, Ref<Texture> texture) {
    // The exchange hands the earlier atlas to `old`, which lives until the end of the function.
    // Freed any sooner, it would leave the sprite pointing at a dead atlas until SetAtlas has run.
    const auto old = std::exchange(atlas_, texture ? std::make_unique<Atlas>(texture) : nullptr);
    sprite.SetAtlas(atlas_.get());
    sprite.SetSprite(atlas_ ? std::string_view(atlas_->Sprites().front().name) : "");
  }

 private:
  std::unique_ptr<Atlas> atlas_;
};
const ComponentClass<GivenPicture> kGivenPicture;

// Scripts get width and height as whole numbers, rounded to the nearest with halves away from
// zero: 99.5 reads as 100, 99.4 as 99. Both have a getter but no setter here; alpha has both.
const BoundClass kBoundWidget(IsA<UIWidget>,
                              {{"MakePixelPerfect", [](UIWidget& widget) { widget.MakePixelPerfect(); }}},
                              {{"alpha", [](UIWidget& widget) { return widget.Alpha(); }},
                               {"width", [](UIWidget& widget) { return std::lround(widget.Width()); }},
                               {"height", [](UIWidget& widget) { return std::lround(widget.Height()); }}},
                              {{"alpha", [](UIWidget& widget, float alpha) { widget.SetAlpha(alpha); }}});

const BoundClass kBoundSprite(IsA<UIBasicSprite>, {},
                              {{"gray", [](UIBasicSprite& sprite) { return sprite.Gray(); }}},
                              {{"gray", [](UIBasicSprite& sprite, bool gray) { sprite.SetGray(gray); }}});

const BoundClass kBoundPicture(
    IsA<UISprite>, {}, {{"mainTexture", [](UISprite& sprite) { return sprite.PictureTexture(); }}},
    {{"mainTexture", [](UISprite& sprite, Ref<Texture> texture) {
        // The first texture given to a sprite adds the component and later ones reuse it, so the
        // atlas of the earlier texture is replaced rather than piled up on the node.
        const auto given = sprite.node().GetComponent<GivenPicture>();
        (given ? *given : sprite.node().AddComponent<GivenPicture>()).Show(sprite, texture);
      }}});

const BoundClass kBoundLayout(IsA<UILayout>,
                              {{"Reposition", [](UILayout& layout) { layout.Reposition(); }},
                               {"RepositionLater", [](UILayout& layout) { layout.RepositionLater(); }}});

// AddOnClickEvent adds to the callbacks that are there, so binding a reused button twice runs
// both. ClearOnClickEvent empties the whole signal, including what C++ code has added to it.
const BoundClass kBoundButton(IsA<UIButton>,
                              {{"AddOnClickEvent",
                                [](UIButton& button, Callback<> click) { button.onClick.Add(click); }},
                               {"ClearOnClickEvent", [](UIButton& button) { button.onClick.Clear(); }}});

const BoundClass kBoundAward(
    IsA<AwardCtrl>,
    {{"SetRewardData", [](AwardCtrl& award, Shared<RewardData> reward) { award.SetRewardData(reward); }},
     {"GetRewardData", [](AwardCtrl& award) { return award.GetRewardData(); }},
     {"SetOnClickFunc", [](AwardCtrl& award, AwardCtrl::ClickFunc click) { award.SetOnClickFunc(click); }}});

const BoundClass kBoundAwards(IsA<AwardGridCtrl>,
                              {{"ShowAwards",
                                [](AwardGridCtrl& grid, std::vector<Shared<RewardData>> rewards) {
                                  // The script's list comes as a vector of its own and is moved
                                  // into a new shared List, the form that ShowAwards takes. An
                                  // empty list from the script therefore arrives as an empty List,
                                  // not as null.
                                  grid.ShowAwards(MakeShared<List<Shared<RewardData>>>(std::move(rewards)));
                                }}},
                              {{"listAwardCtrl", [](AwardGridCtrl& grid) { return grid.listAwardCtrl(); }}});

// The count is taken as 64 bits, so an amount above 2147483647 arrives whole, while id and type
// are plain ints.
const BoundClass kBoundIcon(IsA<UIIconCtrl>,
                            {{"SetInfo", [](UIIconCtrl& icon, int id, int type,
                                            int64_t count) { icon.SetInfo(id, type, count); }},
                             {"SetNone", [](UIIconCtrl& icon) { icon.SetNone(); }}});

const BoundClass kBoundPortrait(IsA<HeroPortraitCtrl>,
                                {{"SetPortrait", [](HeroPortraitCtrl& card, int heroId, int stars,
                                                    int skinID) { card.SetPortrait(heroId, stars, skinID); }},
                                 {"SetLevel",
                                  [](HeroPortraitCtrl& card, int level) { card.SetLevel(level); }},
                                 {"SetGrey", [](HeroPortraitCtrl& card, bool grey) { card.SetGrey(grey); }},
                                 {"SetEmpty", [](HeroPortraitCtrl& card) { card.SetEmpty(); }}});

const BoundClass kBoundMoney(IsA<UIMoneyCtrl>, {{"InitMoney", [](UIMoneyCtrl& counter, int type, int itemId) {
                                                   // The number becomes an EItemType unchanged, so a
                                                   // script has to pass the enum's own value.
                                                   counter.InitMoney(EItemType{type}, itemId);
                                                 }}});

const BoundModule kBoundMoneyBar("UIMoneyPanel", {{"ShowMoney",
                                                   [](Ref<UIPanelCtrlBase> panel, int type, int itemId) {
                                                     UIMoneyPanel::ShowMoney(*panel, EItemType{type}, itemId);
                                                   }},
                                                  {"HideMoney", [] { UIMoneyPanel::HideMoney(); }}});

// Scripts use this module name, but the call goes to MUtils::ShowTextTip with the node that the
// tip belongs to.
const BoundModule kBoundTextTip("UIItemDetailTipsPanel",
                                {{"SetContent", [](std::string title, std::string text, Ref<Node> at) {
                                    MUtils::ShowTextTip(title, text, at);
                                  }}});

// curSelect can be read but not assigned; a script changes it through SelectTab. OnTabSelected is
// assigned, not added, so a second callback replaces the first.
const BoundClass kBoundTabs(
    IsA<UITabCtrl>, {{"SelectTab", [](UITabCtrl& tabs, int index) { tabs.SelectTab(index); }}},
    {{"curSelect", [](UITabCtrl& tabs) { return tabs.curSelect(); }}},
    {{"OnTabSelected", [](UITabCtrl& tabs, Callback<int> selected) { tabs.OnTabSelected = selected; }}});

const BoundClass kBoundImage(IsA<UIImageCtrl>,
                             {{"SetImage", [](UIImageCtrl& image, int id) { image.SetImage(id); }}});

// Sets one callback of a node, in place of the earlier one.
template <auto member>
struct PointerSetter;
// Matches a pointer to a field of UIMouseEvent and deduces Call, the field's type, from it. The
// script's argument is thus converted to just the callback type of that field, and any other
// template argument fails to compile, as the general form has no body.
template <class Call, Call UIMouseEvent::*member>
struct PointerSetter<member> {
  void operator()(Ref<Node> node, Call call) const {
    // A null node is passed over silently. Otherwise On gives the node's pointer component and the
    // callback is moved into the chosen field.
    if (node) UIMouseEvent::On<UIMouseClick>(*node).*member = std::move(call);
  }
};

// In spite of "Add" in the names, these replace. AddClickAction and AddClickEvent fill different
// fields, so setting one leaves the other in place.
const BoundModule kPointerSetters("ExtGetUICompent",
                                  {{"AddClickAction", PointerSetter<&UIMouseEvent::MouseActon>()},
                                   {"AddClickEvent", PointerSetter<&UIMouseEvent::MouseEvent>()},
                                   {"AddPressEvent", PointerSetter<&UIMouseEvent::MousePress>()},
                                   {"AddPressAndUpEvent", PointerSetter<&UIMouseEvent::MouseEventUpDown>()},
                                   {"AddHoverMouseOverAction", PointerSetter<&UIMouseEvent::MouseOver>()},
                                   {"AddHoverMouseOutAction", PointerSetter<&UIMouseEvent::MouseOut>()},
                                   {"AddLongPressCallBack",
                                    PointerSetter<&UIMouseEvent::OnLongPressDownCallBack>()},
                                   {"AddDragEvent", [](Ref<Node> node, Callback<Node&, Vec2> drag) {
                                      if (!node) return;
                                      // Dragging has a component class of its own, and m_isDrag
                                      // must be switched on along with the callback. That second
                                      // step is why PointerSetter does not serve here.
                                      auto& pointer = UIMouseEvent::On<UIMouseDrag>(*node);
                                      pointer.m_isDrag = true;
                                      pointer.MouseEventDrag = std::move(drag);
                                    }}});

}  // namespace
}  // namespace game::scripting
