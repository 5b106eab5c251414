#pragma once

#include "engine/ui/Image.h"
#include "libs/localization/Language.h"

namespace Stratolance {

/// Shows the version of a picture for the player's language. Uses the image on the same entity:
///     {"type": "LocalizedImage", "defaultSprite": "logo", "localizedSprites": {"Japanese": "logo-ja"}}
class LocalizedImage final : public Engine::Component {
public:
    void OnCreate() override;
    void Describe(Engine::Fields& fields) override {
        fields("defaultSprite", defaultSprite)("localizedSprites", localizedSprites);
    }

private:
    Engine::Sprite defaultSprite;
    Engine::OrderedMap<Dravo::Language, Engine::Sprite> localizedSprites;
};

}  // namespace Stratolance
