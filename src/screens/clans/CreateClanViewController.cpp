/*
 * Offers one form both for founding a clan and for editing the player's own. Present chooses the
 * mode by whether the player has a clan and remembers it in edits, which later decides whether the
 * screen must close and which request is sent. The badge and language picked in other screens are
 * stored in the view, and both requests read them from there. Submitting cleans and checks the
 * name and tag before it sends anything. Success closes the screen, while a failure opens a popup
 * over the form.
 */
#include "screens/clans/CreateClanViewController.h"

#include <algorithm>

#include "core/utilities/InputUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/PurchasableData.h"
#include "data/social/ClanData.h"
#include "engine/base/Text.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/WithColon.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/clans/ClanBadgeViewController.h"
#include "ui/framework/ScreenHold.h"
#include "ui/framework/popups/ButtonOptionPopupViewController.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<CreateClanView> registered;

/// Returns a localized text that says why the clan couldn't be created.
static std::string FoundingError(const MetagameError& error) {
    // Handled apart from the table below because its text needs the size limits, which come with
    // the error. A limit missing from the metadata becomes an empty string, so the message still
    // appears.
    if (error.code == MetagameClientErrors::NameSize) {
        const auto size = [&](const char* name) {
            const auto found = error.metadata.find(name);
            return found == error.metadata.end() ? std::string() : found->second;
        };
        return Dravo::WithColon(LocalizationManager::GetLocalizedString("clanName")) + " " +
               LocalizationManager::GetLocalizedString("minMaxCharacters", size("minSize"), size("maxSize"));
    }
    constexpr std::pair<std::string_view, const char*> Texts[] = {
        {MetagameClientErrors::NotEnoughCurrency, "notEnoughDiamonds"},
        {MetagameClientErrors::NotEnoughRank, "createClanErrorNotEnoughRank"},
        {MetagameClientErrors::NameCantBeBlank, "createClanErrorBlankName"},
        {MetagameClientErrors::ClanDuplicateName, "createClanErrorDuplicateName"},
        {MetagameClientErrors::TagCantBeBlank, "createClanErrorBlankTag"},
        {MetagameClientErrors::NameNotAllowed, "nameNotAllowed"},
        {MetagameClientErrors::DescriptionNotAllowed, "descriptionNotAllowed"}};
    // Compares only the first half of each pair with the code. A code that isn't in the table ends
    // in the general message about an unexpected error.
    const auto known = std::ranges::find(Texts, error.code, [](auto& one) { return one.first; });
    return LocalizationManager::GetLocalizedString(known == std::end(Texts) ? "unexpectedErrorMessage" : known->second);
}

void CreateClanView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("badgeView", badgeView)("badgeButton", badgeButton)("randomizeBadgeButton", randomizeBadgeButton);
    fields("editClanBadgeButton", editClanBadgeButton)("nameInput", nameInput)("tagInput", tagInput);
    fields("descriptionInput", descriptionInput)("autoJoinWidget", autoJoinWidget)("languageTitle", languageTitle);
    fields("languageButton", languageButton)("errorMsg", errorMsg)("createButton", createButton);
    fields("editButton", editButton);
}

void CreateClanView::SetupForCreate(const std::string& cost) {
    createButton->SetCaption(CapitalText("create") + "     " + cost);
    createButton->Owner().SetActive(true);
    editButton->Owner().SetActive(false);
}

// The name and tag can't be changed after founding, so their fields are filled but locked. They
// are still read and checked on submit.
void CreateClanView::SetupForEdit(const MetagameClan& playerClan) {
    createButton->Owner().SetActive(false);
    editButton->Owner().SetActive(true);
    // The listeners added by Present are already in place. Unlike SetTextWithoutNotice, SetText
    // informs them, so the name may be cleaned or shortened on its way into the field.
    nameInput->SetText(playerClan.name);
    tagInput->SetText(playerClan.tag);
    nameInput->SetInteractable(false);
    tagInput->SetInteractable(false);
    descriptionInput->SetText(playerClan.description);
}

// Keeps the badge as well as drawing it, because the badge editor and the requests later ask the
// view for it.
void CreateClanView::SetClanBadge(const protos::ClanBadge& badge, const ClanBadgeCollection& badgeCollection) {
    clanBadge = badge;
    badgeView->Setup("", badge, badgeCollection);
}

// The value is what the requests send and what marks the selection in the language popup. The
// title is only for display.
void CreateClanView::SetLanguage(const LanguageConfig& language) {
    languageValue = language.value;
    languageTitle->SetText(LocalizationManager::GetLocalizedString(language.key));
}

// An empty message hides the text.
void CreateClanView::ShowErrorMessage(const std::string& message) {
    errorMsg->Owner().SetActive(!message.empty());
    errorMsg->SetText(message);
}

// Cleans a finished name or tag on submit. Typing goes through CleanUnfinishedName instead, so the
// result can differ from what the field shows.
std::string CreateClanViewController::FixInput(const std::string& inputString, int maxInputLength) {
    return InputUtils::CleanName(inputString, maxInputLength);
}

