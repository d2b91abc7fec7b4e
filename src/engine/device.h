#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/singular.h"
#include "engine/files.h"

namespace game {

enum class Network { None, Carrier, Local };

// How far the parts of the screen that the case or a camera covers reach in, in physical pixels.
struct Insets {
  int left = 0, right = 0, top = 0, bottom = 0;
};

// What the program runs on. Tests override what they need.
class Device : public Singular<Device> {
 public:
  explicit Device(const Path& folder) : folder_(folder) {}
  virtual ~Device() = default;

  // Made at the first start and kept: guests log in with it, so it is random and only the player may read it.
  // Empty where it can't be read, kept or trusted, since any other one would make the guest somebody else.
  const std::string& Id();
  Path IdFile() const { return folder_ / "device_id"; }
  std::string Model() const;
  std::string System() const;
  int Processors() const;
  int MemoryMegabytes() const;
  int64_t UsedHeap() const;           // bytes
  virtual int64_t FreeSpace() const;  // the same, for the files that the game keeps
  // How many files the system lets the game have open, if it has come to that limit; otherwise 0.
  virtual int64_t ReachedFileLimit() const;
  // Such as "English" or "ChineseSimplified"; "Unknown" for one that the game has no name for.
  std::string Language() const;
  // All of the above, for reports.
  std::vector<std::pair<std::string, std::string>> Properties() const;

  virtual Network Reachability() const;
  // Says that there is one, whatever the system thinks: for a server on this very machine.
  void AssumeNetwork() { network_assumed_ = true; }

  virtual Insets CutOut() const { return cut_out_; }
  // For trying screens without such a device.
  void AssumeCutOut(Insets insets) { cut_out_ = insets; }
  // The screen may go dark while nobody touches it.
  void AllowSleep(bool allow);
  std::string Clipboard() const;
  void SetClipboard(std::string_view text);
  // In the player's browser. Links come from servers and other players, so only web addresses are opened.
  // False on a desktop without a browser too.
  virtual bool OpenAddress(std::string_view url);
  static bool IsWebAddress(std::string_view url);
  // Runs on beside the game, whatever becomes of it. False if there is no such program.
  bool StartProgram(const Path& program, const std::string& argument);

 private:
  Path folder_;
  Insets cut_out_;
  std::string id_;
  bool network_assumed_ = false;
};

}  // namespace game
