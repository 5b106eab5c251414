/*
 * Builds a stage far below the scene and animates a lootbox on it. StartCeremony creates the
 * stage, begins to load the model and plays the entry; when that timeline stops, a looping idle
 * follows and AfterBoxEnter is raised. The box then stays closed until the owner calls OpenBox,
 * which goes on to the open idle and AfterBoxOpen in the same way. Timelines, lights and particles
 * all belong to the stage, so StartCeremony must come before calls that play, light or skip
 * something. Destroying the component removes the stage and gives the scene its camera back.
 */
#include "screens/lootbox/LootboxOpeningCeremony.h"

#include <cmath>

#include "art/Crate.h"
#include "core/audio/AudioManager.h"
#include "data/AssetHandles.h"
#include "engine/generate/MeshBuilder.h"
#include "engine/render/Particles.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "screens/lootbox/StageLight.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<LootboxModel, LootboxOpeningCeremony> registered;

constexpr uint32_t SfxBoxEnters = AudioEvents::LootboxEnter, SfxBoxLands = AudioEvents::LootboxLands,
                   SfxBoxOpens = AudioEvents::LootboxOpens;
// Same order as the enum Step, because MakeStage uses the step as the index.
constexpr const char* BoxTimelines[] = {"timelines/LootboxEnter", "timelines/LootboxIdleClosed",
                                        "timelines/LootboxOpen", "timelines/LootboxIdleOpened"};
/// Out of sight of the scene's cameras.
constexpr Engine::Vector3 StagePlace{0, -4000, 0};

Engine::Entity& ShowPart(const char* name, Engine::Entity& parent, std::shared_ptr<Engine::Mesh> mesh) {
    Engine::Entity& part = Engine::Entity::Create(name, &parent);
    auto& renderer = part.Add<Engine::MeshRenderer>();
    renderer.mesh = std::move(mesh);
    auto material = Engine::Material::Create("Lit");
    material->Set("_Smoothness", 0.6f);
    material->Set("_Metallic", 0.25f);
    renderer.SetSharedMaterial(std::move(material));
    return part;
}

// Points of a circle, 9 degrees apart, starting on the z axis. For example, i = 10 gives an angle
// of Pi / 2 and so the point (radius, height, 0). The first point isn't repeated at the end.
std::vector<Engine::Vector3> StandRing(float radius, float height) {
    constexpr int Corners = 40;
    std::vector<Engine::Vector3> ring;
    for (int i = 0; i < Corners; ++i) {
        const float angle = 2 * Engine::Pi * float(i) / Corners;
        ring.push_back({radius * std::sin(angle), height, radius * std::cos(angle)});
    }
    return ring;
}

/// Builds a round platform with a ring of light around it.
void MakeStand(Engine::Entity& place) {
    Engine::MeshBuilder stand, ring;
    stand.SetColor(Engine::Color::Rgb(0x55534F));
    stand.Loft({StandRing(1.75f, 0), StandRing(1.85f, -0.06f), StandRing(1.85f, -0.3f)}, true, false);
    stand.SetColor(Engine::Color::Rgb(0x2B2A2A));
    stand.Loft({StandRing(2.25f, -0.36f), StandRing(2.3f, -0.42f), StandRing(2.3f, -3)}, true, false);
    // Black, so that the colour of the ring comes from the emission that Light sets.
    ring.SetColor(Engine::Color::Black);
    ring.Loft({StandRing(1.95f, -0.3f), StandRing(1.95f, -0.36f)}, true, false);
    ShowPart("Block", place, stand.Finish());
    Engine::Entity& light = ShowPart("Ring", place, ring.Finish());
    light.Get<Engine::MeshRenderer>()->OwnMaterial().SetKeyword("_EMISSION", true);
}
}  // namespace

void LootboxModel::OnCreate() {
    Art::Crate crate = Art::MakeCrate(panels, glow);
    boxBase = &ShowPart("Base", Owner(), std::move(crate.box));
    boxLid = &ShowPart("Lid", Owner(), std::move(crate.lid));
    // With its origin on the hinge, the lid swings open when it is rotated.
    boxLid->SetLocalPosition(crate.hinge);
}

void LootboxOpeningCeremony::MakeStage() {
    Engine::Entity& root =
        MakeEntity(Engine::ContentJson("lootboxes/Stage"), GetWorld().GetScenes().Active(), nullptr, "lootboxes/Stage");
    root.SetPosition(StagePlace);
    stage.root = &root;
    // Has to come before Light, which looks up the ring that is made here.
    MakeStand(*root.Find("Stand"));
    Light(Engine::Color::Rgb(0x9FC4FF));
    for (int step = 0; step < Steps; ++step) {
        auto& timeline = root.Add<Engine::TimelinePlayer>();
        Engine::AnimationClip clip;
        ReadJson(Engine::ContentJson(BoxTimelines[step]), clip);
        timeline.SetClip(std::move(clip));
        // Enter and Open must not loop: the ceremony moves on when they stop.
        if (step == IdleClosed || step == IdleOpened) timeline.SetAtEnd(Engine::TimelinePlayer::AtEnd::Loop);
        stage.timelines[size_t(step)] = &timeline;
    }
    sceneCamera = Engine::Camera::Main();
    // The stage already exists here, so the main camera may be the stage's own, which has to stay
    // on.
    if (sceneCamera && !sceneCamera->Owner().IsChildOf(root)) sceneCamera->SetEnabled(false);
}

