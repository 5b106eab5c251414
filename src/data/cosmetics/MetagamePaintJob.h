/*
 * Holds one owned paint job as plain values, with a check of whether a given aircraft wears it.
 */
#pragma once

#include <string>

#include "engine/base/Describe.h"

namespace protos {
class PaintJob;
}

namespace Stratolance {

/// A paint job that the player owns for one aircraft.
struct MetagamePaintJob {
    static constexpr const char* PatternType = "Pattern";
    static constexpr const char* SkinType = "Skin";

    std::string id;
    bool selected = false;
    std::string aircraftId;
    std::string type;

    MetagamePaintJob() = default;
    explicit MetagamePaintJob(const protos::PaintJob& message);
    void Describe(Engine::Fields& fields);
    // Both conditions count: a paint job selected for one aircraft isn't applied to another.
    bool IsApplied(std::string_view aircraft) const { return selected && aircraftId == aircraft; }
};

}  // namespace Stratolance
