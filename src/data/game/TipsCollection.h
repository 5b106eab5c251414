#pragma once

#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// Hints for loading screens: keys of texts, in an order of its own in every run.
class TipsCollection {
public:
    void Describe(Engine::Fields& fields);
    void Initialize();
    /// After the last comes the first again. Empty when there are no tips.
    std::string GetNextTip();

private:
    std::vector<std::string> tips, randomizedTips;
    size_t current = 0;
};

}  // namespace Stratolance
