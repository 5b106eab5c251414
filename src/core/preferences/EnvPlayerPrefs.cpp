/*
 * Keeps small values in the current world's preferences, under keys that carry a prefix and the
 * environment's name. A Preference chooses the Read or Write overload that fits its type, while
 * the setters that take a key add the prefix and save at once. BelongTo exchanges the values tied
 * to an account when a different player logs in.
 */
#include "core/preferences/EnvPlayerPrefs.h"

#include "engine/world/World.h"

namespace Stratolance {
namespace {

constexpr std::string_view Prefix = "QV";

Engine::Preferences& PlayerPrefs() {
    return Engine::World::Current().GetPreferences();
}

void Read(const std::string& key, int fallback, int& value) {
    value = PlayerPrefs().GetInt(key, fallback);
}
// 64-bit numbers are kept as text. Text that doesn't parse as a number gives the fallback.
void Read(const std::string& key, int fallback, int64_t& value) {
    value = Engine::ParseInteger<int64_t>(PlayerPrefs().GetString(key)).value_or(fallback);
}
void Read(const std::string& key, int, std::string& value) {
    value = PlayerPrefs().GetString(key);
}

// A bool ends up here too, because promotion to int beats conversion to int64_t. True is stored as
// 1 and false as 0.
void Write(const std::string& key, int value) {
    PlayerPrefs().SetInt(key, value);
}
void Write(const std::string& key, int64_t value) {
    PlayerPrefs().SetString(key, std::to_string(value));
}
void Write(const std::string& key, const std::string& value) {
    PlayerPrefs().SetString(key, value);
}

}  // namespace

template <class T>
std::string Preference<T>::StoredKey() const {
    return raw ? key : EnvPlayerPrefs::GetPrefsKey(key);
}

template <class T>
T Preference<T>::Get() const {
    // A bool is read as an int, so that its Truth can judge the stored number: 2 is true for
    // Positive and NotZero but not for One, and -1 is true for NotZero only.
    std::conditional_t<std::is_same_v<T, bool>, int, T> value;
    Read(StoredKey(), fallback, value);
    if constexpr (std::is_same_v<T, bool>) {
        return truth == Truth::Positive ? value > 0 : truth == Truth::NotZero ? value != 0 : value == 1;
    } else {
        return value;
    }
}

template <class T>
const Preference<T>& Preference<T>::operator=(const T& value) const {
    Write(StoredKey(), value);
    if (!raw) PlayerPrefs().Save();
    return *this;
}

// The members are defined in this source file, so a Preference of another type links only if it is
// added here.
template class Preference<bool>;
template class Preference<int>;
template class Preference<int64_t>;
template class Preference<std::string>;

// This name is part of each prefixed key. If it changed, values that are already stored would no
// longer be found.
std::string EnvPlayerPrefs::GetEnvironment() {
    return std::string(Engine::EnumName(EnvironmentType::Production));
}
// For example, "playerId" becomes "QV.Production.playerId".
std::string EnvPlayerPrefs::GetPrefsKey(std::string_view key) {
    return std::string(Prefix) + "." + GetEnvironment() + "." + std::string(key);
}
void EnvPlayerPrefs::BelongTo(const std::string& playerId) {
    const std::string before = PlayerId;
    if (playerId.empty() || before == playerId) return;
    // On the first login there is no earlier account, so the values already on the device stay and
    // pass to this player.
    if (!before.empty()) {
        HasShownChangeName = false;
        // Saved together with PlayerId. Otherwise, a crash in between would give one account the values of the other.
        for (std::string_view key :
             {Loadouts, LastGameMode, LastTeam, UnreportedMatch.Key(), LastSeenChatMessageTimestamp.Key()}) {
            // When player b follows player a, the value moves to the key ending in ".a", and the
            // one ending in ".b" takes its place. All five values are stored as text, which
            // GetString and SetString here depend on.
            const std::string current = GetPrefsKey(key);
            const std::string value = PlayerPrefs().GetString(current);
            PlayerPrefs().SetString(current + "." + before, value);
            // Earlier versions stored one match for all accounts. Only the account that flew it reports it.
            const std::string fallback = key == UnreportedMatch.Key() ? value : "";
            PlayerPrefs().SetString(current, PlayerPrefs().GetString(current + "." + playerId, fallback));
        }
    }
    // This assignment also saves the exchanged values, so it must come after the loop.
    PlayerId = playerId;
}

// The result still lacks the environment's prefix, which GetLong, GetString and their setters add.
std::string EnvPlayerPrefs::ReminderKey(std::string_view reminder) {
    return "reminders.lastReminderTimestampKey." + std::string(reminder);
}

bool EnvPlayerPrefs::HasKey(std::string_view key) {
    return PlayerPrefs().Has(GetPrefsKey(key));
}
void EnvPlayerPrefs::DeleteKey(std::string_view key) {
    PlayerPrefs().Delete(GetPrefsKey(key));
    Save();
}
void EnvPlayerPrefs::Save() {
    PlayerPrefs().Save();
}
void EnvPlayerPrefs::ResetEnvironment() {
    PlayerPrefs().DeleteAll();
    Save();
}

int EnvPlayerPrefs::GetInt(std::string_view key, int fallback) {
    return PlayerPrefs().GetInt(GetPrefsKey(key), fallback);
}
void EnvPlayerPrefs::SetInt(std::string_view key, int value) {
    PlayerPrefs().SetInt(GetPrefsKey(key), value);
    Save();
}
int64_t EnvPlayerPrefs::GetLong(std::string_view key, int64_t fallback) {
    // Uses the same text form as Preference<int64_t>, so each can read what the other stored.
    return Engine::ParseInteger<int64_t>(GetString(key)).value_or(fallback);
}
float EnvPlayerPrefs::GetFloat(std::string_view key, float fallback) {
    return PlayerPrefs().GetFloat(GetPrefsKey(key), fallback);
}
void EnvPlayerPrefs::SetFloat(std::string_view key, float value) {
    PlayerPrefs().SetFloat(GetPrefsKey(key), value);
    Save();
}
std::string EnvPlayerPrefs::GetString(std::string_view key, std::string_view fallback) {
    return PlayerPrefs().GetString(GetPrefsKey(key), fallback);
}
void EnvPlayerPrefs::SetString(std::string_view key, std::string_view value) {
    PlayerPrefs().SetString(GetPrefsKey(key), value);
    Save();
}

// Only logs. GetObject then returns null, and the damaged text stays stored until it is
// overwritten.
void EnvPlayerPrefs::ReportDamage(std::string_view key, const std::exception& error) {
    Engine::Log(Engine::LogLevel::Error, "The preference " + std::string(key) + " can't be read: " + error.what());
}

void ConsumableLoadouts::Describe(Engine::Fields& fields) {
    fields("Missiles", missiles)("Countermeasures", countermeasures)("Enhancements", enhancements);
}

}  // namespace Stratolance
