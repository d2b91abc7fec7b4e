/*
 * Runs the loading screen: a bar that creeps towards a target, a gleam on it, and a tip with a
 * picture. The functions of UILoadingPanel pass their calls to the one LoadingScreen, which
 * registers itself when it wakes; until then they change nothing. Raise sets the target, OnUpdate
 * moves the bar there frame by frame, and a full bar completes the task from
 * WaitForLoadCompletion.
 */
#include "features/global/public/loading_panel.h"

#include <algorithm>
#include <optional>

#include "data/role/role_data_center.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "enums/game_flow.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "tables/rows/loading.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::global {
namespace {

constexpr int32_t kDoubleTowerPicture = 9922114;

// The first waves have tips of their own, on the way in and on the way back.
int32_t FixedLoadingShow(const GameStateManager& game) {
  // Wave 10102 gives 6 when the previous state was a PVE battle or the level map, and 5 otherwise.
  // Wave 10103 gives 7 both ways.
  constexpr struct {
    int32_t wave, entering, returning;
  } kFixed[] = {{100001, 1, 2}, {10101, 3, 4}, {10102, 5, 6}, {10103, 7, 7}};
  const bool returning =
      game.GetPrevState() == GameState::GS_BATTLE_PVE || game.GetPrevState() == GameState::GS_LEVELMAP;
  for (const auto& fixed : kFixed) {
    if (fixed.wave == game.WaveID) return returning ? fixed.returning : fixed.entering;
  }
  return 0;
}

// A fixed row is the only candidate if there is one. Otherwise these are the rows for the player's
// highest wave and the kind of battle, which may be none.
std::vector<const LoadingShowTemplateVO*> LoadingShowCandidates() {
  const GameStateManager& game = GameStateManager::Instance();
  if (const auto fixed = LoadingShowTemplateVODataCenter::GetTemplateVO(FixedLoadingShow(game), false)) {
    return {&*fixed};
  }
  // The way back from a duel to the city still counts as a duel.
  const bool pvp = game.GetCurState() == GameState::GS_BATTLE_PVP ||
                   (game.IsIn(GameState::GS_CITY) && game.GetPrevState() == GameState::GS_BATTLE_PVP);
  const int32_t highest = RoleDataCenter::War().maxWave;
  std::vector<const LoadingShowTemplateVO*> rows;
  for (const LoadingShowTemplateVO& row : LoadingShowTemplateVODataCenter::All()) {
    // Both ends belong to the range: with 12 as the highest wave, a row from 10 to 12 fits and one
    // from 13 does not. A negative WaveMin rules a row out.
    const bool reached = row.WaveMin >= 0 && row.WaveMin <= highest && highest <= row.WaveMax;
    constexpr int32_t kForDuels = 2, kForOthers = 1;
    if (reached && row.modeType == (pvp ? kForDuels : kForOthers)) rows.push_back(&row);
  }
  return rows;
}

// The component of the loading screen, to which the functions of UILoadingPanel go.
class LoadingScreen : public Component {
 public:
  void OnWake() override;
  void OnUpdate() override;

  void Show(bool showTex, bool doubleTower);
  void Hide();
  void Raise(float from, float to);
  void Reset();
  void SetText(std::string_view tip, std::string_view notice);
  void SetNotice(std::string_view notice) { labelNotice->SetText(notice); }

  float curPercent = 0;
  // Empty unless someone waits for the bar to fill.
  std::optional<KXTaskProducer<>> loadingTCS;

 private:
  void ChooseTip(bool doubleTower);
  void Sweep();

