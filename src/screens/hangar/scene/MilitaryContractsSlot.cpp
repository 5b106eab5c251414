/*
 * Builds an officer at a desk from simple shapes, and loads him into the scene once he is wanted.
 * Show stores the player's two flags first, then passes them to the officer or starts to load him.
 * The end of LoadModel takes the same path through SetCharacterState, so it uses the flags as they
 * are by then. Setup turns them into lamps, an animation and a sound, in that order.
 */
#include "screens/hangar/scene/MilitaryContractsSlot.h"

#include "core/audio/AudioManager.h"
#include "engine/ui/Animator.h"
#include "engine/world/World.h"
#include "screens/hangar/scene/Figure.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<MilitaryContractsCharacter, MilitaryContractsSlot> registered;

using Engine::Color, Engine::MeshBuilder, Engine::Vector3, Figure::AddBody, Figure::ShowPiece;

// Dark colours, because the officer's material makes them more than twice as bright
constexpr uint32_t Uniform = 0x3E5A86, UniformDark = 0x2B3C58, Face = 0x7A5540, Gold = 0x9C7A33, Leather = 0x15181D;

// Heights count from the soles at 0, and the pieces overlap so that no gap shows: the shoes end at
// 0.1 and the trousers start at 0.08, then run up to 0.9 inside a jacket that starts at 0.8.
MeshBuilder Body() {
    MeshBuilder body;
    for (float side : {-0.1f, 0.1f}) {
        AddBody(body, Leather, {{0, 0.06f, 0.15f, 0.05f}, {0.07f, 0.06f, 0.14f, 0.04f}, {0.1f, 0.055f, 0.07f}}, side);
        AddBody(body, UniformDark, {{0.08f, 0.065f, 0.075f}, {0.48f, 0.072f, 0.08f}, {0.9f, 0.1f, 0.11f}}, side);
    }
    AddBody(body, Uniform,
            {{0.8f, 0.2f, 0.135f},
             {0.98f, 0.172f, 0.12f},
             {1.2f, 0.2f, 0.135f},
             {1.38f, 0.225f, 0.13f},
             {1.46f, 0.19f, 0.105f},
             {1.51f, 0.085f, 0.075f}});
    // The belt is 0.178 wide where the jacket is about 0.172, so it lies just outside the cloth.
    // Whoever widens the waist has to widen the belt too.
    AddBody(body, Leather, {{0.97f, 0.178f, 0.126f}, {1.02f, 0.18f, 0.128f}});
    body.SetColor(Color::Rgb(Gold));
    body.Box({0, 0.995f, 0.128f}, {0.06f, 0.05f, 0.012f});
    for (float y : {1.1f, 1.18f, 1.26f}) body.Box({0, y, 0.137f}, {0.018f, 0.018f, 0.012f});
    for (float side : {-1.f, 1.f}) body.Box({side * 0.17f, 1.465f, 0}, {0.1f, 0.02f, 0.1f});
    body.SetColor(Color::Rgb(0x3C9CFF));
    body.Box({0.1f, 1.3f, 0.132f}, {0.09f, 0.025f, 0.012f});
    return body;
}

// The origin is the point around which the head turns, 1.56 above the soles. The neck reaches down
// to -0.1, which is 1.46 on the body and thus below the collar's top at 1.51.
MeshBuilder Head() {
    MeshBuilder head;
    AddBody(head, Face,
            {{-0.1f, 0.05f, 0.052f},
             {0, 0.052f, 0.058f, 0.008f},
             {0.02f, 0.062f, 0.075f, 0.015f},
             {0.09f, 0.08f, 0.097f, 0.008f},
             {0.17f, 0.082f, 0.1f},
             {0.24f, 0.05f, 0.06f}});
    // No SetColor comes before this box, so it takes the colour that the face has left in the
    // builder. It has to stay directly after the face.
    head.Box({0, 0.1f, 0.108f}, {0.024f, 0.045f, 0.03f});
    AddBody(head, UniformDark, {{0.165f, 0.088f, 0.107f}, {0.2f, 0.092f, 0.11f}});
    AddBody(head, Uniform, {{0.195f, 0.092f, 0.11f}, {0.245f, 0.135f, 0.15f, 0.01f}, {0.27f, 0.12f, 0.135f, 0.005f}});
    head.SetColor(Color::Rgb(Leather));
    head.Box({0, 0.165f, 0.135f}, {0.15f, 0.014f, 0.08f});
    head.Box({0, 0.128f, 0.096f}, {0.145f, 0.034f, 0.03f});
    head.SetColor(Color::Rgb(Gold));
    head.Box({0, 0.212f, 0.122f}, {0.035f, 0.035f, 0.014f});
    return head;
}

