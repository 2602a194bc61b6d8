#include "gameplay/Runtime/Rooms/boss-intro.h"

#include "game-commons/Runtime/Stats/stat-ids.h"

namespace Talvero::Ottrel::Gameplay {

void BossRoomIntroPresenter::Prepare() {
  const HealthContext& launcher = run->HealthContext;
  health->text = fmt::format("{} / {}", launcher.CurrentHealth, launcher.MaxHealth);
  attackPower->text = std::to_string(stats->Get<int>(StatIds::ATTACK_POWER));
  bar->SetMaxValue(static_cast<float>(launcher.MaxHealth));
  bar->SetValue(static_cast<float>(launcher.CurrentHealth), true);
  for (const auto& enemy : enemies->EnemiesOf(*world)) {
    if (enemy.Get().Get<Enemy>()->type != EnemyType::Boss) continue;
    boss->sprite = enemy.Get().Child("Body")->Get<SpriteRenderer>()->sprite;
    crown->sprite = enemy.Get().Child("Crown")->Get<SpriteRenderer>()->sprite;
  }
}

Task<> BossRoomIntroPresenter::WaitForExit() {
  co_await view->Play("PlayFlow");
  co_await Hide();
}

PRESENTER(BossRoomIntroPresenter, "boss-intro")

}  // namespace Talvero::Ottrel::Gameplay
