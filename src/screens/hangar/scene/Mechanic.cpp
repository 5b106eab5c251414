/*
 * Builds a worker from simple meshes and lets him walk from place to place in the hall, stopping
 * at them to check the aircraft against a list. OnCreate hangs the pieces on one another at the
 * joints, so that turning a thigh or an upper arm carries the lower part along. OnFrame counts the
 * time at a place, picks the next one, calls Walk for the movement and then blends the poses of
 * Standing and Walking. The blend weight, walks, also scales the speed, so he starts to move as
 * his pose changes.
 */
#include "screens/hangar/scene/Mechanic.h"

#include "engine/world/World.h"
#include "screens/hangar/scene/Figure.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<Mechanic> registered;
}

namespace Workwear {

using Engine::Color, Engine::MeshBuilder, Figure::AddBody;

constexpr uint32_t Vest = 0xE2662A, Stripe = 0xE6EAEC, Face = 0xB98362, Boots = 0x24211F, Cap = 0x1F2C40,
                   Muffs = 0xE8B23A;

// Heights are measured from the ground, as the torso sits at the figure's origin. The vest is
// wider than the clothes and the stripes are wider than the vest, so each layer shows over the one
// below.
static MeshBuilder Torso(uint32_t clothes) {
    MeshBuilder body;
    AddBody(body, clothes, {{0.84f, 0.16f, 0.12f}, {0.9f, 0.19f, 0.135f}, {1.02f, 0.175f, 0.125f}});
    AddBody(body, Vest,
            {{0.98f, 0.19f, 0.14f}, {1.2f, 0.205f, 0.145f}, {1.37f, 0.225f, 0.135f}, {1.46f, 0.17f, 0.11f}});
    for (float y : {1.04f, 1.16f}) AddBody(body, Stripe, {{y, 0.203f, 0.15f}, {y + 0.05f, 0.206f, 0.152f}});
    AddBody(body, clothes, {{1.44f, 0.15f, 0.1f}, {1.51f, 0.075f, 0.07f}});
    return body;
}

static MeshBuilder Head() {
    MeshBuilder head;
    AddBody(head, Face,
            {{-0.1f, 0.05f, 0.052f},
             {0.02f, 0.062f, 0.075f, 0.015f},
             {0.09f, 0.08f, 0.097f, 0.008f},
             {0.17f, 0.082f, 0.1f},
             {0.24f, 0.05f, 0.06f}});
    head.Box({0, 0.09f, 0.108f}, {0.024f, 0.045f, 0.03f});
    AddBody(head, Cap, {{0.15f, 0.089f, 0.107f}, {0.21f, 0.09f, 0.105f}, {0.255f, 0.05f, 0.06f}});
    head.Box({0, 0.158f, 0.14f}, {0.14f, 0.016f, 0.1f});
    head.SetColor(Color::Rgb(Muffs));
    for (float side : {-1.f, 1.f}) head.Box({side * 0.1f, 0.1f, 0}, {0.045f, 0.1f, 0.075f});
    head.Box({0, 0.262f, 0}, {0.2f, 0.02f, 0.03f});
    return head;
}

// The limbs have their joint at the origin and hang down to negative heights, so a rotation bends
// them there. They reach a little past the joint to close the gap: the thigh ends at -0.44, while
// the knee is at -0.43.
static MeshBuilder Thigh(uint32_t clothes) {
    MeshBuilder leg;
    AddBody(leg, clothes, {{-0.44f, 0.07f, 0.078f}, {-0.2f, 0.085f, 0.092f}, {0.04f, 0.095f, 0.11f}});
    return leg;
}
static MeshBuilder Shin(uint32_t clothes) {
    MeshBuilder leg;
    AddBody(leg, clothes, {{-0.38f, 0.066f, 0.075f}, {-0.15f, 0.07f, 0.08f}, {0.03f, 0.07f, 0.078f}});
    AddBody(leg, Stripe, {{-0.22f, 0.073f, 0.082f}, {-0.18f, 0.074f, 0.083f}});
    // With the hip at 0.91 and the knee 0.43 below it, the soles at -0.47 end 0.01 above the
    // ground.
    AddBody(leg, Boots,
            {{-0.47f, 0.058f, 0.15f, 0.05f}, {-0.41f, 0.058f, 0.14f, 0.04f}, {-0.34f, 0.06f, 0.075f, 0.005f}});
    return leg;
}
static MeshBuilder UpperArm(uint32_t clothes) {
    MeshBuilder arm;
    AddBody(arm, clothes, {{-0.3f, 0.05f, 0.052f}, {-0.1f, 0.058f, 0.062f}, {0.03f, 0.05f, 0.055f}});
    return arm;
}
static MeshBuilder Forearm(uint32_t clothes, bool withList) {
    MeshBuilder arm;
    AddBody(arm, Boots, {{-0.36f, 0.024f, 0.032f}, {-0.3f, 0.036f, 0.038f}, {-0.24f, 0.03f, 0.032f}});
    AddBody(arm, clothes, {{-0.25f, 0.041f, 0.041f}, {0.02f, 0.05f, 0.052f}});
    if (!withList) return arm;
    // The checklist, which lies on the raised forearm
    arm.SetColor(Color::Rgb(0x1A2028));
    arm.Box({0.06f, -0.36f, 0.05f}, {0.24f, 0.31f, 0.018f});
    arm.SetColor(Color::Rgb(0x9FD2F2));
    // The lit face stands out 5 mm from the board, whose front is at 0.059, so the two surfaces
    // don't flicker.
    arm.Box({0.06f, -0.36f, 0.061f}, {0.2f, 0.26f, 0.006f});
    return arm;
}

}  // namespace Workwear

