/*
 * Shows buffs during a replay in three ways: as icons in columns beside the heroes, as names that
 * rise over them, and as counters for two types of buff. Replay events change a hero's BuffColumn
 * at once and raise a flag; the next Refresh redraws the icons if the flag is up, then moves the
 * columns to the heads and starts the next waiting name. Scripts put their texts into the same
 * queue. The counters take no events and are built from the fighters' own buffs at each Refresh.
 */
#include <deque>

#include "engine/scene/world.h"
#include "features/replay_hud/buff_column.h"
#include "features/replay_hud/public/pvp_base_panel.h"
#include "shell/texts.h"
#include "tables/rows/skills.h"
#include "widgets/live_values.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/screen_points.h"

namespace game::replay_hud {
namespace {

// An icon with the rounds that its buff has left.
class PvpBuffIcon : public Component {
 public:
  void Show(const BuffColumn::Entry& entry) {
    node().SetActive(!entry.hidden);
    icon_->SetImage(entry.icon);
    rounds_->node().SetActive(entry.HasNumber());
    rounds_->SetText(Join(entry.rounds));
  }

 private:
  Field<UIImageCtrl> icon_{"buffIcon"};
  Field<UILabel> rounds_{"buffRounds"};
};

// The buffs of one hero, beside him. More than a full column continue further outwards.
class PvpBuffIcons : public Component {
 public:
  void Show(const BuffColumn& column, Side side) {
    constexpr float kPitch = 40;
    const float outwards = side == Side::Left ? -kPitch : kPitch;
    // Two counts: one numbers the copies of the icon, the other the places on screen. A hidden
    // entry uses up a copy but no place, so the icons that show stay without gaps.
    size_t count = 0, seen = 0;
    for (const BuffColumn::Entry& entry : column.Entries()) {
      PvpBuffIcon& icon = icons_.At(count++, sample_);
      icon.Show(entry);
      if (entry.hidden) continue;
      // The seventh icon that shows has seen = 6: 6 / 5 = 1 column outwards and 6 % 5 = 1 row
      // down, which on the left side is (-40, -40).
      icon.node().SetPosition({outwards * static_cast<float>(seen / BuffColumn::kFull),
                               -kPitch * static_cast<float>(seen % BuffColumn::kFull), 0});
      ++seen;
    }
    icons_.HideFrom(count);
  }

 private:
  Field<PvpBuffIcon> sample_{"buff"};
  Copies<PvpBuffIcon> icons_;
};

// What rises over a hero: the name of a buff, or a text of a script.
struct RisingText {
  replay::Place hero;
  std::string text;
  int32_t icon = 0;
};

// Such a text on its way up.
class PvpBuffName : public Component {
 public:
  void Show(const RisingText& shown) {
    hero_ = shown.hero;
    // The copies are used again and again, so each text has to begin its second from 0.
    seconds_ = 0;
    name_->SetText(shown.text);
    icon_->node().SetActive(shown.icon > 0);
    if (shown.icon > 0) icon_->SetImage(shown.icon);
    node().SetActive(true);
  }

  void Rise() {
    if (!node().IsActive()) return;
    constexpr float kSeconds = 1, kFades = 0.3f, kHeight = 50;
    constexpr float kStart = -145;  // from the head, above the totals at the feet
    // The time comes from real_delta, as does the gap between names in PvpPanelBuffCtrl. Both must
    // run on the same clock, or a copy could be taken again before its text has gone.
    seconds_ += world().Clock().real_delta;
    if (seconds_ >= kSeconds) return node().SetActive(false);
    const Vec2 head = replay::RunningReplay::Get()->HeadOf(hero_);
    // The offset from the head goes from -145 to -95; after half a second it is -120.
    MoveToScreen(node(), head + Vec2{0, kStart + kHeight * (seconds_ / kSeconds)});
    // The text stays opaque for 0.7 seconds and then fades: at 0.85 seconds the alpha is 0.15 /
    // 0.3 = 0.5.
    node().GetComponent<UIWidget>()->SetAlpha(std::min(1.0f, (kSeconds - seconds_) / kFades));
  }

