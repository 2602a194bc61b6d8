#include "game-commons/Runtime/Skills/skill-emissions.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/scene/scene-scope.h"

namespace Talvero::Ottrel::Commons::inline Skills {

void SkillEmissionAttractorBase::OnCollect() {
  if (!hitFeedbacks.empty()) Ask<IFeedbackController>(*this)->PlayFeedback(hitFeedbacks);
}

void SkillEmissionAttractor::AddSkills(const std::vector<SkillName>& skillIds) {
  for (const SkillName& id : skillIds)
    if (!IsIn(id, staticSkillIds)) staticSkillIds.push_back(id);
}

void DynamicSkillEmissionAttractor::AddSkillIds(const std::vector<SkillName>& added) {
  skillIds.insert(skillIds.end(), added.begin(), added.end());
}
void DynamicSkillEmissionAttractor::RemoveSkillIds(const std::vector<SkillName>& removed) {
  std::erase_if(skillIds, [&](const SkillName& id) { return IsIn(id, removed); });
}

bool SkillCollectionEffectPlayer::Knows(std::string_view skillId) const {
  return std::ranges::any_of(effectMappings,
                             [&](const EffectMapping& mapping) { return IsIn(skillId, mapping.skills); });
}

bool SkillCollectionEffectPlayer::IsStandalone() const {
  return static_cast<bool>(object->Get<SkillEmissionAttractorBase>());
}

bool SkillCollectionEffectPlayer::TryPlay(std::string_view skillId, std::string_view metaInfo) {
  std::vector<std::string_view> known;
  for (const EffectMapping& mapping : effectMappings) {
    const std::string& name = mapping.feedbackName;
    if (!IsIn(skillId, mapping.skills) || IsIn(name, known)) continue;
    known.push_back(name);
    if (!mapping.metaInfo.empty() && mapping.metaInfo != metaInfo) continue;
    Ask<IFeedbackController>(*this)->PlayFeedback(name);
    Ask<VfxPoolManager>(*this)->Show(name, object->Position() + Vec3(0, 0, -3));
    if (animator) animator->Play(name);
  }
  return !known.empty();
}

void SkillCollectionEffectPlayer::OnEnabled() {
  MessageBus<SkillEmissionPlayerActivationContext>::SendMessage({this, true});
}
void SkillCollectionEffectPlayer::OnDisabled() {
  MessageBus<SkillEmissionPlayerActivationContext>::SendMessage({this, false});
}

SkillEmissionEffectPlayerProvider::SkillEmissionEffectPlayerProvider()
    : players(FindAll<SkillCollectionEffectPlayer>()) {
  MessageBus<SkillEmissionPlayerActivationContext>::RegisterListener(
      *this, [this](const SkillEmissionPlayerActivationContext& change) {
        std::erase(players, change.EffectPlayer);
        if (change.Activated) players.push_back(change.EffectPlayer);
      });
}

std::vector<Ref<SkillCollectionEffectPlayer>> SkillEmissionEffectPlayerProvider::FindPlayers(
    std::string_view skillId) const {
  auto found = players;
  std::erase_if(found,
                [&](const auto& player) { return !player || !player->IsStandalone() || !player->Knows(skillId); });
  return found;
}

REGISTER(SkillEmissionAttractor)
REGISTER(DynamicSkillEmissionAttractor)
REGISTER(EffectMapping)
REGISTER(SkillCollectionEffectPlayer)

}  // namespace Talvero::Ottrel::Commons::inline Skills
