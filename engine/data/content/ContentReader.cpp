/*
 * Makes the objects, components and settings that a tree of content nodes describes. A Reader
 * serves one file: it walks the nodes and writes values straight into the fields through their
 * type tables. References to objects may point at something further down, so they are gathered as
 * wires and connected in Finish, when the whole file stands. Until then the roots belong to Trees,
 * which deletes them if a mistake is thrown. The names of layers are shared by all readers and
 * come from the game through LayerNames.
 */
#include "engine/data/content/ContentReader.h"

#include "engine/core/InterfaceLayers.h"
#include "engine/core/Methods.h"
#include "engine/core/Transform.h"
#include "engine/core/World.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentValues.h"
#include "engine/data/content/CurveRows.h"
#include "engine/data/content/OpenBundles.h"
#include "engine/data/content/RectPlace.h"
#include "engine/data/content/Wiring.h"

namespace Engine {
namespace {

// Inside a function, so that the table exists as soon as somebody asks for it, also while other
// globals are still being made.
std::span<const EnumName>& NamesOfLayers() {
  static std::span<const EnumName> names;
  return names;
}

// The transform that has a rectangle belongs to the interface, which the game's servers do without. Its fields are those of a RectPlace.
const ClassInfo* RectClass() {
  // Looked for once, at the first call, and the answer is kept: the class has to be registered
  // before that.
  static const std::vector<const ClassInfo*> found = Registry::Find("Engine::RectTransform");
  return found.empty() ? nullptr : found[0];
}
// Only for an object whose transform is a rectangle. The fields are matched by name, and neither
// the class nor the found field is checked for null, so a field added to RectPlace needs a twin of
// the same name and type in the class.
RectPlace PlaceOf(const SceneObject& object) {
  RectPlace place;
  for (const Field& field : RecordTypeOf<RectPlace>().Fields)
    field.Type->Copy(field.In(&place), RectClass()->Fields().Find(field.Name)->In(dynamic_cast<const void*>(object.Transform())));
  return place;
}
void WritePlace(const SceneObject& object, const RectPlace& place) {
  for (const Field& field : RecordTypeOf<RectPlace>().Fields)
    field.Type->Copy(RectClass()->Fields().Find(field.Name)->In(dynamic_cast<void*>(object.Transform())), field.In(&place));
}

// Objects without a scene, until somebody takes them.
struct Trees {
  // A mistake in the middle of a file unwinds the Reader and comes through here with the objects
  // made so far. ReadObjects empties the list when it succeeds, and nothing is deleted then.
  ~Trees() {
    for (SceneObject* root : roots) World::DeleteTree(*root);
  }
  std::vector<SceneObject*> roots;
};

// The component or settings whose fields are read, and how deep in them.
struct Where {
  // Null in a settings file, which has no object around it; ReadFields then wires nothing by name.
  SceneObject* host = nullptr;
  Component* part = nullptr;
  // Null until MakeSettings fills it in for a settings file. Settings written inside a field keep
  // the owner of that field.
  const ClassInfo* owner = nullptr;
  int line = 0;
  bool isNew = true;  // or it came with a template, and keeps what the file does not mention
  bool isInList = false;
  std::string scope = {};  // "tab." inside the record `tab`

  std::string FieldName(std::string_view name) const { return scope + std::string(name); }
  // Gives a copy, so the scope of the caller stays as it was. In("tab") and then In("icon") make
  // the scope "tab.icon.", and FieldName("label") gives "tab.icon.label".
  Where In(std::string_view record) const {
    Where inside = *this;
    inside.scope.append(record).append(".");
    return inside;
  }
};

// Used for one file and one call: Finish passes on the wires and the reports, so it has to come
// after the last node has been read and before the roots are handed out.
class Reader {
public:
  Reader(const std::string& file, AssetSet& set) : file(file), set(set) {}

  std::vector<SceneObject*> ReadObjects(const ContentNode& list) {
    if (!list.IsList()) list.Expected("a list of objects");
    for (const ContentNode& node : list.items) Make(node, nullptr);
    Finish();
    return std::exchange(trees.roots, {});
  }

