/*
 * Checks how an offer's card appears, depending on whether it is active when its animation starts.
 * An active card begins invisible at scale 0 and ends at full size and opacity.
 */
#include "screens/offers/OfferMotions.h"

#include "screens/ScreenTest.h"
#include "screens/offers/OfferCellView.h"

using namespace Stratolance;

namespace {

class OfferMotionsTest : public ScreenTest {
protected:
    OfferMotionsTest() {
        Engine::Entity& entity = Engine::MakeView<BundleOffer_Card>().Owner();
        card = entity.Get<OfferCellView>();
        shape = &entity.GetInChildren<PopupMotionOffer>(true)->Owner();
        group = shape->Find("card")->Get<Engine::CanvasGroup>();
    }
    OfferCellView* card = nullptr;
    Engine::Entity* shape = nullptr;
    Engine::CanvasGroup* group = nullptr;
};

// The card must already be invisible shortly after the call, so that it doesn't flash at full size
// before it grows.
TEST_F(OfferMotionsTest, ACardGrowsFromAPoint) {
    card->Owner().SetActive(true);
    card->StartAnimationWithDelay(0.2f);
    Run(5);
    EXPECT_EQ(group->Alpha(), 0);
    EXPECT_EQ(group->Owner().LocalScale().x, 0);
    Run(50);
    EXPECT_EQ(group->Alpha(), 1);
    EXPECT_EQ(group->Owner().LocalScale(), Engine::Vector3(1, 1, 1));
}

// Here the animation is requested before the card is active. The card must then be complete after
// one frame instead of staying at scale 0.
TEST_F(OfferMotionsTest, ACardThatWasHiddenAppearsCompletely) {
    card->StartAnimationWithDelay(0.2f);
    card->Owner().SetActive(true);
    Run(1);
    EXPECT_EQ(group->Alpha(), 1);
    EXPECT_EQ(group->Owner().LocalScale(), Engine::Vector3(1, 1, 1));
}

}  // namespace
