/*
 * Plays the named states of animation sets by writing numbers into objects and components, mostly
 * relative to how those were authored. A set's plan lists the numbers that its tracks change, and
 * an Animator keeps one Value for each, bound to its target when a state first needs it. Play()
 * leads to Begin(), which ends the old state and sets up the new one; Update() then advances time,
 * applies tracks, tells marks and the end, and goes on to the next state. Listeners run in the
 * middle of this and may start another state, so `begun` counts the starts and is compared after
 * calling out.
 */
#include "engine/scene/animation.h"

#include <cmath>

#include "engine/data/describe.h"
#include "engine/scene/stage.h"
#include "engine/time.h"
#include "engine/ui/ui.h"

namespace Engine {

REGISTER(Track)
REGISTER(Mark)
REGISTER(AnimationState)
REGISTER(AnimationSwitch)
REGISTER(AnimationSet)
REGISTER(Animator)

// --- easing

// A ball that falls and jumps up again three times, lower each time.
static float Bounced(float t) {
  // Each jump is a parabola in 11ths of the way that touches 1 where it ends. The second one, for
  // example, has its turning point at 6 with 0.75, and at 8 it gives 0.75 + 2 * 2 / 16 = 1.
  struct Jump {
    float end, middle, top;
  };
  constexpr Jump jumps[] = {{4, 0, 0}, {8, 6, 0.75f}, {10, 9, 0.9375f}, {11, 10.5f, 0.984375f}};  // in 11ths of the way
  for (const Jump& jump : jumps)
    if (t * 11 <= jump.end) return jump.top + (t * 11 - jump.middle) * (t * 11 - jump.middle) / 16;
  return 1;
}

// The Out curves are In curves turned round: 1 minus the curve at `left`. InBack dips below 0 on
// its way (about -0.088 at 0.5) and OutBack rises above 1 by as much.
float Eased(Ease ease, float t) {
  constexpr float Overshoot = 1.70158f;
  const float left = 1 - t;
  switch (ease) {
    case Ease::Linear:
      return t;
    case Ease::InQuad:
      return t * t;
    case Ease::OutQuad:
      return 1 - left * left;
    case Ease::InOutQuad:
      return t < 0.5f ? 2 * t * t : 1 - 2 * left * left;
    case Ease::OutExpo:
      // The formula alone would end at 1 - 1/1024, so the end is set to exactly 1.
      return t >= 1 ? 1 : 1 - std::exp2(-10 * t);
    case Ease::InBack:
      return t * t * ((Overshoot + 1) * t - Overshoot);
    case Ease::OutBack:
      return 1 - left * left * ((Overshoot + 1) * left - Overshoot);
    case Ease::OutElastic:
      // Both ends are fixed, because the swing hasn't quite died down at t = 1, where the formula
      // gives about 1.0005.
      return t <= 0 ? 0 : t >= 1 ? 1 : 1 + std::exp2(-10 * t) * std::sin((t * 10 - 0.75f) * 2 * Pi / 3);
    case Ease::OutBounce:
      return Bounced(t);
    case Ease::Step:
      return t >= 1 ? 1 : 0;
  }
  return t;
}

static bool IsOnCanvas(const Component& component) {
  return static_cast<bool>(component.object->GetInParents<Canvas>());
}

Task<> Animate(Component& owner, float seconds, Ease ease, std::function<void(float)> step) {
  const bool unscaled = IsOnCanvas(owner);
  // With `seconds` of 0 or less the loop is skipped, so nothing is divided by zero and only the
  // last step(1) happens.
  for (float time = 0; time < seconds; time += unscaled ? Time::UnscaledDelta() : Time::Delta()) {
    step(Eased(ease, time / seconds));
    co_await NextFrame();
  }
  // Time rarely lands exactly on `seconds`, so the end is given separately. It doesn't go through
  // Eased().
  step(1);
}

// --- what tracks change

namespace {

struct Target {
  Ref<SceneObject> object;
  Ref<Component> component;  // the one that has the number, if any does
  void* field = nullptr;     // in that component

