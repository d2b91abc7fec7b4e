/*
 * Plays a seeded session of NetService against a small server over a bad network, and checks that
 * a request is applied at most once and that the player hears of its end exactly once. Play stands
 * in for HTTP: packets that the service starts become timed events, which reach Server::Answer and
 * bring a reply back as another event. Each frame moves the simulated clock, runs the events that
 * are due and then updates the service. Chance draws from one generator, so adding or moving a
 * draw changes the whole run of a seed.
 */
#include <gmock/gmock.h>

#include <map>
#include <random>
#include <set>

#include "net/compression.h"
#include "net/fakes.h"
#include "support/scale.h"

namespace game {
namespace {

constexpr int16_t kSimulatedRequest = 12106;
constexpr int16_t kSimulatedTransaction = 12107;
constexpr int16_t kSimulatedAnswer = 12108;
constexpr int16_t kConfirmed = 13001;
constexpr int16_t kPoll = 13420;

constexpr int kHalfRound = 5000;  // of the serials: a request that comes this much later is another one
// Such a request is answered with a later poll.
bool IsTransaction(int32_t token) { return token % 7 == 3; }

struct Chance {
  std::mt19937 random;

  // The end must be above 0. Percent(0) is never true but still draws a number, so it moves the
  // generator on.
  int Below(int end) { return static_cast<int>(random() % end); }
  bool Percent(int share) { return Below(100) < share; }
  double Seconds(double most) { return most * Below(1000) / 1000; }
};

// Keeps a server's side: a login's request is applied once, and answered the same way whenever it comes
// again.
class Server {
 public:
  // None when the login is unknown.
  std::optional<Bytes> Answer(ByteView packet, Chance& chance) {
    WireReader reader(packet);
    const auto serial = reader.Read<int16_t>();
    const auto found = logins_.find(reader.Read<int32_t>());
    if (found == logins_.end()) return {};
    Login& login = found->second;
    const auto length = reader.Read<int32_t>();
    const auto id = reader.Read<int16_t>();
    // The length counts its own four bytes and the two of the id: a body of 6 bytes comes with
    // length 12.
    const ByteView body = reader.ReadBytes(length - 6);
    reader.ReadBytes(4);
    std::vector<int16_t> open(reader.Read<int32_t>());
    for (int16_t& one : open) one = reader.Read<int16_t>();

    // Only a serial that is new is applied. A repeated one gets the stored token, or the stored
    // -1, so a client that lost the reply can ask again without a second effect.
    if (!login.Knows(serial)) {
      // Serial 0 counts as a wrap only when it is new again after more than 5000 requests of the
      // login; its first use does not count.
      wraps += serial == 0 && login.requests > kHalfRound;
      login.answers[serial] = {Apply(login, id, body), login.requests++};
    }
    Bytes reply;
    WireWriter writer(reply);
    WriteBlock(writer, serial, login.answers[serial].first, open);
    const int16_t other = open.empty() ? serial : open[chance.Below(static_cast<int>(open.size()))];
    if (other != serial && chance.Percent(30) && login.Knows(other)) {
      WriteBlock(writer, other, login.answers[other].first, {});
    }
    return reply;
  }

  void Accept(int32_t login) { logins_[login]; }
  void Forget() { logins_.clear(); }

  // Forget leaves this alone, so a request applied under two logins shows up as 2.
  std::map<int32_t, int> applied;  // by token
  int wraps = 0;                   // of the serials

 private:
  struct Login {
    int requests = 0;
    std::map<int16_t, std::pair<int32_t, int>> answers;  // by serial: token, number of the request
    std::deque<int32_t> transactions;                    // tokens that wait for a poll

    // After a whole round of serials the same one is another request.
    bool Knows(int16_t serial) const {
      const auto known = answers.find(serial);
      // Request number 7 is still known when 5007 have come, as 5007 - 7 is 5000; from 5008 on its
      // serial is free for a new request.
      return known != answers.end() && requests - known->second.second <= kHalfRound;
    }
  };

