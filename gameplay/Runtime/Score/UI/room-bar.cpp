#include "gameplay/Runtime/Score/UI/room-bar.h"

namespace Talvero::Ottrel::Gameplay {

bool RoomBarPresenter::ShowOnInitialize() const {
  const auto* range = dynamic_cast<const RoomRangeConfiguration*>(configuration.get());
  return room->Type == RoomType::BossSubRoom ||
         (room->Type == RoomType::Normal && !(range && range->blockXpCollection));
}

void RoomBarPresenter::Prepare() {
  const auto* bossRoom = dynamic_cast<const BossRoomConfiguration*>(configuration.get());
  pinata->SetActive(!bossRoom);
  prize->SetActive(!bossRoom);
  boss->SetActive(bossRoom != nullptr);
  bar->OnValueChanged.Add(*this, [this] { ShowPoints(bar->CurrentValue()); });
  if (bossRoom) {
    name->text = "Daz Uvo";
    Fill(1 - run->BossRoomProgress, bossRoom->requiredScore);
  } else {
    const XpTier tier = tiers->GetTierInfo(run->XpScore);
    ShowTier(tier.Index);
    Fill(tier.Index < 0 ? 1 : static_cast<float>(tier.Missing()) / static_cast<float>(tier.Target), tier.Target);
  }
}

void RoomBarPresenter::Fill(float part, int64_t score) {
  whole = score;
  bar->SetValue(part, true);
  ShowPoints(part);
}

void RoomBarPresenter::ShowPoints(float part) {
  constexpr double RoundingError = 1e-7;  // or 7,000 of 10,000 would be shown as 6,999
  const auto left = static_cast<int64_t>(static_cast<double>(whole) * (part + RoundingError));
  points->text = whole > 0 ? std::to_string(left) + " hp" : "";
}

void RoomBarPresenter::ShowTier(int index) { name->text = "Skill. " + (index < 0 ? "Max" : std::to_string(index + 1)); }

void RoomBarPresenter::Hit(bool isLast) { view->Play(isLast ? "Burst" : "Hit"); }

Task<> RoomBarPresenter::Drain(float part) {
  bar->SetValue(part, false);
  co_await Until([this] { return !bar || !bar->IsAnimating(); });
}

PRESENTER(RoomBarPresenter)

}  // namespace Talvero::Ottrel::Gameplay
