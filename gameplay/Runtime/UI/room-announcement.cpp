#include "gameplay/Runtime/UI/room-announcement.h"

#include "engine/describe.h"

namespace Talvero::Ottrel::Gameplay {

void RoomAnnouncementPresenter::ShowAnnouncement(RoomAnnouncementType type, std::string_view text) {
  if (shown) shown->SetActive(false);
  shown = &view->Part(NameOf(type));
  shown->SetActive(true);
  shown->GetInChildren<Text>()->text = text;
  shown->Get<Animator>()->Play("Announce");
}

void RoomAnnouncementPresenter::HideAnnouncement(RoomAnnouncementType type) {
  view->Part(NameOf(type)).SetActive(false);
}

PRESENTER(RoomAnnouncementPresenter)

}  // namespace Talvero::Ottrel::Gameplay
