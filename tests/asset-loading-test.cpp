/*
 * Checks how content is found and loaded by name, by folder label, as a scene, as a config
 * document and through versioned catalogs. The fixture writes a small content folder and points
 * Assets at it, and the loaders under test come from a scope built with the bindings the tests
 * need. Assets takes in the files when it opens the folder, so a test that writes more of them has
 * to open it again.
 */
#include <gmock/gmock.h>

#include "commons/Runtime/Engine/asset-catalog-bindings.h"
#include "commons/Runtime/Engine/asset-loader.h"
#include "commons/Runtime/Engine/config-documents.h"
#include "commons/Runtime/Engine/content-catalogs.h"
#include "commons/Runtime/Engine/scene-loader.h"
#include "commons/Runtime/Utilities/utility-bindings.h"
#include "engine/application.h"
#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/drawing/render.h"
#include "tests/errors.h"

namespace Talvero::Commons {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;
using testing::ThrowsMessage;
using testing::UnorderedElementsAre;

// Keeps the name of the folder and file it came from, so that a test can tell which catalog's
// entry was loaded.
struct Glass : Asset {
  std::string file;
};

class Lantern : public Component {
 public:
  int candles = 1;
  DESCRIBE(Lantern, (Component), candles)
};
REGISTER(Lantern)

struct LanternPrices {
  int Small = 1, Large = 2;
  DESCRIBE(LanternPrices, (), Small, Large)
};
REGISTER(LanternPrices)

struct AssetLoadingTest : testing::Test {
  AssetLoadingTest() {
    Write("lanterns/red.json", R"({"components": {"Lantern": {"candles": 3}}, "position": [1, 2]})");
    Write("lanterns/green.json", R"({"components": {"Lantern": {}}})");
    Write("lanterns/hook.json", R"({"children": []})");
    Write("Street.json", R"({"children": [{"template": "red"}]})");
    Write("LanternPrices.json", R"({"large": 5})");
    Write("Nothing.json", "null");
    Assets::Open(folder);
  }
  ~AssetLoadingTest() override {
    Scenes::Close();
    // Assets has to turn back to the real content before the folder is removed, or later tests
    // would look for files that are gone.
    Assets::Open(Files::Content());
    std::filesystem::remove_all(folder);
  }
  void Write(const std::string& file, std::string_view text) { Files::Write(folder / file, text); }

