// Notices over everything else, by key: why something can't be done now. Their words stand in overlay-texts.json.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/data/curve.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

BOOST_DEFINE_ENUM_CLASS(OverlayTextType, Info, Warning, Error)

struct OverlayTextEntry {
  std::string Key, Value;
  DESCRIBE(OverlayTextEntry, (), Key, Value)
};

class OverlayTextCollection : public Settings {
 public:
  std::vector<OverlayTextEntry> entries;
  const OverlayTextEntry* GetEntry(std::string_view key) const;  // the first one; nullptr when there is none
  DESCRIBE(OverlayTextCollection, (), entries)
};

// One notice, fading out.
class OverlayText : public Component {
 public:
  Ref<Text> text;
  Color info, warning, error;
  Curve fadeCurve = Curve::Linear(1, 0);  // opacity over its life, from 0 to 1
  Ref<CanvasGroup> canvasGroup;
  float lifetime = 1;  // seconds

  void Show(const OverlayTextEntry& entry, OverlayTextType type);
  void Reset() { elapsed = 0; }  // it lives as long again
  const std::string& Key() const { return key; }
  OverlayTextType Type() const { return type; }
  void Update() override;
  DESCRIBE(OverlayText, (Component), text, info, warning, error, fadeCurve, canvasGroup, lifetime)

 private:
  std::string key;
  OverlayTextType type = OverlayTextType::Info;
  float elapsed = 0;
};

// One for all scenes, so that a notice can still be read in the next one. Every scene with a canvas serves it:
// NeedsRef<OverlayTextContainer>.
class OverlayTextContainer : public Component {
 public:
  Ref<OverlayText> overlayTextTemplate;
  Ref<SceneObject> overlayTextParent;
  int poolSize = 10;  // made at the start
  std::shared_ptr<OverlayTextCollection> entries;

  static Ref<OverlayTextContainer> Get();                 // the one there is, made when it is asked for first
  void Show(std::string_view key, OverlayTextType type);  // one that is still seen stays longer instead
  void Hide(std::string_view key);                        // it no longer holds
  void OnCreated() override;
  DESCRIBE(OverlayTextContainer, (Component), overlayTextTemplate, overlayTextParent, poolSize, entries)

 private:
  OverlayText& Add();
  OverlayText& Free();
  std::vector<Ref<OverlayText>> texts;
};

}  // namespace Talvero::UI
