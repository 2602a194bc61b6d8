/*
 * Turns JSON text into Json trees, and trees into values described by Type tables and back.
 * JsonBuilder takes the parser's events and stamps each value with file and line, so that much
 * later errors can still name the place. JsonWriter prints trees and described values, leaving out
 * record fields that equal a fresh record's. Reader fills a value in place, so what was left out
 * keeps what it had; with a Resolve it reads authored text by stricter rules. Failures are
 * exceptions, after which a value may be half filled. The list of file names is shared and not
 * locked.
 */
#include "engine/data/json.h"

#include <cmath>
#include <cstring>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/lists.h"

namespace Engine {
namespace {

// The builder allows this many open lists and objects, the writer this many levels of described
// values. Both bound the recursion of what walks over them.
constexpr size_t DeepestNesting = 200;

// The names of all files that values were read from, by Json::file. The first one stands for texts without a file.
std::vector<std::string>& FileNames() {
  static std::vector<std::string> names{""};
  return names;
}

// The same name gets the same number again, and entries are only added at the end, so a number
// kept in a Json stays good. An empty name gives 0, as if there were no file.
uint32_t FileNumber(std::string_view name) {
  auto& names = FileNames();
  auto found = std::ranges::find(names, name);
  if (found == names.end()) found = names.insert(found, std::string(name));
  return found - names.begin();
}

std::string PlaceText(uint32_t file, uint32_t line) {
  return file ? fmt::format("{}:{}", FileNames()[file], line) : fmt::format("line {}", line);
}

// Walks over a text and counts its lines. A line ends with the character after its line break, because the parser
// looks one character ahead at the end of a number.
struct LineCounter {
  using iterator_category = std::input_iterator_tag;
  using value_type = char;
  using difference_type = std::ptrdiff_t;
  using pointer = const char*;
  using reference = char;

  const char* at;
  // The parser copies its iterator, so the counters lie in the builder, where the copies and the
  // callbacks see the same line.
  uint32_t* line;
  bool* afterBreak;

  char operator*() const {
    *line += *afterBreak;
    *afterBreak = *at == '\n';
    return *at;
  }
  LineCounter& operator++() {
    ++at;
    return *this;
  }
  bool operator==(const LineCounter& other) const { return at == other.at; }
};

}  // namespace

// Receives a text piece by piece from the library's parser.
class JsonBuilder {
 public:
  // The whole parse runs here. Both kinds of text must end after one value; authored text may also
  // hold comments. The parser's result needs no look, since a parse error leaves by an exception.
  JsonBuilder(std::string_view text, uint32_t file, bool authored) : file(file), authored(authored) {
    LineCounter begin{text.data(), &line, &afterBreak}, end{text.data() + text.size(), nullptr, nullptr};
    nlohmann::json::sax_parse(begin, end, this, nlohmann::json::input_format_t::json, true, authored);
  }

  Json root;

  bool null() { return Add(nullptr); }
  bool boolean(bool value) { return Add(value); }
  bool number_integer(int64_t value) { return Add(value); }
  bool number_unsigned(uint64_t value) { return Add(value); }
  bool number_float(double value, const std::string&) { return Add(value); }
  bool string(std::string& value) { return Add(std::move(value)); }
  bool binary(std::vector<uint8_t>&) { return false; }

  bool start_object(size_t) { return Open(Json::Members()); }
  // The member comes first with an empty value, which Place then hands out for the value that
  // follows.
  bool key(std::string& value) {
    std::get<Json::Members>(open.back()->value).push_back({std::move(value), {}});
    return true;
  }
  bool end_object() {
    // Outside authored text, members of the same name all stay: Find gives the first, while
    // ReadRecord goes through them in order.
    if (authored) CheckNames(*open.back());
    open.pop_back();
    return true;
  }
  bool start_array(size_t) { return Open(Json::List()); }
  bool end_array() {
    open.pop_back();
    return true;
  }

