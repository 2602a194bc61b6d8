// Big words over the room.
#pragma once

#include "engine/scene/animation.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::Gameplay {

BOOST_DEFINE_ENUM_CLASS(RoomAnnouncementType, RoomStart, OneShot, TwoShot, RoomEnded, IncomingEnemyAttack, FinalRoom)

// Its template has a banner named after each type. One is shown at a time, until its animation "Announce" is over.
class RoomAnnouncementPresenter final : public Presenter {
 public:
  void ShowAnnouncement(RoomAnnouncementType type, std::string_view text);
  void HideAnnouncement(RoomAnnouncementType type);
  void MakeRoom();  // a banner that is still seen leaves at once: the player aims, or chooses
  bool IsAnnouncing() const { return shown && shown->IsActive(); }

 private:
  Ref<SceneObject> shown;
};

}  // namespace Talvero::Ottrel::Gameplay
