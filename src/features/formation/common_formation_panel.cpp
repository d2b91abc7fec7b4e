#include <algorithm>
#include <optional>
#include <span>

#include "core/lifetime.h"
#include "data/campaign/nightmare_copy.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/items/item_helpers.h"
#include "data/open_panels.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/base/callback_argument.h"
#include "engine/scene/world.h"
#include "enums/functions.h"
#include "features/formation/halo_panel.h"
#include "features/formation/match_card.h"
#include "features/formation/team_cells.h"
#include "features/guide/public/mount_point.h"
#include "features/recruit/public/featured.h"
#include "framework/anim/number_effect.h"
#include "framework/panels/open_in.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/BattleFormationPanel.h"
#include "panels/MineralFormationPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/UIAuroraPanel.h"
#include "protocol/war.h"
#include "shell/ask.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/waves.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::formation {
namespace {

using Use = ModeRule::Use;

constexpr double kCallBackDelay = 0.1, kCloseDelay = 2;  // seconds; a fight's scene closes the panel sooner

struct RequestArgument : Record {
  explicit RequestArgument(Request request) : request(std::move(request)) {}
  Request request;
};

// Links and scripts give the team's tag and whom it meets: a wave, an award or an opponent.
Request RequestIn(const Value& tag, const Value& target) {
  if (tag.Is<Shared<RequestArgument>>()) return tag.As<Shared<RequestArgument>>()->request;
  Request request;
  if (tag.Is<std::string_view>()) request.tag = tag.As<std::string_view>();
  if (target.Is<int32_t>()) request.wave = target.As<int32_t>();
  if (target.Is<std::string_view>()) request.award = target.As<std::string_view>();
  if (target.Is<Shared<MineralMaster>>()) request.opponent = target.As<Shared<MineralMaster>>();
  return request;
}

// Whether the team can't be changed any more. Then the player hears why.
bool TellIfSet(const Request& request) {
  const std::string_view refusal = request.refusal ? request.refusal() : std::string_view();
  if (!refusal.empty()) Toast(refusal);
  return !refusal.empty();
}

bool DefendsAllianceFort(int64_t key) {
  using F = CommonFormation;
  return std::ranges::any_of(
      std::array{F::CrossAllianceDefenceFormationTag_1, F::CrossAllianceDefenceFormationTag_2,
                 F::CrossAllianceDefenceFormationTag_3},
      [&](F::Tag tag) { return F::IsInDefFormationByTarget(tag, key); });
}

// Whoever has left the line-up to recruit comes back to it, unless he goes elsewhere from there.
struct Recess {
  std::string below;  // the panel under the line-up
  Request request;
};
PerLogin<std::optional<Recess>> recess;

std::string LocalTop() {
  const auto top = UIPanelManagerLocal::Instance().Stack().Top();
  return top ? top->id : "";
}

void ComeBack() {
  World::Current().Post([] {
    const auto left = std::exchange(*recess, std::nullopt);
    if (left && left->below == LocalTop()) Open(left->request);
  });
}

}  // namespace

// The team of one mode, before its fight. It is stored once the player is done with it.
class CommonFormationPanel : public PanelOf<panels::BattleFormationPanel> {
 public:
  void OnOpen(Value tag, Shared<CallbackArgument> onSaved, Value target, Value closesAfterSave,
              int32_t awardTaken) override {
    request_ = RequestIn(tag, target);
    if (onSaved) request_.onSaved = [onSaved] { onSaved->Call(); };
    request_.closeAfterSave = closesAfterSave.Or(request_.closeAfterSave);
    request_.awardTaken |= awardTaken == 1;
    if (request_.tag.empty()) return;
    LogInfo("CommonFormationPanel Opened from tag: ", request_.tag);
    StopRoutines();
    saving_ = false;
    prepared_ = CurrentFight().type;
    mode_ = ModeRule::Of(request_.tag);
    kept_as_ = request_.trial == 0 ? request_.tag : NightmareCopy::TeamOfTrial(request_.trial);
    plan_ = SlotPlan::Of(mode_, request_.trial);
    opened_ = team_ = {FirstTeam(), plan_.usable};

    const bool fights = mode_.use == Use::Fight || (mode_.use == Use::LineUp && request_.onSaved);
    only_saves_ = !fights;
    fightFomationBtn->node().SetActive(!only_saves_);
    fightFomationBtn->label->SetText(TextOf(request_.action.empty() ? "Formation_Fight" : request_.action));
    saveFomationBtn->SetActive(only_saves_);
    halo->SetActive(meetsOpponents || (only_saves_ && mode_.use != Use::Rest));
    // It leads to the recruits.
    gotoChoukaBtn->SetActive(!meetsOpponents && !CommonFormation::IsPvpFormation(request_.tag) &&
                             RoleDataCenter::IsFunctionOpened(EmFunctionID::GodClub));
    match->Show(request_, mode_);
    slots->onTap = {this, &CommonFormationPanel::OnFormationUpClicked};
    slots->onMove = {this, &CommonFormationPanel::OnSlotMoved};
    downFormationGrid->SetItemCallbackAction({this, &CommonFormationPanel::OnFormationDownClicked});
    tab->OnTabSelected = {this, &CommonFormationPanel::OnTabSelected};
    ShowTeam();
    totalPowerLbl->SetNumEnd();
    tab->SelectTab(0);
    Watch(EmDataType::HERO_DATA_LIST, &CommonFormationPanel::OnHeroes);
  }
  void OnClose() override {
    // A team mate or a rival may have begun another one meanwhile.
    if (request_.prepare && CurrentFight().type == prepared_) PrepareFight({});
    request_ = {};
  }
  // The team is kept, whichever button the player takes. One that may not fight is dropped, and he hears why.
  void CloseClick() override {
    if (KeepTeam() && only_saves_) TellOfTeam();
    UIPanelCtrlBase::CloseClick();
  }

