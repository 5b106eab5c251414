/*
 * Builds the widget tree of a view: it creates entities for described reference fields that are
 * still empty and arranges them by a JSON layout or a generated default. Make drives the steps in
 * a fixed order: collect fields, make widgets, set templates aside, place boxes, read "values",
 * deal with fields left over, clear sample captions. Placing is recursive, because PlaceBox calls
 * Fill, which adds components, dresses the entity and lets FillBox pass the inner boxes back to
 * Place. The steps share `fields`, `samples` and the `mirrored` flag. A component that isn't one
 * of the basic widget kinds gets a nested ViewMaker of its own.
 */
#include "engine/ui/ViewMaker.h"

#include "engine/base/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/DefaultLayout.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/Mask.h"
#include "engine/ui/SampleTexts.h"
#include "engine/ui/ScrollArea.h"
#include "engine/ui/Style.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
/// Maximum depth of views within views. Deeper nesting means that views contain each other by mistake.
constexpr int DeepestNesting = 6;
// Counts the Make calls in progress on this thread. MakeWidget starts a nested Make for components
// with widgets of their own.
thread_local int nesting = 0;

/// All properties that a box in a layout file can have.
constexpr std::string_view Properties[] = {
    "field", "name",  "size",    "grow",    "dock",   "inset",   "fill",       "look",   "style",   "text", "items",
    "color", "align", "scroll",  "spacing", "hidden", "behind",  "components", "column", "row",     "grid", "stack",
    "cell",  "count", "columns", "values",  "rest",   "padding", "picture",    "scale",  "mirrored"};

// TakeSamples compares the picture's name with this to tell an untouched sample from a picture
// that the layout has set.
constexpr const char* SamplePicture = "placeholder";
// Used if a list's box has neither "items" nor "count".
constexpr int DefaultListLength = 3;
// PlaceInLine applies this to each axis on its own, where a picture has no preferred size yet.
constexpr Vector2 PictureSize{120, 120};
// The least width that NaturalSize gives a text if the box sets no width.
constexpr float ShortestText = 400;

// Reads a property into the copy of the default, so a missing one yields the default. The type of
// the default decides what is read: a string needs `std::string("Box")`, because a bare literal
// would make T a pointer.
template <class T>
T Value(const Json& box, const char* name, T otherwise) {
    if (auto found = box.find(name); found != box.end()) ReadJson(*found, otherwise);
    return otherwise;
}

/// Returns the preferred size of a widget that may never have been active. A width of 0 means any width.
Vector2 NaturalSize(const Entity& entity, float width) {
    // The height depends on the width, so the width has to be settled first.
    if (auto control = entity.Get<Control>()) {
        if (width == 0) width = control->PreferredWidth();
        return {width, control->PreferredHeight(width)};
    }
    auto graphic = entity.Get<Graphic>();
    // An entity that draws nothing and is no control has no natural size.
    if (!graphic) return {};
    // The game's texts may be longer than the sample.
    if (width == 0) width = std::max(graphic->PreferredWidth(), entity.Get<Text>() ? ShortestText : 0);
    return {width, graphic->PreferredHeight(width)};
}

/// Returns the alignment for texts that are placed at a side of their parent.
Side TowardsSide(Side side) {
    // Only the horizontal share counts. A share of 0 gives Left, 1 gives Right, and anything
    // between, such as 0.5, gives Center.
    float share = ShareOf(side).x;
    return share == 0 ? Side::Left : share == 1 ? Side::Right : Side::Center;
}

// Compares the exact type: a field that refers to a Text doesn't count as one that refers to a
// Graphic.
template <class T>
bool Refers(const ValueType& type) {
    return type.reference && type.reference->target == typeid(T);
}
}  // namespace

/// Collects the fields whose widget doesn't exist yet.
class ViewMaker::Collector : public Fields {
public:
    explicit Collector(std::deque<Field>& fields) : fields(fields) {}

private:
    // Keeps the addresses of the value and its type, so both must outlive the ViewMaker's work. A
    // list is missing if it has no elements: `missing` starts as true, and visiting a single
    // element clears it, even if that element is null.
    void Visit(const char* name, void* value, const ValueType& type) override {
        bool missing = type.reference && !type.reference->get(value);
        if (type.element && type.element().reference) {
            missing = true;
            type.each(value, [&](void*, const ValueType&) { missing = false; });
        }
        if (missing) fields.push_back({name, value, &type});
    }
    std::deque<Field>& fields;
};

/// Resolves references in layout files, which name a field of the view or an object below it.
class ViewMaker::ContentReferences final : public ReferenceResolver {
public:
    explicit ContentReferences(ViewMaker& maker) : maker(maker) {}

