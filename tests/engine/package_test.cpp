/*
 * Checks packages from writing to loading: the order and identity of assets, what closing does to
 * them, how templates refer to assets and to each other, and how damage is reported. Each test
 * writes a package file into the fixture's folder and opens it with Package. Problems inside an
 * asset are expected as logged lines or empty results, while an unusable package or entry throws
 * GameError.
 */
#include "engine/package.h"

#include <gmock/gmock.h>

#include "engine/package_writer.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "support/log.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class PackageTest : public testing::Test {
 protected:
  // The file must be complete before Package opens it. Using a name again overwrites the earlier
  // file.
  Shared<Package> Make(const std::string& name, const std::vector<PackedFile>& files) {
    WritePackage(folder.Path(name), files);
    return MakeShared<Package>(folder.Path(name));
  }
  TempFolder folder;
};

TEST_F(PackageTest, GivesItsAssetsInStoredOrderAndOnce) {
  // The names are out of alphabetical order on purpose, and a.txt is empty yet still counts as an
  // asset.
  const auto package = Make("p.bundle", {{"b.txt", "second letter"}, {"a.txt", ""}, {"c.table", "x"}});
  std::vector<std::string> names;
  for (const auto& asset : package->LoadAll()) names.push_back(asset->Name());
  EXPECT_THAT(names, ElementsAre("b", "a", "c"));
  EXPECT_EQ(package->Load<TextAsset>("b.txt")->Bytes(), "second letter");
  EXPECT_EQ(package->Load("b.txt"), package->Load("b.txt"));
  // Loading needs the full name with its suffix, although Name() leaves it out. A wrong type gives
  // an empty result too, not an error.
  EXPECT_FALSE(package->Load("b"));
  EXPECT_FALSE(package->Load<Template>("b.txt"));
}

TEST_F(PackageTest, ClosingTakesTheAssetsAlongOrLeavesThem) {
  const auto first = Make("p.bundle", {{"a.txt", "A"}});
  // Two packages over one file each have their own assets, so closing one can't take away those of
  // the other.
  const auto second = MakeShared<Package>(first->Path());
  const auto gone = first->Load<TextAsset>("a.txt"), kept = second->Load<TextAsset>("a.txt");
  EXPECT_NE(gone, kept);
  first->Close(Package::Assets::Unload);
  second->Close(Package::Assets::Keep);
  // The test still holds gone, but holding it doesn't keep the asset: the reference turns empty
  // once the asset is unloaded.
  EXPECT_FALSE(gone);
  EXPECT_EQ(kept->Bytes(), "A");
  UnloadAsset(kept);
  EXPECT_FALSE(kept);
}

TEST_F(PackageTest, AReaderGoesOnOnceThePackageIsClosedAndReplaced) {
  const auto package = Make("p.bundle", {{"a.txt", "A"}});
  // The reader must hold on to the file it was made from. Looking the path up again when called
  // would give it the replacement's bytes.
  const auto read = package->Reader("a.txt");
  package->Close(Package::Assets::Keep);
  WritePackage(folder.Path("p.bundle"), {{"a.txt", "another"}});
  EXPECT_EQ(read(), "A");
  EXPECT_THROW(package->Bytes("a.txt"), GameError);
}

class Badge : public Component {
 public:
  Field<TextAsset> motto{"motto"};
  Field<Template> inner{"inner"};
};
// Nothing below names kBadge; the templates create the component by the word in their type field.
const ComponentClass<Badge> kBadge;

TEST_F(PackageTest, TemplatesFindAssetsOfOtherPackages) {
  World world;
  // The panels never mention this package. It has to be open when the template is loaded, for
  // motto.txt to be found.
  const auto texts = Make("texts.bundle", {{"motto.txt", "onwards"}});
  const auto panels =
      Make("panels.bundle",
           {{"Outer.prefab",
             R"({"components": [{"type": "Badge", "motto": "motto.txt", "inner": "Inner", "size": 1}]})"},
            {"Inner.prefab", R"({"name": "inner"})"}});
  LoggedLines log;
  const auto outer = panels->Load<Template>("Outer.prefab");
  // An unknown field costs one logged line, and the other fields still take effect.
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Badge.size: unknown field")));
  const auto badge = outer->Instantiate().GetComponent<Badge>();
  EXPECT_EQ(badge->motto->Bytes(), "onwards");
  EXPECT_EQ(badge->inner->Instantiate().Name(), "inner");
}