  // Returns the token that is answered now, or -1.
  int32_t Apply(Login& login, int16_t id, ByteView body) {
    if (id == kSimulatedRequest || id == kSimulatedTransaction) {
      const auto token = WireReader(body).Read<int32_t>();
      ++applied[token];
      // A transaction is applied at once but only queued for its answer, so this call ends in the
      // -1 below; each new poll takes the oldest one.
      if (!IsTransaction(token)) return token;
      login.transactions.push_back(token);
    }
    if (id != kPoll || login.transactions.empty()) return -1;
    const int32_t token = login.transactions.front();
    login.transactions.pop_front();
    return token;
  }

  static void WriteBlock(WireWriter& writer, int16_t serial, int32_t token,
                         const std::vector<int16_t>& confirmed) {
    writer.Write<int16_t>(serial);
    writer.Write<uint8_t>((token >= 0) + !confirmed.empty());
    if (token >= 0) {
      writer.Write<int32_t>(10);
      writer.Write<int16_t>(kSimulatedAnswer);
      writer.Write<int32_t>(token);
    }
    if (!confirmed.empty()) {
      // Length, id and count take ten bytes and each serial two: three serials make 16.
      writer.Write<int32_t>(static_cast<int32_t>(10 + 2 * confirmed.size()));
      writer.Write<int16_t>(kConfirmed);
      writer.Write<int32_t>(static_cast<int32_t>(confirmed.size()));
      for (const int16_t one : confirmed) writer.Write<int16_t>(one);
    }
  }

  std::map<int32_t, Login> logins_;
};

// A base class, because bases are built before members: the world has to exist when Http(world) is
// called.
struct OwnWorld {
  World world;
};

// One player on a bad network: packets are lost, late, repeated and cut, the server restarts and forgets, the
// player retries, gives up and logs in again. All from one seed.
class Play : OwnWorld, public Http {
 public:
  Play(uint32_t seed, int requests, bool one_login = false)
      : Http(world), chance_{std::mt19937(seed)}, requests_(requests), one_login_(one_login) {
    loss_ = chance_.Below(40);
    cuts_ = chance_.Below(20);
    repeats_ = chance_.Below(20);
    delay_ = chance_.Percent(20) ? 20 : 3;
    net_.NET_MESSAGE_COMPRESS = chance_.Percent(50);
    net_.NET_MESSAGE_ENCODE = chance_.Percent(50);
    if (chance_.Percent(50)) {
      key_ = {static_cast<uint8_t>(chance_.Below(128)), 262139, 131071, 174760, Bytes(64, 0x35)};
      transform_.Init(*key_);
    }
    receivers_.Register(kSimulatedAnswer, [this](WireReader& payload) {
      const auto token = payload.Read<int32_t>();
      ++answered_[token];
      if (IsTransaction(token)) net_.ReceiveAsyncTransactionId(transactions_[token], kSuccess);
    });
    receivers_.Register(kConfirmed, [this](WireReader& payload) {
      std::vector<int16_t> serials(payload.ReadCount(sizeof(int16_t)));
      for (int16_t& serial : serials) serial = payload.Read<int16_t>();
      net_.RemoveRequestBeanFromList(serials);
    });
  }

  // Plays, lets the network heal, and answers with everything that happened.
  std::string Run() {
    Login();
    while (sent_ < requests_) {
      Frame();
      if (chance_.Percent(40) && sent_ - static_cast<int>(ends_.size()) < 40) Send();
      if (!one_login_ && chance_.Percent(1) && chance_.Percent(30)) Login();
      if (chance_.Percent(1) && chance_.Percent(30)) Restart();
    }
    loss_ = cuts_ = repeats_ = 0;
    delay_ = 1;
    // The limit ends a play in which some request never ends; Check then reports it. For 40
    // requests it is 2400 frames.
    for (int frames = 0; frames < 2000 + 10 * requests_ && ends_.size() < static_cast<size_t>(sent_);
         ++frames)
      Frame();
    return trace_;
  }