  KXTask<> OnSaveFormation() {
    if (saving_ || request_.tag.empty() || !MayFight()) co_return;
    if (const std::string_view doubt = Doubt(); !doubt.empty()) {
      const auto asking = Ask(TextOf(doubt));
      if (!co_await asking) co_return;
    }
    TellIfSet(request_) ? ClosePanel() : Save();
  }
  void OnGoToChouKa() {
    if (WhyNot(mode_, plan_, team_).empty()) KeepTeam();  // whoever lacks heroes goes for some
    if (CheckNoDebt(recruit::kRecruitFunction)) {
      recess->emplace(LocalTop(), request_);
      Open(panels::RecruitPanel);
      WhenPanelCloses(panels::RecruitPanel, ComeBack);
    }
    ClosePanel();
  }
  // In this panel's own manager: one of the scene would lie below it.
  void ShowMyAuroraPanel() { OpenIn(uimgr(), panels::UIAuroraPanel, kOwnSide); }
  void ShowOppoAuroraPanel() { OpenIn(uimgr(), panels::UIAuroraPanel, kOpposingSide); }

 private:
  // Whether the team may fight, with a word if not.
  bool MayFight() const {
    const std::string why_not = WhyNot(mode_, plan_, team_);
    UIPopTipsManager::PopText(why_not);
    return why_not.empty();
  }
  // Whether there was something to keep.
  bool KeepTeam() {
    if (team_.keys() == opened_.keys() || TellIfSet(request_) || !MayFight()) return false;
    // One that attacks a fort marches off as soon as the server has it.
    Store(mode_.garrison ? CommonFormation::SentBy::ItsMode : CommonFormation::SentBy::This);
    return true;
  }
  // Whoever can't come along, as those hired for the labyrinth to the expedition, keeps a place that nobody
  // else takes.
  void Store(CommonFormation::SentBy sender = CommonFormation::SentBy::This) const {
    CommonFormation::Keys keys = team_.keys();
    const CommonFormation::Keys& before = CommonFormation::GetFormation(kept_as_);
    for (size_t i = 0; mode_.elite_copy && i < std::min(keys.size(), before.size()); ++i) {
      const bool stays_away = before[i] > 0 && !HeroQueries::GetHeroDataByHeroKey(before[i]);
      if (keys[i] == CommonFormation::kEmptySlot && stays_away) keys[i] = before[i];
    }
    CommonFormation::SaveFormation(kept_as_, keys, sender);
  }
  // The screen below, which starts the fight or shows the new team.
  void TellOfTeam() {
    if (mode_.saved) mode_.saved();
    if (const Callback<> saved = request_.onSaved) Guarded("using the saved team", saved);
  }

  // A mode that has no team yet begins with the campaign's.
  CommonFormation::Keys FirstTeam() const {
    if (const auto saved = CommonFormation::LoadFormation(kept_as_)) return *saved;
    auto keys = CommonFormation::GetFormation(CommonFormation::BattleFormationTag);
    if (mode_.garrison) std::ranges::replace_if(keys, DefendsAllianceFort, CommonFormation::kEmptySlot);
    return keys;
  }

