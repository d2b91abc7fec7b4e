/*
 * Prepares a fight of the labyrinth: shows the battle on a cell, lets the player take handicaps
 * for more points and leads through the choice of a team into the war. OnOpen reads back the
 * handicaps noted for the cell and starts Look, whose reply fills bean_; the list of handicaps and
 * the fight itself depend on it. ShowHandicaps matches the noted ids with those on offer and
 * stores the result in the run's deBuffs, from which SendInto takes what it sends. OnClose notes
 * the ids again for the next visit.
 */
#include "core/split.h"
#include "data/activities/activity_list.h"
#include "data/formation/common_formation.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/activities.h"
#include "enums/battle.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "features/formation/public/formation.h"
#include "features/guide/public/mount_point.h"
#include "features/labyrinth/rules.h"
#include "features/labyrinth/walk.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/UIEliteTranscriptPVE.h"
#include "panels/UIEliteTranscriptPanel.h"
#include "protocol/send.h"
#include "protocol/war.h"
#include "shell/guide.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/battle.h"
#include "tables/rows/heroes.h"
#include "tables/rows/labyrinth.h"
#include "tables/rules/modifiers.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::labyrinth {
namespace {

using Requests = EliteTranscriptCGMessage;

constexpr std::string_view kHandicapFrames[] = {"ui/quality_white", "ui/quality_green", "ui/quality_purple",
                                                "ui/quality_red"};  // by how hard a handicap is

// A handicap that the player may take for more points, from a list of DeBuffData.
class UIEliteTranscriptPVEItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto handicap = Data<DeBuffData>();
    const auto box = DebuffBoxTemplateVODataCenter::GetTemplateVO(handicap->id, true);
    if (!box) return;
    // Clamped to the four frames: 5 gives the red one and -1 the white one.
    iconBg->SetSprite(kHandicapFrames[std::clamp<int32_t>(handicap->bgIcon, 0, 3)]);
    icon->SetImage(handicap->icon);
    // A single effect lends its name and text, just as ShowHandicaps takes colour and icon from
    // it; the points are the box's either way.
    const auto single = OnlyEffectOf(box->BuffGroup);
    name->SetText(TextOf(single ? single->buffName : box->buffName));
    about->SetText(TextOf(single ? single->descId : box->descId));
    points->SetText(Join("+", box->score));
    tick->SetActive(handicap->isSelect);
  }

 private:
  Field<UISprite> iconBg{"iconBg"};
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> name{"handicap"}, about{"handicapAbout"}, points{"points"};
  Field<Node> tick{"tick"};
};

