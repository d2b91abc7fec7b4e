/*
 * These tests pin down which package a ScriptHost runs, how C++ calls find a script function or a
 * built-in one, and how a ScriptDomain ends runaway scripts. The host tests sign small packages on
 * the spot, each with a Who.Name that returns its own label. After a start, Who() therefore tells
 * which package won, and the log tells why another one lost.
 */
#include <gmock/gmock.h>

#include "scripting/script_host.h"
#include "support/log.h"

namespace game::scripting {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Kind = ScriptPackage::Kind;

class ScriptHostTest : public testing::Test {
 protected:
  // The source is a single line with more at its end, so an error in more is reported at
  // who.lua:1.
  std::string Package(const std::string& who, int version, Kind kind = Kind::Scripts,
                      const std::string& more = "") {
    const std::string source = "Class('Who') function Who.Name() return '" + who + "' end " + more;
    return ScriptPackage{kind, version, {{"who.lua", source}}}.Sign(key);
  }
  // The shipped package has version 2, the mark against which the downloaded versions 1, 2 and 3
  // are judged.
  ScriptHost::Packages With(std::string scripts, std::string patch = "") {
    return {Package("shipped", 2), PublicKeyOf(key), std::move(scripts), std::move(patch)};
  }
  static std::string Who() { return ILRContext::CallStaticFunc<std::string>("Who", "Name"); }

  std::string key = NewPrivateKey();
  LoggedLines log;
  ReceiverTable receivers;
  // Declared after receivers because it is built from them; it is also destroyed before them.
  ScriptHost host{receivers};
};

TEST_F(ScriptHostTest, OnlySoundNewerPackagesReplaceTheShippedOne) {
  std::string tampered = Package("newer", 3);
  // "newer" turns into "fewer", which is still a valid script of the same length, so just the
  // signature can give the change away.
  tampered[tampered.find("newer")] = 'f';
  // An empty logged stands for no log line, otherwise exactly one line must contain it. The last
  // case registers receiver 77 while loading and fails later in MoudleStart, so there is something
  // to undo.
  const struct {
    std::string scripts, runs, logged;
  } cases[] = {
      {Package("newer", 3), "newer", ""},
      {Package("shipped", 2), "shipped", ""},
      {"", "shipped", "signature"},
      {tampered, "shipped", "signature"},
      {ScriptPackage{Kind::Scripts, 3, {}}.Sign(NewPrivateKey()), "shipped", "signature"},
      {Package("older", 1), "shipped", "older"},
      {Package("patch", 3, Kind::Patch), "shipped", "kind"},
      {Package("broken", 3, Kind::Scripts, "end"), "shipped", "who.lua:1"},
      {Package("failing", 3, Kind::Scripts,
               "New(GCMessage):Register(77, print) MoudleApplication = {MoudleStart = function(_) "
               "error('no') end}"),
       "shipped", "no"},
  };
  for (const auto& [scripts, runs, logged] : cases) {
    EXPECT_TRUE(host.Start(With(scripts)));
    EXPECT_EQ(Who(), runs) << logged;
    // The two matchers have different types, so one is wrapped explicitly to give the conditional
    // a common type.
    EXPECT_THAT(log.Take(), logged.empty() ? testing::Matcher<std::vector<std::string>>(testing::IsEmpty())
                                           : ElementsAre(HasSubstr(logged)));
  }
  EXPECT_FALSE(receivers.Find(77)) << "a failed package leaves nothing behind";
}

TEST_F(ScriptHostTest, WithoutAKeyNothingDownloadedRunsAndWithoutAPackageTheStartFails) {
  ScriptHost::Packages packages = With(Package("newer", 3), Package("patched", 3, Kind::Patch));
  packages.publicKey = "";
  EXPECT_TRUE(host.Start(packages));
  EXPECT_EQ(Who(), "shipped");
  ScriptHost other(receivers);
  EXPECT_FALSE(other.Start({}));
  // The failed start leaves no scripts of the earlier host answering, so the call yields the
  // default, an empty string.
  EXPECT_EQ(Who(), "");
}

TEST_F(ScriptHostTest, APatchRunsAfterTheScriptsThatItIsMeantFor) {
  host.Start(With(Package("newer", 3), Package("patched", 3, Kind::Patch)));
  EXPECT_EQ(Who(), "patched");
  // The patch has version 3 and the scripts now have 4, so it is left out.
  host.Start(With(Package("newer", 4), Package("patched", 3, Kind::Patch)));
  EXPECT_EQ(Who(), "newer");
  // Drops the lines of the first two starts, so that the check below sees those of the tampered
  // patch alone.
  log.Take();
  std::string tampered = Package("patched", 3, Kind::Patch);
  tampered[tampered.find("patched")] = 'h';
  EXPECT_TRUE(host.Start(With(Package("newer", 3), tampered)));
  EXPECT_EQ(Who(), "newer");
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("signature")));
}

