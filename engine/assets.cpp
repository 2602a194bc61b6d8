#include "engine/assets.h"

#include <fmt/format.h>

#include <deque>
#include <map>
#include <set>
#include <typeindex>

#include "engine/describe.h"
#include "engine/files.h"
#include "engine/json.h"

namespace Engine {
namespace {

using Files::Path;

class TreeReader;
enum class Progress { None, Begun, Filling, Done };

// What is known under one address: its files, and what has been read from them so far.
struct Entry {
  std::string address;
  std::map<std::string, Path> files;  // by ending
  SceneObject* tree = nullptr;
  Progress progress = Progress::None;  // of the tree
  std::shared_ptr<TreeReader> reader;  // until the tree is done
  std::shared_ptr<Object> record;
  std::shared_ptr<const TextAsset> text;
  std::map<std::type_index, std::shared_ptr<Object>> others;  // by the class of their loader

  const Path* File(std::string_view ending) const {
    auto found = files.find(std::string(ending));
    return found == files.end() ? nullptr : &found->second;
  }
};

// The whole content folder by name, looked through once.
class Library {
 public:
  std::map<std::string, Entry, std::less<>> entries;
  std::map<std::string, std::set<std::pair<std::string, std::string>>, std::less<>> labels;  // addresses with ending
  std::vector<std::string> clashes;

  static Library& Get() {
    if (!open) open = std::make_unique<Library>(Files::Content());
    return *open;
  }
  static inline std::unique_ptr<Library> open;

  explicit Library(const Path& folder) : folder(folder) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
      if (file.is_regular_file() && file.path().extension() != ".md") Add(file.path());
  }

  Entry* Find(std::string_view address) {
    auto found = entries.find(address);
    return found == entries.end() ? nullptr : &found->second;
  }

  std::string Name(const Path& file) const { return file.lexically_relative(folder.parent_path()); }

  Json Read(const Path& file) const { return Json::ParseAuthored(Files::Read(file).value(), Name(file)); }

 private:
  void Add(const Path& file) {
    const std::string address = file.stem();
    Entry& entry = entries[address];
    entry.address = address;
    const auto [first, isNew] = entry.files.try_emplace(file.extension(), file);
    if (!isNew) clashes.push_back(fmt::format("{} and {} have the same address", Name(first->second), Name(file)));
    labels[file.parent_path().filename()].emplace(address, file.extension());
  }

  Path folder;
};

struct KnownLoader {
  std::vector<std::string> endings;
  Assets::Loader load;
};
std::map<std::type_index, KnownLoader>& Loaders() {
  static std::map<std::type_index, KnownLoader> loaders;
  return loaders;
}

// --- reading objects and records
//
// They refer to each other, also in circles. So what is referred to is only begun, and completed when the one that was
// asked for is whole. When anything fails, all that was begun is forgotten: whoever asks next gets the error again.

std::vector<Entry*> begun;
std::vector<Entry*> untold;  // settings that haven't heard yet that they are loaded

SceneObject& BeginTree(Entry& entry);
void FinishTree(Entry& entry);
std::shared_ptr<Object> ReadRecord(Entry& entry);
std::shared_ptr<Object> ReadAsset(std::string_view address, const std::type_info& type);

Entry* FindJson(std::string_view address) {
  Entry* entry = Library::Get().Find(address);
  return entry && entry->File(".json") ? entry : nullptr;
}

Entry& NeedTree(const Json& address) {
  if (Entry* entry = FindJson(address.AsText())) return *entry;
  address.Fail(fmt::format("there is no template \"{}\"", address.AsText()));
}

// "Arm/Hand", "../Base"; nullptr when there is nothing.
SceneObject* FollowPath(SceneObject* from, std::string_view path) {
  while (from && !path.empty()) {
    const std::string_view step = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(path.size(), step.size() + 1));
    if (step == ".") continue;
    if (step == "..") {
      from = from->Parent();
      continue;
    }
    const auto children = from->Children();
    const auto child = std::find_if(children.begin(), children.end(), [&](auto* child) { return child->name == step; });
    from = child == children.end() ? nullptr : *child;
  }
  return from;
}

