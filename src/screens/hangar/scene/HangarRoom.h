#pragma once

#include <memory>
#include <vector>

#include "engine/render/Material.h"
#include "engine/world/Entity.h"

namespace Stratolance {

/// The building in which the player's aircraft stands: an arched hall, open towards the sea at both ends, with a
/// polished floor, ribs of steel and lamps between them.
class HangarRoom final : public Engine::Component {
public:
    /// Metres from the centre of the hall to its gates, along the z axis.
    static constexpr float HalfLength = 34;

    /// Returns true if a camera at this place is inside the arch of the hall.
    static bool Holds(Engine::Vector3 place);

    /// Without the main lights, the hall is dark and only things with light of their own stand out.
    void SetMainLights(bool on);

    void OnCreate() override;

private:
    std::vector<std::shared_ptr<Engine::Material>> surfaces;
    std::vector<Engine::Ref<Engine::Entity>> lamps;
};

}  // namespace Stratolance
