// Reads everything authored: each file by itself, and the names by which files and code speak of each other.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <regex>

#include "commons/Runtime/Engine/config-documents.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/container.h"
#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/lists.h"
#include "game-commons/names.h"
#include "tests/own-data.h"

namespace Talvero::Ottrel::Commons {
namespace {

using namespace Talvero::Commons;
using testing::IsEmpty;

// "./test" runs this one before all others.
TEST(Content, HasNoMistakes) {
  const OwnData player;
  ASSERT_THAT(Assets::Check(), IsEmpty());
  EXPECT_NO_THROW(Scopes::Root()->MakeAll()) << "many lists are read only when the game starts";
}

// They are shown again and again, which only this component can do.
TEST(Content, HasEffectsThatKnowWhenTheyAreOver) {
  for (const SceneObject* effect : Assets::Templates(VfxPoolSettings::AssetLabel))
    EXPECT_NO_THROW(Assets::Component<PoolableVfx>(effect->name));
}

// A text that is named after a class is read as that class.
TEST(Content, HasDocumentsOfTheirClass) {
  for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Content())) {
    const Type* type = file.path().extension() == ".json" ? FindType(file.path().stem().string()) : nullptr;
    if (!type || !Assets::Text(file.path().stem().string())) continue;
    const Json json = Json::ParseAuthored(*Files::Read(file.path()), file.path().filename().string());
    if (!json.IsObject() || json.Find("$type") || json.Find("components") || json.Find("children")) continue;
    const auto document = Create(*type);
    EXPECT_NO_THROW(ReadAuthored(*type, dynamic_cast<void*>(document.get()), json, CheckReference));
  }
}

// The recorded player of the gallery must see all of its pages.
TEST(Content, HasAPlayerForEveryPageOfTheGallery) {
  const std::string played = *Files::Read(Files::Content().parent_path() / "tests/recordings/gallery.jsonl");
  size_t pages = 0;
  for (size_t at = 0; (at = played.find("picture", at)) != std::string::npos; ++at) ++pages;
  EXPECT_GE(pages, Assets::Templates("pages").size());
}

// How places in the code look that speak of something: they begin with a word, which is found much faster.
struct Rule {
  std::string_view word;
  std::regex rest;
  const char* what;
  bool (*known)(std::string_view name);
};

static std::string WithoutComments(std::string code) {
  for (size_t at = 0; (at = code.find("//", at)) != std::string::npos;) code.erase(at, code.find('\n', at) - at);
  return code;
}

static std::vector<std::string> FindUses(const std::string& code, const Rule& rule) {
  std::vector<std::string> uses;
  std::smatch use;
  for (size_t at = 0; (at = code.find(rule.word, at)) != std::string::npos;) {
    at += rule.word.size();
    if (std::regex_search(code.begin() + at, code.end(), use, rule.rest, std::regex_constants::match_continuous))
      uses.push_back(use.str());
  }
  return uses;
}

// Code names things too. Its text is searched for that, because most of it doesn't run in tests.
TEST(Content, HasWhatCodeNames) {
  const auto hasLayer = [](std::string_view name) {
    const auto layers = Layers::Names(AllLayers);
    return IsIn(name, layers);
  };
  const auto isThere = [](std::string_view name) {  // a file, or a folder as the label of all in it
    const std::filesystem::recursive_directory_iterator files(Files::Content());
    return Assets::Exists(name) ||
           std::any_of(begin(files), end(files), [&](auto& file) { return file.path().filename() == name; });
  };
  const Rule rules[] = {
      {"Layers::", std::regex("(Find|Mask)\\([^)]*"), "layer", hasLayer},
      {"constexpr Id ", std::regex("[^;]*"), "stat", Names::Stats::Has},
      {"Play", std::regex("(Feedback(Custom)?|IfThere)\\([^,)]*"), "feedback", Names::Feedbacks::Has},
      {"SeenFtue", std::regex("\\([^)]*"), "tutorial flag", Names::TutorialFlags::Has},
      {"fx", std::regex("\\w*->(Show|GetPool)\\([^,)]*"), "effect", Names::Effects::Has},
      {"Assets::", std::regex("(Load|Component|NeedTemplate|Template|Record|Text)[^(;]*\\([^,)]*"), "file", isThere},
      {"PRESENTER", std::regex("\\(\\w+, \"[^\"]*\""), "template", isThere}};
  const std::regex quoted("\"([^\"]*)\"");
  const std::sregex_iterator end;
  const auto root = Files::Content().parent_path();

  std::vector<std::string> mistakes;
  std::map<std::string_view, int> found;
  for (const char* package : {"commons", "ui", "metagame", "game-commons", "gameplay", "main-menu", "platform", "app"})
    for (const auto& file : std::filesystem::recursive_directory_iterator(root / package)) {
      if (!file.is_regular_file()) continue;
      const std::string code = WithoutComments(*Files::Read(file.path()));
      for (const Rule& rule : rules)
        for (const std::string& text : FindUses(code, rule))
          for (std::sregex_iterator name(text.begin(), text.end(), quoted); name != end; ++name, ++found[rule.what])
            if (!rule.known((*name)[1].str()))
              mistakes.push_back(fmt::format("{}: there is no {} {}", file.path().lexically_relative(root).string(),
                                             rule.what, name->str()));
    }
  EXPECT_THAT(mistakes, IsEmpty());
  EXPECT_EQ(found.size(), std::size(rules)) << "some calls are written in another way now";
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
