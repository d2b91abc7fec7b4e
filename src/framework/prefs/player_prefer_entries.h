#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/singular.h"

namespace game {

// What a stored value is kept under. S is the number of the game server and R the key of the role, so that
// several roles on one device remember different things; nothing stands between the parts.
enum class PreferKey {
  Role,         // name S R
  RoleAndId,    // name S R id
  PartAndRole,  // name part S R
  OtherRole,    // name S and the key of another role
  Global,       // name
};

// Whose entries count. Before a role is there, its entries read as their defaults and keep nothing.
class PreferRole : public Singular<PreferRole> {
 public:
  void Set(int32_t serverID, int64_t roleKey);
  void Forget() { server_.clear(); }

  std::string Key(PreferKey form, std::string_view name,
                  const std::string& part) const;  // empty without a role

 private:
  std::string server_, role_;
};

// Whether a write reaches the device at once, or with the next one that does.
enum class PreferSave { Now, Later };

namespace detail {
template <class T>
T ReadPrefer(const std::string& key, const T& otherwise);
template <class T>
void WritePrefer(const std::string& key, const T& value, PreferSave save);
void DeletePrefer(const std::string& key);
inline std::string PartText(std::string_view part) { return std::string(part); }
inline std::string PartText(int64_t part) { return std::to_string(part); }
}  // namespace detail

// One thing that the client remembers.
template <class T, PreferKey kKey = PreferKey::Role>
class PreferEntry {
  using Default = std::conditional_t<std::is_same_v<T, std::string>, std::string_view, T>;
  static constexpr bool kHasPart = kKey != PreferKey::Role && kKey != PreferKey::Global;

 public:
  constexpr explicit PreferEntry(std::string_view name, Default otherwise = {},
                                 PreferSave save = PreferSave::Now)
      : name_(name), otherwise_(otherwise), save_(save) {}

  T Get() const requires(!kHasPart) { return detail::ReadPrefer<T>(Key(), T(otherwise_)); }
  void Set(const T& value) const requires(!kHasPart) { detail::WritePrefer<T>(Key(), value, save_); }
  void Delete() const requires(!kHasPart) { detail::DeletePrefer(Key()); }
  std::string Key() const requires(!kHasPart) { return PreferRole::Current().Key(kKey, name_, ""); }

  // For an id, or a text, that is a part of the key.
  template <class Part>
  T Get(const Part& part) const requires kHasPart {
    return detail::ReadPrefer<T>(Key(part), T(otherwise_));
  }
  template <class Part>
  void Set(const Part& part, const T& value) const requires kHasPart {
    detail::WritePrefer<T>(Key(part), value, save_);
  }
  template <class Part>
  void Delete(const Part& part) const requires kHasPart {
    detail::DeletePrefer(Key(part));
  }
  template <class Part>
  std::string Key(const Part& part) const requires kHasPart {
    return PreferRole::Current().Key(kKey, name_, detail::PartText(part));
  }

 private:
  std::string_view name_;
  Default otherwise_;
  PreferSave save_;
};

// The small memories of the client: which tips, pop-ups and dots a role has seen, which tab it had chosen.
// PlayerPreferEntries::HoroscopeOpen.Get() reads one, and Set() writes it.
struct PlayerPreferEntries {
  template <class T>
  using ById = PreferEntry<T, PreferKey::RoleAndId>;
  template <class T>
  using ByPart = PreferEntry<T, PreferKey::PartAndRole>;
  template <class T>
  using Global = PreferEntry<T, PreferKey::Global>;
  using Int = PreferEntry<int32_t>;
  using Bool = PreferEntry<bool>;
  using Text = PreferEntry<std::string>;
  static constexpr PreferSave Later = PreferSave::Later;

  static constexpr Int hasEnteredClub{"HasEnteredClub", -1};  // 1 once the role has
  static constexpr ById<bool> ScanWave{"ScanWave"};  // by wave: whether the player looked at it for long
  static constexpr Text AlreadyHadHeadIcon{"AlreadyHadHeadIconV2"};  // JSON lists of what the role has seen
  static constexpr Text AlreadyHadHeadFrame{"AlreadyHadHeadFrameV2"};
  // The handicaps that were chosen for a field of the labyrinth, "," between them.
  static constexpr ByPart<std::string> AlreadySelectDebuff{"AlreadySelectDebuff-"};
  static constexpr ById<bool> AlreadyPlayedChapter{"AlreadyPlayedChapter"};
  static constexpr Bool NotFullStarTipsShown{"NotFullStarTipsShown"};
  static constexpr Int PopIOSRate{"IOSRate"};           // 1 once the player was asked to rate the game
  static constexpr Int HoroscopeOpen{"HoroscopeOpen"};  // 1 once the player has seen where vows are made
  static constexpr Int HoroscopeSelectIndex{"HoroscopeSelectIndex"};  // the tab of the vows

