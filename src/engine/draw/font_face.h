#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/shared.h"

namespace game {

// The outline letters of one font file. Lengths are parts of the letter size.
class FontFace : public Record {
 public:
  // Throws GameError that names the file and says what is wrong. A file that is in use is not read again.
  static Shared<FontFace> Read(std::string_view name,
                               const std::function<std::string(std::string_view name)>& read);
  ~FontFace() override;

  bool Has(char32_t character) const;
  hb_font_t* Shaper() const { return shaper_; }
  FT_Face Outlines() const { return outlines_; }
  float PerUnit() const { return per_unit_; }  // what the shaper's numbers are worth

  const int32_t id;  // never used again
  float ascent = 0;
  float descent = 0;  // below the base line, positive
  float line_height = 0;
  float underline = 0;  // its middle, below the base line
  float thickness = 0;  // of lines

 private:
  FontFace(std::string name, std::string bytes);

  std::string name_;
  std::string bytes_;
  FT_Face outlines_ = nullptr;
  hb_font_t* shaper_ = nullptr;
  float per_unit_ = 0;
};

}  // namespace game