  // These fields are set before the constructor's body runs, which needs folder to write to. The
  // loader comes from the scope and therefore has to stay below it.
  const Files::Path folder = Files::Data() / "authored";
  const std::shared_ptr<Scope> scope = Scope::Build(nullptr, [](Builder& builder) {
    Utilities::UtilityBindings::Configure(builder);
    RootAssetCatalogBindings::Configure(builder);
  });
  const std::shared_ptr<IAssetLoader> assets = scope->Get<IAssetLoader>();
};

TEST_F(AssetLoadingTest, TemplatesAreClonedWithOrWithoutAPlaceOfTheirOwn) {
  SceneObject& wall = CreateObject("Wall");
  wall.SetPosition(Vec2(10, 0));
  EXPECT_EQ(assets->Instantiate("red").Position(), Vec3(1, 2, 0));
  // A parent alone leaves the template's place local: 10 + 1 = 11. Keep::World holds it at 1 in
  // the world, and a place passed in is a world place too.
  EXPECT_EQ(assets->Instantiate<Lantern>("red", &wall).object->Position(), Vec3(11, 2, 0));
  EXPECT_EQ(assets->Instantiate<Lantern>("red", &wall, Keep::World).object->Position(), Vec3(1, 2, 0));
  EXPECT_EQ(assets->Instantiate("red", Vec3(7, 8, 9), 90, &wall).Position(), Vec3(7, 8, 9));

  // Changes the template itself and not a clone, so clones made afterwards have 4 candles instead
  // of 3.
  assets->LoadComponent<Lantern>("red").candles = 4;
  EXPECT_EQ(assets->Instantiate<Lantern>("red").candles, 4);
  EXPECT_THAT([&] { assets->Instantiate<Lantern>("hook"); },
              ThrowsMessage<std::runtime_error>("Template \"hook\" has no Lantern"));
  EXPECT_THROW(assets->Instantiate("blue"), std::runtime_error);
}

TEST_F(AssetLoadingTest, ALabelGivesAllThatFit) {
  // Green comes before red, although red was written first, and hook is passed over because it has
  // no Lantern. An unknown label gives an empty list and no error.
  EXPECT_THAT(assets->LoadAssets<Lantern>("lanterns"),
              ElementsAre(&assets->LoadComponent<Lantern>("green"), &assets->LoadComponent<Lantern>("red")));
  EXPECT_THAT(assets->LoadAssets<Lantern>("lamps"), IsEmpty());

  Write("lamps/shade.svg", "<svg width=\"8\" height=\"8\"/>");
  Write("lamps/bulb.svg", "<svg width=\"8\" height=\"8\"/>");
  Write("lamps/glow.json", R"({"$type": "Material", "effect": "Glow"})");
  Write("lamps/post.json", R"({"children": []})");
  Write("lamps/notes.json", "[]");
  Assets::Open(folder);
  // The label holds sprites, a material, a template and a bare list. Asking for one type leaves
  // out the others without failing on them.
  EXPECT_THAT(assets->LoadAssets<Sprite>("lamps"),
              ElementsAre(Assets::Load<Sprite>("bulb"), Assets::Load<Sprite>("shade")));
  EXPECT_THAT(assets->LoadAssets<Material>("lamps"), ElementsAre(Assets::Load<Material>("glow")));
}

TEST_F(AssetLoadingTest, ASceneIsLoadedWithItsTimeTaken) {
  const Task<> load = scope->Get<ISceneLoader>()->LoadSceneAsync("Street");
  // The scene takes over at the end of the frame, so the task is still open until then.
  EXPECT_FALSE(load.IsDone());
  Scenes::EndFrame();
  EXPECT_TRUE(load.IsDone());
  // Street has no Lantern of its own; the three candles come from the red template.
  EXPECT_EQ(Find<Lantern>()->candles, 3);
  const auto& lines = scope->Get<Utilities::LoadingRecords>()->lines;
  // Stops after the point because the measured time varies. It does expect loading to take less
  // than a second.
  EXPECT_THAT(lines, ElementsAre(StartsWith("Load time for scene Street: 0.")));

  const Task<> failing = scope->Get<ISceneLoader>()->LoadSceneAsync("Nowhere");
  // The call itself does not throw: the task keeps the failure until its result is asked for. No
  // time is recorded for a failed load, so the list still has one line.
  EXPECT_THROW(failing.Result(), std::runtime_error);
  EXPECT_EQ(lines.size(), 1);
}

TEST_F(AssetLoadingTest, ADocumentIsReadOnceByAddress) {
  AddressableConfigProvider<LanternPrices> prices;
  const auto first = prices.Get("LanternPrices");
  // The file gives no value for this field, so the default stays.
  EXPECT_EQ(first->Small, 1);
  EXPECT_EQ(first->Large, 5);
  // The same pointer, not an equal copy: the provider keeps what it has read.
  EXPECT_EQ(prices.Get("LanternPrices"), first);
  EXPECT_THAT([&] { prices.Get("Missing"); },
              ThrowsMessage<std::runtime_error>("Config with address Missing not found"));
  EXPECT_THAT([&] { prices.Get("Nothing"); }, ThrowsMessage<std::runtime_error>(HasSubstr("Nothing")));
}

TEST_F(AssetLoadingTest, ContentThatCameLaterStandsInForOlder) {
  // Uses the path alone and never opens the file, so the .glass files named in the catalogs need
  // not exist.
  Assets::AddLoader<Glass>({".glass"}, [](const Files::Path& file) -> std::shared_ptr<Object> {
    auto glass = std::make_shared<Glass>();
    glass->file = file.parent_path().filename() / file.filename();
    return glass;
  });
  const Files::Path installed = folder / "installed/Content" / Application::Version() / "Android",
                    persistent = folder / "persistent";
  // Catalog entries are relative to the catalog's own folder, so a.glass becomes 3/a.glass. Both
  // catalogs have a pane, but 3 alone has old.
  Files::Write(installed / "lanterns/3/lantern_catalog.json", R"({"pane": "a.glass", "old": "b.glass"})");
  Files::Write(installed / "lanterns/12/lantern_catalog.json", R"({"pane": "c.glass"})");
  InstalledContentCatalogs catalogs(folder / "installed", persistent);
  const CatalogInfo third{"lanterns", 3, "lantern_catalog.json"}, twelfth{"lanterns", 12, "lantern_catalog.json"};
  EXPECT_THAT(catalogs.GetExistingCatalogs(), IsEmpty());
  EXPECT_THAT(catalogs.GetNewlyAvailableCatalogs(), UnorderedElementsAre(third, twelfth));
  // Fetching moves a catalog from the new ones to the existing ones. Fetching it a second time is
  // an error and does not pass silently.
  catalogs.FetchCatalog(third);
  EXPECT_THAT(catalogs.GetExistingCatalogs(), ElementsAre(third));
  EXPECT_THAT(catalogs.GetNewlyAvailableCatalogs(), ElementsAre(twelfth));
  EXPECT_THROW(catalogs.FetchCatalog(third), std::filesystem::filesystem_error);
  catalogs.FetchCatalog(twelfth);

  auto& loaded = scope->Get<LoadedCatalogs>()->catalogs;
  for (const CatalogInfo& info : {third, twelfth}) loaded.emplace_back(info, catalogs.LoadCatalog(info));
  const auto newest = scope->Get<VersionedAssetLoader>();
  // The higher number wins, compared as a number: as text, 3 would come after 12. What the newest
  // catalog lacks is taken from an older one, and a name found in none throws.
  EXPECT_EQ(newest->Load(AssetReference<Glass>{"pane"})->file, "12/c.glass");
  EXPECT_EQ(newest->Load(AssetReference<Glass>{"old"})->file, "3/b.glass");
  EXPECT_THROW(newest->Load(AssetReference<Glass>{"new"}), std::out_of_range);

  // Another catalog with the same number 12 also has a pane. The one loaded first keeps its place
  // and the clash is reported as one error. The loader was fetched before this entry was added, so
  // it reads the shared list anew on loading.
  loaded.emplace_back(CatalogInfo{"lamps", 12, "lamp_catalog.json"}, ResourceLocator{{"pane", "d.glass"}});
  EXPECT_EQ(newest->Load(AssetReference<Glass>{"pane"})->file, "12/c.glass");
  EXPECT_EQ(TakeErrors(), 1);
}

}  // namespace
}  // namespace Talvero::Commons
