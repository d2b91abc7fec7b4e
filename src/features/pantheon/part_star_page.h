/*
 * Declares the star page that the part panel embeds and feeds through Show. Requests leave through
 * the click methods, and answers come back through the subscription that lasts from OnEnable to
 * OnDisable. The routines run over several frames, so the state they share with Show and the click
 * methods is kept in the last fields.
 */
#pragma once

#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "features/pantheon/common.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/subscriptions.h"
#include "widgets/items/price.h"

namespace game::pantheon {

// Earns a part its stars, by one attempt or ten.
class UIStatuePartsUpstarPanel : public Component {
 public:
  // May be called repeatedly for the same part; it leaves the page as it is while an outcome is
  // being presented.
  void Show(int32_t statueId, const PartInfoNData& part);
  void OnClickUpstarBtn(int32_t times);
  void OnClickUpstarResultTipsClose();

  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPolished(const Value& told);
  // Shared ownership keeps the answer alive for as long as the routine runs.
  Routine Present(Shared<GC_Part_Upstar_Info_Msg> answer);
  void ShowProgress(int32_t partId, int32_t star, int32_t progress, int64_t power);
  void ShowStage(const UpStarInfoNData& attempt, int32_t partId);
  Routine CelebrateStar(Shared<UpStarInfoNData> attempt, bool of_several);

  Field<UILabel> partPower{"partPower"};
  Field<Node> starLvs{"starLvs"};
  Field<UIProgressBar> upStarSlider{"upStarSlider"};
  Field<UILabel> progressText{"progressText"};
  Field<UILabel> critText{"critText"};
  Field<UILabel> curAttr{"curAttr"};
  Field<UILabel> nextAddAttr{"nextAddAttr"};
  Field<Node> belowMaximum{"belowMaximum"};  // what is left to do
  Field<Node> disableUpstar{"disableUpstar"};
  Field<PriceCtrl> upStarOne{"upStarOne"};
  Field<PriceCtrl> upStarTen{"upStarTen"};
  Field<UIParticleEffect> effect{"effect"};
  Field<UIParticleEffect> upstarSuccEffect{"upstarSuccEffect"};
  Field<UIParticleEffect> starChangeEffect{"starChangeEffect"};
  Field<InnerDialog> partUpstarTip{"partUpstarTip"};
  Field<UILabel> stageTitle{"stageTitle"};
  Field<UILabel> startValue{"startValue"};
  Field<UILabel> curValue{"curValue"};

  Subscriptions subscriptions_;
  int32_t statue_id_ = 0, part_id_ = 0;
  Shared<UpStarInfoNData> reached_;  // the attempt that earned a star, until it is celebrated
  // Set from the answer's count and read again when the dialog closes, to choose the closing text.
  bool of_several_ = false;
  bool counts_up_ = false;  // to what the store holds already
};

}  // namespace game::pantheon
