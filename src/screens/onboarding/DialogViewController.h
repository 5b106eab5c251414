#pragma once

#include "core/input/DialogueKeys.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Tween.h"
#include "engine/world/Routine.h"
#include "screens/onboarding/DialogCharacters.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

/// Box in which a character speaks to the player, line by line.
class DialogView final : public RegularView {
public:
    Engine::Event<> OnNextClicked, OnEndTweenFinished;

    DialogView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// Slides the box in. It appears at the anchor or, if that is null, where the layout places it.
    void StartDialog(int totalDialogs, const Engine::Entity* anchor);
    /// Moves the portrait and the box up, so that they don't cover the lower edge of the screen.
    void Raise(float height);
    /// Makes the box wide and flat and lowers it, so that the player's aircraft stays visible above it.
    void KeepLow();
    void SetCharacterFrame(DialogCharacterType type);
    void ShowOnboardingMessage(const std::string& key);
    void SetDialogProgression(int index);
    /// Slides the box out. Does nothing during an animation.
    void EndDialog();
    Engine::CanvasGroup& OverlayCanvasGroup() const { return *overlayCanvasGroup; }
    void OverlayFadeIn() { Engine::Fade(*overlayCanvasGroup, 1, TweenDuration); }
    void OverlayFadeOut() { Engine::Fade(*overlayCanvasGroup, 0, TweenDuration); }

    void Describe(Engine::Fields& fields) override;
    /// Hides the dark overlay until a dialog fades it in.
    void OnCreate() override { overlayCanvasGroup->SetAlpha(0); }
    void OnEnable() override;
    void OnDisable() override;

    /// Goes on to the next line. Does nothing while the box slides in or out, because the player may be pressing the
    /// same button to control the jet.
    void HandleNext();

private:
    /// Distance in canvas units and duration in seconds of the box's and the portrait's animations.
    static constexpr float TweenOffset = 60, TweenDuration = 0.5f;

    void ShowInteractionHint();
    void MoveTo(const Engine::Entity& anchor);

    const DialogCharactersScriptable dialogCharactersScriptable;
    Engine::Ref<Engine::Text> npcNameLabel, dialogLabel;
    Engine::Ref<Engine::Image> characterPortrait;
    Engine::Ref<Engine::CanvasGroup> dialogCanvasGroup, overlayCanvasGroup;
    Engine::Ref<Engine::RectTransform> dialogBoxContainer;
    Engine::Ref<DialogProgressButton> dialogProgressionButtonPrefab;
    Engine::Ref<Engine::Entity> dialogProgressionContainer, touchInteractionText, gamepadInteractionText;
    Engine::Ref<Engine::Button> backdrop;
    std::vector<Engine::Ref<DialogProgressButton>> dialogProgressButtons;
    /// True while the box slides in or out.
    bool tweening = false;
    Engine::Subscriptions whileShown;
};

/// Lets characters speak to the player. Present it on a screen or attach it to one, then call StartDialog. It closes
/// itself after the last line.
class DialogViewController final : public ViewControllerImplementation<DialogView> {
public:
    /// How the dark overlay behind the box appears or disappears.
    enum class FadeBehaviour : int32_t { NoFade = 0, FadeAnimation = 1, InstantFade = 2 };

    Engine::Event<> OnDialogClosed;
    /// Raised with the index of each line after the first, when it is shown.
    Engine::Event<int> OnNextMessage;

    /// The messages are localization keys, one for each line.
    DialogViewController(DialogCharacterType characterType, std::vector<std::string> messages);

    /// Sets who says each line. The last character also says all further lines.
    void SetCharacterArrayOrder(std::vector<DialogCharacterType> value) { characterArrayOrder = std::move(value); }
    void SetOverlayFadeBehaviour(FadeBehaviour fadeIn, FadeBehaviour fadeOut);
    void StartDialog(const Engine::Entity* anchor);
    /// Runs the action when the dialog closes. For callers that can't keep a subscription.
    void WhenClosed(std::function<void()> action) { closing += OnDialogClosed.Subscribe(std::move(action)); }

private:
    void Present() override;
    void Dismiss() override;
    void ShowLine(int index);
    bool IsLastLine() const { return currentIndex + 1 >= int(onboardingMessages.size()); }
    void HandleNext();
    void HandleClosed();
    Engine::Routine ReleaseKeysWhileCovered();

    std::vector<DialogCharacterType> characterArrayOrder;
    std::vector<std::string> onboardingMessages;
    int currentIndex = 0;
    FadeBehaviour overlayFadeIn = FadeBehaviour::NoFade, overlayFadeOut = FadeBehaviour::NoFade;
    std::unique_ptr<DialogueKeys> keys;
    /// True while the loading screen covers the dialog, for example with a message that the connection is lost.
    bool loading = false;
    Engine::Subscriptions closing;
};

}  // namespace Stratolance
