/*
 * Searches for clans by name and shows the result, or shows suggestions when no name is entered.
 * Answers land in searchClans through Show. ShowClans then sorts that list in place, filters it by
 * type and language into filteredClans and fills the rows, so changing a filter needs no new
 * request. filteredClans holds pointers into searchClans and is valid only until that list is next
 * changed or sorted. Answers arrive later, so their callbacks first check that the tab still
 * exists and, for name searches, that no newer search has begun.
 */
#include "screens/clans/ClanSearchTab.h"

#include <algorithm>
#include <functional>

#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/social/ClanData.h"
#include "engine/base/Text.h"
#include "libs/localization/CapitalText.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/social/clan.pb.h"
#include "screens/clans/ClanViewController.h"
#include "ui/framework/popups/ButtonOptionPopupViewController.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<ClanSearchItemView, ClanSearchTab> registered;

/// Language filter that matches all clans.
static constexpr const char* AnyLanguage = "any";

void ClanSearchTab::Describe(Engine::Fields& fields) {
    fields("searchInput", searchInput)("searchButton", searchButton)("languageButton", languageButton);
    fields("clanTypeWidget", clanTypeWidget)("orderWidget", orderWidget)("messageText", messageText);
    fields("clanItemPrefab", clanItemPrefab)("clansContainer", clansContainer);
}

void ClanSearchTab::Setup(ViewController& newScreen, const ScreenServices& newServices) {
    screen = &newScreen;
    services.emplace(newServices);
    subscriptions += searchButton->OnClick.Subscribe([this] { Search(); });
    subscriptions += searchInput->OnSubmit.Subscribe([this](const std::string&) { Search(); });
    rows.emplace(clanItemPrefab->Owner(), clansContainer->Owner(), [this](ClanSearchItemView& row) {
        // The handler finds the clan when pressed instead of capturing one, because a row shows
        // different clans over time. This relies on the rows standing in the order of
        // filteredClans.
        subscriptions += row.button->OnClick.Subscribe([this, &row] {
            // A copy, because the list behind the pointer may be replaced while the clan is being
            // opened.
            const std::string id = filteredClans[size_t(row.Owner().SiblingIndex())]->id;
            // Blocks all rows until the opened callback runs, so quick presses don't open several
            // clans.
            if (std::exchange(opening, true)) return;
            const auto opened = [tab = Engine::Ref(this)] {
                if (tab) tab->opening = false;
            };
            // The player may have applied to the clan.
            const auto closed = [tab = Engine::Ref(this)](const MetagameClan& seen) {
                if (!tab) return;
                const auto listed = std::ranges::find(tab->searchClans, seen.id, &MetagameClan::id);
                // A newer search may have replaced the list in the meantime, and then there is
                // nothing to update.
                if (listed == tab->searchClans.end()) return;
                listed->membersApplications = seen.membersApplications;
                tab->ShowClans();
            };
            OpenClan(*screen, *services, id, opened, closed);
        });
    });
    // Comes after the rows are set up, because the filters' callback redraws them through
    // ShowClans.
    SetupFilters();
    // Used here only for the loading text. The returned check isn't needed, since showsSuggestions
    // decides below whether the answer is shown.
    BeginSearch();
    searchClans = services->caches.clan->ClanSuggestions();
    const OnSuccess<std::vector<MetagameClan>> found = [tab = Engine::Ref(this)](const auto& clans) {
        if (!tab) return;
        tab->loadsSuggestions = false;
        // If the player has searched by name in the meantime, the late suggestions must not
        // replace that result. Loading still counts as finished.
        if (tab->showsSuggestions) tab->Show(clans);
    };
    // A failure is treated as an empty answer, so the loading text gives way to the one for no
    // clans.
    services->requestors->clan->GetClanSuggestions(found, [found](const MetagameError&) { found({}); });
}