    // A field's name goes before a path below the root. The reference gets the entity itself if
    // its type accepts that, otherwise the first component that fits.
    void Resolve(const Json& reference, void* field, const ReferenceType& type) override {
        std::string path = reference.get<std::string>();
        Field* named = maker.Find(path);
        Entity* target = named ? named->entity : maker.root.Owner().Find(path);
        if (!target) return maker.Problem("nothing at \"" + path + "\"", &reference);
        if (type.assign(field, target)) return;
        for (auto& component : target->Components()) {
            if (type.assign(field, component.get())) return;
        }
    }
    // AddComponents passes the whole object of a component to the reader, including the "type"
    // that selects it, so this name is no mistake.
    void Unknown(const std::string& name, const Json& member) override {
        if (name != "type") maker.Problem("there is no property \"" + name + "\"", &member);
    }
    const Color* FindColor(std::string_view name) override {
        return Style::Of(maker.view.GetWorld()).colors.Find(name);
    }

private:
    ViewMaker& maker;
};

// MayMirror reads `file`, so `file` must stay declared before `mirrored`. A nested view takes over
// the state that the surrounding maker has at this moment: if that isn't mirrored, this one isn't
// either.
ViewMaker::ViewMaker(Component& view, RectTransform& root, const ViewMaker* around)
    : view(view),
      root(root),
      file("views/" + view.Type().name),
      mirrored(ReadsFromRight(view.GetWorld()) && (!around || around->mirrored) && MayMirror()) {}

// A view without a layout file may be mirrored. A file opts out with "mirrored": false at its top
// level.
bool ViewMaker::MayMirror() const {
    try {
        return !TemplateExists(file) || Value(ContentJson(file), "mirrored", true);
    } catch (const std::exception&) {
        return true;  // Make reports the error
    }
}

void ViewMaker::Make() {
    if (nesting >= DeepestNesting) return;
    // The destructor lowers the count on each way out, including the early return below and
    // exceptions.
    struct Count {
        Count() { ++nesting; }
        ~Count() { --nesting; }
    } count;
    Collector collector(fields);
    view.Describe(collector);
    // The collection must be complete before the first widget is made, because buttons and labels
    // look for each other in the whole list, whatever their order.
    for (Field& field : fields) MakeField(field);
    // Must come before the layout, so that templates count as placed and stay out of the default
    // layout.
    TakeTemplates();

    Json standard;
    if (!TemplateExists(file)) {
        std::vector<LayoutField> toPlace;
        for (const Field& field : fields) {
            // Lists have no entity yet, since MakeList creates it when their box is placed, so
            // they are recognized by their element type. Labels, templates and the view's own
            // components are already placed and drop out.
            if (!field.placed && (field.entity || field.type->element)) toPlace.push_back({field.name, KindOf(field)});
        }
        if (toPlace.empty()) return;
        standard = DefaultLayout(view.Type().name, std::move(toPlace), !root.Get<Canvas>());
    }
    Entity* whole = &root.Owner();
    // Points to the null `standard` until the file has been read, so the code after the try block
    // can use it even if reading fails.
    const Json* described = &standard;
    try {
        if (standard.is_null()) described = &ContentJson(file);
        const Json& layout = *described;
        // With a canvas, the layout is a box of its own inside the root. Otherwise the root itself
        // is the box, and its size and position are left to whoever placed it. "hidden" is then
        // handled here, because PlaceBox, which usually does so, isn't involved.
        if (root.Get<Canvas>()) {
            whole = Place(layout, root.Owner(), Kind::Stack, Side::TopLeft);
        } else {
            Fill(layout, root.Owner(), Side::Left);
            if (Value(layout, "hidden", false)) root.Owner().SetActive(false);
        }
        // Read after the boxes are placed, so that references can name any entity that the layout
        // has created.
        if (auto values = layout.find("values"); values != layout.end()) {
            ContentReferences references(*this);
            JsonReader({}, &references).ReadObject(*values, [&](Fields& all) { view.Describe(all); });
        }
    } catch (const JsonError& error) {
        Problem(error.what(), error.part);
    } catch (const std::exception& error) {
        Problem(error.what(), nullptr);
    }
    // Fields that the file doesn't mention.
    bool hidden =
        (described->is_object() && described->value("rest", "") == "hidden") || !whole || !whole->Get<LayoutGroup>();
    // A leftover widget joins the end of the main box if that arranges its children and "rest"
    // isn't "hidden". Otherwise it is switched off if it draws something; entities without a
    // graphic stay active, as they may carry logic. Lists that no box mentions have no entity and
    // are skipped.
    for (Field& field : fields) {
        if (field.placed || !field.entity) continue;
        if (!hidden) {
            Place(Json{{"field", field.name}}, *whole, Kind::Column, Side::Left);
        } else if (field.entity->Get<Graphic>()) {
            field.entity->SetActive(false);
        }
    }
    if (!ShowsSampleTexts(view.GetWorld())) TakeSamples();
}

