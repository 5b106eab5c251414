#pragma once

#include <vector>

#include "engine/ui/Image.h"

namespace Stratolance {

/// One star, made up of fragments that the player collects.
class StarView final : public Engine::Component {
public:
    static constexpr int Fragments = 5;

    void SetupWithFragments(int fragments, bool hideStarSlotIfEmpty);
    void Describe(Engine::Fields& fields) override;

private:
    /// The star's empty outline, and the filled part on top.
    Engine::Ref<Engine::Image> pointsHolder, fullStar;
};

/// Shows the stars that an aircraft has, or that it needs to wear an item.
class StarTierView final : public Engine::Component {
public:
    bool hideEmptyStarSlots = false;

    void SetupWithFragments(int fragments);
    void Describe(Engine::Fields& fields) override;

private:
    std::vector<Engine::Ref<StarView>> stars;
};

}  // namespace Stratolance
