/*
 * Lists the buffs of one hero by name in a box over the control that was tapped. ShowBuffDetails
 * finds the popup in the panel around that control and hands it the hero as the running replay has
 * him at that moment. From then on Refresh compares his buffs with the copy that Show has kept,
 * and builds the list again when they differ. The end of the fight, the hero's fall or a click
 * puts the popup away.
 */
#include <algorithm>

#include "engine/pointer.h"
#include "engine/ui/box.h"
#include "features/replay_hud/public/pvp_base_panel.h"
#include "features/replay_hud/pvp_bars.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/screen_points.h"

namespace game::replay_hud {
namespace {

// A buff by its name, with how often the hero has it.
class PvpBuffDetailsCtrl : public Component {
 public:
  void Show(const SkillBuffTemplateVO& buff, int32_t stacks) {
    node().SetActive(true);
    icon_->SetImage(buff.iconId);
    // A single stack gets the bare name; from two on the count follows, as in " ×3".
    name_->SetText(stacks > 1 ? Join(TextOf(buff.nameId), " ×", stacks) : TextOf(buff.nameId));
  }

 private:
  Field<UIImageCtrl> icon_{"buffIcon"};
  Field<UILabel> name_{"buffDetails"};
};

// A hero's buffs by name, over the control that was tapped, for as long as he has some. A tap anywhere closes
// it.
class PvpBuffDetails : public ReplayPart, public PointerTarget {
 public:
  void Init(const Replay&) override { node().SetActive(false); }
  void Refresh(const Replay& show) override {
    if (!node().IsActive()) return;
    const replay::Fighter& hero = show.At(place_);
    if (show.IsOver() || hero.isFallen || !at_) return node().SetActive(false);
    // Pairs are compared in order by id and stacks, so a change in other fields of a buff builds
    // nothing anew.
    if (!std::ranges::equal(hero.buffs, shown_, {}, kLook, kLook)) Show(hero, *at_);
  }
  void OnClick() override { node().SetActive(false); }

  void Show(const replay::Fighter& hero, Node& at) {
    place_ = hero.place;
    at_ = &at;
    // All his buffs are kept, also those that get no row below, because Refresh compares the copy
    // with his whole list.
    shown_.assign(hero.buffs.begin(), hero.buffs.end());
    std::vector<int32_t> listed;
    for (const replay::Buff& buff : hero.buffs) {
      const auto row = SkillBuffTemplateVODataCenter::GetTemplateVO(buff.id, false);
      // An id that comes twice gets one row, with the stacks of its first entry.
      if (!row || row->iconId < 1 || std::ranges::count(listed, buff.id) > 0) continue;
      rows_.At(listed.size(), row_).Show(*row, buff.stacks);
      listed.push_back(buff.id);
    }
    rows_.HideFrom(listed.size());
    name_->SetText(hero.row ? TextOf(hero.row->nameType) : "");
    node().SetActive(!listed.empty());
    if (listed.empty()) return;
    ArrangeTree(node());
    constexpr float kGap = 20;
    const Rect anchor = at.GetComponent<UIWidget>()->BoxIn(node());
    // With the control's top at 50 and a box 100 high, this gives 50 + 20 + 50 = 120 for the box.
    const Vec2 above(anchor.Centre().x, anchor.Top() + kGap + box_->Size().y / 2);
    const Vec2 screen = node().GetComponent<UIWidget>()->Size();
    box_->node().SetPosition(Vec3(KeepOnScreen(above, box_->Size(), screen)));
  }

 private:
  static constexpr auto kLook = [](const replay::Buff& buff) { return std::pair(buff.id, buff.stacks); };

  Field<UIWidget> box_{"moveTrans"};
  Field<UILabel> name_{"buffOwner"};
  Field<PvpBuffDetailsCtrl> row_{"buffDetail"};
  Copies<PvpBuffDetailsCtrl> rows_;
  replay::Place place_;
  Ref<Node> at_;
  std::vector<replay::Buff> shown_;
};

const ComponentClass<PvpBuffDetailsCtrl> kBuffDetailClass;
const ComponentClass<PvpBuffDetails> kBuffDetailsClass;

}  // namespace

void ShowBuffDetails(replay::Place hero, Node& at) {
  // The popup switches itself off in Init, so the search has to take in inactive nodes.
  const auto details = at.GetComponentInParent<PvpBasePanel>()->node().GetComponentInChildren<PvpBuffDetails>(
      Inactive::Include);
  details->Show(replay::RunningReplay::Get()->Show().At(hero), at);
}

}  // namespace game::replay_hud