  Field<Node> bg{"bg"};
  Field<UIProgressBar> progressBar{"progressBar"};
  Field<UIProgressBar> progress_OverLay{"progress_OverLay"};
  Field<UILabel> labelTip{"labelTip"};
  Field<UILabel> labelNotice{"labelNotice"};
  Field<UITextureCtrl> tipTexture{"tipTexture"};
  Field<float> pace{"pace", 1};  // percent a frame
  float targetPercent_ = 0;
  float overlayPercent_ = 0;
};

const ComponentClass<LoadingScreen> kLoadingScreenClass("UILoadingPanel");
// Outlives the login: the one screen of the program.
Ref<LoadingScreen> loading_screen;

void LoadingScreen::OnWake() {
  loading_screen = this;
  SetText("", "");
  // Sleeps until Show, but stays reachable through loading_screen.
  node().SetActive(false);
}

void LoadingScreen::OnUpdate() {
  // Stops exactly at the target: from 41 to 42.5 at a pace of 1 it takes the steps 42 and 42.5.
  if (curPercent < targetPercent_) curPercent = std::min(curPercent + pace, targetPercent_);
  if (curPercent > 99) curPercent = 100;  // sums of fractions may stay below it
  progressBar->SetValue(curPercent / 100);
  Sweep();
  // The comparison with 100 is exact because the line above sets that very value. The producer is
  // taken out before it is completed, so each is completed once and code that resumes here may
  // wait anew.
  if (curPercent == 100 && loadingTCS) (*std::exchange(loadingTCS, std::nullopt))->TrySetResult();
}

float GleamSpeed(float percent) {  // the part of the bar that a gleam covers in a frame
  if (percent < 10) return 0.01f;
  if (percent < 30) return 0.03f;
  return percent < 60 ? 0.06f : 0.1f;
}

// A gleam runs along the bar, the faster the fuller it is.
void LoadingScreen::Sweep() {
  const float step = GleamSpeed(curPercent);
  // overlayPercent_ counts frames. On a half-full bar the step is 0.06, so the gleam reaches 0.48
  // in the eighth frame and starts over in the ninth, where 0.54 would pass the bar's end.
  if (++overlayPercent_ * step >= progressBar->Value()) overlayPercent_ = 0;
  progress_OverLay->SetValue(overlayPercent_ * step);
}

void LoadingScreen::Show(bool showTex, bool doubleTower) {
  Reset();
  node().SetActive(true);
  bg->SetActive(showTex);
  if (showTex) ChooseTip(doubleTower);
}

void LoadingScreen::Hide() {
  Reset();
  loadingTCS.reset();
  SetText("", "");
  tipTexture->ReleaseTexture();
  node().SetActive(false);
}

void LoadingScreen::Raise(float from, float to) {
  targetPercent_ = to;
  // The bar does not go back: at 40, a call with 30 and 60 leaves it at 40 and lets it climb to
  // 60.
  curPercent = std::max(curPercent, from);
  progressBar->SetValue(curPercent / 100);
}

void LoadingScreen::Reset() {
  curPercent = targetPercent_ = overlayPercent_ = 0;
  progressBar->SetValue(0);
  progress_OverLay->SetValue(0);
}

void LoadingScreen::SetText(std::string_view tip, std::string_view notice) {
  labelTip->SetText(tip);
  SetNotice(notice);
}

void LoadingScreen::ChooseTip(bool doubleTower) {
  const auto rows = LoadingShowCandidates();
  int32_t total = 0;
  for (const LoadingShowTemplateVO* row : rows) total += row->weight;
  const auto show = PickLoadingShow(rows, world().Chance().Int(1, total + 1));
  if (!show) return LogInfo("No loading show found, It should not happen!");
  const auto tip = LoadingTipsTemplateVODataCenter::GetTemplateVO(show->tipID, true);
  // Without a tip, the text and picture stay as they were.
  if (!tip) return;
  SetText(TextOf(tip->desID), "");
  const int32_t picture = doubleTower ? kDoubleTowerPicture : tip->textureID;
  // Drops the former picture when there is no new one or it cannot be set, so that it does not
  // stay beside the wrong tip.
  if (picture < 1 || !tipTexture->SetTexture(picture)) tipTexture->ReleaseTexture();
}

}  // namespace

// Takes each weight off the draw until nothing is left. With weights 3 and 2, draws 1 to 3 pick
// the first row, 4 and 5 the second, and 6 none. A lone row is picked whatever the draw or its
// weight; no rows give null.
Ptr<const LoadingShowTemplateVO> PickLoadingShow(std::span<const LoadingShowTemplateVO* const> rows,
                                                 int32_t draw) {
  for (const LoadingShowTemplateVO* row : rows) {
    draw -= row->weight;
    if (draw <= 0 || rows.size() == 1) return row;
  }
  return nullptr;
}

void UILoadingPanel::Show(bool showTex, bool doubleTower) {
  if (loading_screen) loading_screen->Show(showTex, doubleTower);
}

void UILoadingPanel::Hide() {
  if (loading_screen) loading_screen->Hide();
}

bool UILoadingPanel::IsShown() { return loading_screen && loading_screen->node().IsActive(); }

void UILoadingPanel::UpdateLoadingPercent(float from, float to) {
  if (loading_screen) loading_screen->Raise(from, to);
}

void UILoadingPanel::ResetLoadingPercent() {
  if (loading_screen) loading_screen->Reset();
}

float UILoadingPanel::Percent() { return loading_screen ? loading_screen->curPercent : 0; }

void UILoadingPanel::ShowDownload(int64_t cur, int64_t total) {
  // Also keeps the divisions below from dividing by zero.
  if (total <= 0) return;
  if (!IsShown()) Show(false);
  // The bar starts at the share that is done and creeps towards the next one: 1 of 3 gives 33 to
  // 66. When all is done the target lies above 100, which OnUpdate cuts back to 100.
  UpdateLoadingPercent(static_cast<float>(cur * 100 / total), static_cast<float>((cur + 1) * 100 / total));
}

void UILoadingPanel::SetText(std::string_view tip, std::string_view notice) {
  if (loading_screen) loading_screen->SetText(tip, notice);
}

void UILoadingPanel::SetNotice(std::string_view notice) {
  if (loading_screen) loading_screen->SetNotice(notice);
}

bool UILoadingPanel::HasLoading() { return IsShown() && Percent() < 100; }

KXTask<> UILoadingPanel::WaitForLoadCompletion() {
  if (!HasLoading()) return {};
  // All who wait during the same loading share one producer.
  if (!loading_screen->loadingTCS) loading_screen->loadingTCS.emplace();
  return (*loading_screen->loadingTCS)->Task();
}

}  // namespace game::global
