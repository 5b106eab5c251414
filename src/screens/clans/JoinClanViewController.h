#pragma once

#include "screens/clans/ClanSearchTab.h"

namespace Stratolance {

class JoinClanView final : public TopBarView {
public:
    Engine::Ref<ClanSearchTab> clanSearch;
    Engine::Ref<Engine::Button> createButton;
    Engine::Ref<Engine::Text> lockedCreateDescription;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override { return {"SquadronIntroductionStep"}; }
    void Describe(Engine::Fields& fields) override;
};

/// The way into a clan for those who have none: to one that is there, or to one of their own.
class JoinClanViewController final : public TopBarViewControllerImplementation<JoinClanView> {
public:
    explicit JoinClanViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "clanSearch") {}

private:
    void Present() override;
};

}  // namespace Stratolance
