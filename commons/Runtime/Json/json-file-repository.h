// Stored records, each kind in a JSON file of its own, named after its class: "Player_Store.json". The file is read
// once, when its repository is made; from then on the records in memory count, and a frame with changes writes the file
// whole.
#pragma once

#include <filesystem>
#include <functional>

#include "commons/Runtime/Json/json-serializer.h"
#include "commons/Runtime/Persistence/repository.h"
#include "commons/Runtime/Utilities/clocks.h"
#include "engine/data/json.h"
#include "engine/lists.h"

namespace Talvero::Commons::inline Persistence {

// Of a damaged file the copy counts; without one the records start anew. Without a directory there is no file.
class RecordFile {
 public:
  RecordFile(const std::filesystem::path& directory, const std::string& recordName);
  bool IsKept() const { return !path.empty(); }
  bool Exists() const;
  void Read(const std::function<void(std::string_view text)>& read) const;
  void Write(std::string text) const;

  void Keep(std::string_view text) const;  // a copy to go back to
  void ForgetKept() const;
  void RestoreKept() const;

 private:
  const std::filesystem::path path, backup;
};

template <class TItem>
class JsonFileRepositoryBase : public virtual Service, public ITransactionalRepository {
 public:
  void Begin() override {
    if (file.IsKept()) file.Keep(Serialized());
  }
  void Commit() override { file.ForgetKept(); }
  void Rollback() override { file.RestoreKept(); }
  virtual bool Exists() const { return file.Exists(); }  // whether anything was ever stored

 protected:
  JsonFileRepositoryBase(std::shared_ptr<ConfiguredJsonSerializer> serializer, const std::filesystem::path& directory)
      : serializer(std::move(serializer)), file(directory, SimpleNameOf<TItem>()) {}

  virtual std::string Serialized() const = 0;
  void SaveData() const {
    if (file.IsKept()) file.Write(Serialized());
  }

  // An id as people read it.
  static std::string IdText(const auto& id) {
    const std::string json = WriteJson(id);
    return json.starts_with('"') ? json.substr(1, json.size() - 2) : json;
  }

  const std::shared_ptr<ConfiguredJsonSerializer> serializer;
  const RecordFile file;
};

// Many records, as a JSON array in the order in which they were created.
template <class TId, class TItem>
class JsonFileRepository : public JsonFileRepositoryBase<TItem>,
                           public virtual IRepository<TId, TItem>,
                           public virtual IReadOnlyRepository<TId, TItem> {
 public:
  using Item = std::shared_ptr<TItem>;

  JsonFileRepository(std::shared_ptr<ConfiguredJsonSerializer> serializer,
                     std::shared_ptr<Utilities::IDateTimeProvider> clock, std::filesystem::path directory)
      : JsonFileRepositoryBase<TItem>(std::move(serializer), directory), clock(std::move(clock)) {
    this->file.Read([this](std::string_view text) {
      if (text.empty()) throw std::runtime_error("The file is empty");  // even no records are "[]"
      auto stored = this->serializer->template Deserialize<std::vector<Item>>(text);
      if (IsIn(nullptr, stored)) throw std::runtime_error("A record is missing from its list");
      items = std::move(stored);
    });
  }

  Item Get(const TId& id) const override {
    const auto found = Find(id);
    return found == items.end() ? nullptr : *found;
  }
  const std::vector<Item>& GetAll() const override { return items; }
  bool Exists() const override { return JsonFileRepositoryBase<TItem>::Exists(); }

  Item Create(Item item) override {
    if (Find(item->Id) != items.end())
      throw std::invalid_argument("Item with id " + this->IdText(item->Id) + " already exists");
    items.push_back(item);
    return Stamped(item);
  }
  Item Update(Item item) override {
    const auto found = Find(item->Id);
    if (found == items.end()) return Create(item);
    items[found - items.begin()] = item;
    return Stamped(item);
  }
  void Delete(const TId& id) override { Delete(std::vector{id}); }  // a copy: the id may be the record's own
  void Delete(const std::vector<TId>& ids) override {
    const auto isNamed = [&](const Item& item) { return IsIn(item->Id, ids); };
    if (std::erase_if(items, isNamed)) this->SaveData();
  }
  void Delete(const Item& item) override { Delete(item->Id); }
  void DeleteAll() override {
    items.clear();
    this->SaveData();
  }
  void PersistChanges() override { this->SaveData(); }

 protected:
  std::string Serialized() const override { return this->serializer->Serialize(items); }

 private:
  auto Find(const TId& id) const {
    return std::ranges::find_if(items, [&](const Item& item) { return item->Id == id; });
  }
  Item Stamped(const Item& item) {
    item->Updated = clock->UtcNow();
    this->SaveData();
    return item;
  }

  const std::shared_ptr<Utilities::IDateTimeProvider> clock;
  std::vector<Item> items;
};

// At most one record, as a JSON object; an empty file when it was deleted.
template <class TId, class TItem>
class UniqueJsonFileRepository : public JsonFileRepositoryBase<TItem>, public virtual IUniqueRepository<TId, TItem> {
 public:
  UniqueJsonFileRepository(std::shared_ptr<ConfiguredJsonSerializer> serializer, std::filesystem::path directory)
      : JsonFileRepositoryBase<TItem>(std::move(serializer), directory) {
    item = GetStored();
  }

  std::shared_ptr<TItem> Get() const override { return item; }
  std::shared_ptr<TItem> GetStored() const override {
    std::shared_ptr<TItem> stored;
    this->file.Read(
        [&](std::string_view text) { stored = this->serializer->template Deserialize<std::shared_ptr<TItem>>(text); });
    return stored;
  }

  void CreateOrUpdate(std::shared_ptr<TItem> wanted) override {
    if (item && item->Id != wanted->Id)
      throw std::invalid_argument("An item of type " + SimpleNameOf<TItem>() + " already exists with id " +
                                  this->IdText(item->Id));
    item = std::move(wanted);
    this->SaveData();
  }
  void Delete() override {
    item = nullptr;
    this->SaveData();
  }

 protected:
  std::string Serialized() const override { return item ? this->serializer->Serialize(item) : ""; }

 private:
  std::shared_ptr<TItem> item;
};

}  // namespace Talvero::Commons::inline Persistence