// Widgets

ViewMaker::Field* ViewMaker::Find(std::string_view name) {
    // Names must match exactly, including case. The result points into `fields`, which doesn't
    // grow after the collection.
    for (Field& field : fields) {
        if (field.name == name) return &field;
    }
    return nullptr;
}

/// Returns true if the field refers to the view's canvas itself, by the names that views usually give it.
bool ViewMaker::BelongsToView(const Field& field) const {
    // A Canvas field always means the view's own canvas, while the more common types below also
    // need a telling name. MakeField gives such fields a component of the root instead of a new
    // child.
    if (Refers<Canvas>(*field.type)) return true;
    if (Refers<CanvasGroup>(*field.type))
        return EqualIgnoringCase(field.name, "group") || EqualIgnoringCase(field.name, "canvasGroup");
    if (Refers<RectTransform>(*field.type)) return HasWord(field.name, {"canvasRect"});
    return Refers<Entity>(*field.type) && EqualIgnoringCase(field.name, "baseObject");
}

/// Returns the field of a button's label, such as "startButtonText" for "startButton". Null if there is none.
ViewMaker::Field* ViewMaker::LabelOf(const Field& button) {
    std::string_view stem = Stem(button.name, {"Component"});
    for (Field& field : fields) {
        // A text that already has a widget can't become a label, which is why MakeField lets the
        // button go first.
        if (!Refers<Text>(*field.type) || field.entity) continue;
        if (Stem(field.name, {"Text", "Label"}) == stem) return &field;
    }
    return nullptr;
}

// Creates the widget of a single reference below the root, where it waits for its box. Fields that
// got a widget through another field, such as labels, are skipped, and so are lists, which
// MakeList handles.
void ViewMaker::MakeField(Field& field) {
    if (field.entity || !field.type->reference) return;
    const ReferenceType& type = *field.type->reference;
    if (BelongsToView(field)) {
        // `entity` stays null here, so PlaceBox reports a box that tries to place the view inside
        // itself.
        type.assign(field.value, MakeWidget(type, root.Owner(), field.name));
        field.placed = true;
        return;
    }
    if (Refers<Text>(*field.type)) {
        // It may be the label of a button that comes later.
        for (Field& button : fields) {
            // Making the button hands its built-in label to this field, so no separate text is
            // created. When the loop in Make reaches the button later, it already has an entity
            // and is skipped.
            if (Refers<Button>(*button.type) && !button.entity && LabelOf(button) == &field) return MakeField(button);
        }
    }
    field.entity = &Entity::Create(field.name, &root.Owner());
    RectTransform::Of(*field.entity);
    Object* made = MakeWidget(type, *field.entity, field.name);
    if (!made || !type.assign(field.value, made)) {
        Log(LogLevel::Warning, file + ": nothing can be made for " + field.name);
        // Leaves no empty entity behind. With a null `entity`, the field also stays out of the
        // default layout and the leftovers.
        field.entity->DestroyNow();
        field.entity = nullptr;
        return;
    }
    // Tests the object that was made, not the field's type, because a field that refers to a
    // Control gets a Button too.
    if (auto button = dynamic_cast<Button*>(made)) {
        if (Field* label = LabelOf(field); label && button->Label()) {
            label->type->reference->assign(label->value, button->Label());
            // The label stays inside its button. Since it counts as placed, a box that names it
            // only changes its size and style.
            label->entity = &button->Label()->Owner();
            label->placed = true;
        }
    }
}

// Returns the object to store in the field: the entity itself or a component of the wanted type.
// Null means that the type is not a known component type.
Object* ViewMaker::MakeWidget(const ReferenceType& type, Entity& entity, const std::string& name) {
    if (type.target == typeid(Entity)) return &entity;
    const ComponentType* wanted = ComponentType::Find(type.target);
    // These two stand for whole families of widgets, so a concrete type is chosen for them.
    if (type.target == typeid(Graphic)) wanted = &ComponentTypeOf<Image>();
    if (type.target == typeid(Control)) wanted = &ComponentTypeOf<Button>();
    if (!wanted) return nullptr;
    Component* component = nullptr;
    // Reuses a component of exactly this type, so that the root's own canvas, for example, isn't
    // added twice.
    for (auto& there : entity.Components()) {
        if (&there->Type() == wanted) component = there.get();
    }
    if (!component) component = &entity.AddComponent(*wanted);
    Caption(entity, name);
    bool ours = dynamic_cast<Graphic*>(component) || dynamic_cast<Control*>(component) ||
                dynamic_cast<ScrollArea*>(component) || dynamic_cast<RectTransform*>(component);
    // Passing `this` lets the nested view follow the mirroring of the surrounding one.
    if (!ours) ViewMaker(*component, RectTransform::Of(entity), this).Make();  // creates the component's own widgets
    return component;
}

