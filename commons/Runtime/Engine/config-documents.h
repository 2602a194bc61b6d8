// Configuration documents: authored JSON texts under content/, each read into its record and then shared.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/data/json.h"

namespace Talvero::Commons {

Json ReadConfigText(std::string_view address);  // fails when there is no such document

// A document holds no assets, but it may name them (AssetReference). Fails for one that isn't there.
void CheckReference(const Json& text, const Type& type, void* field);
template <class T>
T ReadDocument(const Json& json) {
  T document{};
  ReadAuthored(ValueType<T>(), &document, json, CheckReference);
  return document;
}

template <class T>
std::shared_ptr<T> ReadConfig(std::string_view address) {
  return std::make_shared<T>(ReadDocument<T>(ReadConfigText(address)));
}

// Many documents of one kind.
template <class T>
struct IAddressableConfigProvider {
  virtual std::shared_ptr<const T> Get(std::string_view address) = 0;
};
template <class T>
class AddressableConfigProvider final : public virtual Service, public IAddressableConfigProvider<T> {
 public:
  std::shared_ptr<const T> Get(std::string_view address) override {
    auto found = read.find(address);
    if (found == read.end()) found = read.emplace(address, ReadConfig<T>(address)).first;
    return found->second;
  }

 private:
  std::map<std::string, std::shared_ptr<const T>, std::less<>> read;
};

// Settings that are a list.
template <class T>
class ConfigAssetCollection : public Settings {
 public:
  std::vector<T> configurations;
  DESCRIBE(ConfigAssetCollection, (), configurations)
};

}  // namespace Talvero::Commons
