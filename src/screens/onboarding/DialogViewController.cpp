/*
 * Plays a conversation in a box that slides in, shows one line at a time and slides out. The view
 * owns the animations and the progress marks, and the controller owns the line index and decides
 * what comes next. A press on the backdrop or a dialogue key goes through DialogView::HandleNext,
 * which raises OnNextClicked for the controller. After the last line the controller calls
 * EndDialog, and the end of the fade comes back as OnEndTweenFinished and closes the dialog.
 * Present makes these subscriptions, so it must run before StartDialog.
 */
#include "screens/onboarding/DialogViewController.h"

#include "core/audio/AudioManager.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "match/hud/controls/ControlNames.h"
#include "ui/framework/Framework.h"

namespace Stratolance {

const Engine::RegisterComponents<DialogView> registered;

// DialogView

void DialogView::Describe(Engine::Fields& fields) {
    fields("npcNameLabel", npcNameLabel)("dialogLabel", dialogLabel)("characterPortrait", characterPortrait);
    fields("dialog", dialogCanvasGroup)("dialogBoxContainer", dialogBoxContainer);
    fields("dialogProgressionButtonPrefab", dialogProgressionButtonPrefab);
    fields("dialogProgressionContainer", dialogProgressionContainer)("backdrop", backdrop);
    fields("overlay", overlayCanvasGroup)("touchInteractionText", touchInteractionText);
    fields("gamepadInteractionText", gamepadInteractionText);
}

void DialogView::OnEnable() {
    RegularView::OnEnable();
    whileShown += backdrop->OnClick.Subscribe([this] { HandleNext(); });
    auto manager = ControllerInputManager::Instance();
    whileShown += manager->OnControllerConnected.Subscribe([this] { ShowInteractionHint(); });
    whileShown += manager->OnControllerDisconnected.Subscribe([this] { ShowInteractionHint(); });
    // The two events report changes, so the current state has to be read once here.
    ShowInteractionHint();
}

void DialogView::OnDisable() {
    RegularView::OnDisable();
    whileShown.Clear();
}

void DialogView::ShowInteractionHint() {
    const bool gamepad = ControllerInputManager::Instance()->HasControllerConnected();
    touchInteractionText->SetActive(!gamepad);
    gamepadInteractionText->SetActive(gamepad);
}

void DialogView::StartDialog(int totalDialogs, const Engine::Entity* anchor) {
    // Must come before the slide, which takes the parts' current positions as its goal.
    if (anchor) MoveTo(*anchor);
    // Marks from an earlier start go first, so that the row has one mark for each line of this
    // dialog.
    for (auto& mark : dialogProgressButtons) mark->Owner().DestroyNow();
    dialogProgressButtons.clear();
    for (int i = 0; i < totalDialogs; ++i) {
        dialogProgressButtons.push_back(&AddRow(*dialogProgressionButtonPrefab, *dialogProgressionContainer));
    }

    tweening = true;
    auto slideIn = [](Engine::Entity& part, float from) {
        // The goal is read before the part is shifted. A portrait at x = 100 jumps to 40 and
        // slides back to 100, while a box at 300 starts from 360.
        const float place = part.LocalPosition().x;
        part.SetLocalPosition(part.LocalPosition() + Engine::Vector3{from, 0, 0});
        Engine::MoveLocalX(part, place, TweenDuration).SetEase(Engine::Ease::OutCubic);
    };
    slideIn(characterPortrait->Owner(), -TweenOffset);
    slideIn(dialogBoxContainer->Owner(), TweenOffset);
    dialogCanvasGroup->SetAlpha(0);
    // The slides last as long as this fade, so its end also stands for theirs.
    Engine::Fade(*dialogCanvasGroup, 1, TweenDuration).OnComplete([this] { tweening = false; });
    AudioManager::SendAudioEvent(AudioEvents::ScreenOpen);
}

void DialogView::MoveTo(const Engine::Entity& anchor) {
    Engine::Entity& box = dialogBoxContainer->Owner();
    const Engine::Vector3 place = box.LocalPosition();
    box.SetPosition(anchor.Position());
    // The portrait moves with the box. Where there isn't enough room for it, the box covers a part of it.
    Engine::Entity& portrait = characterPortrait->Owner();
    // The portrait gets the same shift as the box: if the box went from x = 200 to x = 50, the
    // portrait goes 150 to the left.
    Engine::Vector3 moved = portrait.LocalPosition() + box.LocalPosition() - place;
    const Engine::Rect window = Engine::RectTransform::Of(dialogCanvasGroup->Owner()).LocalRect(),
                       picture = Engine::RectTransform::Of(portrait).LocalRect();
    // The limits apply to the portrait's origin. With a window from -960 to 960 and a picture from
    // -200 to 200 around its origin, x stays between -760 and 760.
    moved.x = Engine::Clamp(moved.x, window.x - picture.x, window.Right() - picture.Right());
    portrait.SetLocalPosition(moved);
}

// Shifts the canvas group's entity and not the box or the portrait, whose local positions the
// slides animate. Calls add up: two with a height of 50 raise it by 100.
void DialogView::Raise(float height) {
    Engine::Entity& dialog = dialogCanvasGroup->Owner();
    dialog.SetLocalPosition(dialog.LocalPosition() + Engine::Vector3{0, height, 0});
}

void DialogView::KeepLow() {
    constexpr float MoreWidth = 340, LessHeight = 70, Lowered = 50;
    Engine::RectTransform& box = *dialogBoxContainer;
    // Widen the box away from the portrait, which can be on either side.
    const float side =
        box.AnchoredPosition().x < Engine::RectTransform::Of(characterPortrait->Owner()).AnchoredPosition().x ? -1 : 1;
    // The size grows by 340 and the position shifts by half of that, 170. With a centred pivot,
    // the edge facing the portrait therefore stays where it is.
    box.SetAnchoredPosition(box.AnchoredPosition() + Engine::Vector2{side * MoreWidth / 2, 0});
    box.SetSize(box.Size() + Engine::Vector2{MoreWidth, -LessHeight});
    Raise(-Lowered);
}

void DialogView::SetCharacterFrame(DialogCharacterType type) {
    const DialogCharacter character = dialogCharactersScriptable.GetDialogCharacterByType(type);
    npcNameLabel->SetText(CapitalText(character.characterLocalizationString));
    characterPortrait->SetPicture(character.characterPortrait);
}

void DialogView::ShowOnboardingMessage(const std::string& key) {
    Match::ControlsText::Show(*dialogLabel, key, Match::ControlsOnWhite);
}

void DialogView::SetDialogProgression(int index) {
    // Lights the marks up to and including the index, so index 1 of 3 lights two.
    for (int i = 0; i < int(dialogProgressButtons.size()); ++i) {
        dialogProgressButtons[size_t(i)]->SetProgressIconEnable(i <= index);
    }
}

void DialogView::HandleNext() {
    // Returning here also keeps the button sound from playing for an ignored press.
    if (tweening) return;
    OnNextClicked();
    constexpr uint32_t GeneralButton = AudioEvents::SfxGeneralButton;
    AudioManager::SendAudioEvent(GeneralButton);
}

void DialogView::EndDialog() {
    // Sets the flag and tests its old value in one step. The flag stays true after the fade, so no
    // press gets through between the fade's end and the closing.
    if (std::exchange(tweening, true)) return;
    auto slideOut = [](Engine::Entity& part, float way) {
        Engine::MoveLocalX(part, part.LocalPosition().x + way, TweenDuration).SetEase(Engine::Ease::OutCubic);
    };
    slideOut(characterPortrait->Owner(), -TweenOffset);
    slideOut(dialogBoxContainer->Owner(), TweenOffset);
    Engine::Fade(*dialogCanvasGroup, 0, TweenDuration).OnComplete([this] { OnEndTweenFinished(); });
}

// DialogViewController

DialogViewController::DialogViewController(DialogCharacterType characterType, std::vector<std::string> messages)
    : characterArrayOrder{characterType}, onboardingMessages(std::move(messages)) {
    // The view sends its own sounds when the dialog starts and when a press is accepted.
    UseAutomaticSounds = false;
}

void DialogViewController::SetOverlayFadeBehaviour(FadeBehaviour fadeIn, FadeBehaviour fadeOut) {
    overlayFadeIn = fadeIn;
    overlayFadeOut = fadeOut;
}

void DialogViewController::Present() {
    subscriptions += view->OnNextClicked.Subscribe([this] { HandleNext(); });
    subscriptions += view->OnEndTweenFinished.Subscribe([this] { HandleClosed(); });
    // Keys take the view's path instead of calling the controller, so they are ignored during
    // animations and sound like a click.
    keys = std::make_unique<DialogueKeys>([this] {
        // Time is stopped while a popup covers the dialog.
        if (view->GetWorld().Time().Scale() > 0) view->HandleNext();
    });
    subscriptions += Framework::Current().OnLoadingBegun.Subscribe([this] { loading = true; });
    subscriptions += Framework::Current().OnLoadingEnded.Subscribe([this] { loading = false; });
    view->StartRoutine(ReleaseKeysWhileCovered());
}

// Updates the keys once per frame until Dismiss resets them. The loop tests the pointer again
// after each wait, because the dialog may have been dismissed meanwhile.
Engine::Routine DialogViewController::ReleaseKeysWhileCovered() {
    for (; keys; co_await Engine::NextFrame()) keys->SetCovered(loading || view->IsCovered());
}

void DialogViewController::Dismiss() {
    keys.reset();  // also if the dialog is closed before its last line
}

void DialogViewController::StartDialog(const Engine::Entity* anchor) {
    // The view creates the overlay with alpha 0, so NoFade leaves it hidden.
    if (overlayFadeIn == FadeBehaviour::InstantFade) view->OverlayCanvasGroup().SetAlpha(1);
    if (overlayFadeIn == FadeBehaviour::FadeAnimation) view->OverlayFadeIn();
    currentIndex = 0;
    view->StartDialog(int(onboardingMessages.size()), anchor);
    ShowLine(0);
}

void DialogViewController::ShowLine(int index) {
    // Without any messages the label is left alone, and the first accepted press closes the
    // dialog.
    if (size_t(index) < onboardingMessages.size()) view->ShowOnboardingMessage(onboardingMessages[size_t(index)]);
    view->SetDialogProgression(index);
    view->SetCharacterFrame(characterArrayOrder[std::min(size_t(index), characterArrayOrder.size() - 1)]);
}

void DialogViewController::HandleNext() {
    if (!IsLastLine()) {
        ShowLine(++currentIndex);
        OnNextMessage(currentIndex);
        return;
    }
    if (overlayFadeOut == FadeBehaviour::InstantFade) view->OverlayCanvasGroup().SetAlpha(0);
    if (overlayFadeOut == FadeBehaviour::FadeAnimation) view->OverlayFadeOut();
    view->EndDialog();
}

void DialogViewController::HandleClosed() {
    // The keys go before the event, because a listener may start another dialog with its own keys,
    // as InstructionsController does. Close comes last, so that the next dialog is attached before
    // this one goes.
    Dismiss();
    OnDialogClosed();
    Close();
}

}  // namespace Stratolance