void CreateClanViewController::Present() {
    TopBarViewControllerImplementation::Present();
    // The member keeps the mode in which the screen was opened, so that later code can tell
    // whether the player has gained or lost a clan since.
    const bool hasClan = edits = caches.clan->HasClan();
    const MetagameClan& clan = caches.clan->PlayerClan();
    ChangeViewTitle(hasClan ? "editClan" : "createClan");
    view->ShowErrorMessage("");

    subscriptions += view->nameInput->OnValueChanged.Subscribe(
        [this](const std::string& typed) { HandleInputChange(*view->nameInput, typed, MaxClanNameLength); });
    subscriptions += view->tagInput->OnValueChanged.Subscribe(
        [this](const std::string& typed) { HandleInputChange(*view->tagInput, typed, MaxClanTagLength); });
    subscriptions += view->descriptionInput->OnValueChanged.Subscribe([this](const std::string& typed) {
        // Writing the text back without notice keeps this handler from triggering itself.
        view->descriptionInput->SetTextWithoutNotice(InputUtils::CleanDescription(typed));
    });
    view->descriptionInput->SetCharacterLimit(TextLengths::MaxClanDescription);
    subscriptions += view->randomizeBadgeButton->OnClick.Subscribe(
        [this] { view->SetClanBadge(ClanUtils::RandomizeBadge(collections.clanBadges), collections.clanBadges); });
    for (auto& edit : {view->editClanBadgeButton, view->badgeButton}) {
        subscriptions += edit->OnClick.Subscribe([this] { HandleEditBadge(); });
    }
    subscriptions += view->languageButton->OnClick.Subscribe([this] { HandleSelectLanguage(); });
    subscriptions += view->createButton->OnClick.Subscribe([this] { HandleSubmit(); });
    subscriptions += view->editButton->OnClick.Subscribe([this] { HandleSubmit(); });

    // Closes the screen if the player joins or loses a clan meanwhile, for example because a clan accepts their
    // application.
    subscriptions += caches.clan->AddCacheObserverCallback(
        [this](const MetagameClanCache& cache) {
            // Compares with the mode of the screen, so a mere change to the clan's data leaves the
            // form open. When founding, edits is false, and gaining a clan makes the two differ.
            // The routine waits for a badge editor or popup on top to go away before it closes the
            // screen.
            if (cache.HasClan() != edits) view->StartRoutine(WaitUntilNoViewIsPresented([this] { Close(); }));
        },
        true);

    // A new clan starts as open to join, while an existing one keeps its setting.
    SetupClanTypeWidget(!hasClan || clan.autoJoin);
    if (hasClan) {
        view->SetupForEdit(clan);
    } else {
        view->SetupForCreate(PriceTag(Price()));
    }
    protos::ClanBadge badge = hasClan ? clan.badge : ClanUtils::RandomizeBadge(collections.clanBadges);
    // A badge without a shape can't be taken as it is, so one is derived from the clan's id.
    if (badge.shape().empty()) badge = ClanUtils::GenerateBadgeFromClanId(clan.id, collections.clanBadges);
    view->SetClanBadge(badge, collections.clanBadges);
    const std::vector<LanguageConfig>& languages = configs.Clans().Languages();
    // A language that the configuration doesn't list falls back to its first entry. If the list is
    // empty, no language is set.
    const auto own = std::ranges::find(languages, hasClan ? clan.language : "", &LanguageConfig::value);
    if (!languages.empty()) view->SetLanguage(own == languages.end() ? languages.front() : *own);
}

// Worked out on each call, so the button, the check before founding and the dialog about missing
// currency follow the same rule, including the player's tier. Without the product in the
// configuration, the result is a default PurchaseInfo.
PurchaseInfo CreateClanViewController::Price() const {
    const Product* product = configs.Purchasables().GetProductById("clan.create");
    return product ? PurchaseInfo(product->price, caches.player->Tier()) : PurchaseInfo();
}

// The index passed at the end picks one of the titles, 0 for applications and 1 for open, so their
// order must not change.
void CreateClanViewController::SetupClanTypeWidget(bool open) {
    view->autoJoinWidget->SetupWithData(
        {.optionTitles = {LocalizationManager::GetLocalizedString("clanTypeApplicationRequired"),
                          LocalizationManager::GetLocalizedString("clanTypeOpenToJoin")},
         .isCyclic = true},
        open ? 1 : 0);
}

// Runs on each change of the name or tag. The text is written back only if cleaning altered it,
// and without notice, so this method isn't called again for its own change. An empty field keeps
// its error mark and message until something valid is typed.
void CreateClanViewController::HandleInputChange(Engine::InputField& field, const std::string& typed, int maxLength) {
    const std::string shown = InputUtils::CleanUnfinishedName(typed, maxLength);
    if (shown != typed) field.SetTextWithoutNotice(shown);
    // The player corrects what was wrong.
    if (shown.empty()) return;
    field.SetStyle("input");
    view->ShowErrorMessage("");
}