bool Refer(const Type& type, void* reference, SceneObject& target) {
  if (type.refer(reference, &target)) return true;
  for (Component* component : target.Components())
    if (type.refer(reference, component)) return true;
  return false;
}

// Fills a field that names an asset, a template or another object of the same file.
void Resolve(const Json& json, const Type& type, void* field, SceneObject* from) {
  const std::string& name = json.AsText();
  const std::string wanted = SimpleNameOf(*type.element->info);
  if (type.kind == Kind::Shared) {
    const auto asset = ReadAsset(name, *type.element->info);
    if (!asset) json.Fail(fmt::format("there is no {} \"{}\"", wanted, name));
    if (!type.share(field, asset)) json.Fail(fmt::format("\"{}\" is no {}", name, wanted));
    return;
  }
  SceneObject* target = nullptr;
  if (name.starts_with('@')) {
    Entry* entry = FindJson(std::string_view(name).substr(1));
    target = entry ? &BeginTree(*entry) : nullptr;
  } else {
    target = FollowPath(from, name);
  }
  if (!target) json.Fail(fmt::format("there is no object \"{}\"", name));
  if (!Refer(type, field, *target)) json.Fail(fmt::format("\"{}\" has no {}", name, wanted));
}

// Makes the objects of one file.
class TreeReader {
 public:
  TreeReader(Json file) : file(std::move(file)) {}

  SceneObject& Begin(const std::string& address) {
    const Json* base = file.Find("template");
    SceneObject& root = CreateTemplate(address, base ? &Whole(*base) : nullptr);
    SetOwn(root, file);
    return root;
  }

  void Finish(SceneObject& root) {
    SetInner(root, file);
    for (auto& [component, fields] : toFill) {
      const auto resolve = [&, object = component->object](const Json& json, const Type& type, void* field) {
        Resolve(json, type, field, object);
      };
      ReadAuthored(TypeOf(*component), dynamic_cast<void*>(component), *fields, resolve);
    }
  }

 private:
  static const SceneObject& Whole(const Json& address) {
    Entry& entry = NeedTree(address);
    if (entry.progress == Progress::Filling || (entry.progress == Progress::Begun && !entry.tree))
      address.Fail(fmt::format("\"{}\" would contain itself", entry.address));
    BeginTree(entry);
    FinishTree(entry);
    return *entry.tree;
  }

  // What the object itself is. Its components' fields may refer to others, so they wait until all are there.
  void SetOwn(SceneObject& object, const Json& json) {
    for (auto& [member, value] : json.AsObject()) {
      if (member == "name")
        object.name = value.AsText();
      else if (member == "active")
        object.SetActive(value.AsBool());
      else if (member == "position")
        object.SetLocalPosition(ReadVector(value, object.LocalPosition()));
      else if (member == "rotation" && value.IsList())
        object.SetLocalEulerAngles(ReadVector(value, object.LocalEulerAngles()));
      else if (member == "rotation")
        object.SetLocalRotation(float(value.AsNumber()));
      else if (member == "scale" && value.IsList())
        object.SetLocalScale(ReadVector(value, object.LocalScale()));
      else if (member == "scale")
        object.SetLocalScale(float(value.AsNumber()));
      else if (member == "components")
        AddComponents(object, value);
      else if (member != "template" && member != "children" && member != "inside")
        value.Fail(fmt::format("an object has no \"{}\"", member));
    }
  }

  static Vec3 ReadVector(const Json& json, Vec3 vector) {
    ReadAuthored(ValueType<Vec3>(), &vector, json, nullptr);
    return vector;
  }

  void SetInner(SceneObject& object, const Json& json) {
    if (const Json* children = json.Find("children"))
      for (const Json& child : children->AsList()) AddChild(object, child);
    if (const Json* inside = json.Find("inside"))
      for (auto& [path, changes] : inside->AsObject()) {
        SceneObject* target = FollowPath(&object, path);
        if (!target) changes.Fail(fmt::format("there is no object \"{}\"", path));
        if (changes.Find("template")) changes.Fail("an object that is already there can't get another template");
        SetOwn(*target, changes);
        SetInner(*target, changes);
      }
  }