void ClanSearchTab::SetupFilters() {
    const auto redraw = [this](int) { ShowClans(); };
    OptionsWidgetData types{.isCyclic = true, .onChooseOption = redraw};
    const auto& filters = services->configs.Clans().PrivacyFilters();
    // Titles keep the order of the configured filters, so ShowClans can use the selected index to
    // look up the filter.
    for (const PrivacyConfig& filter : filters) {
        types.optionTitles.push_back(LocalizationManager::GetLocalizedString(filter.key));
    }
    // Starts with the last filter, the one Search also uses to request clans of all types.
    clanTypeWidget->SetupWithData(std::move(types), int(filters.size()) - 1);
    // The order of these titles must match the cases in ShowClans: 0 is score, 1 is name and the
    // rest is members.
    orderWidget->SetupWithData({.optionTitles = {LocalizationManager::GetLocalizedString("orderByScore"),
                                                 LocalizationManager::GetLocalizedString("orderByName"),
                                                 LocalizationManager::GetLocalizedString("orderByMembers")},
                                .isCyclic = true,
                                .onChooseOption = redraw},
                               0);
    const auto& languages = services->configs.Clans().Languages();
    if (!languages.empty()) SetLanguage(languages.front());
    subscriptions += languageButton->OnClick.Subscribe([this] { SelectLanguage(); });
}

void ClanSearchTab::SetLanguage(const LanguageConfig& language) {
    languageValue = language.value;
    languageButton->SetCaption(LocalizationManager::GetLocalizedString(language.key));
}

void ClanSearchTab::SelectLanguage() {
    const std::vector<LanguageConfig>& languages = services->configs.Clans().Languages();
    ButtonOptionPopupData data{.popupTitle = CapitalText("languageSettings")};
    for (const LanguageConfig& language : languages) {
        // Taken before the title is added, so it is the index this language is about to get: 2 for
        // the third one.
        if (language.value == languageValue) data.selectedOptionIndex = int(data.optionTitles.size());
        data.optionTitles.push_back(LocalizationManager::GetLocalizedString(language.key));
    }
    // The lambda stores its own copy of the languages, so the chosen index refers to the same list
    // the titles were made from.
    data.onChooseOption = [tab = Engine::Ref(this), languages](const ChooseOptionInfo& chosen) {
        if (!tab) return;
        tab->SetLanguage(languages[size_t(chosen.optionIndex)]);
        // Filters the clans already loaded. The new language reaches the server only with the next
        // search by name.
        tab->ShowClans();
    };
    auto popup = std::make_unique<ButtonOptionPopupViewController>();
    popup->SetupView(std::move(data));
    screen->PresentViewController(std::move(popup));
}

// Shows the loading text and returns a check that holds only while this search is the newest and
// the tab exists. If search 4 is followed by search 5, the check of 4 compares 5 with 4 and fails,
// so its late answer is dropped.
std::function<bool()> ClanSearchTab::BeginSearch() {
    messageText->SetText(LocalizationManager::GetLocalizedString("leaderboardLoading"));
    messageText->Owner().SetActive(true);
    return [tab = Engine::Ref(this), search = ++searches] { return tab && tab->searches == search; };
}

void ClanSearchTab::Search() {
    FeedbackManager::PlayConfirmButton();
    // Done even when the name turns out to be empty, so that an answer to an earlier search can't
    // overwrite the suggestions.
    const auto isNewest = BeginSearch();
    // A name of only spaces becomes empty and leads to the suggestions.
    const std::string name = Engine::Trim(searchInput->GetText());
    showsSuggestions = name.empty();
    if (showsSuggestions) return Show(services->caches.clan->ClanSuggestions());
    // isNewest must be called before anything else here: it also covers a destroyed tab, for which
    // the captured this would be invalid.
    const OnSuccess<std::vector<MetagameClan>> found = [this, isNewest](const std::vector<MetagameClan>& clans) {
        if (isNewest()) Show(clans);
    };
    // Requests clans of all types, because the type is filtered here.
    const auto& filters = services->configs.Clans().PrivacyFilters();
    services->requestors->clan->SearchClan(name, filters.empty() ? "" : filters.back().name, languageValue, found,
                                           [this, isNewest](const MetagameError&) {
                                               if (!isNewest()) return;
                                               // Redraws the clans from before the search, which
                                               // also removes the loading text, and then reports
                                               // the error.
                                               ShowClans();
                                               ShowClanError(*screen);
                                           });
}

