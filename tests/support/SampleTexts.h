#pragma once

#include <cstdlib>
#include <set>
#include <string>

#include "engine/ui/MakeView.h"
#include "engine/ui/text/Text.h"
#include "engine/world/World.h"

namespace Support {

/// Looks in every frame for widgets that only tell the name of their field, such as "Distance to player": nobody has
/// filled them. The game speaks German meanwhile, so that what it writes is never mistaken for that.
class SampleTexts final : public Engine::Component {
public:
    std::set<std::string> found;

    /// Before the world's first frame.
    static SampleTexts& WatchFor(Engine::World& world) {
        setenv("LANG", "de_DE.UTF-8", 1);
        Engine::Entity& watch = Engine::Entity::Create("SampleTexts");
        world.GetScenes().Keep(watch);
        return watch.Add<SampleTexts>();
    }
    void OnDestroy() override { unsetenv("LANG"); }

    void OnLateFrame() override {
        for (const Engine::Text* text : GetWorld().FindAll<Engine::Text>()) {
            const Engine::Entity* named = &text->Owner();
            if (named->Name() == "Label" || named->Name() == "Hint") named = named->Parent();
            if (text->GetText().empty() || text->GetText() != Engine::CaptionOf(named->Name())) continue;
            found.insert(text->Owner().Path() + ": " + text->GetText());
        }
    }
};
inline const Engine::RegisterComponents<SampleTexts> registeredSampleTexts;

}  // namespace Support
