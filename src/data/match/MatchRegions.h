#pragma once

namespace Stratolance {

/// Names of the regions in which matches can run, in the order of GameplayRegion.
inline constexpr const char* MatchRegions[] = {"na", "ap", "eu", "sa"};

}  // namespace Stratolance