/// Moves widgets that code copies below an inactive entity. Copies get another parent, so they are visible.
void ViewMaker::TakeTemplates() {
    Entity* templates = nullptr;
    for (Field& field : fields) {
        if (!field.entity || !HasWord(field.name, {"template", "prefab"})) continue;
        if (!templates) {
            // Created at the first template, so views without templates get no extra entity.
            templates = &Entity::Create("Templates", &root.Owner());
            templates->SetActive(false);
        }
        field.entity->SetParent(templates, false);
        field.placed = true;
    }
}

/// Gives a widget a sample caption, until the layout or the game sets the real one.
void ViewMaker::Caption(Entity& entity, const std::string& name) {
    // Remembered for TakeSamples. Dress takes an entity off this list once its box provides a
    // text.
    samples.push_back(&entity);
    std::string caption = CaptionOf(name);
    // A field that is just called "title" shows the name of the view.
    if (EqualIgnoringCase(caption, "title")) caption = CaptionOf(view.Type().name);
    // The order of the tests matters: the branch for Control only makes the parts, so a toggle or
    // slider that reached it first would miss its caption or style.
    if (auto text = entity.Get<Text>()) {
        text->SetText(caption);
        if (HasWord(name, {"title", "header"})) text->SetStyle("title");
        text->SetRaycastTarget(false);
    } else if (auto button = entity.Get<Button>(); button && IsBackdrop(name)) {
        button->SetStyle("backdrop");
    } else if (button) {
        // These two captions become icons. The arrow turns around in a mirrored view, while the
        // cross has no direction.
        bool closes = EqualIgnoringCase(caption, "close"), leads = EqualIgnoringCase(caption, "back");
        if (closes || leads) {
            button->SetStyle("icon");
            button->SetIcon(closes ? Sprite("close") : Turned(Sprite("arrow-left")));
        } else {
            button->SetCaption(caption);
        }
        button->MakeParts();
    } else if (auto toggle = entity.Get<Toggle>()) {
        toggle->SetCaption(caption);
    } else if (auto input = entity.Get<InputField>()) {
        input->SetPlaceholder(caption);
        input->MakeParts();
    } else if (auto slider = entity.Get<Slider>()) {
        if (HasWord(name, {"bar", "progress"})) slider->SetStyle("bar");
        slider->MakeParts();
    } else if (auto control = entity.Get<Control>()) {
        control->MakeParts();
    } else if (auto image = entity.Get<Image>()) {
        image->SetPicture(SamplePicture);
        image->SetRaycastTarget(IsBackdrop(name));  // backdrops such as "inputBlocker" must catch clicks
    } else if (auto area = entity.Get<ScrollArea>()) {
        area->MakeParts();
    }
}

/// Removes the sample captions, because players must see only real content. The captions have determined sizes by now.
void ViewMaker::TakeSamples() {
    for (auto& entity : samples) {
        // The entity may have been destroyed since it was captioned.
        if (!entity) continue;
        if (auto text = entity->Get<Text>()) text->SetText("");
        if (auto button = entity->Get<Button>()) button->SetCaption("");
        if (auto toggle = entity->Get<Toggle>()) toggle->SetCaption("");
        if (auto input = entity->Get<InputField>()) input->SetPlaceholder("");
        if (auto image = entity->Get<Image>(); image && image->GetPicture().Name() == SamplePicture)
            image->SetPicture("none");
    }
}

/// Creates the widgets of a list: one for each of the box's "items", or as many as its "count".
void ViewMaker::MakeList(Field& field, const Json& box) {
    field.entity = &Entity::Create(field.name, &root.Owner());
    RectTransform::Of(*field.entity);
    auto items = box.find("items");
    // "items" goes before "count": four items give four widgets even if "count" is 2. With
    // neither, there are three.
    size_t count = items != box.end() ? items->size() : size_t(Value(box, "count", DefaultListLength));
    // The array holds `count` nulls, and each of them becomes one element of the list.
    JsonReader().Read(Json(count, Json()), field.value, *field.type);  // creates the empty references
    int number = 0;
    field.type->each(field.value, [&](void* element, const ValueType& type) {
        // Numbers start at 1: a field "tabs" gets the entities "tabs1", "tabs2" and so on. FillBox
        // later matches children and items by position, so the children must be created in list
        // order.
        Entity& entity = Entity::Create(field.name + std::to_string(++number), field.entity);
        RectTransform::Of(entity);
        type.reference->assign(
            element, MakeWidget(*type.reference, entity, CaptionOf(field.name) + " " + std::to_string(number)));
    });
}

