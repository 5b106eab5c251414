#include "core/preferences/Settings.h"

namespace Stratolance {

template <class Visit>
void Settings::ForAll(Visit visit) {
    auto each = [&](auto&... settings) { (visit(settings), ...); };
    each(EnableGyro, AutoCalibrateGyro, MachineGunFiresAutomatically, InvertYAxis, SpringThrustLever, DisplayMatchPing,
         DefaultControlScheme, GameplayRegion, RadarType, SoundsOn, MusicOn, VoiceOn, VibrationsOn, GraphicsLevel,
         TargetFramerate, RadialBlurOn, AppleIsConnected, GoogleIsConnected, FacebookIsConnected, DistanceUnit,
         BankingIntensity, InvertedMissileButton, DisplayButtonsDuringGameplay, PreferredControllerType,
         ControllerSupportOn);
}

void Settings::Load() {
    ForAll([]<class T>(const Setting<T>& setting) {
        int stored = EnvPlayerPrefs::GetInt(setting.key, int(setting.fallback));
        if constexpr (std::is_same_v<T, bool>) {
            setting = stored == 1;
        } else if constexpr (std::is_enum_v<T>) {
            // A later version of the game may have stored a value that this one doesn't know.
            setting = Engine::EnumName(T(stored)).empty() ? setting.fallback : T(stored);
        } else {
            setting = T(stored);
        }
    });
}

void Settings::Save() {
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    ForAll([&](auto& setting) { store.SetInt(EnvPlayerPrefs::GetPrefsKey(setting.key), int(setting.Get())); });
    store.Save();
}

}  // namespace Stratolance
