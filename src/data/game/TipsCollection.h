#pragma once

#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// Localization keys of the tips on loading screens. Their order is random and changes with every start of the game.
class TipsCollection {
public:
    void Describe(Engine::Fields& fields);
    void Initialize();
    /// Returns the next tip. After the last tip, starts again with the first. Empty if there are no tips.
    std::string GetNextTip();

private:
    std::vector<std::string> tips, randomizedTips;
    size_t current = 0;
};

}  // namespace Stratolance
