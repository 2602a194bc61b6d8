#include "platform/notifications.h"

#include <systemd/sd-bus.h>

#include "engine/application.h"
#include "engine/data/files.h"
#include "engine/log.h"
#include "engine/window.h"

namespace Talvero::Platform {

namespace {

constexpr const char* managerName = "org.freedesktop.systemd1";

// The manager of the player's session, where one runs. The connection ends with this.
class Session {
 public:
  Session() {
    if (sd_bus_open_user(&bus) < 0) return;
    sd_bus_set_method_call_timeout(bus, 1'000'000);
    if (!IsManaged()) bus = sd_bus_flush_close_unref(bus);
  }
  ~Session() { sd_bus_flush_close_unref(bus); }

  template <class... Argument>
  bool Call(const char* method, const char* types, Argument... arguments) {
    return bus && sd_bus_call_method(bus, managerName, "/org/freedesktop/systemd1", "org.freedesktop.systemd1.Manager",
                                     method, nullptr, nullptr, types, arguments...) >= 0;
  }

 private:
  // Asks only whether the name is taken: a call to the service itself would start it, which may take long.
  bool IsManaged() {
    int isManaged = 0;
    sd_bus_message* answer = nullptr;
    if (sd_bus_call_method(bus, "org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus", "NameHasOwner",
                           nullptr, &answer, "s", managerName) >= 0)
      sd_bus_message_read(answer, "b", &isManaged);
    sd_bus_message_unref(answer);
    return isManaged;
  }

  sd_bus* bus = nullptr;
};

}  // namespace

constexpr int mostReminders = 10;

static std::string NameOf(int number, std::string_view kind) {
  return fmt::format("drenwick-reminder-{}.{}", number, kind);
}

// "2026-12-24 06:00:00 UTC"
static std::string CalendarText(DateTime time) {
  const std::string text = ToText(time);
  return text.substr(0, 10) + " " + text.substr(11, 8) + " UTC";
}

// By the desktop's own scale: 0 low, 1 normal, 2 critical, which stays until the player has seen it.
static std::string UrgencyOf(const LocalNotification& notification) {
  return notification.Channel.importance == NotificationImportance::Low ? "0" : "1";
}

class DesktopNotifications final : public virtual Service, public INotificationPlatform {
 public:
  // Desktops don't ask for permission: players switch notifications off in their settings.
  bool IsAllowed() const override { return true; }
  Task<bool> RequestPermissionAsync() override { co_return true; }
  void Schedule(const LocalNotification& notification) override {
    if (scheduled == mostReminders) return;
    const std::string timer = NameOf(++scheduled, "timer"), service = NameOf(scheduled, "service");
    const std::string when = CalendarText(notification.DispatchTimeUtc);
    const std::string meaning =
        fmt::format("Drenwick! {}: {}", notification.Channel.displayName, notification.Channel.description);
    const std::string icon = Files::Content() / Application::Icon;
    const char *const tool = "/usr/bin/busctl", *const notifications = "org.freedesktop.Notifications";
    const bool isKept =
        Session().Call("StartTransientUnit", "ssa(sv)a(sa(sv))", timer.c_str(), "replace",  //
                       3, "Description", "s", meaning.c_str(), "RemainAfterElapse", "b", 0, "TimersCalendar", "a(ss)",
                       1, "OnCalendar", when.c_str(), 1, service.c_str(), 1, "ExecStart", "a(sasb)", 1, tool,  //
                       23, tool, "--user", "--", "call", notifications, "/org/freedesktop/Notifications", notifications,
                       "Notify", "susssasa{sv}i", "Drenwick!", "0", icon.c_str(), notification.Title.c_str(),
                       notification.Message.c_str(), "0",  //
                       "2", "category", "s", notification.Channel.Id().c_str(), "urgency", "y",
                       UrgencyOf(notification).c_str(), "-1", 0);
    if (!isKept && !std::exchange(isToldOf, true)) Log::Info("This desktop keeps no reminders.");
  }
  void CancelAll() override {
    Session session;
    for (int number = 1; number <= mostReminders; ++number)
      session.Call("StopUnit", "ss", NameOf(number, "timer").c_str(), "replace");
    scheduled = 0;
  }

 private:
  int scheduled = 0;
  bool isToldOf = false;  // that they can't be kept
};

void LoggedNotifications::Schedule(const LocalNotification& notification) {
  scheduled.push_back(notification);
  Log::Info("A reminder at {} ({}): {} {}", ToText(notification.DispatchTimeUtc), notification.Channel.Id(),
            notification.Title, notification.Message);
}

void NotificationBindings::Configure(Builder& builder) {
  if (Window::IsShown())
    builder.Register<DesktopNotifications>();
  else
    builder.Register<LoggedNotifications>();
}

}  // namespace Talvero::Platform
