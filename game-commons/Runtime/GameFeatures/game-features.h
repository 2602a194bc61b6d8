// What the menu offers from which world on.
#pragma once

#include "game-commons/Runtime/Progress/game-progress.h"

namespace Talvero::Ottrel::Commons::inline GameFeatures {

BOOST_DEFINE_ENUM_CLASS(GameFeatureState, Hidden, Locked, Unlocked)

struct GameFeatureUnlock {
  GameFeatureName Id;
  int UnlocksAtWorld = 1, VisibleFromWorld = 1;  // from 1
  DESCRIBE(GameFeatureUnlock, (), Id, UnlocksAtWorld, VisibleFromWorld)
};
struct IGameFeatureSettings {
  virtual const std::vector<GameFeatureUnlock>& FeatureUnlocks() const = 0;
};

// Something that the menu offers: an event, a harvest.
class IGameFeature : public Object {
 public:
  virtual const std::string& FeatureId() const = 0;
  DESCRIBE(IGameFeature, ())
};

// Its way in, on the menu.
struct IGameFeatureButton {
  virtual const std::string& FeatureId() const = 0;
  virtual void SetState(GameFeatureState state, int unlocksAtWorld) = 0;
};

// Hears of its features each time GetState finds them unlocked.
struct IGameFeatureHandler {
  virtual bool CanHandleFeature(std::string_view featureId) const = 0;
  virtual void OnFeatureActivated(std::string_view featureId) = 0;
};

// Knows the one feature of its kind that is active.
template <class TFeature>
struct IGameFeatureHandlerOf {
  virtual const TFeature* ActiveFeature() const = 0;  // nullptr: none
};

class GameFeatureController final : public virtual Service {
 public:
  struct State {
    GameFeatureState state;
    int unlocksAtWorld;
  };
  State GetState(std::string_view featureId) const;  // without an entry in the settings it is unlocked

 private:
  NeedsAll<IGameFeatureHandler> handlers;
  Needs<IGameProgressController> progress;
  Needs<IGameFeatureSettings> settings;
};

struct RootGameFeatureBindings {
  static void Configure(Builder& builder) { builder.Register<GameFeatureController>(); }
};

// A second lock that a feature may bring along, by its own stages.
class FeatureGateConfiguration : public Object {
 public:
  DESCRIBE(FeatureGateConfiguration, ())
};
struct IFeatureGate {
  virtual bool CanHandle(const FeatureGateConfiguration* configuration) const = 0;
  virtual bool CanAccessFeature(const FeatureGateConfiguration* configuration, int currentFeatureStage,
                                std::string& denialReason) const = 0;
};
template <class TConfig>
class FeatureGate : public IFeatureGate {
 public:
  bool CanHandle(const FeatureGateConfiguration* configuration) const override {
    return dynamic_cast<const TConfig*>(configuration);
  }
  bool CanAccessFeature(const FeatureGateConfiguration* configuration, int currentFeatureStage,
                        std::string& denialReason) const override {
    return CanAccessFeatureInternal(configuration ? &dynamic_cast<const TConfig&>(*configuration) : nullptr,
                                    currentFeatureStage, denialReason);
  }

 protected:
  virtual bool CanAccessFeatureInternal(const TConfig* configuration, int currentFeatureStage,
                                        std::string& denialReason) const = 0;
};

}  // namespace Talvero::Ottrel::Commons::inline GameFeatures
