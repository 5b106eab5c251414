/*
 * Plays a list of instructions as a chain of dialogs. ShowInstruction turns on the highlights,
 * runs the start action and attaches a new dialog, whose closing calls HandleDialogClosed. That
 * advances the shared index and either shows the next instruction or raises
 * OnFinishedInstructions.
 */
#include "screens/onboarding/InstructionsController.h"

#include "screens/ViewControllerFactory.h"
#include "screens/onboarding/DialogViewController.h"

namespace Stratolance {

void InstructionsController::SetupInstructions(DialogCharacterType speaker, std::vector<DialogInstruction> said) {
    characterType = speaker;
    instructions = std::move(said);
    instructionIndex = 0;
}

void InstructionsController::ShowInstruction() {
    using Fade = DialogViewController::FadeBehaviour;
    // With an empty list, or if the screen is gone, the chain stops here without raising
    // OnFinishedInstructions.
    if (!presenterVc || instructionIndex >= instructions.size()) return;
    const DialogInstruction& instruction = instructions[instructionIndex];
    for (auto& highlight : instruction.highlights) {
        if (highlight) highlight->SetActive(true);
    }
    if (instruction.onStartInstruction) instruction.onStartInstruction();
    auto dialog = vcFactory.CreateDialogViewController(characterType, instruction.dialogStrings);
    DialogViewController& box = *dialog;
    // The dialog keeps this controller alive, because nobody else may do so.
    box.WhenClosed([self = shared_from_this()] { self->HandleDialogClosed(); });
    presenterVc->AttachViewController(std::move(dialog));
    // Keeps the overlay dark between dialogs. With three instructions, the first fades it in, the
    // others show it at once, and the third fades it out.
    box.SetOverlayFadeBehaviour(instructionIndex == 0 ? Fade::FadeAnimation : Fade::InstantFade,
                                instructionIndex + 1 == instructions.size() ? Fade::FadeAnimation : Fade::NoFade);
    box.StartDialog(instruction.dialogTransform.Get());
}

void InstructionsController::HandleDialogClosed() {
    // The index still belongs to the closed dialog, so it must not advance before its highlights
    // are handled.
    const DialogInstruction& instruction = instructions[instructionIndex];
    if (!instruction.keepHighlightsAfterInstruction) {
        for (auto& highlight : instruction.highlights) {
            if (highlight) highlight->SetActive(false);
        }
    }
    if (++instructionIndex < instructions.size()) {
        ShowInstruction();
    } else {
        OnFinishedInstructions();
    }
}

}  // namespace Stratolance