void CreateClanViewController::HandleEditBadge() {
    auto editor = factory.CreateClanBadgeCreationViewController(view->ClanBadge());
    // Must happen before the editor is moved away below, which leaves the local pointer empty.
    // Assigning to the member also drops the subscription to an editor opened earlier.
    badgeConfirmed = editor->OnClanBadgeConfirmed.Subscribe(
        [this](const protos::ClanBadge& badge) { view->SetClanBadge(badge, collections.clanBadges); });
    PresentViewController(std::move(editor));
}

void CreateClanViewController::HandleSelectLanguage() {
    const std::vector<LanguageConfig>& languages = configs.Clans().Languages();
    ButtonOptionPopupData data{.popupTitle = CapitalText("languageSettings")};
    for (const LanguageConfig& language : languages) {
        // Taken before the title is added, so the count of titles so far is this language's index.
        // For the third language two titles are present, which gives 2.
        if (language.value == view->GetLanguage()) data.selectedOptionIndex = int(data.optionTitles.size());
        data.optionTitles.push_back(LocalizationManager::GetLocalizedString(language.key));
    }
    // The list belongs to the configuration and not to this method, so the reference can outlive
    // the call. The chosen index fits it because one title was added per language, in the same
    // order.
    data.onChooseOption = WhileAlive([this, &languages](const ChooseOptionInfo& chosen) {
        view->SetLanguage(languages[size_t(chosen.optionIndex)]);
    });
    auto popup = std::make_unique<ButtonOptionPopupViewController>();
    popup->SetupView(std::move(data));
    PresentViewController(std::move(popup));
}

void CreateClanViewController::HandleSubmit() {
    // The form no longer fits if the player has gained or lost a clan since it opened. The cache
    // observer closes the screen in that case.
    if (caches.clan->HasClan() != edits) return;
    const std::string name = FixInput(view->nameInput->GetText(), MaxClanNameLength);
    const std::string tag = FixInput(view->tagInput->GetText(), MaxClanTagLength);
    if (!ValidateInput(name, tag)) return;
    edits ? RequestEditClan() : RequestCreateClan(name, tag);
}

// Reports one problem at a time, the name first. If both are blank, only the name is marked, named
// in the message and focused. Once the name is filled in, the next attempt points to the tag.
// Styles are set on both fields each time, which also clears marks from an earlier attempt.
bool CreateClanViewController::ValidateInput(const std::string& name, const std::string& tag) {
    view->ShowErrorMessage("");
    view->nameInput->SetStyle(name.empty() ? "input-wrong" : "input");
    view->tagInput->SetStyle(!name.empty() && tag.empty() ? "input-wrong" : "input");
    if (!name.empty() && !tag.empty()) return true;
    view->ShowErrorMessage(
        LocalizationManager::GetLocalizedString(name.empty() ? "createClanErrorBlankName" : "createClanErrorBlankTag"));
    (name.empty() ? view->nameInput : view->tagInput)->Focus();
    return false;
}

void CreateClanViewController::RequestCreateClan(const std::string& name, const std::string& tag) {
    // Checks the price before sending, so a player who can't pay gets the dialog for missing
    // currency and no request goes out.
    if (!caches.player->CanPurchase(Price())) return HandleNotEnoughCurrency(*this, *this, Price());
    const OnFailure failure =
        WhileAlive([this](const MetagameError& error) { ShowErrorPopup(FoundingError(error), "purchaseFailedTitle"); });
    // The name and tag are the cleaned values from HandleSubmit, while the rest is read from the
    // view now. Applications stay allowed whatever the join setting, since the widget offers only
    // joining by application or freely.
    requestors->clan->CreateClan({.name = name,
                                  .description = view->descriptionInput->GetText(),
                                  .language = view->GetLanguage(),
                                  .autoJoin = view->AutoJoin(),
                                  .allowApplication = true,
                                  .badge = view->ClanBadge()},
                                 tag, WhileAlive([this, hold = ScreenHold(*this)] { Close(); }), failure);
}

void CreateClanViewController::RequestEditClan() {
    const OnFailure failure = WhileAlive([this](const MetagameError& error) {
        // The name is sent unchanged, so the description is the one text the player can correct
        // here. Other codes get the general message.
        const bool words = error.code == MetagameClientErrors::DescriptionNotAllowed;
        ShowErrorPopup(
            LocalizationManager::GetLocalizedString(words ? "descriptionNotAllowed" : "unexpectedErrorMessage"),
            "editFailedTitle");
    });
    // Sends the name that the clan has, because the field may have shortened it.
    requestors->clan->EditClan({.name = caches.clan->PlayerClan().name,
                                .description = view->descriptionInput->GetText(),
                                .language = view->GetLanguage(),
                                .autoJoin = view->AutoJoin(),
                                .allowApplication = true,
                                .badge = view->ClanBadge()},
                               WhileAlive([this, hold = ScreenHold(*this)] { Close(); }), failure);
}

// The title is a key that is localized here, but the text must already be localized by the caller.
void CreateClanViewController::ShowErrorPopup(const std::string& text, const char* titleKey) {
    PresentViewController(factory.CreateNoticePopup({CapitalText(titleKey), text}));
}

}  // namespace Stratolance
