/*
 * Holds the shader code of the effects, builds programs from it when they are first needed, and
 * stores the numbers that materials give them. A pixel shader is put together from a shared start,
 * the effect's own Look and a shared end. Find chooses the program for a material and builds it if
 * it has to; with that program in use, SetNumbers copies the material's values into its uniforms.
 * The two sides meet by name alone: a uniform such as _DamageValue gets what the material holds
 * under the same name. All of this needs a current OpenGL context, except Material itself.
 */
#include "engine/drawing/effects.h"

#include <GLES3/gl3.h>

#include "engine/application.h"
#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Engine {

// --- The effects. Each is a function Look() that gives the colour of a pixel, multiplied by its alpha.
//
// It finds: local, the place in the renderer's own space; tint, its colour; Picture(), its own pixel, and Shown(), the
// same in its colour; onScreen, 0..1 from the lower left; Frame(at), what has been drawn so far; seconds; the light
// from above, the sides and below. Its uniforms are the numbers of the material; those a material doesn't name are 0.

struct Effect {
  MaterialEffect name;
  // Stands between PixelCodeStart and PixelCodeEnd, so it can use what the first declares and must
  // define Look for the second. Names of its own numbers begin with an underscore, or FindNumbers
  // passes them over.
  std::string_view code;
};

