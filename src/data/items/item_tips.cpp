#include "data/items/item_tips.h"

#include "data/artifacts/artifact.h"
#include "data/artifacts/artifact_card.h"
#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_card.h"
#include "data/heroes/hero_data.h"
#include "data/items/item_info.h"
#include "data/items/quality.h"
#include "data/ornaments/ornament_card.h"
#include "data/role/role_data_center.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "engine/text.h"
#include "enums/items.h"
#include "framework/panels/open_in.h"
#include "framework/ui_context.h"
#include "panels/HeroAttributePanel.h"
#include "panels/ITEMPOPTIPS.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/OrnamentDetailPanel.h"
#include "panels/UIEquipDetailPanel.h"
#include "panels/YuHunDetailPanel.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/ornaments.h"

namespace game::MUtils {
namespace {

constexpr int32_t kFirstOrnamentChip = 100000;

template <class Then>
void OpenItemTip(EItemType kind, int32_t id, const Ref<Node>& at, Then then) {
  const auto opening = OpenIn(UIPanelManagerGlobal::Instance(), panels::ITEMPOPTIPS, kind, id, at);
  opening.OnCompleted([opening, then] {
    if (auto* tip = dynamic_cast<ItemTipScreen*>(opening.GetResult().Get())) then(*tip);
  });
}

void ShowEquipmentDetail(int32_t id) {
  Shared<EquipDataInfo> piece = BagDataCenter::GetEquipById(id);
  if (!piece) {
    piece = MakeShared<EquipDataInfo>();
    piece->equipTemplateVO = EquipTemplateVODataCenter::GetTemplateVO(id, true);
  }
  if (piece->equipTemplateVO) Open(panels::UIEquipDetailPanel, piece);
}

void ShowArtifactDetail(int32_t id) {
  const auto preview = MakeShared<ArtifactDataInfo>();
  preview->artifactTempVO = ArtifactTemplateVODataCenter::GetTemplateVO(id, true);
  if (!preview->artifactTempVO) return;
  ShowArtifactCard(preview);
}

// False for a thing that has only the short tip.
bool ShowDetail(EItemType kind, int32_t id, std::string_view args, const Ref<Node>& at) {
  switch (kind) {
    case EItemType::EquipmentAndDebris: ShowEquipmentDetail(id); return true;
    case EItemType::Hero: Open(panels::HeroAttributePanel, HeroCard::OfKind, id, args); return true;
    case EItemType::HeroDebris:
    case EItemType::HeroDebrisNotSingle: {
      const auto fragment = HeroFragmentTemplateVODataCenter::GetTemplateVO(id, true);
      const bool is_of_many_heroes = fragment && fragment->herocampType == 1;
      if (!fragment || is_of_many_heroes) return false;
      Open(panels::HeroAttributePanel, HeroCard::OfFragment, id);
      return true;
    }
    case EItemType::ornaments:
      if (const auto row = OrnamentsTemplateVODataCenter::GetTemplateVO(id, true)) {
        const bool piece = id >= kFirstOrnamentChip;
        Open(panels::OrnamentDetailPanel, piece ? OrnamentCard::OfPiece : OrnamentCard::OfKind, id);
      }
      return true;
    case EItemType::Artifact: ShowArtifactDetail(id); return true;
    case EItemType::Yuhun: {
      const auto gear = YuHunDataCenter::GetYuHunByKey(ParseNumber<int64_t>(args).value_or(0));
      if (!gear) return false;  // it is only promised
      constexpr int64_t kNoHero = 0;
      constexpr bool kOnlyInforms = true;
      Open(panels::YuHunDetailPanel, gear, kNoHero, at, kOnlyInforms);
      return true;
    }
    default: return false;
  }
}

bool CanPayOrShowSources(EItemType currency, int64_t cost) {
  if (RoleDataCenter::GetMoneyNum(currency) >= cost) return true;
  ShowItemSources(currency);
  return false;
}

}  // namespace

void ShowItemPoptips(int32_t itemType, int32_t itemId, const Ref<Node>& at, std::string_view args) {
  if (!ShowDetail(EItemType{itemType}, itemId, args, at))
    OpenItemTip(EItemType{itemType}, itemId, at, [](ItemTipScreen&) {});
}

void ShowItemPoptips(const Shared<RewardData>& rewardData, const Ref<Node>& at) {
  if (!rewardData ||
      ShowDetail(EItemType{rewardData->rewardKind}, rewardData->rewardId, rewardData->param, at))
    return;
  OpenItemTip(EItemType{rewardData->rewardKind}, rewardData->rewardId, at,
              [rewardData](ItemTipScreen& tip) { tip.SetGrade(rewardData->quality); });
}

void ShowItemHoverPoptips(int32_t itemType, int32_t itemId, const Ref<Node>& at) {
  const CommonItemInfoBundle info = GetCommonItemInfo(itemType, itemId);
  if (info.myName.empty()) return;
  const EItemType kind{itemType};
  const bool in_hero_colors = kind == EItemType::EquipmentAndDebris || kind == EItemType::ornaments;
  const std::string title = Colored(
      in_hero_colors ? GetHeroQualityColor(info.grade) : GetItemQualityColor(info.grade), info.myName);
  ShowTextTip(title, info.desc, at, true);
}

void ShowTextTip(const std::string& title, const std::string& text, const Ref<Node>& at, bool hover) {
  OpenItemTip({}, 0, nullptr, [=](ItemTipScreen& tip) { tip.SetContent(title, text, at, hover); });
}

void ShowItemSources(EItemType kind, int32_t id) { Open(panels::MaterialOriginPanel, id, kind); }

bool CheckUserDiamondAndShowNotice(int64_t cost) { return CanPayOrShowSources(EItemType::Diamond, cost); }

}  // namespace game::MUtils
