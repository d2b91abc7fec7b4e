/*
 * Draws the summary line that the history rows and the conversation panel share, from a report
 * record and a time that the caller picks.
 */
#pragma once

#include "core/calendar.h"
#include "data/feedback/feedback_data_center.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "shell/event_date.h"
#include "shell/texts.h"

namespace game::feedback {

// A report's kind, day and state in one line.
class ReportHeading : public Component {
 public:
  // The history passes the time of submission, the conversation that of the last message. Any
  // state other than kSettled counts as open and gets the red mark.
  void Show(const TicklInfoNData& report, int64_t time) {
    const bool settled = report.state == FeedbackDataCenter::kSettled;
    typeLbl->SetText(FeedbackDataCenter::KindName(report.type));
    dateLbl->SetText(DateText(MUtils::LocalTimeOf(time)));
    statueLbl->SetText(TextOf(settled ? "feedBack39" : "feedBack40"));
    statueMark->SetSprite(settled ? "marks/dot_green" : "marks/dot_red");
  }

 private:
  Field<UILabel> typeLbl{"typeLbl"};
  Field<UILabel> dateLbl{"dateLbl"};
  Field<UILabel> statueLbl{"statueLbl"};
  Field<UISprite> statueMark{"statueMark"};
};

}  // namespace game::feedback
