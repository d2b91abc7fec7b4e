/*
 * Shows the hymn as a book that is turned chapter by chapter, and the story of its loss as a row
 * of pictures. The book asks the server for what it lacks, and data messages then lead to Redraw
 * or ShowRooms. The first Redraw after opening picks the page; later ones keep it. Two views share
 * the work of turning: one is seen while the other waits beyond the edge, and a leaf hides the
 * exchange. page_, front_ and turning_ tie these steps together, and a turn is refused while
 * turning_ still runs.
 */
#include <algorithm>

#include "core/geometry.h"
#include "data/activities/unlocked_gifts.h"
#include "data/battle_hymn/on_hook_rooms.h"
#include "data/dots/dots.h"
#include "data/help.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/role/debts.h"
#include "data_types/LostBattleHymnInitData.h"
#include "data_types/LostBattleHymnUpdateData.h"
#include "data_types/VuvazavOnHookAwardData.h"
#include "data_types/VuvazavOnHookInitData.h"
#include "data_types/VuvazavOnHookOrUseItemData.h"
#include "engine/draw/text_direction.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/tween.h"
#include "enums/guide.h"
#include "enums/red_points.h"
#include "features/battle_hymn/rules.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UILostBattleHymnDetailPanel.h"
#include "panels/UILostBattleHymnHelpPanel.h"
#include "panels/UILostBattleHymnPanel.h"
#include "panels/UIVuvazavOnHookPanel.h"
#include "shell/ask.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/battle_hymn.h"
#include "tables/rows/heroes.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/stage/stand_figure.h"

namespace game::battle_hymn {
namespace {

using Rooms = VuvazavOnHookDataCenter;

constexpr float kMoveTime = 0.5f, kAway = 2300;      // seconds; to beyond any screen's edge
constexpr float kLeafTime = 0.3f, kLeafAway = 1900;  // until the leaf that turns covers the page
constexpr float kFigureHeight = 210;

enum SettingId : int32_t { kHelpText = 1, kGoals = 3, kGoalIcons = 4 };  // rows of the hymn's settings
// A missing row gives an empty text, so callers need no check of their own.
std::string_view Setting(SettingId id) {
  const auto row = RowLoggedOnce<elegyGeneralTemplateVO>(id);
  return row ? std::string_view(row->value1) : std::string_view();
}

// A verse with the hero who holds it.
class LostBattleHymnLevelItem : public Component, public PointerTarget {
 public:
  // Keeps the level for OnClick, so Show must have run before the item can be clicked. A closed
  // verse shows its hero in grey and hides its name; the description is for the current one only.
  void Show(const Shared<OneLevelData>& level) {
    level_ = level;
    const elegyOutpostTemplateVO& row = *level->levelData;
    const auto hero = Hymn::GetHeroData(row.robotID);
    const bool is_won = level->state == OutpostState::Won, is_current = level->state == OutpostState::Current,
               is_closed = level->state == OutpostState::NotOpen;
    // A hero that is not found gives model 0, and the rest of the item is still filled.
    StandFigure(*figure, hero ? hero->model : 0, kFigureHeight);
    figure->SetGray(is_closed);
    if (is_current) figure->Play(UIModel::kIdle, true);
    paper->SetSprite(is_current ? "ui/card" : is_won ? "ui/card_kraft" : "ui/card_dark");
    verse->SetText(is_closed ? "" : TextOf(row.outpostName));
    description->SetText(is_current ? TextOf(row.heroDescribe) : "");
    won->SetActive(is_won);
    lock->SetActive(is_closed);
    boxDot->SetActive(BoxOf(*level) == kReady);
  }
  void OnClick() override {
    // Debt is checked before the state, so a player in debt does not get as far as the toast about
    // a closed verse.
    if (!CheckNoDebt(kFunction)) return;
    if (level_->state == OutpostState::NotOpen) return Toast("elegyTurn1");
    Open(panels::UILostBattleHymnDetailPanel, level_);
  }