  void AddChild(SceneObject& parent, const Json& json) {
    const Json* base = json.Find("template");
    SceneObject& child = base ? Clone(Whole(*base), &parent) : CreateObject("Object", &parent);
    SetOwn(child, json);
    SetInner(child, json);
  }

  // Several of one class are a list. Those a template brought along are changed, further ones added.
  void AddComponents(SceneObject& object, const Json& json) {
    for (auto& [className, value] : json.AsObject()) {
      const Type* type = FindType(className);
      if (!type || !IsA(*type, typeid(Component))) value.Fail(fmt::format("there is no component \"{}\"", className));
      std::vector<Component*> present;
      for (Component* component : object.Components())
        if (typeid(*component) == *type->info) present.push_back(component);
      const size_t count = value.IsList() ? value.AsList().size() : 1;
      for (size_t i = 0; i < count; ++i)
        toFill.emplace_back(i < present.size() ? present[i] : &object.Add(*type),
                            value.IsList() ? &value.AsList()[i] : &value);
    }
  }

  const Json file;
  std::vector<std::pair<Component*, const Json*>> toFill;
};

SceneObject& BeginTree(Entry& entry) {
  if (entry.tree) return *entry.tree;
  begun.push_back(&entry);
  entry.progress = Progress::Begun;
  entry.reader = std::make_shared<TreeReader>(Library::Get().Read(*entry.File(".json")));
  entry.tree = &entry.reader->Begin(entry.address);
  return *entry.tree;
}

void FinishTree(Entry& entry) {
  if (entry.progress == Progress::Done) return;
  entry.progress = Progress::Filling;
  entry.reader->Finish(*entry.tree);
  entry.reader = nullptr;
  entry.progress = Progress::Done;
}

std::shared_ptr<Object> ReadRecord(Entry& entry) {
  if (entry.record) return entry.record;
  const Json json = Library::Get().Read(*entry.File(".json"));
  const Json& tag = json["$type"];
  const Type* type = FindType(tag.AsText());
  if (!type || IsA(*type, typeid(Tracked))) tag.Fail(fmt::format("there is no record \"{}\"", tag.AsText()));
  Object* record = Create(*type).release();
  auto* settings = dynamic_cast<Settings*>(record);
  if (settings)
    entry.record = std::shared_ptr<Settings>(settings);  // lets services among them find their own pointer
  else
    entry.record.reset(record);
  begun.push_back(&entry);
  ReadAuthored(*type, dynamic_cast<void*>(record), json,
               [](const Json& json, const Type& type, void* field) { Resolve(json, type, field, nullptr); });
  if (settings) untold.push_back(&entry);
  return entry.record;
}

std::shared_ptr<Object> ReadAsset(std::string_view address, const std::type_info& type) {
  Entry* entry = Library::Get().Find(address);
  if (!entry) return nullptr;
  const auto loader = Loaders().find(type);
  if (loader == Loaders().end()) return entry->File(".json") ? ReadRecord(*entry) : nullptr;
  auto& asset = entry->others[type];
  for (const std::string& ending : loader->second.endings)
    if (const Path* file = entry->File(ending); file && !asset) asset = loader->second.load(*file);
  return asset;
}

void Forget(Entry& entry) {
  if (entry.tree) Destroy(*entry.tree);
  entry.tree = nullptr;
  entry.progress = Progress::None;
  entry.reader = nullptr;
  entry.record = nullptr;
}

void TellLoaded() {
  const auto entries = std::exchange(untold, {});
  for (size_t i = 0; i < entries.size(); ++i) try {
      static_cast<Settings&>(*entries[i]->record).OnLoaded();
    } catch (...) {
      for (; i < entries.size(); ++i) Forget(*entries[i]);
      throw;
    }
}