// Boxes

LayoutField::Kind ViewMaker::KindOf(const Field& field) const {
    using Kind = LayoutField::Kind;
    const ValueType& type = *field.type;
    // Must come first, because a list has no entity before it is placed and the lines below
    // dereference it.
    if (type.element) return Refers<Button>(type.element()) ? Kind::Button : Kind::Switch;
    const Entity& entity = *field.entity;
    // Goes from special to general: buttons and toggles are controls as well, and texts are
    // graphics, so the broader tests would hide them.
    if (entity.Get<Button>()) return Kind::Button;
    if (entity.Get<Toggle>()) return Kind::Switch;
    if (entity.Get<Control>()) return Kind::Value;
    if (entity.Get<ScrollArea>()) return Kind::Scroll;
    if (entity.Get<Text>()) return Kind::Text;
    if (Refers<Entity>(type) || Refers<RectTransform>(type) || Refers<CanvasGroup>(type)) return Kind::Holder;
    if (entity.Get<LayoutGroup>()) return Kind::Nested;
    return entity.Get<Graphic>() ? Kind::Picture : Kind::Silent;
}

// A plain string is short for a box with just a field: "startButton" means {"field":
// "startButton"}. The original `given` is passed along for error messages, because the expanded
// box is a temporary that isn't part of the file.
Entity* ViewMaker::Place(const Json& given, Entity& parent, Kind kind, Side align) {
    const Json field = given.is_string() ? Json{{"field", given}} : Json();
    const Json& box = field.is_null() ? given : field;
    const bool around = mirrored;
    // Applies to this box and what it contains, and is restored below for its siblings. A box can
    // switch mirroring back on inside one that switched it off, but only in a language that is
    // read from the right.
    if (box.contains("mirrored")) mirrored = ReadsFromRight(view.GetWorld()) && Value(box, "mirrored", true);
    Entity* entity = PlaceBox(given, box, parent, kind, align);
    mirrored = around;
    return entity;
}

Entity* ViewMaker::PlaceBox(const Json& given, const Json& box, Entity& parent, Kind kind, Side align) {
    // These boxes become siblings of the entity, not children. They are placed first, so they come
    // before it in the parent. Each one covers the parent unless its own "fill" has already
    // determined its margin.
    if (auto behind = box.find("behind"); behind != box.end()) {
        for (const Json& one : *behind) {
            if (Entity* entity = Place(one, parent, Kind::Stack, align); entity && !one.contains("fill")) {
                RectTransform::Of(*entity).Fill();
            }
        }
    }

    Entity* entity = nullptr;
    Field* field = nullptr;
    if (auto name = box.find("field"); name != box.end()) {
        field = Find(name->get<std::string>());
        if (!field) {
            // Happens to players who update the files while the game is running. The boxes inside may hold known
            // fields.
            Problem("the view has no field " + name->get<std::string>() + " that needs a widget", &given);
            // A box that holds others goes on as a plain box without a field, so its content isn't
            // lost.
            if (std::ranges::none_of(Kinds, [&](auto& kind) { return box.contains(kind.first); })) return nullptr;
        }
    }
    if (field) {
        // Lists are made this late because their length depends on the box.
        if (!field->entity && field->type->element) MakeList(*field, box);
        if (!field->entity) {
            Problem(field->name + " is the view itself or nothing, and can't be placed", &given);
            return nullptr;
        }
        entity = field->entity;
        // Tests and marks in one step. If two boxes name the same field, the first one moves the
        // widget and the second one only adjusts it.
        if (std::exchange(field->placed, true)) {
            // A button's label or a template stays where it is. The box only sets its size and style.
            Fill(box, *entity, align);
            PlaceInLine(box, *entity, Kind::Column);
            return entity;
        }
        entity->SetParent(&parent, false);
        // The widgets were created in the order of the fields. This makes the children follow the
        // order of the boxes instead.
        entity->SetAsLastSibling();
    } else {
        entity = &Entity::Create(Value(box, "name", std::string("Box")), &parent);
    }
    RectTransform::Of(*entity);
    // Must come before the placing below, which looks at the layout group, image or text that Fill
    // may have added.
    Fill(box, *entity, align);
    if (kind == Kind::Stack) {
        // A box without a field fills the stack if it has no size, while a widget keeps its
        // natural size.
        PlaceInStack(box, *entity, !box.contains("field"));
    } else if (box.contains("dock") || box.contains("fill")) {
        // In a row, column or grid, "dock" and "fill" take the entity out of the arrangement, and
        // it is positioned as in a stack.
        entity->GetOrAdd<LayoutElement>().ignoreLayout = true;
        PlaceInStack(box, *entity, false);
    } else {
        PlaceInLine(box, *entity, kind);
    }
    if (Value(box, "hidden", false)) entity->SetActive(false);
    if (float scale = Value(box, "scale", 1.0f); scale != 1) entity->SetLocalScale({scale, scale, 1});
    return entity;
}