// Tints the lamps of the stage and the ring together. The factor makes the ring glow: a colour
// channel of 1 becomes 2.5.
void LootboxOpeningCeremony::Light(Engine::Color color) {
    for (auto* light : stage.root->GetAllInChildren<StageLight>()) light->SetColor(color);
    stage.root->Find("Stand/Ring")->Get<Engine::MeshRenderer>()->OwnMaterial().Set("_EmissionColor", color * 2.5f);
}

void LootboxOpeningCeremony::Emit(const char* particles) {
    stage.root->Find(particles)->Get<Engine::ParticleSystem>()->Play();
}

void LootboxOpeningCeremony::Celebrate(Engine::Color color, bool sparks) {
    Light(color);
    if (sparks) Emit("Sparks");
}

void LootboxOpeningCeremony::OnDestroy() {
    // Both references are empty if the ceremony never started, and then there is nothing to undo.
    if (sceneCamera) sceneCamera->SetEnabled(true);
    if (stage.root) stage.root->Destroy();
    lootboxPrefabHandle.Dispose();
}

void LootboxOpeningCeremony::Play(Step step) {
    // Stops the other steps first, so that two timelines never move the box at once.
    for (auto& timeline : stage.timelines) timeline->Stop();
    stage.timelines[step]->SetSpeed(lootboxPlaySpeed);
    stage.timelines[step]->Play();
}

void LootboxOpeningCeremony::StartCeremony(const Lootbox* lootbox, bool speedUpAnimation) {
    if (speedUpAnimation) lootboxPlaySpeed = 3;
    MakeStage();
    if (lootbox) StartRoutine(LoadModel(*lootbox));
    AudioManager::SendAudioEvent(SfxBoxEnters);
    // Runs before the subscriptions below, because Play stops all timelines, and that must not
    // count as the end of the entry.
    Play(Enter);
    stopped += stage.timelines[Enter]->OnSignal.Subscribe([this](const std::string&) { Emit("Dust"); });
    stopped += stage.timelines[Enter]->OnStopped.Subscribe([this](Engine::TimelinePlayer&) {
        stopped.Clear();
        AudioManager::SendAudioEvent(SfxBoxLands);
        Play(IdleClosed);
        AfterBoxEnter();
    });
}

// The entry doesn't wait for this routine, so a model that loads slowly appears in the middle of
// the animation. If loading fails, the ceremony goes on with an empty stage.
Engine::Routine LootboxOpeningCeremony::LoadModel(const Lootbox& lootbox) {
    lootboxPrefabHandle = NewLootboxModelHandle(lootbox);
    co_await Engine::Until{[task = lootboxPrefabHandle.Task()] { return task.Done(); }};
    const Engine::EntityTemplate& made = lootboxPrefabHandle.Task().Result();
    if (!made) co_return;
    Engine::Entity* place = stage.root->Find("Box");
    auto* model = made.Make(place).Get<LootboxModel>();
    if (!model) co_return;
    model->Base().SetParent(place->Find("BasePlace"), false);
    model->Lid().SetParent(place->Find("LidPlace"), false);
    // Drops the hinge offset from OnCreate, since LidPlace now decides where the lid is.
    model->Lid().SetLocalPosition({});
    Light(model->Light());
}

void LootboxOpeningCeremony::OpenBox() {
    AudioManager::SendAudioEvent(SfxBoxOpens);
    Play(Open);
    stopped += stage.timelines[Open]->OnSignal.Subscribe([this](const std::string&) { Emit("Sparks"); });
    stopped += stage.timelines[Open]->OnStopped.Subscribe([this](Engine::TimelinePlayer&) {
        stopped.Clear();
        Play(IdleOpened);
        AfterBoxOpen();
    });
}

void LootboxOpeningCeremony::SkipCeremony() {
    // The idle steps are left out because they loop and have no end to jump to. Moving to the end,
    // instead of calling Stop, lets the timeline finish by itself, so the usual OnStopped handler
    // continues the ceremony. Does nothing while the box is idle.
    for (Step step : {Enter, Open}) {
        Engine::TimelinePlayer& timeline = *stage.timelines[step];
        if (timeline.IsPlaying()) timeline.SetTime(timeline.Duration());
    }
}

}  // namespace Stratolance
