// The operations that a run has gathered for its heroes, as a room reads and adds to them.
#pragma once

#include "game-commons/Runtime/Runs/active-run.h"

namespace Talvero::Ottrel::Commons::inline Parameters {

class ParameterController final : public virtual Service, public IParameterProvider {
 public:
  // Shares its collections with the run, so that they last as long.
  explicit ParameterController(std::shared_ptr<ActiveRun> run)
      : operations(run->ActiveOperations.begin(), run->ActiveOperations.end()) {}
  const OperationCollection* OperationsOf(std::string_view casterId) const override;
  void AddOperation(std::string_view casterId, std::shared_ptr<BaseParameterOperation> operation);
  const std::map<std::string, std::shared_ptr<OperationCollection>, std::less<>>& ActiveOperations() const {
    return operations;
  }

 private:
  std::map<std::string, std::shared_ptr<OperationCollection>, std::less<>> operations;
};

}  // namespace Talvero::Ottrel::Commons::inline Parameters
