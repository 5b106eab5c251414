#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

namespace Engine {
class Entity;
}

namespace Stratolance {

/// Layers for physics queries and cameras.
enum class Layer { Default, Water, Plane, Clouds, Bullet, Missile, Echo };

constexpr uint32_t MaskOfLayers(std::initializer_list<Layer> layers) {
    uint32_t mask = 0;
    for (Layer layer : layers) mask |= 1u << int(layer);
    return mask;
}

/// Helpers that many parts of the game share.
struct GameUtils {
    static constexpr uint32_t DefaultLayerMask = MaskOfLayers({Layer::Default});
    static constexpr uint32_t CloudsLayerMask = MaskOfLayers({Layer::Clouds});
    /// Layers whose objects destroy a jet that touches them.
    static constexpr uint32_t AutoDestructLayerMask = ~MaskOfLayers({Layer::Bullet, Layer::Missile, Layer::Clouds});
    /// Layers whose objects bots avoid.
    static constexpr uint32_t CollisionRouteLayerMask = MaskOfLayers({Layer::Default, Layer::Water, Layer::Plane});
    /// Layers whose objects hide jets from each other.
    static constexpr uint32_t VisionTestLayerMask = MaskOfLayers({Layer::Default, Layer::Clouds});

    static constexpr float KilometersHourToMetersSecond = 0.2777778f;
    /// Metres per second in one mile per hour. For the speed that players see, use InvertSpeedSlowdownFactor.
    static constexpr float GameSpeedSlowdownFactor = 0.447f;

    // Constants of the air resistance of jets.
    static constexpr float AirResistance = 0.003f;
    /// Drag of a jet that flies straight ahead. The flight model calculates the same value in PhysicsSystem::BaseDrag.
    static constexpr float BaseDrag = 0.1904508f;

    /// Returns whether the ace club is enabled for the local player.
    static bool DivAduzEnabled();
    static void InitializeUtils(bool divAduzEnabled);
    /// Returns the name as rich text, with the club's icon if the player is a member and the club is enabled.
    static std::string FormatNameWithDivAduz(const std::string& playerName, bool hasDivAduz);

    /// Returns a name such as "Pilot1234567".
    static std::string GenerateRandomName();
    static std::string GetRandomBotName();

    static void DestroyAllChildren(Engine::Entity* parent);

    /// Returns the thrust for a nominal top speed in km/h.
    static float MaxVelocityToJetThrust(float value);
    /// Convert the nominal speed to the actual flight speed, and back. Both are in km/h.
    static float ApplySpeedSlowdownFactor(float x);
    static float InvertSpeedSlowdownFactor(float y);

    /// Deletes the preferences, the login and other small files about the player on this device. Doesn't delete
    /// subfolders or the accounts of the built-in server.
    static void ClearPlayerProfile();
};

}  // namespace Stratolance