// Both halves hang down from their own joint at 0. The forearm is attached at -0.29 and starts
// 0.02 above that, at -0.27, while the upper arm ends at -0.3. This overlap of 0.03 keeps the
// elbow closed when it bends.
MeshBuilder Arm(bool lower) {
    MeshBuilder arm;
    if (!lower) {
        AddBody(arm, Uniform, {{-0.3f, 0.05f, 0.052f}, {-0.1f, 0.058f, 0.062f}, {0.03f, 0.05f, 0.055f}});
        return arm;
    }
    AddBody(arm, Face, {{-0.36f, 0.022f, 0.03f}, {-0.3f, 0.034f, 0.036f}, {-0.24f, 0.028f, 0.03f}});
    AddBody(arm, Gold, {{-0.25f, 0.043f, 0.043f}, {-0.235f, 0.044f, 0.044f}});
    AddBody(arm, Uniform, {{-0.235f, 0.041f, 0.041f}, {0.02f, 0.05f, 0.052f}});
    return arm;
}

/// Builds the desk with its screen. It stands on a platform that overlooks all lootboxes.
MeshBuilder Desk() {
    // Height 0 is the top of the platform, where the officer stands. The owner therefore has to be
    // 1.1 above the floor for the platform to rest on it.
    constexpr float PlatformHeight = 1.1f;
    MeshBuilder desk;
    desk.SetColor(Color::Rgb(0x2B3646));
    desk.Box({0, -PlatformHeight / 2, 0.25f}, {1.9f, PlatformHeight, 1.5f});
    desk.Box({0, 0.5f, 0.62f}, {1.1f, 1, 0.4f});
    desk.SetColor(Color::Rgb(0x48566A));
    desk.Box({0, 1.02f, 0.6f}, {1.2f, 0.05f, 0.52f});
    return desk;
}

// Both sets of lamps have the same shape and place and differ just in their glow, so one of them
// has to be inactive. Setup sees to that.
Engine::Entity& ShowLamps(const char* name, Engine::Entity& parent, Color color, float strength) {
    MeshBuilder lamps;
    // Black reflects no light from the hall, which leaves the emission to decide the colour.
    lamps.SetColor(Color::Black);
    lamps.Box({0, 0.9f, 0.83f}, {1.12f, 0.05f, 0.02f});
    lamps.Box({0, 1.07f, 0.66f}, {0.5f, 0.012f, 0.3f});  // screen
    auto material = Engine::Material::Create("Lit");
    material->SetKeyword("_EMISSION", true);
    material->Set("_EmissionColor", color * strength);
    return ShowPiece(name, parent, {}, lamps, std::move(material));
}

}  // namespace

// MilitaryContractsCharacter

