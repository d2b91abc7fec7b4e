/*
 * Reads and writes PNG with libpng's simplified interface, which wants a zeroed png_image with its
 * version set, and turns its failures into GameError.
 */
#include "picture.h"

#include <png.h>

#include <cstdio>
#include <cstdlib>

#include "engine/base/error.h"

namespace game {

Picture ReadPng(const std::string& path) {
  png_image image = {};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_file(&image, path.c_str())) throw GameError(Join(path, ": ", image.message));
  // Makes libpng convert whatever the file holds, grey or palette too, to four bytes a pixel, as
  // picture.pixels needs.
  image.format = PNG_FORMAT_RGBA;
  Picture picture(static_cast<int>(image.width), static_cast<int>(image.height));
  if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr))
    throw GameError(Join(path, ": ", image.message));
  return picture;
}

std::string WritePng(const Picture& picture) {
  png_image image = {};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(picture.width);
  image.height = static_cast<png_uint_32>(picture.height);
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;
  char* buffer = nullptr;
  size_t size = 0;
  FILE* memory = open_memstream(&buffer, &size);
  const bool written = png_image_write_to_stdio(&image, memory, 0, picture.pixels.data(), 0, nullptr);
  // Must come before buffer and size are used, since closing the stream brings both up to date.
  // The buffer then belongs to the caller, hence free().
  std::fclose(memory);
  std::string bytes(buffer, size);
  std::free(buffer);
  if (!written) throw GameError(Join("writing a picture: ", image.message));
  return bytes;
}

}  // namespace game
