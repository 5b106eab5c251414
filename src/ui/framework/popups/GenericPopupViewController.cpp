/*
 * Implements the standard popup with no, one or two buttons. The controller passes its setup calls
 * on to the view, where a non-empty closeAction decides whether the popup is closeable. Clicks go
 * through HandleClick, which runs the button's action and, on a closeable popup, raises
 * OnActionTaken; the controller subscribes to that in Present and closes. While enabled, the view
 * also turns gamepad actions into clicks on its visible buttons.
 */
#include "ui/framework/popups/GenericPopupViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "ui/framework/Overlays.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<GenericPopupView, ShardInfoPopupView> registered;
/// Space beside a button's caption for the symbol of a gamepad button.
constexpr float GlyphRoom = 84;
}  // namespace

const char* ControlStyleOf(GenericPopupButtonColor color) {
    switch (color) {
        case GenericPopupButtonColor::Original:
            break;
        case GenericPopupButtonColor::White:
            return "button-white";
        case GenericPopupButtonColor::Green:
            return "button-green";
        case GenericPopupButtonColor::Yellow:
            return "button-yellow";
        case GenericPopupButtonColor::Red:
            return "button-red";
    }
    // Original ends up here, as would a value outside the enum.
    return "button";
}

// The view

void GenericPopupView::Describe(Engine::Fields& fields) {
    fields("backdrop", backdrop)("titleContainer", titleContainer)("titleText", titleText);
    fields("messageText", messageText)("closeButton", closeButton)("oneButtonContainer", oneButtonContainer);
    fields("oneButtonComponent", oneButtonComponent)("oneButtonControllerBasedImage", oneButtonControllerBasedImage);
    fields("twoButtonContainer", twoButtonContainer)("leftButtonComponent", leftButtonComponent);
    fields("rightButtonComponent", rightButtonComponent)("leftControllerBasedImage", leftControllerBasedImage);
    fields("rightControllerBasedImage", rightControllerBasedImage);
}

void GenericPopupView::OnInstantiate() {
    RegularView::OnInstantiate();
    // The handler reads closeAction at the click, so SetCloseAction can replace it later without
    // touching the handlers.
    for (const auto& closing : {backdrop, closeButton}) closing->OnClick.Add([this] { HandleClick(closeAction); });
    // Until a setup function or SetCloseAction supplies an action, the popup can't be closed and
    // its close button is hidden.
    SetCloseAction({});
}

// Also the first step of the other two setups. It hides both button containers, so they must show
// their own container after this call, not before.
void GenericPopupView::SetupWithNoButton(const GenericPopupStyle& style, std::function<void()> onClose) {
    SetCloseAction(std::move(onClose));
    titleContainer->SetActive(!style.title.empty());
    titleText->SetText(style.title);
    messageText->SetText(style.text);
    oneButtonContainer->SetActive(false);
    twoButtonContainer->SetActive(false);
}

void GenericPopupView::SetupWithSingleButton(const GenericPopupStyle& style,
                                             const GenericPopupButtonData& singleButtonData,
                                             std::function<void()> onClose, bool showGameplayControllerButtons) {
    SetupWithNoButton(style, std::move(onClose));
    oneButtonContainer->SetActive(true);
    SetUp(*oneButtonComponent, singleButtonData, *oneButtonControllerBasedImage, showGameplayControllerButtons);
}

void GenericPopupView::SetupWithTwoButtons(const GenericPopupStyle& style, const GenericPopupButtonData& leftButtonData,
                                           const GenericPopupButtonData& rightButtonData, std::function<void()> onClose,
                                           bool showGameplayControllerButtons) {
    SetupWithNoButton(style, std::move(onClose));
    twoButtonContainer->SetActive(true);
    SetUp(*leftButtonComponent, leftButtonData, *leftControllerBasedImage, showGameplayControllerButtons);
    SetUp(*rightButtonComponent, rightButtonData, *rightControllerBasedImage, showGameplayControllerButtons);
}

void GenericPopupView::SetUp(Engine::Button& button, const GenericPopupButtonData& data, ControllerBasedImage& glyph,
                             bool showGlyph) {
    button.SetStyle(ControlStyleOf(data.buttonColor));
    button.SetCaption(data.text);
    // The action is copied, since data belongs to the caller. The handler is added to those
    // already there, so a second setup of the same button would make one click run both actions.
    button.OnClick.Add([this, action = data.action] { HandleClick(action); });
    glyph.Owner().SetActive(showGlyph);
    // The room is the same on both sides, which keeps the caption centred. Without a symbol the
    // label keeps the rectangle from its layout.
    if (showGlyph && button.Label()) button.Label()->GetRect().Fill(GlyphRoom, 8, GlyphRoom, 8);
}

void GenericPopupView::SetCloseAction(std::function<void()> action) {
    // Has to come first, because IsCloseable looks at closeAction.
    closeAction = std::move(action);
    backdrop->SetInteractable(IsCloseable());
    closeButton->SetInteractable(IsCloseable());
    closeButton->Owner().SetActive(IsCloseable());
}

