#pragma once

#include <vector>

#include "engine/ui/Image.h"

namespace Stratolance {

/// One star, made of fragments.
class StarView final : public Engine::Component {
public:
    static constexpr int Fragments = 5;

    void SetupWithFragments(int fragments, bool hideStarSlotIfEmpty);
    void Describe(Engine::Fields& fields) override;

private:
    /// The place of the star, and as much of it as there is.
    Engine::Ref<Engine::Image> pointsHolder, fullStar;
};

/// How far an aircraft has risen in stars, or how far it must.
class StarTierView final : public Engine::Component {
public:
    bool hideEmptyStarSlots = false;

    void SetupWithFragments(int fragments);
    void Describe(Engine::Fields& fields) override;

private:
    std::vector<Engine::Ref<StarView>> stars;
};

}  // namespace Stratolance