 private:
  Field<UISprite> paper{"paper"};
  Field<UIModel> figure{"figure"};
  Field<UILabel> verse{"verse"}, description{"description"};
  Field<Node> won{"won"}, lock{"lock"}, boxDot{"boxDot"};
  Shared<OneLevelData> level_;
};

// The verses of a chapter, three or four.
class LostBattleHymnContentView : public Component {
 public:
  void Show(const OneChpaterData& chapter) {
    for (size_t i = 0; i < verses.size(); ++i) {
      // The page has a fixed set of items; those beyond the chapter's verses are hidden. With four
      // items and three verses, the item at index 3 goes dark and its old level is not touched.
      verses[i]->node().SetActive(i < chapter.levelList.size());
      if (i < chapter.levelList.size()) verses[i]->Show(chapter.levelList[i]);
    }
  }

 private:
  Field<std::vector<Ref<LostBattleHymnLevelItem>>> verses{"verses"};
};

// The hymn, a chapter to a page.
class LostBattleHymnPanel : public PanelOf<panels::UILostBattleHymnPanel>, public Book {
 public:
  void OnOpen() override {
    // Everything that an earlier opening may have left is reset here. Routines stop before
    // turning_ is dropped, since a turn that went on would still move the views and page_.
    StopRoutines();
    Keep(ScreenSlot<Book>::Fill(*this));
    turning_ = nullptr;
    // No page yet, which makes the next Redraw with chapters call Begin.
    page_ = -1;
    front_ = 0;
    // A duration of 0 puts the views in place at once: the first in sight, the second beyond the
    // edge, in agreement with front_ being 0.
    TweenPosition::Start(views[0]->node(), 0, Vec3());
    TweenPosition::Start(views[1]->node(), 0, Vec3{kAway, 0, 0});
    contents->SetActive(false);
    leaf->SetActive(false);
    Watch(EmDataType::LostBattleHymnInitData, &LostBattleHymnPanel::Redraw);
    Watch(EmDataType::LostBattleHymnUpdateData, &LostBattleHymnPanel::Redraw);
    Watch(EmDataType::VuvazavOnHookInitData, &LostBattleHymnPanel::ShowRooms);
    Watch(EmDataType::VuvazavOnHookAwardData, &LostBattleHymnPanel::ShowRooms);
    Watch(EmDataType::VuvazavOnHookOrUseItemData, &LostBattleHymnPanel::ShowRooms);
    AskWith(&LostBattleHymnPanel::Request);
    PopUpWaitingGift();
  }

  void OnTurn(int32_t step) {
    // turning_ also holds the routine of ShowFought, so pages cannot be turned while the verse
    // just fought is about to open.
    if (page_ < 0 || (turning_ && !turning_->Done())) return;
    switch (TurnFrom(page_, step, Count(), Hymn::IsLastChapter())) {
      case Turn::Goes: turning_ = StartRoutine(TurnPage(step)); break;
      case Turn::IsFirst: return Toast("elegyTurn4");
      case Turn::IsLast: return Toast("elegyTurn3");
      case Turn::NotReached: return Toast("elegyTurn2");
    }
  }
  void OnClickHelp() { ShowHelp(Setting(kHelpText)); }
  void OnClickVuvazavOnHook() {
    if (CheckNoDebt(kFunction)) Open(panels::UIVuvazavOnHookPanel);
  }

  void Celebrate() override {
    // Taking the news even when the page is not there yet is intended to pair with the check
    // below: Greet needs a chapter, the effects do not.
    const auto [won, new_chapter] = Hymn::TakeNews();
    if (won) numEffect->Play();
    if (new_chapter) nextEffect->Play();
    BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::VuvazavOnHookGuide, Hymn::State().CurrentLevelID);
    if (page_ >= 0) Greet();
  }

