// This platform has no cloud services, and nothing that they would need.
#pragma once

#include "commons/Runtime/Bootstrap/cloud-services.h"

namespace Talvero::Platform {

class NoCloudServices final : public virtual Service, public ICloudServices {
 public:
  Task<bool> CheckDependenciesAsync() override { co_return true; }
};

}  // namespace Talvero::Platform