  Ref<Asset> ReadSettings(const ContentNode& node) {
    Ref<Asset> settings;
    MakeSettings({.line = node.line}, valueTypeOf<Ref<Asset>>, &settings, node);
    Finish();
    return settings;
  }

private:
  // --- Objects ---

  void Make(const ContentNode& node, SceneObject* parent) {
    if (!node.IsMap()) node.Expected("an object with a name");
    const ContentNode* original = node.Find("template");
    const ContentNode* name = node.Find("name");
    if (!original && !name) node.Refuse("an object has neither a name nor a template");
    SceneObject* object = nullptr;
    if (original) {
      Ref<SceneObject> found;
      // The loaded template is shared, so a copy of it is changed below and the template itself
      // stays as it is.
      LoadFor(valueTypeOf<Ref<SceneObject>>, &found, *original);
      if (!found) original->Refuse("there is no template " + original->text);
      object = &World::Clone(*found);
    } else {
      const ClassInfo& place = PlaceClass(node, parent);
      object = new SceneObject("", place);
      // Puts the defaults of a RectPlace in place of those of the transform; a `rect` in the file
      // then changes them.
      if (&place == RectClass()) WritePlace(*object, {});
    }
    // Has its parent, or its place among the roots, before Change reads the rest. If that raises a
    // mistake, the object is deleted along with its tree.
    if (parent)
      object->Transform()->SetParent(parent->Transform(), false);
    else
      trees.roots.push_back(object);
    Change(*object, node, original != nullptr);
  }

  // A child of a rectangle is one too, as large as its parent unless the file says otherwise.
  static const ClassInfo& PlaceClass(const ContentNode& node, const SceneObject* parent) {
    // The class of a transform is fixed when its object is made, so this looks ahead at the
    // components before any of them exists. A rectangle goes first, then the first component that
    // needs a certain transform, then the plain one.
    const ClassInfo* rect = RectClass();
    if (rect && (node.Find("rect") || (parent && &parent->Transform()->Class() == rect))) return *rect;
    if (const ContentNode* components = node.Find("components"))
      for (const ContentNode& each : components->items)
        if (const ClassInfo* needed = KindOfComponent(each).Place) return *needed;
    return ClassOf<Transform>();
  }

  // The order counts. `set` comes before `children`, so it finds what the template brought and not
  // what the file adds. `components` comes after `set`, so where both write the same field,
  // `components` wins.
  void Change(SceneObject& object, const ContentNode& node, bool isCopy) {
    for (std::size_t index = 0; index < node.items.size(); ++index) {
      const std::string& key = node.keys[index];
      const ContentNode& value = node.items[index];
      if (key == "template" || key == "set" || key == "components" || key == "children") continue;
      if (!SetProperty(object, key, value)) value.Refuse("an object has no " + key);
    }
    if (const ContentNode* changes = node.Find("set")) {
      if (!isCopy) changes->Refuse("only copies of templates are changed by `set`");
      if (!changes->IsMap()) changes->Expected("fields with their values");
      for (std::size_t index = 0; index < changes->items.size(); ++index) SetBelow(object, changes->keys[index], changes->items[index]);
    }
    if (const ContentNode* components = node.Find("components")) ReadComponents(object, *components, isCopy);
    if (const ContentNode* children = node.Find("children")) ReadChildren(object, *children, isCopy);
  }

  // False for a key that is no property, and the callers differ in what they make of it: Change
  // refuses the key, while SetBelow goes on searching.
  bool SetProperty(SceneObject& object, std::string_view key, const ContentNode& value) {
    if (key == "name") {
      object.SetName(ReadPlainValue<std::string>(value));
    } else if (key == "active") {
      object.SetActive(ReadPlainValue<bool>(value));
    } else if (key == "tag") {
      object.SetTag(ReadPlainValue<std::string>(value));
    } else if (key == "layer") {
      object.SetLayer(ReadLayer(value));
    } else if (key == "position") {
      ReadPlaceField(object, "localPosition", value);
      // For a rectangle x and y must be 0: a position of 0, 0, 5 passes, 10, 0, 0 is refused.
      if (&object.Transform()->Class() == RectClass() && vec2(ReadPlainValue<vec3>(value)) != vec2(0))
        value.Refuse("a rectangle lies where `rect` says; its position has a depth only");
    } else if (key == "rotation") {
      ReadPlaceField(object, "localRotation", value);
    } else if (key == "scale") {
      ReadPlaceField(object, "localScale", value);
    } else if (key == "rect") {
      if (&object.Transform()->Class() != RectClass()) value.Refuse("this object has no rectangle");
      // Starts from the present place, so that a copy keeps what its template says about
      // everything that `rect` leaves out.
      RectPlace place = PlaceOf(object);
      place.Change(value);
      WritePlace(object, place);
    } else {
      return false;
    }
    return true;
  }