  bool parse_error(size_t, const std::string&, const std::exception& error) {
    std::string_view message = error.what();  // "[...] parse error at line 1, column 2: syntax error ..."
    message.remove_prefix(message.find("] ") + 2);
    if (message.starts_with("parse error at")) message.remove_prefix(message.find(": ") + 2);
    Fail(message.substr(0, 200));  // it may quote a whole file
  }

 private:
  bool Add(Json value) {
    value.file = file;
    value.line = line;
    Place() = std::move(value);
    return true;
  }

  bool Open(Json value) {
    if (open.size() == DeepestNesting) Fail("lists and objects are nested too deep");
    value.file = file;
    value.line = line;
    auto& place = Place();
    place = std::move(value);
    open.push_back(&place);
    return true;
  }

  // Where the next value goes.
  Json& Place() {
    if (open.empty()) return root;
    // In a list this adds an element, so it may be called just once for each value.
    if (auto* list = std::get_if<Json::List>(&open.back()->value)) return list->emplace_back();
    return std::get<Json::Members>(open.back()->value).back().value;
  }

  void CheckNames(const Json& object) {
    names.clear();
    for (auto& member : object.AsObject()) names.push_back(&member);
    // Pointers are sorted so that the members keep their order. Equal names go by address, which
    // is their order in the text: in {"a": 1, "b": 2, "a": 3} found[1] is the second a, and the
    // error names its line.
    std::ranges::sort(names, [](auto* a, auto* b) { return std::tie(a->name, a) < std::tie(b->name, b); });
    auto same = [](auto* a, auto* b) { return a->name == b->name; };
    if (auto found = std::ranges::adjacent_find(names, same); found != names.end())
      found[1]->value.Fail(fmt::format("\"{}\" is there twice", found[1]->name));
  }

  [[noreturn]] void Fail(std::string_view message) {
    throw std::runtime_error(fmt::format("{}: {}", PlaceText(file, line), message));
  }