  void Check() {
    for (int32_t token = 0; token < sent_; ++token) {
      const int applied = server_.applied[token];
      ASSERT_LE(applied, 1) << "applied twice: " << token;
      ASSERT_EQ(ends_.count(token), 1u) << "the player never hears of " << token;
      ASSERT_LE(answered_[token], 1) << "answered twice: " << token;
      if (ends_[token] == RequestEnd::Done) {
        ASSERT_EQ(applied, 1) << token;
        ASSERT_EQ(answered_[token], 1) << token;
      }
    }
    ended[0] += std::ranges::count(ends_, RequestEnd::Done, &std::pair<const int32_t, RequestEnd>::second);
    ended[1] += sent_;
  }

  int Wraps() const { return server_.wraps; }

  static inline size_t ended[2];  // answered, all

 private:
  void Login() {
    net_.ClearAllData();
    server_.Accept(net_.uniqueId = ++logins_);
    net_.SetUrl("http://server/hr?uid=1");
    if (key_) net_.InitKey(*key_);
    retries_ = 0;
  }

  // What is on its way is lost; a server that has forgotten its logins refuses them.
  void Restart() {
    events_.clear();
    if (!one_login_ && chance_.Percent(30)) server_.Forget();
  }

  void Send() {
    const int32_t token = sent_++;
    Bytes body;
    WireWriter writer(body);
    writer.Write<int32_t>(token);
    writer.Write<int16_t>(0);
    const int16_t id = IsTransaction(token) ? kSimulatedTransaction : kSimulatedRequest;
    // Kept before the package is sent, as the receiver looks it up when the answer comes.
    if (IsTransaction(token)) transactions_[token] = net_.GenAsnycTransactionId(id);
    // A new login drops what is under way. Only a transaction may stay unanswered, after some twenty polls.
    const auto has_reason = [this, token, login = logins_, polls = polls_](const RequestEnd& end) {
      if (end == RequestEnd::Dropped) return logins_ > login;
      if (end != RequestEnd::Unanswered) return end == RequestEnd::Done;
      return IsTransaction(token) && polls_ - polls >= 19;
    };
    net_.SendPackage(id, body, chance_.Percent(50), [this, token, has_reason](RequestEnd end) {
      ASSERT_TRUE(has_reason(end)) << "given up without a reason: " << token;
      ASSERT_TRUE(ends_.emplace(token, end).second) << "told twice: " << token;
      trace_ += Join(token, " ", static_cast<int>(end), " ", now_, "\n");
    });
  }

  void Frame() {
    now_ += 0.02 + chance_.Seconds(0.5);
    while (!events_.empty() && events_.begin()->first <= now_) {
      // Taken out before it runs, because an event may add others; one that is added with no delay
      // still runs in this loop.
      const auto event = std::move(events_.extract(events_.begin()).mapped());
      event();
    }
    world.Frame(0);
    net_.Update();
    if (!ui_.reconnect || !chance_.Percent(20)) return;
    // The first three prompts resend, the fourth logs in again. Only a login sets the count back,
    // success does not.
    if (++retries_ > 3 && !one_login_) {
      Login();
    } else {
      net_.ResendExceptionPackage();
    }
    ui_.reconnect = false;
  }

  void Later(std::function<void()> event) {
    events_.emplace(now_ + chance_.Seconds(delay_), std::move(event));
  }

  void Start(HttpRequest request, const Shared<HttpTransfer>& transfer) override {
    // Counted before the packet may be lost, since has_reason goes by the polls that were sent.
    Count(Unpacked(request.body));
    if (chance_.Percent(loss_)) return;
    // The copy has no transfer: the server handles it but nobody gets its reply. It must copy the
    // body before the next line moves it away.
    if (chance_.Percent(repeats_)) Later([this, body = request.body] { Arrive(body, {}); });
    Later([this, body = std::move(request.body), transfer] { Arrive(body, transfer); });
  }

