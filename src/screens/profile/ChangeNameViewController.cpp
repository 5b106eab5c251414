/*
 * Runs the popup for changing the player's name. Typed text is cleaned and validated at each
 * change, which sets the message and enables or disables the button. Submit validates again and
 * then sends the name, asks for confirmation or, if the player can't pay, hands over to the
 * handling of missing currency. Changes in the player cache refresh the placeholder, caption and
 * button, since a change may stop being free while the popup is open. Success leads back, while
 * failure shows a notice over the popup.
 */
#include "screens/profile/ChangeNameViewController.h"

#include "core/audio/AudioManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/InputUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/PurchasableData.h"
#include "engine/base/Text.h"
#include "libs/localization/CapitalText.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

const Engine::RegisterComponents<ChangeNameView> registered;

static constexpr uint32_t FirstNameChoiceSound = AudioEvents::FirstName;

// Gives the final form of a name, which is what gets validated and sent. The field itself shows
// the result of CleanUnfinishedName, so the two can differ while the player is typing.
static std::string CleanName(const std::string& typed) {
    return InputUtils::CleanName(typed, ChangeNameViewController::MaxNameInputLength);
}

void ChangeNameView::Describe(Engine::Fields& fields) {
    fields("inputField", inputField)("submitButton", submitButton)("closeButton", closeButton);
    fields("backdrop", backdrop)("messageText", messageText);
}

// Errors and information share one text, so the latest call replaces the message before it.
void ChangeNameView::SetErrorMessage(const std::string& text) {
    messageText->SetText(text);
    messageText->SetColor({0.94f, 0.34f, 0.25f, 1});
}

void ChangeNameView::SetInfoMessage(const std::string& text) {
    messageText->SetText(text);
    messageText->SetColor({1, 1, 1, 1});
}

ChangeNameViewController::ChangeNameViewController(const ScreenServices& services) : ScreenServices(services) {
    SoundsAtClick = true;
    FadeOutSeconds = UsualFadeOut;
}

void ChangeNameViewController::Present() {
    subscriptions += view->inputField->OnValueChanged.Subscribe([this](const std::string& text) { HandleInput(text); });
    subscriptions += view->inputField->OnSubmit.Subscribe([this](const std::string&) {
        // If the name can't be used yet, the player goes on typing.
        view->submitButton->Interactable() ? view->submitButton->Click() : view->inputField->Focus();
    });
    subscriptions += view->submitButton->OnClick.Subscribe([this] { Submit(); });
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += caches.player->AddCacheObserverCallback([this](const MetagamePlayerCache& player) {
        view->inputField->SetPlaceholder(player.Name());
        Refresh();
    });
    view->SetInfoMessage(
        Dravo::LocalizationManager::GetLocalizedString("minMaxCharacters", MinNameInputLength, MaxNameInputLength));
    view->inputField->Focus();
    // After "No" and after an error, the player goes on typing.
    subscriptions += ViewControllerDismissed.Subscribe([this](ViewController&) {
        if (!IsClosing()) view->inputField->Focus();
    });

    // The old value must be read before the flag is set, because Submit depends on it. At the
    // first opening it is false, so a sound plays and a free change is sent without confirmation.
    // At later openings it is true, and the player is asked first.
    hasShownChangeName = EnvPlayerPrefs::HasShownChangeName;
    if (!hasShownChangeName) AudioManager::SendAudioEvent(FirstNameChoiceSound);
    EnvPlayerPrefs::HasShownChangeName = true;
}

// The price depends on the player's tier. An empty result means that the configuration has no such
// product, so a name can't be bought at all; Validate then rejects it.
std::optional<PurchaseInfo> ChangeNameViewController::PriceToChange() const {
    const Product* product = configs.Purchasables().GetProductById(NameChangeProductId);
    if (!product) return std::nullopt;
    return PurchaseInfo(product->price, caches.player->Tier());
}

void ChangeNameViewController::HandleInput(const std::string& typed) {
    const std::string shown = InputUtils::CleanUnfinishedName(typed, MaxNameInputLength);
    // Writing the text back with notice would raise OnValueChanged and lead into this method
    // again.
    if (shown != typed) view->inputField->SetTextWithoutNotice(shown);
    view->submitButton->SetInteractable(Validate(CleanName(shown)));
}

