/*
 * Turns the player's settings and the facts about the hardware into an engine quality level, a
 * render scale and a frame rate. ApplySettings is the entry point: it fills in missing settings,
 * then calls SetLevel and SetContext. Both store their value in a state shared per world and
 * recalculate the engine's level from it, which in turn updates the render scale, the quality
 * manager and the performance events. The level detected for the device is kept in the same state,
 * so the hardware is examined once per world.
 */
#include "core/quality/QualitySystem.h"

#include <algorithm>

#include "core/preferences/Settings.h"
#include "core/quality/PerformanceEvents.h"
#include "core/quality/QualityManager.h"
#include "engine/base/Expression.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/device/MachineInfo.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Quality.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Stratolance {

namespace {
// Level and context are stored separately because the engine's index is their sum, and either can
// change alone. The device level stays empty until DeviceQualityLevel is first called.
struct QualityState {
    QualityContext context = QualityContext::Game;
    QualityLevel level = QualityLevel::High;
    std::optional<QualityLevel> device;
    Engine::Subscription displayChanged;
};
const Engine::WorldLocal<QualityState> qualityState;
const Engine::RegisterComponents<ApplyQualityOnAwake> registered;

void LogQuality(const std::string& line) {
    Engine::Log(Engine::LogLevel::Info, line);
}
}  // namespace

// The quoted names are the keys in the content file, so renaming one means changing the file too.
void QualityRequirements::Item::Describe(Engine::Fields& fields) {
    fields("shaderLvl", shaderLvl)("graphicsMemory", graphicsMemory)("systemMemory", systemMemory);
    fields("processorFrequency", processorFrequency)("processorCount", processorCount);
}

void ResolutionScaler::QualityMultiplier::Describe(Engine::Fields& fields) {
    fields("qualityLevel", qualityLevel)("renderScaleMultiplier", renderScaleMultiplier);
}

void ResolutionScaler::Describe(Engine::Fields& fields) {
    fields("defaultRenderScale", defaultRenderScale)("tiers", tiers)("qualityMultipliers", qualityMultipliers);
}

// Tries the patterns in file order, so a specific pattern must stand before a general one that
// also fits the same name.
QualityLevel AndroidGPUData::LevelForDevice(std::string_view gpuName) const {
    for (const Item& item : items) {
        if (!Engine::Expression(item.regex).Fits(gpuName)) continue;
        // A matching family with a negative level, the default, ends the search: later patterns
        // aren't tried and the device gets Medium like an unknown one.
        if (item.level < 0) break;
        // Numbers above High are capped, so 5 in the file becomes 2.
        const auto level = QualityLevel(std::min(item.level, int(QualityLevel::High)));
        LogQuality(Engine::Format("Android GPU family is {0}, quality: {1}", item.familyName, Engine::EnumName(level)));
        return level;
    }
    LogQuality(Engine::Format("Unknown Android GPU {0}, quality: Medium", std::string(gpuName)));
    return QualityLevel::Medium;
}

// Picks a scale by the screen's size and multiplies it by the factor for the device's level. For
// example, with tiers of 1 megapixel at 0.9 and 2 megapixels at 0.8, a 1920 x 1080 screen has
// about 2.07 megapixels and gets 0.8; a factor of 0.5 makes it 0.4.
float ResolutionScaler::GetRenderScale(int width, int height, QualityLevel device) const {
    auto more = std::find_if(qualityMultipliers.begin(), qualityMultipliers.end(),
                             [&](auto& multiplier) { return multiplier.qualityLevel == device; });
    // A level without an entry leaves the scale unchanged.
    const float multiplier = more == qualityMultipliers.end() ? 1 : more->renderScaleMultiplier;
    const float megapixels = float(int64_t(width) * height) / 1e6f;
    // Searching from the back finds the largest tier that the screen reaches. This relies on the
    // ascending order of the tiers; a screen smaller than all of them gets the default scale.
    auto tier = std::find_if(tiers.rbegin(), tiers.rend(),
                             [&](const ScaleTier& each) { return each.megapixelCount <= megapixels; });
    return multiplier * (tier == tiers.rend() ? defaultRenderScale : tier->renderScale);
}

QualityLevel QualitySystem::DeviceQualityLevel() {
    auto& known = qualityState->device;
    if (!known) known = GetQualityForSystem();
    return *known;
}

// Returns the highest level whose minimums are all met. The position of an item in the list is its
// level, so the order in the content file matters.
QualityLevel QualitySystem::GetQualityForSystem() {
    const auto needs = Engine::FromJson<QualityRequirements>(Engine::ContentJson("settings/QualityRequirements"));
    const auto families = Engine::FromJson<AndroidGPUData>(Engine::ContentJson("settings/AndroidGPUData"));
    const Engine::DeviceFacts& graphics = Engine::GraphicsDevice::Current().Facts();
    const Engine::MachineInfo& machine = Engine::MachineInfo::Get();
    const QualityLevel family = families.LevelForDevice(graphics.name);
    // 0 means that the system doesn't tell, which counts as enough.
    auto enough = [](int has, int needed) { return has == 0 || has >= needed; };
    for (int i = int(needs.items.size()) - 1; i >= 0; --i) {
        const QualityRequirements::Item& need = needs.items[size_t(i)];
        // The graphics family is an upper limit: Medium (1) rules out item 2 however much memory
        // there is. The shader level is compared directly, without the exception for 0 that the
        // other facts get.
        if (int(family) >= i && graphics.shaderLevel >= need.shaderLvl &&
            enough(graphics.memoryMegabytes, need.graphicsMemory) &&
            enough(machine.memoryMegabytes, need.systemMemory) && enough(machine.processorCount, need.processorCount) &&
            enough(machine.processorMegahertz, need.processorFrequency)) {
            return QualityLevel(i);
        }
    }
    return QualityLevel::Medium;
}

