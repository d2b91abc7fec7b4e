/*
 * Draws a figure and moves it through a fixed table of clips, each a function from progress, 0 to
 * 1, to a pose. Load() asks for the atlas and Arrive() picks the figure from it; Play() sets the
 * clip, OnUpdate() advances its time, and Fill() turns that time into a pose. Time stands still
 * until the figure is there, so a clip may be started while the atlas is loading. Loading another
 * asset clears the clip, so Play() has to come after it.
 */
#include "widgets/stage/model.h"

#include <algorithm>

#include "data/missing_rows.h"
#include "engine/animation/easing.h"
#include "engine/scene/world.h"
#include "shell/download_manager.h"
#include "tables/rows/images.h"

namespace game {
namespace {

const ComponentClass<UIModel> kModelClass;
const ComponentClass<ArtifactGrade> kArtifactGradeClass;

struct ClipPose {
  PuppetPose doll = {};
  float hop = 0;
  float unfolded = 1;
};

// A sine that is 0 at both ends for a whole number of times: 1 gives one rise, 2 a swing to either
// side with its first peak at ratio 0.25.
float Swing(float ratio, float times = 1) { return std::sin(ratio * kPi * times); }

// Each pose ends where it began, so that clips follow each other without a jump. Tables and scripts know them
// by these names: entrance, idle, ready to fight, attack, skill and victory.
struct ModelClip {
  std::string_view name;
  float seconds;
  ClipPose (*pose)(float ratio);
};
constexpr ModelClip kModelClips[] = {
    {"ChuSheng01", 0.9f,
     [](float t) -> ClipPose {
       // The cheer waits until the figure has unfolded, at a quarter of the clip or 0.225 seconds.
       const float cheer = Swing(std::max(0.0f, t - 0.25f) / 0.75f);
       return {{0, 4 * cheer, -30 * cheer, 30 * cheer}, 0, Ease(Easing::Overshoot, std::min(1.0f, t * 4))};
     }},
    {"DaiJi01", 4,
     [](float t) -> ClipPose {
       return {
           {0.5f * Swing(t, 2), 1.2f * Swing(t, 2), 1.5f * Swing(t, 4), -1.2f * Swing(t, 4), Swing(t, 4)}};
     }},
    {"ZhanDouDaiJi01", 1,
     [](float t) -> ClipPose {
       const float bob = std::abs(Swing(t, 2));
       return {{1.5f * Swing(t, 2), -2 * Swing(t, 2), -4 * bob, 5 * bob, 2 * bob}, 3 * bob};
     }},
    {"GongJi01", 0.6f,
     [](float t) -> ClipPose {
       return {{10 * Swing(t, 2), 0, 0, 35 * Swing(t, 2)}};
     }},
    {"JiNeng01", 0.9f,
     [](float t) -> ClipPose {
       return {{0, 5 * Swing(t), -50 * Swing(t), 50 * Swing(t)}, 18 * Swing(t)};
     }},
    {"ShengLi01", 1,
     [](float t) -> ClipPose {
       return {{4 * Swing(t, 2), 0, -70 * Swing(t), 70 * Swing(t)}, 22 * std::abs(Swing(t, 2))};
     }},
};

Ptr<const ModelClip> FindModelClip(std::string_view name) {
  const auto* clip = std::ranges::find(kModelClips, name, &ModelClip::name);
  return clip == std::end(kModelClips) ? nullptr : clip;
}

}  // namespace

void SetArtifactOnOffByGrade(Node& model, int32_t grade) {
  // Inactive parts are included, or a part once switched off could not come back. Grade 3 shows
  // the parts marked 1 and 3; grade -1 counts as 0 and shows those marked 0.
  for (ArtifactGrade* part : model.GetComponentsInChildren<ArtifactGrade>(Inactive::Include)) {
    part->node().SetActive(part->artifactGrade == std::max(grade, 0) ||
                           (part->artifactGrade == 1 && grade > 0));
  }
}

std::string_view ModelAssetOf(int32_t modelID, bool niceModel) {
  const auto row = modelID > 0 ? RowLoggedOnce<InstanceMarkTemplateVO>(modelID) : nullptr;
  if (!row) return {};
  if (niceModel && !row->niceAssetBundleName.empty()) return row->niceAssetBundleName;
  const bool has_fine = Config::HD_VERSION && !row->hdAssetBundleName.empty();
  return has_fine ? row->hdAssetBundleName : row->assetBundleName;
}

void UIModel::Load(std::string_view asset, Callback<bool> loaded) {
  loaded_ = std::move(loaded);
  // The callback is moved out before it runs, so that it may call Load() again without losing the
  // new one.
  if (asset == asset_ && figure_) return std::exchange(loaded_, {})(true);
  asset_ = asset;
  doll_ = nullptr;
  figure_ = nullptr;
  playing_ = false;
  clip_ = {};
  Touch(kLook);
  if (const Ref<Node> point = std::exchange(weapon_point_, nullptr)) point->Destroy();
  if (asset_.empty()) {
    atlas_.Drop();
    return std::exchange(loaded_, {})(false);
  }
  // A doll has an atlas of its own, heroes/fox, while a sprite shares the one named before its
  // last slash: monsters/wolf asks for monsters.
  atlas_.Ask(IsDoll() ? asset_ : asset_.substr(0, asset_.rfind('/')), {this, &UIModel::Arrive});
}

void UIModel::Appear(std::string_view asset) {
  if (asset == asset_) return;
  Load(asset);
  Play(kBirth, false);
  // Play() clears this flag, so it is set afterwards.
  then_idles_ = true;
}

void UIModel::OnWake() {
  if (!doll_ || doll_->Sprites().empty()) return;
  const std::string &sprite = doll_->Sprites().front().name, &named = sprite_;
  // Without a named sprite the asset is the path of the first one up to its last slash:
  // heroes/fox/arm gives heroes/fox.
  asset_ = named.empty() ? sprite.substr(0, sprite.rfind('/')) : named;
  figure_ = doll_->Find(IsDoll() ? asset_ + "/figure" : asset_);
}

void UIModel::Arrive(const Ref<Asset>& asset) {
  const Ref<Atlas> atlas = asset.As<Atlas>();
  if (atlas) figure_ = atlas->Find(IsDoll() ? asset_ + "/figure" : asset_);
  if (atlas && !figure_) LogError("there is no figure ", asset_);
  Touch(kLook);
  // The hand has to exist before the callback below, which may want to fill it.
  if (figure_ && !atlas->Puppets().empty() && IsDoll()) {
    weapon_point_ = &world().NewNode("PointWeapon", &node());
    weapon_point_->SetPosition({-50, 70, 0});  // the free hand
  }
  std::exchange(loaded_, {})(IsLoaded());
}

float UIModel::ClipLength(std::string_view clip) {
  const auto found = FindModelClip(clip);
  return found ? found->seconds : 0;
}

void UIModel::Play(std::string_view clip, bool loop) {
  const auto found = FindModelClip(clip);
  if (!found) return;
  // The view is taken from the table, whose names last, and not from the caller's text.
  clip_ = found->name;
  time_ = 0;
  playing_ = true;
  loops_ = loop;
  then_idles_ = false;
  Touch(kLook);
}

void UIModel::OnUpdate() {
  if (!playing_ || !figure_ || speed <= 0) return;
  time_ += speed * (ignoreTimeScale ? world().Clock().real_delta : world().Clock().delta);
  const double length = ClipLength(clip_);
  playing_ = loops_ || time_ < length;
  // A loop of 4 seconds goes on from 4.5 at 0.5; a clip that plays once is held at its end and
  // keeps that pose.
  time_ = loops_ ? std::fmod(time_, length) : std::min(time_, length);
  if (!playing_ && then_idles_) Play(kIdle, true);
  Touch(kLook);
}

void UIModel::Fill(Quads& quads, const Matrix& to) const {
  if (!figure_) return;
  const auto clip = FindModelClip(clip_);
  const ClipPose pose = clip ? clip->pose(static_cast<float>(time_) / clip->seconds) : ClipPose();
  const Vec3 unfolded = {1, pose.unfolded, 1};
  const bool floats = asset_.starts_with("items/");  // their pivot is their middle, not a foot
  // The shadow gets neither hop nor lean, so it stays on the ground while the figure jumps.
  if (castsShadow && !floats) AddGroundShadow(quads, *figure_, to * Matrix::Pose({}, {}, unfolded));
  const Quat lean = Quat::Euler({0, 0, IsDoll() ? 0 : pose.doll.lean});
  const Matrix standing = to * Matrix::Pose({0, pose.hop, 0}, lean, unfolded);
  if (IsDoll()) {
    AddPuppet(quads, doll_ ? *doll_ : *atlas_.Held().As<Atlas>(), pose.doll, standing, gray_);
  } else {
    AddFlatFigure(quads, *figure_, standing, gray_);
  }
}

}  // namespace game
