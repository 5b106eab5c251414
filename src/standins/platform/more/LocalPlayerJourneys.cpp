/*
 * Moves players through the steps of journeys that come from a file, and keeps each player's place
 * in them. Evaluate takes an event and either makes the step's popup due or goes on to the next
 * step. Confirm ends a step whose popup was due. JourneysOf turns the places into the answer that
 * tells the game which events to send and which popups to show. Definitions are read anew for each
 * request while places are stored, so a stored step can lie beyond the end of a journey that was
 * shortened.
 */
#include "standins/platform/more/LocalPlayerJourneys.h"

#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/Format.h"

namespace Stratolance {
namespace {

using namespace Harrowen::Platform::Journeys;
using Engine::HttpAnswer;
using Engine::Json;

// Compares as numbers if both sides are numbers, otherwise as text. So "10" is greater than "9",
// though it would come first as text. Contains searches the text in either case, and an unknown
// comparison never holds.
bool Holds(const JourneyStepTriggerConditionConfig& condition, const Json& parameters) {
    const std::string value = TextOf(parameters, condition.Variable.c_str());
    const auto number = Engine::ParseNumber(value), target = Engine::ParseNumber(condition.TargetValue);
    const int order =
        number && target ? (*number > *target) - (*number < *target) : value.compare(condition.TargetValue);
    switch (condition.ComparisonType) {
        case JourneyComparisonType::GreaterThanOrEqual:
            return order >= 0;
        case JourneyComparisonType::LessThanOrEqual:
            return order <= 0;
        case JourneyComparisonType::Equal:
            return order == 0;
        case JourneyComparisonType::NotEqual:
            return order != 0;
        case JourneyComparisonType::GreaterThan:
            return order > 0;
        case JourneyComparisonType::LessThan:
            return order < 0;
        case JourneyComparisonType::Contains:
            return value.find(condition.TargetValue) != value.npos;
        case JourneyComparisonType::Unknown:
            break;
    }
    return false;
}

}  // namespace

std::optional<HttpAnswer> LocalPlayerJourneys::Answer(const ServiceCall& request) {
    ServiceCall call = request;
    if (!call.Is("api/v1/journeys/*/**") && !call.Is("api/v1/player/*/**") && !call.Is("api/v1/evaluate/*/**") &&
        !call.Is("api/v1/journey-instances/*/**")) {
        return std::nullopt;
    }
    // Requests carry the game's token, so they are answered without a login.
    if (!call.http.Header("Authorization").starts_with("Basic ")) return Refuse(401, "no token");
    // The login that came with the call is replaced by the id from the header, which is why this
    // method works on a copy.
    call.player = call.http.Header("Harrowen-Platform-Player-Id");
    if (call.Is("api/v1/journeys/configs")) return Configurations(call.http);
    if (call.Is("POST api/v1/evaluate/*/sync")) return Evaluate(call, call.path[3]);
    if (call.Is("api/v1/journey-instances/progress/*")) return Confirm(call.player, call.path[4]);
    // Part 3 is a player id only in the routes below. In those above it is "configs", an event or
    // "progress", so they must be handled before this check.
    if (call.path[3] != call.player) return Refuse(403, "another player's journeys");
    if (call.Is("api/v1/player/*/journeys")) return JourneysOf(call.player);
    if (!call.Is("PATCH api/v1/player/*/data")) return Refuse(404, "no such route");
    state->playerData[call.player] = call.body.value("data", Json::object());
    state.Save();
    return Reply(Json::object());
}

LocalPlayerJourneys::Journeys LocalPlayerJourneys::ReadJourneys() const {
    return ReadOwnFile<JourneyConfigs>(file).value_or(JourneyConfigs()).List;
}

// The start belongs to the journey and the end doesn't: with StartDate 100 and EndDate 200 it runs
// from second 100 to 199. An EndDate of 0 means that it has no end.
LocalPlayerJourneys::Journeys LocalPlayerJourneys::CurrentJourneys() const {
    Journeys journeys = ReadJourneys();
    const int64_t now = Engine::DateTime::SystemNow().ToUnixSeconds();
    std::erase_if(journeys, [now](const JourneyConfig& journey) {
        return journey.StartDate > now || (journey.EndDate != 0 && journey.EndDate <= now);
    });
    return journeys;
}

// Passes on the JSON from the file instead of the parsed records, so the game also gets fields
// that the records don't have. Dates aren't checked here, and ids that aren't in the file are left
// out.
HttpAnswer LocalPlayerJourneys::Configurations(const Engine::HttpCall& call) const {
    const std::vector<std::string> ids = QueryValues(call, "journey_ids");
    Json found = Json::array();
    const Json own = ReadOwnFile(file).value_or(Json::object());
    for (const Json& journey : own.value("journeyConfigs", Json::array())) {
        if (std::ranges::find(ids, TextOf(journey, "journeyId")) != ids.end()) found.push_back(journey);
    }
    return Reply({{"journeyConfigs", found}});
}

// An event moves a journey by one step at most, even if the next step waits for the same event.
HttpAnswer LocalPlayerJourneys::Evaluate(const ServiceCall& call, const std::string& event) {
    const Json parameters = call.body.value("event_parameters", Json::object());
    for (const JourneyConfig& journey : CurrentJourneys()) {
        Place& place = state->places[call.player][journey.JourneyId];
        // While a popup is due, events don't count for this journey; only Confirm moves it on.
        if (place.isDue || place.step >= int(journey.Steps.size())) continue;
        const JourneyStepConfig& step = journey.Steps[size_t(place.step)];
        if (step.TriggerEventName != event || !std::ranges::all_of(step.TriggerConditions, [&](const auto& condition) {
                return Holds(condition, parameters);
            })) {
            continue;
        }
        place.isDue = step.Popup.has_value();
        if (!place.isDue) ++place.step;
    }
    state.Save();
    return JourneysOf(call.player);
}

// Searches all journeys rather than the current ones, so a popup that was shown just before its
// journey ended can still be confirmed.
HttpAnswer LocalPlayerJourneys::Confirm(const std::string& player, const std::string& action) {
    for (const JourneyConfig& journey : ReadJourneys()) {
        Place& place = state->places[player][journey.JourneyId];
        if (!place.isDue || place.step >= int(journey.Steps.size())) continue;
        const auto& popup = journey.Steps[size_t(place.step)].Popup;
        if (!popup || popup->ActionId != action) continue;
        // Leaving out isDue resets it to false, so the next step waits for its own event.
        place = {place.step + 1};
        state.Save();
        return Reply({{"action_id", action}, {"player_id", player}});
    }
    return Refuse(404, "no such action");
}

HttpAnswer LocalPlayerJourneys::JourneysOf(const std::string& player) {
    Json events = Json::array(), actions = Json::array(), states = Json::array();
    for (const JourneyConfig& journey : CurrentJourneys()) {
        const Place& place = state->places[player][journey.JourneyId];
        const bool isOver = place.step >= int(journey.Steps.size());
        states.push_back({{"journeyId", journey.JourneyId},
                          {"state", isOver ? "STATE_FINISHED" : "STATE_PART_OF"},
                          {"currentStepIndex", place.step}});
        // A journey without steps is over at step 0 already. Below this line there is at least one
        // step, so Steps.size() - 1 can't wrap around.
        if (isOver) continue;
        // The game doesn't ask again after a popup, so it must know the event of the next step already.
        const size_t last = std::min(size_t(place.step) + (place.isDue ? 1 : 0), journey.Steps.size() - 1);
        // With three steps and a popup due at step 1, this lists the events of steps 1 and 2. At
        // step 2, the last one, it lists only that step's event.
        for (size_t i = size_t(place.step); i <= last; ++i) {
            const Json event = journey.Steps[i].TriggerEventName;
            if (std::ranges::find(events, event) == events.end()) events.push_back(event);
        }
        const JourneyStepConfig& step = journey.Steps[size_t(place.step)];
        // The popup can be missing although it is due, if the file was changed in the meantime.
        if (!place.isDue || !step.Popup) continue;
        actions.push_back({{"actionId", step.Popup->ActionId},
                           {"payload", Engine::JsonText({{"id", step.Popup->PopupId}})},
                           {"actionType", "popup"},
                           {"execute", true}});
    }
    return Reply({{"events", events}, {"actions", actions}, {"instanceStates", states}});
}

}  // namespace Stratolance