  // Without a setter: nobody has looked at the place yet, and a rectangle cannot be worked out before all objects stand.
  static void ReadPlaceField(const SceneObject& object, std::string_view name, const ContentNode& value) {
    const Field& field = *RecordTypeOf<Transform>().Find(name);
    ReadPlainValue(*field.Type, field.In(object.Transform()), value);
  }

  static int ReadLayer(const ContentNode& node) {
    // Names go first, so a layer whose name looks like a number is still found by that name.
    // Numbers end at 31 because a mask has one bit of 32 for each layer.
    for (const EnumName& layer : NamesOfLayers())
      if (node.Says(layer.Name)) return static_cast<int>(layer.Value);
    const auto number = ReadPlainValue<std::uint8_t>(node);
    if (number > 31) node.Expected("a layer from 0 to 31");
    return number;
  }

  void ReadComponents(SceneObject& object, const ContentNode& list, bool isCopy) {
    if (!list.IsList()) list.Expected("a list of components");
    for (const ContentNode& node : list.items) {
      const ClassInfo& info = *KindOfComponent(node).Info;
      // In a copy, a component that the template has already is meant.
      Component* component = nullptr;
      if (isCopy)
        object.ForEachComponent([&](Component& each) {
          // The very class counts, not one derived from it, and the first of several is taken.
          if (!component && &each.Class() == &info) component = &each;
        });
      const bool isNew = !component;
      if (isNew) component = Add(info, object, node);
      // A component may be written without fields, as `- Button` or `- Button:`. ReadFields has to
      // run for it all the same, since that is where its references are wired by name.
      static const ContentNode noFields{.form = ContentNode::Form::Map};
      const ContentNode& fields = node.IsMap() && !node.items[0].IsNothing() ? node.items[0] : noFields;
      ReadFields({&object, component, &info, node.line, isNew}, info.Fields(), dynamic_cast<void*>(component), fields);
    }
  }

  // The world refuses a component with a logic_error, which knows no line; here it becomes a
  // mistake at the line of the component.
  static Component* Add(const ClassInfo& info, SceneObject& object, const ContentNode& node) {
    try {
      return object.AddComponent(info).Get();
    } catch (const std::logic_error& problem) { node.Refuse(problem.what()); }
  }

  struct ComponentKind {
    const ClassInfo* Info = nullptr;
    const ClassInfo* Place = nullptr;  // the class of transform that it needs, if any
  };
  // Remembers each class by the name used in the files, because finding out its transform means
  // making an example component. The entry is filled in last, so a name that was refused is looked
  // up again next time. The map is never destroyed, and its entries do not move when it grows, so
  // the returned reference stays good.
  static const ComponentKind& KindOfComponent(const ContentNode& node) {
    if (!node.IsText() && !(node.IsMap() && node.keys.size() == 1)) node.Expected("a component, with its fields behind a colon");
    const std::string& name = node.IsMap() ? node.keys[0] : node.text;
    static auto* known = new std::unordered_map<std::string, ComponentKind>();
    ComponentKind& kind = (*known)[name];
    if (!kind.Info) {
      try {
        const ClassInfo& info = Registry::Find<Component>(name);
        kind = {&info, dynamic_cast<Component&>(*info.Create()).NeededTransform()};
      } catch (const std::runtime_error& problem) { node.Refuse(problem.what()); }
    }
    return kind;
  }

