#pragma once

#include "libs/pools/UIObjectPool.h"
#include "metagame/clans/MetagameClan.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"
#include "ui/framework/widgets/OptionsWidget.h"

namespace Stratolance {

struct LanguageConfig;

/// A row that shows a clan which the player could join.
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

/// Suggests clans to join and searches for clans by name. Sorts and filters the results locally, without another
/// request.
class ClanSearchTab final : public Engine::Component {
public:
    Engine::Ref<OptionsWidget> clanTypeWidget, orderWidget;

    /// screen contains this tab. It presents the pages of clans that the player opens.
    void Setup(ViewController& screen, const ScreenServices& services);
    void Describe(Engine::Fields& fields) override;

private:
    void SetupFilters();
    void SelectLanguage();
    void SetLanguage(const LanguageConfig& language);
    /// Shows that a search is running. Returns a function that returns true as long as this is the latest search. If it
    /// returns false, ignore the server's answer.
    std::function<bool()> BeginSearch();
    void Search();
    void Show(std::vector<MetagameClan> clans);
    /// Shows the found clans with the selected order and filters.
    void ShowClans();
    void ShowClan(ClanSearchItemView& row, const MetagameClan& clan);

    Engine::Ref<Engine::InputField> searchInput;
    Engine::Ref<Engine::Button> searchButton, languageButton;
    Engine::Ref<Engine::Text> messageText;
    Engine::Ref<ClanSearchItemView> clanItemPrefab;
    Engine::Ref<Engine::RectTransform> clansContainer;

    ViewController* screen = nullptr;
    std::optional<ScreenServices> services;
    Engine::Subscriptions subscriptions;
    std::vector<MetagameClan> searchClans;
    /// The clan in each row.
    std::vector<const MetagameClan*> filteredClans;
    std::string languageValue;
    std::optional<Utils::UIObjectPool<ClanSearchItemView>> rows;
    int searches = 0;
    /// True until the server has answered the request for suggestions.
    bool loadsSuggestions = true;
    /// True if the list shows the suggestions, or will show them once they arrive. False after a search for a name.
    bool showsSuggestions = true;
    bool opening = false;
};

}  // namespace Stratolance
