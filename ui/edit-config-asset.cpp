#include "ui/edit-config-asset.h"

#include "commons/Runtime/Utilities/strings.h"
#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/data/json.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

using Commons::StringUtility::ConvertPascalCaseToSpaces;

// Numbers, texts and choices have a control, and records and lists that hold some.
static bool IsEditable(const Type& type) {
  if (type.kind == Kind::List) return IsEditable(*type.element);
  if (type.kind == Kind::Float || type.kind == Kind::Whole || type.kind == Kind::Text || type.kind == Kind::Enum)
    return true;
  if (type.kind != Kind::Record || type.IsAbstract()) return false;
  const std::vector<Field>& fields = type.Fields();
  return std::ranges::any_of(fields, [](const Field& field) { return IsEditable(*field.type); });
}

// A number or a text with its name, typed by the developer.
class EditableInputField : public Component {
 public:
  Ref<TextInput> inputField;
  Ref<Text> label;

  void Edit(const std::string& propertyName, const Type& type, void* value) {
    const Json present = Json::Parse(WriteJson(type, value));
    label->text = propertyName;
    inputField->value = present.IsText() ? present.AsText() : present.Print();
    inputField->changed.Add(*this, [&type, value](const std::string& text) { Read(type, value, text); });
  }
  DESCRIBE(EditableInputField, (Component), inputField, label)

 private:
  // What is no number yet changes nothing.
  static void Read(const Type& type, void* value, const std::string& text) {
    try {
      ReadJson(type, value, type.kind == Kind::Text ? Json(text) : Json::Parse(text));
    } catch (const std::exception&) {
    }
  }
};
REGISTER(EditableInputField)

class EditConfigAssetView : public Component {
 public:
  Ref<Text> title;
  Ref<Button> back, close;
  Ref<SceneObject> rows, nameRow, inputRow, choiceRow;

  void OnStart() override {
    back->clicked.Add(*this, [this] { ListSettings(); });
    close->clicked.Add(*this, [this] { Destroy(*object); });
    ListSettings();
  }
  DESCRIBE(EditConfigAssetView, (Component), title, back, close, rows, nameRow, inputRow, choiceRow)

 private:
  void Clear(std::string_view newTitle) {
    DestroyChildren(*rows);
    rows->Get<Rect>()->SetPosition({0, 0});
    title->text = newTitle;
  }

  void ListSettings() {
    Clear("Settings");
    back->object->SetActive(false);
    for (const auto& [address, settings] : Assets::LoadedSettings()) {
      if (!IsEditable(TypeOf(*settings))) continue;
      SceneObject& row = Clone(*nameRow, &*rows);
      row.Child("Label")->Get<Text>()->text = address;
      row.Get<Button>()->clicked.Add(*this, [this, settings = settings] { Setup(settings); });
    }
  }

  void Setup(const std::shared_ptr<Settings>& settings) {
    const Type& type = TypeOf(*settings);
    Clear(ConvertPascalCaseToSpaces(type.name));
    back->object->SetActive(true);
    asset = settings;
    CreateControls("", type, dynamic_cast<void*>(settings.get()));
  }

  void CreateControls(const std::string& label, const Type& type, void* value) {
    const std::string within = label.empty() ? "" : label + " ";
    if (!IsEditable(type)) return Log::Info("{} can't be changed here", label);
    if (type.kind == Kind::List) {
      for (size_t i = 0; i < type.count(value); ++i)
        CreateControls(within + std::to_string(i + 1), *type.element, type.at(value, i));
    } else if (type.kind == Kind::Record) {
      for (const Field& field : type.Fields()) {
        std::string name(field.name);
        name[0] = char(std::toupper(name[0]));
        CreateControls(within + ConvertPascalCaseToSpaces(name), *field.type, field.In(value));
      }
    } else {
      CreateControl(label, type, value);
    }
  }

  void CreateControl(const std::string& label, const Type& type, void* value) {
    SceneObject& row = Clone(type.kind == Kind::Enum ? *choiceRow : *inputRow, &*rows);
    if (type.kind != Kind::Enum) return row.Get<EditableInputField>()->Edit(label, type, value);
    row.Child("Label")->Get<Text>()->text = label;
    LetChoose(*row.Child("Choice"), type, value);
  }

  // Each tap takes the next one.
  void LetChoose(SceneObject& button, const Type& type, void* value) {
    const Ref<Text> label = button.Child("Label")->Get<Text>();
    const Json present = Json::Parse(WriteJson(type, value));
    label->text = present.IsText() ? present.AsText() : NameOf(type.values, present.AsWhole());
    button.Get<Button>()->clicked.Add(*this, [&type, value, label] {
      const auto now =
          std::ranges::find_if(type.values, [&](const EnumValue& choice) { return choice.name == label->text; });
      const size_t next = size_t(now - type.values.begin() + 1) % type.values.size();
      label->text = type.values[next].name;
      ReadJson(type, value, Json(label->text));
    });
  }

  std::shared_ptr<Settings> asset;  // whose fields are seen
};
REGISTER(EditConfigAssetView)

class EditingKey : public Component {
 public:
  void Update() override {
    if (!Input::WasPressed("F2")) return;
    if (panel)
      Destroy(*panel);
    else
      KeepAcrossScenes(*(panel = &Clone(Assets::NeedTemplate("edit-config-asset"))));
  }
  DESCRIBE(EditingKey, (Component))

 private:
  Ref<SceneObject> panel;
};
REGISTER(EditingKey)

void WatchForEditing() {
  SceneObject& watcher = CreateObject("EditingKey");
  KeepAcrossScenes(watcher);
  watcher.Add<EditingKey>();
}

}  // namespace Talvero::UI
