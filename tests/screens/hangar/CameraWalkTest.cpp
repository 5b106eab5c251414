/*
 * Sends the player on random walks through the hangar's screens and fails if the camera jumps
 * within a single frame. The constructor provides three owned aircraft, the scene and a gamepad,
 * and lets the camera settle. TakeStep then does one action at a time, chosen from those that the
 * open screens allow, while the test records how far the camera moves in each frame. The records
 * are checked when the whole walk is over. The test's parameter seeds the random numbers.
 */
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "screens/ScreenTest.h"
#include "screens/customization/CustomizationViewController.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/hangar/ScreenshotViewController.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/lootbox/LootboxInventoryViewController.h"
#include "screens/workshop/AircraftStoreViewController.h"
#include "screens/workshop/UpgradeStoreViewController.h"
#include "screens/workshop/WorkshopViewController.h"

using namespace Stratolance;

namespace {

/// Moves at random between hangar, workshop and boxes, often before the camera has arrived.
class CameraWalkTest : public ScreenTest, public testing::WithParamInterface<int> {
protected:
    CameraWalkTest() {
        for (const char* id : {"dart", "titan", "lance"}) {
            MetagameAircraft aircraft;
            aircraft.id = aircraft.aircraftId = id;
            aircraft.upgrades = AircraftData::DefaultAircraftUpgrades();
            caches.aircrafts->AddOwnedAircraft(aircraft);
        }
        caches.aircrafts->SetSelectedAircraft("titan");
        world.GetScenes().Load("HangarScene");
        // Turn sends its stick moves with this id, so the gamepad is announced first.
        Engine::Input::Of(world).Queue().Push(Engine::GamepadAdded{{.id = Gamepad, .name = "Gamepad"}});
        Run(3);
        Show(factory.CreateHangarViewController());
        Run(60);
    }

    void Show(std::unique_ptr<ViewController> screen) { wireframe.PresentViewController(std::move(screen)); }

    /// Does a random step and returns its description.
    std::string TakeStep() {
        auto* workshop = world.FindFirst<WorkshopView>();
        // The upper bound is excluded. Without a workshop, 4 opens it. With one, 4 to 6 act within
        // the open tab and 7 to 11 change the tab, as do 4 to 6 if none of the three views below
        // is found.
        const int choice = random.Range(0, workshop ? 12 : 5);
        if (choice == 0) return Show(factory.CreateHangarViewController()), "hangar";
        if (choice == 1) return Show(factory.CreateLootboxInventoryViewController()), "boxes";
        if (choice == 2) return Show(factory.CreateScreenshotViewController()), "photo";
        if (choice == 3) return Turn(), "turn";
        if (!workshop) return Show(factory.CreateWorkshopViewController()), "workshop";
        if (auto* upgrades = world.FindFirst<UpgradeStoreView>(); upgrades && choice < 7) {
            const int part = random.Range(0, int(upgrades->parts.size()));
            upgrades->parts[size_t(part)]->selectButton->Click();
            return "part " + std::to_string(part);
        }
        if (auto* looks = world.FindFirst<CustomizationView>(); looks && choice < 7) {
            const bool decals = random.Range(0, 2) == 0;
            (decals ? looks->decalsTab : looks->paintJobsTab)
                ->OnClick(decals ? *looks->decalsTab : *looks->paintJobsTab);
            return decals ? "decals" : "paint";
        }
        if (auto* store = world.FindFirst<AircraftStoreView>(); store && choice < 7) {
            const auto cards = store->scrollView->Content()->Owner().GetAllInChildren<AircraftItem>();
            AircraftItem& card = *cards[size_t(random.Range(0, int(cards.size())))];
            card.ItemSelected(card.ItemId());
            return "aircraft " + card.ItemId();
        }
        constexpr const char* Tabs[] = {WorkshopView::TabAircrafts, WorkshopView::TabUpgrades,
                                        WorkshopView::TabCustomization};
        const char* tab = Tabs[random.Range(0, 3)];
        workshop->ChangeTab(tab);
        return tab;
    }
    void Turn() {
        Engine::InputQueue& queue = Engine::Input::Of(world).Queue();
        queue.Push(Engine::GamepadStickMove{
            Gamepad, Engine::GamepadStick::RightStick, {random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f)}});
    }

    /// Turns the mouse wheel. Each notch moves the camera visibly.
    void Zoom() {
        Engine::Input::Of(world).Queue().Push(Engine::MouseScroll{{0, random.Range(-3.0f, 3.0f)}});
        Run(2);
    }

    static constexpr int Gamepad = 1;
    Engine::Random random{uint64_t(GetParam())};
};

TEST_P(CameraWalkTest, TheCameraNeverJumps) {
    const auto& camera = *HangarController::Find()->CameraFocusManager->Get<Engine::Camera>();
    struct Sight {
        Engine::Vector3 eye, forward;
        float fieldOfView;

        /// Returns the distance in metres. Rotation and zoom count by how far they move an object ten metres away.
        float DistanceTo(const Sight& other) const {
            // At ten metres, one degree of rotation or zoom counts as about 10 * 0.01745 = 0.17
            // metres.
            constexpr float Away = 10;
            return Length(eye - other.eye) + Away * Length(forward - other.forward) +
                   Away * Engine::DegreesToRadians * std::abs(fieldOfView - other.fieldOfView);
        }
    };
    const auto look = [&] {
        // The inverse of the view matrix holds the camera's place and axes in the world.
        const Engine::Matrix4 eye = Inverse(camera.View());
        return Sight{eye.Position(), Normalized(eye.Axis(2)), camera.fieldOfView};
    };
    std::string way;
    std::vector<float> moves;
    Sight before = look();
    for (int step = 0; step < 60; ++step) {
        if (random.Range(0, 5) == 0) {
            Zoom();
            // The wheel may move the camera at once, so that movement is kept out of moves.
            before = look();
        }
        // moves.size() is the index of the step's first frame, which lets the frame number in a
        // failure be matched to a step.
        way += std::to_string(moves.size()) + " " + TakeStep() + ", ";
        // With even odds, a step lasts 1 to 19 or 1 to 89 frames, so the next one can begin while
        // the camera is still on its way.
        for (int frames = random.Range(1, random.Range(0, 2) == 0 ? 20 : 90); frames > 0; --frames) {
            Run(1);
            const Sight now = look();
            moves.push_back(now.DistanceTo(before));
            before = now;
        }
    }
    // A jump is a frame in which the camera moves much farther than in the frames before and after it.
    for (size_t i = 1; i + 1 < moves.size(); ++i) {
        constexpr float Unseen = 0.3f;
        // Between movements of 0.1 and 0.2 metres, the limit is 0.3 + 2 * 0.2 = 0.7. Taking the
        // larger neighbour lets the camera start from rest and stop again. The first and the last
        // frame lack a neighbour and aren't checked.
        ASSERT_LT(moves[i], Unseen + 2 * std::max(moves[i - 1], moves[i + 1])) << "in frame " << i << " of: " << way;
    }
}

// Each value is the seed of one walk, so a further value adds another way through the screens.
INSTANTIATE_TEST_SUITE_P(Ways, CameraWalkTest, testing::Values(1, 2, 3, 4, 131));

}  // namespace
