/*
 * Serves authored files as shared assets, looked up by address. A Library scans the folder once
 * and keeps an Entry per address, which also holds what has been read from its files. Objects and
 * records from JSON go through a Reading that lives for one call: it makes them, fills their
 * fields, which may pull in further files, and then tells the settings among them that they are
 * loaded. If that throws, the entries it had begun are emptied again. Other endings go to loaders
 * registered by class, and Check runs all of it over the whole folder and gathers the errors.
 */
#include "engine/data/assets.h"

#include <fmt/format.h>

#include <deque>
#include <map>
#include <set>
#include <typeindex>

#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/lists.h"
#include "engine/physics/physics.h"

namespace Engine {
namespace {

// What is known under one address: its files, and what has been read from them so far.
struct Entry {
  std::string address;
  std::map<std::string, Files::Path> files;  // by ending
  // Set while the file is still being read, so that references in a circle find it.
  SceneObject* tree = nullptr;
  std::shared_ptr<Object> record;
  std::shared_ptr<const TextAsset> text;
  std::map<std::type_index, std::shared_ptr<Object>> others;  // by the class of their loader
  // Without a value until Lists first asks; an empty set means that the file was read and names
  // nothing.
  std::optional<std::set<std::string, std::less<>>> names;    // that it lists

  const Files::Path* File(std::string_view ending) const {
    auto found = files.find(std::string(ending));
    return found == files.end() ? nullptr : &found->second;
  }

  // Drops the template and the record, so that the next request reads them anew. A template has to
  // be destroyed explicitly, as the entry holds only a plain pointer to it.
  void Forget() {
    if (tree) Destroy(*tree);
    tree = nullptr;
    record = nullptr;
  }
};

// The whole content folder by name, looked through once.
class Library {
 public:
  // Reading keeps pointers to these entries, which a std::map leaves in place when others are
  // added.
  std::map<std::string, Entry, std::less<>> entries;
  // The sets sort by address, which gives the functions that go through a label their order.
  std::map<std::string, std::set<std::pair<std::string, std::string>>, std::less<>> labels;  // addresses with ending
  std::vector<std::string> clashes;

  // An asset that was named but not loaded, and where.
  struct Promise {
    std::string place, address;
    const std::type_info& type;
  };
  // Filled while fields are resolved; whether the classes fit is looked at only in Check.
  std::vector<Promise> promises;

  // Never closed: at the program's very end, what its assets would like to tidy up is gone already.
  static inline Library* open = nullptr;
  // Opens the default folder on first use, unless Assets::Open has already set another.
  static Library& Get() {
    if (!open) open = new Library(Files::Content());
    return *open;
  }

  explicit Library(const Files::Path& folder) : folder(folder) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
      if (file.is_regular_file() && file.path().extension() != ".md") Add(file.path());
  }

  Entry* Find(std::string_view address) {
    auto found = entries.find(address);
    return found == entries.end() ? nullptr : &found->second;
  }

  // Starts with the content folder's own name: for the folder "x/content", the file
  // "x/content/rooms/hall.json" becomes "content/rooms/hall.json".
  std::string Name(const Files::Path& file) const { return file.lexically_relative(folder.parent_path()); }

  // Parses anew at each call; callers that need the result again have to keep it.
  Json Read(const Files::Path& file) const { return Json::ParseAuthored(Files::Read(file).value(), Name(file)); }

 private:
  void Add(const Files::Path& file) {
    // "food/carrot.json" and "pictures/carrot.svg" share the address "carrot" and so one entry,
    // told apart by their endings.
    const std::string address = file.stem();
    Entry& entry = entries[address];
    entry.address = address;
    // The first file found with an address and ending stays; a second one is only noted as a
    // clash, for Check to report.
    const auto [first, isNew] = entry.files.try_emplace(file.extension(), file);
    if (!isNew) clashes.push_back(fmt::format("{} and {} have the same address", Name(first->second), Name(file)));
    // Only the innermost folder counts: "content/world/rooms/hall.json" has the label "rooms", not
    // "world".
    labels[file.parent_path().filename()].emplace(address, file.extension());
  }

