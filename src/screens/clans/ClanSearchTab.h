#pragma once

#include "libs/pools/UIObjectPool.h"
#include "metagame/clans/MetagameClan.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"
#include "ui/framework/widgets/OptionsWidget.h"

namespace Stratolance {

struct LanguageConfig;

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

/// Clans that would take the player, and a search by name. What was found is sorted and filtered here; the server isn't
/// asked again.
class ClanSearchTab final : public Engine::Component {
public:
    Engine::Ref<OptionsWidget> clanTypeWidget, orderWidget;

    /// Clans open on top of that screen, which has this tab.
    void Setup(ViewController& screen, const ScreenServices& services);
    void Describe(Engine::Fields& fields) override;

private:
    void SetupFilters();
    void SelectLanguage();
    void SetLanguage(const LanguageConfig& language);
    /// Its answer only counts while that says true: until the next one.
    std::function<bool()> BeginSearch();
    void Search();
    /// The player may have asked it to take him.
    void ReadAgain(const std::string& clanId);
    void Show(std::vector<MetagameClan> clans);
    /// In the order and with the filters that the player chose.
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
    /// By row.
    std::vector<const MetagameClan*> filteredClans;
    std::string languageValue;
    std::optional<Utils::UIObjectPool<ClanSearchItemView>> rows;
    int searches = 0;
    bool opening = false;
};

}  // namespace Stratolance
