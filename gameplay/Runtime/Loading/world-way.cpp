#include "gameplay/Runtime/Loading/world-way.h"

#include "engine/data/describe.h"
#include "engine/geometry.h"
#include "engine/scene/scene-scope.h"
#include "engine/window.h"
#include "game-commons/Runtime/Worlds/room-list.h"

namespace Talvero::Ottrel::Gameplay {

// More than the widest window shows to either side of the launcher.
static constexpr int StopsBehind = 4, StopsAhead = 8, Slopes = 6;
static constexpr float StopWidth = 2.3f, SeatWidth = 3.7f;

// The launcher sets out from 0, 0, so the same hills lie behind it wherever it is.
Vec2 WorldWay::StopOf(int room) const {
  const auto height = [this](int room) {
    const int count = int(heights.size());
    return (count > 0 ? heights[(room % count + count) % count] : 0) + (room == last ? 0.9f : 0);
  };
  return {apart * float(room - from) + (room > last ? SeatWidth - StopWidth : 0), height(room) - height(from)};
}

void WorldWay::AddStop(const WorldConfiguration& world, int room) {
  if (room == last) return seat->SetLocalPosition(StopOf(room) + Vec2(1.1f, 0));
  const auto& entry = RoomConfigurationProvider::GetRoomConfigurationForIndex(world, room);
  const auto* giving = dynamic_cast<const RewardRoomConfiguration*>(entry.get());
  SceneObject& stop = CreateObject("Stop", object);
  stop.SetLocalPosition(Vec3(StopOf(room) + Vec2(0.4f, 0), seat->LocalPosition().z));
  std::shared_ptr<Sprite>& picture = stop.Add<SpriteRenderer>().sprite;
  if (giving)
    picture = giving->skillPool == SkillPool::Heals ? tent : gift;
  else
    picture = room <= from ? ruin : tower;
}

// Level at each stop, and smooth on the way down and up again to the next one.
std::vector<Vec2> WorldWay::Hills() const {
  Path line;
  for (int room = from - StopsBehind; room <= from + StopsAhead; ++room) {
    const Vec2 edge = StopOf(room) + Vec2((room == last ? SeatWidth : StopWidth) - StopWidth / 2, 0);
    const Vec2 next = StopOf(room + 1) - Vec2(StopWidth / 2, 0);
    for (int i = 0; i <= Slopes; ++i) {
      const float t = float(i) / Slopes, dip = 0.2f * (1 - std::cos(2 * Pi * t));
      line.push_back({std::lerp(edge.x, next.x, t), std::lerp(edge.y, next.y, t * t * (3 - 2 * t)) - dip});
    }
  }
  return line;
}

void WorldWay::Show(const WorldConfiguration& world, int fromRoom) {
  from = fromRoom;
  last = world.RoomCount() - 1;
  for (int room = std::max(from - StopsBehind, 0); room <= std::min(from + StopsAhead, last); ++room)
    AddStop(world, room);
  Path line = Hills();
  path->points.clear();
  for (size_t i = 1; i + 1 < line.size(); ++i) {
    const Vec2 way = Normalized(line[i + 1] - line[i - 1]);
    path->points.push_back(line[i] + path->width * Vec2(way.y, -way.x));
  }
  std::ranges::reverse(line);
  line.push_back({line.back().x, -12});
  line.push_back({line.front().x, -12});
  for (Vec2& point : line) point -= Flat(ground->object->LocalPosition());
  ground->paths = ground->grown = {line};
  seat->SetActive(last <= from + StopsAhead);
  farSeat->SetActive(last > from + 3);
  ShowWholeLauncher();
  Hop(0);
}

// It sets out left of the middle, and a tall window shows less to that side.
void WorldWay::ShowWholeLauncher() const {
  constexpr float Reach = 1.85f;  // from 0, 0 to the left
  const Vec2 window = Window::Size(), place = Flat(camera->object->LocalPosition());
  const float farthest = camera->halfHeight * window.x / window.y - Reach;
  camera->object->SetLocalPosition(Vec2(std::min(place.x, farthest), place.y));
}

void WorldWay::ShowTrail(const WorldConfiguration& world) {
  constexpr int MostRooms = 6, RoomsBehind = 2;
  const int first = std::max(0, std::min(from - RoomsBehind, last + 1 - MostRooms)), here = from - first;
  trail->object->Parent()->SetActive(true);
  trail->SetupPips(world, *Ask<SkillPoolCategorizations>(*this), first, std::min(last + 1 - first, MostRooms));
  if (here > 0) trail->AdjustOpacityForPips(here);
  walkFrom = trail->GetPipPosition(here);
  walkTo = trail->GetPipPosition(here + 1);
  WalkTrail(0);
}

void WorldWay::WalkTrail(float part) {
  constexpr float Height = 45;  // of the picture's own hop, which is measured in units of the room
  walker->SetPosition(Lerp(walkFrom, walkTo, hopWay(part)) + Vec2(0, Height * hopHeight(part)));
}

void WorldWay::HideVerade() { daraz->SetActive(false); }

void WorldWay::Hop(float part) {
  WalkTrail(part);
  const float stretch = hopStretch(part);
  const Vec2 way = StopOf(from + 1) * hopWay(part);
  daraz->SetLocalPosition(way + Vec2(-0.85f, hopHeight(part)));
  daraz->SetLocalScale({2 - stretch, stretch, 1});
  view->SetLocalPosition(way * 0.4f);
  if (part < 1 || dust->IsActive() || !daraz->IsActive()) return;
  dust->SetLocalPosition(Flat(daraz->LocalPosition()));
  dust->SetActive(true);
}

REGISTER(WorldWay)

}  // namespace Talvero::Ottrel::Gameplay
