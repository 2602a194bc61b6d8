#include "engine/drawing/render.h"

#include <SDL2/SDL_image.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <regex>

#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/drawing/painters.h"
#include "engine/drawing/sight.h"
#include "engine/drawing/surroundings.h"
#include "engine/time.h"
#include "engine/window.h"

namespace RenderTests {
using namespace Engine;
using testing::ElementsAre;

static std::vector<std::string> drawn;

// Tells when it is drawn instead of showing anything.
class Painter : public Renderer {
 public:
  Box LocalBounds() const override { return Box::Around({0, 0}, {1, 1}); }
  void Draw(DrawList&) override { drawn.push_back(object->name); }
  DESCRIBE(Painter, (Renderer))
};
REGISTER(Painter)

class Screen : public Renderer {
 public:
  std::shared_ptr<Texture> texture;
  Box LocalBounds() const override { return Box::Around({0, 0}, {4, 4}); }
  void Draw(DrawList& list) override { list.AddBox({texture.get()}, {{0, 0}, {1, 1}}, LocalBounds()); }
  DESCRIBE(Screen, (Renderer))
};
REGISTER(Screen)

class Curtain : public Renderer {
 public:
  Box box;
  std::array<uint32_t, 6> triangles{0, 1, 2, 0, 2, 3};
  Box LocalBounds() const override { return box; }
  void Draw(DrawList& list) override {
    const Corner corners[] = {
        {.point = box.min}, {.point = {box.max.x, box.min.y}}, {.point = box.max}, {.point = {box.min.x, box.max.y}}};
    list.AddTriangles({}, corners, triangles);
  }
  DESCRIBE(Curtain, (Renderer))
};
REGISTER(Curtain)

class RenderTest : public testing::Test {
 protected:
  Camera& camera = CreateObject("MainCamera").Add<Camera>();
  ~RenderTest() override {
    Graphics::SetScreenEffect(nullptr);
    Scenes::Close();
  }

  SceneObject& Paint(std::string_view name, float z = 0, int order = 0, SceneObject* parent = nullptr) {
    SceneObject& object = CreateObject(name, parent);
    object.SetPosition(Vec3(0, 0, z));
    object.Add<Painter>().order = order;
    return object;
  }

