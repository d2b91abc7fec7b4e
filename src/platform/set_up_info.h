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

  // Whether screens open with animations, which the player may hide.
  static bool AreAnimationsOn();
  static void SetAnimationsHidden(bool hidden);

 private:
  void TakeAnswer(std::string_view answer);

  std::string qq_address_, bbs_address_, bug_report_address_;
};

}  // namespace game
