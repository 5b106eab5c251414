#pragma once

#include <string>

#include "engine/world/Entity.h"

namespace Stratolance {

/// The aircraft on display.
class HangarJet final : public Engine::Component {
public:
    /// Under which it stands.
    Engine::Ref<Engine::Entity> jetObjectPivot;

    void ChangeJet(const std::string& aircraftId);
    const std::string& CurrentJetId() const { return currentJetId; }

    void Describe(Engine::Fields& fields) override { fields("jetObjectPivot", jetObjectPivot); }

private:
    std::string currentJetId;
};

}  // namespace Stratolance
