#pragma once

#include <typeindex>
#include <vector>

#include "engine/world/FrameLoop.h"

namespace Stratolance {

enum class PlayerLoopInsertionPoint { BeforeReference = 0, AfterReference = 1, Beginning = 2, End = 3 };

struct PlayerLoopInsertionData {
    Engine::LoopSystem system;
    PlayerLoopInsertionPoint insertionPoint = PlayerLoopInsertionPoint::Beginning;
    /// Used only by BeforeReference and AfterReference.
    std::type_index referenceSystem = typeid(void);
    int index = 0;
};

/// Inserts several systems into one phase of the frame loop at once. Their positions refer to the list before the
/// insertion.
class PlayerLoopHelper {
public:
    /// Throws std::invalid_argument if the phase doesn't exist. Systems with the same position keep their order.
    static void InsertPlayerLoopSystemsInto(std::type_index phase, Engine::LoopSystem& root,
                                            std::vector<PlayerLoopInsertionData> systems);
    /// If the reference system is missing, logs a warning and inserts at the end (AfterReference) or at the beginning
    /// (BeforeReference).
    static std::vector<Engine::LoopSystem> InsertPlayerLoopSystemsIntoArray(
        const std::vector<Engine::LoopSystem>& current, std::vector<PlayerLoopInsertionData> systems);
};

}  // namespace Stratolance