// A fight of the run. Each handicap that the player takes makes its points more.
class UIEliteTranscriptPVEPanel : public PanelOf<panels::UIEliteTranscriptPVE> {
 public:
  void OnOpen(Shared<GridData> cell, bool returns_from_fight) override {
    // A Look from an earlier opening would otherwise put its own battle into bean_ after this cell
    // was set.
    StopRoutines();
    // Set before GridKey is called below, which reads the cell.
    cell_ = cell;
    if (returns_from_fight)
      BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstEliteTranscriptFightFinishBackPvePanel, 0);
    handicaps_.clear();
    // Ids are kept as text such as "12,7". Empty pieces are dropped, so an empty preference gives
    // no handicap instead of a 0.
    const std::string chosen = PlayerPreferEntries::AlreadySelectDebuff.Get(GridKey());
    for (const auto id : Split(chosen, ',', EmptyPieces::Dropped))
      handicaps_.push_back(ParseNumber<int32_t>(id).value_or(0));
    title->SetText(TextOf(cell->gridNameKey));
    // Tells of the move only while the fight would still take the player to another cell.
    noReturn->SetActive(!Run::IsCurGrid(*cell));
    debuffGrid->SetItemCallbackAction({this, &UIEliteTranscriptPVEPanel::OnClickDebuffItem});
    // Held back until Look has its reply, since ChooseTeam needs the battle in bean_.
    fightBtn->SetState(false);
    ShowKinds();
    asking_ = StartRoutine(Look());
    constexpr int32_t kLessonOfHandicaps = 213601;
    BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstOpenFunction, kLessonOfHandicaps);
  }
  void OnClose() override {
    std::string chosen;
    // The comma goes before each id but the first, so 12 and 7 become "12,7", the form that OnOpen
    // splits. Ids that aren't on offer are kept as well.
    for (const int32_t id : handicaps_) chosen += Join(chosen.empty() ? "" : ",", id);
    PlayerPreferEntries::AlreadySelectDebuff.Set(GridKey(), chosen);
  }

  void OnClickClearDebuffBtn() {
    // Drops the noted ids that aren't on offer too, though the list doesn't show them.
    handicaps_.clear();
    ShowHandicaps();
  }
  void OnClickFightBtn() {
    // bean_ alone isn't enough: after a second opening it still holds the earlier battle until
    // Look is through.
    if (!bean_ || (asking_ && !asking_->Done())) return;
    if (Run::IsCurGrid(*cell_)) return ChooseTeam();
    // From another cell the player first walks here, and the team is chosen on arrival.
    ScreenSlot<Walk>::Call(&Walk::StepOnto, cell_, Callback<>(&Scope(), [this] { ChooseTeam(); }));
  }

 private:
  const std::string& FirstWinRewards() const { return cell_->parameter2; }
  // Names the cell of this run, in the preference that keeps its handicaps.
  std::string GridKey() const {
    // The start time keeps a new run from taking over the handicaps of an old one; 0 takes its
    // place while there is no run.
    const auto run = Run::EliteTranscriptDatas();
    return Join(run ? run->allLayerDatas->startTime : 0, cell_->layer, cell_->pos.x, cell_->pos.y);
  }

  // Asks what waits on the cell, and shows it.
  Routine Look() {
    const auto asking =
        Send<GC_Show_Lattice_Info_Msg>(Requests::CG_Show_Lattice_Info, PosOf(*cell_), std::string());
    const auto info = co_await asking;
    // Fetched after the wait, because the run may have changed or gone while the request was on
    // its way.
    const auto run = Run::EliteTranscriptDatas();
    if (!info || !run) co_return;
    bean_ = info->lampTypeInfo->battleBean;
    // Emptied first, or the helpers of cells looked at before would pile up. The label below names
    // just the first helper.
    run->assistantHeros.clear();
    for (const auto& record : ItemsOf(bean_->heroDetailedList)) {
      run->assistantHeros.push_back(MakeShared<AssistantHeroData>());
      run->assistantHeros.back()->heroData = MakeShared<HeroData>(record);
    }
    const auto helper =
        run->assistantHeros.empty() ? nullptr : run->assistantHeros.front()->heroData->heroTmpl;
    helperLabel->SetText(helper ? TextOf("lab_helper", TextOf(helper->nameType)) : "");
    const auto battle = BattleEliteCopyTemplateVODataCenter::GetTemplateVO(bean_->battleTemplateId, true);
    if (battle) mapIcon->SetTexture(battle->texture);
    highScoreLab->SetText(TextOf("lampTips36", bean_->maxScore));
    // The advice goes by all handicaps on offer, not by those that the player has taken.
    recommendedScoreLab->SetText(
        TextOf("lampTips91", RecommendedOf(Run::GetMaxDebuffScore(ItemsOf(bean_->debuffId)))));
    // Commas part the rewards and bars the fields of each, the same form that ChooseTeam builds
    // for the formation.
    Rewards rewards = Rewards::Parse(FirstWinRewards(), ',', '|');
    // Pass points are left out of the picture while their activity is closed.
    if (!ListedActivities::IsActivityOpen(ActivityType::NEWCOPYBATTLEPASSACTIVITY))
      std::erase_if(rewards,
                    [](const Amount& each) { return each.kind == EItemType::NewCopyBattlePassPoint; });
    firstWin->ShowAwards(rewards.ToRewardData());
    firstWinLabel->SetText(TextOf(bean_->win == 1 ? "lab_won" : "lab_firstWin"));
    fightBtn->SetState(true);
    // Has to wait for bean_, which holds the ids on offer; before that ShowHandicaps returns at
    // once.
    ShowHandicaps();
    // The guide points at the first handicap, so the list must have been filled before.
    guide::BindUIObject(*debuffGrid, kGuidePoints);
    // The run's last fight comes with a notice, until the server knows that it has been read.
    constexpr int32_t kToTell = 0;
    static constexpr const char* kRead = "-1";  // in place of an answer
    if (!Run::IsLastOfRun(*cell_) || info->progress != kToTell) co_return;
    MUtils::ShowNoticeWithoutCancel(
        TextOf("lampTips59"),
        {&Scope(), [this] { Requests::CG_Finish_Lattice_Info(PosOf(*cell_), kRead, false); }});
  }

  // Takes the first row whose range holds the score, both ends included: a row from 10 to 20 fits
  // 20. A score in no range, be it too low, too high or in a gap, gets the last row's advice, and
  // an empty table gives 0.
  static int32_t RecommendedOf(int32_t offered) {
    const auto rows = lampRecommendTemplateVODataCenter::All();
    for (const auto& row : rows) {
      // Sorts the two bounds, so a row with its ends swapped still makes a range.
      const auto [low, high] = std::minmax(row.scoreLow, row.scoreHigh);
      if (low <= offered && offered <= high) return row.recommend;
    }
    return rows.empty() ? 0 : rows.back().recommend;
  }

  // What each kind of handicap brings.
  void ShowKinds() {
    const auto rules = lampConsTemplateVODataCenter::GetTemplateVO(1, true);
    if (!rules) return;
    for (size_t i = 0; i < std::size(kinds); ++i) {
      // Texts count the kinds from 1 and debuffScore from 0, so "lab_kind1" goes with entry 0.
      const std::string name = TextOf(Join("lab_kind", i + 1));
      kinds[i]->SetText(TextOf("Text_Pair", name, Join("+", EntryAt(rules->debuffScore, i))));
    }
  }
  // Those that were chosen when others were offered stay noted, and count for nothing.
  void ShowHandicaps() {
    // The handicaps on offer are known only from the reply, so a call before it, as from the clear
    // button, changes nothing here.
    if (!bean_) return;
    std::vector<Shared<DeBuffData>> offered, chosen;
    for (const int32_t id : ItemsOf(bean_->debuffId)) {
      const auto box = DebuffBoxTemplateVODataCenter::GetTemplateVO(id, true);
      // A box without a row or effects is neither shown nor counted, even if its id is noted.
      if (!box || box->BuffGroup.empty()) continue;
      const auto single = OnlyEffectOf(box->BuffGroup);
      const auto handicap = MakeShared<DeBuffData>();
      handicap->id = id;
      handicap->isSelect = Contains(handicaps_, id);
      handicap->bgIcon = single ? single->color : box->color;
      handicap->icon = single ? single->icon : box->icon;
      offered.push_back(handicap);
      if (!handicap->isSelect) continue;
      chosen.push_back(handicap);
    }
    const auto by_id = [](const auto& each) { return each->id; };
    // Both lists go by id, so their order doesn't hang on the one in which the server names the
    // handicaps.
    std::ranges::sort(offered, {}, by_id);
    std::ranges::sort(chosen, {}, by_id);
    debuffGrid->SetInfoList(offered, debuffObjItem);
    // Asked before the move below, which takes the contents of chosen away.
    clearDebuffBtn->SetActive(!chosen.empty());
    // Stored before ScoreOfFight is called, which is given no list and must count the new choice.
    Run::EliteTranscriptDatas()->deBuffs = std::move(chosen);
    curScoreLab->SetText(TextOf("lampTips35", Run::ScoreOfFight()));
  }
  void OnClickDebuffItem(UISuperGridItemCtrl& cell) {
    const int32_t id = cell.Data<DeBuffData>()->id;
    // A click turns a handicap over. erase returns how many it removed, and 0 means that it wasn't
    // taken yet: with 12 and 7 noted, a click on 7 leaves 12, and the next one adds 7 again.
    if (std::erase(handicaps_, id) == 0) handicaps_.push_back(id);
    ShowHandicaps();
  }

  // Leads back to this cell.
  static Fight FightOf(std::vector<Shared<ArenaEmbattleInfo>> team) {
    return {.type = BattleType::ELITE_BATTLE,
            .back = {panels::UIEliteTranscriptPanel, {true}},
            .team = std::move(team)};
  }
  void ChooseTeam() {
    // By now the player stands on the cell, whether he was there before or has just walked, so the
    // hint no longer applies.
    noReturn->SetActive(false);
    constexpr auto kPassPoints = static_cast<int32_t>(EItemType::NewCopyBattlePassPoint);
    const auto battle = BattleEliteCopyTemplateVODataCenter::GetTemplateVO(bean_->battleTemplateId, true);
    // The fight is prepared with an empty team, as none is saved yet; SendInto fills in the real
    // one. The award is the first win's rewards with the pass points added as one more, so a score
    // of 30 ends it in "|0|30".
    formation::Open({.tag = std::string(CommonFormation::EliteCopyFormationTarget),
                     .onSaved = {this, &UIEliteTranscriptPVEPanel::SendInto},
                     .prepare = [] { PrepareFight(FightOf({})); },
                     .wave = battle ? battle->waveID : 0,
                     .award = Join(FirstWinRewards(), ",", kPassPoints, "|0|", Run::ScoreOfFight()),
                     .awardTaken = bean_->win == 1});
  }
  void SendInto() {
    // Runs once the team is saved. Without a battle row there is no wave to name, so nothing is
    // sent.
    const auto battle = BattleEliteCopyTemplateVODataCenter::GetTemplateVO(bean_->battleTemplateId, true);
    if (!battle) return;
    List<int32_t> handicaps;
    for (const auto& chosen : Run::EliteTranscriptDatas()->deBuffs) handicaps.push_back(chosen->id);
    // Read under the same tag with which ChooseTeam opened the formation, so this is the team just
    // saved.
    const auto team = MUtils::MakeXYInfoToArenaEmbattleInfo(
        CommonFormation::GetFormation(CommonFormation::EliteCopyFormationTarget));
    WarCGMessage::CG_Lamp_War_Start(battle->waveID, 1, handicaps, true, BeginFight(FightOf(team)));
  }

  static constexpr int32_t kGuidePoints[] = {213602};  // the first handicap

  Field<UILabel> title{"title"}, curScoreLab{"curScoreLab"}, highScoreLab{"highScoreLab"};
  Field<UILabel> recommendedScoreLab{"recommendedScoreLab"}, helperLabel{"helper"},
      firstWinLabel{"firstWinLabel"};
  // The order must follow that of lab_kind1 to lab_kind3 and of debuffScore, which ShowKinds
  // matches by position.
  Field<UILabel> kinds[3] = {Field<UILabel>("simple"), Field<UILabel>("secondary"),
                             Field<UILabel>("difficult")};
  Field<UISuperGrid> debuffGrid{"debuffGrid"};
  Field<UIEliteTranscriptPVEItem> debuffObjItem{"debuffObjItem"};
  Field<UITextureCtrl> mapIcon{"mapIcon"};
  Field<AwardGridCtrl> firstWin{"firstWin"};
  Field<UIButton3> fightBtn{"fightBtn"};
  Field<Node> clearDebuffBtn{"clearDebuffBtn"}, noReturn{"noReturn"};
  Shared<GridData> cell_;
  // Null until the first reply; what reads it must check it or run after Look.
  Shared<LampBattleBean> bean_;
  // Ids in the order in which they were taken, including noted ones that aren't on offer now.
  std::vector<int32_t> handicaps_;
  Shared<RoutineRun> asking_;
};

const ComponentClass<UIEliteTranscriptPVEItem> kHandicapClass;
const PanelClass<UIEliteTranscriptPVEPanel, &UIEliteTranscriptPVEPanel::OnClickClearDebuffBtn,
                 &UIEliteTranscriptPVEPanel::OnClickFightBtn>
    kFightPanel(panels::UIEliteTranscriptPVE);
const PanelSample kFightSample(panels::UIEliteTranscriptPVE,
                               {.player = "veteran", .before = AskForRun, .args = [] {
                                  return Args{FirstCell(Event::Fight)};
                                }});

}  // namespace
}  // namespace game::labyrinth
