/*
 * Lets a random player use keyboard, mouse and gamepad for up to 40 seconds of a match, with
 * interruptions and crashes, and checks the picture after each frame. ChangeHands picks the next
 * action, and MoveMouse continues a movement of the mouse. Both note in the flags what the player
 * does at the moment, and ExpectOnlyHandsToSteer judges the jet by these flags, so a new kind of
 * input has to update them too. The test's parameter is the seed, which makes a failure
 * repeatable.
 */
#include <set>

#include "engine/base/Random.h"
#include "engine/render/Camera.h"
#include "game/GameInHand.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/player/Cameras.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using Engine::Key;
using Engine::Vector2;

namespace {

/// A player who alternates between keyboard, mouse and gamepad, opens questions, switches to other windows, and
/// crashes. Whatever happens, the picture must never jump, and the jet must not steer by itself.
class RestlessHandsTest : public GameInHand, public testing::WithParamInterface<int> {
protected:
    RestlessHandsTest() : GameInHand(60) {}

    /// The state of the jet and the camera in one frame.
    struct Picture {
        int lives;
        const Engine::Camera* camera;
        Engine::Vector3 jetPlace, cameraPlace;
        Engine::Quaternion jetRotation, cameraRotation;
        float fieldOfView;
    };
    // Needs a running match. A dead jet counts as -1 lives, so both the crash and the return
    // change the number, and ExpectNoJump skips these frames.
    Picture Look() {
        const Engine::Entity& jet = Fight()->PlayerJet().Owner();
        const Engine::Camera& camera = *ComponentsContainer<MainCameraComponent>::First()->Camera();
        return {Health().IsAlive() ? Health().lives : -1,
                camera.Enabled() ? &camera : nullptr,
                jet.Position(),
                camera.Owner().Position(),
                jet.Rotation(),
                camera.Owner().Rotation(),
                camera.fieldOfView};
    }

    // Actions of the player.

    void Hold(Key key, bool down) {
        Send(Engine::KeyChange{key, down});
        if (down) {
            keys.insert(key);
        } else {
            keys.erase(key);
        }
    }
    void Fire(bool value) {
        // The base class has to be named, because the Hold for keys above hides its function.
        GameInHand::Hold(Engine::GamepadButton::LeftTrigger, value);
        isFiring = value;
    }
    // Hold removes each released key from the set, which ends the loop.
    void LetGo() {
        while (!keys.empty()) Hold(*keys.begin(), false);
        Tilt({});
        Fire(false);
        isTilted = false;
        mouseWay = {};
    }
    // An open question or another window comes first, so an interruption lasts until the next
    // call. Range leaves out its upper end, as the index into Flying needs. Of ten equally likely
    // numbers, 0 to 2 press or release a key, 3 and 4 move the mouse, and 9 lets go of everything.
    void ChangeHands() {
        constexpr Key Flying[] = {Key::W, Key::A, Key::S, Key::D, Key::LeftShift, Key::LeftControl};
        if (isAsked) return Answer();
        if (isAway) return LookAway(false);
        switch (random.Range(0, 10)) {
            case 0:
            case 1:
            case 2: {
                const Key key = Flying[random.Range(0, int(std::size(Flying)))];
                return Hold(key, !keys.contains(key));
            }
            case 3:
            case 4:
                mouseWay = {float(random.Range(-30, 30)), float(random.Range(-30, 30))};
                return;
            case 5:
                isTilted = !isTilted;
                // The second component is 0.5, so a tilted stick can't happen to rest at zero
                // while isTilted is set.
                return Tilt(isTilted ? Vector2{random.Value() - 0.5f, 0.5f} : Vector2());
            case 6:
                return Hold(Key::LeftAlt, !keys.contains(Key::LeftAlt));
            case 7:
                return Fire(!isFiring);
            case 8:
                return Interrupt();
            default:
                return LetGo();
        }
    }
    /// Interrupts the player with another window or a question.
    void Interrupt() { random.Value() < 0.5f ? Answer() : LookAway(true); }
    void LookAway(bool value) {
        isAway = value;
        world->OnFocus(!isAway);
        if (!isAway) return;
        Send(Engine::FocusLost());
        // No releases are sent for these inputs: the loss of the focus alone has to make the game
        // let go of them.
        keys.clear();
        isTilted = isFiring = false;
    }
    /// Presses Escape, which opens the question whether to leave, or closes it.
    void Answer() {
        isAsked = !isAsked;
        Send(Engine::KeyChange{Key::Escape, true});
        Send(Engine::KeyChange{Key::Escape, false});
    }
    void MoveMouse() {
        if (mouseWay == Vector2()) return;
        Send(Engine::MouseMove{mouse += mouseWay});
        // A chance of 5% in each frame lets a movement last for 20 frames on average.
        if (random.Value() < 0.05f) mouseWay = {};
    }

