/*
 * Fills one row of the chat list. The row picks its left or right half by who wrote the line, and
 * that half sorts the line into one of four kinds by its key, channel and text. The share links
 * are tried before the text is set, because the words left beside a link are what the label and
 * the team fight's number are made from. The click handlers read the line and the number kept from
 * the last filling, so SetInfo has to run before any of them.
 */
#include "core/text_checks.h"
#include "data/chat/chat_data_center.h"
#include "data/chat/rtm_tool.h"
#include "data/club/club_data_center.h"
#include "data/club/club_handlers.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/role/server_label.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "engine/text.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/tasks.h"
#include "features/chat/chat_text.h"
#include "features/chat/share_links.h"
#include "features/profiles/public/profile.h"
#include "panels/ClubDonationPanel.h"
#include "protocol/chargefee.h"
#include "protocol/team_server.h"
#include "shell/game_state.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/club.h"
#include "tables/rows/heroes.h"
#include "tables/rows/team_fights.h"
#include "tables/rules/heroes.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/parts/show_text.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/written_text.h"

namespace game::chat {
namespace {

// No input allows so much; a longer line must not fill the window.
constexpr int32_t kMaxShownWidth = 400;

enum class LineKind { Words, Donation, TeamRecruit, RedPacket };

// Whatever can be opened or joined from its line has a key there.
LineKind KindOf(const WorldOutEx& line) {
  if (line._data->giftKey == 0) return LineKind::Words;
  // The order of the tests matters: a keyed club line without text is a donation, the same line
  // with the text "12" is a call to team fight 12, and a keyed line in the world channel is a red
  // packet.
  if (line.Channel() == EmTalkMsgType::Club && line._data->content.empty()) return LineKind::Donation;
  const bool recruits = line.Channel() == EmTalkMsgType::Club || line.Channel() == EmTalkMsgType::Team;
  return recruits ? LineKind::TeamRecruit : LineKind::RedPacket;
}

std::string Shortened(std::string_view text) {
  return MUtils::TruncateString(OneLine(text), kMaxShownWidth, "...");
}

std::string DonationText(int64_t fragmentId) {
  // For a donation the key is a hero fragment's id, so it is narrowed to the 32 bits of the
  // table's ids. The text names the hero to whom the fragment belongs.
  const auto hero =
      HeroTemplateVODataCenter::GetTemplateVO(HeroOfFragment(static_cast<int32_t>(fragmentId)), false);
  if (!hero) LogError("this id is not in heroFragmentVO");
  return hero ? TextOf("Club_MessageOut_Donation", TextOf(hero->nameType)) : "";
}

std::string RecruitText(int32_t transcriptId) {
  // An unknown fight still gives the sentence, only with an empty name in it.
  const auto row = TeamFightingTemplateVODataCenter::GetTemplateVO(transcriptId, false);
  return TextOf("TeamFightingTeamPanel_JoinInFromChat",
                row ? Format("{0}-{1}", TextOf(row->teamNameId1), TextOf(row->teamNameId2)) : "");
}

// A line with its sender. Its labels have no markup, so what players wrote shows as they wrote it.
class UIUseHornListItem : public Component {
 public:
  // Each part is set both ways, shown or hidden, so nothing of a former line stays when the row is
  // filled anew. ShowTranslation reads the content label and so must come after the text is set.
  void SetInfo(const Shared<WorldOutEx>& line) {
    line_ = line;
    const LineKind kind = KindOf(*line);
    const std::string words = ShowShare();
    // The text of a recruiting line is the number of the team fight. Text that is no number gives
    // 0, which OnTeamFightingJoin turns away.
    transcriptId_ = kind == LineKind::TeamRecruit ? ParseNumber<int32_t>(words).value_or(0) : 0;
    part::ShowText(contentLabel, {Content(kind, words)});
    objRedPacket->SetActive(kind == LineKind::RedPacket);
    clubDonationGoto->SetActive(kind == LineKind::Donation);
    lblTeamJoinIn->SetActive(kind == LineKind::TeamRecruit && !line->IsMine());
    ShowSender();
    ShowTranslation();
  }

