/*
 * Packs small folders into zip and tar archives, unpacks them again and looks at what reached the
 * disk. The fixture writes the source files into a temporary folder. Packing puts an archive into
 * the base zip folder, which the tests also reach as packaged, and Unpacking leads from there to
 * out/ under persistent. The last test goes through the component instead, which reads its list
 * and version from packaged and needs frames of the world to finish.
 */
#include <archive.h>
#include <archive_entry.h>
#include <gmock/gmock.h>

#include "core/archives/unzip_tool.h"
#include "core/archives/zip_conf.h"
#include "engine/scene/world.h"
#include "support/log.h"
#include "support/own_folders.h"

namespace game {
namespace {

struct Archives : testing::Test, OwnFolders {
  Archives() {
    ZipConf::InitPath();
    // This flag is static and the stop test leaves it false, so it has to be set again for each
    // test.
    ZipUtils::mayGoOn = true;
    sources.Write("data/a/b.txt", big);
    sources.Write("data/b.txt.meta", "notes");
    sources.Write("top.txt", "top");
  }
  ZipUtils::ZipInfo Packing(std::string name, std::string password = "") {
    return {{sources.Path("data/"), sources.Path("top.txt")}, ZipConf::GetBaseZipPath(), name, password};
  }
  ZipUtils::UnZipInfo Unpacking(std::string name, std::string password = "") {
    return {ZipConf::GetBaseZipPath(), name, persistent.Path("out/"), password};
  }
  // Runs to the end, and returns the last progress; empty if there was none.
  std::string RunTool() {
    std::string progress;
    bool finished = false;
    // The tool works while frames run, so the loop below drives the world until the finishing
    // callback has been called. Both callbacks refer to locals, which live until then.
    world.NewNode().AddComponent<UnZipTool>().UnTarAll(
        [&](int32_t done, int32_t total) { progress = Join(done, "/", total); }, [&] { finished = true; });
    while (!finished) world.Frame(0.01);
    return progress;
  }

  const std::string big = std::string(5000, 'x');
  TempFolder sources;
  LoggedLines log;
  World world;
};

TEST_F(Archives, AZipOpensOnlyWithItsPassword) {
  // The wrong password must fail and also leave no b.txt behind. The .meta file lies in the packed
  // folder but never comes out again.
  ASSERT_TRUE(ZipUtils::Zip(Packing("a.zip", "secret")));
  EXPECT_FALSE(ZipUtils::UnzipFile(Unpacking("a.zip", "wrong")));
  EXPECT_FALSE(FileExists(persistent.Path("out/data/a/b.txt")));
  EXPECT_TRUE(ZipUtils::UnzipFile(Unpacking("a.zip", "secret")));
  EXPECT_EQ(persistent.Read("out/data/a/b.txt"), big);
  EXPECT_EQ(persistent.Read("out/top.txt"), "top");
  EXPECT_FALSE(FileExists(persistent.Path("out/data/b.txt.meta")));
}

TEST_F(Archives, NothingIsWrittenOutsideTheFolder) {
  // Unpacking goes to out/, so a parent step, if followed, would put x directly into persistent,
  // where the check below looks. The backslash counts as a separator too, and the link is refused
  // for pointing to the parent folder.
  const std::pair<std::string, mode_t> entries[] = {{"../x", AE_IFREG},
                                                    {"a/../../x", AE_IFREG},
                                                    {"..\\x", AE_IFREG},
                                                    {persistent.Path("x"), AE_IFREG},
                                                    {"link", AE_IFLNK}};
  for (const auto& [name, kind] : entries) {
    archive* tar = archive_write_new();
    archive_write_set_format_gnutar(tar);
    archive_write_open_filename(tar, packaged.Path("bad.tar").c_str());
    archive_entry* entry = archive_entry_new();
    archive_entry_set_pathname(entry, name.c_str());
    archive_entry_set_filetype(entry, kind);
    archive_entry_set_size(entry, 0);
    if (kind == AE_IFLNK) archive_entry_set_symlink(entry, "..");
    ASSERT_EQ(archive_write_header(tar, entry), ARCHIVE_OK);
    archive_entry_free(entry);
    archive_write_free(tar);
    EXPECT_FALSE(ZipUtils::UnTarFile(Unpacking("bad.tar"))) << name;
    EXPECT_FALSE(FileExists(persistent.Path("x"))) << name;
  }
}

TEST_F(Archives, AStopEndsBeforeTheNextEntryWithoutAnOutcome) {
  struct : ZipUtils::UnzipCallback {
    // Clearing the flag after the first entry lets that entry stay whole, while top.txt is no
    // longer written. The call then returns false, but OnFinished must not be called.
    void OnPostUnzip(const ArchiveEntry&) override { ZipUtils::mayGoOn = false; }
    void OnFinished(bool, std::string_view) override { ADD_FAILURE(); }
  } stopping;
  ASSERT_TRUE(ZipUtils::Tar(Packing("a.tar")));
  ZipUtils::UnZipInfo info = Unpacking("a.tar");
  info._unzipCallback = &stopping;
  EXPECT_FALSE(ZipUtils::UnTarFile(info));
  EXPECT_EQ(persistent.Read("out/data/a/b.txt"), big);
  EXPECT_FALSE(FileExists(persistent.Path("out/top.txt")));
}

TEST_F(Archives, AVersionIsUnpackedUntilEveryArchiveHasSucceeded) {
  ASSERT_TRUE(ZipUtils::Tar(Packing("a.tar")));
  // The big file alone has 5000 bytes, so 2000 bytes of the tar cannot hold it and this archive
  // fails.
  packaged.Write("cut.tar", packaged.Read("a.tar").substr(0, 2000));
  packaged.Write("zipNames.txt", "cut.tar\r\n\r\na.tar\r\n");
  packaged.Write("WindowsHDmd5.txt", "< 1.2.3 >\nrest");
  // The empty line in the list is not counted, and the failed archive does not keep a.tar from
  // being unpacked.
  EXPECT_EQ(RunTool(), "2/2");
  EXPECT_EQ(persistent.Read("top.txt"), "top");
  packaged.Write("cut.tar", packaged.Read("a.tar"));
  // No flag was written after the failure, so the same version is unpacked again. Now both
  // succeed, the flag file appears, and the next run reports no progress at all.
  EXPECT_EQ(RunTool(), "2/2");
  EXPECT_EQ(persistent.Read("UnZipAllFlag____Over1.2.3"), "1.2.3");
  EXPECT_EQ(RunTool(), "");
  packaged.Write("WindowsHDmd5.txt", "<1.2.4>");
  EXPECT_EQ(RunTool(), "2/2");
  // A version needs an opening bracket with a closing one after it; in the last text a closing one
  // comes too early.
  for (const char* list : {"", "1>", "<1", "><1>"}) EXPECT_EQ(ZipUtils::ParseVersion(list), "") << list;
}

}  // namespace
}  // namespace game
