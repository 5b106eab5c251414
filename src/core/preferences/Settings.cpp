/*
 * Loads and saves all settings through a list that each one joins when constructed.
 */
#include "core/preferences/Settings.h"

namespace Stratolance {

AnySetting::AnySetting(const char* key) : key(key) {
    All().push_back(this);
}

std::vector<const AnySetting*>& AnySetting::All() {
    // Created on first use, so it exists before the first static setting joins it.
    static std::vector<const AnySetting*> all;
    return all;
}

void Settings::Load() {
    for (const AnySetting* setting : AnySetting::All()) {
        setting->SetNumber(EnvPlayerPrefs::GetInt(setting->key, setting->Fallback()));
    }
}

void Settings::Save() {
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    for (const AnySetting* setting : AnySetting::All()) {
        // Bypasses EnvPlayerPrefs::SetInt, which would save once per setting.
        store.SetInt(EnvPlayerPrefs::GetPrefsKey(setting->key), setting->Number());
    }
    store.Save();
}

}  // namespace Stratolance