  uint32_t file, line = 1;
  bool authored, afterBreak = false;
  std::vector<Json*> open;  // the lists and objects around the next value; only the innermost one grows
  std::vector<const Json::Member*> names;
};

Json Json::Parse(std::string_view text) { return std::move(JsonBuilder(text, 0, false).root); }
Json Json::ParseAuthored(std::string_view text, std::string_view file) {
  return std::move(JsonBuilder(text, FileNumber(file), true).root);
}

// --- looking into a value

std::string Json::Place() const { return PlaceText(file, line); }
void Json::Fail(std::string_view message) const { throw std::runtime_error(fmt::format("{}: {}", Place(), message)); }

static std::string Shortened(const Json& json) {
  auto text = json.Print();
  return text.size() <= 40 ? text : text.substr(0, 37) + "...";
}

[[noreturn]] static void FailType(const Json& json, std::string_view expected) {
  json.Fail(fmt::format("expected {}, found {}", expected, Shortened(json)));
}

bool Json::AsBool() const {
  if (auto* found = std::get_if<bool>(&value)) return *found;
  FailType(*this, "true or false");
}

// 2.0 gives 2, while 2.5, infinity and reals from 2^53 on fail, since from there a double no
// longer tells neighbouring whole numbers apart. A value held as uint64_t fails as well.
int64_t Json::AsWhole() const {
  if (auto* whole = std::get_if<int64_t>(&value)) return *whole;
  // 2.0 is a whole number too, as long as it is exact.
  if (auto* real = std::get_if<double>(&value); real && *real == std::trunc(*real) && std::abs(*real) < 0x1p53)
    return static_cast<int64_t>(*real);
  FailType(*this, "a whole number");
}

uint64_t Json::AsUnsigned() const {
  if (auto* large = std::get_if<uint64_t>(&value)) return *large;
  auto whole = AsWhole();
  if (whole < 0) FailType(*this, "a whole number from 0 on");
  return whole;
}

double Json::AsNumber() const {
  if (auto* real = std::get_if<double>(&value)) return *real;
  if (auto* whole = std::get_if<int64_t>(&value)) return static_cast<double>(*whole);
  if (auto* large = std::get_if<uint64_t>(&value)) return static_cast<double>(*large);
  FailType(*this, "a number");
}

const std::string& Json::AsText() const {
  if (auto* text = std::get_if<std::string>(&value)) return *text;
  FailType(*this, "a text");
}

const Json::List& Json::AsList() const {
  if (auto* list = std::get_if<List>(&value)) return *list;
  FailType(*this, "a list");
}

const Json::Members& Json::AsObject() const {
  if (auto* members = std::get_if<Members>(&value)) return *members;
  FailType(*this, "an object");
}

// Authored fields begin with a small letter, whatever they are called in the code and in stored files.
static bool IsAuthoredAs(std::string_view field, std::string_view name) {
  // A field "MaxSpeed" is authored as "maxSpeed". Emptiness and size are checked before the first
  // letters are looked at.
  return !name.empty() && name.size() == field.size() && name[0] == std::tolower(field[0]) &&
         name.substr(1) == field.substr(1);
}

// Callers ask by the name in the code; in text from a file the authored spelling matches as well.
// Fails on what is no object. The pointer leads into this value and lives no longer than it.
const Json* Json::Find(std::string_view name) const {
  for (auto& member : AsObject())
    if (member.name == name || (file && IsAuthoredAs(name, member.name))) return &member.value;
  return nullptr;
}

const Json& Json::operator[](std::string_view name) const {
  if (auto* found = Find(name)) return *found;
  Fail(fmt::format("\"{}\" is missing", name));
}

// --- writing

namespace {

// How many bytes the character at the start of a text takes; 0 when they are no valid UTF-8.
size_t CharacterLength(std::string_view text) {
  // Past the end a byte counts as 0, which is no following byte, so a character cut off at the end
  // is found broken without reading beyond it.
  auto byte = [&](size_t i) { return i < text.size() ? static_cast<uint8_t>(text[i]) : 0; };
  auto follows = [&](size_t i) { return (byte(i) & 0xC0) == 0x80; };
  const auto first = byte(0), second = byte(1);
  if (first < 0x80) return 1;
  // C0 and C1 could only begin overlong forms, and what starts above F4 lies beyond Unicode. The
  // later checks of the second byte do the same for E0, F0 and F4, and ED with more than 9F would
  // be a surrogate.
  if (first < 0xC2 || first > 0xF4 || !follows(1)) return 0;
  if (first < 0xE0) return 2;
  if (!follows(2) || (first == 0xE0 && second < 0xA0) || (first == 0xED && second > 0x9F)) return 0;
  if (first < 0xF0) return 3;
  if (!follows(3) || (first == 0xF0 && second < 0x90) || (first == 0xF4 && second > 0x8F)) return 0;
  return 4;
}

// Broken characters become the replacement character, so that what is written can always be read.
void AppendText(std::string& out, std::string_view text) {
  out += '"';
  // The text from done to at is seen but not yet copied. For a"b the quote at 1 copies the a, adds
  // \" and sets both to 2; the last append brings the b. Just one byte is skipped at a time, so a
  // broken character gives one replacement for each of its bytes.
  size_t done = 0, at = 0;
  auto replace = [&](std::string_view replacement) {
    out.append(text, done, at - done).append(replacement);
    done = ++at;
  };
  while (at < text.size()) {
    const auto c = static_cast<uint8_t>(text[at]);
    if (c >= 0x80) {
      if (auto length = CharacterLength(text.substr(at)))
        at += length;
      else
        replace("\uFFFD");
    } else if (c == '"' || c == '\\') {
      replace(c == '"' ? "\\\"" : "\\\\");
    } else if (c < 0x20) {
      replace(c == '\n' ? "\\n" : fmt::format("\\u{:04x}", c));
    } else {
      ++at;
    }
  }
  out.append(text, done).append(1, '"');
}

void AppendWhole(std::string& out, std::integral auto number) {
  const fmt::format_int text(number);
  out.append(text.data(), text.size());
}

// The shortest text that reads as the same number. What isn't finite has no JSON form: a fresh value comes back.
void AppendReal(std::string& out, std::floating_point auto number) {
  // Zero goes apart to keep its sign: "-0" would be read as a whole number and lose it. The type
  // matters too: the float 0.1f gives 0.1, but as a double it would give 0.10000000149011612.
  if (!std::isfinite(number))
    out += "null";
  else if (number == 0)
    out += std::signbit(number) ? "-0.0" : "0";
  else
    fmt::format_to(std::back_inserter(out), "{}", number);
}

// Whole numbers of all sizes, as they lie in memory (lowest byte first).
int64_t LoadWhole(const Type& type, const void* value) {
  // Fills the low bytes, then shifts the sign down: one byte FF leaves 56 bits unused and becomes
  // -1 if signed, else stays 255. An unsigned value of eight bytes beyond int64_t comes back
  // negative, which is what IsUnsigned64 is asked for.
  int64_t number = 0;
  std::memcpy(&number, value, type.size);
  const auto unused = 64 - 8 * type.size;
  return type.isSigned ? number << unused >> unused : number;
}

bool IsUnsigned64(const Type& type) { return type.size == 8 && !type.isSigned; }

}  // namespace

// Writes JSON values, and described values over their tables.
class JsonWriter {
 public:
  // The writer also reads its own end: the last character tells whether a comma is due, and
  // WriteFields cuts back what proved needless.
  std::string out;
  bool writesAll = false;  // also what is as usual

