#pragma once

#include <string_view>

#include "engine/base/ref.h"

namespace game {

enum class EmHeroAttributes : int32_t;
class Node;
class UIIconCtrl;
class UIImageCtrl;
class UILabel;
class UISprite;
class UITextureCtrl;
struct PvPshopTemplateVO;

// Each of these does nothing without its widget.
namespace MUtils {

void SetHeroTypeIcon(int32_t nType, const Ref<UISprite>& sprite);
void SetHeroCampIcon(int32_t nType, const Ref<UISprite>& sprite);
void SetSprite(const Ref<UISprite>& sprite, int32_t iconID);

int32_t GetAttrIconID(EmHeroAttributes attrType);  // 0 for one without an icon
// Shows an attribute's icon in the first image control at or below the node. The form with the key of the
// attribute's name also switches that control on.
void AddAttrIcon(const Ref<Node>& parent, EmHeroAttributes attrType);
void AddAttrIcon(const Ref<Node>& parent, std::string_view attrType_mlkey);

// Images with writing on them.
void LocalzationImageCtrl(UIImageCtrl& imageCtrl, int32_t chineseTraditionalId, int32_t chineseSimpleId,
                          int32_t otherId);
void LocalzationTextureCtrl(UITextureCtrl& textureCtrl, int32_t chineseTraditionalId, int32_t chineseSimpleId,
                            int32_t otherId);

}  // namespace MUtils

namespace ShopUtil {

// The goods of an offer with the number that one purchase gives, and their name in their colour.
void SetItemInfo(const PvPshopTemplateVO& shopTmp, UIIconCtrl& ctrl, UILabel& label);
void SetNameLabel(std::string_view nameKey, int32_t color, UILabel& label);

}  // namespace ShopUtil
}  // namespace game