  // The cast is unchecked, so `component` must already be a T. Value::Bind() sees to that: it puts
  // a Rect there for x and y, or leaves it empty without one, and a CanvasGroup for alpha.
  template <class T>
  T& Part() {
    return static_cast<T&>(*component);
  }
};

// A number that an object has, and what a track does with it.
struct Property {
  // How a track's value v meets the authored value: Added gives rest + v, Multiplied rest * v, Set
  // and Switched v itself. With a rest of 100 an added 20 shows 120; with a rest of 2 a multiplied
  // 0.5 shows 1. Switched numbers also never take a value between two keys.
  enum How { Added, Multiplied, Set, Switched };
  std::string_view name;
  How how;
  float (*read)(Target& target);
  void (*write)(Target& target, float value);
};

template <int Axis>
float Place(Target& target) {
  return target.component ? target.Part<Rect>().Position()[Axis] : target.object->LocalPosition()[Axis];
}
// Reads the whole position and replaces one axis, so that tracks for x and y don't undo each
// other.
template <int Axis>
void SetPlace(Target& target, float value) {
  if (target.component) {
    Vec2 position = target.Part<Rect>().Position();
    position[Axis] = value;
    target.Part<Rect>().SetPosition(position);
  } else {
    Vec3 position = target.object->LocalPosition();
    position[Axis] = value;
    target.object->SetLocalPosition(position);
  }
}
template <int Axis>
float Angle(Target& target) {
  return target.object->LocalEulerAngles()[Axis];
}
template <int Axis>
void SetAngle(Target& target, float value) {
  Vec3 angles = target.object->LocalEulerAngles();
  angles[Axis] = value;
  target.object->SetLocalEulerAngles(angles);
}
template <int Axis>
float Scale(Target& target) {
  return target.object->LocalScale()[Axis];
}
template <int Axis>
void SetScale(Target& target, float value) {
  Vec3 scale = target.object->LocalScale();
  scale[Axis] = value;
  target.object->SetLocalScale(scale);
}

constexpr Property properties[] = {
    {"x", Property::Added, Place<0>, SetPlace<0>},
    {"y", Property::Added, Place<1>, SetPlace<1>},
    {"rotation", Property::Added, Angle<2>, SetAngle<2>},
    {"tilt", Property::Added, Angle<1>, SetAngle<1>},
    {"scaleX", Property::Multiplied, Scale<0>, SetScale<0>},
    {"scaleY", Property::Multiplied, Scale<1>, SetScale<1>},
    {"alpha", Property::Multiplied, [](Target& target) { return target.Part<CanvasGroup>().alpha; },
     [](Target& target, float value) { target.Part<CanvasGroup>().alpha = value; }},
    {"active", Property::Switched, [](Target& target) -> float { return target.object->ActiveSelf(); },
     [](Target& target, float value) { target.object->SetActive(value != 0); }},
};
// Handled apart from other bool fields so that the change goes through SetEnabled() and isn't just
// written to memory.
constexpr Property enabledField = {"", Property::Switched,
                                   [](Target& target) -> float { return target.component->enabled; },
                                   [](Target& target, float value) { target.component->SetEnabled(value != 0); }};
// Any field of any component: layout may follow from it.
template <class T>
float FieldValue(Target& target) {
  return *static_cast<T*>(target.field);
}
template <class T>
void SetFieldValue(Target& target, float value) {
  *static_cast<T*>(target.field) = static_cast<T>(value);
  Ui::Rearrange(*target.object);
}
constexpr Property boolField = {"", Property::Switched, FieldValue<bool>, SetFieldValue<bool>};
constexpr Property floatField = {"", Property::Set, FieldValue<float>, SetFieldValue<float>};

// "Image.color.r": a component's class, and the way to a number within it.
const Property& FindField(std::string_view name, Target& target) {
  auto next = [rest = name]() mutable {
    const std::string_view word = rest.substr(0, rest.find('.'));
    rest.remove_prefix(std::min(word.size() + 1, rest.size()));
    return word;
  };
  const Type* type = FindType(next());
  for (Component* component : target.object->Components())
    if (type && !target.component && IsA(TypeOf(*component), *type)) target.component = component;
  if (!target.component)
    throw std::runtime_error(fmt::format("\"{}\" has no \"{}\" to animate", target.object->name, name));

  // The component may be of a derived class, so the search goes on from its actual type. The
  // dynamic_cast to void* gives the address of that whole object, which the fields of this type
  // are counted from.
  type = &TypeOf(*target.component);
  target.field = dynamic_cast<void*>(&*target.component);
  for (std::string_view word = next(); !word.empty(); word = next()) {
    const Field* field = type->kind == Kind::Record ? type->FindField(word) : nullptr;
    if (!field) break;
    if (word == "enabled") return enabledField;
    target.field = field->In(target.field);
    type = field->type;
  }
  if (type->kind == Kind::Float) return floatField;
  if (type->kind == Kind::Bool) return boolField;
  throw std::runtime_error(fmt::format("\"{}\" is no number that can be animated", name));
}

// The ease runs anew between each pair of keys, not once over the whole track. With keys (0, 0.5)
// and (0.3, 1), a linear ease gives 0.75 at 0.15. Before a first key later than 0 it comes from
// `start`; after the last key that value stays, and without keys it is `start` throughout. Keys
// must be in order of time.
float Evaluate(const Track& track, Ease ease, float start, float time) {
  Vec2 from{0, start};
  for (Vec2 to : track.keys) {
    // Of two keys at the same time the later one wins at once: neither is ahead of `time` any
    // more, so the division never sees a gap of zero.
    if (time < to.x) return from.y + (to.y - from.y) * Eased(ease, (time - from.x) / (to.x - from.x));
    from = to;
  }
  return from.y;
}

// Never less than a millisecond, because the length is divided by in StateTime(), Apply() and
// TellMarks(). Only the last key of a track is looked at, which relies on their order.
float LengthOf(const AnimationState& state) {
  float length = std::max(state.seconds, 0.001f);
  if (state.seconds > 0) return length;
  for (const Track& track : state.tracks)
    if (!track.keys.empty()) length = std::max(length, track.keys.back().x);
  for (const Mark& mark : state.marks) length = std::max(length, mark.time);
  return length;
}

}  // namespace

// Both are views into the strings of the set's tracks, or literals such as "scaleX", so the set
// has to outlive them. Animator::bound keeps it alive for the values.
struct AnimatedNumber {
  std::string_view path, name;  // as the set has them
};

struct AnimationChannel {
  const Track* track;
  size_t number;  // which one it changes
};

// What the states of a set change, and how: found once for all animators that play it.
struct AnimationPlan {
  std::vector<AnimatedNumber> numbers;
  // Keyed by the address of a state, and the channels point to its tracks: a set's states and
  // tracks must stay where they are once its plan is made.
  std::map<const AnimationState*, std::vector<AnimationChannel>> channels;