// In Damage, a border whose own number is 0.5 starts to crack above a _DamageValue of 0.45 and has
// its full width of 0.08 a third later. In Cover the fingers are at most 0.22 long, so at -1 the
// front, at -0.25, stays off the screen; at 0 it is at 1.05, past the right edge, and at 1 the
// back has got there too. Ripple and Lit hold a brightened colour down to its alpha, the most that
// a colour multiplied by alpha should have.
static constexpr Effect effects[] = {
    {MaterialEffect::Plain, R"(
vec4 Look() { return Shown(); }
)"},

    // For what can't be had yet.
    {MaterialEffect::Greyscale, R"(
vec4 Look() {
  vec4 shown = Shown();
  return vec4(vec3(Grey(shown.rgb)), shown.a);
}
)"},

    // Its outline filled with its colour.
    {MaterialEffect::Silhouette, R"(
vec4 Look() { return tint * Picture().a; }
)"},

    // Light that adds to what lies below.
    {MaterialEffect::Glow, R"(
vec4 Look() { return vec4(Shown().rgb, 0); }
)"},

    // Cracks that grow and branch out as something takes damage, and drops of slime that run into each other.
    {MaterialEffect::Damage, R"(
uniform float _DamageValue;
uniform float _BloodTransition;
uniform vec4 _BloodColor;
vec2 Scattered(vec2 cell) {
  highp uint lot = uint(int(cell.x)) * 0x9e3779b1u ^ uint(int(cell.y)) * 0x85ebca77u;
  lot = (lot ^ lot >> 15) * 0x2c1b3c6du;
  lot ^= lot >> 13;
  return vec2(ivec2(lot & 0xffffu, lot >> 16)) / 65536.0;
}
// How far the nearest border between two pieces is, and a number of that border's own.
vec2 NearestBorder(vec2 at) {
  vec2 cell = floor(at), own = vec2(0), next = vec2(0), beyond = vec2(0);
  float nearest = 9.0, border = 9.0;
  for (int y = -1; y <= 1; ++y)
    for (int x = -1; x <= 1; ++x) {
      vec2 other = cell + vec2(x, y), way = other + Scattered(other) - at;
      if (dot(way, way) < nearest) { nearest = dot(way, way); own = way; next = other; }
    }
  for (int y = -2; y <= 2; ++y)
    for (int x = -2; x <= 2; ++x) {
      vec2 other = next + vec2(x, y), way = other + Scattered(other) - at;
      if (x == 0 && y == 0) continue;
      float distance = dot((own + way) * 0.5, normalize(way - own));
      if (distance < border) { border = distance; beyond = other; }
    }
  return vec2(border, Scattered(beyond + next).x);
}
vec3 Cracked(vec3 shown) {
  vec2 border = NearestBorder(local * 3.2 + 7.0);
  float width = 0.08 * clamp((_DamageValue - border.y * 0.9) * 3.0, 0.0, 1.0);
  float smoothing = fwidth(local.x) * 3.2;
  float crack = 1.0 - smoothstep(width - smoothing, width + smoothing, border.x);
  return shown * (1.0 - 0.75 * crack * step(0.001, width));
}
// How much slime there is: 1 at the edge of a drop. Dark lines show through.
float Slime(vec2 at) {
  vec2 cell = floor(at);
  float all = 0.0;
  for (int y = -1; y <= 1; ++y)
    for (int x = -1; x <= 1; ++x) {
      vec2 other = cell + vec2(x, y), way = other + Scattered(other) - at;
      float size = (0.4 + 0.6 * _BloodTransition) * (0.05 + 0.5 * Scattered(other + 31.0).x);
      all += size * size / max(dot(way, way), 1e-4);
    }
  return min(all, 2.0);
}
vec4 Look() {
  vec4 shown = Shown();
  if (_DamageValue > 0.0) shown.rgb = Cracked(shown.rgb);
  if (_BloodTransition > 0.0) {
    float slime = Slime(local * 3.0), smoothing = max(fwidth(slime), 0.001);
    float covered = smoothstep(1.0 - smoothing, 1.0 + smoothing, slime) * smoothstep(0.2, 0.35, Grey(shown.rgb));
    shown.rgb = mix(shown.rgb, _BloodColor.rgb * shown.a, covered);
  }
  return shown;
}
)"},

    // Rings that run over a surface from where it was hit.
    {MaterialEffect::Ripple, R"(
uniform vec4 _Hits[8];
uniform vec4 _HitStrengths[8];
vec4 Look() {
  float wave = 0.0;
  for (int i = 0; i < 8; ++i) {
    float away = distance(local, _Hits[i].xy);
    wave += _HitStrengths[i].x * sin(away * 18.0 - seconds * 20.0) * exp(-away * 1.5);
  }
  vec4 shown = Shown();
  float light = smoothstep(0.2, 0.3, wave) * 0.4 - smoothstep(0.2, 0.3, -wave) * 0.15;
  return vec4(min(shown.rgb * (1.0 + light), shown.a), shown.a);
}
)"},

    // Bends what lies below it outwards, most where its picture is most solid.
    {MaterialEffect::Shockwave, R"(
uniform float _IntensityMultiplier;
vec4 Look() {
  float away = length(local), strength = Shown().a;
  vec2 outwards = vec2(dFdx(away), dFdy(away));
  outwards /= max(length(outwards), 1e-6);
  vec2 bend = outwards * strength * _IntensityMultiplier * 0.05 * vec2(screen.y / screen.x, 1);
  return vec4(Frame(onScreen - bend).rgb + 0.12 * strength * _IntensityMultiplier, 1) * step(0.01, strength);
}
)"},

    // What weak machines show instead, which need no copy of the frame for it.
    {MaterialEffect::ShockwaveLight, R"(
uniform float _IntensityMultiplier;
vec4 Look() { return Shown() * _IntensityMultiplier; }
)"},

    // Paint that runs over the screen from the left: open at -1, all covered at 0, open again at 1.
    {MaterialEffect::Cover, R"(
uniform float _BloodTransition;
vec4 Look() {
  float y = onScreen.y * 9.0, lane = floor(y), inLane = fract(y) * 2.0 - 1.0;
  float length = 0.06 + 0.16 * fract(sin(lane * 12.9898) * 43758.5453);
  float finger = length * sqrt(max(1.0 - inLane * inLane, 0.0));
  float front = (_BloodTransition + 1.0) * 1.3 - 0.25, back = _BloodTransition * 1.3 - 0.25;
  float slack = fwidth(onScreen.x) * 1.5;
  float covered = smoothstep(-slack, slack, front + finger - onScreen.x);
  if (_BloodTransition > 0.0) covered *= smoothstep(-slack, slack, onScreen.x - back - finger);
  return Shown() * covered;
}
)"},

    // The whole frame with stronger or weaker colours; 1 leaves it as it is.
    {MaterialEffect::Saturation, R"(
uniform float _Saturation;
vec4 Look() {
  vec3 frame = Frame(onScreen).rgb;
  return vec4(mix(vec3(Grey(frame)), frame, _Saturation), 1);
}
)"},

    // Air over the ground, with a sun. Thick air is white far off, and red where it is very thick.
    {MaterialEffect::Sky, R"(
uniform float _AtmosphereThickness, _Exposure, _SunSize, _SunSizeConvergence;
uniform vec4 _SkyTint, _GroundColor;
vec4 Look() {
  const float horizon = 0.3;
  const vec3 scattering = vec3(0.18, 0.42, 1.0);
  float up = (onScreen.y - horizon) / (1.0 - horizon);
  vec3 air = scattering * _AtmosphereThickness * 1.1 / (max(up, 0.0) + 0.3);
  vec3 sky = (1.0 - exp(-air)) * exp(-air * 0.08) * _SkyTint.rgb;
  vec2 toSun = (onScreen - vec2(0.72, 0.74)) * vec2(screen.x / screen.y, 1);
  float away = length(toSun) / max(_SunSize, 1e-4);
  sky += exp(-air * 0.3) * exp(-pow(away, max(_SunSizeConvergence, 0.1)));
  vec3 seen = mix(_GroundColor.rgb, sky, smoothstep(-0.02, 0.02, up));
  return vec4(min(seen * _Exposure, 1.0), 1);
}
)"},

    // The scene's light falls on it as on a ball around its middle, half a unit wide; as much again comes from the
    // front.
    {MaterialEffect::Lit, R"(
vec4 Look() {
  vec4 shown = Shown();
  float up = clamp(local.y * 4.0, -1.0, 1.0);
  vec3 falling = mix(light[1].rgb, up > 0.0 ? light[0].rgb : light[2].rgb, abs(up));
  return vec4(min(shown.rgb * (0.5 + falling), shown.a), shown.a);
}
)"},
};