void ViewMaker::Fill(const Json& box, Entity& entity, Side align) {
    // Unknown properties are reported, but the rest of the box still takes effect.
    for (auto& [name, member] : box.items()) {
        if (std::find(std::begin(Properties), std::end(Properties), name) != std::end(Properties)) continue;
        Problem("there is no property \"" + name + "\"", &member);
    }
    // Components go first, so that Dress finds a text or control added here instead of creating
    // its own.
    if (auto components = box.find("components"); components != box.end()) AddComponents(*components, entity);
    Dress(box, entity, align);
    FillBox(box, entity);
}

// Positions an entity by itself within its parent. `fills` decides what happens without a "size":
// stretch over the parent or take the natural size.
void ViewMaker::PlaceInStack(const Json& box, Entity& entity, bool fills) {
    RectTransform& rect = RectTransform::Of(entity);
    Vector2 size = Value(box, "size", Vector2());
    // The number in "fill" is passed on to the rectangle, with 0 as the default. "fill" wins over
    // "size" and "dock".
    if (box.contains("fill") || (fills && size == Vector2())) return rect.Fill(Value(box, "fill", 0.0f));
    auto group = entity.Get<LayoutGroup>();
    if (group) {
        // An axis without a size fits the content: a size of 300 by 0 fixes the width and lets the
        // height follow the children. The group does this itself, so no natural size is measured
        // below.
        group->fitWidth = size.x == 0;
        group->fitHeight = size.y == 0;
    }
    Side dock = Value(box, "dock", Side::Center);
    Vector2 natural = group ? Vector2() : NaturalSize(entity, size.x);
    // Each axis is completed on its own. For a text of size 300 by 0, the height was measured at a
    // width of 300.
    if (size.x == 0) size.x = natural.x;
    if (size.y == 0) size.y = natural.y;
    rect.Dock(dock, size, Value(box, "inset", Vector2()));
    // Flips the docked position, so it has to follow Dock.
    if (mirrored) rect.Mirror();
    // Replaces the alignment that Dress has set. Without an "align", a text leans towards the side
    // where it is docked.
    if (auto text = entity.Get<Text>(); text && !box.contains("align")) text->SetAlign(Turned(TowardsSide(dock)));
}

// Doesn't position the entity, but records its wishes in a LayoutElement for the parent's layout
// group.
void ViewMaker::PlaceInLine(const Json& box, Entity& entity, Kind kind) {
    LayoutElement& wish = entity.GetOrAdd<LayoutElement>();
    Vector2 size = Value(box, "size", Vector2());
    // The size is also the minimum, so a crowded row or column doesn't squeeze the widget below
    // it.
    if (size.x > 0) wish.minWidth = wish.preferredWidth = size.x;
    if (size.y > 0) wish.minHeight = wish.preferredHeight = size.y;
    auto image = entity.Get<Image>();
    // An image that belongs to a control or a layout group is a background, and its size follows
    // from the content.
    bool picture = (image && !entity.Get<Control>() && !entity.Get<LayoutGroup>()) || entity.Get<RawImage>();
    if (picture) {
        if (!wish.preferredWidth) wish.preferredWidth = PictureSize.x;
        if (!wish.preferredHeight) wish.preferredHeight = PictureSize.y;
    }
    // In a column, widgets without a natural width use the whole width.
    bool wide = !picture && !entity.Get<Button>() && size.x == 0;
    if (kind == Kind::Column && wide) wish.flexibleWidth = 1;
    // Along the row or column, a widget is flexible only if its box has "grow".
    (kind == Kind::Row ? wish.flexibleWidth : wish.flexibleHeight) = 0;
    // The length of the content says nothing about how much of it should be visible, so fixed
    // heights are used. With "grow" in a column, the preferred 360 becomes 0 below, but the
    // minimum of 120 remains.
    if (entity.Get<ScrollArea>() && size.y == 0) {
        wish.preferredHeight = 360;
        wish.minHeight = 120;
    }
    // Widgets with "grow" 1 and 2 in the same row share the free width 1 to 2. A "size" given as
    // well still acts as the minimum.
    if (float grow = Value(box, "grow", 0.0f); grow > 0) {
        (kind == Kind::Row ? wish.flexibleWidth : wish.flexibleHeight) = grow;
        // The shares determine the whole size, regardless of the content.
        (kind == Kind::Row ? wish.preferredWidth : wish.preferredHeight) = 0;
    }
}

