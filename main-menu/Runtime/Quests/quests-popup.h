// Everything that can be earned by playing on, a page for each kind. It opens where something waits to be claimed.
#pragma once

#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Utilities/strings.h"
#include "main-menu/Runtime/Quests/quest-focus.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::MainMenu {

// A page. The name of its object is the id of what it shows.
struct IQuestContainerPresenter {
  virtual bool HaveActionableItems() const = 0;  // something can be claimed there
};
class QuestContainerPresenterBase : public Presenter, public IQuestContainerPresenter {
 public:
  void OnEnabled(bool enabled) override {
    if (enabled) news->Tell(ScreenPresented{StringUtility::ToSnakeCase(Id())});
  }

 protected:
  const std::string& Id() const { return view->object->name; }

 private:
  Needs<News> news;
};

// There is a tab for each page, in the same order.
class QuestsPopupPresenter final : public Presenter {
 public:
  void Prepare() override;
  void GoTo(QuestType type);  // closes it

 private:
  void RefreshPips();

  Element<SceneObject> tabs{"Tabs"};
  NeedsAll<IQuestContainerPresenter> pages;
  Needs<QuestFocusController> focus;
  Needs<DynamicResourceWidgets> purses;
};

// Of its parts that are named after states, one is seen.
template <class TState>
void ShowState(const SceneObject& object, TState state) {
  for (const EnumValue& each : EnumValues<TState>())
    if (SceneObject* part = object.Child(each.name)) part->SetActive(each.number == static_cast<int64_t>(state));
}

}  // namespace Talvero::Ottrel::MainMenu
