// Everything authored, by address. An asset's address is its file's name without the ending; the folder it lies in is
// its label. Loading is lazy, finishes inside the call, and happens once.
//
// A JSON file is one of three things (content/README.md shows them for authors):
//   - objects with components, to be cloned or shown as a scene: it has "components", "children" or "template";
//   - a record of the class that its "$type" names: settings, materials, animations;
//   - anything else is a text, for Assets::Text.
//
// Pictures, sounds and the like have loaders of their own: engine/drawing/pictures.cpp says
//   static const bool spritesAreLoaded = Assets::AddLoader<Sprite>({".svg", ".png"}, LoadSprite);
// and from then on Assets::Load<Sprite>("carrot") and a field `std::shared_ptr<Sprite>` authored as "carrot" find
// carrot.svg and call LoadSprite with its path, once.
#pragma once

#include <fmt/core.h>

#include <filesystem>
#include <initializer_list>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/container.h"
#include "engine/scene/scene.h"

namespace Engine {

class Json;

// Data that designers edit: a JSON file that names its class. Installers hand it to the container as it is, so that
// services find it under its own class and every interface it implements.
class Settings : public Asset, public virtual Service {
 public:
  virtual void OnLoaded() {}  // once, after all its fields are set
};

struct TextAsset {
  std::string address, text;
};

namespace Assets {

// Each gives nothing (nullptr) when no such file exists; a file that can't be read is an error with its line.
SceneObject* Template(std::string_view address);
std::shared_ptr<const TextAsset> Text(std::string_view address);
std::shared_ptr<Object> Record(std::string_view address);  // settings, physics materials, materials, clips, curves ...

// Any other asset by its class: a record, or what a loader reads.
std::shared_ptr<Object> Load(std::string_view address, const std::type_info& type);
template <class T>
std::shared_ptr<T> Load(std::string_view address) {
  return std::dynamic_pointer_cast<T>(Load(address, typeid(T)));
}

// Straight from a file outside the content folder, by a loader that knows its ending; nullptr when there is none.
std::shared_ptr<Object> LoadFile(const std::filesystem::path& file, const std::type_info& type);

using Loader = std::shared_ptr<Object> (*)(const std::filesystem::path& file);
bool AddLoader(const std::type_info& type, std::initializer_list<std::string_view> endings, Loader loader);
template <class T>
bool AddLoader(std::initializer_list<std::string_view> endings, Loader loader) {
  return AddLoader(typeid(T), endings, loader);
}

// The template's component; fails when there is no such template or component.
SceneObject& NeedTemplate(std::string_view address);
template <class T>
T& Component(std::string_view address) {
  const Ref<T> component = NeedTemplate(address).Get<T>();
  if (!component) throw std::runtime_error(fmt::format("Template \"{}\" has no {}", address, SimpleNameOf<T>()));
  return *component;
}

// All under a label, ordered by address.
std::vector<SceneObject*> Templates(std::string_view label);
std::vector<std::shared_ptr<const TextAsset>> Texts(std::string_view label);
std::vector<std::shared_ptr<Object>> Records(std::string_view label);
std::vector<std::shared_ptr<Object>> All(std::string_view label, const std::type_info& type);  // also pictures

bool Exists(std::string_view address);
bool HasLabel(std::string_view address, std::string_view label);
// Whether an authored list has something of that name: a text, or an object with that id. The file is the
// list itself or a record that holds it.
bool Lists(std::string_view address, std::string_view name);

// What the game has read so far, by address: for tools that change it while it runs.
std::vector<std::pair<std::string, std::shared_ptr<Settings>>> LoadedSettings();

// Reads every authored file and tells everything that is wrong.
std::vector<std::string> Check();

// Starts over with another folder than Files::Content(), as tests do.
void Open(const std::filesystem::path& folder);

}  // namespace Assets

// A field that only names what a `std::shared_ptr` or `Ref` would load with its owner: the hundred rooms of a world, of
// which a player sees one at a time. Authored as the bare address.
//
//   AssetReference<RoomTerrain> terrain;
//   if (terrain) Clone(terrain.Get(), playArea);
template <class T>
struct AssetReference {
  std::string address;

  explicit operator bool() const { return !address.empty(); }
  bool operator==(const AssetReference&) const = default;

  // Loaded when first asked for: an asset as a shared pointer, a template or its component as it stands there.
  decltype(auto) Get() const {
    if constexpr (std::is_base_of_v<Asset, T>)
      return Assets::Load<T>(address);
    else if constexpr (std::is_same_v<SceneObject, T>)
      return Assets::NeedTemplate(address);
    else
      return Assets::Component<T>(address);
  }
};

template <class T>
struct TextForm<AssetReference<T>> {
  static std::string Write(const AssetReference<T>& reference) { return reference.address; }
  static AssetReference<T> Read(std::string_view text) { return {std::string(text)}; }
  static const std::type_info& Asset() { return typeid(T); }
};

}  // namespace Engine
