#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class Texture;

// What the pixels of all loaded textures take, on the graphics card or on their way there.
int64_t TextureBytes();
void CountTexture(const Texture& texture, int64_t bytes);
std::vector<std::pair<int64_t, std::string>> LargestTextures(size_t count);  // bytes and name

// Texture::Decode() of a file that `read` gives whenever it is needed. A large one takes no memory meanwhile.
std::function<std::unique_ptr<Texture>()> DecodePicture(std::function<std::string()> read,
                                                        std::string_view name);

// From now on, large images that the calling thread loads, such as all that a layout names, are decoded
// side by side on other threads; their first drawing waits for them. Those of all threads become a
// StreamedTexture.
void DecodePicturesInBackground();
// While one lives, the same goes for the thread that made it.
class DecodingBeside {
 public:
  DecodingBeside();
  ~DecodingBeside();
  DecodingBeside(const DecodingBeside&) = delete;

 private:
  const bool before_;
};
// From now on, images that are loaded keep their files, and are decoded when somebody draws or reads them:
// for a game without a window.
void DecodePicturesWhenDrawn();
// Sends those that have not been drawn yet, so that their first drawing takes no longer than any. Where that
// can't be done beside the frames, it begins none after `end`, by DeviceSeconds(). False while some are
// missing. To be asked every frame.
bool BringPictures(double end);
// Whether each has its size, and none is being decoded, which takes memory for a while.
bool PicturesRest();
// BringPictures() is always true, for a run that counts frames, which must not depend on the time that this
// takes.
void AwaitPictures(bool await);

}  // namespace game
