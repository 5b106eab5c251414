/*
 * Plays the sounds of a world's events: Post and Play choose clips and put sounds in a list, and
 * Update carries that list forward once a frame. Continue starts a sound when its samples are
 * ready, steers its mixer voices by group, switches, parameters and distance, and drops it after
 * the last voice has ended. The mixer starts voices at Begin, so those added in one frame begin
 * together. Switches and parameters live in sources, where number 0 holds the values for all
 * objects. Banks make samples ahead of time; without them, Ready requests what is needed.
 */
#include "engine/audio/Player.h"

#include <cmath>

namespace Engine {
namespace {

/// Seconds after which a short sound is skipped if its samples aren't ready yet. Long sounds, such as the music of a
/// film, start later, at the point that they should have reached.
constexpr double TooLate = 0.4;
constexpr float LongSound = 4;
/// Seconds in which a sound that doesn't start at its beginning fades in.
constexpr float LateFadeIn = 0.1f;
/// Seconds in which the volume of a group adapts, so that a new state never causes a sudden change.
constexpr float GroupChange = 0.25f;

/// Keeps sounds from being heard with one ear only.
constexpr float WidestPan = 0.85f;
/// Distance in metres at which the low-pass filter's frequency has dropped to half.
constexpr float AirLength = 250;

}  // namespace

Audio::Player::Player(World& world)
    : world(world), random(world.Options().seed), map(SoundMap::Load()), store(world), sources{{0, {}}} {
    for (auto& [name, content] : map.groups) groups[name] = {&content};
    for (auto& [name, group] : groups) {  // the file lists parents before their children
        group.parent = groups.Find(group.content->parent);
        ShapeGroup(group, 1);
    }
    LoopSystem system{typeid(Audio), [this] { Update(); }, {}};
    InsertSystem(world.Loop(), typeid(Phase::PostLateUpdate), LoopPlace::Beginning, std::move(system));
    pausing = world.OnPause.Subscribe([this](bool paused) { speakers.Pause(paused); });
}

uint64_t Audio::Player::Add(SoundObject& object) {
    Source& source = sources[++lastId];
    source.object = &object;
    source.Look();
    return lastId;
}

Entity* Audio::Player::EntityOf(uint64_t object) const {
    auto found = sources.find(object);
    return found != sources.end() && found->second.object ? &found->second.object->Owner() : nullptr;
}

void Audio::Player::Source::Look() {
    // Without an object the last position stays, so a sound can finish where its object was.
    if (!object) return;
    everywhere = object->Everywhere();
    position = object->Owner().Position();
}

// Functions that Audio calls

void Audio::Player::Post(uint32_t id, uint64_t object, std::function<void()> onEnd) {
    auto found = map.events.find(id);
    if (found == map.events.end()) {
        if (onEnd) world.Post(std::move(onEnd));
        return;
    }
    const SoundEvent& event = found->second;
    for (Playing& one : playing) {
        auto isIt = [&](const std::string& name) { return map.sounds.Find(name) == one.sound; };
        bool named =
            (event.everywhere || one.object == object) && std::any_of(event.stop.begin(), event.stop.end(), isIt);
        auto holdsIt = [&](const std::string& name) {
            // Walks up through the parents, so stopping a group also stops the sounds of the
            // groups inside it.
            Group* group = one.group;
            while (group && groups.Find(name) != group) group = group->parent;
            return group != nullptr;
        };
        if (named || std::any_of(event.stopGroups.begin(), event.stopGroups.end(), holdsIt)) {
            Stop(one, one.sound->fadeOut);
        }
    }
    for (auto& [name, volume] : event.volumes) {
        if (Group* group = groups.Find(name)) group->volume = volume;
    }
    // Playing comes last, so an event that stops and plays the same sound doesn't stop the new
    // one.
    Play(event.play, object, std::move(onEnd));
}

void Audio::Player::Play(const std::string& name, uint64_t object, std::function<void()> onEnd) {
    const SoundDesign* sound = map.sounds.Find(name);
    auto place = sources.find(object);
    if (place == sources.end()) place = sources.find(0);
    Source& source = place->second;
    source.Look();
    Playing next{.sound = sound,
                 .object = place->first,
                 .begun = world.Time().UnscaledNow(),
                 .pitch = 1,
                 .onEnd = std::move(onEnd)};
    if (sound) {
        for (const SoundPart& part : sound->parts) {
            SoundClip* clip = ChooseClip(part, source);
            if (!clip) continue;
            float level = LevelOf(part, source);
            // A part that doesn't loop keeps the level chosen here, so at 0 it would never be
            // heard. A loop stays, because a switch can raise its level later.
            if (level > 0 || clip->loop) next.voices.push_back({&part, clip, level});
            next.endless |= clip->loop;
        }
    }
    if (next.voices.empty()) {
        if (next.onEnd) world.Post(std::move(next.onEnd));
        return;
    }
    next.group = groups.Find(sound->group);
    // The spread is in semitones: a value of 12 gives factors from 0.5 to 2.
    next.pitch = std::exp2(random.Range(-sound->pitchSpread, sound->pitchSpread) / 12);
    if (sound->limit > 0) {
        auto same = [&](const Playing& one) { return one.sound == sound && !one.stopping; };
        if (std::count_if(playing.begin(), playing.end(), same) >= sound->limit) {
            // New sounds go to the end of the list, so the first match is the oldest. With a limit
            // of 3 and three playing, it fades out while the new one takes its place.
            Stop(*std::find_if(playing.begin(), playing.end(), same), sound->fadeOut);
        }
    }
    playing.push_back(std::move(next));
}

void Audio::Player::SetSwitch(std::string_view group, std::string_view value, uint64_t object) {
    if (auto source = sources.find(object); source != sources.end()) {
        source->second.switches.insert_or_assign(std::string(group), value);
    }
}

void Audio::Player::SetParameter(std::string_view name, float value, uint64_t object) {
    if (auto source = sources.find(object); source != sources.end()) {
        source->second.parameters.insert_or_assign(std::string(name), value);
    }
}

namespace {
/// Returns an object's own value, otherwise the one for all objects. Null if neither is set.
template <class Values>
const typename Values::mapped_type* FindValue(const Values& own, const Values& all, std::string_view name) {
    auto found = own.find(name);
    if (found != own.end()) return &found->second;
    found = all.find(name);
    return found == all.end() ? nullptr : &found->second;
}
}  // namespace

const std::string* Audio::Player::SwitchOf(std::string_view group, const Source& source) const {
    return FindValue(source.switches, sources.at(0).switches, group);
}

float Audio::Player::LevelOf(const SoundPart& part, const Source& source) const {
    // A part that follows no switch plays at full level. While the switch has no value, the first
    // level in the list counts; a value that isn't listed means silence.
    if (part.follows.empty() || part.levels.empty()) return 1;
    const std::string* value = SwitchOf(part.follows, source);
    if (!value) return part.levels.begin()->second;
    const float* level = part.levels.Find(*value);
    return level ? *level : 0;
}

float Audio::Player::Follow(const std::vector<ParameterCurve>& curves, const Source& source) const {
    float factor = 1;
    for (const ParameterCurve& curve : curves) {
        const float* value = FindValue(source.parameters, sources.at(0).parameters, curve.parameter);
        if (value) factor *= curve.At(*value);
    }
    return factor;
}

SoundClip* Audio::Player::ChooseClip(const SoundPart& part, const Source& source) {
    if (part.clips.empty()) return nullptr;
    // The number of clips stands for "no last clip", as no index equals it. The memory belongs to
    // the part, so all objects share it.
    size_t& last = lastClips.try_emplace(&part, part.clips.size()).first->second;
    size_t choice = size_t(random.Range(0, int(part.clips.size())));
    if (choice == last && part.clips.size() > 1) choice = (choice + 1) % part.clips.size();
    last = choice;

    std::string name = part.clips[choice];
    // Puts switch values in place of names in braces: "step_{ground}" becomes "step_snow" if the
    // switch ground is snow. A part whose switch has no value gets no clip, and Play leaves it
    // out.
    for (size_t open; (open = name.find('{')) != name.npos;) {
        size_t close = name.find('}', open);
        if (close == name.npos) return nullptr;
        const std::string* value = SwitchOf(name.substr(open + 1, close - open - 1), source);
        if (!value) return nullptr;
        name.replace(open, close - open + 1, *value);
    }
    return store.Find(name);
}

// Banks

std::vector<SoundClip*> Audio::Player::ClipsOf(const std::vector<std::string>& bank) {
    std::vector<SoundClip*> clips;
    for (const std::string& name : bank) {
        const SoundDesign* sound = map.sounds.Find(name);
        if (!sound) continue;
        for (const SoundPart& part : sound->parts) {
            // The switch values aren't known yet, so the text before the first brace is looked up:
            // "step_{ground}" asks for "step_".
            for (const std::string& clip : part.clips) store.FindAll(clip.substr(0, clip.find('{')), clips);
        }
    }
    return clips;
}

Task<BankResult> Audio::Player::LoadBank(std::string name) {
    const auto* bank = map.banks.Find(name);
    if (!bank) co_return BankResult::Failed;
    // The name is entered before the wait, so a second call in the meantime returns AlreadyLoaded.
    // It stays entered even if some clips fail.
    if (!banks.insert(name).second) co_return BankResult::AlreadyLoaded;
    if (!speakers.CanBeHeard()) co_return BankResult::Success;
    std::vector<Task<>> making;
    for (SoundClip* clip : ClipsOf(*bank)) making.push_back(store.Make(*clip));
    try {
        co_await WhenAll(std::move(making));
    } catch (const std::exception&) {
        co_return BankResult::PartialSuccess;
    }
    co_return BankResult::Success;
}

void Audio::Player::UnloadBank(std::string_view name) {
    auto loaded = banks.find(name);
    if (loaded == banks.end()) return;
    banks.erase(loaded);
    // Voices that are playing hold their own shared pointer, so they go on. Ready requests the
    // samples again when a clip is next needed.
    for (SoundClip* clip : ClipsOf(*map.banks.Find(name))) clip->samples.reset();
}

// Every frame

void Audio::Player::Update() {
    speakers.KeepOpen(world.Time().UnscaledNow());
    if (speakers.Connected() && !std::exchange(fillsFiles, true)) store.FillFiles();
    PassTime();
    float seconds = world.Time().UnscaledDelta();
    // Uses the sounding flags of the last frame, so it must run before the next loop clears them
    // and Continue sets them again.
    for (auto& [name, group] : groups) ShapeGroup(group, seconds);
    for (auto& [name, group] : groups) group.sounding = false;
    // MustWait searches the whole list, which erase_if rearranges while it runs, so the answers
    // are gathered beforehand. A sound that waits for another therefore starts at the earliest in
    // the frame after that one has left the list.
    for (Playing& one : playing) one.waiting = MustWait(one);
    // The callbacks of sounds that have ended may start new ones, so they run after the loop.
    std::vector<std::function<void()>> ended;
    std::erase_if(playing, [&](Playing& one) {
        if (Continue(one)) return false;
        if (one.onEnd) ended.push_back(std::move(one.onEnd));
        return true;
    });
    mixer.Begin();
    for (auto& onEnd : ended) world.Post(std::move(onEnd));
    if (sources.size() >= tooManySources) ForgetDeadSources();
}

void Audio::Player::ForgetDeadSources() {
    std::erase_if(sources, [&](auto& entry) {
        auto uses = [&](const Playing& one) { return one.object == entry.first; };
        // Continue looks up its source with at, so one that a sound still uses must stay, even
        // without an object.
        return entry.first != 0 && !entry.second.object && std::none_of(playing.begin(), playing.end(), uses);
    });
    tooManySources = sources.size() * 2 + 64;
}

void Audio::Player::PassTime() {
    // While the speakers play, the mixer isn't advanced from here. Otherwise it must be, or sounds
    // would never end and their callbacks never run.
    if (speakers.IsPlaying()) return;
    owedFrames += double(world.Time().UnscaledDelta()) * Mixer::Rate;
    int frames = int(owedFrames);
    owedFrames -= frames;
    if (tape) {
        tape->resize(tape->size() + size_t(frames) * 2);
        mixer.Render(tape->data() + tape->size() - size_t(frames) * 2, frames);
    } else {
        mixer.Skip(frames);
    }
}

void Audio::Player::ShapeGroup(Group& group, float seconds) {
    // Volumes multiply and the lowest low-pass frequency wins, over the group itself, its states
    // and its parent. The parent must be shaped first, as its current values are used.
    const SoundGroup& content = *group.content;
    SoundGroup::Shape aim = content.shape;
    aim.volume *= group.volume;
    auto add = [&](const SoundGroup::Shape& shape) {
        aim.volume *= shape.volume;
        aim.lowPass = std::min(aim.lowPass, shape.lowPass);
    };
    for (auto& [state, shapes] : content.states) {
        const std::string* value = SwitchOf(state, sources.at(0));
        if (const SoundGroup::Shape* shape = value ? shapes.Find(*value) : nullptr) add(*shape);
    }
    const Group* speaker = groups.Find(content.yieldsTo);
    if (speaker && speaker->sounding && speaker->volume > 0) aim.volume *= content.yielding;
    if (group.parent) add(group.parent->now);
    // Covers a share of the remaining distance: a frame of 0.05 s closes a fifth of it. The limit
    // of 1 keeps a long frame from overshooting.
    float step = std::min(seconds / GroupChange, 1.0f);
    group.now.volume += (aim.volume - group.now.volume) * step;
    group.now.lowPass += (aim.lowPass - group.now.lowPass) * step;
}

bool Audio::Player::Continue(Playing& one) {
    Source& source = sources.at(one.object);
    // A loop would never end by itself after its object has gone. Other sounds play to their end
    // at the last position.
    if (one.object != 0 && !source.object && one.endless) Stop(one, one.sound->fadeOut);
    if (!one.started) {
        if (one.stopping) return false;
        if (one.waiting) {
            one.begun = world.Time().UnscaledNow();
            return true;
        }
        const double late = world.Time().UnscaledNow() - one.begun;
        // Endless sounds wait as long as it takes. A sound of 1 s is given up after 0.4 s, one of
        // 60 s only when its whole time has passed.
        if (!Ready(one)) return one.endless || late < (SecondsOf(one) >= LongSound ? SecondsOf(one) : TooLate);
        Start(one, source, late > TooLate ? float(late) : 0);
    }
    source.Look();
    // Must come before Steer: Ended frees the number, which the next Add may give to another
    // sound.
    std::erase_if(one.voices, [&](Voice& voice) { return mixer.Ended(voice.number); });
    for (Voice& voice : one.voices) mixer.Steer(voice.number, SteeringOf(one, voice, source));
    if (!one.stopping && !one.voices.empty()) {
        for (Group* group = one.group; group; group = group->parent) group->sounding = true;
    }
    return !one.voices.empty();
}

bool Audio::Player::MustWait(const Playing& one) const {
    if (one.started || one.sound->after.empty()) return false;
    const SoundDesign* first = map.sounds.Find(one.sound->after);
    return std::ranges::any_of(playing, [&](const Playing& other) { return other.sound == first; });
}

bool Audio::Player::Ready(Playing& one) {
    // Sounds that start now stay silent. Endless ones wait, because the sound service may start later.
    if (!tape && !speakers.CanBeHeard()) return !one.endless;
    bool ready = true;
    for (Voice& voice : one.voices) {
        if (tape) store.MakeNow(*voice.clip);
        // Make stands first, so that it's called for each missing clip even when an earlier one
        // isn't ready. A clip that failed counts as ready and plays as silence, so the other parts
        // are still heard.
        if (!voice.clip->samples) ready = store.Make(*voice.clip).Failed() && ready;
    }
    return ready;
}

float Audio::Player::SecondsOf(const Playing& one) {
    float seconds = 0;
    for (const Voice& voice : one.voices) seconds = std::max(seconds, voice.part->delay + voice.clip->seconds);
    return seconds;
}

void Audio::Player::Start(Playing& one, const Source& source, float late) {
    one.started = true;
    for (Voice& voice : one.voices) {
        Mixer::Start start;
        start.samples = voice.clip->samples;
        start.seconds = voice.clip->seconds;
        start.loop = voice.clip->loop;
        // Lateness uses up the delay first and then skips into the clip: with a delay of 1 s,
        // being 1.5 s late gives no delay and a start at 0.5 s.
        start.delay = std::max(voice.part->delay - late, 0.0f);
        start.from = voice.clip->loop ? 0 : std::max(late - voice.part->delay, 0.0f);
        start.fadeIn = start.from > 0 ? std::max(one.sound->fadeIn, LateFadeIn) : one.sound->fadeIn;
        start.beat = one.sound->beat;
        start.change = one.sound->change;
        start.steering = SteeringOf(one, voice, source);
        voice.number = mixer.Add(start);
    }
    // Add returns -1 when the mixer is full. Such voices have to go, because their number is used
    // as an index.
    std::erase_if(one.voices, [](Voice& voice) { return voice.number < 0; });
}

void Audio::Player::Stop(Playing& one, float seconds) {
    // The first fade-out counts. A sound that hasn't started has no voice numbers yet, so it's
    // just marked and Continue drops it.
    if (std::exchange(one.stopping, true) || !one.started) return;
    for (Voice& voice : one.voices) mixer.Stop(voice.number, seconds);
}

Mixer::Steering Audio::Player::SteeringOf(const Playing& one, const Voice& voice, const Source& source) const {
    const SoundDesign& sound = *one.sound;
    const SoundPart& part = *voice.part;
    float volume = sound.volume * part.volume * Follow(part.volumeBy, source);
    Mixer::Steering steering;
    steering.pitch = one.pitch * part.pitch * Follow(part.pitchBy, source);
    steering.level = voice.clip->loop ? LevelOf(part, source) : voice.level;
    if (one.group) {
        volume *= one.group->now.volume;
        steering.lowPass = one.group->now.lowPass;
    }
    float pan = 0;
    if (listener && sound.far > 0 && !source.everywhere) {
        const Entity& ears = listener->Owner();
        Vector3 way = source.position - ears.Position();
        float distance = Length(way);
        // Falls with distance beyond near and reaches 0 at far: with near 10, far 110 and distance
        // 60, the factor is 10 / 60 * 0.5 = 0.083.
        volume *=
            sound.near / std::max(distance, sound.near) * Clamp01((sound.far - distance) / (sound.far - sound.near));
        if (distance > 0.01f) {
            // Grows from 0 to 1 over the near distance, so a sound that passes through the
            // listener doesn't jump from one side to the other.
            float aside = std::min(distance / std::max(sound.near, 0.01f), 1.0f);
            pan = Dot(ears.Right(), way) / distance * aside * WidestPan;
            float behind = std::max(-Dot(ears.Forward(), way) / distance, 0.0f) * aside;
            // Air absorbs high frequencies first. Sounds from behind are muffled too.
            steering.lowPass = std::min(steering.lowPass, Mixer::Open / (1 + distance / AirLength + behind));
        }
    }
    // The squares of both sides add up to the square of the volume, so panning keeps the power
    // constant: factors of 0.707 each in the middle, 0.274 and 0.962 at a pan of 0.85.
    steering.left = volume * std::sqrt((1 - pan) / 2);
    steering.right = volume * std::sqrt((1 + pan) / 2);
    return steering;
}

}  // namespace Engine