  void Write(const Json& json) {
    std::visit([this](auto& value) { WritePlain(value); }, json.value);
  }

  // `usual` is what the same place holds in a fresh record around it; elsewhere a record compares with a fresh one.
  void Write(const Type& type, const void* value, const void* usual = nullptr) {
    // Shared objects that lead back to themselves have no end, and the depth stops them too. An
    // exception leaves the count raised, so the writer can't be used again.
    if (++depth > DeepestNesting) throw std::runtime_error("a value is nested too deep to be stored, or holds itself");
    switch (type.kind) {
      case Kind::Bool:
        WritePlain(*static_cast<const bool*>(value));
        break;
      case Kind::Whole:
        WriteWhole(type, value);
        break;
      case Kind::Float:
        AppendReal(out, *static_cast<const float*>(value));
        break;
      case Kind::Double:
        AppendReal(out, *static_cast<const double*>(value));
        break;
      case Kind::Text:
        AppendText(out, *static_cast<const std::string*>(value));
        break;
      case Kind::Enum:
        WriteEnum(type, value);
        break;
      case Kind::Value:
        AppendText(out, type.toText(value));
        break;
      case Kind::Names:
        WriteNames(type.toNames(value));
        break;
      case Kind::Record:
        out += '{';
        WriteFields(type, value, usual ? usual : type.Fresh());
        out += '}';
        break;
      case Kind::List:
        out += '[';
        for (size_t i = 0, count = type.count(value); i < count; i++) {
          if (i) out += ',';
          // No usual value goes along: a record in a list compares with a fresh one of its own
          // type, whatever the list holds in a fresh outer record.
          Write(*type.element, type.at(value, i));
        }
        out += ']';
        break;
      case Kind::Map:
        out += '{';
        type.each(value, [&](const std::string& key, void* element) {
          WriteName(key);
          Write(*type.element, element);
        });
        out += '}';
        break;
      case Kind::Optional:
        if (type.count(value))
          Write(*type.element, type.at(value, 0));
        else
          out += "null";
        break;
      case Kind::Shared:
        WriteShared(*type.element, type.target(value));
        break;
      case Kind::Reference:
      case Kind::Unknown:
        throw std::logic_error(fmt::format("{} can't be stored", type.element ? type.element->name : type.name));
    }
    --depth;
  }

