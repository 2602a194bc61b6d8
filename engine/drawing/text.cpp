#include <charconv>

#include "engine/data/describe.h"
#include "engine/drawing/font.h"
#include "engine/ui/ui.h"
#include "engine/window.h"

namespace Engine {

// --- from text with tags to letters

struct Letter {
  char32_t code;
  float size;                  // of its line, when it stands alone
  std::optional<Color> color;  // by a tag
  bool bold;
  int link;  // index; -1: none
};

struct Lines;

struct Text::Layout {
  struct Placed : Letter {
    Vec2 pen;
  };

  std::tuple<std::string, float, Align, Box, bool, Color, float, float> input;  // what it was made from
  std::vector<Placed> letters;
  std::vector<std::string> links;
  Box area;  // of all lines
  float scale = 1;

  // As it was drawn last, and where its letters' pixels are.
  struct Picture {
    Placement place;
    float pixel = 0;
    bool keepsSize = false, isSharp = false;  // since the frame before
    DrawList::Copy copy;
    std::vector<Atlas::Spot> spots;
  } drawn;

  void Place(const Lines& lines, Vec2 held, float across);
  void Draw(DrawList& list, const Placed& letter, Vec2 pen, float outline, Color color);
};

static char32_t NextCode(std::string_view& text) {
  const auto first = uint8_t(text[0]);
  const size_t length = first < 0x80 ? 1 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : 4;
  char32_t code = length == 1 ? first : first & (0x7f >> length);
  for (size_t i = 1; i < length && i < text.size(); ++i) code = code << 6 | (uint8_t(text[i]) & 0x3f);
  text.remove_prefix(std::min(length, text.size()));
  return code;
}

// Reads text with its tags into letters.
class TextReader {
 public:
  TextReader(std::string_view text, float size, std::vector<std::string>& links) : rest(text), links(links) {
    looks.push_back({0, size, {}, false, -1});
  }

  std::vector<Letter> Read() {
    std::vector<Letter> letters;
    while (!rest.empty()) {
      if (rest[0] == '<' && TakeTag()) continue;
      Letter letter = looks.back();
      letter.code = NextCode(rest);
      letters.push_back(letter);
    }
    return letters;
  }

 private:
  bool TakeTag() {
    const size_t end = rest.find('>');
    if (end == rest.npos) return false;
    const std::string_view tag = rest.substr(1, end - 1);
    const size_t equals = std::min(tag.find('='), tag.size());
    if (!Apply(tag.substr(0, equals), tag.substr(std::min(equals + 1, tag.size())))) return false;
    rest.remove_prefix(end + 1);
    return true;
  }

  bool Apply(std::string_view name, std::string_view value) {
    if (name == "/color" || name == "/size" || name == "/b" || name == "/link") {
      if (looks.size() > 1) looks.pop_back();
      return true;
    }
    Letter look = looks.back();
    if (name == "b") {
      look.bold = true;
    } else if (name == "link") {
      look.link = int(links.size());
      links.emplace_back(value);
    } else if (name == "size") {
      if (std::from_chars(value.data(), value.data() + value.size(), look.size).ec != std::errc()) return false;
      if (!(look.size > 0 && look.size < 10000)) return false;
    } else if (name == "color") {
      uint32_t code = 0;
      if (value.size() != 7 || value[0] != '#') return false;
      if (std::from_chars(&value[1], &value[0] + 7, code, 16).ptr != &value[0] + 7) return false;
      look.color = Color{float(code >> 16) / 255, float(code >> 8 & 255) / 255, float(code & 255) / 255, 1};
    } else {
      return false;
    }
    looks.push_back(look);
    return true;
  }

