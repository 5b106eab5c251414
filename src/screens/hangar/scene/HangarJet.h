#pragma once

#include <string>
#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance {

class Decal;
class PaintJob;

/// What an aircraft wears.
struct AircraftPaint {
    std::vector<const Decal*> decals;
    const PaintJob* paintJob = nullptr;

    friend bool operator==(const AircraftPaint&, const AircraftPaint&) = default;
};

/// The aircraft on display.
class HangarJet final : public Engine::Component {
public:
    /// Under which it stands.
    Engine::Ref<Engine::Entity> jetObjectPivot;

    void ChangeJet(const std::string& aircraftId, const AircraftPaint& paint = {});
    /// Instead of one whose model is still on its way to the device.
    void ChangeJetToShadow();
    /// Of the one that is there.
    void ChangeCustomization(const AircraftPaint& paint);
    const std::string& CurrentJetId() const { return currentJetId; }
    /// In metres; 0 before there is one.
    float Length() const { return length; }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Entity& PlaceJet(const std::string& aircraftId);

    std::string currentJetId;
    float length = 0;
    AircraftPaint currentPaint;
};

}  // namespace Stratolance