 private:
  void WritePlain(std::monostate) { out += "null"; }
  void WritePlain(bool value) { out += value ? "true" : "false"; }
  void WritePlain(int64_t value) { AppendWhole(out, value); }
  void WritePlain(uint64_t value) { AppendWhole(out, value); }
  void WritePlain(double value) { AppendReal(out, value); }
  void WritePlain(const std::string& value) { AppendText(out, value); }
  void WritePlain(const Json::List& list) {
    out += '[';
    for (auto& element : list) {
      // A written element can't end in an open bracket, so one at the end means that this is the
      // first. WriteName does the same with braces.
      if (out.back() != '[') out += ',';
      Write(element);
    }
    out += ']';
  }
  void WritePlain(const Json::Members& members) {
    out += '{';
    for (auto& [name, value] : members) {
      WriteName(name);
      Write(value);
    }
    out += '}';
  }

  void WriteName(std::string_view name) {
    if (out.back() != '{') out += ',';
    AppendText(out, name);
    out += ':';
  }

  void WriteNames(const std::vector<std::string>& names) { WritePlain(Json::List(names.begin(), names.end())); }

  void WriteWhole(const Type& type, const void* value) {
    const auto number = LoadWhole(type, value);
    if (IsUnsigned64(type))
      AppendWhole(out, static_cast<uint64_t>(number));
    else
      AppendWhole(out, number);
  }

  void WriteEnum(const Type& type, const void* value) {
    // A number that no name stands for is written as it is, and ReadEnum takes it back.
    const auto number = LoadWhole(type, value);
    for (auto& named : type.values)
      if (named.number == number) return AppendText(out, named.name);
    WriteWhole(type, value);
  }

  void WriteFields(const Type& type, const void* value, const void* fresh) {
    for (auto& field : type.Fields()) {
      const void *own = field.In(value), *usual = field.In(fresh);
      const auto before = out.size();
      // A nested record compares with its counterpart in the fresh outer record, since reading
      // starts from that. If the counterpart holds {"x": 1, "y": 1} and y is now 2, just {"y": 2}
      // is written.
      if (field.type->kind == Kind::Record) {
        WriteName(field.name);
        Write(*field.type, own, usual);
        // The name had to go out before the content was known, so it is cut off again, comma
        // included.
        if (out.ends_with("{}") && !writesAll) out.resize(before);  // all of it is as usual
      } else if (writesAll || !Same(*field.type, own, usual)) {
        WriteName(field.name);
        Write(*field.type, own);
      }
    }
  }

  void WriteShared(const Type& declared, const Object* object) {
    if (!object) {
      out += "null";
    } else if (declared.toJson) {
      Write(declared.toJson(*object));
    } else {
      auto& type = TypeOf(*object);
      out += '{';
      // The class is told only where it differs from the declared one, which ClassToCreate takes
      // otherwise.
      if (&type != &declared) {
        WriteName("$type");
        AppendText(out, fmt::format("{}, {}", type.fullName, type.package));
      }
      // Fields are found from the start of the whole object, and its Object part may lie
      // elsewhere.
      WriteFields(type, dynamic_cast<const void*>(object), type.Fresh());
      out += '}';
    }
  }

  size_t depth = 0;
};

std::string Json::Print() const {
  JsonWriter writer;
  writer.Write(*this);
  return std::move(writer.out);
}

std::string WriteJson(const Type& type, const void* value) {
  JsonWriter writer;
  writer.Write(type, value);
  return std::move(writer.out);
}

std::string WriteWholeJson(const Type& type, const void* value) {
  JsonWriter writer;
  // Unchanged fields and empty records then stay in, in nested records too.
  writer.writesAll = true;
  writer.Write(type, value);
  return std::move(writer.out);
}

// --- reading

namespace {

class Reader {
 public:
  explicit Reader(const Resolve* resolve) : resolve(resolve) {}

