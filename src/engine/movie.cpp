/*
 * Decodes a Theora video held in memory, forwards only. Bytes pass through the Ogg sync layer as
 * pages, through one stream as packets and then into the Theora decoder. The headers must come
 * first, since they give the frame rate and picture size that later calls use. Advance feeds
 * packets up to the wanted time, and Frame converts what the decoder then holds to RGB.
 */
#include "engine/movie.h"

#include <theora/theoradec.h>

#include <cstring>

#include "engine/base/error.h"

namespace game {

struct Movie::Decoder {
  explicit Decoder(std::string bytes) : file(std::move(bytes)) {
    ogg_sync_init(&sync);
    th_info_init(&info);
    th_comment_init(&comment);
  }
  // Also runs when ReadHeaders gave up halfway: context and setup may then be null and the stream
  // still zeroed, which these calls accept.
  ~Decoder() {
    th_decode_free(context);
    th_setup_free(setup);
    th_comment_clear(&comment);
    th_info_clear(&info);
    ogg_stream_clear(&stream);
    ogg_sync_clear(&sync);
  }

  bool NextPage(ogg_page& page) {
    constexpr size_t kPiece = 16 << 10;
    for (int found; (found = ogg_sync_pageout(&sync, &page)) != 1;) {
      if (found < 0) continue;  // damaged bytes were skipped
      const size_t count = std::min(kPiece, file.size() - read);
      if (count == 0) return false;
      std::memcpy(ogg_sync_buffer(&sync, kPiece), file.data() + read, count);
      ogg_sync_wrote(&sync, static_cast<long>(count));
      read += count;
    }
    return true;
  }

  // The stream ignores the pages of other tracks.
  bool NextPacket(ogg_packet& packet) {
    // A page can hold several packets and a packet can span pages, so a new page is read only when
    // the stream yields no whole packet.
    for (ogg_page page; ogg_stream_packetout(&stream, &packet) != 1; ogg_stream_pagein(&stream, &page)) {
      if (!NextPage(page)) return false;
    }
    return true;
  }

  bool ReadHeaders() {
    constexpr int kHeaders = 3;
    ogg_page page;
    do {
      if (!NextPage(page)) return false;
    } while (!ogg_page_bos(&page) || page.body_len < 7 || std::memcmp(page.body, "\x80theora", 7) != 0);
    ogg_stream_init(&stream, ogg_page_serialno(&page));
    ogg_stream_pagein(&stream, &page);
    for (int i = 0; i < kHeaders; ++i) {
      ogg_packet packet;
      if (!NextPacket(packet) || th_decode_headerin(&info, &comment, &setup, &packet) <= 0) return false;
    }
    context = th_decode_alloc(&info, setup);
    return context != nullptr;
  }

  std::string file;
  size_t read = 0;
  int64_t frames = 0;
  ogg_sync_state sync;
  ogg_stream_state stream = {};
  th_info info;
  th_comment comment;
  th_setup_info* setup = nullptr;
  th_dec_ctx* context = nullptr;
};

Movie::Movie(std::string file) : decoder_(std::make_unique<Decoder>(std::move(file))) {
  if (!decoder_->ReadHeaders()) throw GameError("no Theora movie");
}

Movie::~Movie() = default;

int64_t Movie::FramesDecoded() const { return decoder_->frames; }

bool Movie::Advance(double seconds) {
  const double due = seconds * decoder_->info.fps_numerator / decoder_->info.fps_denominator;
  // Frame n is due at n / fps: at 25 fps and 0.1 seconds, due is 2.5 and frames 0, 1 and 2 are
  // decoded. None is skipped, as later frames build on earlier ones.
  for (ogg_packet packet; static_cast<double>(decoder_->frames) <= due; ++decoder_->frames) {
    if (!decoder_->NextPacket(packet)) return false;
    th_decode_packetin(decoder_->context, &packet, nullptr);  // a damaged frame repeats the last one
  }
  return true;
}

Image Movie::Frame() const {
  const th_info& info = decoder_->info;
  Image image(static_cast<int>(info.pic_width), static_cast<int>(info.pic_height), {0, 0, 0});
  th_ycbcr_buffer planes = {};
  if (th_decode_ycbcr_out(decoder_->context, planes) != 0 || !planes[0].data) return image;
  // The shift is 1 where the colour planes are smaller: both ways for 4:2:0, only in x for 4:2:2.
  // Columns 4 and 5 then share sample 2.
  const int shift_x = planes[1].width < planes[0].width, shift_y = planes[1].height < planes[0].height;
  // Luma 16 gives 128 >> 8 = 0 and luma 235 gives 65390 >> 8 = 255; strong colours leave that
  // range, hence the clamp.
  const auto byte = [](int value) { return static_cast<uint8_t>(std::clamp(value >> 8, 0, 255)); };
  for (int row = 0; row < image.height; ++row) {
    const int y = row + static_cast<int>(info.pic_y);
    Rgba* pixel = &image.At(0, image.height - 1 - row);
    for (int x = static_cast<int>(info.pic_x), end = x + image.width; x < end; ++x) {
      // BT.601, in 256ths.
      const int luma = 298 * (planes[0].data[y * planes[0].stride + x] - 16) + 128;
      const int blue = planes[1].data[(y >> shift_y) * planes[1].stride + (x >> shift_x)] - 128;
      const int red = planes[2].data[(y >> shift_y) * planes[2].stride + (x >> shift_x)] - 128;
      *pixel++ = {byte(luma + 409 * red), byte(luma - 100 * blue - 208 * red), byte(luma + 516 * blue)};
    }
  }
  return image;
}

}  // namespace game