int QualitySystem::DeviceFramerate() {
    return DeviceQualityLevel() == QualityLevel::Low ? Settings::DefaultFrameRate : 60;
}

std::optional<QualityLevel> QualitySystem::ApplySettings() {
    std::optional<QualityLevel> found;
    // A negative level means that the player hasn't chosen one. The detected values are saved, so
    // the next start takes them as the choice and returns null.
    if (Settings::GraphicsLevel < 0) {
        found = DeviceQualityLevel();
        Settings::GraphicsLevel = int(*found);
        Settings::TargetFramerate = DeviceFramerate();
        Settings::Save();
    }
    // A high frame rate may have been saved while a faster display was connected. A setting of 120
    // on a 60 Hz screen falls back to 60.
    if (Settings::TargetFramerate > 119 && !SupportsHighRefreshRate()) {
        Settings::TargetFramerate = 60;
        Settings::Save();
    }
    SetLevel(QualityLevel(Settings::GraphicsLevel.Get()));
    SetContext(QualityContext::Game);
    // The player can switch to full screen or move the window to another display at any time.
    qualityState->displayChanged = Engine::GraphicsDevice::Current().OnDisplayChanged.Subscribe([] {
        ApplyRenderScale();
        ApplyFrameRate();
    });
    return found;
}

void QualitySystem::SetLevel(QualityLevel level) {
    qualityState->level = level;
    ApplyEngineQualityLevel();
}

// Also sets the frame rate, which SetLevel leaves alone, and reports the context together with the
// player's target rather than the adjusted rate.
void QualitySystem::SetContext(QualityContext context) {
    qualityState->context = context;
    ApplyEngineQualityLevel();
    ApplyFrameRate();
    Performance::Events::SetContext(context, Settings::TargetFramerate);
}

QualityContext QualitySystem::GetContext() {
    return qualityState->context;
}

// Finds how many whole refreshes each frame can stay on screen and divides the refresh rate by
// that number. At 144 Hz and 60 frames, 2.4 becomes 2 refreshes and the result is 72.
int QualitySystem::GetPlatformFramerate(int framesPerSecond) {
    // Displays report a rounded refresh rate: 59 for 59.94.
    constexpr float Tolerance = 0.1f;
    const float shown = Engine::GraphicsDevice::Current().Display().refreshRate;
    // With 119 Hz and 60 frames, the quotient 1.98 needs the tolerance to count as 2; without it
    // the result would be 119 instead of 60. The limits of 1 prevent divisions by zero, also when
    // the target exceeds the refresh rate.
    const int picturesPerFrame = std::max(int(shown / float(std::max(framesPerSecond, 1)) + Tolerance), 1);
    return std::max(framesPerSecond, int(shown) / picturesPerFrame);
}

void QualitySystem::ApplyFrameRate() {
    Engine::World::Current().Time().SetTargetFrameRate(GetPlatformFramerate(Settings::TargetFramerate));
}

bool QualitySystem::SupportsHighRefreshRate() {
    // Compares with 119 rather than 120 because reported rates may be rounded down.
    return Engine::GraphicsDevice::Current().Display().refreshRate > 119;
}

// The scaler gets the level of the device, not the chosen one: a player who selects Low on a High
// device keeps the factor for High.
void QualitySystem::ApplyRenderScale() {
    const auto scaler = Engine::FromJson<ResolutionScaler>(Engine::ContentJson("settings/ResolutionScaler"));
    const Engine::DisplayFacts& screen = Engine::GraphicsDevice::Current().Display();
    Engine::Quality& quality = Engine::Quality::Current();
    // The quality level has a render scale of its own; both are multiplied.
    const float scale =
        quality.Now().renderScale * scaler.GetRenderScale(screen.width, screen.height, DeviceQualityLevel());
    quality.SetRenderScale(scale);
    Performance::Events::SetQuality(qualityState->level, scale);
    LogQuality(Engine::Format("Set render scale to {0}", scale));
}

void QualitySystem::ApplyEngineQualityLevel() {
    // Hangar (3) and High (2) give index 5, the last of the hangar's three levels.
    const int index = int(qualityState->context) + int(qualityState->level);
    Engine::Quality& quality = Engine::Quality::Current();
    quality.SetLevel(index);
    LogQuality(Engine::Format("Applying quality level: {0}({1})", quality.Now().name, index));
    // Must follow SetLevel, because it reads the render scale of the level that is now active.
    ApplyRenderScale();
    if (auto* manager = HarroQualityManager::QualityManager::Instance()) {
        // The manager gets the plain level without the context, since its list isn't divided by
        // parts of the game.
        manager->SetCurrentLevel(int(qualityState->level));
    }
}

void ApplyQualityOnAwake::OnCreate() {
    // Must be read before SetContext overwrites it. If several of these components overlap, they
    // have to be destroyed in reverse order for each to restore the right context.
    oldContext = QualitySystem::GetContext();
    QualitySystem::SetContext(context);
}

void ApplyQualityOnAwake::OnDestroy() {
    QualitySystem::SetContext(oldContext);
}

void QualityRequirements::Describe(Engine::Fields& fields) {
    fields("items", items);
}
void AndroidGPUData::Item::Describe(Engine::Fields& fields) {
    fields("familyName", familyName)("regex", regex)("level", level);
}
void AndroidGPUData::Describe(Engine::Fields& fields) {
    fields("items", items);
}
void ResolutionScaler::ScaleTier::Describe(Engine::Fields& fields) {
    fields("megapixelCount", megapixelCount)("renderScale", renderScale);
}
void ApplyQualityOnAwake::Describe(Engine::Fields& fields) {
    fields("context", context);
}

}  // namespace Stratolance
