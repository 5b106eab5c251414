#include "screens/clans/JoinClanViewController.h"

#include <algorithm>
#include <functional>

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/RankData.h"
#include "data/social/ClanData.h"
#include "engine/base/Text.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/CreateClanViewController.h"
#include "ui/framework/popups/ButtonOptionPopupViewController.h"

namespace Stratolance {

using Dravo::LocalizationManager;

static const Engine::RegisterComponents<ClanSearchItemView, JoinClanView> joinClanRegistered;

/// Lets clans of every language pass.
static const LanguageConfig AnyLanguage{.name = "Any", .key = "clanTypeAny", .value = "any"};

static std::vector<PrivacyConfig>::const_iterator AnyType(const std::vector<PrivacyConfig>& filters) {
    return std::ranges::find(filters, PrivacyConfig::Any, &PrivacyConfig::key);
}

void JoinClanView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("searchInput", searchInput)("searchButton", searchButton)("createButton", createButton);
    fields("lockedCreateDescription", lockedCreateDescription)("messageText", messageText);
    fields("clanTypeWidget", clanTypeWidget)("orderWidget", orderWidget)("languageButton", languageButton);
    fields("clanItemPrefab", clanItemPrefab)("clansContainer", clansContainer);
}

void JoinClanViewController::Present() {
    TopBarViewControllerImplementation::Present();
    const int minRank = configs.Clans().CreateClanConfig().minRankIndex;
    const bool hasClan = caches.clan->HasClan(), hasRank = caches.player->HasEnoughRank(minRank);
    view->createButton->Owner().SetActive(hasRank && !hasClan);
    view->lockedCreateDescription->Owner().SetActive(!hasRank && !hasClan);
    if (const Rank* rank = configs.Ranks().GetByIndex(minRank)) {
        view->lockedCreateDescription->SetText(LocalizationManager::GetLocalizedString(
            "unlocksAtRank", TextUtils::GetIconMesh(rank->Sprite()) + " " + rank->AbbreviationDisplayNoGrade()));
    }
    subscriptions += view->createButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateCreateClanViewController()); });
    subscriptions += view->searchButton->OnClick.Subscribe([this] { Search(); });
    subscriptions += caches.clan->AddCacheObserverCallback([this, hasClan](const MetagameClanCache& clan) {
        if (hasClan || !clan.HasClan()) return;
        view->StartRoutine(WaitUntilNoViewIsPresented(
            [this] { wireframe.PresentViewController(factory.CreatePlayerClanViewController()); }));
    });
    rows.emplace(view->clanItemPrefab->Owner(), view->clansContainer->Owner(), [this](ClanSearchItemView& row) {
        subscriptions += row.button->OnClick.Subscribe([this, &row] {
            const std::string id = filteredClans[size_t(row.Owner().SiblingIndex())]->id;
            if (std::exchange(opening, true)) return;
            OpenClan(*this, *this, id, [this] { opening = false; });
        });
    });
    SetupFilters();
    Search();
}

void JoinClanViewController::SetupFilters() {
    const auto redraw = [this](int) { ShowClans(); };
    OptionsWidgetData types{.isCyclic = true, .onChooseOption = redraw};
    const auto& filters = configs.Clans().PrivacyFilters();
    for (const PrivacyConfig& filter : filters) {
        types.optionTitles.push_back(LocalizationManager::GetLocalizedString(filter.key));
    }
    view->clanTypeWidget->SetupWithData(std::move(types), int(AnyType(filters) - filters.begin()));
    view->orderWidget->SetupWithData({.optionTitles = {LocalizationManager::GetLocalizedString("orderByScore"),
                                                       LocalizationManager::GetLocalizedString("orderByName"),
                                                       LocalizationManager::GetLocalizedString("orderByMembers")},
                                      .isCyclic = true,
                                      .onChooseOption = redraw},
                                     0);
    SetLanguage(AnyLanguage);
    subscriptions += view->languageButton->OnClick.Subscribe([this] { SelectLanguage(); });
}

void JoinClanViewController::SetLanguage(const LanguageConfig& language) {
    languageValue = language.value;
    view->languageButton->SetCaption(LocalizationManager::GetLocalizedString(language.key));
}

