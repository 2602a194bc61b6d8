// Where stored records are found and changed. Every change is on disk before its frame is shown; code that tells a
// service outside the game of a change in the same frame calls Files::WriteDue() first.
#pragma once

#include <memory>
#include <vector>

#include "commons/Runtime/Persistence/entity.h"

namespace Talvero::Commons::inline Persistence {

// --- many records of one kind

template <class TId, class TItem>
struct IReadOnlyRepository {
  virtual std::shared_ptr<TItem> Get(const TId& id) const = 0;  // nullptr when there is none; Get({a, b}) by two parts
  // The living list: creating or deleting a record changes it, so don't do that while walking over it.
  virtual const std::vector<std::shared_ptr<TItem>>& GetAll() const = 0;
  virtual bool Exists() const = 0;  // whether anything was ever stored
};

template <class TId, class TItem>
struct IRepository {
  virtual std::shared_ptr<TItem> Create(std::shared_ptr<TItem> item) = 0;  // fails when its id is taken
  virtual std::shared_ptr<TItem> Update(std::shared_ptr<TItem> item) = 0;  // creates it when it is new
  virtual void Delete(const TId& id) = 0;
  virtual void Delete(const std::vector<TId>& ids) = 0;
  virtual void Delete(const std::shared_ptr<TItem>& item) = 0;  // whichever record has its id
  virtual void DeleteAll() = 0;
  virtual void PersistChanges() = 0;  // stores what was changed within the records
};

// --- at most one record

template <class TId, class TItem>
struct IReadOnlyUniqueRepository {
  virtual std::shared_ptr<TItem> Get() const = 0;  // nullptr when there is none
};

template <class TId, class TItem>
struct IUniqueRepository : virtual IReadOnlyUniqueRepository<TId, TItem> {
  virtual void CreateOrUpdate(std::shared_ptr<TItem> item) = 0;  // fails while a record with another id is held
  virtual void Delete() = 0;
  // A copy of the record as it was stored last, without later changes; nullptr when none is.
  virtual std::shared_ptr<TItem> GetStored() const = 0;
};

// --- several changes that hold together, or not at all

struct ITransactionalRepository {
  virtual void Begin() = 0;
  virtual void Commit() = 0;
  virtual void Rollback() = 0;  // of the file; the records in memory stay as they are
};

}  // namespace Talvero::Commons::inline Persistence