 private:
  static const std::vector<Shared<OneChpaterData>>& Chapters() { return Hymn::State().AllChapterData; }
  static int32_t Count() { return static_cast<int32_t>(Chapters().size()); }
  const OneChpaterData& Chapter() const { return *Chapters()[static_cast<size_t>(page_)]; }

  void Request() {
    // Each request is sent only when its data is absent; data that is already there is not asked
    // for again.
    if (Chapters().empty()) ElegyCGMessage::CG_Request_Elegy(kInit, 0, {}, true);
    if (Rooms::State().AllRoomData.empty()) ElegyCGMessage::CG_Elegy_Auto_Init(true);
  }

  void Redraw() {
    if (Chapters().empty()) return;
    contents->SetActive(true);
    if (page_ < 0) Begin();
    // Keeps the page within the list should it have become shorter, since Chapter() indexes
    // without a check.
    page_ = std::min(page_, Count() - 1);
    // Both views get the same chapter, so it does not matter here which of them is in front.
    for (const auto& view : views) view->Show(Chapter());
    ShowFrame();
    ShowRooms();
  }

  // After a fight, or a look at an old one, with its chapter.
  void Begin() {
    // A level above 0 means that the player comes from a fight, and the book opens at that fight's
    // chapter; otherwise it opens at the current one. If the chapter is not in the list, the last
    // page is taken.
    const int32_t level = Hymn::State().foughtLevel, chapter = Hymn::GetChapterID(level);
    page_ = Hymn::GetCurrentChapterIndex(level > 0 ? chapter : Hymn::CurrentChapter());
    if (page_ < 0) page_ = Count() - 1;
    if (level < 1) return Greet();
    // A fight in an older chapter is remembered on purpose: TurnPage needs it to ask about rewards
    // left behind there.
    if (chapter == Hymn::CurrentChapter()) Hymn::ForgetFight();
    const auto verse = Hymn::GetLevelDataByLevelID(level);
    // With a first look due, the verse's own panel is opened and the celebration is not started
    // from here.
    if (verse && Hymn::TakeFirstLook()) {
      turning_ = StartRoutine(ShowFought(verse));
    } else {
      Celebrate();
    }
    AnnounceRoom();
  }
  // Once the page behind it is there.
  Routine ShowFought(Shared<OneLevelData> verse) {
    constexpr double kPageSeen = 0.4;
    // The token lives as long as the routine, so touches are blocked during the wait and freed
    // when the routine ends, also if it is stopped early. The verse is taken by value because the
    // caller's variable is gone after the first wait.
    const BlockToken block = BlockTouches();
    co_await RealSeconds(kPageSeen);
    Open(panels::UILostBattleHymnDetailPanel, verse);
  }
  // Whoever holds the next verse is heard.
  void Greet() const {
    for (const auto& level : Chapter().levelList) {
      // Verses that are won or closed give no hero, so a chapter without a current verse stays
      // silent.
      const auto hero =
          level->state == OutpostState::Current ? Hymn::GetHeroData(level->levelData->robotID) : nullptr;
      if (hero) DisplayModelManager::PlayHeroBornSound(hero->heroID);
    }
  }
  static void AnnounceRoom() {
    const int32_t room = Rooms::GetNewOpenRoomID();
    // A false result ends it here, with neither dot nor toast.
    if (!Rooms::AnnounceRoom(room)) return;
    SetDot(EmRedPointType::VuvazavOnHookClient, 1);
    const auto row = elegyAutoHouseTemplateVODataCenter::GetTemplateVO(room, false);
    if (row) Toast("elegyAutoTipsClient15", TextOf(row->houseName));
  }

