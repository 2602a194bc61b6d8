// How services get what is authored, by address. All is loaded once, inside the call, and stays; flows call the same
// functions. Records that only name an asset hold an AssetReference (engine/data/assets.h), which loads it by itself.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"

namespace Talvero::Commons {

struct IAssetLoader {
  // A picture, a sound, settings; nullptr when there is none.
  template <class T>
  std::shared_ptr<T> Load(std::string_view address) {
    return std::dynamic_pointer_cast<T>(LoadAsset(address, typeid(T)));
  }

  // A template, or its component, as it stands there: to read or to clone. Fails when there is none.
  virtual SceneObject& LoadTemplate(std::string_view address) = 0;
  template <class T>
  T& LoadComponent(std::string_view address) {
    if (const Ref<T> component = LoadTemplate(address).Get<T>()) return *component;
    throw std::runtime_error(fmt::format("Template \"{}\" has no {}", address, SimpleNameOf<T>()));
  }

  // All under a label, ordered by address: assets of a class, or the components of those templates that have one.
  template <class T>
  auto LoadAssets(std::string_view label) {
    if constexpr (std::is_base_of_v<Asset, T>) {
      std::vector<std::shared_ptr<T>> assets;
      for (const auto& asset : LoadAll(label, typeid(T))) assets.push_back(std::dynamic_pointer_cast<T>(asset));
      return assets;
    } else {
      std::vector<T*> components;
      for (const SceneObject* source : LoadTemplates(label))
        if (const Ref<T> component = source->Get<T>()) components.push_back(component.TryGet());
      return components;
    }
  }

  // A copy of a template in the scene, or its component. What follows the address goes to Clone: a parent, or a
  // position and a rotation. Fails when there is none.
  template <class... Place>
  SceneObject& Instantiate(std::string_view address, Place... place) {
    return Clone(LoadTemplate(address), place...);
  }
  template <class T, class... Place>
  T& Instantiate(std::string_view address, Place... place) {
    return Clone(LoadComponent<T>(address), place...);
  }

 protected:
  virtual std::shared_ptr<Object> LoadAsset(std::string_view address, const std::type_info& type) = 0;
  virtual std::vector<std::shared_ptr<Object>> LoadAll(std::string_view label, const std::type_info& type) = 0;
  virtual std::vector<SceneObject*> LoadTemplates(std::string_view label) = 0;
};

class AddressableAssetLoader final : public virtual Service, public IAssetLoader {
 public:
  SceneObject& LoadTemplate(std::string_view address) override { return Assets::NeedTemplate(address); }

 protected:
  std::shared_ptr<Object> LoadAsset(std::string_view address, const std::type_info& type) override {
    return Assets::Load(address, type);
  }
  std::vector<std::shared_ptr<Object>> LoadAll(std::string_view label, const std::type_info& type) override {
    return Assets::All(label, type);
  }
  std::vector<SceneObject*> LoadTemplates(std::string_view label) override { return Assets::Templates(label); }
};

}  // namespace Talvero::Commons
