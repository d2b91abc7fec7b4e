#pragma once

#include <initializer_list>
#include <vector>

#include "engine/base/singular.h"
#include "protocol/record.h"
#include "shell/data_hub.h"

namespace game {

class Node;

// Who has to be drawn again and what has to be asked for again, collected so that ten changes in a frame cost
// one drawing and one request.
class Redraws : public Singular<Redraws> {
 public:
  void Mark(const Callback<>& redraw);
  // Everything that is watched or asked for at or below this node.
  void Refresh(const Node& screen);
  void Run();  // once a frame, after the updates

 private:
  friend class Subscriptions;
  struct Question {
    Callback<> ask;
    double asked = 0;  // real seconds
    bool due = false;
  };
  void Add(const Callback<>& redraw);
  void Ask(const Callback<>& ask);  // at once
  void Forget(const Callback<>& call);
  void RunQuestions();

  std::vector<Callback<>> watching_;  // all there are
  std::vector<Callback<>> marked_;
  std::vector<Callback<>> running_;
  std::vector<Question> questions_;
};

// Whether a subscription is served while a full screen covers its panel. One that rests gets what it has
// missed when the panel is back in sight.
enum class WhileCovered { Runs, Rests };

// What one screen or cell listens to; any component may have one as a member. All of it ends together.
class Subscriptions {
 public:
  Subscriptions() = default;
  Subscriptions(const Subscriptions&) = delete;
  ~Subscriptions() { End(); }

  // Marks `redraw` now, with each refresh of its screen, and whenever data of one of these types changes.
  // Data that never came is asked for. Watching the same again only marks again.
  void Watch(std::initializer_list<DataType> types, const Callback<>& redraw,
             WhileCovered covered = WhileCovered::Runs);
  void Watch(DataType type, const Callback<>& redraw, WhileCovered covered = WhileCovered::Runs) {
    Watch({type}, redraw, covered);
  }
  // Calls `ask` now and with each refresh of its screen, but then no sooner than 5 s after the last time.
  void AskWith(const Callback<>& ask);

  // Calls the method with the payload of each later publication, an item for each parameter; a missing item
  // is null or 0. Where several answers are published as one type, each method hears those of its class. Asks
  // the server for nothing. Listening with the same method again changes nothing.
  //   void OnJoined(const Shared<GC_Join_Club_Msg>& answer);
  template <class T, class... Parameters>
  void Listen(DataType type, T* owner, void (T::*method)(Parameters...),
              WhileCovered covered = WhileCovered::Runs) {
    Add(MakeShared<Listener<Parameters...>>(Callback<Parameters...>(owner, method)), type, covered, false);
  }

  void SetCovered(bool covered);
  void End();

 private:
  struct Entry : Record {
    virtual bool Same(const Entry& other) const = 0;
    virtual void Deliver(const Args& payload) = 0;
    virtual bool TakesPayload() const { return false; }

    DataType type = {};
    WhileCovered covered = WhileCovered::Runs;
    bool resting = false;
    std::vector<Args> missed;                        // only the last one, unless it takes the payload
    DynamicDataCenter::DataReceiveDelegate receive;  // empty once it has ended
  };
  struct Watcher;

  template <class... Parameters>
  struct Listener : Entry {
    explicit Listener(Callback<Parameters...> call) : call(std::move(call)) {}
    bool Same(const Entry& other) const override {
      const auto* listener = dynamic_cast<const Listener*>(&other);
      return listener && listener->call == call;
    }
    void Deliver(const Args& payload) override {
      [&]<size_t... index>(std::index_sequence<index...>) {
        if ((IsForAnother<std::decay_t<Parameters>>(payload, index) || ...)) return;
        call(ItemOf<std::decay_t<Parameters>>(payload, index)...);
      }
      (std::index_sequence_for<Parameters...>());
    }
    bool TakesPayload() const override { return sizeof...(Parameters) > 0; }
    Callback<Parameters...> call;
  };

  // An answer of another class than the method's.
  template <class T>
  static bool IsForAnother(const Args& payload, size_t index) {
    if constexpr (requires(T item) { item->Type().id; }) {
      return index < payload.size() && payload[index].Is<Shared<MessageRecord>>() && !payload[index].Is<T>();
    } else {
      return false;
    }
  }
  template <class T>
  static T ItemOf(const Args& payload, size_t index) {
    if (index >= payload.size() || payload[index].IsNone()) return T();
    if constexpr (std::is_same_v<T, Value>) {
      return payload[index];
    } else {
      return payload[index].As<T>();
    }
  }
  void Add(const Shared<Entry>& entry, DataType type, WhileCovered covered, bool ask);

  std::vector<Shared<Entry>> entries_;
  std::vector<Callback<>> kept_;  // redraws and questions, until the end
  bool covered_ = false;
};

}  // namespace game