  Routine TurnPage(int32_t step) {
    const int32_t fought = Hymn::GetChapterID(Hymn::State().foughtLevel);
    // True only when the last fight was in a chapter before the current one and this turn lands on
    // the last page. With three chapters, page_ 1 and step 1 give 2, which is Count() - 1.
    if (fought > 0 && fought < Hymn::CurrentChapter() && page_ + step == Count() - 1) {  // enters a new one
      const auto left = Hymn::GetChapterDataByChapterID(fought);
      if (left && Hymn::ChapterDataHaveReward(*left)) {
        const auto asking = Ask(TextOf("elegyTurn5"));
        const bool agreed = co_await asking;
        // Nothing has moved up to here, so a refusal leaves the book as it was, and the finished
        // routine lets the player turn again.
        if (!agreed) co_return;
      }
      Hymn::ForgetFight();
      nextEffect->Stop();
    }
    // page_ changes only after the question is settled; from here the turn goes through to its
    // end.
    page_ += step;
    // The sign of way gives the side from which the new page comes. With way 1 the leaf starts at
    // 1900 and leaves to -1900, the new page starts at 2300 and the old one is put at -2300.
    const float way = static_cast<float>(step) * ReadingWay(), side = kAway * way;
    Node& leaving = views[front_]->node();
    // Swaps 0 and 1, so there have to be two views.
    front_ = 1 - front_;
    Node& coming = views[front_]->node();
    const float leaf_side = kLeafAway * way;
    leaf->SetPosition({leaf_side, 0, 0});
    leaf->SetActive(true);
    TweenPosition::Start(*leaf, kLeafTime, Vec3());
    // The old page stays in sight until the leaf covers it; only then are the contents and the
    // views exchanged, so the change is not seen.
    co_await Seconds(kLeafTime);
    views[front_]->Show(Chapter());
    ShowFrame();
    leaving.SetPosition({-side, 0, 0});
    coming.SetPosition({side, 0, 0});
    TweenPosition::Start(*leaf, kLeafTime, Vec3{-leaf_side, 0, 0});
    TweenPosition::Start(coming, kMoveTime, Vec3());
    // Waits for the slower of the two movements, 0.5 against 0.3 seconds. Together with the first
    // wait a turn takes 0.8 seconds, during which OnTurn ignores further ones.
    co_await Seconds(kMoveTime);
    leaf->SetActive(false);
    Greet();
  }

  // All but the verses.
  void ShowFrame() {
    const auto& row = Chapter().chapterData;
    if (row) {
      ground->SetTexture(row->passagesMap);
      ground->uiTexture().SetColor(MUtils::HexToColor(row->passagesResourcesColorValue));
      chapterLabel->SetText(TextOf(row->passagesName));
    }
    previous->node().SetActive(page_ > 0);
    // On the last page the button for the next one is disabled, and it is hidden altogether if no
    // chapter follows in the hymn. So a chapter that exists but is not reached yet leaves a
    // visible, disabled button.
    const bool is_end = page_ == Count() - 1;
    next->node().SetActive(!is_end || !Hymn::IsLastChapter());
    next->SetIsEnabled(!is_end);
    const auto waits = [](const auto& chapter) { return Hymn::ChapterDataHaveReward(*chapter); };
    // The dots look to either side of the open page and leave it out. On page 1 of four, the first
    // covers chapter 0 and the second covers 2 and 3.
    previousDot->SetActive(std::any_of(Chapters().begin(), Chapters().begin() + page_, waits));
    nextDot->SetActive(std::any_of(Chapters().begin() + page_ + 1, Chapters().end(), waits));

    const auto current = Hymn::GetLevelDataByLevelID(Hymn::State().CurrentLevelID);
    if (!current) return;
    // The current verse's number stands for those won, and one is added when all are won, as there
    // is no further verse to move on to. A number of 7 counts as 7, or as 8 at the very end.
    const int32_t won = current->levelData->currentOutpostNum + Hymn::AreAllWon();
    part::ShowCount(levelNumLabel, won, std::ssize(elegyOutpostTemplateVODataCenter::All()));
    iconImageCtrl->SetImage(NextGoalIcon(won, Setting(kGoals), Setting(kGoalIcons)));
  }