  // Errors tell the way from the outermost value to the wrong one.
  void ReadAll(const Type& type, void* value, const Json& json) try {
    Read(type, value, json);
  } catch (const std::exception& error) {
    std::string path = type.name;
    // A member's name has an address even when it is empty; the null pointer of {} marks a list
    // index. A message may read "units.json:12: expected a number, found true
    // (Unit.parts[2].size)".
    for (auto& step : steps) path += step.name.data() ? fmt::format(".{}", step.name) : fmt::format("[{}]", step.index);
    throw std::runtime_error(path.empty() ? error.what() : fmt::format("{} ({})", error.what(), path));
  }

 private:
  struct Step {
    std::string_view name;  // of a member, else the index in a list
    size_t index = 0;
  };

  bool Strict() const { return resolve; }

  void Read(const Type& type, void* value, const Json& json) {
    // For these kinds null means none. For the others it is passed over outside authored text,
    // which also covers the null that AppendReal writes for a real that isn't finite; authored
    // text goes on and fails.
    const bool mayBeNone = type.kind == Kind::Optional || type.kind == Kind::Shared || type.kind == Kind::Reference;
    if (json.IsNull() && !mayBeNone && !Strict()) return;  // keeps what a fresh value has
    switch (type.kind) {
      case Kind::Bool:
        *static_cast<bool*>(value) = json.AsBool();
        break;
      case Kind::Whole:
        ReadNumber(type, value, json);
        break;
      case Kind::Float:
        *static_cast<float*>(value) = static_cast<float>(json.AsNumber());
        break;
      case Kind::Double:
        *static_cast<double*>(value) = json.AsNumber();
        break;
      case Kind::Text:
        *static_cast<std::string*>(value) = json.AsText();
        break;
      case Kind::Enum:
        ReadEnum(type, value, json);
        break;
      case Kind::Value:
        ReadText(type, value, json);
        if (type.asset && Strict()) (*resolve)(json, type, value);
        if (type.check && Strict()) Parse(json, type.check);
        break;
      case Kind::Names:
        ReadNames(type, value, json);
        break;
      case Kind::Record:
        ReadRecord(type, value, json);
        break;
      case Kind::List:
        ReadList(type, value, json);
        break;
      case Kind::Map:
        ReadMap(type, value, json);
        break;
      case Kind::Optional:
        // Emptied first, so that the element starts fresh rather than with what an old one held.
        type.resize(value, 0);
        if (json.IsNull()) break;
        type.resize(value, 1);
        Read(*type.element, type.at(value, 0), json);
        break;
      case Kind::Shared:
        ReadShared(type, value, json);
        break;
      case Kind::Reference:
        // Outside authored text a reference that isn't null is passed over, and the value stays as
        // it was.
        if (json.IsNull())
          type.refer(value, nullptr);
        else if (Strict())
          (*resolve)(json, type, value);
        break;
      case Kind::Unknown:
        json.Fail(type.name + " isn't registered: its source file lacks REGISTER");
    }
  }

  void ReadStep(Step step, const Type& type, void* value, const Json& json) {
    steps.push_back(step);
    Read(type, value, json);
    steps.pop_back();  // not after an error: then they tell the way
  }

  void ReadNumber(const Type& type, void* value, const Json& json) {
    StoreWhole(type, value, IsUnsigned64(type) ? json.AsUnsigned() : json.AsWhole(), json);
  }

  void ReadEnum(const Type& type, void* value, const Json& json) {
    if (!json.IsText()) return ReadNumber(type, value, json);
    int64_t number = 0;
    Parse(json, [&](const std::string& text) { number = ParseEnum(type.values, text); });
    StoreWhole(type, value, number, json);
  }

  void StoreWhole(const Type& type, void* value, int64_t number, const Json& json) {
    // Stored first and then read back: 300 in an unsigned byte comes back as 44, -1 as 255, and
    // both fail. The value is overwritten by then.
    std::memcpy(value, &number, type.size);
    if (LoadWhole(type, value) != number) json.Fail(fmt::format("{} is too large here", json.Print()));
  }