  // How many of the team can be on the field at once.
  int32_t FieldLimit() const {
    const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(request_.wave, false);
    return wave ? wave->heroCountLimit : plan_.usable;
  }
  // What the player should know of this team.
  std::string Note() const {
    if (mode_.garrison) return TextOf("crossAlliance163");
    const int32_t limit = FieldLimit();
    return limit < plan_.usable - team_.CountFree() ? TextOf("Formation_SomeWait", limit) : "";
  }
  // Who stands in the line-up's last places, and meets nobody there.
  std::string TellDuellists() const {
    if (kept_as_ != CommonFormation::BattleFormationTag) return "";
    const auto places = static_cast<size_t>(SlotPlan::OfLineUp(RoleDataCenter::GetLevel()).usable);
    const auto beyond = std::span(team_.keys()).subspan(std::min(places, team_.keys().size()));
    const bool some_stay = std::ranges::any_of(beyond, [](int64_t key) { return key > 0; });
    return some_stay ? TextOf("Formation_Duellists", places) : "";
  }
  // Places count in duels only.
  std::string_view Help() const {
    if (kept_as_ != request_.tag) return "Formation_OwnTeam";
    if (only_saves_) return "Formation_Help";
    if (!meetsOpponents) return "Formation_HelpStages";
    const TeamDraft line_up(CommonFormation::GetFormation(CommonFormation::BattleFormationTag), plan_.usable);
    return team_.keys() == line_up.keys() ? "Formation_Help" : "Formation_OwnTeam";
  }

  // What is asked before the team goes, or empty.
  std::string_view Doubt() const {
    if (mode_.trial == ModeRule::TrialHeroes::AskIfAlone && HasOnlyTrialHeroes(team_))
      return "crossAlliance102";
    // Calling it back costs a marching order.
    return mode_.garrison && team_.CountFree() > 0 && HasReserve() ? "Formation_PlaceFree" : "";
  }
  bool HasReserve() const {
    return std::ranges::any_of(HeroQueries::GetHeroData(),
                               [&](const auto& hero) { return !team_.Holds(hero->Key()) && !LockOf(*hero); });
  }

  void ShowTeam() {
    slots->Show(team_, plan_, ItemInfo::ShowType::ST_All);
    const auto [power, ids] = SumOf(team_);
    totalPowerLbl->SetNumValue(static_cast<double>(power));
    match->ShowOdds(request_, power);
    help->SetText(TextOf(Help()));
    note->SetText(Note());
    duellists->SetText(TellDuellists());
    part::ShowCount(heroCount, ids.size(), plan_.usable);
    ShowHalo(*myAuroraSp, ids, true);
    ShowLeader();
  }
  // The first hero stands where neither an opponent nor a prize is known, and no note needs the room.
  void ShowLeader() {
    const auto key = std::ranges::find_if(team_.keys(), [](int64_t hero) { return hero > 0; });
    const bool has_room = match->IsEmpty() && FieldLimit() >= plan_.usable;
    const auto hero =
        has_room && key != team_.keys().end() ? HeroQueries::GetHeroDataByHeroKey(*key) : nullptr;
    leader->SetActive(hero != nullptr);
    if (!hero) return;
    leaderFigure->SetTexture(MUtils::GetDrawing(hero->heroTmpl->heroID, HeroSkins::ShownSkinOf(hero)));
    leaderName->SetText(TextOf("Formation_Leader", TextOf(hero->heroTmpl->nameType)));
  }

  std::optional<std::string> LockOf(const HeroData& hero) const {
    if (team_.Holds(hero.Key())) return {};
    if (mode_.garrison && DefendsAllianceFort(hero.Key())) return TextOf("crossAlliance123");
    const auto& condition = plan_.condition;
    if (condition && hero.heroTmpl && condition->Covers(*hero.heroTmpl) &&
        CountCovered(*condition, team_) >= condition->max)
      return TextOfCondition(*condition);
    return {};
  }

  void ShowHeroes(bool from_top) {
    HeroList heroes = MUtils::SortHeroList(HeroQueries::GetHeroData(SelectCamp_, mode_.elite_copy));
    const auto choices = ChoicesOf(MUtils::SortHeroListEliteTranscript(heroes));
    for (const auto& choice : choices) {
      choice->chosen = team_.Holds(choice->hero->Key());
      choice->lock_tip = LockOf(*choice->hero);
      choice->marks = ItemInfo::ShowType::ST_All;
    }
    downFormationGrid->SetInfoList(choices, downItem, {.bResetPos = from_top});
    guide::BindUIObject(*downFormationGrid, guide::FbFomationPanelGuideId);
  }

