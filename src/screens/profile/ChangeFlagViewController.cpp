/*
 * Lets the player pick a flag in two stages within one popup. The view switches between the list
 * of regions and the list of countries, and builds the country rows anew for each region chosen. A
 * click on a row travels through FlagSelected to the controller, which requests the change and
 * closes the popup. Rows and click handlers hold pointers into the flag collection rather than
 * copies.
 */
#include "screens/profile/ChangeFlagViewController.h"

#include "data/GameCollections.h"
#include "libs/localization/CapitalText.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"

namespace Stratolance {

const Engine::RegisterComponents<FlagButton, ChangeFlagView> registered;

// There is no default case, so compilers can warn about a new continent without a name. Other and
// values outside the enum get the last key.
static const char* RegionNameKey(Continent continent) {
    switch (continent) {
        case Continent::Europe:
            return "regionEurope";
        case Continent::AfricaMiddleEastAndIndia:
            return "regionAfricaMiddleEastAndIndia";
        case Continent::LatinAmericaAndTheCaribbean:
            return "regionLatinAmericaAndCaribbean";
        case Continent::AsiaPacific:
            return "regionAsiaPacific";
        case Continent::UnitedStatesCanadaAndPuertoRico:
            return "regionUsaCanadaAndPuertoRico";
        case Continent::Other:
            break;
    }
    return "regionOther";
}

void FlagButton::Setup(const FlagData& flag) {
    flagImage->SetPicture(Engine::Sprite(flag.Sprite()));
    name->SetText(flag.CountryName());
}

void ChangeFlagView::Describe(Engine::Fields& fields) {
    fields("popupTitle", popupTitle)("closeButton", closeButton)("backdrop", backdrop);
    fields("continentsList", continentsList)("europe", europe)("africaMiddleEastIndia", africaMiddleEastIndia);
    fields("latinAmericaCaribbean", latinAmericaCaribbean)("asiaPacific", asiaPacific);
    fields("unitedStatesCanadaPuertoRico", unitedStatesCanadaPuertoRico)("other", other);
    fields("flagsList", flagsList)("continentName", continentName)("scrollRect", scrollRect);
    fields("backButton", backButton)("flagButtonTemplate", flagButtonTemplate);
}

// Keeps a pointer to the collection, which must therefore outlive the view. Call it once per view,
// as a second call would subscribe the buttons again and handle clicks twice.
void ChangeFlagView::Show(const FlagCollection& flags) {
    flagCollection = &flags;
    const std::pair<Engine::Button*, Continent> regions[] = {
        {europe.Get(), Continent::Europe},
        {africaMiddleEastIndia.Get(), Continent::AfricaMiddleEastAndIndia},
        {latinAmericaCaribbean.Get(), Continent::LatinAmericaAndTheCaribbean},
        {asiaPacific.Get(), Continent::AsiaPacific},
        {unitedStatesCanadaPuertoRico.Get(), Continent::UnitedStatesCanadaAndPuertoRico},
        {other.Get(), Continent::Other}};
    for (auto [button, continent] : regions) {
        // The variable comes from a structured binding, which C++ before C++20 can't capture
        // directly, hence the copy with an initializer.
        clicks += button->OnClick.Subscribe([this, continent = continent] { HandleContinentClick(continent); });
    }
    clicks += backButton->OnClick.Subscribe([this] { BackToContinents(); });
    BackToContinents();
}

void ChangeFlagView::HandleContinentClick(Continent continent) {
    popupTitle->SetText(CapitalText("chooseCountry"));
    continentsList->SetActive(false);
    flagsList->SetActive(true);
    continentName->SetText(Dravo::LocalizationManager::GetLocalizedString(RegionNameKey(continent)));

    // The old subscriptions go first, then the rows they belong to, and only then are new rows
    // added. Otherwise countries of the previous region would remain in the list.
    flagClicks.Clear();
    for (auto& shown : shownFlags) {
        if (shown) shown->DestroyNow();
    }
    shownFlags.clear();
    for (const FlagData* flag : flagCollection->OfContinent(continent)) {
        FlagButton& item = AddRow(*flagButtonTemplate, scrollRect->Content()->Owner());
        item.Setup(*flag);
        flagClicks += item.button->OnClick.Subscribe([this, flag] { FlagSelected(*flag); });
        shownFlags.emplace_back(&item.Owner());
    }
    // Stops movement left over from the previous list, which could carry the new one away from the
    // position set next.
    scrollRect->StopMovement();
    scrollRect->SetVerticalPosition(1);
}

// Only switches what is visible. The country rows stay hidden in their list until the next choice
// of a region replaces them. Show also uses this to set the starting state.
void ChangeFlagView::BackToContinents() {
    popupTitle->SetText(CapitalText("chooseRegion"));
    continentsList->SetActive(true);
    flagsList->SetActive(false);
}

ChangeFlagViewController::ChangeFlagViewController(const ScreenServices& services) : ScreenServices(services) {
    SoundsAtClick = true;
    FadeOutSeconds = UsualFadeOut;
}

void ChangeFlagViewController::Present() {
    view->Show(collections.flags);
    subscriptions += view->FlagSelected.Subscribe([this](const FlagData& flag) {
        // The popup can still receive clicks while it is closing, and a second one would request
        // another change.
        if (IsClosing()) return;
        requestors->player->ChangeFlag(flag.CountryCode());
        Close();
    });
    CloseOnClick({view->closeButton, view->backdrop});
}

}  // namespace Stratolance
