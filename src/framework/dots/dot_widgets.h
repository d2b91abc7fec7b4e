#pragma once

#include <functional>
#include <list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/button.h"
#include "framework/dots/event_dispatcher.h"

namespace game {

// What a cell shows, such as its hero, so that a dot on it can tell whether the news is about it.
class DotSubject {
 public:
  virtual Value Subject() const = 0;

 protected:
  ~DotSubject() = default;
};

class RedPointWidget;

// What tells one kind of dot from another.
struct DotRule {
  enum class Subscribes { WhenMade, WhenTold, Never };  // set by its owner's Register()
  enum class Closes { Never, ItsPanel, AnyNamed };      // which closing panels put it out
  enum class Light { On, Off, Unchanged };

  Subscribes subscribes;
  Closes closes;
  Light (*read)(RedPointWidget& dot, const Payload& paras);
};

// A dot that shows where something waits for the player. It follows what is published under its keys and is
// lit as long as any of them says so; one made later starts with what was last.
class RedPointWidget : public Component {
 public:
  Field<Node> redPointImage{"redPointImage"};
  Field<std::string> eventkey{"eventkey"};    // several have commas between them
  Field<std::string> panelName{"panelName"};  // where the dot leads
  Field<int> function{"function", 0};         // the dot stays dark while this is locked
  Field<bool> isEnabled{"isEnabled", true};

  // For a cell that is used again: UnRegister(), other fields, Register().
  void Register();
  void UnRegister();
  virtual DotRule::Light Read(const Payload& paras) { return Rule().read(*this, paras); }
  virtual void Show(bool lit);

  // Which entry of the server's list the dot is for.
  void SetParams(int64_t param1, int64_t param2 = 0, int64_t param3 = 0, int64_t param4 = 0,
                 int64_t param5 = 0) {
    params = {param1, param2, param3, param4, param5};
  }
  void SetActivityID(std::vector<int64_t> list) { activityIDs = std::move(list); }
  void SetDelegate(Callback<> callBack) { mUpdateDataCallback = std::move(callBack); }

  std::array<int64_t, 5> params = {};
  std::vector<int64_t> activityIDs;
  Callback<> mUpdateDataCallback;  // brings activityIDs up to date
  int containId = 0;
  bool canHandleRedPoint = true;
  Value Subject() const;  // of the cell on the same node

  void OnWake() override;
  void OnDestroy() override;

 protected:
  virtual const DotRule& Rule() const = 0;
  void OnPanelClose(const std::string& id);

 private:
  // What one key says.
  struct News : Object {
    News(RedPointWidget& owner, std::string name) : dot(owner), key(std::move(name)) {}
    void Hear(const Payload& paras);

    RedPointWidget& dot;
    const std::string key;
    bool lit = false;
  };
  std::list<News> news_;
};

template <const DotRule& kRule>
class RedPointOf : public RedPointWidget {
 protected:
  const DotRule& Rule() const override { return kRule; }
};

// The mark that the piece `Dot` shows, whoever lights it. It runs while it is lit.
class DotMark : public Component {};

// For a cell that is used again: the dot below it drops its old keys and follows these, which have commas
// between them.
void FollowDots(Node& cell, std::string_view keys);

namespace dots {
extern const DotRule kCount, kServer, kServerActivity, kServerCondition, kServerDetail, kHeroEquip,
    kHeroFragment, kPurpleHero, kStrongHero, kEquipFragment, kListContains, kOrnament, kNewFunction, kTask,
    kNothing, kActivity;
}  // namespace dots

// Lit by a count of 1 or more.
using UIRedPoint = RedPointOf<dots::kCount>;
// Lit by the server's list of what waits: by its first entry, by one of `activityIDs`, by the entry of
// SetParams() if that is lit, or by that entry in any case.
using UIRedPointServer = RedPointOf<dots::kServer>;
using UIRedPointServerActivity = RedPointOf<dots::kServerActivity>;
using UIRedPointServerCondition = RedPointOf<dots::kServerCondition>;
using UIRedPointServerDetail = RedPointOf<dots::kServerDetail>;
// Lit if the news names what the cell shows.
using UIRedPointHeroEquip = RedPointOf<dots::kHeroEquip>;
using UIRedPointHeroFragment = RedPointOf<dots::kHeroFragment>;
using UIRedPointPurpleHero = RedPointOf<dots::kPurpleHero>;
using UIRedPointPvpHaveStorngHero = RedPointOf<dots::kStrongHero>;
using UIRedPointEquipFragment = RedPointOf<dots::kEquipFragment>;
using UIRedPointListContains = RedPointOf<dots::kListContains>;
using UIRedPointOrnementPackItem = RedPointOf<dots::kOrnament>;
using UIRedPointList = RedPointOf<dots::kNothing>;

// The entry of the black market, whose dot also shows whether the market is open.
class UIRedPointBlackMarket : public UIRedPointServer {
 public:
  DotRule::Light Read(const Payload& paras) override;
};

}  // namespace game