  // Somebody may stand in for a hero who is gone.
  void OnHeroes() {
    if (team_.keys() == opened_.keys()) opened_ = team_ = {FirstTeam(), plan_.usable};
    team_.DropGone();
    Edited();
  }
  void Edited() {
    const double before = totalPowerLbl->numValue();
    ShowTeam();
    if (totalPowerLbl->numValue() != before) powerChangeEff->Play();
    ShowHeroes(/*from_top=*/false);
  }
  void OnTabSelected(int camp) {
    if (camp != 0 && camp == SelectCamp_) return tab->SelectTab(0);
    SelectCamp_ = camp;
    ShowHeroes(/*from_top=*/true);
  }
  void OnFormationUpClicked(int32_t slot) {
    if (saving_ || slot >= plan_.usable) return;
    team_.Put(slot, CommonFormation::kEmptySlot);
    Edited();
  }
  void OnFormationDownClicked(UISuperGridItemCtrl& cell) {
    const auto choice = cell.Data<HeroChoice>();
    if (saving_ || choice->lock_tip) return;
    if (!team_.Toggle(choice->hero->Key())) return Toast("Auto_battleTeamFull_tips");
    Edited();
  }
  void OnSlotMoved(int32_t from, int32_t to) {
    if (!saving_ && team_.Swap(from, to)) ShowTeam();
  }

  void Save() {
    saving_ = true;
    Store();
    StartRoutine(CallBackAndClose());
  }
  Routine CallBackAndClose() {
    co_await RealSeconds(kCallBackDelay);
    request_.prepare = {};  // now the fight begins
    // The rest is kept, since a fight that the server refuses may be asked for again.
    TellOfTeam();
    if (request_.onSaved && request_.closeAfterSave && !only_saves_) co_await RealSeconds(kCloseDelay);
    saving_ = false;
    if (request_.closeAfterSave) ClosePanel();
  }

  Field<bool> meetsOpponents{"meetsOpponents", false};  // the layout of the modes with an opponent or a boss
  Field<TeamRow> slots{"upFormationGrid"};
  Field<NumberEffect> totalPowerLbl{"totalPowerLbl"};
  Field<UIParticleEffect> powerChangeEff{"powerChangeEff"};
  Field<UILabel> heroCount{"heroCount"};
  Field<UILabel> note{"note"}, duellists{"duellists"}, help{"help"};
  Field<Node> halo{"halo"};  // counts in duels only
  Field<UISprite> myAuroraSp{"myAuroraSp"};
  Field<UITabCtrl> tab{"tab"};
  Field<UISuperGrid> downFormationGrid{"downFormationGrid"};
  Field<HeroChoiceCell> downItem{"downItem"};
  Field<MatchCard> match{"match"};
  Field<Node> leader{"leader"};
  Field<UITextureCtrl> leaderFigure{"leaderFigure"};
  Field<UILabel> leaderName{"leaderName"};
  Field<UIButton3> fightFomationBtn{"fightFomationBtn"};
  Field<Node> saveFomationBtn{"saveFomationBtn"};
  Field<Node> gotoChoukaBtn{"gotoChoukaBtn"};

  Request request_;
  std::string kept_as_;  // the tag under which the team is stored
  ModeRule mode_;
  SlotPlan plan_;
  TeamDraft team_, opened_;
  bool only_saves_ = false;  // no fight follows
  int32_t SelectCamp_ = 0;   // 0: all
  bool saving_ = false;      // further taps would start the fight again
  BattleType prepared_{};    // the fight for which the team is set
};

void Open(Request request) {
  if (TellIfSet(request)) return;
  request.prepare();
  const bool is_pvp = CommonFormation::IsPvpFormation(request.tag);
  OpenIn(UIPanelManagerGlobal::Instance(),
         is_pvp ? panels::MineralFormationPanel : panels::BattleFormationPanel,
         MakeShared<RequestArgument>(std::move(request)));
}

namespace {

const PanelClass<CommonFormationPanel, &CommonFormationPanel::OnSaveFormation,
                 &CommonFormationPanel::OnGoToChouKa, &CommonFormationPanel::ShowMyAuroraPanel,
                 &CommonFormationPanel::ShowOppoAuroraPanel>
    kFormationPanel(panels::BattleFormationPanel);
const struct DuelLayout {
  DuelLayout() {
    PanelClasses::Add(panels::MineralFormationPanel, ClassOf<CommonFormationPanel>(), __FILE__);
  }
} kDuelLayout;

Args SampleStage() {
  const int32_t wave = RoleDataCenter::War().maxWave;
  return {MakeShared<RequestArgument>(Request{.tag = std::string(CommonFormation::BattleFormationTag),
                                              .onSaved = [wave] { WarCGMessage::CG_War_Start(0, wave, 1); },
                                              .wave = wave})};
}

Args SampleDuel() { return {std::string(CommonFormation::PVPFormationTag_ArenaNew), Value(), SampleRival()}; }

const PanelSample kStageSample(panels::BattleFormationPanel, {.args = SampleStage});
const PanelSample kDuelSample(panels::MineralFormationPanel, {.player = "veteran", .args = SampleDuel});

}  // namespace
}  // namespace game::formation
