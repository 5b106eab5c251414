#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

namespace Engine {
class Entity;
}

namespace Stratolance {

/// Layers of physics and cameras.
enum class Layer { Default, Water, Plane, Clouds, Bullet, Missile, Echo };

constexpr uint32_t MaskOfLayers(std::initializer_list<Layer> layers) {
    uint32_t mask = 0;
    for (Layer layer : layers) mask |= 1u << int(layer);
    return mask;
}

/// Small things that many parts of the game share.
struct GameUtils {
    static constexpr uint32_t DefaultLayerMask = MaskOfLayers({Layer::Default});
    static constexpr uint32_t CloudsLayerMask = MaskOfLayers({Layer::Clouds});
    /// What destroys a jet that touches it.
    static constexpr uint32_t AutoDestructLayerMask = ~MaskOfLayers({Layer::Bullet, Layer::Missile, Layer::Clouds});
    /// What bots avoid.
    static constexpr uint32_t CollisionRouteLayerMask = MaskOfLayers({Layer::Default, Layer::Water, Layer::Plane});
    /// What hides jets from each other.
    static constexpr uint32_t VisionTestLayerMask = MaskOfLayers({Layer::Default, Layer::Clouds});

    static constexpr float KilometersHourToMetersSecond = 0.2777778f;
    /// Divides a jet's speed before the voice warns of too little of it.
    static constexpr float GameSpeedSlowdownFactor = 0.447f;

    // What holds a jet back in the air
    static constexpr float AirResistance = 0.003f;
    /// Of one that flies straight on; the flight model computes it from the shape of its curves.
    static constexpr float BaseDrag = 0.1904508f;

    /// Whether the ace club is on for the local player.
    static bool DivAduzEnabled();
    static void InitializeUtils(bool divAduzEnabled);
    /// For rich text, with the club's icon for a member while the club is on.
    static std::string FormatNameWithDivAduz(const std::string& playerName, bool hasDivAduz);

    /// "Pilot1234567"
    static std::string GenerateRandomName();
    static std::string GetRandomBotName();

    static void DestroyAllChildren(Engine::Entity* parent);

    /// The thrust for a nominal top speed in km/h.
    static float MaxVelocityToJetThrust(float value);
    /// From a nominal speed to the one that is flown, both in km/h, and back.
    static float ApplySpeedSlowdownFactor(float x);
    static float InvertSpeedSlowdownFactor(float y);

    /// Deletes the preferences, the login and other small files that the game keeps about the player on this device.
    /// Subfolders and the accounts of the built-in server stay.
    static void ClearPlayerProfile();
};

}  // namespace Stratolance
