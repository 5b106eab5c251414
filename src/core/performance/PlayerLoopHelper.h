#pragma once

#include <typeindex>
#include <vector>

#include "engine/world/FrameLoop.h"

namespace Stratolance {

enum class PlayerLoopInsertionPoint { BeforeReference = 0, AfterReference = 1, Beginning = 2, End = 3 };

struct PlayerLoopInsertionData {
    Engine::LoopSystem system;
    PlayerLoopInsertionPoint insertionPoint = PlayerLoopInsertionPoint::Beginning;
    /// For the two places beside another system.
    std::type_index referenceSystem = typeid(void);
    int index = 0;
};

/// Puts several systems into one phase of the frame at once; places count in the list as it was.
class PlayerLoopHelper {
public:
    /// The phase must exist. Systems at the same place keep their order.
    static void InsertPlayerLoopSystemsInto(std::type_index phase, Engine::LoopSystem& root,
                                            std::vector<PlayerLoopInsertionData> systems);
    /// A reference that isn't there means the end (after it) or the beginning (before it), with a warning.
    static std::vector<Engine::LoopSystem> InsertPlayerLoopSystemsIntoArray(
        const std::vector<Engine::LoopSystem>& current, std::vector<PlayerLoopInsertionData> systems);
};

}  // namespace Stratolance
