#pragma once

#include "engine/base/Event.h"
#include "screens/onboarding/DialogCharacters.h"
#include "ui/framework/ViewController.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

class DialogViewController;
class ViewControllerFactory;

/// A dialog box that explains something, and the highlights to show with it.
struct DialogInstruction {
    /// Localization keys of the lines.
    std::vector<std::string> dialogStrings;
    /// Entity at whose position the box appears. Null for the usual position.
    Engine::Ref<Engine::Entity> dialogTransform;
    std::vector<Engine::Ref<ButtonHighlight>> highlights;
    std::function<void()> onStartInstruction;
    /// Leaves the highlights on at the end. The next onboarding step switches them off.
    bool keepHighlightsAfterInstruction = false;
};

/// Shows instructions one after another. Their dialogs are attached to the screen, so that the screen can still present
/// something else.
class InstructionsController : public std::enable_shared_from_this<InstructionsController> {
public:
    Engine::Event<> OnFinishedInstructions;

    InstructionsController(ViewController& presenterVc, ViewControllerFactory& vcFactory)
        : presenterVc(&presenterVc), vcFactory(vcFactory) {}

    void SetupInstructions(DialogCharacterType characterType, std::vector<DialogInstruction> instructions);
    /// The controller keeps itself alive until the last instruction is closed.
    void StartInstructions() { ShowInstruction(); }

private:
    void ShowInstruction();
    void HandleDialogClosed();

    Engine::Ref<ViewController> presenterVc;
    ViewControllerFactory& vcFactory;
    DialogCharacterType characterType = DialogCharacterType::AdmiralX;
    std::vector<DialogInstruction> instructions;
    size_t instructionIndex = 0;
};

}  // namespace Stratolance