void JoinClanViewController::SelectLanguage() {
    std::vector<LanguageConfig> languages{AnyLanguage};
    for (const LanguageConfig& language : configs.Clans().Languages()) {
        if (language.value != AnyLanguage.value) languages.push_back(language);
    }
    ButtonOptionPopupData data{.popupTitle = LocalizationManager::GetLocalizedStringWithPreprocessing(
                                   "languageSettings", Dravo::LocalizationPreprocess::AllUpperCase)};
    for (const LanguageConfig& language : languages) {
        if (language.value == languageValue) data.selectedOptionIndex = int(data.optionTitles.size());
        data.optionTitles.push_back(LocalizationManager::GetLocalizedString(language.key));
    }
    data.onChooseOption = WhileAlive([this, languages](const ChooseOptionInfo& chosen) {
        SetLanguage(languages[size_t(chosen.optionIndex)]);
        ShowClans();
    });
    auto popup = std::make_unique<ButtonOptionPopupViewController>();
    popup->SetupView(std::move(data));
    PresentViewController(std::move(popup));
}

void JoinClanViewController::Search() {
    view->messageText->SetText(LocalizationManager::GetLocalizedString("leaderboardLoading"));
    view->messageText->Owner().SetActive(true);
    const int search = ++searches;
    const OnSuccess<std::vector<MetagameClan>> found =
        WhileAlive([this, search](const std::vector<MetagameClan>& clans) {
            if (search != searches) return;
            searchClans = clans;
            ShowClans();
        });
    const std::string name = Engine::Trim(view->searchInput->GetText());
    if (name.empty()) {
        requestors->clan->GetClanSuggestions(found, WhileAlive([this, found](const MetagameError&) { found({}); }));
    } else {
        // The filters on the screen are applied to what is found, so the server is asked for everything.
        const auto& filters = configs.Clans().PrivacyFilters();
        const auto any = AnyType(filters);
        requestors->clan->SearchClan(
            name, any == filters.end() ? "" : any->name, AnyLanguage.value, found,
            WhileAlive([this, search](const MetagameError&) {
                if (search != searches) return;
                ShowClans();
                wireframe.DisplayToast(LocalizationManager::GetLocalizedString("unexpectedErrorMessage"));
            }));
    }
}

void JoinClanViewController::ShowClans() {
    switch (view->orderWidget->SelectedIndex()) {
        case 0:
            std::ranges::stable_sort(searchClans, std::greater(), &MetagameClan::score);
            break;
        case 1:
            std::ranges::stable_sort(searchClans, {},
                                     [](const MetagameClan& clan) { return Engine::ToLower(clan.name); });
            break;
        default:
            std::ranges::stable_sort(searchClans, std::greater(), &MetagameClan::membershipCount);
    }
    const auto& types = configs.Clans().PrivacyFilters();
    const size_t chosen = size_t(view->clanTypeWidget->SelectedIndex());
    const std::string type = chosen < types.size() ? types[chosen].key : PrivacyConfig::Any;
    filteredClans.clear();
    for (const MetagameClan& clan : searchClans) {
        const bool typeFits = type == PrivacyConfig::Any || (type == PrivacyConfig::Open) == clan.autoJoin;
        if (typeFits && (languageValue == AnyLanguage.value || clan.language == languageValue)) {
            filteredClans.push_back(&clan);
        }
    }
    view->messageText->Owner().SetActive(filteredClans.empty());
    view->messageText->SetText(LocalizationManager::GetLocalizedString("noClanFound"));
    rows->SetNumberOfActiveComponents(int(filteredClans.size()));
    for (size_t i = 0; i < filteredClans.size(); ++i) ShowClan(*rows->GetComponents()[i], *filteredClans[i]);
}

void JoinClanViewController::ShowClan(ClanSearchItemView& row, const MetagameClan& clan) {
    row.badgeView->Setup(clan.id, clan.badge, collections.clanBadges);
    const bool applied = !caches.clan->HasClan() && clan.GetApplicationByPlayerId(caches.player->PlayerId());
    row.nameText->SetText(clan.NameAndTag() +
                          (applied ? "\n<color=#ffffff66><size=26>" +
                                         LocalizationManager::GetLocalizedString("clanRequestSent") + "</size></color>"
                                   : ""));
    row.clanTypeText->SetText(
        LocalizationManager::GetLocalizedString(clan.autoJoin ? PrivacyConfig::Open : PrivacyConfig::ByRequest));
    row.membersCountText->SetText(std::to_string(clan.membershipCount) + " / " +
                                  std::to_string(configs.Clans().MaxMembers()));
    row.scoreText->SetText(FormatUtils::HonorScoreWithIcon(clan.score));
}

}  // namespace Stratolance
