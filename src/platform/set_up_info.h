#pragma once

#include <string>
#include <string_view>

#include "core/singleton_behaviour.h"

namespace game {

// The addresses of the community, from the login centre.
class SetUpInfoManager : public KXCore::SingletonBehaviour<SetUpInfoManager> {
 public:
  void RequestSetupInfo();  // unless all three are known
  Signal<> changed;

  // Until they are known, the language's.
  std::string GetQQAddress() const;
  std::string GetBBSAddress() const;
  std::string GetBugReportAddress() const;
  // The edition's customer service, or else the page for reports.
  void FeedBackBug() const;

  // Whether the role's screens open with animations. The setter takes the state of the toggle that hides
  // them.
  static bool IsOpenUTA();
  static void SetIsOpenUTA(bool hidden);

 private:
  void TakeAnswer(std::string_view answer);

  std::string qq_address_, bbs_address_, bug_report_address_;
};

}  // namespace game
