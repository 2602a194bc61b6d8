// Which skills come up, and what becomes of the one that is picked.
#include <gmock/gmock.h>

#include "commons/Runtime/Utilities/Numerics/random.h"
#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/window.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "gameplay/Runtime/Analytics/skill-codes.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Skills/UI/collected-skills.h"
#include "gameplay/Runtime/Skills/UI/skill-selection-screen.h"
#include "gameplay/Runtime/Skills/skill-flights.h"
#include "tests/in-a-room.h"
#include "tests/in-the-range.h"
#include "tests/make.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAre;

struct Catalogue final : virtual Service, IVersionedConfigProvider<SkillCollection> {
  SkillCollection skills;
  std::vector<SkillCollection> Get(const Version&) const override { return {skills}; }
};

struct ForcedHeroes final : virtual Service, IFtueForcedCharacterProvider {
  std::vector<std::string> heroes;
  std::vector<std::string> GetForcedCharacters() const override { return heroes; }
};

struct SkillOffers : testing::Test {
  Skill& Add(const std::string& id, Rarity rarity = Rarity::Common, float weight = 1) {
    Skill& skill = catalogue->skills.Skills.emplace_back();
    skill.Id = id;
    skill.Enabled = true;
    skill.Metadata.Rarity = rarity;
    skill.Metadata.PoolWeights = {{SkillPool::Xp, weight}};
    return skill;
  }
  void Draws(std::vector<SkillRarityWeight> rarities) { world->poolWeights = {{{SkillPool::Xp, 3, rarities}}}; }

  std::vector<std::string> Offer(int drawsBefore = 0, const std::vector<std::string>& refused = {}) const {
    const auto skills = Make<SkillCollectionProvider>(catalogue);
    const auto provider = Make<SkillSelectionProvider>(run, world, forced, random, skills, Make<SkillTracker>(run));
    std::vector<OfferedSkill> known;
    for (const std::string& id : refused) known.push_back({skills->Get().Find(id)});
    std::vector<std::string> ids;
    for (const OfferedSkill& offered : provider->GetNextSkillSelection(SkillPool::Xp, drawsBefore, known))
      ids.push_back(offered.Skill->Id + (offered.IsRecommended ? "!" : ""));
    return ids;
  }

  std::shared_ptr<Catalogue> catalogue = std::make_shared<Catalogue>();
  std::shared_ptr<ActiveRun> run = std::make_shared<ActiveRun>();
  std::shared_ptr<WorldConfiguration> world = std::make_shared<WorldConfiguration>();
  std::shared_ptr<ForcedHeroes> forced = std::make_shared<ForcedHeroes>();
  std::shared_ptr<RoomRngContext> random = std::make_shared<RoomRngContext>(RandomFactory().Create(7));
};

TEST_F(SkillOffers, TakeALowerRarityWhenOneHasNothingLeft) {
  Add("rare", Rarity::Rare);
  Add("common");
  Add("legendary", Rarity::Legendary);
  Draws({{Rarity::Epic, 1}});
  EXPECT_THAT(Offer(), ElementsAre("rare", "common")) << "the third card is missing";
}

TEST_F(SkillOffers, LeaveOutWhatMayNotBePicked) {
  Add("switched off").Enabled = false;
  Add("weightless", Rarity::Common, 0);
  Add("of another pool").Metadata.PoolWeights = {{SkillPool::Heals, 1}};
  Add("picked often enough").Metadata.DrawCount = 2;
  Add("picked once of two").Metadata.DrawCount = 2;
  Add("needs what is missing").Metadata.Constraints.RequiredSkills = {"missing"};
  Add("kept out").Metadata.Constraints.BlockedBySkills = {"picked once of two"};
  Add("of an absent hero").CharacterOperations.CharacterId = "bamboo";
  Add("of a hero").CharacterOperations.CharacterId = "carrot";
  run->SelectedSkills = {{"picked often enough", 2}, {"picked once of two", 1}};
  run->Deck.Cards = {{"carrot"}};
  Draws({{Rarity::Common, 1}});
  EXPECT_THAT(Offer(), UnorderedElementsAre("picked once of two", "of a hero"));

  forced->heroes = {"bamboo"};
  EXPECT_THAT(Offer(), UnorderedElementsAre("picked once of two", "of an absent hero"));
}

