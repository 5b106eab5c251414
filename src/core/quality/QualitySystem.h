#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance {

enum class QualityLevel { Low, Medium, High };
/// Where the game is drawn. The value is the first of its three levels among the engine's.
enum class QualityContext { Game = 0, Hangar = 3, HangarOutdoors = 6 };

/// The least that a machine needs for each QualityLevel, in order.
struct QualityRequirements {
    struct Item {
        int shaderLvl = 0, graphicsMemory = 0, systemMemory = 0, processorFrequency = 0, processorCount = 0;
        void Describe(Engine::Fields& fields);
    };
    std::vector<Item> items;
    void Describe(Engine::Fields& fields);
};

/// What families of graphics processors can do, by patterns of their names.
struct AndroidGPUData {
    struct Item {
        std::string familyName, regex;
        int level = -1;
        void Describe(Engine::Fields& fields);
    };
    std::vector<Item> items;
    void Describe(Engine::Fields& fields);

    /// Of the first family that fits; unknown ones are Medium.
    QualityLevel LevelForDevice(std::string_view gpuName) const;
};

/// How much smaller large screens are drawn.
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
    /// The smallest first.
    std::vector<ScaleTier> tiers;
    std::vector<QualityMultiplier> qualityMultipliers;
    void Describe(Engine::Fields& fields);

    float GetRenderScale(int width, int height, QualityLevel device) const;
};

/// How well the game is drawn, and how often: from the player's settings, the machine and the place one is in.
class QualitySystem {
public:
    /// What this machine can do. Found out once.
    static QualityLevel DeviceQualityLevel();
    static QualityLevel GetQualityForSystem();
    /// How many frames per second are worth trying.
    static int DeviceFramerate();

    /// As the player's settings say. Before he has chosen, they get what suits the machine; then that is returned.
    static std::optional<QualityLevel> ApplySettings();
    static void SetLevel(QualityLevel level);
    /// Also sets how many frames are drawn in a second.
    static void SetContext(QualityContext context);
    static QualityContext GetContext();

    /// What is asked of the engine for a number of frames per second: no fewer, and each shown equally long.
    static int GetPlatformFramerate(int framesPerSecond);
    static bool SupportsHighRefreshRate();
    static void ApplyRenderScale();

private:
    static void ApplyEngineQualityLevel();
};

/// Makes a scene's context hold for as long as the scene lives.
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