// Besides judging the name, this sets the message, so calling it changes what the player sees. The
// checks run in order: length, same name, then free or paid.
bool ChangeNameViewController::Validate(const std::string& name) {
    using Dravo::LocalizationManager;
    const std::string requirements =
        LocalizationManager::GetLocalizedString("minMaxCharacters", MinNameInputLength, MaxNameInputLength);
    // Counts UTF-16 units, not bytes: a precomposed "é" is 1, although it takes two bytes in
    // UTF-8, and an emoji outside the basic plane is 2.
    const int length = int(Engine::Utf16Length(name));
    if (length < MinNameInputLength || length > MaxNameInputLength) {
        view->SetErrorMessage(requirements);
        return false;
    }
    if (name == caches.player->Name()) {
        view->SetInfoMessage(LocalizationManager::GetLocalizedString("nameChangeToDifferentOne"));
        return false;
    }
    if (CanChangeForFree()) {
        view->SetInfoMessage(requirements);
    } else {
        // This message appears even when the result is true: the free changes are used up, but the
        // name can still be bought if there is a price.
        view->SetErrorMessage(LocalizationManager::GetLocalizedString("nameChangeLimitReached"));
        return PriceToChange().has_value();
    }
    return true;
}

void ChangeNameViewController::Refresh() {
    if (IsClosing()) return;  // the player already has the new name
    const auto price = CanChangeForFree() ? std::nullopt : PriceToChange();
    view->submitButton->SetCaption(price ? PriceTag(*price)
                                         : Dravo::LocalizationManager::GetLocalizedString("confirm"));
    const std::string name = CleanName(view->inputField->GetText());
    // An empty field disables the button without calling Validate, so the player isn't shown an
    // error before typing anything.
    view->submitButton->SetInteractable(!name.empty() && Validate(name));
}

// Validates again because the player cache may have changed since the last input. A free change
// goes straight to Send at the first opening of the popup and needs a confirmation later. A paid
// one needs a confirmation if the player can afford it; otherwise this popup closes.
void ChangeNameViewController::Submit() {
    const std::string name = CleanName(view->inputField->GetText());
    if (IsClosing() || IsPresentingViewController() || !Validate(name)) return;
    if (CanChangeForFree() && !hasShownChangeName) return Send(name);
    const auto price = CanChangeForFree() ? std::nullopt : PriceToChange();
    if (price && !caches.player->CanPurchase(*price)) {
        HandleNotEnoughCurrencyBelow(*this, *this, *price);
        return Close();
    }
    AskToConfirm(name);
}

// The name is captured by copy, since the answer comes after this method has returned. "No" has no
// action of its own: dismissing the popup brings the focus back through the subscription made in
// Present.
void ChangeNameViewController::AskToConfirm(const std::string& name) {
    auto popup = factory.CreateGenericPopupViewController();
    popup->SetupTwoButtons({CapitalText("nameChange"), Dravo::LocalizationManager::GetLocalizedString(
                                                           "nameChangeConfirmation", caches.player->Name(), name)},
                           {GenericPopupButtonColor::White, CapitalText("no"), {}},
                           {GenericPopupButtonColor::Green, CapitalText("yes"), [this, name] { Send(name); }}, [] {});
    PresentViewController(std::move(popup));
}

// Decides between free and paid again, as this may have changed while the confirmation was open.
// If the change is neither free nor has a price, no request is sent.
void ChangeNameViewController::Send(const std::string& name) {
    // The hold belongs to the success callback and lasts as long as a copy of that callback
    // exists.
    const OnSuccess<> success = WhileAlive([this, hold = ScreenHold(*this)] { Back(); });
    const OnFailure failure = WhileAlive([this](const MetagameError& error) { ShowError(error.code); });
    if (CanChangeForFree()) {
        requestors->player->ChangeName(name, success, failure);
    } else if (const auto price = PriceToChange()) {
        requestors->purchase->PurchaseNameChange(name, price->Cost(), success, failure);
    }
}

void ChangeNameViewController::ShowError(const std::string& code) {
    // A rejected name has its own text. Other codes share the general one, so a new code needs a
    // case here to be explained.
    const char* key = code == MetagameClientErrors::NameNotAllowed ? "nameNotAllowed" : "unexpectedErrorMessage";
    PresentWhenFree(
        factory.CreateNoticePopup({CapitalText("nameChange"), Dravo::LocalizationManager::GetLocalizedString(key)},
                                  GenericPopupButtonColor::White));
}

}  // namespace Stratolance
