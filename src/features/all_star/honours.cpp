/*
 * Shows the best three of the World Championship, once as an announcement of the latest edition
 * and once as a gallery of all editions. Both panels redraw when the honour data changes, take the
 * result of an edition from WorldStars, and hand its players to the Winner places through BestOf
 * and ShowWinners. Editions are numbered from 1 to the session count, so the count is also the
 * number of the latest one. The announcement leads to the gallery, where prizes are collected and
 * applause is given.
 */
#include <algorithm>

#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/CrossServAllStar_HonorDataUpdate.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "features/all_star/championship.h"
#include "features/all_star/honours.h"
#include "features/all_star/star_player.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServerAllStarChampionEndPanel.h"
#include "panels/CrossServerAllStarHonorPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/pager.h"

namespace game::all_star {
namespace {

// One of the best three. Nobody stands there until the result has come.
class Winner : public Component {
 public:
  // The player is kept for a later tap. A null one hides the star but leaves the place itself, so
  // an edition with fewer than three winners keeps its layout.
  void Show(const Shared<AllStarRoleInfo>& player) {
    player_ = player;
    star_->node().SetActive(player != nullptr);
    if (player) star_->ShowStar(*player);
  }
  void OnCheckPlayerDetail() {
    // A record can be there with a roleKey of 0, which names nobody, so it has no profile to open.
    if (player_ && player_->roleKey != 0) profiles::Open(player_, OtherPlayerInfoType::CrossServ);
  }

 private:
  Shared<AllStarRoleInfo> player_;
  Field<StarPlayer> star_{"star"};
};

WorldStars::Players BestOf(const Shared<GC_Cross_AllStar_Champ_History_Msg>& result) {
  if (!result) return {};
  return ItemsOf(result->roleInfoList);
}

// The order of the list is the ranking: the first player goes to the first place of the scene, and
// so on. Players beyond the last place aren't shown.
void ShowWinners(const Field<std::vector<Ref<Winner>>>& places, const WorldStars::Players& players) {
  int32_t place = 0;
  for (const Ref<Winner>& winner : places) winner->Show(EntryAt(players, place++));
}

// The city announces how the World Championship has ended.
class CrossServAllStarChampionEndPanel : public PanelOf<panels::CrossServerAllStarChampionEndPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::CrossServAllStar_HonorDataUpdate, &CrossServAllStarChampionEndPanel::Redraw);
  }
  // Both checks come before the panel closes. Whoever is refused keeps the announcement, and the
  // server isn't told that he has seen it.
  void Goto() {
    constexpr int32_t kOfTheEnd = 3;
    if (!RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::CrossServAllStar)) return;
    if (WorldStars::GetSessionCount() < 1) return Toast("csaClickTips31");
    ClosePanel();
    Open(panels::CrossServerAllStarHonorPanel);
    CrossallstarCGMessage::CG_Cross_AllStar_Request_buy(kNoticeSeen, kOfTheEnd, true);
  }

 private:
  void Redraw() {
    const int32_t latest = WorldStars::GetSessionCount();
    // With no edition yet there is no result to ask for; the null goes through BestOf as an empty
    // list and clears the places.
    ShowWinners(winners_, BestOf(latest > 0 ? WorldStars::GetHonor(latest) : nullptr));
  }

  Field<std::vector<Ref<Winner>>> winners_{"winners"};
};

// The best three of all championships.
class CrossServAllStarHonorPanel : public PanelOf<panels::CrossServerAllStarHonorPanel> {
 public:
  void OnOpen() override {
    // Each opening starts at the latest edition. The place is kept as a distance from the latest
    // one, so the gallery stays at the front if a new edition arrives while it is open.
    back_ = 0;
    pager_->onTurn = [this](int place) {
      back_ = place;
      Redraw();
    };
    Watch(EmDataType::CrossServAllStar_HonorDataUpdate, &CrossServAllStarHonorPanel::Redraw);
  }
  // The same request carries the prize, the applause and the notice that was seen; its first
  // argument tells them apart.
  void OnReward() { CrossallstarCGMessage::CG_Cross_AllStar_Request_buy(kPlaceReward, 1, true); }
  void OnFans() { CrossallstarCGMessage::CG_Cross_AllStar_Request_buy(kApplause, 1, true); }

 private:
  void Redraw() {
    const int32_t last = WorldStars::GetSessionCount();
    const auto honours = WorldStars::State().honorData;
    if (!honours || last < 1) return;
    // With 5 editions and back_ at 2, edition 3 is shown, which is also place 2 in the pager's
    // list 5, 4, 3, 2, 1. The lower bound of 1 keeps the number on an edition that exists.
    const int32_t shown = std::max(last - back_, 1);
    std::vector<int64_t> editions;  // the latest first
    for (int32_t edition = last; edition > 0; --edition) editions.push_back(edition);
    pager_->Show(std::move(editions), shown);
    title_->SetText(TextOf("interfaceId104", shown));
    const WorldStars::Players players = BestOf(WorldStars::GetHonor(shown));
    ShowWinners(winners_, players);

    const bool latest = shown == last;
    latest_part_->SetActive(latest);
    fans_->SetText(TextOf("interfaceId107",
                          FanCount(honours->wordPeopleCount, WorldStars::GetTimeSinceActivityStart())));
    applaud_->SetIsEnabled(honours->levelWordCount > 0);
    constexpr std::string_view kPlaces[] = {"interfaceId108", "interfaceId109", "interfaceId110"};
    // The player is looked for in the edition that is shown, so the text changes as he turns the
    // pages. Whoever isn't among its first three gets an empty one.
    const int32_t own =
        IndexWhere(players, [&](const auto& player) { return player->roleKey == honours->userId; });
    own_->SetText(0 <= own && own < std::ssize(kPlaces) ? TextOf(kPlaces[own]) : "");
    collect_->node().SetActive(honours->isReceieve < 1);
  }

  int32_t back_ = 0;  // so many editions before the latest
  Field<Pager> pager_{"pager"};
  Field<UILabel> title_{"edition"}, fans_{"fans"}, own_{"ownPlace"};
  Field<std::vector<Ref<Winner>>> winners_{"winners"};
  Field<Node> latest_part_{"latest"};
  Field<UIButton3> applaud_{"applaud"}, collect_{"collectPrize"};
};

const ComponentClass<Winner, &Winner::OnCheckPlayerDetail> kWinnerClass;
const PanelClass<CrossServAllStarChampionEndPanel, &CrossServAllStarChampionEndPanel::Goto> kChampionEnd(
    panels::CrossServerAllStarChampionEndPanel);
const PanelClass<CrossServAllStarHonorPanel, &CrossServAllStarHonorPanel::OnReward,
                 &CrossServAllStarHonorPanel::OnFans>
    kHonours(panels::CrossServerAllStarHonorPanel);
const PanelSample kChampionEndSample(panels::CrossServerAllStarChampionEndPanel, {.player = "star10"});
const PanelSample kHonoursSample(panels::CrossServerAllStarHonorPanel, {.player = "star10"});

}  // namespace

// Divisions drop the remainder, and the last term runs from 0 to 4 and starts again every 250
// seconds. With 1000 known after 620 seconds: 620 / 30 is 20, 620 / 50 is 12, 12 % 5 is 2, so
// 1022.
int64_t FanCount(int64_t known, int64_t seconds) { return known + seconds / 30 + seconds / 50 % 5; }

}  // namespace game::all_star