// Takes the action by value, so that it stays intact if it calls SetCloseAction while it runs.
void GenericPopupView::HandleClick(std::function<void()> action) {
    // A closeable popup accepts one click in all, whichever button it hits. Otherwise the flag
    // stays untouched, so a button such as a retry works again and again.
    if (IsCloseable()) {
        if (std::exchange(actionTaken, true)) return;
        FeedbackManager::PlayGeneralButton();
    }
    if (action) action();
    // Asked anew, because the action may have changed closeAction: if it has just set one, the
    // popup closes now.
    if (IsCloseable()) OnActionTaken();
}

void GenericPopupView::OnEnable() {
    RegularView::OnEnable();
    // Unscaled time runs on even if the game's time is slowed or stopped, so the wait below still
    // ends.
    enabledAt = GetWorld().Time().UnscaledNow();
    PlayerInputActions& playerActions = ControllerInputManager::Instance()->PlayerInputActions();
    auto& actions = playerActions.GameplayUI;
    // Only the gamepad's buttons, not the arrow keys: those move the focus, and they also steer the jet.
    const auto ofGamepad = [map = playerActions.Asset.FindMap("Gameplay-UI")](
                               const char* name) -> Engine::InputAction& { return *map->Find(name); };
    auto presses = [this](Engine::InputAction& action, const Engine::Ref<Engine::Button>& button) {
        gameplayUIActions += action.OnPerformed.Subscribe([this, button](const Engine::InputAction&) {
            // Ignore presses just after the popup appeared, because they were meant to steer.
            constexpr double SecondsToNotice = 0.5;
            // A popup that appeared at 10.0 s ignores a press at 10.4 s and accepts one at 10.5 s.
            const bool isNew = GetWorld().Time().UnscaledNow() - enabledAt < SecondsToNotice;
            const bool isMeant = !isNew && !IsCovered();
            // All four actions are subscribed whatever the setup was. This check lets only visible
            // buttons react: with a single button, PressLeft does nothing.
            if (isMeant && button && button->Owner().ActiveInHierarchy()) button->Click();
        });
    };
    presses(actions.TakeUIAction, oneButtonComponent);
    presses(ofGamepad("PressLeft"), leftButtonComponent);
    presses(ofGamepad("PressRight"), rightButtonComponent);
    // Acts as a click on the close button, so it runs closeAction. On a popup that can't be closed
    // the button is inactive and the press is ignored.
    presses(ofGamepad("Back"), closeButton);
}

void GenericPopupView::OnDisable() {
    RegularView::OnDisable();
    // Without this, each new OnEnable would add a second set of subscriptions, and one press would
    // click twice.
    gameplayUIActions.End();
}

// GenericPopupViewController

GenericPopupViewController::GenericPopupViewController()
    : GenericPopupViewController(Engine::MakeView<GenericPopupView>()) {}

GenericPopupViewController::GenericPopupViewController(GenericPopupView& made) : ViewControllerImplementation(made) {
    // Present and HandleClick send the sounds themselves.
    UseAutomaticSounds = false;
    FadeOutSeconds = UsualFadeOut;
}

void GenericPopupViewController::SetupNoButton(const GenericPopupStyle& style, std::function<void()> closeAction) {
    view->SetupWithNoButton(style, std::move(closeAction));
}

void GenericPopupViewController::SetupSingleButton(const GenericPopupStyle& style, const GenericPopupButtonData& button,
                                                   std::function<void()> closeAction,
                                                   bool showGameplayControllerButtons) {
    view->SetupWithSingleButton(style, button, std::move(closeAction), showGameplayControllerButtons);
}

void GenericPopupViewController::SetupTwoButtons(const GenericPopupStyle& style, const GenericPopupButtonData& left,
                                                 const GenericPopupButtonData& right, std::function<void()> closeAction,
                                                 bool showGameplayControllerButtons) {
    view->SetupWithTwoButtons(style, left, right, std::move(closeAction), showGameplayControllerButtons);
}

void GenericPopupViewController::UpdateText(const std::string& text) {
    // A text that arrives when the view is gone is dropped.
    if (view) view->UpdateMessage(text);
}

void GenericPopupViewController::SetCloseAction(std::function<void()> closeAction) {
    view->SetCloseAction(std::move(closeAction));
}

void GenericPopupViewController::Present() {
    AudioManager::SendAudioEvent(AudioEvents::ScreenOpen);
    // Uses Close, not Back: Back does nothing on the loading screen, and after LetBackAct it would
    // lead into the close action again.
    subscriptions += view->OnActionTaken.Subscribe([this] { Close(); });
}

/// On the loading screen there is nothing to go back to, so the player has to choose what the popup offers, such as a
/// retry.
void GenericPopupViewController::Back() {
    if (!view->IsCloseable() || dynamic_cast<ILoadingViewController*>(ParentViewController())) return;
    // TakeCloseAction closes the popup as well, by way of OnActionTaken; Close alone skips the
    // action.
    backActs ? view->TakeCloseAction() : Close();
}

}  // namespace Stratolance
