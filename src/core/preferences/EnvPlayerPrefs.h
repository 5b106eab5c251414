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

/// A small value that is stored on this device. Use it like a variable:
///     if (!EnvPlayerPrefs::ChatDisclaimerSeen) EnvPlayerPrefs::ChatDisclaimerSeen = true;
/// An assignment saves the value to disk before it returns. T is bool, int, int64_t or std::string.
template <class T>
class Preference {
public:
    /// Selects which stored numbers a bool reads as true. The game itself writes 1.
    enum class Truth { One, Positive, NotZero };

    /// The environment's prefix is added to the key, except if it is raw. Changes of raw keys are only saved to disk
    /// together with the next change of another preference, or when the program ends.
    constexpr explicit Preference(const char* key, int fallback = 0, bool raw = false)
        : key(key), fallback(fallback), raw(raw) {}
    constexpr Preference(const char* key, Truth truth) : key(key), truth(truth) {}

    T Get() const;
    operator T() const { return Get(); }
    const Preference& operator=(const T& value) const;
    /// Returns the key without the environment's prefix.
    constexpr std::string_view Key() const { return key; }

private:
    std::string StoredKey() const;

    const char* key;
    int fallback = 0;
    bool raw = false;
    Truth truth = Truth::One;
};

/// Ids of the consumables that the player takes into a match.
struct ConsumableLoadouts {
    std::vector<std::string> missiles, countermeasures, enhancements;

    void Describe(Engine::Fields& fields);
};

/// All values that the game stores on this device between sessions. Values that can't be read are treated as missing.
/// Use it only on the main thread.
class EnvPlayerPrefs {
public:
    /// Largest number of days since the account's creation for which an attribution event was sent.
    static constexpr Preference<int> LastDSI{"adjust.lastDSI"};
    static constexpr Preference<bool> JoinClan{"adjust.joinClan"};
    static constexpr Preference<bool> InviteFriend{"adjust.inviteFriend"};
    static constexpr Preference<int64_t> LastSeenChatMessageTimestamp{"chat.lastSeenChatMessageTimestamp"};
    static constexpr Preference<bool> ChatDisclaimerSeen{"chat.chatDisclaimerSeenKey"};
    /// Time at which the player may next advertise their party in the chat.
    static constexpr Preference<int64_t> PartyBroadcastCooldown{"chat.partyBroadcastCooldownKey"};
    /// Id of the player who last logged in. BelongTo sets it.
    static constexpr Preference<std::string> PlayerId{"playerId"};
    /// Id of the player who last logged in on a friend's server, a space, and the hash of that server's certificate.
    static constexpr Preference<std::string> ServerOfLogin{"serverOfLogin"};
    static constexpr Preference<bool> HasShownChangeName{"hasShownChangeName"};
    static constexpr Preference<bool> DismissedAccountSyncReminder{"dismissedAccountSyncReminderKey",
                                                                   Preference<bool>::Truth::Positive};
    /// True if the inventory also lists items that the player doesn't own.
    static constexpr Preference<bool> ShowUnownedItems{"showAllItemsKey", Preference<bool>::Truth::NotZero};
    static constexpr Preference<bool> IsHangarFirstSession{"hangar.firstSession", 1};
    static constexpr Preference<int64_t> LastConsumablesReminderTimestamp{"reminders.lastConsumablesReminder"};
    static constexpr Preference<int64_t> AvoidSlotsFullReminderTimestamp{"reminders.avoidSlotsFullReminder"};
    /// Number of successful logins on this device.
    static constexpr Preference<int> SessionCount{"reminders.sessionCountKey"};
    static constexpr Preference<bool> VisitedAccountSettings{"visitedAccountSettings",
                                                             Preference<bool>::Truth::Positive};
    static constexpr Preference<bool> FinishedOfflineTutorial{"tutorial.finishedOfflineTutorial"};
    static constexpr Preference<std::string> PlayerOnboardingVersion{"tutorial.playerOnboardingVersion"};
    /// Encoded result of a match that the server hasn't received yet. MetagameLocalMatchRequestor reports it.
    static constexpr Preference<std::string> UnreportedMatch{"unreportedMatch"};

