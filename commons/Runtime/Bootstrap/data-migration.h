// Brings what an older version of the game has stored into today's form, before anything else is played.
#pragma once

#include <string>

#include "commons/talvero.h"

namespace Talvero::Commons::inline Bootstrap {

struct IDataMigrationStep {
  virtual std::string Description() const = 0;
  virtual bool IsNecessary() const = 0;
  virtual void MigrateData() = 0;  // it must not harm to run it again after it has failed
};

}  // namespace Talvero::Commons::inline Bootstrap
