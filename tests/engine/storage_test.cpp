/*
 * Exercises what the game keeps or starts outside its own process: preferences, passwords, text
 * files, the device id and other programs. The tests share a fixture whose temporary folder is
 * named by the process id and removed after each test. Persistence is checked by building a second
 * object on the same folder, which plays the part of the next start of the program. Damage is
 * staged by writing, renaming or replacing files behind the objects' backs.
 */
#include <gmock/gmock.h>
#include <linux/keyctl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/app_events.h"
#include "engine/credentials.h"
#include "engine/device.h"
#include "engine/preferences.h"

namespace game {
namespace {

class StorageTest : public testing::Test {
 protected:
  ~StorageTest() override { std::filesystem::remove_all(folder); }
  // Keeps just the permission bits. If stat fails, info stays zeroed and the result is 0, which
  // matches no expected mode.
  static unsigned Mode(const Path& file) {
    struct stat info = {};
    stat(file.c_str(), &info);
    return info.st_mode & 0777;
  }
  // This only names the folder and creates nothing. The password test relies on that when it
  // checks that the folder doesn't exist.
  const Path folder = std::filesystem::temp_directory_path() / Join("storage_test_", getpid());
  AppEvents events;
};

TEST_F(StorageTest, PreferencesAreWrittenWhenTheProgramIsPaused) {
  Preferences first(folder, events);
  first.SetInt("a", 1);
  first.SetFloat("f", 0.1f);
  first.SetString("名 \"x\"", "line\nline");
  first.SetFloat("bad", std::nanf(""));  // must not cost the others
  first.SetInt("gone", 1);
  first.Delete("gone");
  // No Save is called here, so the pause signal alone has to bring the values to the file.
  events.paused(true);

  Preferences second(folder, events);
  EXPECT_EQ(second.GetInt("a"), 1);
  EXPECT_EQ(second.GetInt("b", 7), 7);
  EXPECT_EQ(second.GetInt("f", 7), 7) << "a float is no int";
  EXPECT_EQ(second.GetFloat("f"), 0.1f);
  EXPECT_EQ(second.GetString("名 \"x\""), "line\nline");
  EXPECT_FALSE(second.Has("gone"));
}

TEST_F(StorageTest, TwoGamesOnOneFolderKeepEachOthersPreferences) {
  Preferences first(folder, events);
  first.SetInt("gone", 1);
  first.Save();
  {
    Preferences second(folder, events);
    second.SetInt("theirs", 2);
    // second is never told to save, so leaving this block has to write its changes.
    second.Delete("gone");
  }
  first.SetInt("own", 3);
  // first still dates from before the other game's changes. Saving must add "own" to what the file
  // now holds, neither dropping "theirs" nor bringing "gone" back.
  first.Save();
  Preferences third(folder, events);
  EXPECT_EQ(third.GetInt("theirs"), 2);
  EXPECT_EQ(third.GetInt("own"), 3);
  EXPECT_FALSE(third.Has("gone"));
}

TEST_F(StorageTest, BrokenPreferencesAreKeptAside) {
  // The number ends the damaged text and is also the suffix expected for the file set aside, so
  // the rounds give .broken, .broken2 and .broken3, each with its own content.
  for (const std::string number : {"", "2", "3"}) {
    const std::string damaged = Join("{\"a\": 1, ", number);
    WriteFile(folder / "preferences.json", damaged);
    Preferences preferences(folder, events);
    EXPECT_EQ(preferences.GetInt("a"), 0);
    preferences.SetInt("a", 2);
    preferences.Save();
    EXPECT_EQ(ReadFile(folder / ("preferences.json.broken" + number)), damaged);
    EXPECT_EQ(Preferences(folder, events).GetInt("a"), 2);
  }
  EXPECT_EQ(ReadFile(folder / "preferences.json.broken"), "{\"a\": 1, ") << "the first one stays";
}

TEST_F(StorageTest, PreferencesThatCannotBeReadAreNeverOverwritten) {
  const Path file = folder / "preferences.json", away = folder / "away";
  WriteFile(file, "{\"receipt\": \"r1\"}");
  Preferences running(folder, events);
  std::filesystem::rename(file, away);
  std::filesystem::create_directory(file);  // which nobody can read as a file
  running.SetInt("a", 1);
  // This save can't succeed, but it must not forget the change: "a" is written by the next save,
  // next to the receipt it found again.
  running.Save();
  std::filesystem::remove(file);
  std::filesystem::rename(away, file);
  running.Save();
  EXPECT_EQ(Preferences(folder, events).GetString("receipt"), "r1");
  EXPECT_EQ(Preferences(folder, events).GetInt("a"), 1);

  std::filesystem::rename(file, away);
  std::filesystem::create_directory(file);
  Preferences fresh(folder, events);
  // Unlike running, fresh met the unreadable entry at its start, so it moves that aside and can
  // then save normally.
  EXPECT_TRUE(std::filesystem::is_directory(folder / "preferences.json.broken"));
  fresh.SetInt("a", 2);
  fresh.Save();
  EXPECT_EQ(Preferences(folder, events).GetInt("a"), 2);
}

TEST_F(StorageTest, APasswordOutlivesTheProgramInTheKeyringOnly) {
  Credentials running(folder);
  running.Set("login", "old");
  running.Set("login", "tiger灯");
  EXPECT_EQ(running.Get("login"), "tiger灯");
  EXPECT_FALSE(std::filesystem::exists(folder)) << "something was written";
  // Passwords are kept apart by folder, so another folder doesn't see this one.
  EXPECT_EQ(Credentials(folder / "other").Get("login"), "");

  // Without a user keyring the password lives in the running object alone, and a new one finds
  // nothing.
  const bool has_keyring = syscall(SYS_keyctl, KEYCTL_GET_KEYRING_ID, KEY_SPEC_USER_KEYRING, 0) >= 0;
  EXPECT_EQ(Credentials(folder).Get("login"), has_keyring ? "tiger灯" : "");
  Credentials(folder).Set("login", "");
  EXPECT_EQ(Credentials(folder).Get("login"), "");
}

TEST_F(StorageTest, FilesAreReadByTheirMark) {
  const struct {
    // 灯 is U+706F, so UTF-16 stores it as 6F 70 behind the mark FF FE and as 70 6F behind FE FF.
    // Bytes without a mark are read as UTF-8.
    std::string bytes, text;
  } kCases[] = {{"灯", "灯"},
                {"\xEF\xBB\xBF灯", "灯"},
                {std::string("\xFF\xFE\x6F\x70", 4), "灯"},
                {std::string("\xFE\xFF\x70\x6F", 4), "灯"}};
  for (const auto& c : kCases) {
    ASSERT_TRUE(WriteFile(folder / "text", c.bytes));
    EXPECT_EQ(ReadText(folder / "text"), c.text);
  }
  // The folder "new" doesn't exist yet, so appending has to create it along with the file.
  AppendToFile(folder / "new" / "log", "a");
  AppendToFile(folder / "new" / "log", "b");
  EXPECT_EQ(ReadText(folder / "new" / "log"), "ab");
  EXPECT_EQ(FileSize(folder / "new" / "log"), 2);
  EXPECT_EQ(ReadFile(folder), std::nullopt);
  EXPECT_FALSE(WriteFile("/proc/nowhere/file", "x"));
  // The second call finds no file, and that counts as success too.
  EXPECT_TRUE(DeleteFile(folder / "text") && DeleteFile(folder / "text"));
}

TEST_F(StorageTest, TheDeviceKeepsItsId) {
  const std::string id = Device(folder).Id();
  EXPECT_EQ(id.size(), 32u);
  EXPECT_EQ(Mode(folder / "device_id"), 0600u) << "it is all that a guest logs in with";
  EXPECT_EQ(Device(folder).Id(), id);
  EXPECT_NE(Device(folder / "other").Id(), id);
  // Half an id, 32 bytes that are no id, and an empty file: the length alone can't tell them all
  // from a good one. The old id must come back each time.
  for (const std::string& damaged : {id.substr(0, 16), std::string(32, '\0'), std::string()}) {
    WriteFile(folder / "device_id", damaged);
    EXPECT_EQ(Device(folder).Id(), id);
  }
}

TEST_F(StorageTest, GamesThatStartTogetherMakeOneGuest) {
  constexpr int kGames = 8;
  int start[2];
  ASSERT_EQ(pipe(start), 0);
  for (int game = 0; game < kGames; ++game) {
    if (fork() != 0) continue;
    // read reports the end of the pipe only once every writing end is closed, and fork gave this
    // child one of its own.
    close(start[1]);
    char none;
    const bool begun = read(start[0], &none, 1) == 0;  // once the test has closed its end
    const std::string id = Device(folder).Id();
    // _exit skips destructors, so a child doesn't remove the folder that the others are still
    // using.
    _exit(begun && AppendToFile(folder / "ids", id + "\n") ? 0 : 1);
  }
  close(start[0]);
  // Closing the last writing end releases the waiting children at once, so that they compete for
  // the first id.
  close(start[1]);
  for (int game = 0, status = 0; game < kGames; ++game) {
    ASSERT_GT(wait(&status), 0);
    EXPECT_EQ(status, 0);
  }
  std::string expected;
  // The lines must all be equal, so the order in which the children append doesn't matter.
  for (int game = 0; game < kGames; ++game) expected += Device(folder).Id() + "\n";
  EXPECT_EQ(ReadFile(folder / "ids"), expected);
}

TEST_F(StorageTest, AGuestWhoCannotBeRememberedIsNobody) {
  EXPECT_EQ(Device("/proc/nowhere").Id(), "");
  // With both files damaged the id is empty rather than new. Once device_id is deleted, the
  // damaged copy alone no longer prevents a new one.
  for (const char* file : {"device_id", "device_id.copy"}) WriteFile(folder / file, std::string(32, '\0'));
  EXPECT_EQ(Device(folder).Id(), "");
  DeleteFile(folder / "device_id");
  EXPECT_EQ(Device(folder).Id().size(), 32u) << "the player begins anew";
}

TEST_F(StorageTest, OnlyWebPagesOpenAndOnlyWhereTheDesktopCan) {
  const std::string path = std::getenv("PATH");
  const Path program = folder / "xdg-open", opened = folder / "opened";
  // With this folder as the whole PATH, no xdg-open is found at first and later only the script
  // below, so no real browser starts.
  setenv("PATH", folder.c_str(), 1);
  Device device(folder);
  EXPECT_FALSE(device.OpenAddress("https://a.example/?b=c d"));
  WriteFile(program, Join("#!/bin/sh\necho \"$*\" > ", opened.string()));
  std::filesystem::permissions(program, std::filesystem::perms::owner_all);
  EXPECT_FALSE(device.OpenAddress("file:///etc/passwd"));
  EXPECT_TRUE(device.OpenAddress("https://a.example/?b=c d"));
  // The program runs on its own after OpenAddress returns, so its output is awaited for about two
  // seconds at least before giving up.
  for (int wait = 0; wait < 2000 && ReadText(opened).value_or("").empty(); ++wait) usleep(1000);
  EXPECT_EQ(ReadText(opened), "https://a.example/?b=c d\n");
  setenv("PATH", path.c_str(), 1);
}

TEST_F(StorageTest, AnotherProgramGetsItsArgumentAsItIs) {
  Device device(folder);
  // A shell would split this name at the semicolon and the blanks and replace $HOME. A file with
  // exactly this name shows that none came between.
  const Path made = folder / "a; b $HOME";
  std::filesystem::create_directories(folder);
  EXPECT_TRUE(device.StartProgram("/usr/bin/touch", made.string()));
  for (int wait = 0; wait < 2000 && !FileExists(made); ++wait) usleep(1000);
  EXPECT_TRUE(FileExists(made));
  EXPECT_FALSE(device.StartProgram(folder / "missing", ""));
}

}  // namespace
}  // namespace game