  std::vector<std::string> Seen() {
    drawn.clear();
    Sight sight;
    DrawList list;
    sight.Look(camera);
    sight.Draw(list);
    return drawn;
  }
};

TEST_F(RenderTest, LaterOrdersThenNearerThenLaterSiblingsCoverTheOthers) {
  Paint("second sibling", 0);
  SceneObject& parent = Paint("third sibling", 0);
  Paint("its child", 0, 0, &parent);
  Paint("near", -1);
  Paint("far", 5);
  Paint("far, but ordered to the front", 5, 1);
  EXPECT_THAT(Seen(), ElementsAre("far", "second sibling", "third sibling", "its child", "near",
                                  "far, but ordered to the front"));
}

TEST_F(RenderTest, ASortingGroupStaysTogether) {
  SceneObject& hero = CreateObject("Hero");
  hero.SetPosition(Vec3(0, 0, 1));
  hero.Add<SortingGroup>();
  Paint("hat", -9, 0, &hero);
  Paint("head", 3, 0, &hero);
  Paint("behind the hero", 2);
  Paint("before the hero", 0);
  EXPECT_THAT(Seen(), ElementsAre("behind the hero", "head", "hat", "before the hero"));
  hero.Get<SortingGroup>()->order = 1;
  EXPECT_THAT(Seen(), ElementsAre("behind the hero", "before the hero", "head", "hat"));
}

TEST_F(RenderTest, ACameraSkipsWhatItCannotSee) {
  Paint("here");
  Paint("outside").SetPosition(Vec2(100, 0));
  Paint("on another layer").SetLayer(3);
  Paint("switched off").SetActive(false);
  Paint("disabled").Get<Painter>()->SetEnabled(false);
  Paint("clear").Get<Painter>()->color.a = 0;
  camera.layers = ~LayerMask::Of(3);
  EXPECT_THAT(Seen(), ElementsAre("here"));
}

// --- what becomes one call

TEST(DrawListTest, NeighboursThatLookTheSameAreDrawnInOneCall) {
  const Box whole{{0, 0}, {1, 1}};
  Material cracked, alsoCracked, broken;
  for (Material* material : {&cracked, &alsoCracked, &broken}) material->effect = MaterialEffect::Damage;
  broken.SetFloat("_DamageValue", 1);

  DrawList list;
  list.Clear({0, 0}, 0.01f);
  auto add = [&](const Material* material) {
    list.material = material;
    list.AddBox({}, whole, whole);
    return list.Batches().size();
  };
  EXPECT_EQ(add(nullptr), 1);
  EXPECT_EQ(add(nullptr), 1);
  EXPECT_EQ(add(&cracked), 2);
  EXPECT_EQ(add(&alsoCracked), 2);
  EXPECT_EQ(add(&broken), 3);
  list.clip = whole;
  EXPECT_EQ(add(&broken), 4);
}

// --- text

class TextTest : public RenderTest {
 protected:
  Text& text = CreateObject("Text").Add<Text>();
  Vec2 SizeOf(std::string words) {
    text.text = std::move(words);
    return text.TextSize();
  }
};

TEST_F(TextTest, TagsChangeLettersAndTakeNoRoom) {
  const Vec2 plain = SizeOf("250 gold");
  EXPECT_GT(plain.x, 1);
  EXPECT_EQ(plain.y, 1);
  EXPECT_EQ(SizeOf("<color=#FFD040>250</color> <link=shop>gold</link>"), plain);
  EXPECT_GT(SizeOf("<b>250 gold</b>").x, plain.x);
  EXPECT_EQ(SizeOf("<size=2>250 gold</size>"), plain * 2.0f);
  for (const char* words : {"250 <3", "<colour=red>", "<color=red>", "a < b > c"})
    EXPECT_GT(SizeOf(words).x, SizeOf("250").x) << words;
  EXPECT_EQ(SizeOf("∞").x, SizeOf("\u221e").x);
}

TEST_F(TextTest, WrapsBetweenWordsAndShrinksWhenAsked) {
  const float width = SizeOf("one two").x;
  text.box = Box::Around({0, 0}, {width * 1.01f, 1.5f});
  EXPECT_EQ(SizeOf("one two one two one two").y, 3);
  EXPECT_EQ(SizeOf("one two\none two").y, 2);
  EXPECT_EQ(SizeOf("").y, 1);
  text.fit = true;
  const Vec2 fitting = SizeOf("one two one two one two");
  EXPECT_LE(fitting.x, text.box.Size().x);
  EXPECT_LE(fitting.y, text.box.Size().y);
  EXPECT_GT(fitting.y, 1);
}

TEST_F(TextTest, FindsTheLinkUnderAPoint) {
  text.align = Align::Left;
  const float before = SizeOf("see ").x, all = SizeOf("see <link=terms>terms</link> here").x;
  EXPECT_EQ(text.LinkAt({before + 0.3f, 0}), "terms");
  EXPECT_EQ(text.LinkAt({before + 0.3f, 0.8f}), "");
  EXPECT_EQ(text.LinkAt({0.2f, 0}), "");
  EXPECT_EQ(text.LinkAt({all - 0.2f, 0}), "");
}

// --- pictures

class PictureTest : public RenderTest {
 protected:
  const Files::Path folder = Files::Data() / "pictures";
  const Color red{1, 0, 0}, blue{0, 0, 1}, green{0, 1, 0};

  PictureTest() {
    std::filesystem::create_directories(folder);
    Window::SetSize({200, 100});
    Window::StartDrawing();
    camera.background = blue;
  }

