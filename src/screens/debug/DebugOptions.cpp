/*
 * Builds the rows of the developer console, where a row carries functions that read and change a
 * value at the moment they are called. DebugConsoleOptions puts the list together from small row
 * builders. Their lambdas refer to the cheat data, the settings, the services and the app, so
 * those have to outlive the rows. Hidden canvases and the leaderboard sizes live in debugState,
 * apart from the rows, so a newly built list still shows them. The leaderboard buttons put
 * invented entries into the caches without going through a requestor.
 */
#include "screens/debug/DebugOptions.h"

#include "core/IAppDelegate.h"
#include "core/preferences/Settings.h"
#include "data/RemoteConfigCollection.h"
#include "data/events/ArmsRaceData.h"
#include "engine/base/Uuid.h"
#include "engine/ui/Canvas.h"
#include "libs/localization/ui/LocalizationWrapper.h"
#include "libs/remotelog/HarroLogger.h"
#include "match/control/debug/CheatData.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/chat/ChatClient.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "protocol/social/leaderboard.pb.h"
#include "screens/hangar/scene/SetHangarLightingBasedOnTime.h"
#include "screens/reminders/ReminderController.h"

namespace Stratolance {
namespace {

// The option's index stands for the value: false or true from get becomes 0 or 1, which picks
// "Off" or "On", and choosing option 1 calls set with true. The row stores no value itself, so a
// change made elsewhere shows at the next read.
SettingRowData DebugSwitch(const char* name, std::function<bool()> get, std::function<void(bool)> set) {
    return {name, {"Off", "On"}, [get] { return int(get()); }, [set](int option) { set(option == 1); }};
}
// Keeps a reference to the flag, not a copy, so the flag has to outlive the row.
SettingRowData DebugSwitch(const char* name, bool& flag) {
    return DebugSwitch(name, [&flag] { return flag; }, [&flag](bool on) { flag = on; });
}
SettingRowData DebugSwitch(const char* name, const Setting<bool>& setting) {
    return DebugSwitch(name, [&setting] { return setting.Get(); }, [&setting](bool on) { setting = on; });
}

// Offers a fixed list of values for number, which has to outlive the row. With the values {3, 50,
// 200} and a number of 50 the selected index is 1, and choosing option 2 sets the number to 200.
SettingRowData DebugNumber(const char* name, int& number, std::vector<int> values) {
    SettingRowData row{name, {}, {}, {}};
    for (int value : values) row.options.push_back(std::to_string(value));
    row.selected = [&number, values] {
        const auto found = std::ranges::find(values, number);
        // A number that isn't in the list, such as 7, selects nothing and stays as it is until an
        // option is chosen.
        return found == values.end() ? -1 : int(found - values.begin());
    };
    row.choose = [&number, values](int option) { number = values[size_t(option)]; };
    return row;
}

/// Returns a row that shows a value but can't change it.
SettingRowData DebugFact(const char* name, const std::string& value) {
    return {name, {value}, [] { return 0; }, [](int) {}};
}

/// What the options have set in this run of the game.
struct DebugState {
    MockLeaderboards boards;
    /// The canvases that ShowInterface has hidden.
    std::vector<Engine::Ref<Engine::Canvas>> hidden;
};
const Engine::WorldLocal<DebugState> debugState;

constexpr const char* CountryCodes[] = {
    "EN", "RU", "DK", "SG", "CZ", "SI", "US", "KR", "LY", "JP", "NZ", "BS", "AU", "CL", "CF", "IN", "CN",
    "EE", "BM", "GE", "GQ", "AT", "TD", "BN", "AR", "CD", "SD", "BR", "PL", "BZ", "MT", "NP", "BY", "us",
    "EG", "SB", "SA", "PW", "DE", "BO", "TW", "FM", "TT", "CA", "SK", "LT", "PR", "JM", "FR", "FJ", "LV",
    "BB", "MX", "AG", "FI", "EC", "KG", "AO", "IE", "GY", "AM", "BD", "SX", "PA", "AF", "UA", "ZA", "ES",
    "PT", "NO", "IL", "BA", "BG", "IT", "GB", "TR", "MA", "AL", "HR", "IV", "GD", "BE", "DZ", "AZ"};

std::string AnyCountryCode() {
    // The bound follows the size of the list, so codes can be added or removed without a change
    // here.
    return CountryCodes[Engine::World::Current().Randoms().Range(0, int(std::size(CountryCodes)))];
}

/// Puts the player's own entry at its position, or at the end if there are fewer players.
template <class Entry, class Make>
std::vector<Entry> FillBoard(const MockLeaderboards& board, const Entry& own, Make make) {
    // With 50 players and an own position of 30 the result has 50 entries, and own is the 30th.
    // With 3 players and position 30 the loop never meets that position, so own is appended as a
    // fourth entry.
    std::vector<Entry> entries;
    for (int position = 1; position <= board.players; ++position) {
        entries.push_back(position == board.ownPosition ? own : make(position));
    }
    if (board.ownPosition > board.players) entries.push_back(own);
    return entries;
}

void AddChatOptions(std::vector<SettingRowData>& rows, ChatClient* chat) {
    // Without a chat client the row is left out, so the actions below can use the pointer without
    // a check.
    if (!chat) return;
    const auto say = [chat](const char* name, ChatTopic topic) {
        // Copies its captures, because name and topic are parameters that are gone when the button
        // is pressed. The UUID is made at each press, which tells repeated messages apart.
        return [=] { chat->SendMessage(name + Engine::NewUuid(), topic); };
    };
    rows.push_back(DebugActions("Chat", {{"Send message global", say("Global-", ChatTopic::Global)},
                                         {"Send message regional", say("Regional-", ChatTopic::Regional)}}));
}

void AddLeaderboardOptions(std::vector<SettingRowData>& rows, const ScreenServices& services) {
    // The number rows and the buttons share this object. Choosing a number changes no leaderboard
    // by itself; the next press of a button uses it.
    MockLeaderboards& boards = debugState->boards;
    rows.push_back(DebugNumber("Players In Leaderboard", boards.players, {3, 50, 200}));
    rows.push_back(DebugNumber("Players Position in Leaderboard", boards.ownPosition, {1, 30, 60}));
    rows.push_back(
        DebugActions("Mock Leaderboard", {{"Arena", [&boards, services] { boards.ShowArena(services); }},
                                          {"Arms Race", [&boards, services] { boards.ShowArmsRace(services); }}}));
}

}  // namespace

void ShowInterface(bool visible) {
    // Takes the list out of debugState and enables its canvases, even if the call is about to hide
    // them again. A second ShowInterface(false) therefore finds them enabled and records them
    // afresh, instead of losing track of them.
    for (auto& canvas : std::exchange(debugState->hidden, {})) {
        if (canvas) canvas->SetEnabled(true);
    }
    if (visible) return;
    for (Engine::Canvas* canvas : Engine::World::Current().FindAll<Engine::Canvas>()) {
        // A canvas that is already off isn't recorded, so showing the UI again later leaves it
        // off.
        if (!canvas->Enabled()) continue;
        canvas->SetEnabled(false);
        debugState->hidden.emplace_back(canvas);
    }
}

SettingRowData DebugActions(std::string name, std::vector<std::pair<std::string, std::function<void()>>> actions) {
    // Buttons have no current value, so no option is ever selected.
    SettingRowData row{std::move(name), {}, [] { return -1; }, {}};
    // Copies the names before the next statement moves the actions away. Both lists keep the same
    // order, so the index of an option is also the index of its action.
    for (auto& action : actions) row.options.push_back(action.first);
    row.choose = [actions = std::move(actions)](int option) { actions[size_t(option)].second(); };
    return row;
}

void MockLeaderboards::ShowArena(const ScreenServices& services) const {
    const ArenaInfo* arena = services.caches.arena->ArenaInfo();
    const ArenaPlayerEntry* local = services.caches.arena->LocalPlayer();
    // Needs both a cached arena and the local player in it. If either is absent, the cache stays
    // as it is.
    if (!arena || !local) return;
    // Works on a copy in which just the ranking is replaced, so the arena's other data goes back
    // into the cache unchanged.
    ArenaInfo filled = *arena;
    filled.ranking = FillBoard(*this, ArenaPlayerEntry(*local, ownPosition), [](int position) {
        ArenaPlayerEntry entry;
        entry.id = Engine::NewUuid();
        entry.name = "pilot_" + std::to_string(position);
        entry.countryCode = AnyCountryCode();
        entry.position = position;
        return entry;
    });
    services.caches.arena->UpdateCache(std::move(filled));
}

void MockLeaderboards::ShowArmsRace(const ScreenServices& services) const {
    const MetagamePlayerCache& player = *services.caches.player;
    const auto entryAt = [this](int position, const std::string& id, const std::string& name,
                                const std::string& country) {
        protos::PlayerEntry entry;
        entry.set_player_id(id);
        entry.set_name(name);
        entry.set_country_code(country);
        entry.set_position(position);
        // The score falls by one with each position and stops at 0. With 50 players the first gets
        // 49 and the last 0; an own position of 30 among 3 players gives 0 instead of -27.
        entry.set_score(std::max(0, players - position));
        return entry;
    };
    const protos::PlayerEntry own = entryAt(ownPosition, player.PlayerId(), player.Name(), player.CountryCode());
    // The player's entry goes in twice: as the board's own player and, through FillBoard, among
    // the leaders.
    protos::PlayerLeaderboard board;
    *board.mutable_player() = own;
    for (protos::PlayerEntry& entry : FillBoard(*this, own, [&](int position) {
             return entryAt(position, Engine::NewUuid(), "pilot_" + std::to_string(position), AnyCountryCode());
         })) {
        *board.add_leaders() = std::move(entry);
    }
    services.caches.leaderboards->UpdateCache(LeaderboardType::ArmsRace, board);
}

std::vector<SettingRowData> DebugConsoleOptions(const ScreenServices& services, IAppDelegate& app) {
    Match::CheatData& cheats = Match::CheatData::Instance();
    // DebugReloadRemoteConfigs restarts the game, because each start loads the configuration.
    std::vector<SettingRowData> rows{DebugActions("DebugReloadRemoteConfigs", {{"Run", [&app] { app.RestartGame(); }}}),
                                     DebugSwitch(
                                         "UI Enabled", [] { return debugState->hidden.empty(); }, ShowInterface),
                                     DebugSwitch("ToggleTerrain", cheats.loadTerrain),
                                     DebugSwitch("ToggleJetDebugText", cheats.showJetDebugText),
                                     DebugSwitch("ToggleTargetSphere", cheats.showTargetSphere),
                                     DebugSwitch("InvertYAxis", Settings::InvertYAxis),
                                     DebugSwitch("SpringLever", Settings::SpringThrustLever),
                                     DebugSwitch("AutoAccelerometerCalibration", Settings::AutoCalibrateGyro)};
    // Without an instance there is no row. The lambdas test the reference again on each call,
    // since the row can be used long after this check. The option's index is passed on as the
    // variant, so the names have to stay in the order of the variant numbers.
    if (const Engine::Ref<SetHangarLightingBasedOnTime> light = SetHangarLightingBasedOnTime::Instance()) {
        rows.push_back({"HangarLight",
                        {"Day", "Sunset", "Night"},
                        [light] { return light ? light->SceneLightVariant() : -1; },
                        [light](int variant) {
                            if (light) light->SetSceneLightVariant(variant);
                        }});
    }
    // Makes the action for one language. The restart is handed over as a callback and not called
    // here, so SetSelectedLanguage determines when it runs.
    const auto speak = [&app](const char* language) {
        return [&app, language] { LocalizationWrapper::SetSelectedLanguage(language, [&app] { app.RestartGame(); }); };
    };
    // The language is read once, while the rows are built, so the text doesn't follow later
    // changes.
    rows.push_back(DebugFact("Current Language", LocalizationWrapper::GetInitializeSelectedLanguage()));
    rows.push_back(DebugActions("Set Language", {{"en-US", speak("en-US")}, {"pt-BR", speak("pt-BR")}}));
    rows.push_back(DebugNumber("Trial Index", cheats.trialIndex, {-1, 0, 5}));
    // Reads the flag through the arms race cache but writes it to the configuration. The setter
    // notifies no observers; the next row does that.
    rows.push_back(DebugSwitch(
        "Enable New Arms Race View", [&services] { return services.caches.armsRace->EnableNewView(); },
        [configs = &services.configs](bool on) { configs->ArmsRaceData().ArmsRaceConfig().enableNewView = on; }));
    rows.push_back(DebugActions("Force New Arms Race View Refresh",
                                {{"Run", [&services] { services.caches.armsRace->NotifyObservers(); }}}));
    rows.push_back(DebugFact("Session ID", Dravo::HarroLogger::SessionId()));
    AddChatOptions(rows, services.chat);
    AddLeaderboardOptions(rows, services);
    rows.push_back(DebugActions("Offer Reminder", {{"Run", ReminderController::ExecuteOfferReminder}}));
    // The last row needs the store requestor, so the list ends here if there are no requestors.
    if (!services.requestors) return rows;
    rows.push_back(
        DebugActions("Invalidate Store Cache", {{"Run", [&services] {
                                                     // Drops the old items first and then asks for the
                                                     // store's content.
                                                     services.caches.purchasableItems->InvalidateAndRemoveItems();
                                                     services.requestors->store->GetStoreContent();
                                                 }}}));
    return rows;
}

}  // namespace Stratolance
