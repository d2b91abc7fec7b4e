#include "battle/sim/world.h"
#include "battle/view/scripted_heroes.h"
#include "data/guide/dialogue_logic.h"
#include "features/guide/beginners_guide.h"
#include "features/guide/public/guide_engine.h"
#include "panels/TorvekVSMalrunPanel.h"
#include "platform/video_player.h"
#include "tables/rules/waves.h"

namespace game::guide {

using battle::AutoSendHeroToBattle;
using battle::EmAutoSendHeroToBattleType;

// One that has to wait for another counts as played: its callback is still to come.
bool BattleStory::PlayDialog(int32_t dialogueId, Callback<> ended) {
  if (!DialogueLogic::GetDialogueGroupByID(dialogueId)) return false;
  DialogueLogic::PlayDialog(dialogueId, true, std::move(ended));
  return true;
}

// The tutorial has no button that starts it: its opening scene does, whatever becomes of the guide.
void BattleStory::EnterScene(int32_t waveId) {
  DialogueLogic::PlayWaveOpenDlg();
  AutoSendHeroToBattle::Init(waveId);
  AutoSendHeroToBattle::TryAutoSendHeroToBattle(EmAutoSendHeroToBattleType::EnterScene);
  if (waveId != kTutorialWave) return;
  VideoPlayer::PlayIntroVideo({});
  Open(panels::TorvekVSMalrunPanel);
}

void BattleStory::MonsterCreated(int32_t, int32_t monsterId) {
  AutoSendHeroToBattle::TryAutoSendHeroToBattle(EmAutoSendHeroToBattleType::CreateMonster, monsterId);
}

void BattleStory::UpdateAutoSendHero(int32_t) { AutoSendHeroToBattle::Update(); }

void BattleStory::WaveBegan(int32_t waveId, int32_t index) { MarkMonstersReached(waveId * 100 + index); }

bool BattleStory::HoldsResult() { return HoldResultForStep(); }

}  // namespace game::guide