/// If the view is mirrored, returns the opposite of pictures that point to a side.
Sprite ViewMaker::Turned(const Sprite& picture) const {
    if (!mirrored) return picture;
    constexpr std::pair<std::string_view, std::string_view> opposites[] = {
        {"arrow-left", "arrow-right"}, {"arrow-right", "arrow-left"}, {"icon-back", "icon-forward"}};
    // Compares only the end of the name, so a prefix is kept: "big-arrow-left" becomes
    // "big-arrow-right". Returning at the first match keeps the next pair from turning it back.
    for (auto [end, other] : opposites) {
        std::string name = picture.Name();
        if (name.ends_with(end)) return Sprite(name.replace(name.size() - end.size(), end.size(), other));
    }
    return picture;
}

// Applies the visible properties of a box. An existing text or control is adjusted; an entity with
// neither gets an Image or a Text if the box has a picture or words.
void ViewMaker::Dress(const Json& box, Entity& entity, Side align) {
    const std::string style = Value(box, "style", std::string()), words = Value(box, "text", std::string());
    if (std::string look = Value(box, "look", std::string()); !look.empty()) entity.GetOrAdd<Image>().SetPicture(look);
    const Sprite picture = Turned(Value(box, "picture", Sprite()));
    const bool speaks = box.contains("text");
    // Even an empty "text" counts as real content, which TakeSamples must not overwrite.
    if (speaks) {
        // A text for a button's label is also the caption of the button.
        std::erase_if(samples, [&](auto& one) { return one == &entity || one == entity.Parent(); });
    }
    if (auto text = entity.Get<Text>()) {
        if (!style.empty()) text->SetStyle(style);
        if (speaks) WriteText(*text, words);
        text->SetAlign(Turned(Value(box, "align", align)));
    } else if (auto control = entity.Get<Control>()) {
        if (!style.empty()) control->SetStyle(style);
        if (auto slider = entity.Get<Slider>()) slider->SetFromRight(mirrored);
        // Icon and caption give way to each other. Words without a picture set an empty icon, and
        // a picture without words replaces the caption made from the field's name.
        if (auto button = entity.Get<Button>()) {
            // Replaces the icon that was chosen by the button's name.
            if (picture || box.contains("picture") || !words.empty()) button->SetIcon(picture);
            if (picture || speaks) button->SetCaption(ReadText(words));
        }
        if (auto toggle = entity.Get<Toggle>(); toggle && speaks) toggle->SetCaption(ReadText(words));
        if (words.starts_with('@') && control->Label()) WriteText(*control->Label(), words);
        if (auto input = entity.Get<InputField>(); input && speaks) input->SetPlaceholder(words);
    } else if (picture) {
        Image& image = entity.GetOrAdd<Image>();
        image.SetPicture(picture);
        // Pictures without a field are decoration and must not block clicks on what is behind them.
        if (!box.contains("field")) image.SetRaycastTarget(false);
    } else if (!words.empty()) {
        Text& text = entity.Add<Text>();
        WriteText(text, words);
        if (!style.empty()) text.SetStyle(style);
        text.SetAlign(Turned(Value(box, "align", align)));
        text.SetRaycastTarget(false);
    }
    // Comes last, so that it also colors a graphic that was created above. A string is first
    // looked up among the style's named colors and otherwise read as a color value.
    if (auto color = box.find("color"); color != box.end()) {
        Color value;
        if (const Color* named =
                color->is_string() ? Style::Of(view.GetWorld()).colors.Find(color->get<std::string>()) : nullptr) {
            value = *named;
        } else {
            ReadJson(*color, value);
        }
        if (auto graphic = entity.Get<Graphic>()) graphic->SetColor(value);
    }
}

