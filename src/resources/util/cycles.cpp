/*
 * Finds the groups of nodes in a directed graph that reach each other. Run starts a walk at each
 * node not seen yet, Visit follows the edges depth first, and Close cuts a finished group off the
 * end of open_. The result is moved out, so a Search serves for one Run.
 */
#include "resources/util/cycles.h"

#include <algorithm>

namespace game {
namespace {

// Tarjan's search for strongly connected components. It keeps its own stack, since chains may be long.
class Search {
 public:
  explicit Search(const std::vector<std::vector<size_t>>& needs) : needs_(needs), nodes_(needs.size()) {}

  std::vector<std::vector<size_t>> Run() {
    for (size_t i = 0; i < nodes_.size(); ++i) {
      if (nodes_[i].order == 0) Visit(i);
    }
    return std::move(cycles_);
  }

 private:
  struct Node {
    size_t order = 0;   // 0: not seen yet
    size_t lowest = 0;  // the earliest node that it reaches
    size_t next = 0;    // the edge to follow next
    bool open = false;
  };

  void Enter(size_t i) {
    nodes_[i].order = nodes_[i].lowest = ++seen_;
    nodes_[i].open = true;
    open_.push_back(i);
    path_.push_back(i);
  }

  void Visit(size_t start) {
    Enter(start);
    while (!path_.empty()) {
      const size_t at = path_.back();
      Node& node = nodes_[at];
      if (node.next < needs_[at].size()) {
        const size_t to = needs_[at][node.next++];
        if (nodes_[to].order == 0) {
          // A node no longer open belongs to a finished group that can't lead back here, so it
          // must not lower the value.
          Enter(to);
        } else if (nodes_[to].open) {
          node.lowest = std::min(node.lowest, nodes_[to].order);
        }
        continue;
      }
      path_.pop_back();
      if (!path_.empty()) nodes_[path_.back()].lowest = std::min(nodes_[path_.back()].lowest, node.lowest);
      // With needs {{1}, {0}, {0}}, node 1 gets order 2 but lowest 1 and stays open; node 0 has 1
      // for both and closes {0, 1}. Node 2 then closes alone.
      if (node.lowest == node.order) Close(at);
    }
  }

  void Close(size_t first) {
    // base() points one past the match, hence the - 1.
    const auto begin = std::find(open_.rbegin(), open_.rend(), first).base() - 1;
    for (auto i = begin; i != open_.end(); ++i) nodes_[*i].open = false;
    // A single node is left out, even if it points to itself.
    if (open_.end() - begin > 1) cycles_.emplace_back(begin, open_.end());
    open_.erase(begin, open_.end());
  }

  const std::vector<std::vector<size_t>>& needs_;
  std::vector<Node> nodes_;
  std::vector<size_t> open_;
  std::vector<size_t> path_;
  size_t seen_ = 0;
  std::vector<std::vector<size_t>> cycles_;
};

}  // namespace

std::vector<std::vector<size_t>> FindCycles(const std::vector<std::vector<size_t>>& needs) {
  return Search(needs).Run();
}

}  // namespace game
