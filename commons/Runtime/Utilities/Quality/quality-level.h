// How much this machine can show: decided once, when the game starts.
#pragma once

#include <boost/describe/enum.hpp>

#include "commons/talvero.h"
#include "engine/data/assets.h"

namespace Talvero::Commons::inline Utilities::inline Quality {

BOOST_DEFINE_ENUM_CLASS(QualityLevel, Low, High)

struct IQualitySettingProvider {
  virtual QualityLevel Level() const = 0;
};

// What designers recommend for each kind of phone. The game itself goes by the memory.
class QualityPresets : public Settings {
 public:
  std::string iosDefaultQualitySetting, androidDefaultQualitySetting;
  DESCRIBE(QualityPresets, (), iosDefaultQualitySetting, androidDefaultQualitySetting)
};

QualityLevel EvaluateQualitySettings(int memoryMegabytes);

// For developers: draws with the settings of another level. The level of the machine stays what it is.
class QualitySettingsController final : public virtual Service, public IQualitySettingProvider, public IInitializable {
 public:
  QualityLevel Level() const override { return level; }
  std::string_view CurrentSettingsName() const;
  void ToggleQualitySettings();
  void Initialize() override;

 private:
  QualityLevel level = QualityLevel::Low;
};

struct QualityBindings {
  static void Configure(Builder& builder) { builder.Register<QualitySettingsController>(); }
};

}  // namespace Talvero::Commons::inline Utilities::inline Quality