  std::shared_ptr<Sprite> Square(const std::string& attributes = "") {
    Files::Write(folder / "square.svg", fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200"
      viewBox="0 0 2 2" {}><path d="M0 0h2v2h-2z" fill="#ff0000"/></svg>)",
                                                    attributes));
    return Sprite::FromFile(folder / "square.svg");
  }

  SpriteRenderer& Show(std::shared_ptr<Sprite> sprite, Vec2 position = {0, 0}) {
    SceneObject& object = CreateObject("Shown");
    object.SetPosition(position);
    auto& renderer = object.Add<SpriteRenderer>();
    renderer.sprite = std::move(sprite);
    return renderer;
  }

  void Draw() {
    Graphics::DrawFrame();
    Graphics::SavePicture(folder / "frame.png");
    SDL_Surface* read = IMG_Load((folder / "frame.png").c_str());
    SDL_FreeSurface(frame);
    frame = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(read);
  }

  // Of the world: the view is 20 wide and 10 high around 0, 0.
  Color At(Vec2 world) {
    const Vec2 pixel = camera.WorldToScreen(world);
    const uint8_t* bytes = static_cast<uint8_t*>(frame->pixels) + int(pixel.y) * frame->pitch + int(pixel.x) * 4;
    return {float(bytes[0]) / 255, float(bytes[1]) / 255, float(bytes[2]) / 255};
  }

  ~PictureTest() override { SDL_FreeSurface(frame); }
  SDL_Surface* frame = nullptr;
};

TEST_F(PictureTest, LettersThatNobodySeesGiveTheirRoomBack) {
  Text& text = CreateObject("Text").Add<Text>();
  text.text = "Drenwick! Play Hugo";
  DrawList list;
  const auto before = double(TextureBytes());
  for (int size = 0; size < 60; ++size) {
    text.size = 2 + 0.05f * float(size);
    for (int frame = 0; frame < 30; ++frame) {
      Time::BeginFrame(0.02);
      if (frame > 2) continue;
      list.Clear({0, 0}, 0.01f);
      list.Add(text);
      Painters::Await();
    }
  }
  EXPECT_LT(double(TextureBytes()) - before, 44e6)
      << "ten pages are there from the start; all sizes together take twice as many";
}

TEST_F(PictureTest, ASpriteCoversItsOwnSizeAroundItsPivot) {
  Show(Square(R"(data-pivot="0 1")"));
  Draw();
  EXPECT_EQ(At({0.15f, -0.15f}), red);
  EXPECT_EQ(At({1.85f, -1.85f}), red);
  EXPECT_EQ(At({2.15f, -0.15f}), blue);
  EXPECT_EQ(At({0.15f, 0.15f}), blue);
}

TEST_F(PictureTest, ASpriteMayBeWiderThanTheWindow) {
  Show(Square(), {-5, 0});
  Draw();
  Show(Square(), {151, 0}).object->SetLocalScale(150);
  Draw();
  EXPECT_EQ(At({-3, 0}), blue);
  EXPECT_EQ(At({3, 3}), red);
}

TEST_F(PictureTest, WhatMovesLeavesNothingBehind) {
  SpriteRenderer& square = Show(Square());
  Show(Square(), {0, 3});
  for (const float x : {-5.0f, 5.0f}) {
    Time::BeginFrame(0.02);
    square.object->SetPosition(Vec2(x, 0));
    Draw();
  }
  EXPECT_EQ(At({-5, 0}), blue);
  EXPECT_EQ(At({5, 0}), red);
  EXPECT_EQ(At({0.75f, 3}), red);

  Time::BeginFrame(0.02);
  camera.object->SetPosition(Vec2(0.5f, 0));
  Draw();
  EXPECT_EQ(At({0.75f, 3}), red);
  EXPECT_EQ(At({-0.75f, 3}), red);
  EXPECT_EQ(At({-1.25f, 3}), blue);
}

