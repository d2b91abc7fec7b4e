#pragma once

#include <memory>

#include "core/script_package.h"
#include "engine/task.h"
#include "net/receiver_table.h"
#include "scripting/domain.h"
#include "shell/script_entries.h"

namespace game::scripting {

// Runs the newest script package that can be trusted, and answers the game's script entries from it.
class ScriptHost : public Object, public Singular<ScriptHost> {
 public:
  explicit ScriptHost(ReceiverTable& receivers);
  ~ScriptHost() override;

  // What the program and the content offer. An empty text is a missing file.
  struct Packages {
    std::string shipped, publicKey;  // installed with the program
    std::string scripts, patch;      // from the content, possibly downloaded
  };
  // Content that is broken, unsigned, older or failing is logged and gives way to the shipped package.
  // Returns false if that fails too.
  bool Start(const Packages& packages);

  enum class Loaded { Running, Failed, NeedsRestart };  // the last: other scripts came while some run
  // Starts from the installed files and the content's assets. Scripts read no table while they start.
  KXTask<Loaded> Load();

  bool IsEnvReady() const { return domain_ != nullptr; }
  int32_t Version() const { return version_; }
  ScriptDomain& Domain() { return *Ptr<ScriptDomain>(domain_.get()); }
  ReceiverTable& Receivers() { return receivers_; }

 private:
  class Entries;
  bool Run(const ScriptPackage& package);
  void Patch(const Packages& packages);

  ReceiverTable& receivers_;
  std::unique_ptr<ScriptDomain> domain_;
  std::unique_ptr<Entries> entries_;
  std::pair<std::string, std::string> offered_;  // the content's scripts and patch at the start
  int32_t version_ = 0;
};

}  // namespace game::scripting