// Arranges the inner boxes of a box, or the widgets of a list, and creates the layout group for
// them.
void ViewMaker::FillBox(const Json& box, Entity& entity) {
    const Json* content = nullptr;
    Kind kind = Kind::Column;
    for (auto& [name, named] : Kinds) {
        // If a box has several of these properties, the last one in the order of Kinds wins:
        // "stack" beats "column".
        if (auto found = box.find(name); found != box.end()) content = &*found, kind = named;
    }
    const Field* list = box.contains("field") ? Find(box["field"].get<std::string>()) : nullptr;
    bool isList = list && list->type->element;
    // A list needs no arrangement in its box and becomes a row by default. If there is one, it
    // just selects the kind, since the widgets are described by "items".
    if (!content && !isList) return;
    if (!content) kind = Kind::Row;

    Entity* inside = &entity;
    auto area = entity.Get<ScrollArea>();
    if (!area && Value(box, "scroll", false)) area = &entity.Add<ScrollArea>();
    if (area) {
        // Creates the content area, below which the children go instead of directly below the
        // entity.
        area->MakeParts();
        inside = &area->Content()->Owner();
    }
    const Engine::Style& look = Style::Of(view.GetWorld());
    // Stays null for a stack, whose children position themselves.
    LayoutGroup* group = nullptr;
    if (kind == Kind::Column) group = &inside->Add<VerticalLayout>();
    if (kind == Kind::Row) group = &inside->Add<HorizontalLayout>();
    if (kind == Kind::Grid) {
        auto& grid = inside->Add<GridLayout>();
        grid.cellSize = Value(box, "cell", grid.cellSize);
        grid.count = Value(box, "columns", 0);
        grid.rowSpacing = Value(box, "spacing", look.spacing);
        group = &grid;
    }
    Side align = Value(box, "align", kind == Kind::Row ? Side::Left : Side::TopLeft);
    if (group) {
        group->align = align;
        group->mirrored = mirrored;
        group->spacing = Value(box, "spacing", look.spacing);
        group->padding = Value(box, "padding", Edges());
        // A box with a background gets the style's padding, so that its content doesn't touch the
        // edge. An explicit "padding" of 0 is respected.
        if (!box.contains("padding") && !Value(box, "look", std::string()).empty()) {
            group->padding = {look.padding, look.padding, look.padding, look.padding};
        }
        // The content must grow with its children along the scrolling direction, or there would be
        // nothing to scroll.
        if (area) (area->vertical ? group->fitHeight : group->fitWidth) = true;
        // A horizontal list then begins at the right, where reading starts.
        if (area && !area->vertical && mirrored) area->Content()->Mirror();
    }
    Side textAlign = kind == Kind::Row ? Side::Left : TowardsSide(align);
    if (isList) {
        auto items = box.find("items");
        // Toggles in a list work as tabs that share a group. Testing the first child is enough,
        // because the elements of a list have one type.
        ToggleGroup* toggles =
            inside->ChildCount() > 0 && inside->Child(0).Get<Toggle>() ? &inside->Add<ToggleGroup>() : nullptr;
        for (int i = 0; i < inside->ChildCount(); ++i) {
            static const Json nothing = Json::object();
            // Child and item belong together by position. A string is short for an item with just
            // a "text", and without "items" each child is filled from an empty box.
            const Json& item = items != box.end() ? (*items)[size_t(i)] : nothing;
            const Json text = item.is_string() ? Json{{"text", item}} : Json();
            const Json& described = text.is_null() ? item : text;
            if (toggles) {
                auto& toggle = *inside->Child(i).Get<Toggle>();
                toggle.SetStyle("tab");
                toggle.SetGroup(toggles);
            }
            Fill(described, inside->Child(i), textAlign);
            if (kind == Kind::Stack) {
                PlaceInStack(described, inside->Child(i), true);
            } else {
                PlaceInLine(described, inside->Child(i), kind);
            }
        }
        return;
    }
    // Recurses for each inner box, in the order of the file.
    for (const Json& child : *content) Place(child, *inside, kind, textAlign);
}

// An entry is either the name of a component type or an object with a "type" and properties.
// References are resolved right away, so they can name fields and boxes that exist by now;
// "values" is read later and can name any box.
void ViewMaker::AddComponents(const Json& list, Entity& entity) {
    ContentReferences references(*this);
    for (const Json& json : list) {
        std::string name = json.is_string() ? json.get<std::string>() : Value(json, "type", std::string());
        const ComponentType* type = ComponentType::Find(name);
        if (!type) {
            Problem("there is no component type \"" + name + "\"", &json);
            continue;
        }
        // An existing component of the same type is configured instead of adding a second one.
        Component* component = nullptr;
        for (auto& there : entity.Components()) {
            if (&there->Type() == type) component = there.get();
        }
        if (!component) component = &entity.AddComponent(*type);
        if (json.is_object()) {
            JsonReader({}, &references).ReadObject(json, [&](Fields& all) { component->Describe(all); });
        }
        // Runs after the properties are read, because it overwrites the direction that they have
        // set. Fills other than Left and Right stay as they are.
        if (auto image = dynamic_cast<Image*>(component); image && mirrored && json.is_object()) {
            using Fill = Image::Fill;
            const Fill fill = Value(json, "fill", Fill::None);  // mirrored, because it grows in reading direction
            if (fill == Fill::Right || fill == Fill::Left)
                image->SetFill(fill == Fill::Right ? Fill::Left : Fill::Right);
        }
    }
}

// Logs the problem and returns, so callers decide how to go on. `part` locates it within the file
// and is null if the error has no known place.
void ViewMaker::Problem(const std::string& text, const Json* part) const {
    Log(LogLevel::Error, ContentPlace(file, part) + ": " + text);
}

}  // namespace Engine
