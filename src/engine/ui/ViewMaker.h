#pragma once

#include <deque>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Json.h"
#include "engine/ui/DefaultLayout.h"
#include "engine/ui/Layout.h"

namespace Engine {

/// Creates the widgets that a component's described fields refer to, and arranges them as its layout file says or in a
/// default layout.
class ViewMaker {
public:
    /// The widgets are created below `root`. `around` is the ViewMaker of the surrounding view if this view is nested.
    ViewMaker(Component& view, RectTransform& root, const ViewMaker* around = nullptr);
    void Make();

private:
    /// A described field that refers to a widget or a list of widgets.
    struct Field {
        std::string name;
        void* value;
        const ValueType* type;
        /// The widget. For a list, the parent of its widgets.
        Entity* entity = nullptr;
        /// True if the widget has its final place in the hierarchy.
        bool placed = false;
    };
    enum class Kind : uint8_t { Stack, Column, Row, Grid };
    /// Properties of a box that hold other boxes, and how they arrange them.
    static constexpr std::pair<const char*, Kind> Kinds[] = {
        {"column", Kind::Column}, {"row", Kind::Row}, {"grid", Kind::Grid}, {"stack", Kind::Stack}};

    // Widgets
    class Collector;
    void MakeField(Field& field);
    Object* MakeWidget(const ReferenceType& type, Entity& entity, const std::string& name);
    void TakeTemplates();
    void MakeList(Field& field, const Json& box);
    void Caption(Entity& entity, const std::string& name);
    void TakeSamples();
    bool BelongsToView(const Field& field) const;
    Field* LabelOf(const Field& button);
    Field* Find(std::string_view name);

    // Boxes
    bool MayMirror() const;
    Side Turned(Side side) const { return mirrored ? Mirrored(side) : side; }
    Sprite Turned(const Sprite& picture) const;
    LayoutField::Kind KindOf(const Field& field) const;
    /// Places a box of the layout below `parent`: moves the widget that its "field" names, or creates an entity if it
    /// has no "field". Returns null if the field has no widget.
    Entity* Place(const Json& box, Entity& parent, Kind kind, Side align);
    Entity* PlaceBox(const Json& given, const Json& box, Entity& parent, Kind kind, Side align);
    void Fill(const Json& box, Entity& entity, Side align);
    void PlaceInStack(const Json& box, Entity& entity, bool filled);
    void PlaceInLine(const Json& box, Entity& entity, Kind kind);
    void Dress(const Json& box, Entity& entity, Side align);
    void FillBox(const Json& box, Entity& entity);
    void AddComponents(const Json& list, Entity& entity);
    class ContentReferences;
    void Problem(const std::string& text, const Json* part) const;

    Component& view;
    RectTransform& root;
    std::string file;
    /// True if the view is mirrored for a language that is read from right to left.
    bool mirrored;
    std::deque<Field> fields;
    /// Widgets that still show a sample caption instead of real content.
    std::vector<Ref<Entity>> samples;
};

}  // namespace Engine
