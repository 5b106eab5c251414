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

/// Somebody speaks to the player, line by line.
class DialogView final : public RegularView {
public:
    Engine::Event<> OnNextClicked, OnEndTweenFinished;

    DialogView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// The box stands at the anchor; without one, where the layout puts it.
    void StartDialog(int totalDialogs, const Engine::Entity* anchor);
    /// Portrait and box stand higher, so that what lies at the lower edge can be seen.
    void Raise(float height);
    /// The box is wide and flat instead, below the aircraft that the player flies.
    void KeepLow();
    void SetCharacterFrame(DialogCharacterType type);
    void ShowOnboardingMessage(const std::string& key);
    void SetDialogProgression(int index);
    /// Not while it comes or goes.
    void EndDialog();
    Engine::CanvasGroup& OverlayCanvasGroup() const { return *overlayCanvasGroup; }
    void OverlayFadeIn() { Engine::Fade(*overlayCanvasGroup, 1, TweenDuration); }
    void OverlayFadeOut() { Engine::Fade(*overlayCanvasGroup, 0, TweenDuration); }

    void Describe(Engine::Fields& fields) override;
    /// Dark only for who asks for it.
    void OnCreate() override { overlayCanvasGroup->SetAlpha(0); }
    void OnEnable() override;
    void OnDisable() override;

    /// To the next line, unless it is still on its way in: who plays may be pressing the same button.
    void HandleNext();

private:
    /// How far the portrait and the box slide, and for how long.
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
    bool tweening = false;
    Engine::Subscriptions whileShown;
};

/// Presented on a screen or attached to it, then started. It goes by itself when everything is said.
class DialogViewController final : public ViewControllerImplementation<DialogView> {
public:
    /// What happens to the darkness behind the box.
    enum class FadeBehaviour : int32_t { NoFade = 0, FadeAnimation = 1, InstantFade = 2 };

    Engine::Event<> OnDialogClosed;
    /// With the index of the line.
    Engine::Event<int> OnNextMessage;

    /// The messages are keys.
    DialogViewController(DialogCharacterType characterType, std::vector<std::string> messages);

    /// Who says each line; the last one says all that follow.
    void SetCharacterArrayOrder(std::vector<DialogCharacterType> value) { characterArrayOrder = std::move(value); }
    void SetOverlayFadeBehaviour(FadeBehaviour fadeIn, FadeBehaviour fadeOut);
    void StartDialog(const Engine::Entity* anchor);
    /// For who keeps nothing of it.
    void WhenClosed(std::function<void()> action) { closing += OnDialogClosed.Subscribe(std::move(action)); }

private:
    void Present() override;
    void Dismiss() override;
    void ShowLine(int index);
    void HandleNext();
    void HandleClosed();
    Engine::Routine LendKeysToWindows();

    std::vector<DialogCharacterType> characterArrayOrder;
    std::vector<std::string> onboardingMessages;
    int currentIndex = 0;
    FadeBehaviour overlayFadeIn = FadeBehaviour::NoFade, overlayFadeOut = FadeBehaviour::NoFade;
    std::unique_ptr<DialogueKeys> keys;
    Engine::Subscriptions closing;
};

}  // namespace Stratolance