    // Conditions that every frame must meet.

    void ExpectNoJump(const Picture& before, const Picture& now) {
        // After a crash, with a new jet or another camera, jumps are allowed.
        if (before.lives != now.lives || before.camera != now.camera) return;
        // These limits apply to one frame. Fewer frames per second would need wider ones.
        constexpr float Metres = 6, JetDegrees = 10, CameraDegrees = 8, Zoom = 1.5f;
        EXPECT_LT(Distance(before.jetPlace, now.jetPlace), Metres);
        EXPECT_LT(Engine::Angle(before.jetRotation, now.jetRotation), JetDegrees);
        if (!now.camera) return;
        EXPECT_LT(Distance(before.cameraPlace, now.cameraPlace), Metres);
        EXPECT_LT(Engine::Angle(before.cameraRotation, now.cameraRotation), CameraDegrees);
        EXPECT_LT(std::abs(before.fieldOfView - now.fieldOfView), Zoom);
    }
    // After the mouse has moved, the jet may go on steering until another input takes over. If W
    // is then pressed and released, the count starts, and from the 15th frame without hands the
    // steering must be exactly zero.
    void ExpectOnlyHandsToSteer() {
        const bool flies = Flies() && Health().IsAlive() && !isAway;
        const bool pushes = isTilted || isFiring || keys.contains(Key::W) || keys.contains(Key::A) ||
                            keys.contains(Key::S) || keys.contains(Key::D);
        // The mouse steers until another device does, or until the player needs it for something else.
        if (!flies || pushes || keys.contains(Key::LeftAlt)) {
            mouseSteers = false;
        } else if (mouseWay != Vector2()) {
            mouseSteers = true;
        }
        const bool isHeld = flies && (pushes || mouseSteers);
        framesWithoutHands = isHeld ? 0 : framesWithoutHands + 1;
        constexpr int StickReturns = 15;
        if (framesWithoutHands < StickReturns || !Health().IsAlive()) return;
        EXPECT_EQ(Fight()->PlayerJet().Get<InputComponent>()->buffer.steerDirection, Vector2());
    }

    Engine::Random random{uint64_t(GetParam())};
    std::set<Key> keys;
    Vector2 mouse, mouseWay;
    bool isTilted = false, isFiring = false, isAway = false, isAsked = false, mouseSteers = false;
    int framesWithoutHands = 0;
};

TEST_P(RestlessHandsTest, NothingJumpsAndNoJetSteersByItself) {
    ASSERT_NO_FATAL_FAILURE(StartMatch());
    Picture before = Look();
    for (int frame = 0; frame < 40 * framesPerSecond && Fight(); ++frame) {
        if (frame % 15 == 0) ChangeHands();
        MoveMouse();
        // Crashes the jet after 8, 20 and 32 seconds.
        if (frame % (12 * framesPerSecond) == 8 * framesPerSecond) {
            const DamageSource enemy{.jetIndex = 1, .damageType = DamageType::MachineGun};
            Health().Damage(&enemy, 1e6f, true);
        }
        Run(1);
        // The match may have ended in this frame, and Look needs one.
        if (!Fight()) break;
        const Picture now = Look();
        ExpectNoJump(before, now);
        ExpectOnlyHandsToSteer();
        // Stops at the first bad frame, as the frames after it could fail for the same reason.
        ASSERT_FALSE(HasFailure()) << "in frame " << frame;
        before = now;
    }
}
INSTANTIATE_TEST_SUITE_P(Battles, RestlessHandsTest, testing::Range(0, 3));

}  // namespace