TEST_F(SkillOffers, BringRefusedOnesAgainOnlyWhenNothingElseIsLeft) {
  for (const char* id : {"a", "b", "c", "d", "e", "f"}) Add(id);
  Draws({{Rarity::Common, 1}});
  EXPECT_THAT(Offer(0, {"a", "c", "e"}), UnorderedElementsAre("b", "d", "f"));
  EXPECT_THAT(Offer(0, {"a", "b", "c", "d"}), testing::IsSupersetOf({"e", "f"}));
  EXPECT_EQ(Offer(0, {"a", "b", "c", "d"}).size(), 3u);
}

TEST_F(SkillOffers, BeginWithWhatIsGuaranteed) {
  for (int i = 0; i < 20; ++i) Add(std::to_string(i), Rarity::Common, 100);
  Add("sure", Rarity::Common, 0).Metadata.PoolWeights[0].Guaranteed = true;
  Draws({{Rarity::Common, 1}});
  EXPECT_EQ(Offer().front(), "sure");
}

TEST_F(SkillOffers, FollowThePlanOfTheWorldAsLongAsThereIsOne) {
  Add("planned").Enabled = false;
  Add("other");
  Draws({{Rarity::Common, 1}});
  world->curatedSkills = {{SkillPool::Xp, {{{"planned", "unknown"}, "planned"}}}};
  EXPECT_THAT(Offer(0), ElementsAre("planned!"));
  EXPECT_THAT(Offer(1), ElementsAre("other"));
  world->poolWeights = {};
  EXPECT_THROW(Offer(1), std::logic_error);
}

struct Modifiers final : virtual Service, IModifierConsumer {
  void ConsumeModifier(std::shared_ptr<const IModifier> modifier) override { consumed.push_back(modifier); }
  std::vector<std::shared_ptr<const IModifier>> consumed;
};

TEST(PickedSkill, ChangesTheRun) {
  const auto run = std::make_shared<ActiveRun>();
  run->SelectedSkills = {{"fast", 1}};
  const auto earlier = std::make_shared<IntStatModifier>("max_health", 5);
  run->ActiveModifiers = {earlier};
  const auto bus = std::make_shared<StatModifierMessageBus>();
  int told = 0;
  bus->OnModified("attack_power", "").Add(*bus, [&](const StatModifier&) { ++told; });
  const auto tracker = Make<SkillTracker>(run);
  const auto stats = Make<SkillStatModifierProvider>(run, bus);
  const auto operations = std::make_shared<ParameterController>(run);
  const auto modifiers = std::make_shared<Modifiers>();
  const auto executions = std::make_shared<AbilityExecutionQueue>();

  Skill skill;
  skill.Id = "fast";
  const auto attack = std::make_shared<IntStatModifier>("attack_power", 3);
  const auto size = std::make_shared<FloatStatModifier>("character_size", 1, StatModifierOperation::Additive, "carrot");
  skill.StatModifiers.Modifiers = {attack, size};
  const auto faster = std::make_shared<FloatParameterOperation>();
  faster->key = "set_speed_linear_speed";
  faster->value = 4;
  skill.CharacterOperations.Operations = {faster};  // for the hero whose stat it changes
  skill.Modifiers = {std::make_shared<RoomHasWind>()};
  skill.Abilities.resize(2);
  skill.Abilities[1].duration = 2.0f;
  const auto selector = Make<SkillSelector>(tracker, stats, operations, modifiers, executions);
  selector->OnRoomDisplayed({});
  selector->OnSkillSelected(skill);

  EXPECT_EQ(tracker->GetDrawCount("fast"), 2);
  EXPECT_THAT(stats->Get(), ElementsAre(earlier, attack, size));
  EXPECT_EQ(told, 1);
  EXPECT_EQ(operations->Get("carrot", Parameter<float, "set_speed_linear_speed">(10)), 14);
  EXPECT_THAT(modifiers->consumed, ElementsAre(skill.Modifiers[0]));
  ASSERT_EQ(executions->Count(), 2);
  const AbilityExecutionContext& second =
      *executions->FirstOrDefault([](const AbilityExecutionContext& ability) { return ability.Duration == 2; });
  EXPECT_EQ(second.ActivationReason, ActivationReason::Skill);
  EXPECT_EQ(second.AbilityCastingContext.Id(), "fast");
  // The run itself keeps nothing until the room is won.
  EXPECT_EQ(run->SelectedSkills.CountOf("fast"), 1);
}