  void Add(const AnimationSet& set) {
    for (const auto& included : set.includes) Add(*included);
    for (const AnimationState& state : set.states) {
      // Begin() looks up the channels with at(), which would throw for a state that isn't in the
      // map.
      channels[&state];  // also for one without tracks
      for (const Track& track : state.tracks) {
        if (track.property == "scale") {
          Add(state, track, "scaleX");
          Add(state, track, "scaleY");
        } else {
          Add(state, track, track.property);
        }
      }
    }
  }

 private:
  // Tracks with the same path and name share one number, also across states and included sets.
  // That is how a new state can carry on from where the last one left a number.
  void Add(const AnimationState& state, const Track& track, std::string_view name) {
    size_t index = 0;
    while (index < numbers.size() && (numbers[index].path != track.path || numbers[index].name != name)) ++index;
    if (index == numbers.size()) numbers.push_back({track.path, name});
    channels[&state].push_back({&track, index});
  }
};

// Made on first use and kept, so changes to the set after that don't reach the plan.
const AnimationPlan& AnimationSet::Plan() const {
  if (!plan) {
    const auto made = std::make_shared<AnimationPlan>();
    made->Add(*this);
    plan = made;
  }
  return *plan;
}

// A number somewhere below the animator, and how it was before animation touched it.
struct Animator::Value : AnimatedNumber {
  const Property* property = nullptr;
  Target target;
  float rest = 0, shown = 0;
  float animated = 0;  // the track's own number: relative to the rest, if the property is
  float start = 0;     // the same as the running state found it
  bool named = false;  // by the running state

  Value(const AnimatedNumber& number) : AnimatedNumber(number) {}

  bool IsSwitched() const { return property && property->how == Property::Switched; }

  // Does its work once: later calls return as soon as the object is known. When the object is
  // missing, the next state that names it tries again. When only the field is missing, `property`
  // stays null and Show() passes over this value.
  void Bind(SceneObject& root) {
    if (target.object) return;
    target.object = path.empty() ? &root : root.Child(path);
    if (!target.object) throw std::runtime_error(fmt::format("\"{}\" has no \"{}\" to animate", root.name, path));
    property = nullptr;
    for (const Property& known : properties)
      if (known.name == name) property = &known;
    if (!property) property = &FindField(name, target);
    if (name == "x" || name == "y") target.component = target.object->Get<Rect>();
    if (name == "alpha") target.component = Group(*target.object);
    // Read before anything is written, so this is the authored value.
    rest = shown = property->read(target);
    animated = Resting();
  }

  // The track value that leaves the object as authored: adding 0, multiplying by 1, or setting the
  // rest itself.
  float Resting() const {
    return !property ? 0 : property->how == Property::Added ? 0 : property->how == Property::Multiplied ? 1 : rest;
  }

