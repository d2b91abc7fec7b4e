/*
 * Keeps a register of the things that the guide can point at, and tells where on the screen they
 * are and which node takes their touches. A mount point enters mountPointDict shortly after its
 * node is shown, reports this to the guide's logic as an event, and leaves when the node is hidden
 * or disabled or its id becomes 0. One that is bound to a fight looks for its post or road point
 * anew at each question, since the fight changes meanwhile. The functions for guided drags build
 * on the same register.
 */
#include "features/guide/public/mount_point.h"

#include <map>

#include "battle/sim/battle.h"
#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/posts.h"
#include "battle/sim/world.h"
#include "battle/view/input/input_manager.h"
#include "battle/view/running_battle.h"
#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "engine/draw/camera.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/system.h"
#include "enums/guide.h"
#include "features/guide/beginners_guide.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "tables/rules/waves.h"
#include "widgets/grid/super_grid.h"

namespace game::guide {
namespace {

constexpr int kFramesBeforeRegistering = 2;
constexpr int32_t kHaveHeroMountPoint = 10007;  // steps that wait for it may ask for a hero, too
constexpr int32_t kBindTypeFactor = 10000;
constexpr int32_t kFirstEmptyPost = 1000, kFirstPostToLevelUp = 1001;  // in place of a post's id
constexpr int32_t kMightClass = 1;
constexpr Vec2 kSceneSpotSize = {96, 96};

// The things in sight that a step of the guide can point at, by their ids.
// Outlives the login: an entry ends with its mount point.
std::map<int32_t, Ref<GuideMountPointCtrl>> mountPointDict;
PerLogin<bool> isFirstPurpleHeroGuideEnable;

// The first post while it is free, otherwise the last that suits a hero of might.
Ptr<const battle::TowerCtrl> PostForPurpleHero(const battle::LevelTowerHero& posts) {
  Ptr<const battle::TowerCtrl> found;
  for (const battle::TowerCtrl& post : posts.Towers()) {
    if (post.towerID < 0) continue;
    if (&post == posts.Towers().data() && !post.myHero) return &post;
    // It need not be free, and a later match replaces an earlier one: of matches at the third and
    // the fifth place, the fifth is returned. Without a match the result is null.
    if (post.recommendHeroType == kMightClass) found = &post;
  }
  return found;
}

// The post of a fight that a step names: by its id, which is below 0 for the tutorial's posts, or by what can
// be done there.
Ptr<const battle::TowerCtrl> PostOfArgument(int32_t argument) {
  if (!battle::RunningBattle::Get()) return nullptr;
  const battle::BattleWorld& world = battle::RunningBattle::Get()->Sim().World();
  const battle::LevelTowerHero& posts = *world.posts;
  // While this is set the argument is not looked at, even if it is the id of a post.
  if (*isFirstPurpleHeroGuideEnable) return PostForPurpleHero(posts);
  // In the tutorial's wave an argument of 3 means the post -3, elsewhere the post 3. The two
  // special arguments go on to the search below.
  if (argument != kFirstEmptyPost && argument != kFirstPostToLevelUp)
    return posts.GetTowerByTowerId(world.setup.waveId == kTutorialWave ? -argument : argument);
  for (const battle::TowerCtrl& post : posts.Towers()) {
    // A locked or hidden post has no hero either, but none can be placed there, so it does not
    // count as empty.
    const bool is_empty = !post.myHero && !post.isLockOrHide();
    const bool can_level_up = post.myHero && posts.CheckLevelUp(*post.myHero) == battle::Refusal::None;
    if (argument == kFirstEmptyPost ? is_empty : can_level_up) return &post;
  }
  return nullptr;
}

// Null unless a step is active and is shown as a drag. MayDrag then allows everything, and
// GuidedGoal and GuidedPost have no answer.
Ptr<const GuideStep> DragStep() {
  const auto step = GuidePort::Get().IsStepActive() ? GetCurGuideTemplate() : nullptr;
  return step && PresentationOf(*step) == EmGuidePresentation::SkillDragging ? step : nullptr;
}

// A drag is spread over two steps: the current one names what is dragged, and the next one names
// where it ends.
Ref<GuideMountPointCtrl> DragGoal() {
  const auto next = DragStep() ? GetNextGuideTemplate() : nullptr;
  return next ? GetMountPoint(next->finishArgument) : nullptr;
}

const ComponentClass<GuideMountPointCtrl, &GuideMountPointCtrl::OnFastShow, &GuideMountPointCtrl::OnFastHide>
    kMountPointClass;

}  // namespace

Ref<GuideMountPointCtrl> GetMountPoint(int32_t id) {
  // Looked up with find, since the map's operator[] would add an empty entry for each unknown id.
  const auto found = mountPointDict.find(id);
  return found == mountPointDict.end() ? nullptr : found->second;
}

void GuideMountPointCtrl::OnFastShow() {
  if (registered_as_ == 0) frames_to_register_ = kFramesBeforeRegistering;
}

// The first of an id keeps it; a second one takes over when the first goes.
void GuideMountPointCtrl::OnUpdate() {
  // Unregister also sets the countdown again, so a node that comes back into sight waits its
  // frames anew.
  if (id == 0 || node().HiddenInTree()) return Unregister();
  // From 2 the first update counts to 1 and returns, and the second reaches 0 and goes on. After
  // that the id is checked in every frame, which is how a waiting mount point notices that it has
  // become free.
  if (frames_to_register_ > 0 && --frames_to_register_ > 0) return;
  if (!GetMountPoint(id)) Appear();
}

void GuideMountPointCtrl::Appear() {
  // Looked up again at each appearance. If there is no background, bindOjbect stays as it was.
  if (const auto background = bindUIBackground ? world().FindComponent<UIScreenBackgroundMessage>() : nullptr)
    bindOjbect = &background->node();
  RegistMountPoint();
  if (id == kHaveHeroMountPoint)
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::MountPointAppearAndHaveHero, id);
}

