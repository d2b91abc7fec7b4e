#pragma once

#include "engine/ui/label.h"
#include "protocol/common.h"

namespace game::chat {

// What stands in a line in place of a share's bracketed caption. The piece is `ShareLink`.
class UIChatParamCtrlBase : public Component {
 public:
  // False if the parameters lack what this kind of share needs.
  virtual bool SetData(int64_t /*playerKey*/, const CommonParamBean&) { return false; }
  virtual void OnShareClick() {}

 protected:
  Field<UILabel> caption{"caption"};
};

}  // namespace game::chat
