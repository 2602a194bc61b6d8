/*
 * Keeps the operations of each hero in one collection, found by the hero's id. A hero without one
 * yields nullptr, for which IParameterProvider::Get falls back to the base value.
 */
#include "game-commons/Runtime/Parameters/parameter-controller.h"

namespace Talvero::Ottrel::Commons::inline Parameters {

const OperationCollection* ParameterController::OperationsOf(std::string_view casterId) const {
  const auto found = operations.find(casterId);
  return found == operations.end() ? nullptr : found->second.get();
}

void ParameterController::AddOperation(std::string_view casterId, std::shared_ptr<BaseParameterOperation> operation) {
  auto& collection = operations[std::string(casterId)];
  // The lookup above leaves a null pointer under a new id.
  if (!collection) collection = std::make_shared<OperationCollection>();
  collection->AddOperation(std::move(operation));
}

}  // namespace Talvero::Ottrel::Commons::inline Parameters
