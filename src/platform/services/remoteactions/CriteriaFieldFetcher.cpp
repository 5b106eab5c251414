/*
 * Turns one token of a criterion into an operand, choosing the source by the token's first
 * character. "!" leads to the event, random numbers, counters or system values, "~" and "*" lead
 * to the modules of the game, and other tokens are literals. Lookups that find nothing don't
 * throw; they return a default operand, mostly after a log entry or an analytics event.
 */
#include "platform/services/remoteactions/CriteriaFieldFetcher.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/base/TypeName.h"

namespace Harrowen::Platform::RemoteActions {
namespace {

CriteriaField Number(double value) {
    return {value};
}

/// Converts a member of an object. Empty for null, objects and lists.
std::optional<CriteriaField> FieldOf(const Engine::Json& value) {
    // Text is converted as in criteria, so a member "10" compares as a number.
    if (value.is_string()) return CriteriaField::Of(value.get<std::string>());
    if (value.is_boolean()) return CriteriaField{value.get<bool>()};
    if (value.is_number()) return CriteriaField{value.get<double>()};
    return std::nullopt;
}

}  // namespace

CriteriaOperand CriteriaFieldFetcher::Fetch(const std::string& token, const TriggerEvent& event) const {
    if (token.starts_with('!')) return FetchInternal(token.substr(1), event);
    if (token.starts_with('~') || token.starts_with('*')) return FetchFromGame(token, event);
    return CriteriaField::Of(token);
}

CriteriaOperand CriteriaFieldFetcher::FetchInternal(const std::string& description, const TriggerEvent& event) const {
    const size_t dot = description.find('.');
    if (dot == description.npos) return {};
    // Split at the first dot only, so the name may contain more: "counter.days.7.actions.12" gives
    // "counter" and "days.7.actions.12".
    const std::string accessor = description.substr(0, dot), name = description.substr(dot + 1);
    if (accessor == "event") return FetchParameter(name, event);
    if (accessor == "random") return FetchRandom(name);
    if (accessor == "counter") return FetchCounter(name);
    if (accessor == "system") return FetchSystem(name);
    logger.LogWarning("unknown liveops criteria accessor");
    return {};
}

CriteriaOperand CriteriaFieldFetcher::FetchParameter(const std::string& name, const TriggerEvent& event) const {
    if (const std::string* value = event.Parameters.Find(name)) return CriteriaField::Of(*value);
    analytics.SendEvent("ra:unknown-trigger-param", {{"trigger_name", event.EventName}, {"param", name}});
    // Explicitly a field without a value, so that comparisons accept it as an operand instead of
    // throwing.
    return CriteriaField();
}

CriteriaOperand CriteriaFieldFetcher::FetchRandom(const std::string& name) const {
    Engine::Random& random = Engine::World::Current().Randoms();
    if (name == "double") return Number(random.Next() / 4294967296.0);  // never 1
    if (name == "percentage") return Number(random.Range(0, 99));
    logger.LogWarning("unknown liveops criteria random field: " + name);
    return {};
}

/// Reads a name such as "days.7.actions.12".
CriteriaOperand CriteriaFieldFetcher::FetchCounter(const std::string& name) const {
    // The example reads the counter of action 12 over 7 days, through CountOverDays("12", 7) on
    // counters.Actions.
    const std::vector<std::string> parts = Engine::Split(name, ".");
    if (parts.size() != 4) return {};
    const auto window = Engine::ParseInteger<int64_t>(parts[1]);
    const bool isOfActions = parts[2] == "actions";
    std::string key = parts[3];
    if (isOfActions) {
        const auto id = Engine::ParseInteger<int64_t>(key);
        // Printing the parsed id again gives the key the form of std::to_string. A part that isn't
        // an integer leaves the key empty, which is rejected below.
        key = id ? std::to_string(*id) : "";
    }
    if (!window || key.empty() || !(isOfActions || parts[2] == "triggers")) return {};
    // With "triggers", the last part is used unchanged as the key in counters.Events.
    const CounterStorage& storage = isOfActions ? counters.Actions : counters.Events;
    if (parts[0] == "days") return Number(double(storage.CountOverDays(key, *window)));
    if (parts[0] == "sessions") return Number(double(storage.CountOverSessions(key, *window)));
    return {};
}

CriteriaOperand CriteriaFieldFetcher::FetchSystem(const std::string& name) const {
    if (name == "platform") return CriteriaField::Of("linux");
    if (name == "bundle") return CriteriaField::Of(bundleId);
    if (name == "timestamp") return Number(double(Engine::World::Current().Time().UtcNow().ToUnixSeconds()));
    logger.LogWarning("unknown liveops criteria system field: " + name);
    return {};
}

CriteriaOperand CriteriaFieldFetcher::FetchFromGame(const std::string& token, const TriggerEvent& event) const {
    const std::string description = token.substr(1);
    const ILiveOpsCriteriaFieldFetcherModule* module = GetFetcherForField(description);
    // A list comes only from FetchArray. A single field has a second chance through FetchMember if
    // the module is absent or returns nothing.
    if (token.front() == '*') {
        if (auto fields = module ? module->FetchArray(description) : std::nullopt) return std::move(*fields);
    } else {
        auto field = module ? module->Fetch(description) : std::nullopt;
        // This asks for a module again, this time with the first part of the description alone, so
        // it can succeed even if no module accepts the whole.
        if (!field) field = FetchMember(description);
        if (field) return std::move(*field);
    }
    analytics.SendEvent("ra:criteria-field-not-found", {{"field", token}, {"trigger_name", event.EventName}});
    return {};
}

std::optional<CriteriaField> CriteriaFieldFetcher::FetchMember(const std::string& description) const {
    const std::string problem = "[RemoteActions] Failed to AutoFetch field: " + description;
    const std::vector<std::string> parts = Engine::Split(description, ".");
    if (parts.size() < 2) {
        logger.LogError(problem);
        return std::nullopt;
    }
    // Stays null if no module accepts the first part or AutoFetch throws. The loop is then
    // skipped, and FieldOf returns nothing.
    Engine::Json object;
    try {
        if (const auto* module = GetFetcherForField(parts[0])) object = module->AutoFetch(parts[0]);
    } catch (const std::exception& error) {
        logger.LogError("[RemoteActions] Failed to AutoFetch field " + description + "; exception: " + error.what());
    }
    // For "player.wallet.gold", the object fetched for "player" is replaced by its member "wallet"
    // and then by "gold". A null on the way ends the walk without a log entry.
    for (size_t i = 1; i < parts.size() && !object.is_null(); ++i) {
        const auto member = object.find(parts[i]);
        if (member == object.end()) {
            logger.LogError(problem + "; for part: " + parts[i]);
            return std::nullopt;
        }
        // The member lies inside object, so it is copied before object is overwritten.
        object = Engine::Json(*member);
    }
    // The path has to end at a text, boolean or number; an object or list gives no field.
    return FieldOf(object);
}

const ILiveOpsCriteriaFieldFetcherModule* CriteriaFieldFetcher::GetFetcherForField(
    const std::string& description) const {
    std::vector<const ILiveOpsCriteriaFieldFetcherModule*> found;
    std::vector<std::string> names;
    // All modules are asked even after a match, so that a conflict can be reported with the names
    // of those involved.
    for (const auto& module : modules) {
        if (!module->CanFetchField(description)) continue;
        found.push_back(module.get());
        names.push_back(Engine::TypeName(typeid(*module)));
    }
    if (found.size() > 1) {
        analytics.SendEvent("ra:criteria-field-fetcher-conflict",
                            {{"fetchers", Engine::Join(names, ",")}, {"description", description}});
    }
    // In a conflict the first module in the order of modules wins. The pointer is still owned by
    // that list.
    return found.empty() ? nullptr : found.front();
}

}  // namespace Harrowen::Platform::RemoteActions