void ClanSearchTab::Show(std::vector<MetagameClan> clans) {
    searchClans = std::move(clans);
    ShowClans();
}

// Rebuilds the visible list from searchClans. Call it after every change of that list, because
// filteredClans would otherwise point to old or moved elements.
void ClanSearchTab::ShowClans() {
    switch (orderWidget->SelectedIndex()) {
        case 0:
            // Highest score first. Sorting is stable and done in place, so clans that tie keep
            // their previous order: switching from score to members leaves clans of equal size
            // ordered by score.
            std::ranges::stable_sort(searchClans, std::greater(), &MetagameClan::score);
            break;
        case 1:
            std::ranges::stable_sort(searchClans, [](const MetagameClan& a, const MetagameClan& b) {
                return Engine::CompareText(a.name, b.name, {}, true) < 0;
            });
            break;
        default:
            std::ranges::stable_sort(searchClans, std::greater(), &MetagameClan::membershipCount);
    }
    const auto& types = services->configs.Clans().PrivacyFilters();
    const size_t chosen = size_t(clanTypeWidget->SelectedIndex());
    // Without configured filters no index is below the size, so all types are shown.
    const std::string type = chosen < types.size() ? types[chosen].key : PrivacyConfig::Any;
    filteredClans.clear();
    for (const MetagameClan& clan : searchClans) {
        // For Open the inner comparison is true and autoJoin must be true. For a by-request filter
        // it is false, so only clans without autoJoin fit.
        const bool typeFits = type == PrivacyConfig::Any || (type == PrivacyConfig::Open) == clan.autoJoin;
        const bool languageFits = languageValue == AnyLanguage || clan.language == languageValue;
        if (typeFits && languageFits) filteredClans.push_back(&clan);
    }
    messageText->Owner().SetActive(filteredClans.empty());
    const char* nothingFound = services->caches.clan->HasClan() ? "noOtherClanFound" : "noClanFound";
    // An empty list during the first request means that suggestions are still on their way, not
    // that there are none.
    const bool isLoading = showsSuggestions && loadsSuggestions;
    messageText->SetText(LocalizationManager::GetLocalizedString(isLoading ? "leaderboardLoading" : nothingFound));
    // The number of rows is set first, because the loop needs a row for each index of
    // filteredClans.
    rows->SetNumberOfActiveComponents(int(filteredClans.size()));
    for (size_t i = 0; i < filteredClans.size(); ++i) ShowClan(*rows->GetComponents()[i], *filteredClans[i]);
}

void ClanSearchTab::ShowClan(ClanSearchItemView& row, const MetagameClan& clan) {
    row.badgeView->Setup(clan.id, clan.badge, services->collections.clanBadges);
    // The note about a sent request is shown only to a player without a clan, even if an
    // application is still listed.
    const bool applied =
        !services->caches.clan->HasClan() && clan.GetApplicationByPlayerId(services->caches.player->PlayerId());
    row.nameText->SetText(clan.NameAndTag() +
                          (applied ? "\n<color=#ffffff66><size=26>" +
                                         LocalizationManager::GetLocalizedString("clanRequestSent") + "</size></color>"
                                   : ""));
    row.clanTypeText->SetText(
        LocalizationManager::GetLocalizedString(clan.autoJoin ? PrivacyConfig::Open : PrivacyConfig::ByRequest));
    row.membersCountText->SetText(std::to_string(clan.membershipCount) + " / " +
                                  std::to_string(services->configs.Clans().MaxMembers()));
    row.scoreText->SetText(FormatUtils::HonorScoreWithIcon(clan.score));
}

}  // namespace Stratolance