// The screen, over a room that waits for it.
struct SkillScreen : InTheRange {
  static std::shared_ptr<SkillSelectionScreenPresenter> Open(SkillPool pool, int points) {
    return The<UiFactory>().CreateOverlay<SkillSelectionScreenPresenter>(SkillSelectionContext{pool, points});
  }
  static std::vector<Ref<Button>> Buttons(std::string_view name) {
    std::vector<Ref<Button>> found;
    for (const Ref<Button>& button : Find<UiRoot>()->OverlayRoot->GetAllInChildren<Button>())
      if (button->object->name == name) found.push_back(button);
    return found;
  }
  // More often than anyone should.
  static void Click(std::string_view name) {
    for (int i = 0; i < 3; ++i)
      for (const Ref<Button>& button : Buttons(name)) button->Click();
  }
  static int Picked() {
    int picked = 0;
    for (const auto& [id, count] : The<SkillTracker>().TrackedSkills()) picked += count;
    return picked;
  }
};

TEST_F(SkillScreen, LetsOneSkillBePickedForEachPoint) {
  ActiveRun& run = The<ActiveRun>();
  run.SkillRerolls = 1;
  const auto screen = Open(SkillPool::Starter, 2);
  EXPECT_EQ(The<GameplayStateHandler>().State(), GameplayState::Paused);
  Click("Skill");  // they still turn
  Wait(4);
  EXPECT_EQ(Picked(), 0);
  EXPECT_EQ(Buttons("Skill").size(), 3);
  Click("Reroll");
  Click("Skill");  // too late for these
  Wait(4);
  EXPECT_EQ(run.SkillRerolls, 0);
  EXPECT_EQ(Picked(), 0);
  EXPECT_THAT(Buttons("Reroll"), IsEmpty());

  Click("Skill");
  Wait(4);
  EXPECT_EQ(Picked(), 1);
  EXPECT_FALSE(screen->WaitForClose().IsDone());
  Click("Skill");
  Wait(2);
  EXPECT_EQ(Picked(), 2);
  EXPECT_TRUE(screen->WaitForClose().IsDone());
  EXPECT_EQ(run.GetSkillPoolDrawCount(SkillPool::Starter), 3);
  EXPECT_EQ(The<GameplayStateHandler>().State(), GameplayState::Active);
}

TEST_F(SkillScreen, LetsTheRoomGoOnWhenItHasNothingToOffer) {
  const GameplayState before = The<GameplayStateHandler>().State();
  EXPECT_THROW(Open(SkillPool::NoAimXp, 1)->WaitForClose().Result(), std::logic_error);
  EXPECT_EQ(The<GameplayStateHandler>().State(), before);
}