TEST_F(PictureTest, OnlyWhatIsWhollyCoveredIsLeftOut) {
  Show(Square(), {-8, 0});
  Curtain& curtain = CreateObject("Curtain").Add<Curtain>();
  const std::array<uint32_t, 6> square{0, 1, 2, 0, 2, 3}, asShapesAre{3, 0, 1, 3, 1, 2},
      openOnTheLeft{0, 1, 2, 1, 2, 3};
  const struct {
    float left, alpha;
    std::array<uint32_t, 6> triangles{0, 1, 2, 0, 2, 3};
    float redSeen;
    int drawCalls;
  } cases[] = {{-10, 1, square, 0, 0},
               {-10, 1, asShapesAre, 0, 0},
               {-10, 1, openOnTheLeft, 1, 2},
               {-10, 0.5f, square, 0.5f, 2},
               {-5, 1, square, 1, 2}};
  for (const auto& [left, alpha, triangles, redSeen, drawCalls] : cases) {
    curtain.box = {{left, -5}, {10, 5}};
    curtain.triangles = triangles;
    curtain.color = green.WithAlpha(alpha);
    Draw();
    EXPECT_NEAR(At({-8, 0}).r, redSeen, 0.01f) << left << " " << alpha;
    EXPECT_NEAR(At({8, 0}).g, alpha, 0.01f) << left << " " << alpha;
    EXPECT_LE(Graphics::DrawCalls(), drawCalls) << left << " " << alpha;
  }
}

TEST_F(PictureTest, HazeLiesOverAWholeBackground) {
  Curtain& curtain = CreateObject("Curtain").Add<Curtain>();
  curtain.box = {{-10, -5}, {10, 5}};
  curtain.color = green;
  curtain.object->SetPosition(Vec3(0, 0, 50));
  Graphics::Around() = {.Fog = true, .FogColor = red, .FogEnd = 100};
  Draw();
  Graphics::Around() = {};
  EXPECT_NEAR(At({0, 0}).r, 0.5f, 0.01f);
}

TEST_F(PictureTest, LargePicturesLookTheSameInPieces) {
  for (const bool isSilhouette : {false, true}) {
    Files::Write(folder / "hill.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="600" height="300">
      <path d="M0 200L300 20L600 200V300H0z" fill="#40c080"/>
      <path d="M0 250h600v50h-600z" fill="#203060" fill-opacity="0.5"/></svg>)");
    SpriteRenderer& hill = Show(Sprite::FromFile(folder / "hill.svg"), {0.3f, 0.2f});
    hill.mode = DrawMode::Tiled;
    hill.size = {17, 8};
    hill.color = {0.9f, 0.8f, 0.7f, 0.8f};
    if (isSilhouette) hill.OwnMaterial().effect = MaterialEffect::Silhouette;
    Draw();
    SDL_Surface* whole = std::exchange(frame, nullptr);  // there are no pieces before it was drawn
    Draw();
    int most = 0;
    for (int i = 0; i < frame->pitch * frame->h; ++i)
      most =
          std::max(most, std::abs(static_cast<uint8_t*>(frame->pixels)[i] - static_cast<uint8_t*>(whole->pixels)[i]));
    SDL_FreeSurface(whole);
    EXPECT_LE(most, 2);
    Destroy(*hill.object);
    Scenes::EndFrame();
  }
}

// A tunnel's, for example: what lies in it would float, or sink in.
TEST_F(PictureTest, ALongSlopeOfRoundGroundIsSeenWhereItsColliderIs) {
  ShapeRenderer& ground = CreateObject("Ground").Add<ShapeRenderer>();
  ground.paths = {{{-9, -4.5f}, {9, -4.5f}, {9, -3}, {-2, 3}, {-9, 3}}};
  ground.surface = std::make_shared<Surface>();
  ground.surface->fill = red;
  ground.surface->edgeWidth = 0;
  ground.surface->round = true;
  Draw();
  EXPECT_EQ(At({0.6f, 1.2f}), red);
  EXPECT_EQ(At({0.9f, 1.8f}), blue);
}

TEST_F(PictureTest, CutMasksTakeAwayOnlyWhatTheyName) {
  SpriteRenderer& ground = Show(Square());
  Show(Square(), {5, 0});
  SceneObject& holes = CreateObject("Holes");
  holes.Add<CutMask>().cuts = {&ground};
  for (const float x : {0.5f, 5.5f}) Show(Square(), {x, 0}).object->SetParent(&holes);
  Draw();
  EXPECT_EQ(At({-0.75f, 0}), red);
  EXPECT_EQ(At({0, 0}), blue);
  EXPECT_EQ(At({5, 0}), red);
  EXPECT_EQ(At({6.25f, 0}), blue);
}

