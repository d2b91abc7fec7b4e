/*
 * Loads a font file once and opens it twice over the same bytes: in FreeType for outlines and in
 * HarfBuzz for shaping. Read first looks for a living face of that name and shares it. A list of
 * plain pointers, which own nothing, makes this possible; the constructor enters a face and the
 * destructor removes it.
 */
#include "engine/draw/font_face.h"

#include <hb-ot.h>

#include <algorithm>
#include <vector>

#include "engine/base/error.h"

namespace game {
namespace {

std::vector<FontFace*>& InUse() {
  static std::vector<FontFace*> faces;
  return faces;
}

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    // A throw leaves the static unset, so the next call tries again.
    if (FT_Init_FreeType(&made)) throw GameError("text cannot be drawn: no font library");
    return made;
  }();
  return library;
}

}  // namespace

Shared<FontFace> FontFace::Read(std::string_view name,
                                const std::function<std::string(std::string_view name)>& read) {
  const auto found =
      std::find_if(InUse().begin(), InUse().end(), [name](FontFace* face) { return face->name_ == name; });
  if (found != InUse().end()) return Shared<FontFace>(*found);
  return Shared<FontFace>(new FontFace(std::string(name), read(name)));
}

FontFace::FontFace(std::string name, std::string bytes)
    : id([] {
        // Counts up and never reuses a number, so glyphs cached under a dead face's id cannot be
        // taken for a new face's.
        static int32_t last = 0;
        return ++last;
      }()),
      name_(std::move(name)),
      bytes_(std::move(bytes)) {
  const auto* data = reinterpret_cast<const FT_Byte*>(bytes_.data());
  // FreeType does not copy the bytes, so bytes_ must stay unchanged as long as the face lives.
  if (FT_New_Memory_Face(Library(), data, static_cast<FT_Long>(bytes_.size()), 0, &outlines_) ||
      !FT_IS_SCALABLE(outlines_) || outlines_->units_per_EM == 0) {
    // The destructor does not run when a constructor throws, so the face is released here.
    if (outlines_) FT_Done_Face(outlines_);
    throw GameError(Join(name_, " is no usable font"));
  }
  // With 1000 units per em, an ascender of 900 becomes 0.9. FreeType gives descender and underline
  // position as negative below the base line, hence the changed signs.
  per_unit_ = 1 / static_cast<float>(outlines_->units_per_EM);
  ascent = static_cast<float>(outlines_->ascender) * per_unit_;
  descent = static_cast<float>(-outlines_->descender) * per_unit_;
  line_height = std::max(static_cast<float>(outlines_->height) * per_unit_, ascent + descent);
  underline = static_cast<float>(-outlines_->underline_position) * per_unit_;
  thickness = std::max(static_cast<float>(outlines_->underline_thickness) * per_unit_, 0.04f);

  hb_blob_t* blob = hb_blob_create(bytes_.data(), static_cast<unsigned>(bytes_.size()),
                                   HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  hb_face_t* face = hb_face_create(blob, 0);
  shaper_ = hb_font_create(face);  // measures in the font's own units
  // The font holds its face and the face its blob, so only our own references are given up.
  hb_face_destroy(face);
  hb_blob_destroy(blob);
  InUse().push_back(this);
}

FontFace::~FontFace() {
  // Both libraries let go here, before bytes_ is destroyed as a member.
  std::erase(InUse(), this);
  hb_font_destroy(shaper_);
  FT_Done_Face(outlines_);
}

bool FontFace::Has(char32_t character) const { return FT_Get_Char_Index(outlines_, character) != 0; }

}  // namespace game
