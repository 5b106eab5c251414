#pragma once

#include "screens/clans/ClanSearchTab.h"

namespace Stratolance {

class JoinClanView final : public TopBarView {
public:
    Engine::Ref<Engine::Button> joinButton, createButton;

    /// cost contains the currency's picture.
    void SetCost(const std::string& cost) { createDescription->SetText(cost); }
    // These replace a button with the rank that it requires.
    void LockJoinButton(const Rank& minRank) { Lock(*joinButton, *lockedJoinDescription, minRank); }
    void LockCreateButton(const Rank& minRank) { Lock(*createButton, *lockedCreateDescription, minRank); }
    /// Shows the time until the next clan war. If left is empty, hides the panel, for example during a war.
    void SetNextWar(std::optional<Engine::TimeSpan> left);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override { return {"SquadronIntroductionStep"}; }
    void Describe(Engine::Fields& fields) override;

private:
    static void Lock(Engine::Button& button, Engine::Text& description, const Rank& minRank);

    Engine::Ref<Engine::Text> createDescription, lockedJoinDescription, lockedCreateDescription, nextWarTimer;
    Engine::Ref<Engine::Entity> nextWarPanel;
};

/// Lets players without a clan search for one or create their own.
class JoinClanViewController final : public TopBarViewControllerImplementation<JoinClanView> {
public:
    explicit JoinClanViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "clanInfo") {}

private:
    void Present() override;
    void LockButtons();
    Engine::Routine ShowNextWar();
};

class SearchClanView final : public TopBarView {
public:
    Engine::Ref<ClanSearchTab> clanSearch;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override {
        TopBarView::Describe(fields);
        fields("clanSearch", clanSearch);
    }
};

/// Lets the player search for a clan to join.
class SearchClanViewController final : public TopBarViewControllerImplementation<SearchClanView> {
public:
    explicit SearchClanViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "clanSearch") {}

private:
    void Present() override;
};

}  // namespace Stratolance