// The first line must be the version, so nothing may come before it, not even a line break. The
// inputs follow the order of DrawList::Vertex. view scales by xy and then shifts by zw into -1..1:
// a view from 0 to 10 across needs 0.2 and -1, which puts 5 at 0.
static constexpr const char* VertexCode = R"(#version 300 es
uniform vec4 view;
layout(location = 0) in vec2 pointIn;
layout(location = 1) in vec2 texturePointIn;
layout(location = 2) in vec2 localIn;
layout(location = 3) in vec4 tintIn;
out vec2 texturePoint;
out vec2 local;
out vec4 tint;
void main() {
  texturePoint = texturePointIn;
  local = localIn;
  tint = tintIn;
  gl_Position = vec4(pointIn * view.xy + view.zw, 0, 1);
}
)";

// Build puts the version and the defines in front, which is why this starts without them. Points
// with NoTexture have -1e5, well below the limit of -9e4 even after rounding, and show white; so
// plain and textured triangles can share one batch. With PLAIN the texture isn't read at all.
static constexpr std::string_view PixelCodeStart = R"(
precision highp float;
uniform sampler2D pictureTexture, _GrabPassTransparent, cutTexture;
uniform vec2 screen;
uniform float seconds;
uniform vec4 fog;
uniform vec4 light[3];
in vec2 texturePoint;
in vec2 local;
in vec4 tint;
out vec4 result;
#define onScreen (gl_FragCoord.xy / screen)
#ifdef PLAIN
vec4 Picture() { return vec4(1); }
#else
vec4 Picture() { return texturePoint.x < -9e4 ? vec4(1) : texture(pictureTexture, texturePoint); }
#endif
vec4 Shown() { return Picture() * tint; }
vec4 Frame(vec2 at) { return texture(_GrabPassTransparent, at); }
float Grey(vec3 color) { return dot(color, vec3(0.3, 0.59, 0.11)); }
)";

