#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"

/// Rules by which the live-ops service reacts to events in the game.
namespace Harrowen::Platform::RemoteActions {

struct Id {
    int id = 0;
    void Describe(Engine::Fields& fields) { fields("id", id); }
};

/// Performs the action if all criteria are met.
struct Rule {
    int id = 0;
    std::vector<Id> criteria;
    Id action;
    void Describe(Engine::Fields& fields) { fields("id", id)("criteria", criteria)("action", action); }
};

/// The rules that are checked when an analytics event is sent.
struct Trigger {
    int id = 0;
    std::string event_name;
    /// Events are ignored if this is unset, as if there were no trigger.
    std::optional<std::vector<Rule>> rules;
    void Describe(Engine::Fields& fields) { fields("id", id)("event_name", event_name)("rules", rules); }
};

struct Criteria {
    int id = 0;
    /// Values and operators, such as "!event.ScreenName", "$EQ", "HangarView".
    std::vector<std::string> operation;
    void Describe(Engine::Fields& fields) { fields("id", id)("operation", operation); }
};

struct Action {
    int id = 0;
    /// Kind of action, such as "liveops-popup".
    std::string type;
    /// JSON text with the action's parameters.
    std::string payload;
    bool composable = false;
    void Describe(Engine::Fields& fields) {
        fields("id", id)("type", type)("payload", payload)("composable", composable);
    }
};

/// All rules, as the service sends them.
struct ApiConfig {
    std::vector<Trigger> triggers;
    std::vector<Criteria> criteria;
    std::vector<Action> actions;
    void Describe(Engine::Fields& fields) { fields("triggers", triggers)("criteria", criteria)("actions", actions); }
};

}  // namespace Harrowen::Platform::RemoteActions
