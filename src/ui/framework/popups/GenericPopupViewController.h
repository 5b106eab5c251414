#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/popups/GenericPopup.h"
#include "ui/framework/widgets/ControllerBasedImage.h"

namespace Stratolance {

class GenericPopupView : public RegularView {
public:
    /// Raised when the popup should close.
    Engine::Event<> OnActionTaken;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    bool IsCloseable() const { return bool(closeAction); }

    void SetupWithNoButton(const GenericPopupStyle& style, std::function<void()> onClose);
    void SetupWithSingleButton(const GenericPopupStyle& style, const GenericPopupButtonData& singleButtonData,
                               std::function<void()> onClose, bool showGameplayControllerButtons);
    void SetupWithTwoButtons(const GenericPopupStyle& style, const GenericPopupButtonData& leftButtonData,
                             const GenericPopupButtonData& rightButtonData, std::function<void()> onClose,
                             bool showGameplayControllerButtons);
    void SetCloseAction(std::function<void()> action);
    void UpdateMessage(const std::string& text) { messageText->SetText(text); }
    /// Does the same as a click on the close button.
    void TakeCloseAction() { HandleClick(closeAction); }

    void Describe(Engine::Fields& fields) override;
    void OnInstantiate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void SetUp(Engine::Button& button, const GenericPopupButtonData& data, ControllerBasedImage& glyph, bool showGlyph);
    void HandleClick(std::function<void()> action);

    Engine::Ref<Engine::Button> backdrop, closeButton;
    Engine::Ref<Engine::Entity> titleContainer, oneButtonContainer, twoButtonContainer;
    Engine::Ref<Engine::Text> titleText, messageText;
    Engine::Ref<Engine::Button> oneButtonComponent, leftButtonComponent, rightButtonComponent;
    Engine::Ref<ControllerBasedImage> oneButtonControllerBasedImage, leftControllerBasedImage,
        rightControllerBasedImage;

    std::function<void()> closeAction;
    bool actionTaken = false;
    /// Unscaled time at which the popup appeared, in seconds.
    double enabledAt = 0;
    Engine::Subscriptions gameplayUIActions;
};

/// Popup that explains what shards are for. Its texts are in its layout file.
class ShardInfoPopupView final : public GenericPopupView {};

class GenericPopupViewController final
    : public ViewControllerImplementation<GenericPopupView, IGenericPopupViewController> {
public:
    GenericPopupViewController();
    explicit GenericPopupViewController(GenericPopupView& made);

    void SetupNoButton(const GenericPopupStyle& style, std::function<void()> closeAction) override;
    void SetupSingleButton(const GenericPopupStyle& style, const GenericPopupButtonData& button,
                           std::function<void()> closeAction, bool showGameplayControllerButtons = false) override;
    void SetupTwoButtons(const GenericPopupStyle& style, const GenericPopupButtonData& left,
                         const GenericPopupButtonData& right, std::function<void()> closeAction,
                         bool showGameplayControllerButtons = false) override;
    void UpdateText(const std::string& text) override;
    /// Sets the close action of a popup whose texts are in its layout file.
    void SetCloseAction(std::function<void()> closeAction);
    /// Makes the back key call the close action, too. Call it for popups that announce what happens next, such as the
    /// return to the hangar: it has to happen however the player closes them.
    void LetBackAct() { backActs = true; }

    void Present() override;
    void Back() override;

private:
    bool backActs = false;
};

}  // namespace Stratolance
