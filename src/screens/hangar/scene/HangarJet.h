#pragma once

#include <string>
#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance {

class Decal;
class PaintJob;

/// Decals and paint job of an aircraft.
struct AircraftPaint {
    std::vector<const Decal*> decals;
    const PaintJob* paintJob = nullptr;

    friend bool operator==(const AircraftPaint&, const AircraftPaint&) = default;
};

/// The aircraft on display in the hangar.
class HangarJet final : public Engine::Component {
public:
    /// Parent of the displayed aircraft.
    Engine::Ref<Engine::Entity> jetObjectPivot;

    /// Shows an aircraft. prefabIdentifier is the name of its 3D model, which several aircraft can share.
    void ChangeJet(const std::string& prefabIdentifier, const AircraftPaint& paint = {});
    /// Shows a black silhouette, in place of an aircraft whose model is still being downloaded.
    void ChangeJetToShadow();
    /// Changes the decals and the paint job of the displayed aircraft.
    void ChangeCustomization(const AircraftPaint& paint);
    /// Returns the name of the displayed 3D model.
    const std::string& CurrentJetId() const { return currentJetId; }
    /// Returns the aircraft's length in metres. 0 if none has been displayed yet.
    float Length() const { return length; }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Entity& PlaceJet(const std::string& prefabIdentifier);

    std::string currentJetId;
    float length = 0;
    AircraftPaint currentPaint;
};

}  // namespace Stratolance