void MilitaryContractsCharacter::OnCreate() {
    // The desk, body, head and arms share this one material, so a change to it affects them all.
    auto cloth = Engine::Material::Create("Lit");
    cloth->Set("_Smoothness", 0.25f);
    // Bright, because the hall's lights hardly reach the officer.
    cloth->Set("_BaseColor", Color{2.4f, 2.4f, 2.4f, 1});
    ShowPiece("Desk", Owner(), {}, Desk(), cloth);
    lightsOn = &ShowLamps("LightsOn", Owner(), Color::Rgb(0x37C871), 2.6f);
    lightsOff = &ShowLamps("LightsOff", Owner(), Color::Rgb(0x3C9CFF), 1.1f);

    character = &ShowPiece("Character", Owner(), {}, Body(), cloth);
    ShowPiece("Head", *character, {0, 1.56f, 0}, Head(), cloth);
    for (const char* side : {"Left", "Right"}) {
        // Looks at the first letter of the name: "Left" gives -0.25, "Right" gives 0.25.
        const float x = *side == 'L' ? -0.25f : 0.25f;
        Engine::Entity& upper =
            ShowPiece((std::string(side) + "Arm").c_str(), *character, {x, 1.4f, 0}, Arm(false), cloth);
        // A child of the upper arm, so it follows the shoulder. Both forearms have the same name
        // and differ just by their parent.
        ShowPiece("Forearm", upper, {0, -0.29f, 0}, Arm(true), cloth);
    }
    characterAnimator = &character->Add<Engine::Animator>();
    Engine::AnimatorStates states;
    // Setup plays its states by name, so the names there have to match those in this content.
    ReadJson(Engine::ContentJson("animations/MilitaryContractsCharacter"), states);
    characterAnimator->SetStates(std::move(states));
}

void MilitaryContractsCharacter::Setup(bool hasEnoughRank, bool hasContractsFull) {
    lightsOn->SetActive(hasContractsFull);
    lightsOff->SetActive(!hasContractsFull);
    // Either flag is enough. He idles when the rank is too low and the contracts aren't full.
    const char* state = hasEnoughRank || hasContractsFull ? "touchscreen_short_com" : "idleneutral_com";
    // Setup may run again with the same flags, and must not restart an animation that is already
    // playing.
    if (!characterAnimator->IsInState(state)) characterAnimator->Play(state);
    SetupCharacterSfx();
}

// Reads the state from the lamps, so Setup has to switch them first. As sfxPlaying starts as
// false, a first Setup with the lamps off is silent, while one with full contracts sends the sound
// for on.
void MilitaryContractsCharacter::SetupCharacterSfx() {
    constexpr uint32_t LightsOnSound = AudioEvents::LightsOn, LightsOffSound = AudioEvents::LightsOff;
    const bool lit = lightsOn->ActiveSelf();
    if (lit == sfxPlaying) return;
    AudioManager::SendAudioEvent(lit ? LightsOnSound : LightsOffSound, Owner());
    sfxPlaying = lit;
}

// MilitaryContractsSlot

void MilitaryContractsSlot::OnCreate() {
    clickable = &Owner().Add<ClickableObject>();
    clickable->SetBounds({0, 1, 0.3f}, {1.3f, 2, 1.3f});
    // There is nobody to click until the officer has been loaded and shown.
    clickable->SetEnabled(false);
}

// Doesn't stop a load that is under way. When it finishes, SetCharacterState finds visible false
// and leaves the officer inactive.
void MilitaryContractsSlot::Hide() {
    visible = false;
    clickable->SetEnabled(false);
    if (character) character->Owner().SetActive(false);
}

void MilitaryContractsSlot::Show(bool enoughRank, bool contractsFull) {
    visible = true;
    hasEnoughRank = enoughRank;
    hasContractsFull = contractsFull;
    if (character) return SetCharacterState();
    // A second Show during the load just updates the flags. Another routine would make a second
    // officer.
    if (handle.IsValid()) return;  // still loading
    handle = AddressableAssetHandle<Engine::EntityTemplate>("characters/MilitaryContractsCharacterBase");
    StartRoutine(LoadModel());
}

Engine::Routine MilitaryContractsSlot::LoadModel() {
    auto model = handle.Task();
    // The reference stays valid while the routine waits, because model lives in the routine's own
    // frame.
    const auto isThere = [&model] { return model.Done(); };
    co_await Engine::Until{isThere};
    const auto& made = model.Result();
    // Without a model, character stays null and the slot can't be clicked.
    if (!made) co_return;
    character = made.Make(&Owner()).template Get<MilitaryContractsCharacter>();
    SetCharacterState();
}

// Needs a character, which both callers make sure of. A hidden officer isn't set up, so his lamps
// make no sound; the next Show catches up.
void MilitaryContractsSlot::SetCharacterState() {
    character->Owner().SetActive(visible);
    clickable->SetEnabled(visible);
    if (visible) character->Setup(hasEnoughRank, hasContractsFull);
}

}  // namespace Stratolance