// The fog's colour is multiplied by the pixel's alpha like everything else, so clear pixels stay
// clear: at alpha 0.5 under full fog, the colour becomes half the fog's and alpha stays 0.5. The
// cut scales alpha as well, so where its texture is solid nothing remains.
static constexpr std::string_view PixelCodeEnd = R"(
void main() {
  result = Look();
#ifdef FOG
  result.rgb = mix(result.rgb, fog.rgb * result.a, fog.a);
#endif
#ifdef CUT
  result *= 1.0 - texture(cutTexture, onScreen).a;
#endif
}
)";

// --- from code to programs

namespace Effects {

static uint32_t Compile(uint32_t kind, const std::string& code, MaterialEffect effect) {
  const uint32_t shader = glCreateShader(kind);
  const char* text = code.c_str();
  // OpenGL copies the text, so it needn't outlive this call.
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  int fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (fine) return shader;
  char problems[2000] = "";
  glGetShaderInfoLog(shader, sizeof problems, nullptr, problems);
  throw std::logic_error(fmt::format("The effect {} doesn't compile:\n{}", NameOf(effect), problems));
}

static void FindNumbers(Program& program) {
  int count = 0;
  glGetProgramiv(program.handle, GL_ACTIVE_UNIFORMS, &count);
  for (int i = 0; i < count; ++i) {
    char name[100];
    int size = 0;
    uint32_t type = 0;
    glGetActiveUniform(program.handle, i, sizeof name, nullptr, &size, &type, name);
    // Arrays are reported with an index, as _Hits[0], but a material names them _Hits. Without a
    // bracket, find gives npos and substr keeps the whole name.
    const std::string_view whole = name, bare = whole.substr(0, whole.find('['));
    // Leaves out _GrabPassTransparent, which has the underscore but is a texture. SetNumbers tells
    // only floats from the rest and sets the rest as four floats, so effects should declare their
    // numbers as float or vec4.
    if (bare.starts_with('_') && type != GL_SAMPLER_2D)
      program.numbers.push_back({std::string(bare), type, glGetUniformLocation(program.handle, name), size});
  }
}

static Program Build(const Effect& effect, bool cut, bool fog, bool plain) {
  const std::string pixelCode =
      fmt::format("#version 300 es\n{}{}{}{}{}{}", cut ? "#define CUT\n" : "", fog ? "#define FOG\n" : "",
                  plain ? "#define PLAIN\n" : "", PixelCodeStart, effect.code, PixelCodeEnd);
  const uint32_t vertexShader = Compile(GL_VERTEX_SHADER, VertexCode, effect.name);
  const uint32_t pixelShader = Compile(GL_FRAGMENT_SHADER, pixelCode, effect.name);
  Program program;
  program.handle = glCreateProgram();
  glAttachShader(program.handle, vertexShader);
  glAttachShader(program.handle, pixelShader);
  glLinkProgram(program.handle);
  // They live on for as long as the program has them attached.
  glDeleteShader(vertexShader);
  glDeleteShader(pixelShader);

  auto place = [&](const char* name) { return glGetUniformLocation(program.handle, name); };
  program.view = place("view");
  program.screen = place("screen");
  program.seconds = place("seconds");
  program.fog = place("fog");
  program.light = place("light");
  // Linking drops uniforms that have no use, and their place is then -1. So this is true just for
  // effects whose Look calls Frame, such as Shockwave and Saturation.
  program.usesFrame = place("_GrabPassTransparent") >= 0;
  FindNumbers(program);
  // glUniform1i writes to the program in use. The texture units are kept in the program, so once
  // is enough. The new program stays in use afterwards: callers of Find can't rely on the one they
  // had set before.
  glUseProgram(program.handle);
  glUniform1i(place("pictureTexture"), PictureUnit);
  glUniform1i(place("_GrabPassTransparent"), FrameUnit);
  glUniform1i(place("cutTexture"), CutUnit);
  return program;
}

const Program& Find(const Material* material, bool cut, bool fog, bool plain) {
  static std::array<std::array<Program, 8>, std::size(effects)> programs;
  MaterialEffect name = material ? material->effect : MaterialEffect::Plain;
  // Before the search, so that the lighter program's usesFrame is what the caller sees: it is
  // false, and no copy of the frame is needed.
  if (name == MaterialEffect::Shockwave && Application::Quality() == 0) name = MaterialEffect::ShockwaveLight;
  const Effect* found = FindBy(&Effect::name, name, effects);
  if (!found) throw std::logic_error(fmt::format("There is no effect {}.", NameOf(name)));
  // Eight versions for each effect, one bit per switch: cut and plain without fog is 1 + 4 = 5.
  Program& program = programs[found - effects][cut + 2 * fog + 4 * plain];
  // A handle of 0 means not built yet. If Build throws, the slot stays empty and the next call
  // tries again.
  if (!program.handle) program = Build(*found, cut, fog, plain);
  return program;
}

void SetNumbers(const Program& program, const Material& material) {
  // Room for arrays of up to 16; a longer one in an effect needs more zeros here.
  static constexpr Vec4 nothing[16] = {};
  for (const Program::Number& number : program.numbers) {
    if (number.type == GL_FLOAT) {
      glUniform1f(number.place, material.GetFloat(number.name));
    } else if (number.count == 1) {
      const Color color = material.GetColor(number.name);
      glUniform4f(number.place, color.r, color.g, color.b, color.a);
    } else {
      // A program keeps its uniforms from one material to the next, so old values must go first.
      // With 3 vectors for the 8 _HitStrengths, the other 5 are 0 and add no wave; what a material
      // has beyond the array's length is left out.
      glUniform4fv(number.place, number.count, &nothing->x);
      const auto given = material.vectors.find(number.name);
      if (given == material.vectors.end() || given->second.empty()) continue;
      glUniform4fv(number.place, std::min(number.count, int(given->second.size())), &given->second[0].x);
    }
  }
}

}  // namespace Effects

