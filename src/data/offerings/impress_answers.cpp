#include "data/offerings/impress_screen.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"

namespace game {
namespace {

// The daily worship and the fortune sticks have no store: each answer goes straight to their open screen.
template <class Answer, void (ImpressScreen::*kReceive)(const Shared<Answer>&)>
void ToImpressScreen(const Shared<Answer>& answer) {
  ScreenSlot<ImpressScreen>::Call(kReceive, answer);
}

const AnswerHandlers kImpressHandlers{
    &ToImpressScreen<GC_Show_Worship_Msg, &ImpressScreen::ReceiveImpressInfoFromServer>,
    &ToImpressScreen<GC_Worship_Msg, &ImpressScreen::ReceiveImpressResultFromServer>,
    &ToImpressScreen<GC_Show_Ballot_Msg, &ImpressScreen::ReceiveShowBallotFromServer>,
    &ToImpressScreen<GC_Ballot_Msg, &ImpressScreen::ReceiveBallotResultFromServer>,
    &ToImpressScreen<GC_Show_Ranks_Msg, &ImpressScreen::ReceiveShowRanksFromServer>};

}  // namespace
}  // namespace game
