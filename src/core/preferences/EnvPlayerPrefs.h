#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Format.h"
#include "engine/base/Json.h"

namespace Stratolance {

enum class EnvironmentType { Production, Staging, Local };

/// A small value kept for the player on this device. It reads and changes like a variable:
///     if (!EnvPlayerPrefs::ChatDisclaimerSeen) EnvPlayerPrefs::ChatDisclaimerSeen = true;
/// What is assigned is on disk when the assignment returns. T: bool, int, int64_t, std::string.
template <class T>
class Preference {
public:
    /// Which stored numbers make a bool true; 1 is what the game writes.
    enum class Truth { One, Positive, NotZero };

    constexpr explicit Preference(const char* key, int fallback = 0, bool raw = false)
        : key(key), fallback(fallback), raw(raw) {}
    constexpr Preference(const char* key, Truth truth) : key(key), truth(truth) {}

    T Get() const;
    operator T() const { return Get(); }
    const Preference& operator=(const T& value) const;

private:
    std::string StoredKey() const;

    const char* key;
    int fallback = 0;
    bool raw = false;
    Truth truth = Truth::One;
};

/// Whether a preference's key is stored with the environment's prefix. Changes of raw keys reach the disk with the next
/// change of another preference, or when the program ends.
enum class KeyForm { Prefixed, Raw };

/// Marks stored values as the player's rather than the device's: EnvPlayerPrefs::BelongTo deletes all keys that begin
/// with this one when another player logs in. Only for static objects.
struct PlayerKey {
    explicit PlayerKey(const char* key, KeyForm form = KeyForm::Prefixed);
    operator std::string_view() const { return key; }

    const char* key;
    KeyForm form;
};

/// A preference of the player. Other preferences belong to the device and stay when another player logs in.
template <class T>
class PlayerPreference : public Preference<T> {
public:
    explicit PlayerPreference(const char* key, KeyForm form = KeyForm::Prefixed)
        : Preference<T>(key, 0, form == KeyForm::Raw), playerKey(key, form) {}
    PlayerPreference(const char* key, typename Preference<T>::Truth truth)
        : Preference<T>(key, truth), playerKey(key) {}
    using Preference<T>::operator=;

private:
    PlayerKey playerKey;
};

/// The ids of the consumables that a player takes along.
struct ConsumableLoadouts {
    std::vector<std::string> missiles, countermeasures, enhancements;

    void Describe(Engine::Fields& fields);
};

/// What the game remembers between sessions for the player on this device. A value that can't be read counts as
/// missing. Main thread only.
class EnvPlayerPrefs {
public:
    /// Days since the installation whose attribution event was sent.
    static constexpr Preference<int> LastDSI{"adjust.lastDSI"};
    static constexpr Preference<bool> JoinClan{"adjust.joinClan"};
    static constexpr Preference<bool> InviteFriend{"adjust.inviteFriend"};
    static inline const PlayerPreference<int64_t> LastSeenChatMessageTimestamp{"chat.lastSeenChatMessageTimestamp"};
    static constexpr Preference<bool> ChatDisclaimerSeen{"chat.chatDisclaimerSeenKey"};
    /// When the next invitation to a party may go to the chat.
    static constexpr Preference<int64_t> PartyBroadcastCooldown{"chat.partyBroadcastCooldownKey"};
    /// Set by BelongTo.
    static constexpr Preference<std::string> PlayerId{"playerId"};
    static inline const PlayerPreference<bool> HasShownChangeName{"hasShownChangeName"};
    static inline const PlayerPreference<bool> DismissedAccountSyncReminder{"dismissedAccountSyncReminderKey",
                                                                            Preference<bool>::Truth::Positive};
    /// Whether the inventory also lists what the player doesn't own.
    static constexpr Preference<bool> ShowUnownedItems{"showAllItemsKey", Preference<bool>::Truth::NotZero};
    static constexpr Preference<bool> IsHangarFirstSession{"hangar.firstSession", 1};
    static inline const PlayerPreference<int64_t> LastConsumablesReminderTimestamp{"reminders.lastConsumablesReminder"};
    static inline const PlayerPreference<int64_t> AvoidSlotsFullReminderTimestamp{"reminders.avoidSlotsFullReminder"};
    /// Successful logins on this device.
    static inline const PlayerPreference<int> SessionCount{"reminders.sessionCountKey"};
    static inline const PlayerPreference<bool> VisitedAccountSettings{"visitedAccountSettings",
                                                                      Preference<bool>::Truth::Positive};
    static constexpr Preference<bool> FinishedOfflineTutorial{"tutorial.finishedOfflineTutorial"};
    static constexpr Preference<std::string> PlayerOnboardingVersion{"tutorial.playerOnboardingVersion"};

