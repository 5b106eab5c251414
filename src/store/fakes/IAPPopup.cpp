/*
 * Turns a dialog into a task that completes with the player's choice. Confirm chooses the texts,
 * starts the question and keeps the focus away until the task completes. Both buttons and the back
 * key lead to Answer, which completes the task that Ask returned and then destroys the dialog.
 */
#include "store/fakes/IAPPopup.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/MakeView.h"
#include "engine/world/World.h"
#include "libs/localization/LocalizationManager.h"

namespace Harrowen::Store::Fakes {
namespace {
// Nothing reads this object. It exists for its constructor, which registers the component during
// static initialization.
const Engine::RegisterComponents<IAPPopup> registered;
}

Engine::Task<bool> IAPPopup::Confirm(const std::string& productName, const std::string& productPrice,
                                     const Question& ask) {
    using Dravo::LocalizationManager;
    // Only the message key is looked up, so a game that defines it must define iapConfirmTitle
    // too.
    const bool hasTexts = LocalizationManager::ContainsKey("iapConfirmMessage");  // other games have their own
    const Engine::Task<bool> answer =
        hasTexts ? ask(LocalizationManager::GetLocalizedString("iapConfirmTitle"),
                       LocalizationManager::GetLocalizedString("iapConfirmMessage", productName, productPrice))
                 : ask("Confirm your purchase", "Do you want to buy " + productName + " for " + productPrice + "?");
    // The phone's own payment page would also take the focus, and keep it while the player looks at other windows.
    Engine::Event<bool>& focus = Engine::World::Current().OnFocus;
    focus(false);
    // If the focus returns before the player has answered, this takes it away again. The nested
    // call passes false, which the handler ignores, so the recursion stops there.
    const auto focusReturns = std::make_shared<Engine::Subscription>(focus.Subscribe([&focus](bool isBack) {
        if (isBack) focus(false);
    }));
    answer.Then([&focus, focusReturns] {
        // Must come before focus(true). Otherwise the handler above would answer it with
        // focus(false), and the game would stay without focus.
        focusReturns->Reset();
        focus(true);
    });
    return answer;
}

Engine::Task<bool> IAPPopup::Ask(std::string title, std::string message) {
    auto& popup = Engine::MakeView<IAPPopup>();
    Engine::World::Current().GetScenes().Keep(popup.Owner());
    constexpr int OverEverything = 32000;
    if (auto* canvas = popup.Owner().GetInChildren<Engine::Canvas>(true)) canvas->SetSortingOrder(OverEverything);
    popup.titleText->SetText(title);
    popup.messageText->SetText(message);
    popup.Owner().SetActive(true);
    return popup.answer.GetTask();
}

void IAPPopup::Answer(bool yes) {
    // The task source is a member of this component, so it is completed before the owner is
    // destroyed.
    answer.Complete(yes);
    Owner().Destroy();
}

void IAPPopup::Describe(Engine::Fields& fields) {
    fields("titleText", titleText)("messageText", messageText)("noButton", noButton)("yesButton", yesButton);
}

void IAPPopup::OnEnable() {
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    if (const Engine::Entity* selected = input.Selected()) before = selected->Get<Engine::Control>();
    // Ignores clicks at first, so that nobody pays by a double click.
    input.LetSettle(Owner());
    clicks += noButton->OnClick.Subscribe([this] { Answer(false); });
    clicks += yesButton->OnClick.Subscribe([this] { Answer(true); });
}

void IAPPopup::OnDisable() {
    // OnEnable subscribes each time it runs. Without this, enabling the dialog again would make
    // one click call Answer twice.
    clicks.Clear();
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    // Gives the selection back only if the dialog still has it, so that a selection made elsewhere
    // in the meantime is kept.
    if (input.Selected() == &Owner() && before && before->CanInteract()) input.Select(&before->Owner());
}

void IAPPopup::OnFrame() {
    // Keeps the focus here, so that the back key closes this dialog and not the screen behind it.
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    if (input.Selected() != &Owner()) input.Select(&Owner());
}

bool IAPPopup::OnKey(const Engine::KeyEvent& key) {
    if (key.key != Engine::KeyEvent::Key::Back) return false;
    Answer(false);
    return true;
}

}  // namespace Harrowen::Store::Fakes