// --- Material

template <class Value>
static Value Get(const std::map<std::string, Value, std::less<>>& values, std::string_view name, Value missing) {
  const auto found = values.find(name);
  return found == values.end() ? missing : found->second;
}

template <class Value>
static Value& Place(std::map<std::string, Value, std::less<>>& values, std::string_view name) {
  // std::less<> lets the map compare with a string_view directly, so a string is built only when
  // the name is new.
  const auto found = values.find(name);
  return found == values.end() ? values[std::string(name)] : found->second;
}

float Material::GetFloat(std::string_view name) const { return Get(floats, name, 0.0f); }
void Material::SetFloat(std::string_view name, float value) { Place(floats, name) = value; }
// What is missing is clear black, as the uniforms of numbers without a value must be 0.
Color Material::GetColor(std::string_view name) const { return Get(colors, name, Color{0, 0, 0, 0}); }
void Material::SetColor(std::string_view name, Color value) { Place(colors, name) = value; }
void Material::SetVectors(std::string_view name, std::span<const Vec4> values) {
  Place(vectors, name).assign(values.begin(), values.end());
}

bool Material::operator==(const Material& other) const {
  // DrawList joins neighbours with equal materials even when they are separate objects. A number
  // set to 0 and one never set look the same but differ here, which costs no more than a batch.
  return effect == other.effect && floats == other.floats && colors == other.colors && vectors == other.vectors;
}

bool Material::ShowsNothing() const {
  // Both ifs in the Look of Damage are skipped then, so it returns Shown() just as Plain does,
  // whatever _BloodColor is. A new step in that Look needs its condition here too, or DrawList
  // will drop the material while it still shows something.
  const bool isWhole =
      effect == MaterialEffect::Damage && GetFloat("_DamageValue") <= 0 && GetFloat("_BloodTransition") <= 0;
  return effect == MaterialEffect::Plain || isWhole;
}

REGISTER(Material)

}  // namespace Engine
