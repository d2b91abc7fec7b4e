/*
 * Draws one site of a statue from the statue's data. SetData works out a single state for the
 * site, and icon, masks, glow and floating all follow from it and from whether the pantheon is the
 * player's own. It must run again when the statue changes, as nothing here listens for updates.
 */
#include "features/pantheon/part_slot.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "enums/items.h"
#include "widgets/effects/named_effect.h"

// A place for a part on a statue of the pantheon.
namespace game::pantheon {

static const ComponentClass<PantheonPartIconItem, &PantheonPartIconItem::OnClick> kSlotClass;

void PantheonPartIconItem::SetData(const PantheonStatue& statue, int32_t site) {
  const int32_t id = statue.PartAt(site);
  // Id 0 stands for a site without a part. The node is hidden, and state and part are reset so
  // that callers do not read those of an earlier call.
  node().SetActive(id != 0);
  state_ = SlotState::SS_None;
  part_ = statuePartsTemplateVODataCenter::GetTemplateVO(id, id != 0);
  if (!part_) return;

  const auto installed = statue.GetPart(part_->id);
  const bool own = PantheonDataCenter::State().crtPDT == PantheonDataType::PDT_Self;
  // An installed part comes before one in stock. With none installed and two in stock, the
  // player's own pantheon gives SS_Active, another's SS_Empty.
  state_ = installed                                            ? SlotState::SS_Inst
           : own && PantheonDataCenter::GetPartCount(part_->id) ? SlotState::SS_Active
                                                                : SlotState::SS_Empty;
  iconImg->SetInfo(part_->id, EItemType::StatuePart);
  iconImg->SetGray(state_ != SlotState::SS_Inst);
  lvLbl->SetText(installed ? TextOf("Level_Cell", installed->partLv) : "");
  activeGo->SetActive(state_ == SlotState::SS_Active);
  maskGo->SetActive(own && state_ == SlotState::SS_Empty);
  redpoint->SetActive(own && statue.CanLevelUp(part_->id) == GrowthCheck::Yes);
  ShowGlow(!own ? ""
           : state_ == SlotState::SS_Inst
               ? PantheonDataCenter::GetDoubleQualityEffectName(GlowOf(part_->quality))[0]
           : state_ == SlotState::SS_Active ? "StatueMainPanel_SpecialEffects_IconGlowBackGray01"
                                            : "");
  floating->SetEnabled(state_ == SlotState::SS_Inst);
  // Switching the tween off does not undo its offset, so the node is put back by hand.
  if (state_ != SlotState::SS_Inst) floating->node().SetPosition({0, 0, 0});
  const bool sparkles = own && state_ == SlotState::SS_Inst;
  // Of the pair of effect names, entry 0 goes behind the part and entry 1 in front.
  KeepPlaying(*qualityEffFont,
              sparkles ? PantheonDataCenter::GetDoubleQualityEffectName(GlowOf(part_->quality))[1] : "");
}

void PantheonPartIconItem::ShowGlow(const std::string& name) { KeepPlaying(*qualityEffBack, name); }

void PantheonPartIconItem::PlayInstalled() { activeEffect->Play(); }

}  // namespace game::pantheon
