#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

// The order of the open panels of one manager and the rule of covering: a full-screen panel hides everything
// below it down to and including the next full-screen one. Pure data; each operation changes the stack first
// and returns which panels have to be hidden, closed or shown, in this order, so that their steps may open
// and close panels themselves.
class PanelStack {
 public:
  struct Entry {
    std::string id;
    bool fullscreen = false;
    int layer = 1;
    bool script = false;
    bool shown = true;
  };
  using Ids = std::vector<std::string>;

  // To the top, from wherever it stood. Returns what it covers.
  Ids Push(Entry entry);
  // Takes the panel out. Returns what closes before it: the panels directly above a full-screen one.
  Ids Remove(std::string_view id);
  // Returns what is in sight again.
  Ids Uncover();

  Ids TakeAll();
  // Takes the first full-screen panel that stands on another panel, and all above it, from the top down.
  Ids TakeAllButFirstScreen();
  // Takes everything above the topmost full-screen panel of `kept`, except for the kept ones.
  Ids TakeAllBut(const Ids& kept);

  const std::vector<Entry>& Entries() const { return entries_; }  // bottom first
  const Entry* Find(std::string_view id) const;
  // The dialogs that stand on this panel, the uppermost first; none where another full screen hides it.
  Ids DialogsOn(std::string_view id) const;
  // What the player looks at: a script panel that is uppermost; otherwise the last panel of the highest layer
  // among those in sight.
  const Entry* Top(std::string_view except = {}) const;

 private:
  std::vector<Entry> entries_;
};

}  // namespace game