  Bytes Unpacked(const std::string& body) const {
    Bytes packet(body.begin(), body.end());
    if (net_.NET_MESSAGE_ENCODE) packet = transform_.Decode(packet);
    return net_.NET_MESSAGE_COMPRESS ? Uncompress(packet) : packet;
  }

  void Count(const Bytes& packet) {
    WireReader reader(packet);
    reader.ReadBytes(10);
    polls_ += reader.Read<int16_t>() == kPoll;
  }

  void Arrive(const std::string& body, const Shared<HttpTransfer>& transfer) {
    // The server acts before the reply can be lost, so a request may be applied without the client
    // learning of it.
    const std::optional<Bytes> answer = server_.Answer(Unpacked(body), chance_);
    if (!transfer || chance_.Percent(loss_)) return;
    HttpReply reply{.status = 200};
    if (answer) {
      Bytes bytes = net_.NET_MESSAGE_COMPRESS ? Compress(*answer) : *answer;
      if (net_.NET_MESSAGE_ENCODE) bytes = transform_.Encode(bytes, static_cast<int16_t>(chance_.Below(99)));
      reply.body.assign(bytes.begin(), bytes.end());
    } else {
      reply = {.error = HttpError::Status, .status = 403};
    }
    if (answer && chance_.Percent(cuts_)) {
      // The new size is always below the old one, and status 200 stays, so the client has to find
      // the cut in the plain packet itself.
      reply.body.resize(chance_.Below(static_cast<int>(reply.body.size())));
      // Nothing in a scrambled packet tells that its end is missing: there the HTTP client does, by its
      // length.
      if (net_.NET_MESSAGE_ENCODE) reply = {.error = HttpError::Transport};
    }
    Later([this, transfer, reply = std::move(reply)] { Finish(transfer, reply); });
  }

  Chance chance_;
  int requests_;
  bool one_login_;
  std::optional<TransformParams> key_;
  int loss_, cuts_, repeats_;  // percent
  double delay_;               // seconds at most, each way
  double now_ = 0;
  std::multimap<double, std::function<void()>> events_;
  Server server_;
  PacketTransform transform_;
  FakeUi ui_;
  ReceiverTable receivers_;
  // Declared after now_ and receivers_, which it is built with. The clock is the simulated one, so
  // long waits take no real time.
  NetService net_{{{}, [this] { return now_; }, [] { return true; }}, receivers_};

  int32_t logins_ = 0, sent_ = 0;
  int retries_ = 0, polls_ = 0;
  std::map<int32_t, int32_t> transactions_;
  std::map<int32_t, int> answered_;
  std::map<int32_t, RequestEnd> ends_;
  std::string trace_;
};

TEST(SessionSimulation, EveryRequestIsAppliedOnceOrThePlayerIsTold) {
  for (int seed = 0; seed < Runs(10000); ++seed) {
    Play play(seed, 40);
    play.Run();
    play.Check();
    // An ASSERT in Check leaves only Check, so the loop has to be stopped here, with the seed that
    // repeats the failure.
    ASSERT_FALSE(HasFailure()) << "seed " << seed;
  }
  // This wants more than two thirds answered, so that the checks are not passed by plays in which
  // nearly all was dropped.
  EXPECT_GT(Play::ended[0] * 3, Play::ended[1] * 2) << "hardly anything was answered";
}

TEST(SessionSimulation, SerialsMayRunOutSeveralTimes) {
  // One login for the whole play, because a new one starts with its own count of requests on the
  // server.
  Play play(1, 25000, true);
  play.Run();
  play.Check();
  EXPECT_GE(play.Wraps(), 2);
}

TEST(SessionSimulation, TheSameSeedIsTheSameRun) {
  for (int seed = 0; seed < 20; ++seed) {
    const std::string first = Play(seed, 40).Run();
    EXPECT_EQ(Play(seed, 40).Run(), first);
  }
}

}  // namespace
}  // namespace game