TEST_F(SkillScreen, APickedSkillFliesToWhatItMakesBetter) {
  constexpr float CloseBy = 50;  // pixels, a frame before it arrives
  for (const auto& [id, place] : {std::pair("increase_max_hp_common", "Heart"),
                                  {"increase_attack_power", "AttackPower"},
                                  {"throw_farther", "RestPoint"}}) {
    const Skill& skill = *The<SkillCollectionProvider>().Get().Find(id);
    const Task<> flight = The<SkillFlights>().FlyAsync(id, skill.IconAddress.Get(), Find<UiRoot>()->object->Position());
    Vec2 last(0);
    for (int i = 0; i < 500 && !flight.IsDone(); ++i) {
      for (const Ref<Image>& image : FindAll<Image>())
        if (image->sprite == skill.IconAddress.Get())
          last = image->object->GetInParents<Canvas>()->camera->WorldToScreen(Flat(image->object->Position()));
      Application::Frame(0.004);
    }
    EXPECT_TRUE(flight.IsDone());
    const Vec2 target =
        Camera::Main()->WorldToScreen(Flat(The<DarazContext>().Daraz->object->Child(place)->Position()));
    EXPECT_LT(glm::distance(last, target), CloseBy) << id;
  }
}

TEST_F(SkillScreen, TheHeartGrowsWithEachSkillThatFliesToIt) {
  const SceneObject& heart = *The<DarazContext>().Daraz->object->Child("Heart");
  SkillCollectionEffectPlayer& player = *heart.Get<SkillCollectionEffectPlayer>();
  for (const SkillName& skill : heart.Get<SkillEmissionAttractor>()->SkillIds()) {
    player.animator->Play("Idle");
    player.TryPlay(skill);
    EXPECT_EQ(player.animator->State(), "HeartGrows") << skill;
  }
}

TEST_F(SkillScreen, SomethingCanHappenWhereSkillsArrive) {
  SceneObject& bell = CreateObject("Bell");
  bell.Add<SkillEmissionAttractor>();
  Animator& animator = bell.Add<Animator>();
  animator.set = std::make_shared<AnimationSet>();
  animator.set->states.resize(2);
  animator.set->states[0].name = "Idle";
  animator.set->states[1].name = "Ring";
  SkillCollectionEffectPlayer& player = bell.Add<SkillCollectionEffectPlayer>();
  player.animator = &animator;
  player.effectMappings = {{{"heal_fully"}, "Ring", "loud"}, {{"heal_fully", "increase_max_hp_common"}, "Ring", ""}};
  Application::Frame();
  EXPECT_FALSE(player.TryPlay("shield_rare"));
  EXPECT_TRUE(player.TryPlay("heal_fully"));
  EXPECT_NE(animator.State(), "Ring") << "the first mapping counts, and it is for loud ones";
  EXPECT_TRUE(player.TryPlay("heal_fully", "loud"));
  EXPECT_EQ(animator.State(), "Ring");

  const SkillEmissionEffectPlayerProvider players;
  EXPECT_THAT(players.FindPlayers("increase_max_hp_common"), Contains(Ref(&player)));
  bell.SetActive(false);
  EXPECT_THAT(players.FindPlayers("increase_max_hp_common"), Not(Contains(Ref(&player))));
  bell.SetActive(true);
  EXPECT_THAT(players.FindPlayers("increase_max_hp_common"), Contains(Ref(&player)).Times(1));
  Destroy(bell);
  EXPECT_THAT(players.FindPlayers("increase_max_hp_common"), Not(Contains(Ref(&player))));
}

TEST_F(SkillScreen, HasAPlaceForEachCard) {
  auto& offers = The<WorldConfiguration>().poolWeights.PoolWeights;
  SkillPoolRarityWeights& offer = *FindBy(&SkillPoolRarityWeights::Pool, SkillPool::Starter, offers);
  const int usual = offer.DrawCount;
  for (offer.DrawCount = 1; offer.DrawCount <= 5; ++offer.DrawCount) {
    const auto screen = Open(SkillPool::Starter, 1);
    Wait(4);
    float end = 0;
    for (const Ref<Button>& card : Buttons("Skill")) {
      const auto corners = card->object->Get<Rect>()->Corners();
      const Camera& camera = *Find<UiRoot>()->Canvas->SeenBy();
      EXPECT_GT(camera.WorldToScreen(corners[0]).x, end) << "it lies on another one";
      end = camera.WorldToScreen(corners[2]).x;
    }
    EXPECT_EQ(Buttons("Skill").size(), size_t(offer.DrawCount));
    EXPECT_LT(end, Window::Size().x);
    Click("Skill");
    Wait(2);
  }
  offer.DrawCount = usual;
}