TEST_F(PictureTest, ACameraDrawsIntoATextureThatAnotherOneShows) {
  auto& inner = CreateObject("Portrait").Add<Camera>();
  inner.target = Texture::Target(64, 64);
  inner.halfHeight = 2;
  inner.background = green;
  inner.layers = LayerMask::Of(5);
  Show(Square(), {0, 1}).object->SetLayer(5);
  camera.layers = ~inner.layers;

  CreateObject("Screen").Add<Screen>().texture = inner.target;
  Draw();
  EXPECT_EQ(At({0, 1}), red);
  EXPECT_EQ(At({0, -1}), green);
  EXPECT_EQ(At({3, 0}), blue);
}

TEST_F(PictureTest, AScreenEffectChangesTheWholeFrame) {
  Show(Square());
  auto grey = std::make_shared<Material>();
  grey->effect = MaterialEffect::Saturation;
  Graphics::SetScreenEffect(grey);
  Draw();
  for (const Vec2 place : {Vec2(0, 0), Vec2(5, 0)}) {
    EXPECT_EQ(At(place).r, At(place).g);
    EXPECT_EQ(At(place).g, At(place).b);
  }
  EXPECT_NE(At({0, 0}), At({5, 0}));
}

TEST_F(PictureTest, ABrokenPictureIsAnErrorThatNamesTheFile) {
  const std::pair<const char*, const char*> cases[] = {
      {R"(<svg width="10" height="ten"/>)", "height=\"ten\""},
      {R"(<svg width="10" height="10" data-pivot="0.5"/>)", "data-pivot"},
      {R"(<svg width="0" height="10"/>)", "greater than 0"},
      {R"(<svg width="9" height="9"><pth d="M0 0h9"/></svg>)", "<pth>"},
      {R"(<svg width="9" height="9"><svg/></svg>)", "<svg>"},
      {"<svg width=\"9\" height=\"9\">\n<g>\n</svg>", "broken.svg:3: </svg>"},
      {"<svg width=\"9\" height=\"9\">\n<path d=\"M0 0", "broken.svg:2: the file is cut off"},
      {"<svg width=\"9\" height=\"9\">\n<g></g>\n", "<svg> has no end"},
  };
  for (const auto& [svg, problem] : cases) {
    Files::Write(folder / "broken.svg", svg);
    try {
      Sprite::FromFile(folder / "broken.svg");
      ADD_FAILURE() << svg;
    } catch (const std::exception& error) {
      EXPECT_THAT(error.what(), testing::AllOf(testing::HasSubstr("broken.svg"), testing::HasSubstr(problem)));
    }
  }
  EXPECT_ANY_THROW(Sprite::FromFile(folder / "missing.svg"));
}

// What the library for pictures leaves out, draws grey or draws flat, without telling anybody.
std::smatch FindNotDrawn(const std::string& svg) {
  static const std::regex notDrawn(
      R"(mix-blend-mode|paint-order)"
      R"(|(fill|stroke|stop-color)(="|: *)(?!none|red|green|blue|yellow|cyan|magenta|black|gr[ae]y|white|rgb\(|url\()[a-z]+)"
      R"(|<(linear|radial)Gradient(?![^>]*(userSpaceOnUse|%))[^>]* [xycr][12]?=)");
  std::smatch found;
  std::regex_search(svg, found, notDrawn);
  return found;
}

TEST(Content, PicturesHoldOnlyWhatIsDrawn) {
  for (const std::string wrong :
       {"fill=\"orange\"", "style=\"stroke: hsl(1, 2%, 3%)\"", "<linearGradient id=\"a\" x1=\"0\" x2=\"1\">"})
    EXPECT_FALSE(FindNotDrawn(wrong).empty()) << wrong;

  for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Content())) {
    if (file.path().extension() != ".svg") continue;
    const std::string svg = Files::Read(file.path()).value();
    const std::smatch found = FindNotDrawn(svg);
    EXPECT_TRUE(found.empty()) << file.path().filename().string() << ":"
                               << std::count(svg.cbegin(), found[0].first, '\n') + 1 << ": \"" << found.str()
                               << "\" isn't drawn as it is meant; content/README.md tells what is";
  }
}

}  // namespace RenderTests
