// Small settings that the player or the game made on this machine: texts and whole numbers by name, stored at once.
#pragma once

#include <string>
#include <string_view>

namespace Engine::Preferences {

std::string GetText(std::string_view name, std::string_view otherwise = "");
int GetInt(std::string_view name, int otherwise = 0);
void SetText(std::string_view name, std::string_view value);
void SetInt(std::string_view name, int value);

bool Has(std::string_view name);
void Delete(std::string_view name);
void DeleteAll();

}  // namespace Engine::Preferences