// Reads something with all that it needs.
template <class Read>
auto ReadWhole(const Read& read) {
  try {
    const auto result = read();
    for (size_t i = 0; i < begun.size(); ++i)
      if (begun[i]->tree) FinishTree(*begun[i]);
    begun.clear();
    TellLoaded();
    return result;
  } catch (...) {
    for (Entry* entry : std::exchange(begun, {})) Forget(*entry);
    untold.clear();
    throw;
  }
}

}  // namespace

SceneObject* Assets::Template(std::string_view address) {
  Entry* entry = FindJson(address);
  if (!entry || entry->progress == Progress::Done) return entry ? entry->tree : nullptr;
  return ReadWhole([&] { return &BeginTree(*entry); });
}

std::shared_ptr<Object> Assets::Record(std::string_view address) {
  Entry* entry = FindJson(address);
  if (!entry || entry->record) return entry ? entry->record : nullptr;
  return ReadWhole([&] { return ReadRecord(*entry); });
}

std::shared_ptr<Object> Assets::Load(std::string_view address, const std::type_info& type) {
  return ReadWhole([&] { return ReadAsset(address, type); });
}

std::shared_ptr<const TextAsset> Assets::Text(std::string_view address) {
  Entry* entry = Library::Get().Find(address);
  if (!entry) return nullptr;
  for (const char* ending : {".json", ".txt"})
    if (const Path* file = entry->File(ending); file && !entry->text)
      entry->text = std::make_shared<TextAsset>(entry->address, Files::Read(*file).value());
  return entry->text;
}

SceneObject& Assets::NeedTemplate(std::string_view address) {
  if (SceneObject* found = Template(address)) return *found;
  throw std::runtime_error(fmt::format("There is no template \"{}\"", address));
}

bool Assets::Exists(std::string_view address) { return Library::Get().Find(address); }

void Assets::AddLoader(const std::type_info& type, std::initializer_list<std::string_view> endings, Loader loader) {
  Loaders()[type] = {{endings.begin(), endings.end()}, loader};
}

// --- labels

namespace {

template <class Asset, class Read>
std::vector<Asset> ReadLabel(std::string_view label, std::string_view ending, Read read) {
  std::vector<Asset> found;
  auto& labels = Library::Get().labels;
  if (auto files = labels.find(label); files != labels.end())
    for (auto& [address, fileEnding] : files->second)
      if (fileEnding == ending) found.push_back(read(address));
  return found;
}

}  // namespace

std::vector<SceneObject*> Assets::Templates(std::string_view label) {
  return ReadLabel<SceneObject*>(label, ".json", Template);
}
std::vector<std::shared_ptr<Object>> Assets::Records(std::string_view label) {
  return ReadLabel<std::shared_ptr<Object>>(label, ".json", Record);
}
std::vector<std::shared_ptr<const TextAsset>> Assets::Texts(std::string_view label) {
  return ReadLabel<std::shared_ptr<const TextAsset>>(label, ".json", Text);
}

// --- the whole content

void Assets::Open(const std::filesystem::path& folder) {
  if (Library::open)
    for (auto& [address, entry] : Library::open->entries) Forget(entry);
  Library::open = std::make_unique<Library>(folder);
}

std::vector<std::string> Assets::Check() {
  auto& library = Library::Get();
  std::vector<std::string> errors = library.clashes;
  const auto attempt = [&](auto read) {
    try {
      read();
    } catch (const std::exception& error) {
      errors.push_back(error.what());
    }
  };
  for (auto& [address, entry] : library.entries) {
    if (const Path* file = entry.File(".json"))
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
        if (entry.File(ending)) attempt([&] { entry.others[type] = loader.load(*entry.File(ending)); });
  }
  // What is wrong in one file is met again by all that refer to it, with their own place behind.
  std::sort(errors.begin(), errors.end());
  const auto same = [](const std::string& first, const std::string& next) { return next.starts_with(first); };
  errors.erase(std::unique(errors.begin(), errors.end(), same), errors.end());
  return errors;
}

}  // namespace Engine
