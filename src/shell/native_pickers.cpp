/*
 * Opens the phone's date and photo pickers and keeps the caller's callback until the platform
 * answers through CallBack. Each picker has one slot, so a new Show replaces a callback that still
 * waits.
 */
#include "shell/native_pickers.h"

#include "core/android_intraction.h"
#include "engine/format.h"

namespace game {
namespace {

Calendar::SelectCallBack waiting_for_date;
PhotoPicker::SelectCallBack waiting_for_photo;

}  // namespace

void Calendar::Show(SelectCallBack callback) {
  waiting_for_date = std::move(callback);
  AndroidIntraction::ShowCalendar();
}

void Calendar::CallBack(int32_t year, int32_t month, int32_t dayOfmonth) {
  LogInfo("Calendar.CallBack: ", year, " ", month, " ", dayOfmonth);
  // Empties the slot before calling, so the callback may call Show again without losing its new
  // entry.
  std::exchange(waiting_for_date, {})(year, month, dayOfmonth);
}

std::string Calendar::Now(std::string_view format) {
  // Converts to local time before cutting to whole days; near midnight the UTC date can be another
  // one.
  const std::chrono::year_month_day today(std::chrono::floor<std::chrono::days>(ToLocal(UtcNow())));
  return Format(format, int{today.year()}, unsigned{today.month()}, unsigned{today.day()});
}

void PhotoPicker::Show(SelectCallBack callback) {
  waiting_for_photo = std::move(callback);
  AndroidIntraction::ShowPhoto();
}

void PhotoPicker::CallBack(const std::string& photoContent) {
  LogInfo("PhotoPicker.CallBack: ");
  std::exchange(waiting_for_photo, {})(photoContent);
}

}  // namespace game