  void OnTranslateClick() {
    // Hidden at once, so that a second tap can't ask again; ShowTranslation decides about the
    // button at the next filling. What goes out is the label's text, already shortened, so the
    // translation covers what the reader sees.
    translateBtn->SetActive(false);
    const std::string text = TextToTranslate(contentLabel->Text());
    if (!text.empty()) RtmTool::TranslateHorn(text, line_->worldOutId, line_->Channel());
  }

  void OnRedPacketClicked() {
    ChatDataCenter::PickRedPacket(line_->_data);
    ChargefeeCGMessage::CG_Show_ChargeFee(Line().giftKey);
  }

  void OnClubDonationBtnClick() {
    constexpr auto kDonation = static_cast<int32_t>(EmClubFunctionID::Donation);
    // Club ids begin at 1. A player without a club is turned away before the club's functions are
    // looked at.
    if (RoleDataCenter::Info().clubId < 1) return Toast("crossAlliance81");
    if (!ClubDataCenter::IsClubFunctionOpened(kDonation)) {
      const auto row = ClubFunctionTemplateVODataCenter::GetTemplateVO(kDonation, true);
      return UIPopTipsManager::PopText(row ? TextOf(row->clickTips) : "");
    }
    const bool in_club = GameStateManager::Instance().IsIn(GameState::GS_CLUB);
    in_club ? Open(panels::ClubDonationPanel) : OpenOverHall(panels::ClubDonationPanel);
  }

  void OnTeamFightingJoin() {
    // 0 stands for a line that recruits nobody or whose number could not be read.
    if (transcriptId_ <= 0) return;
    TeamFightingDataCenter::ExpectQuickJoin(transcriptId_);
    const auto row = TeamFightingTemplateVODataCenter::GetTemplateVO(transcriptId_, false);
    if (!row) return;
    if (!TeamFightingDataCenter::IsOpenToday(*row)) return Toast("TeamFightingTeamPanel_TodayNotOpen");
    const bool knows_levels = !!TeamFightingDataCenter::State().openLevelMsg;  // or else the server says it
    // The level after the newest open one may still be joined: if GetOpenNewLevelByType gives 3, a
    // battleOrder of 4 passes and 5 is refused.
    if (knows_levels && TeamFightingDataCenter::GetOpenNewLevelByType(row->teamType) + 1 < row->battleOrder)
      return Toast("TeamFightingTeamPanel_JoinButMyNotOpen");
    TeamServerCGMessage::CG_Quick_Join_Team(Line().msgtype, Line().giftKey);
  }

  void OnClickIcon() {
    using enum OtherPlayerInfoType;
    // By channel, the card that tells of the sender.
    constexpr OtherPlayerInfoType kModes[ChatDataCenter::kChannels] = {Friend, Club, Friend,
                                                                       Friend, Club, CrossAlliance};
    // The message type is the index into kModes, so 1 gives the Club card and 5 the CrossAlliance
    // one. A new channel needs its entry there: a shorter list would still compile and give the
    // enum's zero value. The player's own lines open no card.
    if (!line_->IsMine()) profiles::Open(Line().uid, kModes[Line().msgtype]);
  }

 private:
  // Valid only after SetInfo, since line_ starts out empty.
  const WorldOut& Line() const { return *line_->_data; }

  std::string Content(LineKind kind, std::string_view words) const {
    switch (kind) {
      case LineKind::Words: return Shortened(words);
      case LineKind::Donation: return DonationText(Line().giftKey);
      // SetInfo has to store the number before it asks for the content.
      case LineKind::TeamRecruit: return RecruitText(transcriptId_);
      case LineKind::RedPacket: return "";  // a picture
    }
    // All four kinds return above; this is only for a value outside the enum.
    return "";
  }