  Files::Path folder;
};

struct KnownLoader {
  std::vector<std::string> endings;
  Assets::Loader load;
};
// A static inside a function is made on first use. Loaders are added while other files initialise
// their own statics, in an order that C++ leaves open, so a global map might not exist yet.
std::map<std::type_index, KnownLoader>& Loaders() {
  static std::map<std::type_index, KnownLoader> loaders;
  return loaders;
}

// --- reading objects and records

Entry* FindJson(std::string_view address) {
  Entry* entry = Library::Get().Find(address);
  return entry && entry->File(".json") ? entry : nullptr;
}

// "Arm/Hand", "../Base"; nullptr when there is nothing.
SceneObject* FollowPath(SceneObject* from, std::string_view path) {
  while (from && !path.empty()) {
    const std::string_view step = path.substr(0, path.find('/'));
    // Takes the slash along. The last step has none, so the minimum keeps it within the text: for
    // "Hand" it removes 4 characters, not 5.
    path.remove_prefix(std::min(path.size(), step.size() + 1));
    if (step == ".") continue;
    if (step == "..") {
      from = from->Parent();
      continue;
    }
    const auto children = from->Children();
    // Among several children of one name the first is taken.
    const auto child = std::ranges::find_if(children, [&](auto* child) { return child->name == step; });
    from = child == children.end() ? nullptr : *child;
  }
  return from;
}

// Works on a copy of the current value, so the object changes only when the caller passes the
// result to its setter. A vector refers to nothing, hence no resolver.
Vec3 ReadVector(const Json& json, Vec3 vector) {
  ReadAuthored(ValueType<Vec3>(), &vector, json, nullptr);
  return vector;
}

// Turns the exception for an unknown layer into a failure of the JSON value that names it, as with
// other authoring mistakes.
int FindLayer(const Json& name) {
  try {
    return Layers::Find(name.AsText());
  } catch (const std::invalid_argument& error) {
    name.Fail(error.what());
  }
}

// Reads what was asked for, with all that it needs. Files refer to each other, also in circles. So first the objects
// are made with their components, and the fields are filled once everything that they can refer to is there.
class Reading {
 public:
  std::vector<Entry*> settings;  // to be told that they are loaded

  // The entry is noted as begun and gets its tree before the file is added, so a failure halfway
  // through still leads Forget to the unfinished tree. The fields stay empty until Fill.
  SceneObject& Tree(Entry& entry) {
    if (entry.tree) return *entry.tree;
    begun.push_back(&entry);
    entry.tree = &CreateTemplate(entry.address);
    AddFile(*entry.tree, entry);
    return *entry.tree;
  }

  // Makes the record but only queues its fields. If A and B name each other, filling A makes B,
  // and filling B then finds A in its entry instead of making it again.
  std::shared_ptr<Object> Record(Entry& entry) {
    if (entry.record) return entry.record;
    const Json& json = Text(entry);
    const Json& tag = json["$type"];
    const Type* type = FindType(tag.AsText());
    // A class derived from Tracked is refused just like an unknown name.
    if (!type || IsA(*type, typeid(Tracked))) tag.Fail(fmt::format("there is no record \"{}\"", tag.AsText()));
    Object* record = Create(*type).release();
    begun.push_back(&entry);
    if (auto* own = dynamic_cast<Settings*>(record)) {
      entry.record = std::shared_ptr<Settings>(own);  // by this class, so that as a service it knows its own pointer
      settings.push_back(&entry);
    } else {
      entry.record.reset(record);
    }
    // The cast to void* gives the start of the whole object, whatever its class. With several or
    // virtual bases, the Object pointer itself may point elsewhere inside it.
    toFill.push_back({*type, dynamic_cast<void*>(record), json, nullptr});
    return entry.record;
  }

  // Tries the loader of the asked class first, then a record. A class without a loader can only be
  // a record.
  std::shared_ptr<Object> Asset(std::string_view address, const std::type_info& type) {
    Entry* entry = Library::Get().Find(address);
    if (!entry) return nullptr;
    const auto loader = Loaders().find(type);
    if (loader == Loaders().end()) return entry->File(".json") ? Record(*entry) : nullptr;
    auto& asset = entry->others[type];
    // The endings are tried in the order they were registered, until one gives an asset: with
    // {".svg", ".png"} and both files there, the .svg wins. An asset kept from an earlier call
    // skips them all.
    for (const std::string& ending : loader->second.endings)
      if (const Files::Path* file = entry->File(ending); file && !asset) asset = loader->second.load(*file);
    // A sound may be recorded, or be a record: a recipe.
    return !asset && entry->File(".json") && Text(*entry).Find("$type") ? Record(*entry) : asset;
  }

