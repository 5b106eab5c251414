#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

/// A card for an aircraft.
class AircraftItem final : public Engine::Component {
public:
    static constexpr float LockedOpacity = 0.5f, UnlockedOpacity = 1;

    /// With its id.
    Engine::Event<const std::string&> ItemSelected;

    void Setup(const std::string& id, const std::string& name, int tier);
    void SetupWithFlags(bool locked, bool selected, bool owned, bool badge);
    void SetPicture(const std::string& picture) { aircraftImage->SetPicture(picture); }
    const std::string& ItemId() const { return itemId; }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicked = {}; }

private:
    Engine::Ref<Engine::Text> nameLabel, tierLabel;
    Engine::Ref<Engine::Image> aircraftImage, selectedImage, ownedImage, lockedPanel, badgeObject;
    Engine::Ref<Engine::Button> button;
    std::string itemId;
    Engine::Subscription clicked;
};

}  // namespace Stratolance