  // Returns the words that remain beside the link.
  std::string ShowShare() {
    // A link is shown only if the line has a share, a bracketed caption and parameters that suit
    // the kind; otherwise it is switched off.
    const auto& share = Line().chatParam;
    const auto rest = WithoutShareCaption(Line().content);
    const Ref<UIChatParamCtrlBase> links[] = {shareHeroComponent, shareClubComponent, shareYuhunComponent};
    bool linked = false;
    for (int32_t kind = 1; const auto& link : links) {
      // A link's place in the array, counted from 1, is the share type it serves. Type 2 fails
      // against the hero link (1), meets the club link (2) and fails against the last one (3).
      // SetData runs only for the link that matches.
      const bool shown = share && share->type == kind++ && rest && link->SetData(Line().uid, *share);
      link->node().SetActive(shown);
      linked |= shown;
    }
    // If no link took the share, the whole content stays, brackets included, so that the line can
    // still be read.
    return linked ? *rest : Line().content;
  }

  void ShowSender() {
    const RoleInfoBean& role = RoleDataCenter::Info();
    std::string name = OneLine(Line().name);
    // Server 0 means that none is known, and then nothing is added to the name. Only the
    // CrossAlliance channel shows servers.
    const int32_t server = line_->IsMine() ? RolePort::Get().ServerId() : RoomServer(Line());
    if (line_->Channel() == EmTalkMsgType::CrossAlliance && server != 0)
      name += Join(" (", MUtils::ServerIdFormatString(server), ')');
    PlayerLook look = PlayerLook::Of(Line());
    look.name = name;
    // Own lines show the level of today, not the one that came with the line.
    if (line_->IsMine()) look.level = role.lv;
    node().GetComponent<PlayerTag>()->Show(look);
  }

  void ShowTranslation() {
    // An empty translation counts as done: the button stays away, and translateLine stays hidden
    // because there is nothing to show. A line without any translation has no value here and may
    // get the button.
    translateBtn->SetActive(!line_->IsMine() && !line_->translated && !contentLabel->Text().empty() &&
                            !RtmTool::IsTranslating(line_->worldOutId) &&
                            RoleDataCenter::IsFunctionOpened(EmFunctionID::Translate));
    part::ShowText(translateContent, {Shortened(line_->translated.value_or(""))});
    translateLine->SetActive(!translateContent->Text().empty());
  }

  Field<UILabel> contentLabel{"contentLabel"};
  Field<Node> objRedPacket{"objRedPacket"};
  Field<Node> clubDonationGoto{"clubDonationGoto"};
  Field<Node> lblTeamJoinIn{"lblTeamJoinIn"};
  Field<UIChatParamCtrlBase> shareHeroComponent{"shareHeroComponent"};
  Field<UIChatParamCtrlBase> shareClubComponent{"shareClubComponent"};
  Field<UIChatParamCtrlBase> shareYuhunComponent{"shareYuhunComponent"};
  Field<Node> translateBtn{"translateBtn"};
  Field<Node> translateLine{"translateLine"};
  Field<UILabel> translateContent{"translateContent"};
  // Shared, so the click handlers still have their line when the channel has dropped it meanwhile.
  Shared<WorldOutEx> line_;
  int32_t transcriptId_ = 0;  // the team fight to which the line invites
};

// The player's own lines stand at the right, all others at the left.
class UIUseHornItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto line = Data<WorldOutEx>();
    const bool is_mine = line->IsMine();
    // Both halves are switched each time, since the same row may show another player's line first
    // and an own one later. Only the visible half is filled; the hidden one keeps what it had.
    mine->node().SetActive(is_mine);
    other->node().SetActive(!is_mine);
    (is_mine ? mine : other)->SetInfo(line);
  }

 private:
  Field<UIUseHornListItem> other{"other"};
  Field<UIUseHornListItem> mine{"mine"};
};

const ComponentClass<UIUseHornListItem, &UIUseHornListItem::OnTranslateClick,
                     &UIUseHornListItem::OnRedPacketClicked, &UIUseHornListItem::OnClubDonationBtnClick,
                     &UIUseHornListItem::OnTeamFightingJoin, &UIUseHornListItem::OnClickIcon>
    kLineClass;
const ComponentClass<UIUseHornItem> kRowClass;

}  // namespace
}  // namespace game::chat