const ScriptEntry kTwice("Sums", "Twice",
                         [](const Args& args) -> Value { return args[0].As<int32_t>() * 2; });

TEST_F(ScriptHostTest, EntriesFallBackToTheBuiltInOnesAndToDefaults) {
  host.Start(With(Package("newer", 3, Kind::Scripts, R"(
    Sums = {Key = function(a) return a + 1 end, Text = function() return "x" end})")));
  EXPECT_EQ(ILRContext::CallStaticFunc<int32_t>("Sums", "Twice", {4}), 8);
  // 2^60 + 1 does not fit a double exactly, so this fails if integers cross the border as floating
  // point.
  EXPECT_EQ(ILRContext::CallStaticFunc<int64_t>("Sums", "Key", {int64_t{1} << 60}), (int64_t{1} << 60) + 1);
  EXPECT_EQ(ILRContext::CallStaticFunc<int64_t>("Sums", "Key", {1}), 2);
  // Key takes one parameter; a call with two does not reach it and yields the default 0 instead of
  // 2.
  EXPECT_EQ(ILRContext::CallStaticFunc<int64_t>("Sums", "Key", {1, 2}), 0);
  EXPECT_FALSE(ILRContext::CallStaticFunc<bool>("Nobody", "Key"));
  EXPECT_THROW(ILRContext::CallStaticFunc<bool>("Sums", "Text"), GameError);
  // The script's Twice now hides the built-in one, which stays reachable through CallBuiltIn: 4 *
  // 2 + 1 = 9. Calling Sums.Twice there would recurse.
  host.Domain().Run("more", "function Sums.Twice(n) return Host.CallBuiltIn('Sums', 'Twice', {n}) + 1 end");
  EXPECT_EQ(ILRContext::CallStaticFunc<int32_t>("Sums", "Twice", {4}), 9);
}

TEST(ScriptDomainTest, AMisbehavingScriptCostsOneError) {
  // Several loops hide in pcall, an xpcall handler, coroutines or __close, where an ordinary error
  // would be caught and the loop go on. f(50) starts two coroutines per level, about 2^51 in all.
  // The nested table takes little memory but has 10^12 paths to its leaves, so copying it out must
  // be cut short.
  const std::pair<const char*, const char*> cases[] = {
      {"while true do end", "too long"},
      {"while true do pcall(function() while true do end end) end", "too long"},
      {"while true do xpcall(error, function() while true do end end) end", "too long"},
      {"while true do coroutine.resume(coroutine.create(function() while true do end end)) end", "too long"},
      {"local function f(n) for _ = 1, n > 0 and 2 or 0 do coroutine.wrap(f)(n - 1) end end f(50)",
       "too long"},
      {"coroutine.wrap(function() local _ <close> = setmetatable({}, {__close = function() while true do end "
       "end})"
       " while true do end end)()",
       "too long"},
      {"while true do local _ = ('x'):rep(1e5) end", "too long"},
      {"local t = {} for _ = 1, 12 do t = {t, t, t, t, t, t, t, t, t, t} end Host.IsAlive(t)", "too large"},
      {"local s, t = ('x'):rep(1e6), {} for i = 1, 1e5 do t[i] = s end Host.IsAlive(table.unpack(t))",
       "too large"},
      {"local t = {} for i = 1, 1e6 do t[i] = ('x'):rep(1e5) .. i end", "memory"},
      {"local function f() return 1 + f() end f()", ""},
      {"setmetatable({}, {__gc = print})", "__gc"},
      {"local t = {} t[1] = t Host.Log(t)", "nested"},
      {"Host.MessageId('CG_Nothing')", "no message"},
      {"io.open('x')", "'io'"},
      {"os.exit()", "'os'"},
      {"require('x')", "'require'"},
      {"load('return 1')", "'load'"},
      {"\x1bLua", "binary"},
  };
  ScriptDomain domain;
  for (const auto& [source, error] : cases) {
    EXPECT_THAT([&] { domain.Run("bad", source); }, testing::ThrowsMessage<GameError>(HasSubstr(error)))
        << source;
    // The same domain serves all cases, so the time and memory used up by a bad script must not
    // count against the next run.
    EXPECT_NO_THROW(domain.Run("good", "local t = {} for i = 1, 1e5 do t[i] = i end")) << source;
  }
}

}  // namespace
}  // namespace game::scripting
