#pragma once

#include <set>
#include <string>

#include <unicode/locid.h>

#include "engine/ui/MakeView.h"
#include "engine/ui/text/Text.h"
#include "engine/world/World.h"

namespace Support {

/// Checks in every frame whether widgets still show the sample text made from their field's name, such as "Distance to
/// player". The game runs in German meanwhile, so that its real texts are never mistaken for samples.
class SampleTexts final : public Engine::Component {
public:
    std::set<std::string> found;

    /// Starts watching. Call it before the world's first frame.
    static SampleTexts& WatchFor(Engine::World& world) {
        UErrorCode error = U_ZERO_ERROR;
        icu::Locale::setDefault(icu::Locale::getGermany(), error);
        Engine::Entity& watch = Engine::Entity::Create("SampleTexts");
        world.GetScenes().Keep(watch);
        return watch.Add<SampleTexts>();
    }
    /// Restores English for the next test.
    void OnDestroy() override {
        UErrorCode error = U_ZERO_ERROR;
        icu::Locale::setDefault(icu::Locale::getUS(), error);
    }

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
