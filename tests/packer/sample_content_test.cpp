/*
 * Compiles the tables in the content folder, loads them and follows their references: from row to
 * row, and from rows to texts, pictures and sounds. The fixture loads in its constructor, which
 * gtest runs anew for each test. Lookups go through Has and, for things that are handed out or
 * used up, through Exists, which picks the table by the reward's kind. Other expectations check
 * numbering and sizes that readers count on. Many of them print the id of the row, so that it can
 * be found in the tables.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <set>

#include "engine/audio/sound_list.h"
#include "engine/files.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "support/folders.h"
#include "support/log.h"
#include "support/tables.h"
#include "tables/compiler/marks.h"
#include "tables/derived.h"
#include "tables/rows/base.h"
#include "tables/rows/campaign.h"
#include "tables/rows/charge.h"
#include "tables/rows/equipment.h"
#include "tables/rows/heroes.h"
#include "tables/rows/heroes_growth.h"
#include "tables/rows/images.h"
#include "tables/rows/items.h"
#include "tables/rows/role.h"
#include "tables/rows/sounds.h"
#include "tables/rows/tasks.h"
#include "tables/rules/heroes.h"
#include "text_packer.h"

namespace game {
namespace {

// The content that the game comes with: nothing in it leads nowhere, and it has the shape that its readers
// rely on.
class SampleContentTest : public testing::Test {
 protected:
  // The members below are initialized before this body runs, so folder is set and log already
  // listens while the tables are compiled and loaded.
  SampleContentTest() { LoadOnly(CompileTables(folder / "tables")); }

  bool HasPicture(std::string_view file) const { return std::filesystem::exists(folder / "art" / file); }

  template <class Row>
  static bool Has(int32_t id) {
    return DataCenter<Row>::CheckHasID(id);
  }

  // Kinds with tables that are not listed here pass.
  static bool Exists(Reward reward) {
    // The kind decides which table the id belongs to. In the default case the kind itself is the
    // id of a row in the coin table and reward.id is not looked at; kinds above Honor pass without
    // a lookup.
    switch (static_cast<EItemType>(reward.kind)) {
      case EItemType::NormalItem:
      case EItemType::GoodieBag:
      case EItemType::ExpItem:
      case EItemType::HeroAdvanceItem: return Has<ItemTemplateVO>(reward.id);
      case EItemType::EquipmentAndDebris: return Has<EquipTemplateVO>(reward.id);
      case EItemType::HeroDebris: return Has<HeroFragmentTemplateVO>(reward.id);
      case EItemType::Hero: return Has<HeroTemplateVO>(reward.id);
      default:
        return reward.kind > static_cast<int32_t>(EItemType::Honor) || Has<coinTemplateVO>(reward.kind);
    }
  }

  const std::filesystem::path folder = SourceFolder() + "/content";
  LoggedLines log;
};

TEST_F(SampleContentTest, LoadsWithoutAComplaint) {
  EXPECT_EQ(StaticDataCenter::State(), StaticDataCenter::LoadState::Complete);
  EXPECT_TRUE(StaticDataCenter::GetClubConstVO());
  EXPECT_TRUE(StaticDataCenter::GetAllStarVO());
  // An image id that two image tables share is logged, and so are the ids that dialogues repeat on purpose.
  EXPECT_THAT(log.Take(), testing::Each(testing::StartsWith("WaveDialogueTemplateVO")));
}

TEST_F(SampleContentTest, EveryMarkedIdAndTextKeyExists) {
  EXPECT_THAT(LostIds(), testing::IsEmpty());
  const Dictionary texts = ReadTexts(folder / "texts/English");
  EXPECT_THAT(LostTextKeys([&](std::string_view key) { return texts.contains(std::string(key)); }),
              testing::IsEmpty());
}

TEST_F(SampleContentTest, ATranslationHasAnEnglishTextWithTheSameValues) {
  // Collects the character after each opening brace. As a set it ignores order and repetition:
  // "{0} of {1}" and "{1}: {0}, {0}" both give 0 and 1, so a translation may rearrange its
  // sentence but neither drop nor add a value.
  const auto values = [](std::string_view text) {
    std::set<char> numbers;
    // An empty text makes size() - 1 wrap round to npos, which find returns as well, so the loop
    // doesn't start. A brace at the very end has nothing behind it and ends the loop too.
    for (size_t at = text.find('{'); at < text.size() - 1; at = text.find('{', at + 1))
      numbers.insert(text[at + 1]);
    return numbers;
  };
  for (const auto& language : std::filesystem::directory_iterator(folder / "texts")) {
    const Dictionary english = ReadTexts(EnglishTextsFor(language));
    for (const auto& [key, text] : ReadTexts(language)) {
      // Stops the test here, since at() below would throw for a key that is missing in English.
      ASSERT_TRUE(english.contains(key)) << key << " in " << language;
      EXPECT_EQ(values(text), values(english.at(key))) << key << " in " << language;
    }
  }
}

TEST_F(SampleContentTest, EveryPictureAndSoundExists) {
  for (const auto& [id, image] : DerivedData().images) {
    EXPECT_TRUE(HasPicture(Join(image->imageName, ".png"))) << id;
    // For an image icons/sword the atlas may be icons/sword or icons. A name without a slash
    // leaves only itself, as rfind then gives npos and substr the whole name.
    EXPECT_TRUE(image->atlasName == image->imageName ||
                image->atlasName == image->imageName.substr(0, image->imageName.rfind('/')))
        << id;
  }
  for (const TextureData& texture : TextureDataDataCenter::All())
    EXPECT_TRUE(HasPicture(texture.textureName)) << texture.textureID;
  SoundList sounds(ReadFile(folder / "sounds/sounds.json").value());
  for (const SoundTemplateVO& sound : SoundTemplateVODataCenter::All())
    EXPECT_TRUE(sounds.Pick(sound.soundName)) << sound.soundID;
}

TEST_F(SampleContentTest, EveryHeroCanGrowToItsLastStarAndLevel) {
  for (const HeroTemplateVO& hero : HeroTemplateVODataCenter::All()) {
    SCOPED_TRACE(hero.heroID);
    EXPECT_EQ(hero.canStar == 1, hero.star < hero.maxStar);
    // The next form is the one in the same line a star step higher; without one, nextStar must be
    // 0.
    const auto next = FormAtStar(hero.baseheroID, hero.star + kStar);
    EXPECT_EQ(hero.nextStar, next ? next->heroID : 0);
    const auto has_formula = [&hero](HeroFormulaType type) {
      return std::ranges::any_of(formulaTemplateVODataCenter::All(), [&](const auto& row) {
        return row.formulaType == static_cast<int32_t>(type) && row.heroID == hero.nextStar;
      });
    };
    EXPECT_EQ(hero.canStar == 1, has_formula(HeroFormulaType::UpStar));
    const bool grows_in_workshop = hero.star < StaticDataCenter::GetConstVO()->upStar_SheetOutLook_Start;
    EXPECT_TRUE(!grows_in_workshop || has_formula(HeroFormulaType::Compound));
    EXPECT_EQ(hero.fragmentID, FragmentOfLine(hero.heroID));
    EXPECT_TRUE(Has<GrowupNewStarTemplateVO>(hero.star));
    // The comparison must hold both ways: type 29 needs a warning above its range, type 30 a
    // warning of at most its range.
    constexpr int32_t kFirstRangedType = 30;
    EXPECT_EQ(hero.warning > hero.range, hero.heroType < kFirstRangedType) << "only melee heroes walk up";
  }
  for (const heroLimitTemplateVO& limit : heroLimitTemplateVODataCenter::All()) {
    for (int32_t level = 1; level <= limit.levelLimit; ++level)
      EXPECT_TRUE(Has<GrowupLvTemplateVO>(level) && Has<heroExpTemplateVO>(level)) << level;
  }
}

TEST_F(SampleContentTest, NumberedRowsHaveNoGaps) {
  const auto constants = StaticDataCenter::GetConstVO();
  for (int32_t level = 1; level <= constants->player_Maxlevel; ++level)
    EXPECT_TRUE(Has<PlayerExpTemplateVO>(level)) << level;
  // Each purchase but the first needs its predecessor, which together means an unbroken run from
  // 1: with 1, 2 and 4, the row 4 fails.
  for (const HeroBagNumTemplateVO& purchase : HeroBagNumTemplateVODataCenter::All())
    EXPECT_TRUE(purchase.ID == 1 || Has<HeroBagNumTemplateVO>(purchase.ID - 1)) << purchase.ID;

  // Privileges are found by place as well as by id.
  const auto privileges = VipPrivilegeTemplateVODataCenter::All();
  // Level 0 has a row too, hence one more than the highest level.
  ASSERT_EQ(std::ssize(privileges), constants->vip + 1);
  // The row at place 3 must have level 3 and id 4.
  for (int32_t level = 0; const VipPrivilegeTemplateVO& row : privileges) {
    EXPECT_TRUE(row.vipLv == level && row.ID == level + 1 && Has<VipTemplateVO>(level)) << level;
    EXPECT_LE(row.previewLimit, constants->vip);
    ++level;
  }
}

TEST_F(SampleContentTest, GiftPacksAndFormulasNameThingsThatExist) {
  for (const ItemTemplateVO& item : ItemTemplateVODataCenter::All()) {
    if (item.type != static_cast<int32_t>(EItemType::GoodieBag)) continue;
    EXPECT_TRUE(Has<giftTemplateVO>(item.useID)) << item.itmeID;
  }
  for (const giftTemplateVO& gift : giftTemplateVODataCenter::All()) {
    for (const Reward reward : gift.rewards()) EXPECT_TRUE(Exists(reward)) << gift.giftID;
  }
  for (const formulaTemplateVO& formula : formulaTemplateVODataCenter::All()) {
    for (const Reward material : formula.materials()) EXPECT_TRUE(Exists(material)) << formula.ID;
  }
}

TEST_F(SampleContentTest, TheCampaignAndTheTasksGiveThingsThatExist) {
  const auto check = [](const auto& rows) {
    for (const auto& row : rows) {
      for (const Reward reward : row.rewards())
        EXPECT_TRUE(Exists(reward)) << row.table.Name() << ": " << reward.kind << ", " << reward.id;
    }
  };
  check(BattleSpoilsTemplateVODataCenter::All());
  check(BattleStarRewardTemplateVODataCenter::All());
  check(TaskTemplateVODataCenter::All());
}

TEST_F(SampleContentTest, EquipmentHasWhatStrengtheningReads) {
  // starAdd needs an entry for each star up to maxStar; more entries than that are allowed.
  for (const EquipmentTemplateVO& piece : EquipmentTemplateVODataCenter::All())
    EXPECT_GE(std::ssize(piece.starAdd), piece.maxStar) << piece.equipID;
  constexpr int32_t kMasterTypes = 4;  // strengthening and refining, of equipment and of ornaments
  for (int32_t type = 1; type <= kMasterTypes; ++type) {
    EXPECT_THAT(EquipMasterTemplateVODataCenter::All(),
                testing::Contains(testing::Field(&EquipMasterTemplateVO::equipMasterType, type)));
  }
}

}  // namespace
}  // namespace game