void Mechanic::Describe(Engine::Fields& fields) {
    fields("places", places)("stay", stay)("clothes", clothes);
}

void Mechanic::OnCreate() {
    auto cloth = Engine::Material::Create("Lit");
    cloth->Set("_Smoothness", 0.2f);
    Figure::ShowPiece("Torso", Owner(), {}, Workwear::Torso(clothes), cloth);
    joints[Neck] = &Figure::ShowPiece("Head", Owner(), {0, 1.56f, 0}, Workwear::Head(), cloth);
    // Left is the side of negative x, and its forearm carries the checklist.
    for (const bool left : {true, false}) {
        const float side = left ? -1 : 1;
        Engine::Entity& thigh =
            Figure::ShowPiece("Thigh", Owner(), {side * 0.1f, 0.91f, 0}, Workwear::Thigh(clothes), cloth);
        Engine::Entity& arm =
            Figure::ShowPiece("Arm", Owner(), {side * 0.25f, 1.4f, 0}, Workwear::UpperArm(clothes), cloth);
        joints[left ? LeftHip : RightHip] = &thigh;
        joints[left ? LeftKnee : RightKnee] =
            &Figure::ShowPiece("Shin", thigh, {0, -0.43f, 0}, Workwear::Shin(clothes), cloth);
        joints[left ? LeftShoulder : RightShoulder] = &arm;
        joints[left ? LeftElbow : RightElbow] =
            &Figure::ShowPiece("Forearm", arm, {0, -0.29f, 0}, Workwear::Forearm(clothes, left), cloth);
    }
    if (!places.empty()) Owner().SetLocalPosition(places.front());
}

void Mechanic::OnFrame() {
    if (places.empty()) return;
    const float seconds = GetWorld().Time().Delta();
    // The exact comparison relies on MoveTowards ending on the place itself.
    const bool arrived = Owner().LocalPosition() == places[next];
    if (arrived) stood += seconds;
    // The index wraps around after the last place. With a single place it stays the same.
    if (arrived && stood > stay) next = (next + 1) % places.size();
    // Reset only once the walking pose has full weight. Standing depends on stood, so an earlier
    // reset would make the visible pose jump.
    if (walks == 1) stood = 0;
    Walk(seconds);
    constexpr float Change = 3;  // of the pose, per second
    // A change of pose takes a third of a second. Since walks starts from 0, the first step after
    // a stop has no length.
    walks = Engine::MoveTowards(walks, arrived ? 0 : 1, Change * seconds);
    const Pose standing = Standing(), walking = Walking();
    for (size_t i = 0; i < joints.size(); ++i) {
        joints[i]->SetLocalRotation(Engine::Quaternion::Euler(Engine::Lerp(standing[i], walking[i], walks), 0, 0));
    }
}

/// Turns and moves towards the next place. On arrival, turns to the aircraft in the middle of the hall.
void Mechanic::Walk(float seconds) {
    constexpr float Speed = 1.3f, Turning = 4;
    const Engine::Vector3 place = Owner().LocalPosition(), way = places[next] - place;
    const bool arrived = way == Engine::Vector3();
    // The middle of the hall is the origin, so from (6, 0, -4) he looks along (-6, 0, 4).
    const auto wanted = Engine::Quaternion::LookRotation(arrived ? Engine::Vector3{-place.x, 0, -place.z} : way);
    // Covers a share of the remaining turn, about 0.07 in a frame of 1/60 s. The limit of 1
    // prevents turning too far in a long frame.
    Owner().SetLocalRotation(Lerp(Owner().LocalRotation(), wanted, std::min(1.0f, Turning * seconds)));
    if (arrived) return;
    const float step = Speed * seconds * walks;
    // Walking takes its phase from this distance and not from time, so the legs keep pace with the
    // ground.
    walked += step;
    Owner().SetLocalPosition(MoveTowards(place, places[next], step));
}

/// Returns the pose of comparing the aircraft with the checklist.
Mechanic::Pose Mechanic::Standing() const {
    // The gaze repeats about every 7 seconds. For half of that looksUp is 0 and he reads the list,
    // and for a third it is 1. Doubling and clamping the sine makes him hold the look instead of
    // nodding.
    const float breath = std::sin(stood * 1.7f), looksUp = Engine::Clamp01(2 * std::sin(stood * 0.9f));
    return {0,
            0,
            0,
            0,
            -14 + breath,
            -78,
            -22 + 3 * breath,
            -70 + 9 * std::sin(stood * 5) * (1 - looksUp),
            Engine::Lerp(22, -14, looksUp)};
}

Mechanic::Pose Mechanic::Walking() const {
    constexpr float Stride = 1.45f;  // metres for a step of each leg
    // A full cycle of both legs covers 1.45 m, so at 1.3 m/s there are about 0.9 cycles a second.
    const float phase = walked / Stride * 2 * Engine::Pi, swing = std::sin(phase);
    // The knee bends from 6 up to 50 degrees while its thigh swings forward, which lifts the foot,
    // and stays at 6 on the way back. The other leg is half a cycle ahead.
    const auto knee = [&](float ahead) { return 6 + 44 * std::max(0.0f, std::cos(phase + ahead)); };
    // The values are in the order of joints, since OnFrame pairs both poses by index. The arms
    // swing against the legs.
    return {-26 * swing, knee(0), 26 * swing, knee(Engine::Pi), 20 * swing, -28, -20 * swing, -28, 0};
}

}  // namespace Stratolance