  // The activity whose dot was raised.
  static constexpr Int NewTaskReachRedPoint{"NewTaskReachRedRedPoint"};
  static constexpr Int MineralDoubleRedPoint{"MineralDoubleRedPoint"};
  static constexpr Int NewHeroRecruitRedPoint{"NewHeroRecruitRedRedPoint"};
  static constexpr Int CoustomGiftBagRedPoint{"CoustomGiftBagRedPoint"};
  static constexpr Int ZillionaireRedPoint{"ZillionaireRedPoint"};
  static constexpr ByPart<int32_t> NewReachRedPoint{"NewReachRedPoint"};  // by the type of the activity

  static constexpr ById<int32_t> CoustomGiftBagAward{"CoustomGiftBagAward"};  // by slot + 100 * activity
  static constexpr Text CoustomGiftBagID{"CoustomGiftBagAwardID"};            // those slots, "|" between them
  // Whether the player has looked at the limited offers since the last new one.
  static constexpr Bool FisrtLimitActivityNew{"FisrtLimitActivityNew"};
  // The greeting that was drawn for somebody who wants to be the player's friend.
  static constexpr PreferEntry<int32_t, PreferKey::OtherRole> ApplyFriendTextID{"ApplyFriendTextID", 0,
                                                                                Later};
  // Where the player placed his heroes in the campaign.
  static constexpr Text NormalBattleTowerHero{"NormalBattleTowerHero", "", Later};
  // How often the limited offers have popped up today, and 1 once they have since the login.
  static constexpr Int LimitPanelAutoOpenTimes{"LimitPanelAutoOpenTimes", 0, Later};
  static constexpr Int LimitPanelAutoOpenThisApproch{"LimitPanelAutoOpenThisApproch", 0, Later};
  static constexpr Int ShowInHangupOnce{"ShowInHangupOnce", 0, Later};  // 1 once the map has shown its offers
  static constexpr ByPart<float> BattleGameSpeed{"BattleSpeed", 0, Later};     // "PVE" or "PVP"
  static constexpr Text PlayedArtifactSlotEffect{"PlayedArtifactSlotEffect"};  // JSON list of hero keys
  // Effects that play once: at the end of a labyrinth, and when a treasure map is complete.
  static constexpr ByPart<std::string> IsPlayEndEffect{"IsPlayEndEffect-"};
  static constexpr ByPart<std::string> IsPlaySeaEffect{""};
  static constexpr Int NewNightmareSelectIndex{"NewNightmareCopySelectIndex"};
  static constexpr ByPart<std::string> TeamOfTrial{"Team"};  // the heroes' keys, "," between them
  static constexpr ById<int32_t> IsPlayNightmareUnlockEffect{"NewNightmareCopy"};
  // The thief hunt: 1 once the player was asked before an attack, was asked before a draw, has chosen prizes.
  static constexpr Int WipeOutThier{"WipeOutThier"};
  static constexpr Int WipeOutThierDraw{"WipeOutThierDraw"};
  static constexpr Int WipeOutThierSelectAward{"WipeOutThierSelectAward"};
  static constexpr Text NewbieUpThreeDaysNoPop{"NewbieUpThreeDaysNoPop", "0"};  // when he declined it, in ms
  // By survey: the seconds that the player has spent on it, his answers so far, and whether he has opened it.
  static constexpr ById<std::string> SurveyAllTime{"SurveyAllTime", "0"};
  static constexpr ById<std::string> SurveyList{"SurveyList"};
  static constexpr ById<bool> SurveyClick{"SurveyClick"};
  static constexpr Text SurveyClickFirst{"SurveyClickFirst"};  // the surveys he was offered, "," between them
  static constexpr Global<std::string> ThinkingCode{"ThinkingCodeDistinctId", "0"};  // for the analytics

  // No screen uses these.
  static constexpr Int hasBattleFailed{"HasBattleFailed"};
  static constexpr Int hasLevelUpHeroInBattle{"HasLevelUpHeroInBattle"};
  static constexpr Int OnlineRewardTimeLeft{"OnlineReward", -1};  // milliseconds
  static void setOnlineRewardTimeLeft(int32_t seconds);
  static constexpr ById<bool> AlreadyPlayedLevel{"AlreadyPlayedLevel"};
  static constexpr Text MineralData{"MineralData"};
  static constexpr Int MineralHelp{"MineralHelp"};
  static constexpr Int LostBattleHymn{"LostBattleHymn"};
  static constexpr Global<int32_t> AgreeUserPortocal{"NURVO_CHINA_QVNS_USER_PROTOCAL"};

  // Entries that screens name themselves.
  static int32_t GetInt(std::string_view key, int32_t otherwise);
  static void SetInt(std::string_view key, int32_t value);
  static std::string GetString(std::string_view key, std::string_view otherwise);
  static void SetString(std::string_view key, std::string_view value);
  static bool GetBool(std::string_view key, bool otherwise);
  static void SetBool(std::string_view key, bool value);
};

}  // namespace game
