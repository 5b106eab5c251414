#pragma once

#include <type_traits>
#include <vector>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/world/World.h"

namespace Stratolance {

enum class ControlScheme { Basic, Advanced };
enum class GameplayRegion { Automatic, NorthAmerica, AsiaPacific, Europe, SouthAmerica };
enum class RadarType { DynamicOrientation, FixedOrientation, FullMap };
enum class DistanceUnit { Metric, Imperial, Aviation };
enum class BankingIntensity { None = 1, Low, Medium, High };
enum class ControllerType { None, Switch, Playstation, Xbox, Generic, Unsupported };

/// The part of a setting that doesn't depend on its type. Each setting adds itself to the list of those that are loaded
/// and saved.
class AnySetting {
public:
    AnySetting(const AnySetting&) = delete;
    AnySetting& operator=(const AnySetting&) = delete;

protected:
    explicit AnySetting(const char* key);
    ~AnySetting() = default;

private:
    friend class Settings;
    static std::vector<const AnySetting*>& All();

    // All values are stored as numbers.
    virtual int Fallback() const = 0;
    virtual int Number() const = 0;
    virtual void SetNumber(int stored) const = 0;

    const char* key;
};

/// One of the player's settings. Declare it as a static variable, and use it like a variable:
///     if (Settings::SoundsOn) Settings::SoundsOn = false;
template <class T>
class Setting final : public AnySetting {
public:
    explicit Setting(const char* key, T fallback) : AnySetting(key), fallback(fallback) {}

    T Get() const { return *value; }
    operator T() const { return *value; }
    const Setting& operator=(T changed) const {
        *value = changed;
        return *this;
    }

private:
    int Fallback() const override { return int(fallback); }
    int Number() const override { return int(Get()); }
    void SetNumber(int stored) const override {
        if constexpr (std::is_same_v<T, bool>) {
            *value = stored == 1;
        } else if constexpr (std::is_enum_v<T>) {
            // A later version of the game may have stored a value that this one doesn't know.
            *value = Engine::EnumName(T(stored)).empty() ? fallback : T(stored);
        } else {
            *value = T(stored);
        }
    }

    T fallback;
    Engine::WorldLocal<T> value;
};

/// The player's settings for controls, sound, graphics, units and gamepads. All values are false or 0 until Load is
/// called. Call Save to store changes on disk.
class Settings {
public:
    static constexpr int DefaultFrameRate = 30;

    static void Load();
    static void Save();

    static inline const Setting<bool> EnableGyro{"settings.enableGyro", true};
    static inline const Setting<bool> AutoCalibrateGyro{"settings.autoCalibrateGyro", false};
    static inline const Setting<bool> MachineGunFiresAutomatically{"settings.machineGunFiresAutomatically", false};
    static inline const Setting<bool> InvertYAxis{"settings.invertYAxis", false};
    static inline const Setting<bool> SpringThrustLever{"settings.springThrustLever", false};
    static inline const Setting<bool> DisplayMatchPing{"settings.displayMatchPing", false};
    static inline const Setting<ControlScheme> DefaultControlScheme{"settings.controlScheme", ControlScheme::Basic};
    static inline const Setting<Stratolance::GameplayRegion> GameplayRegion{"settings.gameServerRegion",
                                                                            Stratolance::GameplayRegion::Automatic};
    static inline const Setting<Stratolance::RadarType> RadarType{"settings.radarType",
                                                                  Stratolance::RadarType::DynamicOrientation};
    static inline const Setting<bool> SoundsOn{"settings.soundsOn", true};
    static inline const Setting<bool> MusicOn{"settings.musicOn", true};
    static inline const Setting<bool> VoiceOn{"settings.voiceOn", true};
    static inline const Setting<bool> VibrationsOn{"settings.vibrationsOn", true};
    /// Quality level from 0 to 2. -1 until the player or the game has chosen one.
    static inline const Setting<int> GraphicsLevel{"settings.graphicsLevel", -1};
    /// Frames per second.
    static inline const Setting<int> TargetFramerate{"settings.targetFramerate", DefaultFrameRate};
    static inline const Setting<bool> RadialBlurOn{"settings.radialBlurOn", true};
    static inline const Setting<bool> AppleIsConnected{"settings.appleConnected", false};
    static inline const Setting<bool> GoogleIsConnected{"settings.googleConnected", false};
    static inline const Setting<bool> FacebookIsConnected{"settings.fbConnected", false};
    static inline const Setting<Stratolance::DistanceUnit> DistanceUnit{"settings.distanceUnit",
                                                                        Stratolance::DistanceUnit::Metric};
    static inline const Setting<Stratolance::BankingIntensity> BankingIntensity{"settings.bankingIntensity",
                                                                                Stratolance::BankingIntensity::Medium};
    static inline const Setting<bool> InvertedMissileButton{"settings.invertedMissileButton", false};
    static inline const Setting<bool> DisplayButtonsDuringGameplay{"settings.displayButtonsDuringGameplay", true};
    static inline const Setting<ControllerType> PreferredControllerType{"settings.preferredControllerType",
                                                                        ControllerType::Xbox};
    static inline const Setting<bool> ControllerSupportOn{"settings.controllerSupportOn", true};
};

}  // namespace Stratolance
