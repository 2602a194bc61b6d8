// Reads everything authored: each file by itself, and the names by which files and code speak of each other.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Resources/resources.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/describe.h"
#include "engine/files.h"
#include "engine/json.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Stats/stat-definitions.h"

namespace Talvero::Ottrel::Commons {
namespace {

using namespace Talvero::Commons;
using testing::IsEmpty;
using Names = std::set<std::string, std::less<>>;

TEST(Content, HasNoMistakes) { EXPECT_THAT(Assets::Check(), IsEmpty()); }

// What is spoken of by plain names, and not by the address of a file of its own.
struct Known {
  std::vector<std::pair<std::string, std::shared_ptr<Object>>> records;  // with their files
  std::vector<std::pair<std::string, SceneObject*>> templates;
  Names addresses, feedbacks, effects, stats, resources, heroes;

  Known() {
    for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Content())) {
      const std::string address = file.path().stem();
      addresses.insert(address);
      if (file.path().extension() != ".json") continue;
      const std::string place = file.path().lexically_relative(Files::Content().parent_path());
      const Json json = Json::ParseAuthored(*Files::Read(file.path()), place);
      if (!json.IsObject()) continue;
      if (json.Find("$type")) {
        records.emplace_back(place, Assets::Record(address));
      } else if (json.Find("components") || json.Find("children") || json.Find("template")) {
        templates.emplace_back(place, Assets::Template(address));
      } else if (const Type* document = FindType(address)) {  // a text, read as the class that it is named after
        records.emplace_back(place, Create(*document));
        ReadAuthored(*document, dynamic_cast<void*>(records.back().second.get()), json,
                     [](const Json& text, const Type&, void*) { text.Fail("nothing can be referred to here"); });
      }
    }
    for (const auto& [place, record] : records) {
      if (const auto* all = dynamic_cast<const FeedbackCollection*>(record.get()))
        for (const auto& feedback : all->feedbacks) feedbacks.insert(feedback.key);
      if (const auto* all = dynamic_cast<const ConfigAssetResourceRepository*>(record.get()))
        for (const auto& resource : all->resources) resources.insert(resource.Id);
      if (const auto* hero = dynamic_cast<const CharacterConfiguration*>(record.get())) heroes.insert(hero->id);
    }
    for (const SceneObject* effect : Assets::Templates(VfxPoolSettings::AssetLabel))
      effects.insert(Assets::Component<PoolableVfx>(effect->name).object->name);
    const StatDefinitionProvider definitions;
    for (const auto& stat : definitions.Get()) stats.insert(stat.Id);
  }
};

// How places look that speak of something: names of fields, or code.
struct Rule {
  std::regex pattern;
  const char* what;
  const Names& known;
};

// Every text below a value, with the name of its field. Assets have files of their own.
void EachText(const Type& type, const void* value, std::string_view field,
              const std::function<void(std::string_view field, const std::string& text)>& visit) {
  if (type.kind == Kind::Text) {
    visit(field, *static_cast<const std::string*>(value));
  } else if (type.kind == Kind::Record) {
    for (const Field& member : type.Fields()) EachText(*member.type, member.In(value), member.name, visit);
  } else if (type.kind == Kind::List || type.kind == Kind::Optional) {
    for (size_t i = 0; i < type.count(value); ++i) EachText(*type.element, type.at(value, i), field, visit);
  } else if (type.kind == Kind::Map) {
    type.each(value, [&](const std::string&, void* element) { EachText(*type.element, element, field, visit); });
  } else if (type.kind == Kind::Shared) {
    const Object* target = type.target(value);
    if (target && !dynamic_cast<const Asset*>(target))
      EachText(TypeOf(*target), dynamic_cast<const void*>(target), field, visit);
  }
}

TEST(Content, SpeaksOnlyOfWhatThereIs) {
  const Known known;
  const Rule rules[] = {
      {std::regex("[Ff]eedback(Key|Name)?$"), "feedback", known.feedbacks},
      {std::regex("[Vv]fx(Key|Visual)?$|(Effect|Indicator|emissionTemplate)Key$"), "effect", known.effects},
      {std::regex("[Ss]tat(Id)?$"), "stat", known.stats},
      {std::regex("[Rr]esourceId$|Currency$"), "resource", known.resources},
      {std::regex("forcedRoster|ForcedCharacterIds|^(Character|OwnerId)$"), "hero", known.heroes},
      {std::regex("Address$"), "file", known.addresses}};
  std::set<std::string> mistakes;  // once for each file
  const auto check = [&](const std::string& place, const Object& object) {
    EachText(TypeOf(object), dynamic_cast<const void*>(&object), "", [&](auto field, const std::string& text) {
      for (const Rule& rule : rules)
        if (!text.empty() && !rule.known.contains(text) && std::regex_search(field.begin(), field.end(), rule.pattern))
          mistakes.insert(fmt::format("{}: there is no {} \"{}\" ({}.{})", place, rule.what, text,
                                      SimpleNameOf(typeid(object)), field));
    });
  };
  for (const auto& [place, record] : known.records) check(place, *record);
  for (const auto& [place, object] : known.templates)
    for (const Ref<Component>& component : object->GetAllInChildren<Component>(Inactive::Include))
      check(place, *component);
  EXPECT_THAT(mistakes, IsEmpty());
}

// Code names things too. Its text is searched for that, because most of it doesn't run in tests.
TEST(Content, HasWhatCodeNames) {
  const Known known;
  const auto layerNames = Layers::Names(AllLayers);
  const Names layers(layerNames.begin(), layerNames.end());
  const Rule rules[] = {{std::regex("Layers::(Find|Mask)\\([^)]*"), "layer", layers},
                        {std::regex("constexpr Id [^;]*"), "stat", known.stats},
                        {std::regex("Play(Feedback(Custom)?|IfThere)\\([^,)]*"), "feedback", known.feedbacks},
                        {std::regex("fx\\w*->(Show|GetPool)\\([^,)]*"), "effect", known.effects},
                        {std::regex("Assets::(Load|Component|NeedTemplate|Template|Record|Text)[^(;]*\\([^,)]*"),
                         "file", known.addresses},
                        {std::regex("PRESENTER\\([^)]*"), "template", known.addresses}};
  const std::regex comment("//.*"), quoted("\"([^\"]*)\"");
  const std::sregex_iterator end;
  const auto root = Files::Content().parent_path();

  std::vector<std::string> mistakes;
  std::map<std::string_view, int> found;
  for (const char* package : {"commons", "ui", "metagame", "game-commons", "gameplay", "app"})
    for (const auto& file : std::filesystem::recursive_directory_iterator(root / package)) {
      if (!file.is_regular_file()) continue;
      const std::string code = std::regex_replace(*Files::Read(file.path()), comment, "");
      for (const Rule& rule : rules)
        for (std::sregex_iterator use(code.begin(), code.end(), rule.pattern); use != end; ++use) {
          const std::string text = use->str();
          for (std::sregex_iterator name(text.begin(), text.end(), quoted); name != end; ++name, ++found[rule.what])
            if (!rule.known.contains((*name)[1].str()))
              mistakes.push_back(fmt::format("{}: there is no {} {}", file.path().lexically_relative(root).string(),
                                             rule.what, name->str()));
        }
    }
  EXPECT_THAT(mistakes, IsEmpty());
  EXPECT_EQ(found.size(), std::size(rules)) << "some calls are written in another way now";
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