void GuideMountPointCtrl::RegistMountPoint() {
  // Drops the entry under a former id, which would otherwise still lead here. It also starts the
  // countdown, so that is cleared after it and not before.
  Unregister();
  frames_to_register_ = 0;
  if (id == 0) return;
  // The entry must be there before the event, so that whoever handles it can already find the
  // mount point.
  mountPointDict[registered_as_ = id] = this;
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::MountPointAppear, id);
}

void GuideMountPointCtrl::Unregister() {
  frames_to_register_ = kFramesBeforeRegistering;
  const int32_t former = std::exchange(registered_as_, 0);
  // RegistMountPoint may have given the id to another mount point meanwhile. Its entry must stay,
  // so only an own one is erased.
  if (former != 0 && GetMountPoint(former).Get() == this) mountPointDict.erase(former);
}

void GuideMountPointCtrl::SetSceneGuide(int32_t finishArgument2) {
  // 20003 gives type 2, a post, and the argument 3. 10412 gives type 1, a road, and the argument
  // 412.
  bind_type_ = EmGuideBindType{finishArgument2 / kBindTypeFactor};
  bind_argument_ = finishArgument2 % kBindTypeFactor;
  // A missing post is only logged. The binding stays, and a post that fits later is found by the
  // next question.
  if (bind_type_ == EmGuideBindType::towerMark && !BoundPost())
    KXDebug::LogNewGuide(Join("tower mark is not found, bindArg = ", bind_argument_));
}

std::optional<int32_t> GuideMountPointCtrl::BoundPost() const {
  const auto post = bind_type_ == EmGuideBindType::towerMark ? PostOfArgument(bind_argument_) : nullptr;
  return post ? std::optional(post->towerID) : std::nullopt;
}

std::optional<Vec3> GuideMountPointCtrl::ScenePoint() const {
  const auto fight = battle::RunningBattle::Get();
  if (!fight) return std::nullopt;
  if (bind_type_ == EmGuideBindType::towerMark) {
    const auto post = PostOfArgument(bind_argument_);
    if (!post) return std::nullopt;
    // A hero is pointed at where he stands, which need not be the place of his post.
    return post->myHero ? post->myHero->position : post->position;
  }
  // Otherwise the argument names an enemies' path, and with its last two digits a point of it.
  const auto path = fight->Sim().World().paths->GetEnemyPathData(bind_argument_ / 100);
  // The argument 412 means path 4 and its point 12, counted from 0. A point beyond the path's end
  // gives no place.
  const size_t point = bind_argument_ % 100;
  return path && point < path->roadPoints.size() ? std::optional(path->roadPoints[point]) : std::nullopt;
}

