#pragma once

#include <cstdint>
#include <vector>

#include "protocol/skin.h"

namespace game {

// The player's skins, skin fragments and the handbook of every skin ever received.
class SkinDataCenter {
 public:
  using Skins = std::vector<Shared<SkinData>>;
  // A statusType. Any other tells that the thing is gone.
  static constexpr int32_t kOwned = 0, kNotOwned = -1;  // the latter of a made-up entry

  static void InitSkinData(const Shared<GC_Update_Skin_Info_Msg>& msg);
  static void InitHandBook(const Shared<GC_Show_Skin_Handbook_Msg>& msg);
  static void InitSkinFragments(const Shared<GC_Update_SkinFragment_Info_Msg>& msg);

  static void RequestSkinHandBook() { SkinCGMessage::CG_Show_Skin_Handbook(); }
  static void RequestUpdateSkinData(int64_t skinKey, int64_t heroKey) {
    SkinCGMessage::CG_Update_Skin(skinKey, heroKey);
  }
  static void RequestSkinFragmentCombine(int64_t fragmentKey, int32_t num) {
    SkinCGMessage::CG_Compose_Skin(fragmentKey, num);
  }
  static void RequestDressSkin(int64_t heroKey, int64_t skinKey) {
    SkinCGMessage::CG_Dress_Skin(skinKey, heroKey);
  }
  static void RequestTakeOffSkin(int64_t heroKey) { RequestDressSkin(heroKey, 0); }
  static void RequestHideSkin(int64_t heroKey) { SkinCGMessage::CG_Hide_Skin(heroKey, 1); }
  static void RequestShowSkin(int64_t heroKey) { SkinCGMessage::CG_Hide_Skin(heroKey, 0); }

  static const Skins& GetAllSkin();
  static const std::vector<Shared<SkinFragmentData>>& GetAllSkinFragment();
  static bool IsHad(int32_t skinID);
  static Shared<SkinData> GetDataByKey(int64_t skinKey);
  static int32_t GetCountByID(int32_t skinID);
  // Each skin of the hero's line once, without the copies that other heroes wear.
  static Skins GetSkinOnHero(int64_t heroKey, bool includeNotGain);

  static bool IsAvailable(int64_t skinKey);  // a limited one that has time left
};

}  // namespace game
