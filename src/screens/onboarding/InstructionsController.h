#pragma once

#include "engine/base/Event.h"
#include "screens/onboarding/DialogCharacters.h"
#include "ui/framework/ViewController.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

class DialogViewController;
class ViewControllerFactory;

/// One box with something to say, perhaps beside a button that it is about.
struct DialogInstruction {
    /// Keys.
    std::vector<std::string> dialogStrings;
    /// Where the box stands; null for its usual place.
    Engine::Ref<Engine::Entity> dialogTransform;
    std::vector<Engine::Ref<ButtonHighlight>> highlights;
    std::function<void()> onStartInstruction;
    /// The next step switches them off.
    bool keepHighlightsAfterInstruction = false;
};

/// Says one instruction after another. They are attached to their screen, which stays free to present something.
class InstructionsController : public std::enable_shared_from_this<InstructionsController> {
public:
    Engine::Event<> OnFinishedInstructions;

    InstructionsController(ViewController& presenterVc, ViewControllerFactory& vcFactory)
        : presenterVc(&presenterVc), vcFactory(vcFactory) {}

    void SetupInstructions(DialogCharacterType characterType, std::vector<DialogInstruction> instructions);
    /// It lives until the last one is said, whoever holds it.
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
