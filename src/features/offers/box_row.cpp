/*
 * Shows a row of boxes and keeps one of them selected. Show sizes the row, fills the grid and
 * decides which box stays selected; each BoxCell draws one box from its BoxLook. A tap goes
 * through OnBox, which selects the box and then tells the owner through onSelect, whereas a
 * selection made by Show isn't reported.
 */
#include "features/offers/public/box_row.h"

#include <algorithm>

#include "engine/scene/component_class.h"
#include "engine/ui/box.h"
#include "widgets/motion/shake.h"
#include "widgets/parts/show_text.h"

// Boxes side by side, of which one is selected.
namespace game::offers {
namespace {

// One of the boxes.
class BoxCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto box = Data<BoxLook>();
    const bool open = box->state == RewardState::Collected;
    const std::vector<std::string>& pictures = node().GetComponentInParent<BoxRow>()->pictures;
    if (!pictures.empty()) {
      // Boxes beyond the last picture reuse it: with 3 pictures, index 4 takes picture 2.
      closed->SetSprite(pictures[std::min<size_t>(nDataIndex, pictures.size() - 1)]);
    }
    closed->node().SetActive(!open);
    opened->SetActive(open);
    const bool is_ready = box->state == RewardState::Collect;
    ready->SetActive(is_ready);
    shine->SetActive(is_ready);
    closed->node().GetComponent<UIShakeCtrl>()->Rock(is_ready);
    caption->SetText(box->caption);
    part::ShowText(condition, {box->condition});
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { mark->SetActive(selected); }

 private:
  Field<UILabel> caption{"caption"};
  Field<UILabel> condition{"boxNote"};
  Field<UISprite> closed{"closed"};
  Field<Node> opened{"opened"};
  Field<Node> ready{"ready"}, shine{"shine"};
  Field<Node> mark{"mark"};
};
const ComponentClass<BoxCell> kBoxCell;
const ComponentClass<BoxRow> kBoxRow;

}  // namespace

void BoxRow::Show(const std::vector<BoxLook>& boxes, int32_t first) {
  const int32_t before = Selected();
  constexpr size_t kInSight = 7;
  UIBox& box = *node().GetComponent<UIBox>();
  const auto count = static_cast<float>(std::clamp<size_t>(boxes.size(), 1, kInSight));
  // There is one gap fewer than boxes: 3 boxes of 100 with gaps of 10 need 3 * 110 - 10 = 320.
  // Past seven boxes the row grows no wider.
  box.minWidth = count * (sample->node().GetComponent<UIWidget>()->Width() + grid->gap) - grid->gap;
  box.Invalidate();
  grid->SetItemCallbackAction({this, &BoxRow::OnBox});
  grid->SetInfoList(boxes, sample);
  // The exchange stands first so that first_ is updated on every call. The player's selection
  // survives a refill unless the caller names another first box or the list has become too short
  // for it.
  const bool is_new = std::exchange(first_, first) != first || before >= std::ssize(boxes);
  const int32_t selected = is_new ? first : before;
  if (selected >= 0 && selected < std::ssize(boxes)) grid->SelectItem(selected);
}

void BoxRow::OnBox(UISuperGridItemCtrl& box) {
  const int32_t place = box.nDataIndex;
  grid->SelectItem(place);
  onSelect(place);
}

}  // namespace game::offers