TEST_F(SkillScreen, ListsWhatWasPickedAndWhatItAddsUpTo) {
  const Skill& clover = *The<SkillCollectionProvider>().Get().Find("increase_luck");
  for (int i = 0; i < 2; ++i) The<SkillSelector>().OnSkillSelected(clover);
  const Skill& earlierByName = *The<SkillCollectionProvider>().Get().Find("abilities_bigger_range");
  The<SkillSelector>().OnSkillSelected(earlierByName);
  const auto list = The<UiFactory>().CreateOverlay<CollectedSkillsPresenter>();
  std::vector<std::string> names;
  for (const SceneObject* card : list->view->Part("Cards").Children())
    names.push_back(card->Get<SkillCard>()->title->text);
  EXPECT_THAT(names, ElementsAre(clover.Metadata.Name, earlierByName.Metadata.Name)) << "as they were picked";
  EXPECT_EQ(list->view->Part("Attack/Label").Get<Text>()->text, "+0");
  EXPECT_EQ(list->view->Part("Luck/Label").Get<Text>()->text, "+40%");
}

// What was picked in earlier rooms.
TEST_F(SkillScreen, ANewRoomKnowsTheSkillsOfTheRun) {
  const auto root = Scopes::Root();
  const auto run = std::make_shared<ActiveRun>();
  run->SelectedSkills = {{"abilities_bigger_range", 2}, {"tomatoes_pop", 1}, {"heal_on_room_start", 1}};
  run->Deck.Cards = {{"carrot"}};
  run->HealthContext = {.CurrentHealth = 20, .MaxHealth = 50};
  const auto world = root->Get<WorldProvider>()->GetWorld(0).Get();
  run->TotalRoomCount = world->RoomCount();
  run->VisualRoomCount = world->VisualRoomCount();
  run->CurrentRoomIndex = 5;
  root->Get<IRunLoader>()->LoadRunAsync({.run = run, .world = world});
  Wait(4);
  ASSERT_EQ(The<GameplayStateHandler>().State(), GameplayState::Active);
  EXPECT_FLOAT_EQ(The<ModifierCache>().GetFloatMultiplierValue<BoostAbilityRange>(), 1.6f);
  const HealthContext& health = run->HealthContext;
  EXPECT_GT(static_cast<float>(health.CurrentHealth) / static_cast<float>(health.MaxHealth), 20 / 50.0f) << "healed";
  const auto& enemies = The<RoomEnemyContext>().Enemies;
  EXPECT_LT(std::ranges::count_if(enemies, [](auto& enemy) { return enemy && !enemy->IsDead(); }),
            The<RoomStats>().EnemyCount);
}

// Then the pinata itself brings them.
TEST_F(SkillScreen, ComesWithSomeWonRooms) {
  InARoom::Enter("1 5");
  for (const Ref<Enemy>& enemy : std::vector(The<RoomEnemyContext>().Enemies)) enemy->InstaKill();
  Wait(10);
  EXPECT_EQ(Buttons("Skill").size(), 3);
  const SceneObject* pinata = Find<UiRoot>()->OverlayRoot->Child("Figure");
  EXPECT_TRUE(pinata && pinata->IsActive());
}

TEST(Skills, HavePicturesAndCodes) {
  auto& all = The<SkillCollectionProvider>();
  EXPECT_GE(all.Get().Skills.size(), 36);
  std::set<std::string> ids;
  for (const Skill& skill : all.Get().Skills) {
    EXPECT_TRUE(ids.insert(skill.Id).second) << skill.Id;
    EXPECT_TRUE(skill.IconAddress.Get()) << skill.Id;
    EXPECT_EQ(SkillAnalyticsName(skill.Id).size(), 2u) << skill.Id << " has no code in skill-codes.cpp";
  }
}