  void ReadChildren(SceneObject& parent, const ContentNode& list, bool isCopy) {
    if (!list.IsList()) list.Expected("a list of objects");
    for (const ContentNode& node : list.items) {
      // In a copy, a name that the template has there means that very child.
      const ContentNode* name = isCopy && !node.Find("template") ? node.Find("name") : nullptr;
      // An entry with a template is made anew even if a child of that name is there. A child that
      // is found is changed as a copy, so `set` works in it too.
      const Ref<Transform> present = name ? parent.Transform()->FindChild(name->text) : Ref<Transform>();
      if (present)
        Change(*present->Host(), node, true);
      else
        Make(node, &parent);
    }
  }

  // "Label.text" is a field of the nearest such component, or of the nearest object of that name; "Frame/Icon.active" is looked for
  // below Frame.
  void SetBelow(SceneObject& copy, const std::string& key, const ContentNode& value) {
    // The name ends at the first dot behind the last slash. In "Frame/Icon.active" the slash is at
    // 5 and the dot at 10, so the name is "Icon" and the field "active". Without a slash, npos + 1
    // wraps round to 0, and "Label.text" gives "Label" and "text".
    const auto slash = key.rfind('/');
    const auto dot = key.find('.', slash == std::string::npos ? 0 : slash);
    if (dot == std::string::npos) value.Refuse(key + " names no field: write Component.field");
    const std::string name = key.substr(slash + 1, dot - slash - 1), field = key.substr(dot + 1);
    SceneObject* from = &copy;
    // Tries the path from one object after another; the visitor that ends the search leaves its
    // find in `from`.
    if (slash != std::string::npos && !FindNearest(copy, [&](SceneObject& object) {
          from = FollowPath(object, std::string_view(key).substr(0, slash));
          return from != nullptr;
        }))
      value.Refuse("the template has no " + key.substr(0, slash));
    // In an object of the right name any component may own the field, and they are asked before
    // the properties of the object itself, such as active. A component of the right name that
    // lacks the field does not end the search.
    const bool isSet = FindNearest(*from, [&](SceneObject& object) {
      const bool isNamed = object.Name() == name;
      bool isFound = false;
      object.ForEachComponent([&](Component& component) {
        if (!isFound && (isNamed || component.Class().ShortName == name)) isFound = SetField(object, component, field, value);
      });
      return isFound || (isNamed && SetProperty(object, field, value));
    });
    if (!isSet) value.Refuse("the template has no " + key);
  }

  // Follows a path such as "tab.icon" through the records: `tab` moves the place and the scope
  // inward, `icon` is the last step and is written. A missing field, or a step through something
  // that is no record, gives false before anything has been changed.
  bool SetField(SceneObject& object, Component& component, std::string_view path, const ContentNode& value) {
    const RecordType* record = &component.Class().Fields();
    void* place = dynamic_cast<void*>(&component);
    Where where{&object, &component, &component.Class(), value.line, false};
    for (;;) {
      const auto dot = path.find('.');
      const Field* field = record->Find(path.substr(0, dot));
      if (!field) return false;
      place = field->In(place);
      if (dot == std::string_view::npos) {
        ReadValue(where, *field->Type, place, value, field->Name);
        return true;
      }
      if (field->Type->Kind != FieldKind::Record) return false;
      record = &field->Type->Record();
      where = where.In(field->Name);
      path.remove_prefix(dot + 1);
    }
  }

  // --- Fields ---

  // Fields that are not mentioned keep their defaults; references among them are wired.
  void ReadFields(const Where& where, const RecordType& record, void* to, const ContentNode& node, std::string_view keyOfClass = {}) {
    if (!node.IsMap()) node.Expected("fields with their values");
    for (std::size_t index = 0; index < node.items.size(); ++index) {
      const std::string& key = node.keys[index];
      // `type` in settings names their class and is no field of it.
      if (key == keyOfClass) continue;
      const Field* field = record.Find(key);
      if (!field) RefuseField(record, key, node.items[index]);
      ReadValue(where, *field->Type, field->In(to), node.items[index], field->Name);
    }
    // Wiring by name is for new parts of an object. What came with a template keeps its
    // references, and elements of a list would all look for the same name.
    if (!where.host || !where.isNew || where.isInList) return;
    // This relies on the order of FieldKind: from Record on there may be only records and
    // references, since WireByName takes whatever is not a Reference for a record.
    for (const Field& field : record.Fields)
      if (field.Type->Kind >= FieldKind::Record && !node.Find(field.Name)) WireByName(where, *field.Type, field.In(to), field.Name);
  }

