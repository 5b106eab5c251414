/*
 * Two talks that build on each other: the first ends by leaving a highlight on the paint jobs tab,
 * and opening that tab starts the second once the first is completed.
 */
#include "screens/onboarding/steps/CustomizationSteps.h"

namespace Stratolance {

const RegisterSteps<IntroduceDecalsStep, IntroducePaintJobsStep> registered;

void IntroduceDecalsStep::Show() {
    Instruct(DialogCharacterType::AdmiralX,
             {"tutorialIntroduceCustomizationsStepDialog1", "tutorialIntroduceCustomizationsStepDialog2",
              "tutorialIntroduceCustomizationsStepDialog3"},
             HighlightOf(*screen->View()->paintJobsTab));
}

void IntroducePaintJobsStep::Listen() {
    listening += screen->OnPaintJobTabPresented.Subscribe([this] {
        if (HasCompleted("IntroduceDecalsStep")) ShowSoon();
    });
}

void IntroducePaintJobsStep::Show() {
    // HighlightOf finds the highlight that IntroduceDecalsStep left on, so this switches off that
    // one.
    HighlightOf(*screen->View()->paintJobsTab).SetActive(false);
    Say({DialogCharacterType::AdmiralX, DialogCharacterType::AdmiralX},
        {"tutorialIntroduceCustomizationsStepDialog4", "tutorialIntroduceCustomizationsStepDialog5"});
}

}  // namespace Stratolance