    static inline const PlayerPreference<bool> WonLastBattle{"wonLastBattle", KeyForm::Raw};
    static constexpr Preference<int> TimesDisplayedRatingView{"ratingViewDisplayedTimes", 0, true};
    static inline const PlayerPreference<int> TimesDisplayedAccountSyncView{"displayedAccountSyncView", KeyForm::Raw};
    static inline const PlayerPreference<int> TimesDisplayedFirstPurchaseBonusView{"displayedFirstPurchaseRewardView",
                                                                                   KeyForm::Raw};
    static inline const PlayerPreference<int64_t> JetRushPopupLastEventStartTimeDisplayed{
        "jetRushPopupLastEventStartTimeDisplayed", KeyForm::Raw};
    static inline const PlayerPreference<int64_t> BattleRushPopupLastEventStartTimeDisplayed{
        "battleRushPopupLastEventStartTimeDisplayed", KeyForm::Raw};
    static inline const PlayerPreference<int64_t> SupplyRushPopupLastEventStartTimeDisplayed{
        "supplyRushPopupLastEventStartTimeDisplayed", KeyForm::Raw};
    static inline const PlayerPreference<int64_t> QuestLastDateSeen{"questsLastDate", KeyForm::Raw};
    static inline const PlayerPreference<int64_t> InboxLastDateSeen{"inboxLastDate", KeyForm::Raw};

    /// Sets the player who uses this device from now on. If it was another one before, every PlayerPreference and
    /// PlayerKey is reset; settings and finished tutorials stay.
    static void BelongTo(const std::string& playerId);

    static std::optional<ConsumableLoadouts> GetConsumableLoadouts() { return GetObject<ConsumableLoadouts>(Loadouts); }
    static void SetConsumableLoadouts(const ConsumableLoadouts& value) { SetObject(Loadouts, value); }

    using Names = Engine::OrderedMap<std::string, std::string>;
    /// Names by player id.
    static Names GetMutedPlayers() { return GetObject<Names>("settings.mutedPlayers").value_or(Names()); }
    static void SetMutedPlayers(const Names& value) { SetObject("settings.mutedPlayers", value); }

    using Ids = std::vector<std::string>;
    static Ids GetSeenOffers() { return GetObject<Ids>(SeenOffers).value_or(Ids()); }
    static void SetSeenOffers(const Ids& value) { SetObject(SeenOffers, value); }

    static int64_t GetReminderLastSeenEpoch(std::string_view reminder) { return GetLong(ReminderKey(reminder)); }
    static void SetReminderLastSeenTimestamp(std::string_view reminder, int64_t seconds) {
        SetLong(ReminderKey(reminder), seconds);
    }
    /// The text is the caller's own JSON.
    static std::string GetOfferReminderLastSeenEpoch() { return GetString(ReminderKey("OffersLastSeenAt")); }
    static void SetOfferReminderLastSeenTimestamp(std::string_view text) {
        SetString(ReminderKey("OffersLastSeenAt"), text);
    }

    /// The key of the online game mode played last, and the side.
    template <class Team>
    static std::pair<std::string, Team> GetLastPlayedGameMode() {
        return {GetString(LastGameMode), GetEnum("gamemodes.lastPlayed.team", Team())};
    }
    template <class Team>
    static void SetLastPlayedGameMode(std::string_view key, Team team) {
        SetString(LastGameMode, key);
        SetString("gamemodes.lastPlayed.matchType", "Online");
        SetEnum("gamemodes.lastPlayed.team", team);
    }

    // Values by key, for what has no name above. The environment's prefix is added here, and what is set is on disk
    // when the call returns.

    static std::string GetPrefsKey(std::string_view key);
    static std::string GetEnvironment();
    static bool HasKey(std::string_view key);
    static void DeleteKey(std::string_view key);
    static void Save();
    /// Forgets everything, raw keys too.
    static void ResetEnvironment();

    static int GetInt(std::string_view key, int fallback = 0);
    static void SetInt(std::string_view key, int value);
    static int64_t GetLong(std::string_view key, int64_t fallback = 0);
    static void SetLong(std::string_view key, int64_t value) { SetString(key, std::to_string(value)); }
    static float GetFloat(std::string_view key, float fallback = 0);
    static void SetFloat(std::string_view key, float value);
    static std::string GetString(std::string_view key, std::string_view fallback = {});
    static void SetString(std::string_view key, std::string_view value);

    /// Stored by name.
    template <class E>
    static E GetEnum(std::string_view key, E fallback) {
        std::string text = GetString(key);
        if (auto value = Engine::EnumFromName<E>(text)) return *value;
        auto number = Engine::ParseInteger(text);
        return number ? static_cast<E>(*number) : fallback;
    }
    template <class E>
    static void SetEnum(std::string_view key, E value) {
        std::string_view name = Engine::EnumName(value);
        SetString(key, name.empty() ? std::to_string(int(value)) : std::string(name));
    }

    /// Stored as JSON.
    template <class T>
    static std::optional<T> GetObject(std::string_view key) {
        std::string text = GetString(key);
        if (text.empty()) return std::nullopt;
        try {
            return Engine::FromJson<T>(text);
        } catch (const Engine::JsonError& error) {
            ReportDamage(key, error);
            return std::nullopt;
        }
    }
    template <class T>
    static void SetObject(std::string_view key, const T& value) {
        SetString(key, Engine::ToJsonText(value));
    }

private:
    static inline const PlayerKey Loadouts{"consumablesLoadout"}, SeenOffers{"offers.seenOffers"},
        LastGameMode{"gamemodes.lastPlayed"}, Reminders{"reminders.lastReminderTimestampKey."};

    static std::string ReminderKey(std::string_view reminder);
    static void ReportDamage(std::string_view key, const std::exception& error);
};

}  // namespace Stratolance
