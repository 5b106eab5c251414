/*
 * Builds the widget tree of a view component, either on a new entity for a type name or for a view
 * that a scene already contains. Both ways meet in MakeWidgets, which makes sure that there is a
 * canvas and leaves the rest to ViewMaker. The captions and the flag for sample texts, kept per
 * world, don't depend on this.
 */
#include "engine/ui/MakeView.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/SampleTexts.h"
#include "engine/ui/ViewMaker.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
/// Words at the end of a field's name that describe its kind, not its meaning. Captions leave them out.
constexpr std::string_view KindWords[] = {"Text",   "Label",     "Button",  "Image",    "Icon",      "Toggle", "Slider",
                                          "Object", "Container", "Input",   "Field",    "Component", "Group",  "View",
                                          "Panel",  "Sprite",    "Picture", "Dropdown", "Bar"};

const WorldLocal<bool> sampleTexts;
}  // namespace

void ShowSampleTexts(World& world) {
    sampleTexts.Get(world) = true;
}

bool ShowsSampleTexts(World& world) {
    return sampleTexts.Get(world);
}

std::string CaptionOf(std::string_view fieldName) {
    while (fieldName.starts_with('_')) fieldName.remove_prefix(1);
    // Repeats until a pass removes nothing, because a word can reach the end after its turn in the
    // list: "okTextButton" loses "Button" in the first pass and "Text" in the second, which leaves
    // "Ok".
    for (bool again = true; again;) {
        again = false;
        for (std::string_view word : KindWords) {
            // The size check keeps a name that is nothing but a kind word, so a field named
            // "Slider" still gets a caption.
            if (!fieldName.ends_with(word) || fieldName.size() == word.size()) continue;
            fieldName.remove_suffix(word.size());
            again = true;
        }
    }
    std::string caption;
    for (size_t i = 0; i < fieldName.size(); ++i) {
        char letter = fieldName[i];
        bool upper = letter >= 'A' && letter <= 'Z';
        bool wordBegins = upper && i > 0 && !(fieldName[i - 1] >= 'A' && fieldName[i - 1] <= 'Z');
        if (wordBegins) caption += ' ';
        caption += i == 0 ? char(std::toupper(letter)) : wordBegins ? char(std::tolower(letter)) : letter;
    }
    return caption;
}

void MakeWidgets(Component& view) {
    Entity& owner = view.Owner();
    Canvas* canvas = owner.GetInChildren<Canvas>(true);
    if (!canvas) {
        Entity& surface = Entity::Create("Canvas", &owner);
        RectTransform::Of(surface).Fill();
        canvas = &surface.Add<Canvas>();
    }
    ViewMaker(view, RectTransform::Of(canvas->Owner())).Make();
}

Component& MakeView(std::string_view typeName, Entity* parent) {
    const ComponentType* type = ComponentType::Find(typeName);
    // Checked before the entity is created, so an unknown name leaves nothing behind in the world.
    if (!type) throw std::runtime_error("there is no view type " + std::string(typeName));
    Entity& owner = Entity::Create(std::string(typeName), parent);
    owner.SetActive(false);
    Component& view = owner.AddComponent(*type);
    MakeWidgets(view);
    return view;
}

}  // namespace Engine
