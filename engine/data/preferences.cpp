#include "engine/data/preferences.h"

#include <nlohmann/json.hpp>

#include "engine/data/files.h"

namespace Engine::Preferences {

using nlohmann::json;

static Files::Path file;  // where the values came from; empty when they are kept in memory alone
static json values = json::object();

static json ReadValues() {
  json stored = json::object();
  Files::ReadStored(file, [&](std::string_view text) {
    // Only texts and numbers count. Whatever lies deeper isn't ours, and could be endlessly deep.
    const auto isValue = [](int depth, json::parse_event_t event, json&) {
      return event != json::parse_event_t::array_start && (event != json::parse_event_t::object_start || depth == 0);
    };
    json parsed = json::parse(text, isValue);
    if (!parsed.is_object()) throw std::runtime_error("these are no preferences");
    stored = std::move(parsed);
  });
  return stored;
}

static json& Values() {
  const Files::Path wanted = Files::Data().empty() ? Files::Path() : Files::Data() / "preferences.json";
  if (file != wanted) {
    file = wanted;
    values = file.empty() ? json::object() : ReadValues();
  }
  return values;
}

// A text that was cut within a letter is stored with a mark in its place.
static void Store() {
  if (!file.empty()) Files::WriteSoon(file, values.dump(2, ' ', false, json::error_handler_t::replace));
}

template <class T>
static void Set(std::string_view name, T value) {
  json& stored = Values()[std::string(name)];
  if (stored == value) return;
  stored = value;
  Store();
}

std::string GetText(std::string_view name, std::string_view otherwise) {
  const auto found = Values().find(name);
  return found != values.end() && found->is_string() ? found->get<std::string>() : std::string(otherwise);
}

int GetInt(std::string_view name, int otherwise) {
  const auto found = Values().find(name);
  return found != values.end() && found->is_number_integer() ? found->get<int>() : otherwise;
}

void SetText(std::string_view name, std::string_view value) { Set(name, value); }
void SetInt(std::string_view name, int value) { Set(name, value); }

bool Has(std::string_view name) { return Values().contains(name); }

void Delete(std::string_view name) {
  if (Values().erase(std::string(name)) > 0) Store();
}

void DeleteAll() {
  Values() = json::object();
  Store();
}

}  // namespace Engine::Preferences