  [[noreturn]] static void RefuseField(const RecordType& record, const std::string& key, const ContentNode& node) {
    std::string known;
    for (const Field& field : record.Fields) known += (known.empty() ? "" : ", ") + std::string(field.Name);
    node.Refuse(std::string(Detail::WithoutNamespaces(record.Name)) + " has no field " + key + ", only " + known);
  }

  // Goes down into records that the file does not mention, so `icon` in `tab` is wired as
  // "tab.icon". References to assets are left alone, and so are method calls, which need a method
  // as well as an object. The wanted name is empty, which marks the wire as not written in the
  // file.
  void WireByName(const Where& where, const ValueType& type, void* to, std::string_view name) {
    if (type.Kind == FieldKind::Reference) {
      if (!type.IsToAsset()) AddWire(where, type, to, name, "", where.line);
    } else if (!IsMethodCall(type)) {
      const Where inside = where.In(name);
      for (const Field& field : type.Record().Fields)
        if (field.Type->Kind >= FieldKind::Record) WireByName(inside, *field.Type, field.In(to), field.Name);
    }
  }

  // A wire holds the bare address of the field until Finish. Whatever contains that field must not
  // move or be resized in between, unless its wires are dropped first.
  void AddWire(const Where& where, const ValueType& type, void* to, std::string_view name, std::string wanted, int line) {
    wires.push_back({&type, to, where.host, where.owner, where.part, where.FieldName(name), std::move(wanted), line});
  }

  // What was to be wired in a field that is now written once more.
  void DropWires(const Component* part, const std::string& field) {
    // Dropping "tab" takes the wires of "tab" and "tab.icon" but not that of "table", whose next
    // letter is no dot. Otherwise an older wire would overwrite the new value in Finish, or write
    // into list elements that are gone.
    std::erase_if(wires, [&](const Wire& wire) {
      return wire.Part == part && wire.Field.starts_with(field) && (wire.Field.size() == field.size() || wire.Field[field.size()] == '.');
    });
  }

  void ReadValue(const Where& where, const ValueType& type, void* to, const ContentNode& node, std::string_view name) {
    // Elements of a list share the name of the list. Dropping wires for the second element would
    // take away those of the first, so it is done once, for the list as a whole.
    if (!where.isNew && !where.isInList) DropWires(where.part, where.FieldName(name));
    switch (type.Kind) {
      case FieldKind::List:
        if (node.IsMap() && &type == &valueTypeOf<std::vector<Curve>>) return ReadCurveRows(*static_cast<std::vector<Curve>*>(to), node);
        return ReadList(where, type, to, node, name);
      case FieldKind::Optional:
        // Emptied first, so that nothing of an earlier value, say from a template, remains in the
        // new one.
        type.Resize(to, 0);
        if (node.IsNothing()) return;
        type.Resize(to, 1);
        return ReadValue(where, *type.Element, type.At(to, 0), node, name);
      case FieldKind::Record:
        if (IsMethodCall(type)) return ReadMethodCall(where, *static_cast<MethodCall*>(to), node, name);
        if (const Field* inner = WrappedField(type.Record(), node))
          return ReadValue(where.In(name), *inner->Type, inner->In(to), node, inner->Name);
        return ReadFields(where.In(name), type.Record(), to, node);
      case FieldKind::Reference: return ReadReference(where, type, to, node, name);
      default: return ReadPlainValue(type, to, node);
    }
  }

  // The field that is meant when a record is written as the value that it wraps: its only list, or its `Default`.
  static const Field* WrappedField(const RecordType& record, const ContentNode& node) {
    // For a record with the fields Default and Hover, a plain text goes to Default, and a map that
    // begins with Hover is read as the record itself. A map whose first key is no field of the
    // record is taken as the value of Default. An empty map is the record with nothing mentioned.
    if (record.Fields.empty() || node.IsNothing()) return nullptr;
    const Field& first = record.Fields.front();
    if (first.Name != "Default")
      return record.Fields.size() == 1 && node.IsList() && first.Type->Kind == FieldKind::List ? &first : nullptr;
    const bool namesOwnField = node.IsMap() && (node.keys.empty() || record.Find(node.keys.front()));
    return namesOwnField ? nullptr : &first;
  }

