/*
 * Lets a player advertise the club in the chat, with a wait between two adverts. The page
 * component does the work: it cuts the input, checks the wait, sends in a coroutine and starts the
 * next wait once the server has agreed. The two panels are thin frames, one of which opens on its
 * first tab.
 */
#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/chat/chat_data_center.h"
#include "data/club/club_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/input_field.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/ClubCrossRecruitPanel.h"
#include "panels/ClubRecruitPanel.h"
#include "protocol/send.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/texts/written_text.h"

namespace game::club {
namespace {

// Kept outside the page object, so closing and reopening the page does not shorten the wait.
PerLogin<Deadline> next_advert;

// Sends an advert for the club to the world chat. The piece is `ClubRecruitPage`.
class ClubRecruitUIPanel : public ScreenPart {
 public:
  void OnEnable() override { content->Set("defaultText", TextOf("Club_RecruitInfo")); }

  void TruncateChatInput() { CutInput(*content, StaticDataCenter::GetConstVO()->cluboutmax); }
  // Without a club the click does nothing. During the wait the player is told how much time is
  // left, and what he has written stays in the input.
  void OnSendChat() {
    const auto& club = ClubDataCenter::State().clubInfo;
    if (!club) return;
    if (!next_advert->Passed()) return Toast("Club_RecruitSendCoolDown", TimeLeftText(next_advert->Left()));
    SendAdvert(club->id, OneLine(content->Value()));
  }

 private:
  // Both values are copies taken at the click, so later changes to the input or the club data do
  // not alter a request under way.
  KXTask<> SendAdvert(int64_t club, std::string advert) {
    // An empty advert is not refused; the usual text goes out in its place.
    const auto sending =
        Send(ChatDataCenter::ClubAdvertisment, club, advert.empty() ? TextOf("ClubAdvertisment") : advert);
    const auto sent = co_await sending;
    // A failed send leaves next_advert alone, so the player need not sit out a wait for an advert
    // that never went out.
    if (!sent) co_return;
    *next_advert = Deadline::In(StaticDataCenter::GetConstVO()->club_recruit_CD);
    Toast("Club_RecruitSendSuccess");
  }

  Field<UIInput> content{"content"};
};

// For officers: who wants to join, and an advert to find more.
class UIClubCrossRecruitPanel : public PanelOf<panels::ClubCrossRecruitPanel> {
 public:
  void OnOpen() override { tabCtrl->SelectTab(0); }

 private:
  Field<UITabCtrl> tabCtrl{"tabCtrl"};
};

// The same advert as a dialog of its own.
class ClubRecruitDialog : public PanelOf<panels::ClubRecruitPanel> {
  void OnOpen() override {}
};

const ComponentClass<ClubRecruitUIPanel, &ClubRecruitUIPanel::TruncateChatInput,
                     &ClubRecruitUIPanel::OnSendChat>
    kRecruitingPageClass;
const PanelClass<UIClubCrossRecruitPanel> kCrossPanel(panels::ClubCrossRecruitPanel);
const PanelSample kCrossSample(panels::ClubCrossRecruitPanel, {.player = "leader"});
const PanelClass<ClubRecruitDialog> kRecruitingDialog(panels::ClubRecruitPanel);
const PanelSample kRecruitingSample(panels::ClubRecruitPanel, {.player = "leader"});

}  // namespace
}  // namespace game::club