  void Fill() {
    // Goes by index and copies the item, because resolving a reference can append to the vector
    // and move its elements. It comes to an end because an entry's tree or record is made only
    // once.
    for (size_t i = 0; i < toFill.size(); ++i) {
      const Fields next = toFill[i];  // filling it may add more
      ReadAuthored(next.type, next.owner, next.json,
                   [&](const Json& json, const Type& type, void* field) { Resolve(json, type, field, next.object); });
    }
  }

  // After a mistake the next call gets the same error instead of something half read.
  void Forget() {
    // This includes files that were read without a mistake, since they may refer to one that was
    // not. Entries finished by earlier calls are not among them.
    for (Entry* entry : begun) entry->Forget();
  }

 private:
  // Holds only references: the JSON stays in texts, and the owner belongs to an entry or to its
  // tree.
  struct Fields {
    const Type& type;
    void* owner;
    const Json& json;
    SceneObject* object;  // where paths start; nullptr in a record
  };

  // Parses each file once per Reading, however many objects use it as their template.
  const Json& Text(Entry& entry) {
    auto [text, isNew] = texts.try_emplace(&entry);
    if (isNew) text->second = Library::Get().Read(*entry.File(".json"));
    return text->second;
  }

  // The order decides who wins. If "apple" builds on "fruit", the object is first named "fruit" by
  // its template, then "apple", and last whatever apple's own "name" says.
  void AddFile(SceneObject& object, Entry& entry) {
    open.push_back(&entry);
    const Json& json = Text(entry);
    AddTemplate(object, json);
    object.name = entry.address;
    Change(object, json);
    open.pop_back();
  }

  // Builds the template's content into this object directly instead of cloning a finished tree.
  // That would never end if a file came up again within itself, so the open files are checked.
  // References in fields don't pass through here and may form circles.
  void AddTemplate(SceneObject& object, const Json& json) {
    const Json* address = json.Find("template");
    if (!address) return;
    Entry* entry = FindJson(address->AsText());
    if (!entry) address->Fail(fmt::format("there is no template \"{}\"", address->AsText()));
    if (IsIn(entry, open)) address->Fail(fmt::format("\"{}\" would contain itself", entry->address));
    AddFile(object, *entry);
  }

  void Change(SceneObject& object, const Json& json) {
    // Comes before the loop, whatever its place in the file, because AddChild hands the parent's
    // layer on to new children.
    if (const Json* layer = json.Find("layer")) object.SetLayer(FindLayer(*layer), true);
    for (auto& [member, value] : json.AsObject()) {
      // A rotation given as a single number turns about the z axis: 90 becomes (0, 0, 90).
      if (member == "name")
        object.name = value.AsText();
      else if (member == "active")
        object.SetActive(value.AsBool());
      else if (member == "position")
        object.SetLocalPosition(ReadVector(value, object.LocalPosition()));
      else if (member == "rotation")
        object.SetLocalEulerAngles(value.IsList() ? ReadVector(value, object.LocalEulerAngles())
                                                  : Vec3(0, 0, float(value.AsNumber())));
      else if (member == "scale")
        object.SetLocalScale(value.IsList() ? ReadVector(value, object.LocalScale()) : Vec3(float(value.AsNumber())));
      else if (member == "components")
        for (auto& [name, fields] : value.AsObject()) ChangeComponents(object, name, fields);
      else if (member == "children")
        for (const Json& child : value.AsList()) AddChild(object, child);
      else if (member == "inside")
        for (auto& [path, changes] : value.AsObject()) ChangeInside(object, path, changes);
      else if (member != "template" && member != "layer")
        value.Fail(fmt::format("an object has no \"{}\"", member));
    }
  }

  // The inherited layer is set first, so that the child's template and then its own members can
  // override it.
  void AddChild(SceneObject& parent, const Json& json) {
    SceneObject& child = CreateObject("Object", &parent);
    child.SetLayer(parent.Layer());
    AddTemplate(child, json);
    Change(child, json);
  }

  // The path starts at this object and reaches what its template brought along as well as children
  // added so far.
  void ChangeInside(SceneObject& object, const std::string& path, const Json& changes) {
    SceneObject* target = FollowPath(&object, path);
    if (!target) changes.Fail(fmt::format("there is no object \"{}\"", path));
    // Change passes over "template", relying on AddTemplate to have dealt with it. Here nobody
    // has, so it is refused instead of being ignored.
    for (const char* fixed : {"name", "template"})
      if (const Json* value = changes.Find(fixed)) value->Fail(fmt::format("the {} of \"{}\" is fixed", fixed, path));
    Change(*target, changes);
  }