TEST_F(PackageTest, TemplatesAreMadeOfPieces) {
  World world;
  const auto texts = Make("texts.bundle", {{"a.txt", "A"}, {"b.txt", "B"}});
  // An entry with a piece is a copy of another template. Its plain keys change the copy's root,
  // keys such as icon.motto reach a node inside it, and keys with a star go to every piece below.
  // Rows names itself as a piece, which is refused, as it would never end.
  const auto panels = Make(
      "panels.bundle",
      {{"Row.prefab", R"({"name": "row", "components": [{"type": "Badge", "motto": "a.txt"}], "children": [
          {"name": "icon", "components": [{"type": "Badge", "motto": "a.txt"}]}]})"},
       {"Rows.prefab", R"({"children": [
          {"piece": "Row"},
          {"piece": "Row", "name": "second", "pos": [1, 2], "motto": "b.txt", "icon.active": false},
          {"piece": "Row", "name": "third", "icon.motto": "b.txt", "icon.size": 1, "image.motto": "b.txt"},
          {"piece": "Rows"}]})"},
       {"Same.prefab", R"({"*.motto": "b.txt", "*.colour": "red", "children": [
          {"piece": "Row"}, {"piece": "Row", "name": "second", "motto": "a.txt"}]})"}});
  LoggedLines log;
  const Node& rows = panels->Load<Template>("Rows.prefab")->Instantiate();
  EXPECT_THAT(log.Take(), testing::UnorderedElementsAre(HasSubstr("no piece Rows"),
                                                        HasSubstr("third icon.size: unknown field"),
                                                        HasSubstr("third image.motto: no node image")));
  const auto motto = [&](const char* path) { return rows.Find(path)->GetComponent<Badge>()->motto->Bytes(); };
  // Row gives A. The second entry sets its root to B, while the third changes only its icon and
  // keeps A at the root.
  EXPECT_EQ(motto("row") + motto("second") + motto("third"), "ABA");
  EXPECT_EQ(motto("row/icon") + motto("third/icon"), "AB");
  EXPECT_EQ(rows.Find("second")->Position(), Vec3(1, 2));
  EXPECT_TRUE(rows.Find("row/icon")->IsActive());
  EXPECT_FALSE(rows.Find("second/icon")->IsActive());

  std::string mottos;
  for (const Badge* badge :
       panels->Load<Template>("Same.prefab")->Instantiate().GetComponentsInChildren<Badge>())
    mottos += badge->motto->Bytes();
  // The star gives B to both nodes of each row, then the second row's own motto sets its root back
  // to A: B, B, A, B.
  EXPECT_EQ(mottos, "BBAB") << "what all are given yields to what one is given";
}

TEST_F(PackageTest, BrokenPackagesNameFileAndPlaceOnce) {
  const std::string text(3000, 'x');
  WritePackage(folder.Path("whole.bundle"), {{"a.png", text}, {"b.txt", "fine"}});
  std::string bytes = folder.Read("whole.bundle");
  bytes[200] = 'y';  // inside a.png, which is stored as it is; its kind does not matter here
  folder.Write("changed.bundle", bytes);
  // The directory stands at the end of the file, so cutting the end off makes the package unusable
  // as a whole. The changed byte leaves the directory intact and spoils only a.png.
  folder.Write("cut.bundle", bytes.substr(0, 2000));

  EXPECT_THROW(Package(folder.Path("none.bundle")), GameError);
  EXPECT_THROW(Package(folder.Path("cut.bundle")), GameError);
  LoggedLines log;
  Package changed(folder.Path("changed.bundle"));
  EXPECT_FALSE(changed.Load("a.png"));
  // The second try fails as well but adds no line to the log.
  EXPECT_FALSE(changed.Load("a.png"));
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("changed.bundle: a.png: ")));
  EXPECT_TRUE(changed.Load("b.txt"));
}

TEST_F(PackageTest, AnEntryLargerThanItsFileIsRefusedUnread) {
  WritePackage(folder.Path("p.bundle"), {{"a.txt", std::string(500, 'a')}});
  std::string bytes = folder.Read("p.bundle");
  // This signature starts an entry of the ZIP directory. The two sizes lie 20 bytes in, four bytes
  // each with the lowest first.
  const size_t sizes = bytes.find("PK\1\2") + 20;  // compressed and plain, in the directory
  // Claims 4 MiB packed and about 4 GB plain, far more than the file holds. The length is given
  // because the text contains zero bytes.
  bytes.replace(sizes, 8, std::string("\0\0\x40\0\0\0\0\xF0", 8));
  folder.Write("p.bundle", bytes);
  EXPECT_THAT([&] { Package(folder.Path("p.bundle")).Bytes("a.txt"); },
              testing::ThrowsMessage<GameError>(HasSubstr("an impossible size")));
}

TEST_F(PackageTest, AnyDamageEndsInAnErrorOrTheTruth) {
  const std::vector<PackedFile> files = {{"a.txt", std::string(500, 'a')}, {"b.txt", "some text"}};
  WritePackage(folder.Path("p.bundle"), files);
  const std::string whole = folder.Read("p.bundle");
  SetLogListener(nullptr);
  for (size_t i = 0; i < whole.size(); ++i) {
    std::string bytes = whole;
    // Flips one bit in each byte in turn, moving through the bit positions, and starts from the
    // whole file each time so that damage never adds up.
    bytes[i] = static_cast<char>(bytes[i] ^ (1 << i % 8));
    folder.Write("p.bundle", bytes);
    try {
      const Package package(folder.Path("p.bundle"));
      for (const PackedFile& file : files) {
        // A flipped bit in a name can hide an entry. That is accepted; wrong bytes under the right
        // name are not.
        if (!package.Has(file.name)) continue;
        EXPECT_EQ(package.Bytes(file.name), file.bytes) << "byte " << i;
      }
    } catch (const GameError&) {
    }
  }
}

}  // namespace
}  // namespace game