    static constexpr Preference<bool> WonLastBattle{"wonLastBattle", 0, true};
    static constexpr Preference<int> TimesDisplayedRatingView{"ratingViewDisplayedTimes", 0, true};
    static constexpr Preference<int> TimesDisplayedAccountSyncView{"displayedAccountSyncView", 0, true};
    static constexpr Preference<int> TimesDisplayedFirstPurchaseBonusView{"displayedFirstPurchaseRewardView", 0, true};
    static constexpr Preference<int64_t> JetRushPopupLastEventStartTimeDisplayed{
        "jetRushPopupLastEventStartTimeDisplayed", 0, true};
    static constexpr Preference<int64_t> BattleRushPopupLastEventStartTimeDisplayed{
        "battleRushPopupLastEventStartTimeDisplayed", 0, true};
    static constexpr Preference<int64_t> SupplyRushPopupLastEventStartTimeDisplayed{
        "supplyRushPopupLastEventStartTimeDisplayed", 0, true};
    static constexpr Preference<int64_t> QuestLastDateSeen{"questsLastDate", 0, true};
    static constexpr Preference<int64_t> InboxLastDateSeen{"inboxLastDate", 0, true};

    /// Call it after each login. If another account was used before, puts aside its loadout, its last game mode, its
    /// unreported match and the time until which its chat was read, and restores those of this account. Also resets
    /// HasShownChangeName. All other values belong to the device and stay.
    static void BelongTo(const std::string& playerId);

    static std::optional<ConsumableLoadouts> GetConsumableLoadouts() { return GetObject<ConsumableLoadouts>(Loadouts); }
    static void SetConsumableLoadouts(const ConsumableLoadouts& value) { SetObject(Loadouts, value); }

    using Names = Engine::OrderedMap<std::string, std::string>;
    /// Names of the muted players by player id.
    static Names GetMutedPlayers() { return GetObject<Names>("settings.mutedPlayers").value_or(Names()); }
    static void SetMutedPlayers(const Names& value) { SetObject("settings.mutedPlayers", value); }

    using Ids = std::vector<std::string>;
    static Ids GetSeenOffers() { return GetObject<Ids>("offers.seenOffers").value_or(Ids()); }
    static void SetSeenOffers(const Ids& value) { SetObject("offers.seenOffers", value); }

    static int64_t GetReminderLastSeenEpoch(std::string_view reminder) { return GetLong(ReminderKey(reminder)); }
    static void SetReminderLastSeenTimestamp(std::string_view reminder, int64_t seconds) {
        SetLong(ReminderKey(reminder), seconds);
    }
    /// JSON text whose format only the caller knows.
    static std::string GetOfferReminderLastSeenEpoch() { return GetString(ReminderKey("OffersLastSeenAt")); }
    static void SetOfferReminderLastSeenTimestamp(std::string_view text) {
        SetString(ReminderKey("OffersLastSeenAt"), text);
    }

    /// Key of the online game mode that was played last, and the player's team in it.
    template <class Team>
    static std::pair<std::string, Team> GetLastPlayedGameMode() {
        return {GetString(LastGameMode), GetEnum(LastTeam, Team())};
    }
    template <class Team>
    static void SetLastPlayedGameMode(std::string_view key, Team team) {
        SetString(LastGameMode, key);
        SetString("gamemodes.lastPlayed.matchType", "Online");
        SetEnum(LastTeam, team);
    }

    // Values by key, for everything that has no named preference above. The environment's prefix is added to the key,
    // and setters save to disk before they return.

    static std::string GetPrefsKey(std::string_view key);
    static std::string GetEnvironment();
    static bool HasKey(std::string_view key);
    static void DeleteKey(std::string_view key);
    static void Save();
    /// Deletes all preferences, including raw keys.
    static void ResetEnvironment();

    static int GetInt(std::string_view key, int fallback = 0);
    static void SetInt(std::string_view key, int value);
    static int64_t GetLong(std::string_view key, int64_t fallback = 0);
    static void SetLong(std::string_view key, int64_t value) { SetString(key, std::to_string(value)); }
    static float GetFloat(std::string_view key, float fallback = 0);
    static void SetFloat(std::string_view key, float value);
    static std::string GetString(std::string_view key, std::string_view fallback = {});
    static void SetString(std::string_view key, std::string_view value);

    /// Enums are stored by name. Numbers are read, too.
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

    /// Objects are stored as JSON. Returns null if the value is missing or can't be read.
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
    static constexpr std::string_view Loadouts = "consumablesLoadout", LastGameMode = "gamemodes.lastPlayed",
                                      LastTeam = "gamemodes.lastPlayed.team";

    static std::string ReminderKey(std::string_view reminder);
    static void ReportDamage(std::string_view key, const std::exception& error);
};

}  // namespace Stratolance
