#pragma once

#include "data/social/ClanData.h"
#include "libs/pools/UIObjectPool.h"
#include "metagame/clans/MetagameClan.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"
#include "ui/framework/widgets/OptionsWidget.h"

namespace Stratolance {

/// A clan that the player could join.
class ClanSearchItemView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;
    Engine::Ref<ClanBadgeView> badgeView;
    Engine::Ref<Engine::Text> nameText, clanTypeText, membersCountText, scoreText;

    void Describe(Engine::Fields& fields) override {
        fields("button", button)("badgeView", badgeView)("nameText", nameText)("clanTypeText", clanTypeText);
        fields("membersCountText", membersCountText)("scoreText", scoreText);
    }
};

class JoinClanView final : public TopBarView {
public:
    Engine::Ref<Engine::InputField> searchInput;
    Engine::Ref<Engine::Button> searchButton, createButton, languageButton;
    Engine::Ref<OptionsWidget> clanTypeWidget, orderWidget;
    Engine::Ref<Engine::Text> lockedCreateDescription, messageText;
    Engine::Ref<ClanSearchItemView> clanItemPrefab;
    Engine::Ref<Engine::RectTransform> clansContainer;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override { return {"SquadronIntroductionStep"}; }
    void Describe(Engine::Fields& fields) override;
};

/// Clans that would take the player, a search by name, and the way to one of his own. What was found is sorted and
/// filtered here; the server isn't asked again.
class JoinClanViewController final : public TopBarViewControllerImplementation<JoinClanView> {
public:
    explicit JoinClanViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "clanSearch") {}

private:
    void Present() override;
    void Search();
    void SetupFilters();
    void SelectLanguage();
    void SetLanguage(const LanguageConfig& language);
    /// In the order and with the filters that the player chose.
    void ShowClans();
    void ShowClan(ClanSearchItemView& row, const MetagameClan& clan);

    std::vector<MetagameClan> searchClans;
    /// By row.
    std::vector<const MetagameClan*> filteredClans;
    std::string languageValue;
    std::optional<Utils::UIObjectPool<ClanSearchItemView>> rows;
    /// Of the newest search; older answers are dropped.
    int searches = 0;
    bool opening = false;
};

}  // namespace Stratolance