// All parameters of an ability, by their keys.
void AddParameters(const Type& type, const void* value, std::map<std::string, const std::type_info*>& parameters) {
  if (ParameterKeys::Has(type.name)) {
    parameters[type.name] = type.info;
  } else if (type.kind == Kind::Record) {
    for (const Field& field : type.Fields()) AddParameters(*field.type, field.In(value), parameters);
  } else if (type.kind == Kind::List) {
    for (size_t i = 0; i < type.count(value); ++i) AddParameters(*type.element, type.at(value, i), parameters);
  } else if (type.kind == Kind::Shared) {
    if (const Object* object = type.target(value))
      AddParameters(TypeOf(*object), dynamic_cast<const void*>(object), parameters);
  }
}

// An operation on what the hero's ability doesn't have would change nothing.
TEST(Skills, ChangeWhatTheirHeroHas) {
  for (const Skill& skill : The<SkillCollectionProvider>().Get().Skills) {
    const auto& [hero, operations] = skill.CharacterOperations;
    if (operations.empty()) continue;
    std::map<std::string, const std::type_info*> parameters;
    const auto& effects = Assets::Load<CharacterConfiguration>(hero)->ability->abilityEffects;
    AddParameters(ValueType<AbilityEffects>(), &effects, parameters);
    for (const auto& operation : operations) {
      const auto parameter = parameters.find(operation->key);
      if (parameter == parameters.end())
        ADD_FAILURE() << skill.Id << ": the ability of " << hero << " has no " << operation->key;
      else
        EXPECT_EQ(*TypeOf(*operation).FindField("value")->type->info, *parameter->second)
            << skill.Id << ": " << operation->key << " is of another type";
    }
  }
}

// Ways to author a skill that does nothing: it changes for all heroes what is only ever asked for one of them, it
// grants a modifier that no code names, or it can be picked again and nothing adds up.
TEST(Skills, DoSomething) {
  using namespace StatIds;
  const std::set<std::string_view> ofHeroes{SPLIT_SHOT_COUNT, MULTI_SHOT_COUNT, CHARACTER_MASS, CHARACTER_BOUNCINESS,
                                            CHARACTER_SIZE};
  std::string gameplay;
  for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Content().parent_path() / "gameplay"))
    if (file.is_regular_file()) gameplay += *Files::Read(file.path());

  for (const Skill& skill : The<SkillCollectionProvider>().Get().Skills) {
    const bool addsUp = std::ranges::any_of(skill.Modifiers, [](const auto& modifier) {
      const auto* heals = dynamic_cast<const IHealOnEvent*>(modifier.get());
      return dynamic_cast<const IStackableModifier*>(modifier.get()) && !(heals && heals->Value >= 1);
    });
    EXPECT_TRUE(skill.Metadata.DrawCount == 1 || addsUp || !skill.StatModifiers.Modifiers.empty() ||
                !skill.CharacterOperations.Operations.empty() || !skill.Abilities.empty())
        << skill.Id << " does nothing when it is picked again";
    for (const auto& change : skill.StatModifiers.Modifiers)
      EXPECT_EQ(!change->OwnerId.empty(), ofHeroes.contains(change->StatId)) << skill.Id << ": " << change->StatId;
    for (const auto& modifier : skill.Modifiers) {
      const IModifier& granted = *modifier;
      const bool isForAnEvent =
          dynamic_cast<const IHealOnEvent*>(&granted) || dynamic_cast<const IStunOnEvent*>(&granted);
      const std::string kind = SimpleNameOf(typeid(granted));
      EXPECT_TRUE(isForAnEvent || gameplay.find(kind) != gameplay.npos) << skill.Id << ": nothing acts on " << kind;
    }
  }
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
