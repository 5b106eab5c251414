#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance {

enum class QualityLevel { Low, Medium, High };
/// The part of the game that the player is in. The engine's list of quality levels has three levels for each part; the
/// value is the index of the first.
enum class QualityContext { Game = 0, Hangar = 3, HangarOutdoors = 6 };

/// Minimum hardware for each QualityLevel, in the order of the levels.
struct QualityRequirements {
    struct Item {
        int shaderLvl = 0, graphicsMemory = 0, systemMemory = 0, processorFrequency = 0, processorCount = 0;
        void Describe(Engine::Fields& fields);
    };
    std::vector<Item> items;
    void Describe(Engine::Fields& fields);
};

/// Quality levels for families of graphics processors, which are recognized by their names.
struct AndroidGPUData {
    struct Item {
        std::string familyName, regex;
        int level = -1;
        void Describe(Engine::Fields& fields);
    };
    std::vector<Item> items;
    void Describe(Engine::Fields& fields);

    /// Returns the level of the first family whose pattern matches, or Medium if none does.
    QualityLevel LevelForDevice(std::string_view gpuName) const;
};

/// Reduces the resolution at which the game is drawn on large screens.
struct ResolutionScaler {
    struct ScaleTier {
        float megapixelCount = 0, renderScale = 1;
        void Describe(Engine::Fields& fields);
    };
    struct QualityMultiplier {
        QualityLevel qualityLevel = QualityLevel::Low;
        float renderScaleMultiplier = 1;
        void Describe(Engine::Fields& fields);
    };
    float defaultRenderScale = 1;
    /// Sorted by size, smallest first.
    std::vector<ScaleTier> tiers;
    std::vector<QualityMultiplier> qualityMultipliers;
    void Describe(Engine::Fields& fields);

    float GetRenderScale(int width, int height, QualityLevel device) const;
};

/// Chooses drawing quality and frame rate from the player's settings, the hardware and the current scene.
class QualitySystem {
public:
    /// Returns the quality that this device can handle. Determined on the first call.
    static QualityLevel DeviceQualityLevel();
    static QualityLevel GetQualityForSystem();
    /// Returns the highest frame rate that this device should try to reach.
    static int DeviceFramerate();

    /// Applies the player's quality settings. If the player hasn't chosen any yet, first sets them to the level that
    /// suits the device and returns that level; otherwise returns null. From then on, resolution and frame rate follow
    /// the display.
    static std::optional<QualityLevel> ApplySettings();
    static void SetLevel(QualityLevel level);
    /// Applies the quality level for this context, and the frame rate that the player has chosen.
    static void SetContext(QualityContext context);
    static QualityContext GetContext();

    /// Returns the frame rate to request from the engine: the lowest rate that is at least framesPerSecond and at which
    /// the screen shows every frame for the same time.
    static int GetPlatformFramerate(int framesPerSecond);
    static bool SupportsHighRefreshRate();
    static void ApplyRenderScale();

private:
    static void ApplyFrameRate();
    static void ApplyEngineQualityLevel();
};

/// Sets the quality context as long as its scene exists, then restores the previous one.
class ApplyQualityOnAwake : public Engine::Component {
public:
    QualityContext context = QualityContext::Game;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    QualityContext oldContext = QualityContext::Game;
};

}  // namespace Stratolance