  // Those a template brought along are changed, further ones added. Several of one class are a list.
  void ChangeComponents(SceneObject& object, const std::string& name, const Json& json) {
    const Type* type = FindType(name);
    if (!type || !IsA(*type, typeid(Component))) json.Fail(fmt::format("there is no component \"{}\"", name));
    std::vector<Component*> present;
    // Only the exact class counts, not classes derived from it. The list is taken before anything
    // is added, so new components don't mix with those already there.
    for (Component* component : object.Components())
      if (typeid(*component) == *type->info) present.push_back(component);
    // With one component present and a list of three, the first item changes it and two are added.
    // A shorter list leaves the remaining components as they are.
    const size_t count = json.IsList() ? json.AsList().size() : 1;
    for (size_t i = 0; i < count; ++i) {
      Component& component = i < present.size() ? *present[i] : object.Add(*type);
      // A template's values are queued before those of the file that builds on it. Fill keeps that
      // order, so the file's own values are written last and win.
      toFill.push_back({*type, dynamic_cast<void*>(&component), json.IsList() ? json.AsList()[i] : json, &object});
    }
  }

  // Fills a field that names an asset, a template or another object of the same file.
  void Resolve(const Json& json, const Type& type, void* field, SceneObject* from) {
    const std::string& name = json.AsText();
    // Such a field only names its asset, which is not loaded here.
    if (type.asset) return Promise(json, *type.asset);
    const std::string wanted = SimpleNameOf(*type.element->info);
    if (type.kind == Kind::Shared) {
      const auto asset = Asset(name, *type.element->info);
      if (!asset) json.Fail(fmt::format("there is no {} \"{}\"", wanted, name));
      if (!type.share(field, asset)) json.Fail(fmt::format("\"{}\" is no {}", name, wanted));
    } else {
      // "@door" is the root of the template "door", while "../Base" starts at the object that owns
      // the component. A record has no such object, so only the form with "@" finds something
      // there.
      SceneObject* target = name.starts_with('@') ? TreeAt(name.substr(1)) : FollowPath(from, name);
      if (!target) json.Fail(fmt::format("there is no object \"{}\"", name));
      if (!Refer(type, field, *target)) json.Fail(fmt::format("\"{}\" has no {}", name, wanted));
    }
  }

  // Checks only that the address exists, as the class would show only after loading. The place is
  // kept for the message that Check may write later.
  static void Promise(const Json& json, const std::type_info& type) {
    const std::string& address = json.AsText();
    if (!Assets::Exists(address)) json.Fail(fmt::format("there is no {} \"{}\"", SimpleNameOf(type), address));
    Library::Get().promises.push_back({json.Place(), address, type});
  }

  // Uses Tree and not Assets::Template, so the other file joins this Reading: its fields are
  // filled in the same run, and it is forgotten together with the rest.
  SceneObject* TreeAt(std::string_view address) {
    Entry* entry = FindJson(address);
    return entry ? &Tree(*entry) : nullptr;
  }

  // To the object itself or to its first component that fits.
  static bool Refer(const Type& type, void* reference, SceneObject& target) {
    if (type.refer(reference, &target)) return true;
    for (Component* component : target.Components())
      if (type.refer(reference, component)) return true;
    return false;
  }

  // Has to be a map that keeps its elements in place, since toFill refers into these texts while
  // more are added.
  std::map<Entry*, Json> texts;
  std::vector<Entry*> begun;
  std::vector<Entry*> open;  // the files being added, each within the one before
  std::vector<Fields> toFill;
};

// OnLoaded waits until everything is filled, so settings can use what they refer to, even in a
// circle. A mistake thrown by OnLoaded undoes the whole call as well.
template <class Read>
auto ReadWhole(const Read& read) {
  Reading reading;
  try {
    auto result = read(reading);
    reading.Fill();
    // The cast holds because Record adds an entry here only after giving it a Settings.
    for (Entry* entry : reading.settings) static_cast<Settings&>(*entry->record).OnLoaded();
    return result;
  } catch (...) {
    reading.Forget();
    throw;
  }
}

}  // namespace

// A template already read is returned at once; only a new one needs a Reading.
SceneObject* Assets::Template(std::string_view address) {
  Entry* entry = FindJson(address);
  if (!entry || entry->tree) return entry ? entry->tree : nullptr;
  return ReadWhole([&](Reading& reading) { return &reading.Tree(*entry); });
}

