#pragma once

#include <memory>
#include <vector>

#include "engine/draw/damage.h"
#include "engine/draw/draw_call.h"
#include "engine/draw/mesh.h"
#include "engine/draw/render_target.h"

namespace game {

class Shader;

// Collects what one camera draws and hands it to the graphics card in as few steps as the order allows.
class Painter {
 public:
  // Quads in world space. Append to the answer before the next call; what looks like its neighbour is drawn
  // together with it. The material, the block and the texture must live until Finish().
  Quads& AddQuads(const Material& material, const PropertyBlock& block, Texture& texture);
  void AddMesh(Mesh& mesh, const Matrix& to_world, const Material& material, const PropertyBlock& block,
               Texture& texture);
  void AddCall(DrawCall& call);
  // Holds for the quads and meshes that are added from now on.
  void SetClip(const ClipRegion& clip, const ClipRegion& outer_clip);

  const Matrix& View() const { return view_; }  // from the world to the camera
  Vec3 Right() const { return {view_.m[0], view_.m[4], view_.m[8]}; }
  Vec3 Up() const { return {view_.m[1], view_.m[5], view_.m[9]}; }

  // For the renderer: a frame of so many pixels begins; everything collected is drawn.
  void Begin(const Matrix& view, const Matrix& projection, Vec2 pixels);
  int Finish();  // how often the graphics card was called
  // Instead of Finish(): returns where the frame, whose lower left corner lies at `corner`, differs from the
  // one before, and draws only what reaches into a part of it.
  void FindChanges(Vec2 corner, Damage& damage);
  int Finish(const Rect& part, size_t first_batch = 0, size_t end_batch = ~size_t{});
  size_t UnchangedBatches() const { return unchanged_; }  // how many of the lowest are as in that frame
  // How much the lowest ones draw, in pixels: more than the frame has where they lie over each other.
  float AreaOf(size_t batches) const;
  // From now on large pictures that stand still, such as a grain over everything, are drawn as they look on
  // the screen. A processor reads that in a third of the time. Takes one of them; then the caller selects
  // what is drawn into anew, and leaves the next one to the next frame.
  bool KeepStill(Vec2 corner, size_t first_batch);
  // The lowest ones need no pictures of their own while one of all of them is drawn instead.
  void DropStills(size_t batches);
  static Rect Common(const Rect& one, const Rect& other);  // empty if they lie apart
  // Replaces the whole frame by a texture, seen through a material.
  void Cover(Texture& texture, const Material& material, Vec2 pixels);

 private:
  struct Clip {
    Matrix to_region;  // the region reaches from -1 to 1
    Vec4 fade = {1, 1};
    bool operator==(const Clip&) const = default;
  };
  struct Batch {
    const Material* material;
    const PropertyBlock* block;
    Texture* texture;
    size_t first = 0;  // of the collected vertices
    size_t count = 0;
    DrawCall* call = nullptr;
    Mesh* mesh = nullptr;
    Matrix to_world;
    Clip clip, outer_clip;
  };
  // All that decides how a batch looks, save collected corners.
  struct Look {
    int32_t thing = 0;  // the id of the call or the mesh, null for collected quads
    int32_t material = 0;
    int32_t texture = 0;
    uint32_t thing_version = 0;
    uint32_t texture_version = 0;
    const Shader* shader = nullptr;
    Blend blend = Blend::Normal;
    Vec4 texture_area = {};
    Matrix to_world;
    Clip clip, outer_clip;
    bool operator==(const Look&) const = default;
    bool SameThing(const Look& other) const {
      return thing == other.thing && material == other.material && texture == other.texture;
    }
  };
  // What is remembered of a batch, to be compared with the next frame.
  struct Drawn {
    Look look;
    size_t first = 0;  // of the collected vertices
    size_t count = 0;
    bool restless = false;  // its values may change unseen
    Rect bounds = {};       // in pixels of the whole screen
    int still_frames = 0;
    std::unique_ptr<RenderTarget> picture = nullptr;  // of a large one that stands still
  };

  // The corners that a draw call had in the last frame.
  struct CallBefore {
    int32_t call = 0;  // its id; 0: free for another
    uint32_t version = 0;
    Quads quads;
  };

  Clip MakeClip(const ClipRegion& clip) const;
  Look LookOf(const Batch& batch) const;
  Rect BoundsOf(const Batch& batch, Vec2 corner) const;
  Rect Clipped(Rect part, const Batch& batch, const Rect& frame) const;
  void BeginComparison(const Rect& place, Damage& damage);
  void RememberBatches();
  bool AddChangesOfBatch(size_t batch, Drawn& old, const Rect& place, Damage& damage);
  void ForgetCall(int32_t call);
  CallBefore& BeforeOf(int32_t call);
  bool AddChangesOfCall(const Batch& batch, const Look& look, Look old, const Rect& place, Damage& damage);
  void SendQuads();
  void Send(const Rect* part = nullptr, size_t first_batch = 0, size_t end_batch = ~size_t{});
  bool IsPlain(const Batch& batch) const;
  void Draw(const Batch& batch);
  void DrawPicture(Batch batch, RenderTarget& picture);
  void DrawQuads(size_t first, size_t count);

  std::vector<Batch> batches_;
  Clip clip_, outer_clip_;
  Quads quads_;
  bool quads_sent_ = false;
  size_t unchanged_ = 0;
  std::vector<Drawn> drawn_, drawn_before_;  // beside the batches, and those of the last frame
  Quads quads_before_;
  std::vector<CallBefore> calls_before_;  // of those that have changed
  Matrix screen_before_;
  Rect place_before_;
  GpuName quads_buffer_{GpuName::Kind::Buffer};
  GpuName corners_buffer_{GpuName::Kind::Buffer};  // the two triangles of each quad
  Matrix view_;
  Matrix screen_;  // from the world to the frame
  Vec2 pixels_;
  int calls_ = 0;
};

}  // namespace game