 private:
  Field<UIImageCtrl> icon_{"DamageIcon"};
  Field<UILabel> name_{"DamageDes"};
  replay::Place hero_;
  float seconds_ = 0;
};

// The buffs of both teams: a column beside each hero who has any, and the name of each as it comes.
class PvpPanelBuffCtrl : public ReplayPart {
 public:
  // Runs again when the replay starts anew, so columns and waiting names of the earlier run must
  // go, together with the copies that show them.
  void Init(const Replay&) override {
    columns_.clear();
    waiting_.clear();
    icons_.HideFrom(0);
    names_.HideFrom(0);
    changed_ = false;
  }

  void OnReplayEvent(const Replay& show, const replay::Event& event) override {
    if (event.kind == EventKind::Fallen) ColumnOf(event.who).Clear();
    if (event.kind == EventKind::BuffChanged) {
      ColumnOf(event.who).Update(event.id, static_cast<int32_t>(event.value));
    }
    if (event.kind == EventKind::BuffRemoved) ColumnOf(event.who).Remove(event.id);
    if (event.kind == EventKind::BuffAdded) {
      const auto buff = SkillBuffTemplateVODataCenter::GetTemplateVO(event.id, false);
      // Without a row there is neither an icon nor a name to show, and the columns stay as they
      // are.
      if (!buff) return;
      ColumnOf(event.who).Add(*buff, static_cast<int32_t>(event.value));
      if (show.At(event.who).stance ==
          replay::Fighter::Stance::Duelling)  // others have neighbours at their feet
        waiting_.push_back({event.who, TextOf(buff->nameId), buff->iconId});
    }
    // Goes up after each event that gets this far, whatever its kind. Every path that can make a
    // new column ends here, so Refresh fills its icons before it first places them.
    changed_ = true;
  }

  // For scripts: any text over a hero, after those that wait. Side 0 is the player's.
  void AddTips(const std::string& tips, int32_t side, int32_t index) {
    // Any side but 0 means the right one. The icon stays 0, so the text rises without a picture.
    waiting_.push_back({{side == 0 ? Side::Left : Side::Right, index}, tips});
  }

  void Refresh(const Replay& show) override {
    // Taking the flag down while reading it makes one redraw of however many events came since the
    // last Refresh.
    if (std::exchange(changed_, false)) {
      // Column i is shown by copy i. This holds because columns_ only grows at its end until Init
      // clears it; a hero whose column has run empty keeps his place.
      for (size_t i = 0; i < columns_.size(); ++i)
        icons_.At(i, column_).Show(columns_[i].second, columns_[i].first.side);
    }
    // Done at each Refresh and not only after changes, since the heads move and the stance decides
    // offset and size.
    for (size_t i = 0; i < columns_.size(); ++i)
      PlaceColumn(show, columns_[i].first, icons_.At(i, column_).node());
    // Runs on below 0 while nothing waits, so a name that comes after a pause rises at once.
    until_next_ -= world().Clock().real_delta;
    if (!waiting_.empty() && until_next_ <= 0) ShowNextName();
    // Comes after ShowNextName, so that a name just started is put over its hero in the same
    // frame.
    for (const Ref<PvpBuffName>& name : names_) name->Rise();
  }

 private:
  static constexpr float kSecondsBetweenNames = 0.35f;
  static constexpr size_t kNames = 4;  // enough for a second each

  // Makes an empty column for a hero asked for the first time. The reference points into a vector
  // and may be invalid after the next call that adds a hero, so use it at once and don't keep it.
  BuffColumn& ColumnOf(replay::Place hero) {
    for (auto& [place, column] : columns_) {
      if (place == hero) return column;
    }
    return columns_.emplace_back(hero, BuffColumn()).second;
  }