  void ShowRooms() {
    const bool open = Rooms::AreRoomsOpen();
    rooms->SetActive(open);
    // Takes the latest end among all rooms, so the boat stays until the last worker is done.
    Deadline last;  // at which somebody is still at work
    for (const auto& room : Rooms::State().AllRoomData) last = std::max(last, room->End());
    boat->SetActive(open && !last.Passed());
    // Several messages lead here, so the earlier call is cancelled first and at most one is
    // waiting. It is set for the moment the last work ends, to hide the boat then; Left() is in
    // milliseconds, so 90000 becomes 90 seconds.
    CancelCall(&LostBattleHymnPanel::ShowRooms);
    if (!last.Passed()) CallLater(&LostBattleHymnPanel::ShowRooms, static_cast<double>(last.Left()) / 1000);
  }

  Field<std::vector<Ref<LostBattleHymnContentView>>> views{"views"};
  Field<Node> leaf{"leaf"};
  Field<Node> contents{"contents"}, previousDot{"previousDot"}, nextDot{"nextDot"};
  Field<Node> rooms{"rooms"}, boat{"boat"};
  Field<UITextureCtrl> ground{"ground"};
  Field<UILabel> chapterLabel{"chapterLabel"}, levelNumLabel{"levelNumLabel"};
  Field<UIImageCtrl> iconImageCtrl{"milestone"};
  Field<UIButton3> previous{"previous"}, next{"next"};
  Field<UIParticleEffect> numEffect{"numEffect"}, nextEffect{"nextEffect"};
  // The turn, or the wait before the fought verse opens; null when neither was started since
  // opening.
  Shared<RoutineRun> turning_;
  int32_t page_ = -1;  // of Chapters(); none before they are known
  size_t front_ = 0;   // the view that is seen
};

// How the hymn was lost, picture by picture.
class LostBattleHymnHelpPanel : public PanelOf<panels::UILostBattleHymnHelpPanel> {
 public:
  void OnOpen() override {
    shown_ = 0;
    Play();
  }
  void OnNext() {
    // Counts up before the test: with four pictures, the click on index 3 makes it 4 and closes
    // the panel, so Play is not given an index past the end.
    if (++shown_ >= pictures.size()) return ClosePanel();
    Play();
  }

 private:
  void Play() {
    constexpr double kPictureTime = 3;
    for (size_t i = 0; i < pictures.size(); ++i) pictures[i]->SetActive(i == shown_);
    for (UIModel* figure : pictures[shown_]->GetComponentsInChildren<UIModel>())
      figure->Play(UIModel::kIdle, true);
    tapToContinue->SetActive(false);
    // Ends the wait of the picture before; otherwise its invitation would appear too early on this
    // one.
    StopRoutines();
    StartRoutine(Invite(kPictureTime));
  }
  Routine Invite(double seconds) {
    co_await Seconds(seconds);
    tapToContinue->SetActive(true);
  }

  Field<std::vector<Ref<Node>>> pictures{"pictures"};
  Field<Node> tapToContinue{"tapToContinue"};
  size_t shown_ = 0;
};

const ComponentClass<LostBattleHymnLevelItem> kVerseClass;
const ComponentClass<LostBattleHymnContentView> kPageClass;
const PanelClass<LostBattleHymnPanel, &LostBattleHymnPanel::OnTurn, &LostBattleHymnPanel::OnClickHelp,
                 &LostBattleHymnPanel::OnClickVuvazavOnHook>
    kBookPanel(panels::UILostBattleHymnPanel);
const PanelClass<LostBattleHymnHelpPanel, &LostBattleHymnHelpPanel::OnNext> kStoryPanel(
    panels::UILostBattleHymnHelpPanel);
const PanelSample kBookSample(panels::UILostBattleHymnPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::battle_hymn
