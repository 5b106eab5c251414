#pragma once

#include "metagame/clans/MetagameClan.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"

namespace Stratolance {

/// A clan that the player could join.
class ClanSearchItemView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;
    Engine::Ref<ClanBadgeView> badgeView;
    Engine::Ref<Engine::Text> nameText, clanTypeText, membersText;

    void Describe(Engine::Fields& fields) override {
        fields("button", button)("badgeView", badgeView)("nameText", nameText)("clanTypeText", clanTypeText);
        fields("membersText", membersText);
    }
};

class JoinClanView final : public TopBarView {
public:
    Engine::Ref<Engine::InputField> searchInput;
    Engine::Ref<Engine::Button> searchButton, createButton;
    Engine::Ref<Engine::Text> lockedCreateDescription, messageText;
    Engine::Ref<ClanSearchItemView> clanItemPrefab;
    Engine::Ref<Engine::RectTransform> clansContainer;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override { return {"SquadronIntroductionStep"}; }
    void Describe(Engine::Fields& fields) override;
};

/// For players without a clan: those that would take them, a search by name, and the way to one of their own.
class JoinClanViewController final : public TopBarViewControllerImplementation<JoinClanView> {
public:
    explicit JoinClanViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "clanSearch") {}

private:
    void Present() override;
    void Search();
    void ShowClans(const std::vector<MetagameClan>& clans);

    /// Of the newest search; older answers are dropped.
    int searches = 0;
    bool opening = false;
};

}  // namespace Stratolance