Node& GuideMountPointCtrl::Receiver() const {
  // A bound node goes first, then the one with the collider. Without either it is the own node, so
  // there is always a receiver.
  const auto touchable = node().GetComponentInParent<BoxCollider>();
  if (bindOjbect) return *bindOjbect;
  return touchable ? touchable->node() : node();
}

std::optional<Rect> GuideMountPointCtrl::ScreenBox() const {
  // A bound background takes the touches but does not tell the place, so the own node is measured
  // instead. posBindObj goes before both.
  if (bind_type_ == EmGuideBindType::normal)
    return ScreenBoxOf(posBindObj ? *posBindObj : bindOjbect && !bindUIBackground ? *bindOjbect : node());
  const std::optional<Vec3> point = ScenePoint();
  if (!point) return std::nullopt;
  // ScenePoint has an answer only during a fight, so the running battle exists here.
  return Rect::Around(battle::RunningBattle::Get()->ToScreen(*point), kSceneSpotSize);
}

std::optional<Rect> ScreenBoxOf(const Node& node) {
  // A widget gives its real rectangle. Anything else gets a box of 96 by 96 around its projected
  // position, for which its layer must have a camera.
  if (const auto widget = node.GetComponentInChildren<UIWidget>()) return UISystem::RectOnScreen(*widget);
  const Ref<Camera> camera = Camera::ByLayer(node.Layer());
  if (!camera) return std::nullopt;
  return Rect::Around(camera->WorldToScreen(node.WorldPosition()).Xy(), kSceneSpotSize);
}

void BindUIObject(Node& go, int32_t id) {
  if (BeginnersGuideLogic::IsBeginnersGuideFinished()) return;
  const auto known = go.GetComponent<GuideMountPointCtrl>();
  if (!known && id == 0) return;
  GuideMountPointCtrl& point = known ? *known : go.AddComponent<GuideMountPointCtrl>();
  point.id = id;
  // With an id of 0 this is reached as well: nothing is ever registered under 0, so
  // RegistMountPoint runs, removes the former entry and stops there. A node out of sight is left
  // to OnUpdate once it is shown.
  if (go.IsActiveInScene() && GetMountPoint(id).Get() != &point) point.RegistMountPoint();
}

// A cell that has been reused must not keep the id of its former place.
void BindUIObject(UISuperGrid& superGrid, std::span<const int32_t> ids) {
  // All cells are cleared before the first gets its id, so that no id is held by two cells in
  // between.
  for (GuideMountPointCtrl* point : superGrid.node().GetComponentsInChildren<GuideMountPointCtrl>())
    BindUIObject(point->node(), 0);
  for (size_t i = 0; i < ids.size(); ++i) {
    // The ids go by the index of the data. Data that has no cell at the moment is passed over.
    if (const auto cell = superGrid.GetItemObjectByDataIndex(static_cast<int>(i)))
      BindUIObject(cell->node(), ids[i]);
  }
}

bool MayDrag(const Node& dragged) {
  const auto step = DragStep();
  const auto point = step ? GetMountPoint(step->finishArgument) : nullptr;
  // If the thing to be dragged is not registered, nothing is held back.
  return !point || &point->Receiver() == &dragged;
}

std::optional<Vec2> GuidedGoal() {
  // Asks in addition that the guide's screen is pointing, which GuidedPost does not.
  const auto point = ScreenSlot<GuideScreen>::Call(&GuideScreen::IsPointing) ? DragGoal() : nullptr;
  const std::optional<Rect> box = point ? point->ScreenBox() : std::nullopt;
  return box ? std::optional(box->Centre()) : std::nullopt;
}

std::optional<int32_t> GuidedPost() {
  const auto point = DragGoal();
  return point ? point->BoundPost() : std::nullopt;
}

void SetFirstPurpleHeroGuide(bool enabled) { *isFirstPurpleHeroGuideEnable = enabled; }

}  // namespace game::guide
