#pragma once

#include <memory>
#include <string>

#include "engine/draw/image.h"

namespace game {

// The frames of an Ogg Theora file, one after the other. Sound::Read gives the Vorbis track of the same file.
class Movie {
 public:
  explicit Movie(std::string file);  // throws GameError for anything else
  ~Movie();

  // Decodes up to the frame that is due so many seconds from the start. False once the movie is over.
  bool Advance(double seconds);
  int64_t FramesDecoded() const;
  Image Frame() const;  // the last one decoded

 private:
  struct Decoder;
  std::unique_ptr<Decoder> decoder_;
};

}  // namespace game
