/*
 * Moves an entity through named states and writes the values of the current state's clip. Play is
 * the way into a state: it binds the clip, applies time 0 and then tells the listeners. In a
 * frame, waiting triggers and parameters can change the state first; only then does the time
 * advance. Loaded definitions are shared between animators, and `current` points into them, so it
 * must not outlive `states`.
 */
#include "engine/ui/Animator.h"

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Animator> registered;

/// Cache of the content files. Animators with the same name share one.
struct KnownStates {
    std::unordered_map<std::string, std::shared_ptr<const AnimatorStates>> byName;
};
const WorldLocal<KnownStates> known;

// Stores a result even if the file is missing or broken, so that the problem is logged once per
// name and not again for each animator. Such animators get empty or partly read states.
std::shared_ptr<const AnimatorStates> StatesNamed(const std::string& name) {
    auto& states = known->byName[name];
    if (states) return states;
    auto read = std::make_shared<AnimatorStates>();
    std::string path = "animations/" + name;
    try {
        if (!name.empty() && TemplateExists(path)) {
            ReadJson(ContentJson(path), *read);
        } else if (!name.empty()) {
            Log(LogLevel::Warning, "there is no content file " + path + ".json");
        }
    } catch (const std::exception& error) {
        Log(LogLevel::Error, path + ".json: " + error.what());
    }
    return states = std::move(read);
}
}  // namespace

void Animator::Load() {
    if (!states) states = StatesNamed(animation);
}

void Animator::SetStates(AnimatorStates value) {
    // Points into the old definitions, which the next line may free.
    current = nullptr;
    states = std::make_shared<AnimatorStates>(std::move(value));
    if (IsActiveAndEnabled() && !states->start.empty()) Play(states->start);
}

void Animator::SetTrigger(std::string_view name) {
    if (std::find(triggers.begin(), triggers.end(), name) == triggers.end()) triggers.emplace_back(name);
}
void Animator::SetFloat(std::string_view name, float value) {
    parameters[std::string(name)] = value;
}
float Animator::GetFloat(std::string_view name) const {
    auto value = parameters.Find(name);
    return value ? *value : 0;
}

void Animator::Play(std::string_view name) {
    Load();
    state = name;
    current = states->states.Find(name);
    time = 0;
    // An undefined state binds an empty clip, so the previous clip stops and its last values stay.
    player.Bind(current ? current->clip : AnimationClip(), Owner());
    player.Apply(0);
    // Comes last, because a listener may call Play or SetStates itself.
    OnStateEntered(state);
}

float Animator::Progress() const {
    float length = current ? current->clip.Length() : 0;
    return length <= 0 ? 1 : Clamp01(time / length);
}

bool Animator::Allows(const AnimatorStates::Transition& transition) const {
    if (!transition.from.empty() && transition.from != state) return false;
    return std::all_of(transition.when.begin(), transition.when.end(),
                       [this](auto& condition) { return GetFloat(condition.first) == condition.second; });
}

void Animator::FollowTriggers() {
    // Keeps the transitions alive if a listener called by Play replaces the states.
    auto keep = states;
    // Triggers that are set from here on, by listeners or by the loop, wait for the next frame.
    auto waiting = std::exchange(triggers, {});
    for (auto& trigger : waiting) {
        auto& transitions = keep->transitions;
        auto answers = [&](auto& transition) { return transition.on == trigger; };
        auto follows = [&](auto& transition) { return answers(transition) && Allows(transition); };
        if (auto found = std::find_if(transitions.begin(), transitions.end(), follows); found != transitions.end()) {
            Play(found->to);
        } else if (std::any_of(transitions.begin(), transitions.end(), answers)) {
            SetTrigger(trigger);  // waits until one of its transitions is possible
        } else {
            Play(trigger);
        }
    }
    for (auto& transition : keep->transitions) {
        // Comparing `to` with the state keeps a transition from entering its own target again in
        // every frame.
        if (transition.on.empty() && transition.to != state && Allows(transition)) return Play(transition.to);
    }
}

void Animator::Describe(Fields& fields) {
    fields("animation", animation)("speed", speed);
}

void Animator::OnEnable() {
    Load();
    // OnDisable clears the state, so enabling starts over. A state entered before that is kept.
    if (state.empty() && !states->start.empty()) Play(states->start);
}

void Animator::OnDisable() {
    state.clear();
    current = nullptr;
}

void Animator::OnFrame() {
    FollowTriggers();
    if (!current) return;
    float length = current->clip.Length();
    // Measured before the time advances, so that the end is applied once: with a length of 1, a
    // step from 0.9 to 1.1 applies 1, and the next frame writes nothing.
    bool atEnd = time >= length;
    time += GetWorld().Time().Delta() * speed;
    if (current->loops && length > 0) time = Repeat(time, length);
    if (!atEnd || current->loops) player.Apply(std::min(time, length));
    if (time >= length && !current->loops && !current->next.empty()) Play(std::string(current->next));
}

}  // namespace Engine