  static bool IsMethodCall(const ValueType& type) { return &type.Record() == &RecordTypeOf<MethodCall>(); }

  // "Opening.OnMovieRequested"
  void ReadMethodCall(const Where& where, MethodCall& call, const ContentNode& node, std::string_view name) {
    // Split at the last dot, so the object may be a path: "Menu/Opening.OnMovieRequested" gives
    // "Menu/Opening" and the method. A list or a map has no text, hence no dot, and is refused
    // here too.
    const auto dot = node.text.rfind('.');
    if (dot == std::string::npos) node.Expected("an object and its method, like Opening.OnMovieRequested");
    call.method = node.text.substr(dot + 1);
    AddWire(where, valueTypeOf<Ref<SceneObject>>, &call.object, name, node.text.substr(0, dot), node.line);
  }

  void ReadList(const Where& where, const ValueType& type, void* to, const ContentNode& node, std::string_view name) {
    if (!node.IsList() && !node.IsNothing()) node.Expected("a list");
    // Down to nothing first, so that the elements start from their defaults instead of older
    // values. The full size is set before any element is read, because wires keep the addresses of
    // the elements.
    type.Resize(to, 0);
    type.Resize(to, node.items.size());
    // A name can mean one thing only, so what lies in lists is wired where the file says so.
    Where inside = where;
    inside.isInList = true;
    for (std::size_t index = 0; index < node.items.size(); ++index)
      ReadValue(inside, *type.Element, type.At(to, index), node.items[index], name);
  }

  void ReadReference(const Where& where, const ValueType& type, void* to, const ContentNode& node, std::string_view name) {
    // Cleared before anything else: `none` thereby also removes what a template had set, and a
    // name that finds nothing leaves the field empty.
    type.Set(to, nullptr);
    if (node.IsNothing() || node.Says("none")) return;
    if (node.IsList()) node.Expected("a name, none, or settings");
    if (node.IsMap()) {
      const ContentNode* original = node.Find("template");
      if (!original) return MakeSettings(where.In(name), type, to, node);
      // The field gets the template itself and not a copy, so there is nothing that further keys
      // could change.
      if (node.keys.size() > 1) node.Refuse("a reference to a template takes it as it is");
      if (!LoadFor(type, to, *original)) original->Refuse("there is no fitting template " + original->text);
    } else if (!type.IsToAsset()) {
      AddWire(where, type, to, name, node.text, node.line);
    } else if (!LoadFor(type, to, node)) {
      // An asset that is not found is no mistake: the field stays empty, and the name goes into
      // the report with its line. A missing template is refused instead.
      unwired.push_back({file, node.line, PathOf(where.host), std::string(where.owner->ShortName), where.FieldName(name), node.text});
    }
  }

  bool LoadFor(const ValueType& type, void* to, const ContentNode& path) {
    const std::shared_ptr<AssetSet> loaded = LoadNamed(type, to, ReadPlainValue<std::string>(path));
    set.Uses(loaded);
    return loaded != nullptr;
  }

  // --- Settings ---

  // Those of a file of their own, or written inside somebody's field, whose references are then wired as his.
  void MakeSettings(Where where, const ValueType& reference, void* to, const ContentNode& node) {
    const ClassInfo& info = SettingsClass(reference, to, node);
    const Ref<Asset> settings = set.Add(info, where.owner != nullptr);
    reference.Set(to, settings.Get());
    if (!where.owner) where.owner = &info;
    where.isNew = true;
    ReadFields(where, info.Fields(), dynamic_cast<void*>(settings.Get()), node, "type");
  }