std::shared_ptr<Object> Assets::Record(std::string_view address) {
  Entry* entry = FindJson(address);
  if (!entry || entry->record) return entry ? entry->record : nullptr;
  return ReadWhole([&](Reading& reading) { return reading.Record(*entry); });
}

std::shared_ptr<Object> Assets::Load(std::string_view address, const std::type_info& type) {
  return ReadWhole([&](Reading& reading) { return reading.Asset(address, type); });
}

// Keeps nothing: each call runs the loader again. The ending must match a registered one exactly,
// with its dot.
std::shared_ptr<Object> Assets::LoadFile(const Files::Path& file, const std::type_info& type) {
  const auto loader = Loaders().find(type);
  if (loader == Loaders().end()) return nullptr;
  const auto& endings = loader->second.endings;
  const bool isKnown = IsIn(file.extension(), endings);
  return isKnown ? loader->second.load(file) : nullptr;
}

std::shared_ptr<const TextAsset> Assets::Text(std::string_view address) {
  Entry* entry = Library::Get().Find(address);
  if (!entry) return nullptr;
  for (const char* ending : {".json", ".txt"})
    if (const Files::Path* file = entry->File(ending); file && !entry->text)
      entry->text = std::make_shared<TextAsset>(entry->address, Files::Read(*file).value());
  return entry->text;
}

SceneObject& Assets::NeedTemplate(std::string_view address) {
  if (SceneObject* found = Template(address)) return *found;
  throw std::runtime_error(fmt::format("There is no template \"{}\"", address));
}

std::vector<std::pair<std::string, std::shared_ptr<Settings>>> Assets::LoadedSettings() {
  std::vector<std::pair<std::string, std::shared_ptr<Settings>>> loaded;
  // Only looks at what is there and loads nothing. Records of other classes, and entries without
  // one, fail the cast and are left out.
  for (const auto& [address, entry] : Library::Get().entries)
    if (auto settings = std::dynamic_pointer_cast<Settings>(entry.record)) loaded.emplace_back(address, settings);
  return loaded;
}

bool Assets::Exists(std::string_view address) { return Library::Get().Find(address); }

// Only JSON files count: an address whose sole file under the label is a picture gives false.
bool Assets::HasLabel(std::string_view address, std::string_view label) {
  const auto& labels = Library::Get().labels;
  const auto files = labels.find(label);
  return files != labels.end() && files->second.contains({std::string(address), ".json"});
}

// Searches objects at any depth for lists, but takes only texts and ids from a list's entries
// without going deeper. {"items": ["axe", {"id": "bow", "parts": ["string"]}]} gives "axe" and
// "bow", but not "string".
static void AddNames(const Json& json, std::set<std::string, std::less<>>& names) {
  if (json.IsObject())
    for (auto& [member, value] : json.AsObject())
      if (value.IsList() || value.IsObject()) AddNames(value, names);
  if (!json.IsList()) return;
  for (const Json& entry : json.AsList()) {
    if (entry.IsText()) names.insert(entry.AsText());
    if (!entry.IsObject()) continue;
    for (const char* name : {"id", "key", "tableId", "placementId", "dealId"})
      if (const Json* found = entry.Find(name)) names.insert(found->AsText());
  }
}

bool Assets::Lists(std::string_view address, std::string_view name) {
  Entry* entry = FindJson(address);
  if (!entry) return false;
  if (!entry->names) AddNames(Library::Get().Read(*entry->File(".json")), entry->names.emplace());
  return entry->names->contains(name);
}

// A second loader for the same class replaces the first. The result is there so that a static
// variable can be initialised with the call.
bool Assets::AddLoader(const std::type_info& type, std::initializer_list<std::string_view> endings, Loader loader) {
  Loaders()[type] = {{endings.begin(), endings.end()}, loader};
  return true;
}

// --- labels

namespace {

// Skips pictures, sounds and other endings. What read gives is added as it is, nullptr included.
template <class Asset, class Read>
std::vector<Asset> ReadLabel(std::string_view label, Read read) {
  std::vector<Asset> found;
  auto& labels = Library::Get().labels;
  if (auto files = labels.find(label); files != labels.end())
    for (auto& [address, ending] : files->second)
      if (ending == ".json" || ending == ".txt") found.push_back(read(address));
  return found;
}

}  // namespace