  void ReadText(const Type& type, void* value, const Json& json) {
    Parse(json, [&](const std::string& text) { type.fromText(value, text); });
  }

  void ReadNames(const Type& type, void* value, const Json& json) {
    // The names listed replace the old ones; an empty list leaves all bytes zero.
    std::memset(value, 0, type.size);
    for (const Json& name : json.AsList()) Parse(name, [&](const std::string& text) { type.addName(value, text); });
  }

  template <class Callback>
  void Parse(const Json& json, Callback&& parse) {
    // AsText stays outside AtPlace: its error carries the place already and would get it twice.
    auto& text = json.AsText();
    AtPlace(json, [&] { parse(text); });
  }

  // What a text form finds wrong gets its place.
  template <class Callback>
  void AtPlace(const Json& json, Callback&& parse) {
    try {
      parse();
    } catch (const std::exception& error) {
      json.Fail(error.what());
    }
  }

  void ReadList(const Type& type, void* value, const Json& json) {
    auto& elements = json.AsList();
    // The list is replaced, not merged: emptied first, it grows with fresh elements.
    type.resize(value, 0);
    type.resize(value, elements.size());
    const Type& element = *type.element;
    // In authored text a null among shared objects fails, unless their type says that they may be
    // missing.
    const bool mayBeNull = !Strict() || element.kind != Kind::Shared || element.element->mayBeMissing;
    for (size_t i = 0; i < elements.size(); i++) {
      if (elements[i].IsNull() && !mayBeNull)
        elements[i].Fail(fmt::format("a {} is missing here", element.element->name));
      ReadStep({{}, i}, element, type.at(value, i), elements[i]);
    }
  }

  void ReadMap(const Type& type, void* value, const Json& json) {
    type.resize(value, 0);
    for (auto& [name, element] : json.AsObject()) {
      void* place = nullptr;
      // A key has no line of its own, so an error in it is told with the line of its element.
      AtPlace(element, [&] {
        place = type.atKey(value, name);
        if (type.key->check && Strict()) type.key->check(name);
      });
      ReadStep({name}, *type.element, place, element);
    }
  }

  void ReadRecord(const Type& type, void* value, const Json& json) {
    if (json.IsText() && type.fromText) return ReadText(type, value, json);
    if (json.IsList() && type.fromList) return ReadShortRecord(type, value, json);
    auto& fields = type.Fields();
    size_t next = 0;  // members mostly come in the order of the fields
    for (auto& [name, member] : json.AsObject()) {
      // With fields A, B, C and members c, a, b, the search finds c at 2 and a at 0; b is then
      // next without a search. An unknown name leaves next at the end, so the following member is
      // searched for.
      if (next == fields.size() || !IsCalled(fields[next], name, json)) next = FieldIndex(fields, name, json);
      if (next < fields.size()) {
        ReadStep({name}, *fields[next].type, fields[next].In(value), member);
        ++next;
      } else if (const auto* other =
                     FindBy(&std::pair<std::string_view, std::string_view>::first, name, type.otherNames)) {
        // The second name tells the field. If it names none, the member's content is read into
        // this same record, as if it stood one level up.
        if (const Field* field = type.FindField(other->second))
          ReadStep({name}, *field->type, field->In(value), member);
        else
          ReadStep({name}, type, value, member);
      } else if (Strict() && std::isupper(name[0])) {
        // Outside authored text unknown members are passed over. Here they fail, with a hint of
        // its own for a capital letter.
        member.Fail(fmt::format("\"{}\" should begin with a small letter", name));
      } else if (Strict() && name != "$type") {
        member.Fail(fmt::format("{} has no field \"{}\"", type.name, name));
      }
    }
  }

  static bool IsCalled(const Field& field, std::string_view name, const Json& json) {
    // Authored text must use the small letter; other text may use either spelling.
    return IsAuthoredAs(field.name, name) || (!json.IsAuthored() && field.name == name);
  }

