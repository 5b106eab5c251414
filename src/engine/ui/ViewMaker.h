#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/ui/DefaultLayout.h"
#include "engine/ui/Layout.h"

namespace Engine {

/// Makes the widgets that one component's described fields refer to, and lays them out as its content file says, or in
/// a default way.
class ViewMaker {
public:
    /// Widgets go below the root. Around it there may be a view that is being made too.
    ViewMaker(Component& view, RectTransform& root, const ViewMaker* around = nullptr);
    void Make();

private:
    /// What a described field refers to; more than one entity for a list.
    struct Field {
        std::string name;
        void* value;
        const ValueType* type;
        Entity* entity = nullptr;
        bool placed = false;
    };
    enum class Kind : uint8_t { Stack, Column, Row, Grid };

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
    /// Null when nothing came of it.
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
    /// For a language that is read from the right.
    bool mirrored;
    std::deque<Field> fields;
    /// Widgets that still say only what they are called.
    std::vector<Ref<Entity>> samples;
};

}  // namespace Engine
