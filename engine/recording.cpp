/*
 * Replays a player from timed JSON lines. Every line is read and checked while the recording is
 * built, so a mistake is reported with file and line number before anything plays. Play is meant
 * to be called again and again with the current time, and passes on what is due as input, a
 * picture or the end of the application. A tap waits until its button can be reached, and whatever
 * follows shifts by the same delay.
 */
#include "engine/recording.h"

#include <SDL2/SDL_keyboard.h>

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/application.h"
#include "engine/input.h"
#include "engine/time.h"
#include "engine/ui/ui.h"
#include "engine/window.h"

namespace Engine {

Recording::Recording(const Files::Path& file) {
  std::ifstream stream(file);
  if (!stream) throw std::runtime_error(fmt::format("{} can't be read.", file.string()));
  int number = 0;
  for (std::string line; std::getline(stream, line);) {
    ++number;
    if (line.find_first_not_of(" \t\r") == std::string::npos) continue;
    try {
      entries.push_back(Read(line));
    } catch (const std::exception& problem) {
      throw std::runtime_error(fmt::format("{}:{}: {}", file.string(), number, problem.what()));
    }
  }
  if (stream.bad()) throw std::runtime_error(fmt::format("{} can't be read.", file.string()));  // a folder
  // Stable, so that entries with the same time keep their order in the file, such as a picture and
  // then quitting.
  std::ranges::stable_sort(entries, [](const Entry& a, const Entry& b) { return a.at < b.at; });
}

Recording::Entry Recording::Read(std::string_view line) {
  Entry entry;
  bool timed = false;
  const auto object = nlohmann::json::parse(line);
  for (const auto& [key, value] : object.items()) {
    if (key == "at") {
      entry.at = value.get<double>();
      timed = true;
    } else if (key == "id") {
      entry.id = value.get<int>();
      if (entry.id < 0 || entry.id > 9) throw std::runtime_error("An \"id\" is a number from 0 to 9.");
    } else if (!entry.action.empty()) {
      throw std::runtime_error(fmt::format("\"{}\" and \"{}\" need a line each.", entry.action, key));
    } else {
      entry.action = key;
      if (key == "down" || key == "move" || key == "up") {
        entry.place = {value.at(0).get<float>(), value.at(1).get<float>()};
      } else if (key == "key" || key == "picture" || key == "tap") {
        entry.name = value.get<std::string>();
      } else if (key != "quit") {
        throw std::runtime_error(fmt::format("\"{}\" is nothing a player can do.", key));
      }
    }
  }
  if (!timed || entry.action.empty()) throw std::runtime_error("Each line tells when (\"at\") and what.");
  if (entry.action == "key" && SDL_GetKeyFromName(entry.name.c_str()) == SDLK_UNKNOWN) {
    throw std::runtime_error(fmt::format("No key is called \"{}\".", entry.name));
  }
  return entry;
}

void Recording::Play(double now) {
  constexpr double LongestWait = 120;
  while (!IsOver() && entries[next].at + late <= now) {
    // A copy, because Tap inserts into entries, which may move them in memory.
    const Entry entry = entries[next];
    if (entry.action == "tap" && !Tap(entry)) {
      // A tap for 1.8 that last failed at 5.0 leaves 3.2 here, so an entry for 2 is due at 5.2.
      late = now - entry.at;
      waited += Time::UnscaledDelta();
      if (waited > LongestWait) throw std::runtime_error(fmt::format("There is no \"{}\" to tap.", entry.name));
      return;
    }
    waited = 0;
    ++next;
    Do(entry);
  }
}

std::optional<Vec2> PlaceToTap(const Button& button) {
  const Ref<Rect> rect = button.object->Get<Rect>();
  if (!button.Interactable() || !rect) return std::nullopt;
  const auto corners = rect->Corners();
  const Vec2 place = button.object->GetInParents<Canvas>()->SeenBy()->WorldToScreen((corners[0] + corners[2]) / 2.0f);
  // What is touched may be a part of the button, such as an object below it, so the climb through
  // the parents decides. If it ends without meeting the button, something else lies on top or
  // nothing was hit.
  const SceneObject* touched = Ui::Under(place);
  while (touched && touched != button.object) touched = touched->Parent();
  if (!touched) return std::nullopt;
  return place / Window::Size();
}

// The finger leaves again right after.
bool Recording::Tap(const Entry& entry) {
  constexpr double Length = 0.08;
  for (const Ref<Button>& button : FindAll<Button>()) {
    const auto place = button->object->name == entry.name ? PlaceToTap(*button) : std::nullopt;
    if (!place) continue;
    Input::Point(PointerChange::Down, *place * Window::Size());
    // Goes right behind the tap, which Play has not stepped past yet. So the finger is up before
    // any later entry is played, even one with an earlier time.
    entries.insert(entries.begin() + static_cast<ptrdiff_t>(next) + 1, {entry.at + Length, "up", "", *place});
    return true;
  }
  return false;
}

void Recording::Do(const Entry& entry) {
  const Vec2 pixels = entry.place * Window::Size();
  if (entry.action == "down") Input::Point(PointerChange::Down, pixels, entry.id);
  if (entry.action == "move") Input::Point(PointerChange::Move, pixels, entry.id);
  if (entry.action == "up") Input::Point(PointerChange::Up, pixels, entry.id);
  if (entry.action == "picture") Application::TakePicture(entry.name);
  if (entry.action == "quit") Application::Quit();
  if (entry.action == "key") {
    Input::Press(entry.name);
    Input::Release(entry.name);
    const SDL_Keycode code = SDL_GetKeyFromName(entry.name.c_str());
    // Keys with a printable character also type it: "Space" types a blank, while "Return" is 13
    // and types nothing.
    if (code >= ' ' && code < 127) Input::Type(std::string(1, char(code)));
  }
}

}  // namespace Engine
