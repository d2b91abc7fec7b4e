/*
 * Gives the crystal of heroes and the crystal of artifacts the same set of static functions, so
 * that templates can take either type. Each reads its own store for faces and texts, opens its own
 * panels and sends through its own message class. The types hold no state, and requests return
 * nothing: callers learn the outcome from data events.
 */
#include "features/resonance/crystals.h"

#include "data/heroes/hero_queries.h"
#include "enums/items.h"
#include "features/recruit/public/featured.h"
#include "panels/CombineShopPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/ResonanceCrystalArtifactPopup.h"
#include "panels/ResonanceCrystalChooseArtifactPanel.h"
#include "panels/ResonanceCrystalChooseHeroPanel.h"
#include "panels/ResonanceCrystalPopup.h"
#include "shell/texts.h"

// The resonance crystals, which lend the level of the best heroes or artifacts to others.
namespace game::resonance {

// Null means either that the place has no entry or that the entry has no hero. Callers treat both
// as an empty place.
HeroCrystal::Unit HeroCrystal::InBaseline(int32_t place) {
  const auto entry = Store::GetBaselineHeroData(place);
  return entry ? entry->heroData : nullptr;
}

void HeroCrystal::ShowFace(HeroPortraitCtrl& face, const HeroData& hero) {
  face.SetPortrait(hero);
  face.SetLevel(hero.heroServerData->lv, "", hero.Key());
}

// The level that the slots lend.
static int32_t LevelOfHeroes() {
  const auto& best = HeroCrystal::Store::State().BaselineHeroList;
  // The last entry sets the level, which is the lowest of the baseline as long as the store lists
  // the best first: levels 240, 230 and 200 would lend 200. An empty baseline lends 0.
  return best.empty() ? 0 : best.back()->GetLevel();
}

std::string HeroCrystal::Hint() {
  return BaselineIsFull() ? TextOf("crystal_hero_hint", LevelOfHeroes()) : TextOf("crystal_hero_asleep");
}

std::string HeroCrystal::ConfirmPutIn(int64_t key) {
  // The key must belong to a hero the player still has, since the result is used without a test.
  const int32_t own = HeroQueries::GetHeroDataByKey(key)->heroServerData->lv, lent = LevelOfHeroes();
  // An equal level is no gain either: 180 against 200 names both numbers, 200 against 200 gives
  // the other text. Both are only questions, and neither forbids the move.
  return own < lent ? TextOf("crystalTips15", own, lent) : TextOf("crystal_no_gain");
}

void HeroCrystal::OpenBaselineSource() {
  if (CheckNoDebt(recruit::kRecruitFunction)) Open(panels::RecruitPanel);
}

void HeroCrystal::OpenPutIn(const Shared<Slot>& slot) { Open(panels::ResonanceCrystalChooseHeroPanel, slot); }

void HeroCrystal::OpenTakeOut(const Shared<Slot>& slot) { Open(panels::ResonanceCrystalPopup, slot); }

void HeroCrystal::Request() { CrystalCGMessage::CG_Show_Crystal_Info(true); }

void HeroCrystal::BuySlot(int32_t position, int32_t way) {
  CrystalCGMessage::CG_Crystal_Buy_Pos(position, way, true);
}

void HeroCrystal::Operate(Operation operation, int32_t position, int64_t key, int32_t gear_mark) {
  // The message takes the gear mark before the position and the key, unlike this function. The
  // artifact message has the same order.
  CrystalCGMessage::CG_Crystal_Hero_Operate(static_cast<int32_t>(operation), gear_mark, position, key, true);
}

ArtifactCrystal::Unit ArtifactCrystal::InBaseline(int32_t place) {
  const auto entry = Store::GetBaselineArtifactData(place);
  return entry ? entry->artifactData : nullptr;
}

void ArtifactCrystal::ShowFace(UIIconCtrl& face, const ArtifactDataInfo& artifact) {
  const ArtifactData& record = *artifact.artifactBagInfo;
  face.SetInfo(record.artifactId, EItemType::Artifact, 0, true, record.artifactGrade);
  face.SetHerolv(artifact.GetArtifactStrengLevel());
  // Follows SetHerolv so that the text from the store, which may be coloured, is the one that
  // stays.
  face.heroLv->SetText(Store::LevelTextChangeColor(Join(artifact.GetArtifactStrengLevel()), artifact.Key()));
}

std::string ArtifactCrystal::Hint() {
  return TextOf(BaselineIsFull() ? "crystal_artifact_hint" : "crystal_artifact_asleep");
}

// The key is ignored: artifacts get one fixed question, without a comparison of levels.
std::string ArtifactCrystal::ConfirmPutIn(int64_t) { return TextOf("crystalArtifactTips08"); }

void ArtifactCrystal::OpenBaselineSource() {
  constexpr int32_t kAncientSacredShop = 15, kArtifacts = 2;
  Open(panels::CombineShopPanel, kAncientSacredShop, kArtifacts);
}

void ArtifactCrystal::OpenPutIn(const Shared<Slot>& slot) {
  Open(panels::ResonanceCrystalChooseArtifactPanel, slot);
}

void ArtifactCrystal::OpenTakeOut(const Shared<Slot>& slot) {
  Open(panels::ResonanceCrystalArtifactPopup, slot);
}

void ArtifactCrystal::Request() { Crystal2CGMessage::CG_Show_Artifact_Info(true); }

void ArtifactCrystal::BuySlot(int32_t position, int32_t way) {
  Crystal2CGMessage::CG_Artifact_Buy_Pos(position, way, true);
}

void ArtifactCrystal::Operate(Operation operation, int32_t position, int64_t key, int32_t gear_mark) {
  Crystal2CGMessage::CG_Artifact_Hero_Operate(static_cast<int32_t>(operation), gear_mark, position, key,
                                              true);
}

}  // namespace game::resonance