  void Show(float value) {
    if (!target.object || !property) return;  // there is nothing to animate, as was told
    const float present = property->read(target);
    // For example, a rest of 10 with 5 added shows 15. If game code then sets 40, that becomes the
    // rest, and the next 5 shows 45.
    if (present != shown) rest = present;  // other code has changed it, and means the value without animation
    animated = value;
    const float next = property->how == Property::Added        ? rest + value
                       : property->how == Property::Multiplied ? rest * value
                                                               : value;
    shown = present;
    // Skipping equal values spares the side effects of a write, such as arranging the layout
    // again.
    if (next == present) return;
    property->write(target, next);
    // Read back rather than taken from `next`, since a setter may store something slightly
    // different, and the next call would take the difference for a change by other code.
    shown = property->read(target);
  }

 private:
  static Ref<Component> Group(SceneObject& object) {
    const auto group = object.Get<CanvasGroup>();
    return group ? group : &object.Add<CanvasGroup>();
  }
};

struct Animator::Wait {
  Source<> done;
  float left;  // seconds
};

// --- animators

Animator::Animator() = default;
// Defined here, where Value and Wait are complete types, as the vectors of them need that.
Animator::~Animator() = default;

// The set's own states come first, then the includes in their order, each searched in depth.
const AnimationState* AnimationSet::Find(std::string_view name) const {
  for (const AnimationState& state : states)
    if (state.name == name) return &state;
  for (const auto& included : includes)
    if (const AnimationState* state = included->Find(name)) return state;
  return nullptr;
}

// An unknown parameter is created as 0, which counts as false for switches.
float& Animator::Parameter(std::string_view name) {
  const auto known = parameters.find(name);
  return known != parameters.end() ? known->second : parameters.emplace(name, 0).first->second;
}

// The first switch that fits, is on and names an existing state wins. The result isn't replaced a
// second time.
const AnimationState& Animator::StandIn(const AnimationState& wanted) const {
  for (const AnimationSwitch& change : set->switches) {
    const auto value = parameters.find(change.when);
    if (change.insteadOf != wanted.name || value == parameters.end() || value->second == 0) continue;
    if (const AnimationState* found = set->Find(change.play)) return *found;
  }
  return wanted;
}

void Animator::SetBool(std::string_view name, bool value) {
  // Setting the same value again doesn't restart a state, nor does a first `false`, since a new
  // parameter is already 0.
  if (std::exchange(Parameter(name), value) == value || !state) return;
  for (const AnimationSwitch& change : set->switches)
    if (change.when == name && state->name == (value ? change.insteadOf : change.play)) return Play(change.insteadOf);
}

float Animator::Speed() const {
  if (state->speed.empty()) return 1;
  const auto value = parameters.find(state->speed);
  return value != parameters.end() ? value->second : 1;
}

void Animator::SetFloat(std::string_view name, float value) { Parameter(name) = value; }

std::string_view Animator::State() const { return state ? std::string_view(state->name) : ""; }
float Animator::StateTime() const { return state ? time / length : 0; }

void Animator::Play(std::string_view name, float from) {
  const AnimationState* wanted = set ? set->Find(name) : nullptr;
  if (wanted && on) Begin(StandIn(*wanted), from);
  if (wanted && !on) noted = name;
}

Task<> Animator::PlayAndWait(std::string_view name, float longest) {
  const int before = begun;
  Play(name);
  // Exactly one state must have begun and still be playing. None began if the name is unknown or
  // the animator is off; more than one means that a listener has already started something else.
  const bool plays = begun == before + 1 && state && !toldPlayed;
  Source<> done(*this);
  // The wait is added only after Play(), because ending the previous state completes all waits
  // present by then.
  if (plays)
    waits.push_back({done, longest});
  else
    done.Complete();
  return done;
}

void Animator::OnEnabled() {
  on = true;
  onCanvas = IsOnCanvas(*this);
  if (!set || set->states.empty()) return;
  Play(noted.empty() ? set->states.front().name : std::exchange(noted, {}));
}

void Animator::OnDisabled() {
  // Cleared before End(), so that a listener who calls Play() from there only leaves a note.
  on = false;
  End();
}

// Puts the numbers of the old set back to rest before forgetting them; otherwise they would stay
// as last animated. The new values find their targets later, in Begin().
void Animator::Bind() {
  for (Value& value : values) value.Show(value.Resting());
  bound = set;
  const auto& numbers = set->Plan().numbers;
  values = {numbers.begin(), numbers.end()};
}

void Animator::Begin(const AnimationState& next, float from) {
  const int mine = ++begun;
  // Holds on to the set, and with it `next`, while listeners run that may give the animator
  // another one.
  const auto asked = set;
  End();
  if (begun != mine || !on || set != asked) return;  // a listener to the end has begun another state
  if (bound != set) Bind();

  // Update() lets the animator rest once a state is over, so it has to be woken for a new one.
  Stage::Wake(*this);
  state = &next;
  length = LengthOf(next);
  time = from * length;
  toldPlayed = false;
  for (Value& value : values) value.named = false;
  channels = &set->Plan().channels.at(state);
  for (const AnimationChannel& channel : *channels) {
    Value& value = values[channel.number];
    value.named = true;
    // A target that can't be found is logged, and the other tracks still play.
    Log::Guarded("an animator", [&] { value.Bind(*object); });
    // Taken from the track's own number rather than from the object, so it is relative in the same
    // way as the keys are.
    value.start = value.animated;
  }
  for (Value& value : values)
    if (!value.named) value.Show(value.Resting());
  Apply();
  entered.Raise(state->name);
}

// Tells of the running state that it is over.
void Animator::End() {
  // Cleared before anyone is told, so an End() from within a listener finds nothing to end.
  const AnimationState* ended = std::exchange(state, nullptr);
  if (!ended) return;
  if (!toldPlayed) TellPlayed(*ended);
  left.Raise(ended->name);
}

void Animator::TellPlayed(const AnimationState& ended) {
  toldPlayed = true;
  // Taken out before listeners run: a wait that one of them adds belongs to a newer state and must
  // not complete here.
  const auto over = std::exchange(waits, {});
  played.Raise(ended.name);
  if (Alive())
    for (const Wait& wait : over) wait.done.Complete();
}

void Animator::Apply() {
  const AnimationState* running = state;
  // `time` of a loop keeps growing and is folded back here: 5 seconds into a loop of 2 show the
  // state at 1.
  const float at = state->loops ? std::fmod(time, length) : time;
  for (const AnimationChannel& channel : *channels) {
    Value& value = values[channel.number];
    // Ease::Step holds the earlier key until the next one is reached, so an `active` going from 1
    // at 0 to 0 at 0.5 stays on right up to 0.5.
    value.Show(Evaluate(*channel.track, value.IsSwitched() ? Ease::Step : channel.track->ease, value.start, at));
    if (state != running) return;  // it has switched its own object off
  }
}

// Tells the marks from `from` up to but not including `to`, so that one on the border of two
// frames isn't told twice. A loop is walked lap by lap: with a length of 2 and a mark at 0.5, a
// frame from 1.9 to 2.6 tells the one at 2.5.
void Animator::TellMarks(float from, float to) {
  const int mine = begun;
  const AnimationState& now = *state;
  float lap = now.loops ? std::floor(from / length) * length : 0;
  do {
    for (const Mark& mark : now.marks) {
      // No frame follows the last one of a state that doesn't loop, so marks at its very end or
      // later are told now.
      const bool isLast = !now.loops && to >= length;
      if (lap + mark.time < from || (lap + mark.time >= to && !isLast)) continue;
      Send(*object, &Component::OnAnimationEvent, mark.event);
      // The count is compared, not the state, because a listener may have started the same state
      // again.
      if (begun != mine || !state) return;
    }
    lap += length;
  } while (now.loops && lap < to);
}

void Animator::Update() {
  if (!state || (toldPlayed && !state->loops)) return Stage::Rest();
  const int mine = begun;
  const float delta = unscaled || onCanvas ? Time::UnscaledDelta() : Time::Delta();
  const float before = time;
  time += delta * Speed();
  // Comes before the marks and the end, so that listeners find the objects as they are at this
  // time, with the last keys reached when the state is over.
  Apply();  // which may switch its own object off
  if (begun == mine && state) TellMarks(before, time);
  if (begun == mine && state && time >= length && !toldPlayed) TellPlayed(*state);
  if (begun == mine && state && time >= length && !state->loops && !state->next.empty()) Play(state->next);
  // Gets the plain delta without Speed(), so a wait runs out even while a speed of 0 holds the
  // state still.
  CountDown(delta);
}

void Animator::CountDown(float seconds) {
  for (size_t i = waits.size(); i-- > 0;) {
    // Goes backwards so that erasing skips no wait. The size is checked anew because completing
    // one may run code that ends the state and empties the list.
    if (i >= waits.size() || (waits[i].left -= seconds) > 0) continue;
    const Source<> done = waits[i].done;
    // Erased before it completes, since the index may no longer fit afterwards.
    waits.erase(waits.begin() + i);
    done.Complete();
  }
}

}  // namespace Engine