  static void PlaceColumn(const Replay& show, replay::Place hero, Node& column) {
    const replay::Fighter& fighter = show.At(hero);
    column.SetActive(fighter.IsShown() && !show.IsOver());
    if (!column.IsActive()) return;
    const bool fights = fighter.stance == replay::Fighter::Stance::Duelling;
    // Outwards is to the left for the left side and to the right for the other. Those who don't
    // duel get a smaller column, which stands nearer: 52 instead of 72.
    const float outwards = (hero.side == Side::Left ? -1 : 1) * (fights ? 72.0f : 52.0f);
    MoveToScreen(column, replay::RunningReplay::Get()->HeadOf(hero) + Vec2{outwards, -14});
    column.SetScale(fights ? 1 : 0.75f);
  }

  void ShowNextName() {
    names_.At(next_name_, name_).Show(waiting_.front());
    waiting_.pop_front();
    // The copies are taken in turn. One comes round again after 4 × 0.35 = 1.4 seconds, when its
    // rise of one second is over.
    next_name_ = (next_name_ + 1) % kNames;
    until_next_ = kSecondsBetweenNames;
  }

  Field<PvpBuffIcons> column_{"column"};
  Field<PvpBuffName> name_{"buffName"};
  std::vector<std::pair<replay::Place, BuffColumn>> columns_;
  std::deque<RisingText> waiting_;
  Copies<PvpBuffIcons> icons_;
  Copies<PvpBuffName> names_;
  size_t next_name_ = 0;
  float until_next_ = 0;
  bool changed_ = false;
};

// Counters beside the heads or under the feet of heroes whose buffs of two kinds pile up.
class PvpBuffStackCtrl : public ReplayPart {
 public:
  void Refresh(const Replay& show) override {
    size_t count = 0;
    for (const Side side : replay::kBothSides) {
      for (const replay::Fighter& hero : show.Team(side)) {
        if (!hero.IsShown() || hero.isFallen || show.IsOver()) continue;
        for (const replay::Buff& buff : hero.buffs) {
          const auto row = SkillBuffTemplateVODataCenter::GetTemplateVO(buff.id, false);
          // The count goes on over both teams, so each matching buff gets a counter of its own,
          // and a hero with both types gets two.
          if (row && (row->type == kAbove || row->type == kBelow)) ShowStack(count++, hero, buff, row->type);
        }
      }
    }
    counters_.HideFrom(count);
  }

 private:
  static constexpr int32_t kAbove = 161, kBelow = 166;

  void ShowStack(size_t index, const replay::Fighter& hero, const replay::Buff& buff, int32_t type) {
    UILabel& label = counters_.At(index, sample_);
    // texts_[i] belongs to label i. The index grows by one from call to call, so one new element
    // is enough.
    if (texts_.size() <= index) texts_.emplace_back();
    label.node().SetActive(true);
    texts_[index].Show(label, "×{0}", buff.stacks);
    const auto running = replay::RunningReplay::Get();
    const float inwards = hero.place.side == Side::Left ? 1 : -1;  // over the head is the players' plate
    // Type 161 stands 66 towards the middle from the head, which is +66 on the left side and -66
    // on the right; type 166 stands 26 below the point of the hero's position.
    MoveToScreen(label.node(), type == kAbove ? running->HeadOf(hero.place) + Vec2{66 * inwards, -20}
                                              : running->ToScreen(hero.position) - Vec2{0, 26});
  }

  Field<UILabel> sample_{"buffStackItem"};
  Copies<UILabel> counters_;
  std::vector<NumberText> texts_;
};

const ComponentClass<PvpBuffIcon> kBuffIconClass;
const ComponentClass<PvpBuffIcons> kBuffIconsClass;
const ComponentClass<PvpBuffName> kBuffNameClass;
const ComponentClass<PvpPanelBuffCtrl, &PvpPanelBuffCtrl::AddTips> kBuffCtrlClass;
const ComponentClass<PvpBuffStackCtrl> kBuffStackClass;

}  // namespace
}  // namespace game::replay_hud