  // The class that `type` names, among those that fit the reference; without it, the one that the reference is declared with.
  static const ClassInfo& SettingsClass(const ValueType& reference, void* to, const ContentNode& node) {
    const ContentNode* name = node.Find("type");
    std::vector<const ClassInfo*> fitting;
    if (name)
      fitting = Registry::Find(name->text);
    else if (const ClassInfo* own = Registry::Find(reference.Target()))
      fitting.push_back(own);
    std::erase_if(fitting, [&](const ClassInfo* info) {
      // Whether a class fits is tried out: the reference itself is asked to take an example of it.
      // Several classes may share a short name, and this leaves those that the field can hold.
      const std::unique_ptr<Object> example = info->Create();
      return !dynamic_cast<Asset*>(example.get()) || !reference.Set(to, example.get());
    });
    // The trials may have left the address of an example that is deleted by now, so the reference
    // is cleared before it is used or a mistake is thrown.
    reference.Set(to, nullptr);
    if (fitting.size() == 1) return *fitting[0];
    if (!name) node.Refuse("settings lack their type");
    std::string problem = fitting.empty() ? "no settings that fit here are named " + name->text : name->text + " may mean";
    for (const ClassInfo* each : fitting) problem += ' ' + std::string(each->FullName);
    name->Refuse(problem);
  }

  // Connect needs the finished trees, for a wire may lead to any object of the file. Its failures
  // join the assets that were not found, and Report gets both at once, because it replaces the
  // list of the file.
  void Finish() {
    for (Content::Unwired& each : Connect(wires, trees.roots, file)) unwired.push_back(std::move(each));
    Report(file, std::move(unwired));
  }

  // Both belong to the caller and have to outlive the Reader.
  const std::string& file;
  AssetSet& set;
  Trees trees;
  std::vector<Wire> wires;
  std::vector<Content::Unwired> unwired;
};

}  // namespace

std::optional<std::uint32_t> ReadLayerMask(std::string_view names) {
  // The last name is added to what stands before it, or taken away from that.
  const std::size_t joint = std::max(names.rfind(" + ") + 1, names.rfind(" - ") + 1);  // 0: a name alone
  // In "A + B" the joint is 2, the place of the sign; the last name begins at 4, and what stands
  // before ends at 1. Cutting from the end makes the signs work from left to right: with A as
  // layer 3 and B as layer 5, "A + B - A" is 8 | 32 = 40, then 40 without 8, which is 32.
  const std::string_view last = joint ? names.substr(joint + 2) : names;
  const auto layer = std::ranges::find(NamesOfLayers(), last, &EnumName::Name);
  if (layer == NamesOfLayers().end() && last != "World") return {};
  // World is every layer that is not of the interface. It is asked for first, because `layer` may
  // point past the end of the names then.
  const std::uint32_t mask = last == "World" ? ~InterfaceLayers : 1u << layer->Value;
  if (!joint) return mask;
  const std::optional<std::uint32_t> before = ReadLayerMask(names.substr(0, joint - 1));
  // One unknown name anywhere makes the whole expression void, rather than a mask with a part left
  // out.
  if (!before) return {};
  return names[joint] == '+' ? *before | mask : *before & ~mask;
}

// Keeps a view and no copy: the names must live as long as content is read. A later call replaces
// the earlier names.
Content::LayerNames::LayerNames(std::span<const EnumName> names) { NamesOfLayers() = names; }

// The Reader is gone before its mistake is turned into a FormatError, so the objects that were
// half made are deleted by the time the caller hears of it.
std::vector<SceneObject*> ReadObjects(const ContentNode& list, const std::string& file, AssetSet& set) {
  return InContentFile(file, [&] { return Reader(file, set).ReadObjects(list); });
}

Ref<Asset> ReadSettings(const ContentNode& node, const std::string& file, AssetSet& set) {
  return InContentFile(file, [&] { return Reader(file, set).ReadSettings(node); });
}

// The object itself goes first, then the first of its components that the reference accepts; once
// one is set, the later ones are not tried and cannot replace it. An object that is no SceneObject
// has no components to offer.
bool SetToObjectOrPart(const ValueType& reference, void* place, Object& object) {
  if (reference.Set(place, &object)) return true;
  bool isSet = false;
  if (const auto* host = dynamic_cast<SceneObject*>(&object))
    host->ForEachComponent([&](Component& component) { isSet = isSet || reference.Set(place, &component); });
  return isSet;
}

}  // namespace Engine
