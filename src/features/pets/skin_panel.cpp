/*
 * Draws the pet's skins as a grid and the chosen one in detail, with its model, its state and what
 * it takes to get it. Cells and panel both derive the state from the pet's shared data through
 * StateOf. A tap on a cell sets skin_ and calls InitData, and changes of the watched data lead to
 * InitData too, so drawing has one path. The button acts on skin_: it sends a change of dress for
 * an owned skin and starts the purchase of a locked one that is sold.
 */
#include <algorithm>

#include "data/lists.h"
#include "data_types/BeastData.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "features/pets/pet.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/PetUnrealPanel.h"
#include "protocol/pet.h"
#include "protocol/send.h"
#include "shell/texts.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_text.h"
#include "widgets/stage/display_model_manager.h"

namespace game::pets {
namespace {

enum class SkinState { Locked, Owned, Worn };

// Ownership is tested first, so a skin missing from the owned list is Locked even when its id
// equals curUnrealID.
SkinState StateOf(int32_t skin) {
  const auto& pet = PetDataCenter::State();
  if (!Contains(pet.ownPetUnrealList, skin)) return SkinState::Locked;
  return pet.curUnrealID == skin ? SkinState::Worn : SkinState::Owned;
}

// A skin in a list of rows.
class PetUnrealItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<PetTemplateVO>();
    const SkinState state = StateOf(row->ID);
    petIcon->SetInfo({.imageID = row->headIcon, .grade = row->grade});
    petName->SetText(TextOf(row->sacredNameID));
    lockObj->SetActive(state == SkinState::Locked);
    unrealObj->SetActive(state == SkinState::Worn);
    dot->SetActive(CanUnlock(*row));
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { chosen->SetActive(selected); }

 private:
  Field<UIIconCtrl> petIcon{"petIcon"};
  Field<UILabel> petName{"petName"};
  Field<Node> lockObj{"lockObj"};
  Field<Node> unrealObj{"unrealObj"};
  Field<Node> chosen{"chosen"};
  Field<Node> dot{"dot"};
};

// The skins of the pet, here called unreal. They are bought, or come with a rank of the pet.
class PetUnrealPanel : public PanelOf<panels::PetUnrealPanel> {
 public:
  PetUnrealPanel() { isFullscreen = true; }

  void OnOpen() override {
    // With no skin chosen, InitData falls back to the first one in the list.
    skin_ = nullptr;
    unrealBeastGrid->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) {
      skin_ = cell.Data<PetTemplateVO>();
      InitData();
    });
    Watch({EmDataType::BeastData, EmDataType::ITEM_IN_SLOT}, &PetUnrealPanel::InitData);
  }

  void ChangeBeastUnreal() {
    if (!skin_) return;
    // Owned and Worn skins both take this branch and send the same request; a locked skin goes on
    // to the purchase.
    if (StateOf(skin_->ID) != SkinState::Locked) return PetCGMessage::CG_Pet_Change_Dress(skin_->ID, true);
    if (IsSold() && PriceOf(*skin_).Check()) StartRoutine(Unlock());
  }

 private:
  // Reads skin_ without a null test, so callers must make sure that it is set first.
  bool IsSold() const { return skin_->unlock == kSold; }
  // Waits for the server's answer and plays the effect only if there is one. It redraws nothing
  // itself, as that is left to the watched data.
  Routine Unlock() {
    const auto asking = Send<GC_Pet_Unlock_Dress_Msg>(PetCGMessage::CG_Pet_Unlock_Dress, skin_->ID);
    const auto unlocked = co_await asking;
    if (unlocked) unlockEffect->Play();
  }

  void InitData() {
    const auto skins = Skins();
    unrealBeastGrid->SetInfoList(skins, petItem);
    page->SetActive(!skins.empty());
    if (skins.empty()) return;
    if (!skin_) skin_ = skins.front();
    // The kept skin is looked up again in the new list, so the choice survives a refresh.
    unrealBeastGrid->SelectItem(IndexWhere(skins, [this](const auto& skin) { return skin == skin_; }));

    const SkinState state = StateOf(skin_->ID);
    const bool locked = state == SkinState::Locked;
    unrealBeastName->SetText(TextOf(skin_->sacredNameID));
    stage->Show(skin_->model, true, EmModelDisplayType::PetModelDisplayInfo);
    curUnrealObj->SetActive(state == SkinState::Worn);
    costInfoGroup->SetActive(locked && IsSold());
    if (IsSold()) cost->Show(PriceOf(*skin_));
    // A skin that is not sold names a pet row in parameter1, whose sacredLv goes into the text.
    // For a sold skin the row stays null and the label is emptied.
    const auto pet = IsSold() ? nullptr : PetTemplateVODataCenter::GetTemplateVO(skin_->parameter1, false);
    part::ShowText(unlockAutoLabel, {locked && pet ? TextOf("Pet_Unreal_UnlockLevel", pet->sacredLv) : ""});
    // Hidden only for a locked skin that is not sold, since a press could do nothing there.
    changeBtn->SetShown(!locked || IsSold());
    unrealConditionLabel->SetText(TextOf(locked                     ? "pet_NotUnlock"
                                         : state == SkinState::Worn ? "pet_remove_Unreal"
                                                                    : "pet_Unreal"));
  }

  Field<UISuperGrid> unrealBeastGrid{"unrealBeastGrid"};
  Field<PetUnrealItem> petItem{"petItem"};
  Field<Node> page{"skinPage"};
  Field<UILabel> unrealBeastName{"unrealBeastName"};
  Field<DisplayModelManager> stage{"stage"};
  Field<UIParticleEffect> unlockEffect{"unlockEffect"};
  Field<Node> curUnrealObj{"curUnrealObj"};
  Field<Node> costInfoGroup{"costInfoGroup"};
  Field<PriceCtrl> cost{"skinCost"};
  Field<UILabel> unlockAutoLabel{"unlockAutoLabel"};
  Field<UIButton3> changeBtn{"changeBtn"};
  Field<UILabel> unrealConditionLabel{"unrealConditionLabel"};
  Ptr<const PetTemplateVO> skin_;
};

const ComponentClass<PetUnrealItem> kSkinItemClass;
const PanelClass<PetUnrealPanel, &PetUnrealPanel::ChangeBeastUnreal> kSkinPanel(panels::PetUnrealPanel);
const PanelSample kSkinSample(panels::PetUnrealPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::pets
