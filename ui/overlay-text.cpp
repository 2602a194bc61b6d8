#include "ui/overlay-text.h"

#include "engine/data/describe.h"
#include "engine/time.h"

namespace Talvero::UI {

const OverlayTextEntry* OverlayTextCollection::GetEntry(std::string_view key) const {
  const auto found = std::ranges::find_if(entries, [&](auto& entry) { return entry.Key == key; });
  return found == entries.end() ? nullptr : &*found;
}

void OverlayText::Show(const OverlayTextEntry& entry, OverlayTextType newType) {
  key = entry.Key;
  type = newType;
  text->text = entry.Value;
  text->color = type == OverlayTextType::Info ? info : type == OverlayTextType::Warning ? warning : error;
  Reset();
  canvasGroup->alpha = fadeCurve(0);
  object->SetActive(true);
}

void OverlayText::Update() {
  elapsed += Time::UnscaledDelta();
  if (elapsed > lifetime)
    object->SetActive(false);
  else
    canvasGroup->alpha = fadeCurve(elapsed / lifetime);
}

Ref<OverlayTextContainer> OverlayTextContainer::Get() {
  if (const auto present = Find<OverlayTextContainer>()) return present;
  SceneObject& notices = Clone(Assets::NeedTemplate("notices"));
  KeepAcrossScenes(notices);
  return notices.GetInChildren<OverlayTextContainer>();
}

void OverlayTextContainer::OnCreated() {
  for (int i = 0; i < poolSize; ++i) Add();
}

OverlayText& OverlayTextContainer::Add() {
  OverlayText& text = Clone(*overlayTextTemplate, overlayTextParent.TryGet());
  text.object->SetActive(false);
  texts.emplace_back(&text);
  return text;
}

OverlayText& OverlayTextContainer::Free() {
  for (const Ref<OverlayText>& text : texts)
    if (!text->object->ActiveSelf()) return *text;
  return Add();
}

void OverlayTextContainer::Show(std::string_view key, OverlayTextType type) {
  const OverlayTextEntry* entry = entries->GetEntry(key);
  if (!entry) return Log::Warning("Overlay text entry with key {} not found!", key);
  for (const Ref<OverlayText>& text : texts)
    if (text->object->ActiveSelf() && text->Key() == key && text->Type() == type) return text->Reset();
  OverlayText& text = Free();
  text.Show(*entry, type);
  text.object->MoveToLast();
}

void OverlayTextContainer::Hide(std::string_view key) {
  for (const Ref<OverlayText>& text : texts)
    if (text->Key() == key) text->object->SetActive(false);
}

REGISTER(OverlayTextEntry)
REGISTER(OverlayTextCollection)
REGISTER(OverlayText)
REGISTER(OverlayTextContainer)

}  // namespace Talvero::UI
