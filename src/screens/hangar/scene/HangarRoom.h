#pragma once

#include <memory>
#include <vector>

#include "engine/render/Material.h"
#include "engine/world/Entity.h"

namespace Stratolance {

/// The building in which the player's aircraft stands: an arched hall, open towards the sea on both sides, with a
/// polished floor, ribs of steel and lamps between them.
class HangarRoom final : public Engine::Component {
public:
    /// Metres from its middle to its gates, along the z axis.
    static constexpr float HalfLength = 34;

    /// Whether an eye there sees the hall from within.
    static bool Holds(Engine::Vector3 place);

    /// Off, only what has light of its own stands out.
    void SetMainLights(bool on);

    void OnCreate() override;

private:
    std::vector<std::shared_ptr<Engine::Material>> surfaces;
    std::vector<Engine::Ref<Engine::Entity>> lamps;
};

}  // namespace Stratolance