  std::string_view rest;
  std::vector<std::string>& links;
  std::vector<Letter> looks;
};

// --- from letters to lines

static float Width(std::span<const Letter> letters, float scale) {
  float width = 0;
  for (const Letter& letter : letters) width += Font::Advance(letter.code, letter.bold) * letter.size * scale;
  return width;
}

static std::span<const Letter> WithoutLastSpaces(std::span<const Letter> line) {
  while (!line.empty() && (line.back().code == ' ' || line.back().code == '\n')) line = line.first(line.size() - 1);
  return line;
}

// As much as fits; a single word that is too long stands alone. The space or line break that ends it belongs to it.
static size_t LineLength(std::span<const Letter> letters, float room, float scale) {
  size_t end = 0;
  float width = 0;
  for (size_t i = 0; i < letters.size(); ++i) {
    const Letter& letter = letters[i];
    if (letter.code == '\n') return i + 1;
    if (letter.code == ' ') end = i + 1;
    width += Font::Advance(letter.code, letter.bold) * letter.size * scale;
    if (width > room && letter.code != ' ' && end > 0) return end;
  }
  return letters.size();
}

struct Lines {
  std::vector<std::span<const Letter>> lines;
  std::vector<float> heights;
  Vec2 size{0};
};

static Lines Break(std::span<const Letter> letters, float room, float ownSize, float scale) {
  Lines result;
  do {
    const size_t length = LineLength(letters, room, scale);
    const std::span<const Letter> line = letters.first(length);
    float height = line.empty() ? ownSize : 0;
    for (const Letter& letter : line) height = std::max(height, letter.size);
    result.lines.push_back(WithoutLastSpaces(line));
    result.heights.push_back(height * scale);
    result.size = {std::max(result.size.x, Width(result.lines.back(), scale)), result.size.y + height * scale};
    letters = letters.subspan(length);
  } while (!letters.empty());
  return result;
}

// A single word below a long line looks lost, so the lines become as narrow as their number allows.
static Lines Balanced(Lines lines, std::span<const Letter> letters, float size, float scale) {
  float tooNarrow = 0, enough = lines.size.x;
  for (int i = 0; i < 6; ++i) {
    const float room = (tooNarrow + enough) / 2;
    Lines narrower = Break(letters, room, size, scale);
    if (narrower.lines.size() == lines.lines.size() && narrower.size.x <= room) {
      lines = std::move(narrower);
      enough = room;
    } else {
      tooNarrow = room;
    }
  }
  return lines;
}

// Squarer windows show more of a canvas above and below, so its small letters grow there, as far as their box allows: a
// line is to be no lower than a 28th of the window's shorter side.
static float WishedGrowth(const Text& text) {
  const Vec2 window = Window::Size();
  const float more = Canvas::Design.x / Canvas::Design.y * window.y / window.x;
  if (more <= 1 || !text.object->Get<Rect>()) return 1;
  const float shorter = std::min(more * Canvas::Design.y, Canvas::Design.x);
  return std::clamp(shorter / 28 / text.size, 1.f, more);
}

// A column gives a text that asks for it as much height as its lines take. Any other box stays as high as it is.
static bool IsFollowedInHeight(const SceneObject& text) {
  const Ref<LayoutElement> wishes = text.Get<LayoutElement>();
  if (!wishes || !wishes->Wishes().fitsText || !text.Parent()) return false;
  const Ref<Layout> layout = text.Parent()->Get<Layout>();
  return layout && layout->Rules().direction == Direction::Column;
}

// The lines are held in the middle of their height, and in this part of their width.
void Text::Layout::Place(const Lines& lines, Vec2 held, float across) {
  area.min = held - lines.size * Vec2(across, 0.5f);
  area.max = area.min + lines.size;
  float top = area.max.y;
  for (size_t i = 0; i < lines.lines.size(); ++i) {
    const float height = lines.heights[i];
    Vec2 pen(held.x - Width(lines.lines[i], scale) * across, top - height / 2);
    top -= height;
    for (Letter letter : lines.lines[i]) {
      letter.size *= scale;
      letters.push_back({letter, pen - Vec2(0, Font::CapitalHeight * height / 2)});
      pen.x += Font::Advance(letter.code, letter.bold) * letter.size;
    }
  }
}

const Text::Layout& Text::LaidOut() const {
  const bool free = box == Box();
  const float growth = free ? 1 : WishedGrowth(*this);
  const auto input = std::tie(text, size, align, box, fit, outline, outlineWidth, growth);
  if (layout && layout->input == input) return *layout;

  Layout::Picture drawn;  // another number in the same place rests as this one did
  if (layout) drawn = {.place = layout->drawn.place, .pixel = layout->drawn.pixel};
  layout = std::make_shared<Layout>(Layout{.input = input, .drawn = std::move(drawn)});
  const std::vector<Letter> letters = TextReader(text, size, layout->links).Read();
  const Vec2 room = free ? Vec2(INFINITY) : box.Size();
  float scale = growth;
  Lines lines = Break(letters, room.x, size, scale);
  const auto isTooHigh = [&] { return lines.size.y > room.y && (fit || (scale > 1 && !IsFollowedInHeight(*object))); };
  while ((scale > 1 || (fit && scale > 0.1f)) && (lines.size.x > room.x || isTooHigh()))
    lines = Break(letters, room.x, size, scale = scale > 1 ? std::max(1.f, scale - 0.02f) : scale * 0.95f);
  layout->scale = scale;
  if (align == Align::Center && lines.lines.size() > 1 && !free)
    lines = Balanced(std::move(lines), letters, size, scale);

  const float across = align == Align::Left ? 0 : align == Align::Center ? 0.5f : 1;
  layout->Place(lines, free ? Vec2(0) : box.min + room * Vec2(across, 0.5f), across);
  return *layout;
}

Vec2 Text::TextSize() const { return LaidOut().area.Size(); }
float Text::ShownSize() const { return size * LaidOut().scale; }

Box Text::LocalBounds() const {
  const Box area = LaidOut().area;
  const Vec2 around(size * 0.2f + outlineWidth);
  return {area.min - around, area.max + around};
}

std::string Text::LinkAt(Vec2 local) const {
  const Layout& laidOut = LaidOut();
  for (const Layout::Placed& letter : laidOut.letters) {
    const Vec2 size(Font::Advance(letter.code, letter.bold), 1);
    const Vec2 corner = letter.pen + Vec2(0, (Font::CapitalHeight - 1) / 2) * letter.size;
    if (letter.link >= 0 && Box{corner, corner + size * letter.size}.Contains(local)) return laidOut.links[letter.link];
  }
  return {};
}

static constexpr float StandsOn = 0.6f;  // outline widths

void Text::Draw(DrawList& list) {
  if (size <= 0 || std::isinf(list.Pixel())) return;  // on its way from nothing
  LaidOut();
  Layout::Picture& drawn = layout->drawn;
  drawn.keepsSize = std::exchange(drawn.pixel, list.Pixel()) == list.Pixel();
  const bool rests = std::exchange(drawn.place, list.place) == list.place && drawn.keepsSize;
  const bool isThere = std::ranges::all_of(drawn.spots, Atlas::Touch);
  if (!isThere || (rests && !drawn.isSharp)) drawn.copy = {};
  if (list.Repeat(drawn.copy)) return;
  drawn.spots.clear();
  drawn.isSharp = rests;
  DrawLetters(list);
  list.Remember(drawn.copy);
}

// At rest, pens stand on whole pixels. Small letters keep their distances all the same: their shapes are shifted
// instead. What grows is drawn as large as it will be at rest, or in two sizes from one to its double: each frame would
// need letters of its own.
void Text::Layout::Draw(DrawList& list, const Placed& letter, Vec2 pen, float outline, Color color) {
  float pixels = letter.size / list.Pixel(), shift = 0;
  if (drawn.isSharp) {
    const Vec2 exact = std::exchange(pen, list.OnPixel(pen));
    if (pixels < 48)
      shift = (exact.x - pen.x) / list.Pixel();
    else
      pen.x = exact.x;
  } else if (const float growth = list.Growth(); growth != 1) {
    pixels *= growth;
  } else if (!drawn.keepsSize) {
    pixels = std::exp2(std::ceil(std::log2(pixels) * 2) / 2);
  }
  const auto [spot, box] = Font::Find(letter.code, letter.bold, pixels, outline / letter.size, shift);
  if (!spot.picture.texture) return;
  drawn.spots.push_back(spot);
  list.AddBox(spot.picture, {{0, 0}, {1, 1}}, {pen + box.min * letter.size, pen + box.max * letter.size}, color);
}

void Text::DrawLetters(DrawList& list) const {
  const Color own = list.color;
  list.color = {1, 1, 1, own.a};
  // The outline twice, and lower the first time: letters stand on a thick edge, as everything else here does.
  if (outlineWidth > 0 && outline.a > 0)
    for (const float drop : {StandsOn * outlineWidth, 0.0f})
      for (const Layout::Placed& letter : layout->letters)
        layout->Draw(list, letter, letter.pen - Vec2(0, drop), outlineWidth, outline);
  for (const Layout::Placed& letter : layout->letters)
    layout->Draw(list, letter, letter.pen, 0, letter.color.value_or(own.WithAlpha(1)));
  Font::DrawWanted();
}

REGISTER(Text)

}  // namespace Engine