  static size_t FieldIndex(const std::vector<Field>& fields, std::string_view name, const Json& json) {
    return std::ranges::find_if(fields, [&](auto& field) { return IsCalled(field, name, json); }) - fields.begin();
  }

  // [1, 2] in place of {"x": 1, "y": 2}.
  void ReadShortRecord(const Type& type, void* value, const Json& json) {
    auto& elements = json.AsList();
    auto& fields = type.Fields();
    // Fewer elements are fine: the fields behind them stay as they were.
    if (elements.size() > fields.size()) json.Fail(fmt::format("{} has only {} numbers", type.name, fields.size()));
    for (size_t i = 0; i < elements.size(); i++) ReadStep({{}, i}, *fields[i].type, fields[i].In(value), elements[i]);
  }

  void ReadShared(const Type& type, void* pointer, const Json& json) {
    std::shared_ptr<Object> object;
    if (json.IsText() && Strict()) return (*resolve)(json, type, pointer);
    if (type.element->fromJson && !json.IsNull()) {
      object = type.element->fromJson(json);
      if (Strict()) CheckOwnForm(json, *object, *type.element);
    } else if (!json.IsNull()) {
      auto& record = ClassToCreate(*type.element, json);
      object = Create(record);
      ReadRecord(record, dynamic_cast<void*>(object.get()), json);
    }
    // The pointer is set last, so an error while reading leaves it as it was. Null arrives here
    // too, as an empty object.
    if (!type.share(pointer, object)) json.Fail(fmt::format("this is no {}", type.element->name));
  }

  // A class with a form of its own knows the names that it would write.
  void CheckOwnForm(const Json& json, const Object& object, const Type& type) {
    for (const Field& field : TypeOf(object).Fields())
      if (field.type->check) AtPlace(json, [&] { field.type->check(field.type->toText(field.In(&object))); });
    if (!json.IsObject()) return;
    // Written back, the object shows which names it knows: if it writes "radius", a member "radus"
    // fails. This needs a toJson that writes every member that fromJson reads.
    const Json written = type.toJson(object);
    const auto& fields = written.AsObject();
    for (auto& [member, value] : json.AsObject())
      if (std::ranges::none_of(fields, [&](auto& field) { return IsAuthoredAs(field.name, member); }))
        value.Fail(fmt::format("{} has no field \"{}\"", type.name, member));
  }

  // The declared class, or the one that "$type" names. Text from outside may only name records that fit.
  const Type& ClassToCreate(const Type& declared, const Json& json) {
    const Type* type = &declared;
    if (auto* tag = json.Find("$type")) {
      Parse(*tag, [&](std::string_view name) {
        // "Game.Tank, Game" gives "Game.Tank". Authored text may leave the package out; elsewhere
        // that counts as no class.
        const auto end = name.find(',');  // behind it stands the package
        type = end != name.npos || Strict() ? FindType(name.substr(0, end)) : nullptr;
      });
      if (!type && Strict()) tag->Fail(fmt::format("no class {} is registered", tag->Print()));
      // This comes before anything is created. Tracked classes are refused even where they would
      // fit.
      if (!type || !IsA(*type, declared) || IsA(*type, typeid(Tracked)))
        tag->Fail(fmt::format("{} is no {}", tag->Print(), declared.name));
    }
    if (type->IsAbstract()) json.Fail(fmt::format("\"$type\" must tell which {} this is", type->name));
    return *type;
  }

  const Resolve* resolve;  // only for authored text
  std::vector<Step> steps;
};

}  // namespace

void ReadJson(const Type& type, void* value, const Json& json) { Reader(nullptr).ReadAll(type, value, json); }

// The Reader keeps a pointer to resolve, which needs to live just as long as this call.
void ReadAuthored(const Type& type, void* value, const Json& json, const Resolve& resolve) {
  Reader(&resolve).ReadAll(type, value, json);
}

}  // namespace Engine
