#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"

namespace game::login {

enum class NoticeType : int32_t { NORMAL, HOT, NEW, END };

struct NoticeInfo : Record {
  std::string title;
  std::string info;
  int32_t index = 0;
  NoticeType type = NoticeType::NORMAL;
  int32_t textureID = 0;
};

// "title&text&index&type[&image]|...", the highest index first. Broken entries are skipped.
std::vector<Shared<NoticeInfo>> ReadNotices(std::string_view text);

}  // namespace game::login