std::vector<SceneObject*> Assets::Templates(std::string_view label) { return ReadLabel<SceneObject*>(label, Template); }
std::vector<std::shared_ptr<Object>> Assets::Records(std::string_view label) {
  return ReadLabel<std::shared_ptr<Object>>(label, Record);
}
std::vector<std::shared_ptr<const TextAsset>> Assets::Texts(std::string_view label) {
  return ReadLabel<std::shared_ptr<const TextAsset>>(label, Text);
}

// Keeps texts and files with objects away from Load, which would take them for records.
static bool HoldsRecord(const Files::Path& file) {
  const Json json = Library::Get().Read(file);
  return json.IsObject() && json.Find("$type");
}

std::vector<std::shared_ptr<Object>> Assets::All(std::string_view label, const std::type_info& type) {
  std::vector<std::shared_ptr<Object>> found;
  const auto files = Library::Get().labels.find(label);
  if (files == Library::Get().labels.end()) return found;
  const auto loader = Loaders().find(type);
  const std::vector<std::string> endings =
      loader == Loaders().end() ? std::vector<std::string>() : loader->second.endings;
  for (const auto& [address, ending] : files->second) {
    const bool mayFit = ending == ".json" ? HoldsRecord(*FindJson(address)->File(ending)) : IsIn(ending, endings);
    std::shared_ptr<Object> asset = mayFit ? Load(address, type) : nullptr;
    const Object* object = asset.get();
    // Comparing with the last one is enough, because files of one address are neighbours in the
    // set: "carrot.json" and "carrot.svg" both load "carrot" and give the same pointer.
    const bool isNew = found.empty() || found.back() != asset;  // a picture may have settings beside it
    // Load may give a record of another class, so the object's real class decides.
    if (object && isNew && DerivesFrom(typeid(*object), type)) found.push_back(std::move(asset));
  }
  return found;
}

// --- the whole content

void Assets::Open(const std::filesystem::path& folder) {
  // Deleting the library would not destroy the templates, as its entries only point to them.
  if (Library::open)
    for (auto& [address, entry] : Library::open->entries) entry.Forget();
  // The new library is made before the old one is deleted, so if its folder can't be read, the old
  // one stays open.
  delete std::exchange(Library::open, new Library(folder));
}

// An asset must itself be of the promised class. For other classes it is enough that the
// template's root, or one of its components, fits.
static bool IsKept(const Library::Promise& promise) {
  const auto fits = [&](const Object* object) { return object && DerivesFrom(typeid(*object), promise.type); };
  if (DerivesFrom(promise.type, typeid(Asset))) return fits(Assets::Load(promise.address, promise.type).get());
  const SceneObject* found = Assets::Template(promise.address);
  if (!found) return false;
  const auto components = found->Components();
  return fits(found) || std::ranges::any_of(components, fits);
}

std::vector<std::string> Assets::Check() {
  auto& library = Library::Get();
  std::vector<std::string> errors = library.clashes;
  // Each step catches its own error, so one broken file doesn't hide the mistakes in the rest.
  const auto attempt = [&](auto read) {
    try {
      read();
    } catch (const std::exception& error) {
      errors.push_back(error.what());
    }
  };
  for (auto& [address, entry] : library.entries) {
    if (const Files::Path* file = entry.File(".json"))
      attempt([&] {
        const Json json = library.Read(*file);
        if (!json.IsObject()) return;  // a text
        if (json.Find("$type"))
          Record(address);
        else if (json.Find("components") || json.Find("children") || json.Find("template"))
          Template(address);
      });
    for (auto& [type, loader] : Loaders())
      for (const std::string& ending : loader.endings)
        if (entry.File(ending))
          attempt([&] {
            // Uses the same store as Reading::Asset, so nothing that is already loaded is loaded
            // twice.
            if (auto& asset = entry.others[type]; !asset) asset = loader.load(*entry.File(ending));
          });
  }
  for (const auto& promise : std::vector(library.promises))  // keeping one may bring more
    attempt([&] {
      if (!IsKept(promise))
        errors.push_back(
            fmt::format("{}: \"{}\" is no {}", promise.place, promise.address, SimpleNameOf(promise.type)));
    });
  // What is wrong in one file is met again by all that refer to it, with their own place behind.
  std::ranges::sort(errors);
  // Sorting puts "a" right before "a, used by b", and the longer one then goes because it starts
  // with the shorter. Equal messages shrink to one in the same way.
  const auto same = [](const std::string& first, const std::string& next) { return next.starts_with(first); };
  errors.erase(std::unique(errors.begin(), errors.end(), same), errors.end());
  return errors;
}

}  // namespace Engine
